/*
 * Checks the reading of sound files, the playback clock, mixer groups and the handling of voices,
 * without sound hardware. Number, Wav and Ogg build small files byte by byte, which the tests
 * write to storage and load as resources. Tests of the clock run without a device; the others hand
 * a TestDevice to AudioOutput, run frames, and read from its Voices what the sources asked for.
 * They keep a plain reference to that device, which is valid only while the output owns it, so
 * SetDevice(nullptr) comes last.
 */
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

using namespace engine;
using ::testing::ElementsAre;

namespace
{

// Writes the lowest inBytes bytes of a number, lowest first, as WAV and Ogg files store them:
// Number(1000, 4) gives e8 03 00 00. inBytes may be at most 8, the width of the value.
std::string Number(std::uint64_t inValue, int inBytes)
{
	std::string bytes;
	for (int i = 0; i < inBytes; ++i)
	{
		bytes += static_cast<char>(inValue >> (8 * i));
	}
	return bytes;
}

// A WAV file as sound editors write it, with an unused chunk before the samples.
std::string Wav(int inChannels, int inBits, const std::string& inSamples, int inFormat = 1)
{
	const int frame = inChannels * inBits / 8;
	// The 50 counts what follows the RIFF size besides the samples: 4 for WAVE, 14 for the LIST
	// chunk, 24 for the format and 8 for the data header. The LIST chunk states 5 bytes but takes
	// 6, because chunks begin at even offsets; a reader that skips just 5 misses the format. At
	// 1000 Hz, one sample per channel lasts a millisecond.
	return "RIFF" + Number(static_cast<std::uint32_t>(inSamples.size()) + 50, 4) + "WAVE" + "LIST" + Number(5, 4) +
	       "about" + '\0' + "fmt " + Number(16, 4) + Number(inFormat, 2) + Number(inChannels, 2) + Number(1000, 4) +
	       Number(1000 * frame, 4) + Number(frame, 2) + Number(inBits, 2) + "data" +
	       Number(static_cast<std::uint32_t>(inSamples.size()), 4) + inSamples;
}

// Two pages of an Ogg Vorbis file; the second ends after inSamples samples.
std::string Ogg(int inChannels, int inSamples)
{
	// The position inEnd fills the lower half of an eight-byte field, and the length of the
	// content has a single byte, so inContent must be shorter than 255 bytes.
	const auto page = [](std::uint32_t inEnd, const std::string& inContent) {
		return "OggS" + Number(0, 2) + Number(inEnd, 4) + Number(0, 4) + Number(77, 4) + Number(0, 8) + Number(1, 1) +
		       Number(static_cast<std::uint32_t>(inContent.size()), 1) + inContent;
	};
	return page(0, "\1vorbis" + Number(0, 4) + Number(inChannels, 1) + Number(1000, 4) + std::string(14, '\1')) +
	       page(static_cast<std::uint32_t>(inSamples), "samples that no server reads");
}

// Fake audio device that records the voices it plays.
class TestDevice : public AudioDevice
{
public:
	struct Played
	{
		std::string Clip;
		VoiceSettings Settings;
		float From;
		float Delay;
		bool HasEnded = false;
		bool IsPaused = false;
	};

