#include "engine/window/OpenAlDevice.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/Log.h"
#include "engine/window/StreamedVoice.h"

#include <algorithm>

namespace engine
{

namespace
{

constexpr std::size_t MOST_VOICES = 64;
// Kept for what lasts, or a fight would take the voices of music and drills.
constexpr std::ptrdiff_t LASTING_VOICES = 8;
constexpr float HEADROOM = 0.8f;
// Compressed sounds up to that length are kept in memory.
constexpr float LONGEST_KEPT = 8.0f;
// Clips may outlive the device; their buffers went with it.
bool g_IsOpen = false;

} // namespace

struct SampleBuffer
{
	ALuint Name = 0;

	SampleBuffer() = default;
	SampleBuffer(const SampleBuffer&) = delete;
	SampleBuffer& operator=(const SampleBuffer&) = delete;
	~SampleBuffer()
	{
		if (g_IsOpen)
		{
			alDeleteBuffers(1, &Name);
		}
	}

	void Fill(const std::vector<std::int16_t>& inSamples, int inChannels, int inFrequency)
	{
		alGenBuffers(1, &Name);
		alBufferData(Name, inChannels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, inSamples.data(),
		             static_cast<ALsizei>(inSamples.size() * sizeof(std::int16_t)), inFrequency);
	}
};

namespace
{

std::shared_ptr<SampleBuffer> FindSamples(const AudioClip& inClip)
{
	if (inClip.DeviceData.Get<SampleBuffer>() == nullptr)
	{
		inClip.DeviceData.Make<SampleBuffer>().Fill(
		    inClip.IsCompressed() ? VorbisStream(inClip).Read(inClip.SampleCount()) : inClip.ReadSamples(),
		    inClip.Channels(), inClip.Frequency());
	}
	return inClip.DeviceData.Share<SampleBuffer>();
}

} // namespace

std::unique_ptr<OpenAlDevice> OpenAlDevice::Open()
{
	std::unique_ptr<OpenAlDevice> device(new OpenAlDevice);
	device->m_Device = alcOpenDevice(nullptr);
	device->m_Context = device->m_Device != nullptr ? alcCreateContext(device->m_Device, nullptr) : nullptr;
	if (device->m_Context == nullptr)
	{
		Log::Warning("There is no sound device");
		return nullptr;
	}
	alcMakeContextCurrent(device->m_Context);
	// The game works out for itself how distance sounds.
	alDistanceModel(AL_NONE);
	// Room for a fight, where much sounds at once.
	alListenerf(AL_GAIN, HEADROOM);
	device->m_Air.Open(device->m_Device);
	g_IsOpen = true;
	return device;
}

OpenAlDevice::~OpenAlDevice()
{
	for (const Channel& channel : m_Channels)
	{
		alDeleteSources(1, &channel.Source);
	}
	m_Channels.clear(); // with the buffers of all music
	m_Air.Close();
	g_IsOpen = false;
	alcMakeContextCurrent(nullptr);
	if (m_Context != nullptr)
	{
		alcDestroyContext(m_Context);
	}
	if (m_Device != nullptr)
	{
		alcCloseDevice(m_Device);
	}
}

OpenAlDevice::Channel* OpenAlDevice::FindFree(bool inIsLasting)
{
	const auto used =
	    std::count_if(m_Channels.begin(), m_Channels.end(), [](const Channel& inChannel) { return inChannel.IsInUse; });
	if (!inIsLasting && used >= static_cast<std::ptrdiff_t>(MOST_VOICES) - LASTING_VOICES)
	{
		return nullptr;
	}
	for (Channel& channel : m_Channels)
	{
		if (!channel.IsInUse)
		{
			return &channel;
		}
	}
	Channel channel;
	if (m_Channels.size() < MOST_VOICES)
	{
		alGenSources(1, &channel.Source);
	}
	if (channel.Source == 0)
	{
		return nullptr;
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
	// What is only half in space comes half from ahead, which both ears hear alike. OpenAL's z points back.
	const float ahead = direction.Z + std::max(1.0f - direction.Length(), 0.0f);
	alSource3f(inChannel.Source, AL_POSITION, direction.X, direction.Y, -ahead);
	alSourcef(inChannel.Source, AL_GAIN, inSettings.Gain);
	alSourcef(inChannel.Source, AL_PITCH, inSettings.Pitch);
	m_Air.Apply(inChannel.Source, inSettings.Brightness, inSettings.Echo);
	alSourcei(inChannel.Source, AL_LOOPING,
	          inSettings.IsLooping && inChannel.Silence == nullptr && inChannel.Music == nullptr ? AL_TRUE : AL_FALSE);
}

AudioDevice::Voice OpenAlDevice::Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
                                       float inDelaySeconds)
{
	Channel* channel = FindFree(inSettings.IsLooping || inClip.Length() > LONGEST_KEPT);
	if (channel == nullptr)
	{
		return 0;
	}
	channel->IsInUse = true;
	channel->IsPaused = false;
	const auto silent =
	    static_cast<std::size_t>(std::max(inDelaySeconds, 0.0f) * static_cast<float>(inClip.Frequency()));
	if (silent > 0)
	{
		channel->Silence = std::make_shared<SampleBuffer>();
		channel->Silence->Fill(std::vector<std::int16_t>(silent * static_cast<std::size_t>(inClip.Channels())),
		                       inClip.Channels(), inClip.Frequency());
		alSourceQueueBuffers(channel->Source, 1, &channel->Silence->Name);
	}
	if (inClip.IsCompressed() && inClip.Length() > LONGEST_KEPT)
	{
		channel->Music = std::make_shared<StreamedVoice>(inClip, channel->Source);
		channel->Music->Begin(inFromSecond, inSettings.IsLooping);
	}
	else
	{
		channel->Clip = FindSamples(inClip);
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
	// While the silence lasts, the music behind it needs no care.
	const bool goesOn = channel->Music != nullptr && channel->Silence == nullptr
	                        ? channel->Music->Continue(inSettings.IsLooping)
	                        : state != AL_STOPPED;
	if (!goesOn)
	{
		Stop(inVoice);
	}
	return goesOn;
}

void OpenAlDevice::Seek(Voice inVoice, float inSecond)
{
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
	if (Channel* channel = Find(inVoice))
	{
		channel->IsPaused = inIsPaused;
		inIsPaused ? alSourcePause(channel->Source) : alSourcePlay(channel->Source);
	}
}

void OpenAlDevice::Stop(Voice inVoice)
{
	if (Channel* channel = Find(inVoice))
	{
		alSourceStop(channel->Source);
		alSourcei(channel->Source, AL_BUFFER, 0);
		channel->IsInUse = false;
		channel->Clip = nullptr;
		channel->Music = nullptr;
		channel->Silence = nullptr;
	}
}

void OpenAlDevice::SetAllPaused(bool inIsPaused)
{
	for (const Channel& channel : m_Channels)
	{
		if (channel.IsInUse && !channel.IsPaused)
		{
			inIsPaused ? alSourcePause(channel.Source) : alSourcePlay(channel.Source);
		}
	}
}

} // namespace engine
