#include "engine/window/OpenAlDevice.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/core/Time.h"
#include "engine/window/SoundContext.h"
#include "engine/window/StreamedVoice.h"

#include <algorithm>
#include <chrono>
#include <future>

namespace engine
{

namespace
{

constexpr std::size_t MAX_VOICES = 64;
// Reserved for loops and long clips. Otherwise a fight would take the voices of music and drills.
constexpr std::ptrdiff_t LASTING_VOICES = 8;
constexpr float HEADROOM = 0.8f;
// Longer compressed clips are streamed.
constexpr float MAX_CACHED_SECONDS = 8.0f;

} // namespace

struct SampleBuffer
{
	ALuint Name = 0;
	// Clips may outlive the device, but their buffers are destroyed with it.
	std::weak_ptr<SoundContext> Context;
	// Another buffer with this clip from a later sample on. Cached, since a gun needs the same one after each burst.
	std::shared_ptr<SampleBuffer> Rest;
	std::size_t RestFrom = 0;

	SampleBuffer() = default;
	SampleBuffer(const SampleBuffer&) = delete;
	SampleBuffer& operator=(const SampleBuffer&) = delete;
	~SampleBuffer()
	{
		if (const std::shared_ptr<SoundContext> context = Context.lock())
		{
			context->MakeCurrent();
			alDeleteBuffers(1, &Name);
		}
	}