	// Refuses with 0 when MaxVoices voices are in use. Ended voices stay in the map, so numbers
	// are not reused and Voices[2] is the second sound that got a voice.
	Voice Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
	            float inDelaySeconds) override
	{
		const auto isInUse = [](const auto& inVoice) { return !inVoice.second.HasEnded; };
		if (std::count_if(Voices.begin(), Voices.end(), isInUse) >= MaxVoices)
		{
			return 0;
		}
		const auto voice = static_cast<Voice>(Voices.size() + 1);
		Voices[voice] = {inClip.Name(), inSettings, inFromSecond, inDelaySeconds};
		return voice;
	}
	// The result tells the caller whether the voice still plays. Time doesn't end a voice here;
	// HasEnded changes only through Stop, so it shows what the engine asked for.
	bool Update(Voice inVoice, const VoiceSettings& inSettings) override
	{
		Voices.at(inVoice).Settings = inSettings;
		return !Voices.at(inVoice).HasEnded;
	}
	void Seek(Voice inVoice, float inSecond) override { Voices.at(inVoice).From = inSecond; }
	void SetPaused(Voice inVoice, bool inIsPaused) override { Voices.at(inVoice).IsPaused = inIsPaused; }
	void Stop(Voice inVoice) override { Voices.at(inVoice).HasEnded = true; }
	void SetAllPaused(bool) override {}
	// Gives up ownership of Successor, so a second call returns null unless a test sets another
	// one.
	std::unique_ptr<AudioDevice> FindReplacement() override { return std::move(Successor); }

	std::map<Voice, Played> Voices;
	int MaxVoices = 100;
	std::unique_ptr<AudioDevice> Successor;
};

class AudioTest : public testing::Test
{
protected:
	void SetUp() override
	{
		Resources::SetDataFolder(Storage::Folder() + "/data");
		// 600 bytes of 16-bit mono are 300 samples, or 0.3 s at 1000 Hz, which is nine frames.
		Storage::Write("data/Shot.wav", Wav(1, 16, std::string(600, '\1')));
		// Footsteps has a fixed volume and lies within Effects, whose volume a parameter sets, so
		// the gains of both must be combined.
		Storage::Write("data/Mixer.mixer", R"(<AudioMixer Name="Master"><Group Name="Effects" Parameter="Effects">
			<Group Name="Footsteps" Volume="-6"/></Group><Group Name="Music" Parameter="Music"/></AudioMixer>)");
		m_Shot = Resources::Load<AudioClip>("Shot");
		m_Source = SceneObject::Create("Gun").AddComponent<AudioSource>();
	}

	static void RunFrames(int inCount)
	{
		for (int i = 0; i < inCount; ++i)
		{
			Frame::Run(Time::SERVER_FRAME);
		}
	}

	std::shared_ptr<AudioClip> m_Shot;
	Ref<AudioSource> m_Source;
};

} // namespace

TEST_F(AudioTest, ClipsAreReadWithoutADevice)
{
	// The bits of 1.0 and -0.5. Full scale would be 32768, one more than 16 bits can hold, so it
	// is expected as 32767.
	const std::string floats = Number(0x3f800000u, 4) + Number(0xbf000000u, 4);
	// Samples of other widths become 16-bit ones. Bytes are unsigned around 128, so 0xff gives
	// (255 - 128) * 256 = 32512, and 24-bit samples lose their lowest byte. The byte string needs
	// its explicit length, as it contains a zero.
	const struct
	{
		const char* Name;
		std::string Content;
		float Length;
		std::vector<std::int16_t> Samples;
	} cases[] = {
	    {"Short", Wav(1, 16, Number(5, 2) + Number(0xfffeu, 2)), 0.002f, {5, -2}},
	    {"Stereo", Wav(2, 16, Number(1, 2) + Number(2, 2)), 0.001f, {1, 2}},
	    {"Byte", Wav(1, 8, std::string("\x80\x00\xff", 3)), 0.003f, {0, -32768, 32512}},
	    {"Wide", Wav(1, 24, Number(0x123456u, 3)), 0.001f, {0x1234}},
	    {"Float", Wav(1, 32, floats, 3), 0.002f, {32767, -16384}},
	};
	for (const auto& [name, content, length, samples] : cases)
	{
		Storage::Write(std::string("data/") + name + ".wav", content);
		const std::shared_ptr<AudioClip> clip = Resources::Load<AudioClip>(name);
		ASSERT_NE(clip, nullptr) << name;
		EXPECT_FLOAT_EQ(clip->Length(), length) << name;
		EXPECT_EQ(clip->ReadSamples(), samples) << name;
	}
}

TEST_F(AudioTest, LengthOfACompressedClipIsKnownWithoutDecoding)
{
	// The second page holds plain text, so decoding would fail. The length must come from its end
	// position and the rate in the first page: 2500 / 1000 Hz = 2.5 s.
	Storage::Write("data/Song.ogg", Ogg(2, 2500));
	const std::shared_ptr<AudioClip> clip = Resources::Load<AudioClip>("Song");
	ASSERT_NE(clip, nullptr);
	EXPECT_FLOAT_EQ(clip->Length(), 2.5f);
	EXPECT_EQ(clip->Channels(), 2);
}

TEST_F(AudioTest, MissingOrBrokenClipReturnsNullAndLogsOnce)
{
	LogLines log;
	// An empty WAV has 58 bytes; 40 end within the format chunk.
	Storage::Write("data/Cut.wav", Wav(1, 16, "").substr(0, 40));
	Storage::Write("data/Text.wav", "This is no sound at all, whatever its name says.");
	// With no channels a sample frame has zero bytes, which must not become a divisor.
	Storage::Write("data/Silent.wav", Wav(0, 16, "ab"));
	Storage::Write("data/Empty.ogg", Ogg(1, 0));
	// The first page's header takes 28 bytes, so 40 end after the channel count and before the
	// sample rate.
	Storage::Write("data/Begun.ogg", Ogg(1, 100).substr(0, 40));
	for (const char* path : {"Gone", "Cut", "Text", "Silent", "Empty", "Begun"})
	{
		log.Clear();
		EXPECT_EQ(Resources::Load<AudioClip>(path), nullptr) << path;
		// The second load must fail as well, but without another log line.
		EXPECT_EQ(Resources::Load<AudioClip>(path), nullptr) << path;
		EXPECT_EQ(log.All().size(), 1u) << path;
	}
}

TEST_F(AudioTest, FirstSamplesPadsShortClipsWithSilence)
{
	Storage::Write("data/Pair.wav", Wav(2, 16, Number(1, 2) + Number(2, 2) + Number(3, 2) + Number(4, 2)));
	const std::shared_ptr<AudioClip> pair = Resources::Load<AudioClip>("Pair");
	// The count is per channel: 1 keeps both values of the first stereo pair, and 3 adds one
	// silent pair to the two that exist.
	EXPECT_THAT(pair->FirstSamples("Loop", 1)->ReadSamples(), ElementsAre(1, 2));
	EXPECT_THAT(pair->FirstSamples("Loop", 3)->ReadSamples(), ElementsAre(1, 2, 3, 4, 0, 0));
}

TEST_F(AudioTest, PlaybackTimeAdvancesWithoutAnAudioDevice)
{
	m_Source->SetClip(m_Shot); // 0.3 s, nine frames
	m_Source->Play();
	RunFrames(3);
	EXPECT_NEAR(m_Source->PlaybackTime(), 0.1f, 1e-5f);
	m_Source->SetPitch(2.0f);
	RunFrames(1);
	// 0.1 s at the old pitch plus 2/30 s. Applying the new pitch to the whole time would give
	// 0.267 s.
	EXPECT_NEAR(m_Source->PlaybackTime(), 0.16667f, 1e-4f) << "a new pitch applies from here on";
	m_Source->Pause();
	RunFrames(5);
	EXPECT_FALSE(m_Source->IsPlaying());
	EXPECT_NEAR(m_Source->PlaybackTime(), 0.16667f, 1e-4f);
	m_Source->Resume();
	// The remaining 0.133 s take two frames at double pitch; the third leaves room for rounding. A
	// sound that has ended reports time 0.
	RunFrames(3);
	EXPECT_FALSE(m_Source->IsPlaying());
	EXPECT_EQ(m_Source->PlaybackTime(), 0.0f);
}