	// The clip provides the format of the samples.
	void Fill(const std::shared_ptr<SoundContext>& inContext, const AudioClip& inClip,
	          const std::vector<std::int16_t>& inSamples)
	{
		Context = inContext;
		alGenBuffers(1, &Name);
		alBufferData(Name, inClip.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, inSamples.data(),
		             static_cast<ALsizei>(inSamples.size() * sizeof(std::int16_t)), inClip.Frequency());
	}
};

namespace
{

int CountSamples(const AudioClip& inClip, float inSeconds)
{
	return static_cast<int>(std::max(inSeconds, 0.0f) * static_cast<float>(inClip.Frequency()));
}

std::vector<std::int16_t> ReadAll(const AudioClip& inClip)
{
	return inClip.IsCompressed() ? VorbisStream(inClip).Read(inClip.SampleCount()) : inClip.ReadSamples();
}

std::shared_ptr<SampleBuffer> FindSamples(const std::shared_ptr<SoundContext>& inContext, const AudioClip& inClip)
{
	// Buffers of an earlier device cannot be used.
	const auto* present = inClip.DeviceData.Get<SampleBuffer>();
	if (present == nullptr || present->Context.lock() != inContext)
	{
		inClip.DeviceData.Make<SampleBuffer>().Fill(inContext, inClip, ReadAll(inClip));
	}
	return inClip.DeviceData.Share<SampleBuffer>();
}

std::shared_ptr<SampleBuffer> FindSamples(const std::shared_ptr<SoundContext>& inContext, const AudioClip& inClip,
                                          float inFromSecond)
{
	const std::shared_ptr<SampleBuffer> whole = FindSamples(inContext, inClip);
	const auto from = std::min(static_cast<std::size_t>(CountSamples(inClip, inFromSecond)),
	                           static_cast<std::size_t>(inClip.SampleCount() - 1));
	if (from == 0)
	{
		return whole;
	}
	if (whole->Rest == nullptr || whole->RestFrom != from)
	{
		std::vector<std::int16_t> samples = ReadAll(inClip);
		const std::size_t left = std::min(from * static_cast<std::size_t>(inClip.Channels()), samples.size());
		samples.erase(samples.begin(), samples.begin() + static_cast<std::ptrdiff_t>(left));
		whole->Rest = std::make_shared<SampleBuffer>();
		whole->Rest->Fill(inContext, inClip, samples);
		whole->RestFrom = from;
	}
	return whole->Rest;
}

} // namespace

std::unique_ptr<OpenAlDevice> OpenAlDevice::Open(const std::shared_ptr<SoundContext>& inContext)
{
	return std::unique_ptr<OpenAlDevice>(inContext != nullptr ? new OpenAlDevice(inContext) : nullptr);
}

OpenAlDevice::OpenAlDevice(std::shared_ptr<SoundContext> inContext) : m_Context(std::move(inContext))
{
	m_Context->MakeCurrent();
	// AudioOutput computes the distance attenuation.
	alDistanceModel(AL_NONE);
	// Headroom for fights, when many sounds play at once.
	alListenerf(AL_GAIN, HEADROOM);
	m_Effects.Open(m_Context->Device());
}

OpenAlDevice::~OpenAlDevice()
{
	m_Context->MakeCurrent();
	for (const Channel& channel : m_Channels)
	{
		alDeleteSources(1, &channel.Source);
	}
	m_Channels.clear(); // frees the buffers of all streams
	m_Effects.Close();
}

OpenAlDevice::Channel* OpenAlDevice::FindFree(bool inIsLasting)
{
	const auto used =
	    std::count_if(m_Channels.begin(), m_Channels.end(), [](const Channel& inChannel) { return inChannel.IsInUse; });
	if (!inIsLasting && used >= static_cast<std::ptrdiff_t>(MAX_VOICES) - LASTING_VOICES)
	{
		return nullptr;
	}
	for (Channel& channel : m_Channels)
	{
		if (!channel.IsInUse && !channel.IsFading)
		{
			return &channel;
		}
	}
	Channel channel;
	if (m_Channels.size() < MAX_VOICES)
	{
		alGenSources(1, &channel.Source);
	}
	if (channel.Source == 0)
	{
		const auto fading = std::find_if(m_Channels.begin(), m_Channels.end(),
		                                 [](const Channel& inChannel) { return inChannel.IsFading; });
		if (fading == m_Channels.end())
		{
			return nullptr;
		}
		Free(*fading);
		return &*fading;
	}
	alSourcei(channel.Source, AL_SOURCE_RELATIVE, AL_TRUE);
	return &m_Channels.emplace_back(channel);
}

OpenAlDevice::Channel* OpenAlDevice::Find(Voice inVoice)
{
	const auto found = std::find_if(m_Channels.begin(), m_Channels.end(), [inVoice](const Channel& inChannel) {
		return inChannel.IsInUse && inChannel.Source == inVoice;
	});
	return found != m_Channels.end() ? &*found : nullptr;
}

void OpenAlDevice::Apply(const Channel& inChannel, const VoiceSettings& inSettings) const
{
	const Vector3& direction = inSettings.Direction;
	// A partly spatial sound comes partly from straight ahead, which both ears hear alike. OpenAL's z axis points
	// backwards.
	const float ahead = direction.Z + std::max(1.0f - direction.Length(), 0.0f);
	alSource3f(inChannel.Source, AL_POSITION, direction.X, direction.Y, -ahead);
	alSourcef(inChannel.Source, AL_GAIN, inSettings.Gain);
	alSourcef(inChannel.Source, AL_PITCH, inSettings.Pitch);
	m_Effects.Apply(inChannel.Source, inSettings.HighFrequencyGain, inSettings.ReverbSend);
	alSourcei(inChannel.Source, AL_LOOPING,
	          inSettings.IsLooping && inChannel.Silence == nullptr && inChannel.Music == nullptr ? AL_TRUE : AL_FALSE);
}

AudioDevice::Voice OpenAlDevice::Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
                                       float inDelaySeconds)
{
	m_Context->MakeCurrent();
	FreeFaded();
	Channel* channel = FindFree(inSettings.IsLooping || inClip.Length() > MAX_CACHED_SECONDS);
	if (channel == nullptr)
	{
		return 0;
	}
	channel->IsInUse = true;
	channel->IsPaused = false;
	// The source's pitch applies to the silence, too.
	const int silent = CountSamples(inClip, inDelaySeconds * inSettings.Pitch);
	if (silent > 0)
	{
		channel->Silence = std::make_shared<SampleBuffer>();
		channel->Silence->Fill(m_Context, inClip,
		                       std::vector<std::int16_t>(static_cast<std::size_t>(silent * inClip.Channels())));
		alSourceQueueBuffers(channel->Source, 1, &channel->Silence->Name);
	}
	if (inClip.IsCompressed() && inClip.Length() > MAX_CACHED_SECONDS)
	{
		channel->Music = std::make_shared<StreamedVoice>(inClip, channel->Source);
		channel->Music->Begin(inFromSecond, inSettings.IsLooping);
	}
	else
	{
		// After the silence, the clip can only start in the middle if that part has its own buffer. A loop needs the
		// whole clip.
		const bool isRest = silent > 0 && !inSettings.IsLooping;
		channel->Clip = FindSamples(m_Context, inClip, isRest ? inFromSecond : 0.0f);
		alSourceQueueBuffers(channel->Source, 1, &channel->Clip->Name);
	}
	Apply(*channel, inSettings);
	if (silent == 0 && channel->Clip != nullptr)
	{
		alSourcef(channel->Source, AL_SEC_OFFSET, inFromSecond);
	}
	alSourcePlay(channel->Source);
	return channel->Source;
}