TEST_F(AudioTest, DisablingLoopingFinishesTheCurrentPass)
{
	m_Source->SetClip(m_Shot->FirstSamples("Loop", 100)); // three frames per loop
	m_Source->SetLooping(true);
	m_Source->Play();
	int wraps = 0;
	float last = 0.0f;
	// Thirty frames make ten passes. The extra frame still counts a last wrap that rounding
	// delays, and leaves the source one frame into the next pass, which then ends after two more.
	for (int i = 0; i < 31; ++i)
	{
		RunFrames(1);
		wraps += m_Source->PlaybackTime() < last ? 1 : 0;
		last = m_Source->PlaybackTime();
	}
	EXPECT_EQ(wraps, 10) << "bots fire at this rate";
	m_Source->SetLooping(false);
	RunFrames(1);
	EXPECT_TRUE(m_Source->IsPlaying());
	RunFrames(2);
	EXPECT_FALSE(m_Source->IsPlaying());
}

TEST_F(AudioTest, ScheduledStartWaitsAndBeginsAtTheSetPosition)
{
	m_Source->SetClip(m_Shot);
	m_Source->SetPlaybackTime(0.1f);
	// The start lies one and a half frames ahead. After one frame the source counts as playing but
	// hasn't moved; after three, 0.1 s have passed and 0.05 s of them were heard, so 0.1 s becomes
	// 0.15 s.
	m_Source->PlayScheduled(AudioSource::ClockNow() + 0.05);
	RunFrames(1);
	EXPECT_TRUE(m_Source->IsPlaying());
	EXPECT_NEAR(m_Source->PlaybackTime(), 0.1f, 1e-5f);
	RunFrames(2);
	EXPECT_NEAR(m_Source->PlaybackTime(), 0.15f, 1e-5f);
	m_Source->Play();
	EXPECT_EQ(m_Source->PlaybackTime(), 0.0f) << "restarting while playing begins at the start";
}

TEST_F(AudioTest, PlayingOnWakeCanBeDisabledWhileWaking)
{
	Storage::Write("data/templates/Radio.xml", R"(<Object name="Radio"><AudioSource Clip="Shot" Loop="true"
		OutputGroup="Mixer:Footsteps"/></Object>)");
	const Template radio = Template::Load("Radio");
	const auto source = [&] { return radio.Instantiate()->GetComponent<AudioSource>(); };
	const Ref<AudioSource> playing = source();
	const Ref<AudioSource> forbidden = source();
	// Must come before the first frame, since that is when sources start on waking.
	forbidden->SetPlaysOnWake(false);
	RunFrames(1);
	EXPECT_TRUE(playing->IsPlaying());
	EXPECT_FALSE(forbidden->IsPlaying());
	EXPECT_EQ(playing->OutputGroup()->Name, "Footsteps");
	// Takes effect at once, without a frame in between.
	playing->Holder().SetActive(false);
	EXPECT_FALSE(playing->IsPlaying());
	playing->Play();
	EXPECT_FALSE(playing->IsPlaying()) << "disabled sources are silent";
}

TEST_F(AudioTest, GainOfAGroupIncludesItsParents)
{
	const std::shared_ptr<AudioMixer> mixer = Resources::Load<AudioMixer>("Mixer");
	const std::shared_ptr<AudioMixerGroup> steps = AudioMixer::FindGroup(mixer, "Footsteps");
	// Volumes are in decibels: -6 dB is 10^(-6/20) = 0.501. With another -6 dB on the parent the
	// sum is -12 dB, or 0.251.
	EXPECT_NEAR(steps->Gain(), 0.501f, 0.001f);
	EXPECT_TRUE(mixer->SetParameter("Effects", -6.0f));
	EXPECT_NEAR(steps->Gain(), 0.251f, 0.001f);
	// SILENCE has to give a gain of exactly zero rather than a very small one.
	EXPECT_TRUE(mixer->SetParameter("Effects", AudioMixer::SILENCE));
	EXPECT_EQ(steps->Gain(), 0.0f);
	EXPECT_EQ(mixer->Parameter("Music"), 0.0f);
	EXPECT_FALSE(mixer->SetParameter("Gone", 0.0f));
	EXPECT_EQ(AudioMixer::FindGroup(mixer, "Gone"), nullptr);
}

TEST_F(AudioTest, VoicesGetGainDirectionAndDopplerForTheListener)
{
	auto owned = std::make_unique<TestDevice>();
	TestDevice& device = *owned;
	AudioOutput::SetDevice(std::move(owned));
	SceneObject& ears = SceneObject::Create("Ears");
	ears.AddComponent<AudioListener>();
	// The listener is turned around, so a source at a greater X is on its left.
	ears.SetPose({0.0f, 0.0f, 10.0f}, Quaternion::FromEuler(0.0f, 180.0f, 0.0f));
	m_Source->Holder().SetPosition({4.0f, 0.0f, 10.0f});
	m_Source->SetClip(m_Shot);
	m_Source->SetMinDistance(2.0f);
	m_Source->Play();
	EXPECT_EQ(device.Voices[1].Settings.Gain, 1.0f);
	EXPECT_EQ(device.Voices[1].Settings.Direction, Vector3::Zero()) << "not positional yet";
	m_Source->SetSpatialBlend(1.0f);
	RunFrames(1);
	// Minimum distance over distance: 2 / 4.
	EXPECT_FLOAT_EQ(device.Voices[1].Settings.Gain, 0.5f);
	EXPECT_LT(Distance(device.Voices[1].Settings.Direction, {-1.0f, 0.0f, 0.0f}), 1e-5f) << "to the left";
	m_Source->Holder().SetPosition({5.0f, 0.0f, 10.0f});
	RunFrames(1);
	// One metre within a frame of 1/30 s is 30 m/s, against a speed of sound of 343 m/s; the pitch
	// falls to about 0.92.
	EXPECT_NEAR(device.Voices[1].Settings.Pitch, 343.0f / (343.0f + 30.0f), 0.001f)
	    << "it moves away from the listener";
	m_Source->SetOutputGroup(AudioMixer::FindGroup(Resources::Load<AudioMixer>("Mixer"), "Footsteps"));
	RunFrames(1);
	// At a distance of 5 the source alone has 2 / 5 = 0.4.
	EXPECT_NEAR(device.Voices[1].Settings.Gain, 0.4f * 0.501f, 0.001f) << "volume of its group";

	AudioSource::PlayAtPoint(m_Shot, {0.0f, 0.0f, 0.0f}, 0.5f);
	// The point is 10 away and keeps a minimum distance of its own, so half volume becomes 0.5 * 1
	// / 10.
	EXPECT_FLOAT_EQ(device.Voices[2].Settings.Gain, 0.05f);
	m_Source->PlayOneShot(m_Shot);
	// Moves the source's clip, voice 1, but not the one-shot that the same source began as voice
	// 3.
	m_Source->SetPlaybackTime(0.2f);
	EXPECT_FLOAT_EQ(device.Voices[1].From, 0.2f);
	EXPECT_FLOAT_EQ(device.Voices[3].From, 0.0f);
	m_Source->Holder().Destroy();
	RunFrames(1);
	EXPECT_TRUE(device.Voices[1].HasEnded);
	EXPECT_TRUE(device.Voices[3].HasEnded);
	// A sound from PlayAtPoint doesn't belong to the source, so it outlives it.
	EXPECT_FALSE(device.Voices[2].HasEnded);
	AudioOutput::SetDevice(nullptr);
}