bool OpenAlDevice::Update(Voice inVoice, const VoiceSettings& inSettings)
{
	m_Context->MakeCurrent();
	FreeFaded();
	Channel* channel = Find(inVoice);
	if (channel == nullptr)
	{
		return false;
	}
	ALint played = 0;
	alGetSourcei(channel->Source, AL_BUFFERS_PROCESSED, &played);
	if (channel->Silence != nullptr && played > 0)
	{
		alSourceUnqueueBuffers(channel->Source, 1, &channel->Silence->Name);
		channel->Silence = nullptr;
	}
	Apply(*channel, inSettings);
	ALint state = AL_STOPPED;
	alGetSourcei(channel->Source, AL_SOURCE_STATE, &state);
	// During the silence, the stream behind it needs no refill.
	const bool goesOn = channel->Music != nullptr && channel->Silence == nullptr
	                        ? channel->Music->Continue(inSettings.IsLooping)
	                        : state != AL_STOPPED || !m_Context->IsConnected(); // kept for a replacement device
	if (!goesOn)
	{
		Free(*channel);
	}
	return goesOn;
}

void OpenAlDevice::Seek(Voice inVoice, float inSecond)
{
	m_Context->MakeCurrent();
	Channel* channel = Find(inVoice);
	if (channel != nullptr && channel->Music != nullptr)
	{
		channel->Music->Seek(inSecond, channel->IsPaused);
		channel->Silence = nullptr;
	}
	else if (channel != nullptr)
	{
		alSourcef(channel->Source, AL_SEC_OFFSET, inSecond);
	}
}

void OpenAlDevice::SetPaused(Voice inVoice, bool inIsPaused)
{
	m_Context->MakeCurrent();
	if (Channel* channel = Find(inVoice))
	{
		channel->IsPaused = inIsPaused;
		inIsPaused ? alSourcePause(channel->Source) : alSourcePlay(channel->Source);
	}
}

void OpenAlDevice::Stop(Voice inVoice)
{
	m_Context->MakeCurrent();
	if (Channel* channel = Find(inVoice))
	{
		// Stopping immediately would click. OpenAL ramps the gain over its next mixing buffer, so mute first and free
		// the source afterwards.
		alSourcef(channel->Source, AL_GAIN, 0.0f);
		alGetSourcei(channel->Source, AL_SAMPLE_OFFSET, &channel->FadesFrom);
		channel->IsInUse = false;
		channel->IsFading = true;
	}
}

void OpenAlDevice::FreeFaded()
{
	for (Channel& channel : m_Channels)
	{
		if (channel.IsFading)
		{
			ALint state = AL_STOPPED;
			ALint place = 0;
			alGetSourcei(channel.Source, AL_SOURCE_STATE, &state);
			alGetSourcei(channel.Source, AL_SAMPLE_OFFSET, &place);
			if (state != AL_PLAYING || place != channel.FadesFrom)
			{
				Free(channel);
			}
		}
	}
}

void OpenAlDevice::Free(Channel& outChannel)
{
	alSourceStop(outChannel.Source);
	alSourcei(outChannel.Source, AL_BUFFER, 0);
	const ALuint source = outChannel.Source;
	outChannel = Channel();
	outChannel.Source = source;
}

namespace
{

// Null device for when the output is lost. Searches for a new one.
class DisconnectedAudioDevice final : public NullAudioDevice
{
public:
	std::unique_ptr<AudioDevice> FindReplacement() override
	{
		if (!m_Search.valid() && Time::Real() > m_NextSearch)
		{
			m_NextSearch = Time::Real() + PAUSE;
			// In a thread, since a sound server that is starting blocks its callers.
			m_Search = std::async(std::launch::async, &SoundContext::TryOpen);
		}
		const bool isOver = m_Search.valid() && m_Search.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
		return isOver ? OpenAlDevice::Open(m_Search.get()) : nullptr;
	}

private:
	// Seconds between two searches. Not spent in the thread, since closing the game has to wait for that.
	static constexpr double PAUSE = 1.0;

	double m_NextSearch = Time::Real() + PAUSE;
	std::future<std::shared_ptr<SoundContext>> m_Search;
};

} // namespace

std::unique_ptr<AudioDevice> OpenAlDevice::FindReplacement()
{
	return m_Context->IsConnected() ? nullptr : std::make_unique<DisconnectedAudioDevice>();
}

void OpenAlDevice::SetAllPaused(bool inIsPaused)
{
	m_Context->MakeCurrent();
	for (const Channel& channel : m_Channels)
	{
		if (channel.IsInUse && !channel.IsPaused)
		{
			inIsPaused ? alSourcePause(channel.Source) : alSourcePlay(channel.Source);
		}
	}
}

} // namespace engine