// Guns are often put away right after a shot, which would otherwise be cut off.
TEST_F(AudioTest, SoundOfADisabledSourceFadesOut)
{
	auto owned = std::make_unique<TestDevice>();
	const TestDevice& device = *owned;
	AudioOutput::SetDevice(std::move(owned));
	m_Source->SetClip(m_Shot);
	m_Source->SetLooping(true);
	m_Source->Play();
	Frame::Run(0.1);
	m_Source->Holder().SetActive(false);
	Frame::Run(0.1);
	// The reference stays valid through later frames, as a map doesn't move its elements.
	const TestDevice::Played& shot = device.Voices.at(1);
	EXPECT_FALSE(shot.HasEnded);
	EXPECT_GT(shot.Settings.Gain, 0.1f);
	EXPECT_LT(shot.Settings.Gain, 0.9f);
	EXPECT_FALSE(shot.Settings.IsLooping) << "a firing loop would add shots";
	Frame::Run(0.3);
	EXPECT_TRUE(shot.HasEnded);
	AudioOutput::SetDevice(nullptr);
}

// Maps have many ambient loops, most of them out of earshot.
TEST_F(AudioTest, InaudibleLoopIsVirtualizedUntilTheListenerReturns)
{
	auto owned = std::make_unique<TestDevice>();
	const TestDevice& device = *owned;
	AudioOutput::SetDevice(std::move(owned));
	SceneObject& ears = SceneObject::Create("Ears");
	ears.AddComponent<AudioListener>();
	// Puts the listener at a distance from the source, runs frames and returns whether the
	// source's voice is then paused on the device.
	const auto walkTo = [&](float inDistance, int inFrames) {
		ears.SetPosition({inDistance, 0.0f, 0.0f});
		RunFrames(inFrames);
		return device.Voices.at(1).IsPaused;
	};
	m_Source->SetClip(m_Shot);
	m_Source->SetLooping(true);
	m_Source->SetSpatialBlend(1.0f);
	// Linear rolloff reaches zero at the maximum distance, so at 15 the loop is truly silent, and
	// at 9 it is faintly audible.
	m_Source->SetRolloff(AudioRolloff::Linear);
	m_Source->SetMaxDistance(10.0f);
	m_Source->Play();
	EXPECT_FALSE(walkTo(5.0f, 30));
	EXPECT_FALSE(walkTo(15.0f, 5)) << "it fades out first";
	EXPECT_TRUE(walkTo(15.0f, 26));
	EXPECT_FALSE(walkTo(9.0f, 1));
	// The playback time went on while the voice was paused, so the voice must be moved to it
	// before it is heard again.
	EXPECT_FLOAT_EQ(device.Voices.at(1).From, m_Source->PlaybackTime());

	// A paused source stays paused, wherever the listener goes.
	walkTo(15.0f, 30);
	m_Source->Pause();
	EXPECT_TRUE(walkTo(5.0f, 30));
	m_Source->Resume();
	EXPECT_FALSE(walkTo(5.0f, 1));
	EXPECT_FLOAT_EQ(device.Voices.at(1).From, m_Source->PlaybackTime());
	AudioOutput::SetDevice(nullptr);
}

TEST_F(AudioTest, LouderSoundTakesTheVoiceOfTheQuietest)
{
	auto owned = std::make_unique<TestDevice>();
	TestDevice& device = *owned;
	device.MaxVoices = 3;
	AudioOutput::SetDevice(std::move(owned));
	m_Source->SetLooping(true);
	m_Source->SetVolume(0.1f);
	m_Source->SetClip(m_Shot);
	m_Source->Play();
	auto& gun = SceneObject::Create("Own gun").AddComponent<AudioSource>();
	// The loop and the first two shots fill three voices. 0.2 is quieter than both shots and gets
	// none, while 0.9 replaces 0.3. The loop keeps its voice although it is the quietest of all.
	for (const float volume : {0.5f, 0.3f, 0.2f, 0.9f})
	{
		gun.PlayOneShot(m_Shot, volume);
	}
	const auto heard = [&device] {
		std::vector<float> gains;
		for (const auto& [voice, played] : device.Voices)
		{
			if (!played.HasEnded)
			{
				gains.push_back(played.Settings.Gain);
			}
		}
		return gains;
	};
	EXPECT_THAT(heard(), ElementsAre(0.1f, 0.5f, 0.9f));
	device.MaxVoices = 2; // loops may exceed the limit for other sounds
	// Three voices are in use and the limit is now 2, so both older shots must end before the new
	// one can start beside the loop.
	gun.PlayOneShot(m_Shot, 1.0f);
	EXPECT_THAT(heard(), ElementsAre(0.1f, 1.0f));
	AudioOutput::SetDevice(nullptr);
}

TEST_F(AudioTest, PlayingSoundsContinueOnAReplacementDevice)
{
	auto owned = std::make_unique<TestDevice>();
	TestDevice& lost = *owned;
	AudioOutput::SetDevice(std::move(owned));
	const auto play = [&](const char* inName) -> AudioSource& {
		auto& source = SceneObject::Create(inName).AddComponent<AudioSource>();
		source.SetClip(m_Shot); // 0.3 s, nine frames
		source.Play();
		return source;
	};
	AudioSource& music = play("Music");
	music.SetLooping(true);
	music.SetVolume(0.5f);
	AudioSource& held = play("Held");
	// Has 0.05 s left and ends within the next three frames, so it must not appear on the new
	// device.
	play("Over").SetPlaybackTime(0.25f);
	RunFrames(3);
	held.Pause();
	music.PlayOneShot(m_Shot, 0.2f);
	m_Source->SetClip(m_Shot);
	m_Source->PlayScheduled(AudioSource::ClockNow() + 0.2);
	RunFrames(3);

	owned = std::make_unique<TestDevice>();
	TestDevice& found = *owned;
	// Until now FindReplacement returned null and the old device stayed in use. The object keeps
	// its address when its ownership moves, so found remains valid.
	lost.Successor = std::move(owned);
	RunFrames(1);
	struct Case
	{
		const char* Name;
		float From;
		float Delay;
		float Gain;
		bool IsLooping;
		bool IsPaused;
	};
	constexpr float FRAME = 1.0f / 30.0f;
	// In the order in which the sounds began, which is also that of the new voices. Seven frames
	// have run: the loop is at 7, the held sound stopped at 3, and the one-shot and the schedule
	// date from 3, hence 4 frames. The one-shot's gain is 0.5 * 0.2 = 0.1.
	constexpr Case CASES[] = {{"the loop", 7 * FRAME, 0.0f, 0.5f, true, false},
	                          {"what is paused", 3 * FRAME, 0.0f, 1.0f, false, true},
	                          {"one sound more", 4 * FRAME, 0.0f, 0.1f, false, false},
	                          {"what is still to begin", 0.0f, 0.2f - 4 * FRAME, 1.0f, false, false}};
	ASSERT_EQ(found.Voices.size(), std::size(CASES)) << "finished sounds don't restart";
	for (std::size_t i = 0; i < std::size(CASES); ++i)
	{
		const Case& expected = CASES[i];
		const TestDevice::Played& voice = found.Voices[static_cast<AudioDevice::Voice>(i + 1)];
		EXPECT_NEAR(voice.From, expected.From, 1e-4f) << expected.Name;
		EXPECT_NEAR(voice.Delay, expected.Delay, 1e-4f) << expected.Name;
		EXPECT_FLOAT_EQ(voice.Settings.Gain, expected.Gain) << expected.Name;
		EXPECT_EQ(voice.Settings.IsLooping, expected.IsLooping) << expected.Name;
		EXPECT_EQ(voice.IsPaused, expected.IsPaused) << expected.Name;
	}
	music.Stop();
	EXPECT_TRUE(found.Voices[1].HasEnded);
	AudioOutput::SetDevice(nullptr);
}
