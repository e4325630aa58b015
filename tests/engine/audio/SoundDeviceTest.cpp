/*
 * Checks what is really heard, by examining recorded samples or asking a virtual sound server
 * where sound arrives. The recorder tests start Window::RecordSound, play sounds over a known
 * span, and remove the device before Read loads the file and Peak measures parts of it. The others
 * open a window through an OpenAL driver named in the environment, so variables and settings files
 * must be in place before OpenThrough.
 */
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/render/Window.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/VirtualSoundServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

#include <unistd.h>

using namespace engine;

namespace
{

// A sound placed exactly at the origin is played without position, at a spatial blend of 0;
// elsewhere it is fully positional. The settings precede Play so that they apply from the first
// sample.
AudioSource& Play(const char* inName, const char* inClip, const Vector3& inPlace, bool inIsLooping)
{
	SceneObject& object = SceneObject::Create(inName);
	object.SetPosition(inPlace);
	auto& source = object.AddComponent<AudioSource>();
	source.SetSpatialBlend(inPlace == Vector3::Zero() ? 0.0f : 1.0f);
	source.SetClip(Resources::Load<AudioClip>(inClip));
	source.SetLooping(inIsLooping);
	source.Play();
	return source;
}

// Temporary folder, deleted with this object.
class OwnFolder
{
public:
	// The process number keeps tests that run at the same time in separate processes out of each
	// other's folder.
	OwnFolder() : Path(std::filesystem::path(testing::TempDir()) / ("heist-sound-" + std::to_string(getpid())))
	{
		std::filesystem::create_directories(Path);
	}
	~OwnFolder() { std::filesystem::remove_all(Path); }

	const std::filesystem::path Path;
};

// Absolute samples of the left channel that the recorder wrote for a kind of sound.
std::vector<float> Read(const std::filesystem::path& inFolder, const char* inKind = "weapons.wav")
{
	std::ifstream file(inFolder / inKind, std::ios::binary);
	const std::string sound{std::istreambuf_iterator<char>(file), {}};
	constexpr std::size_t HEAD = 44;
	std::vector<float> samples;
	// Steps over pairs of 16-bit samples and reads the first of each pair. An incomplete pair at
	// the end is dropped, and a file that can't be opened gives an empty result.
	for (std::size_t at = HEAD; at + 4 <= sound.size(); at += 4)
	{
		std::int16_t sample = 0;
		// Copied because the bytes of a string need not be aligned for a 16-bit read.
		std::memcpy(&sample, sound.data() + at, sizeof(sample));
		samples.push_back(std::fabs(static_cast<float>(sample) / 32768.0f));
	}
	return samples;
}

// Without a visible window there is no sound, unless ALSOFT_DRIVERS names a driver.
bool OpenThrough(const char* inDriver)
{
	setenv("ALSOFT_DRIVERS", inDriver, 1);
	WindowOptions options;
	options.IsOffscreen = true;
	options.Width = options.Height = 16;
	return Window::Open(options);
}

// Loudest sample between two times in seconds, the end excluded: 0.9 to 1.2 covers samples 39690
// to 52919. Times past the end are cut to the length of the recording. The range must contain at
// least one sample, as the result of max_element is read without a check.
float Peak(const std::vector<float>& inSamples, double inFrom, double inTo)
{
	const auto at = [&](double inSecond) {
		return inSamples.begin() + std::min(std::lround(inSecond * 44100.0), static_cast<long>(inSamples.size()));
	};
	return *std::max_element(at(inFrom), at(inTo));
}

} // namespace

// The tail of an automatic gun's last shot starts like this; from the beginning it would sound like another shot.
TEST(SoundDevice, LateScheduledSoundStartsAtItsPosition)
{
	const OwnFolder folder;
	Window::RecordSound(folder.Path);
	AudioSource& shot = SceneObject::Create("Shot").AddComponent<AudioSource>();
	shot.SetClip(Resources::Load<AudioClip>("Sounds/Weapons/M16_shot"));
	shot.SetPlaybackTime(0.1f);
	shot.PlayScheduled(AudioSource::ClockNow() + 0.05);
	RunSeconds(1.0);
	shot.Play();
	RunSeconds(1.0);
	// Ends the recording, so that the file is complete when it is read.
	AudioOutput::SetDevice(nullptr);

	const std::vector<float> heard = Read(folder.Path);
	// The second, unscheduled playback begins at 1.0 s and includes the loud start of the shot, so
	// it is the measure for the first one.
	const float bang = Peak(heard, 0.9, 1.2);
	EXPECT_GT(bang, 0.3f);
	EXPECT_LT(Peak(heard, 0.0, 0.045), 0.001f);
	EXPECT_GT(Peak(heard, 0.05, 0.1), bang * 0.02f);
	// The scheduled playback skipped the first 0.1 s of the clip. If it had begun at the start, it
	// would be as loud as the bang.
	EXPECT_LT(Peak(heard, 0.05, 0.9), bang * 0.6f);
}

TEST(SoundDevice, StoppedSoundFadesOutWithoutAClick)
{
	const OwnFolder folder;
	Window::RecordSound(folder.Path);
	AudioSource& tone = Play("Tone", "Sounds/Weapons/flash_ringing", {}, true);
	RunSeconds(0.5);
	tone.Stop();
	RunSeconds(0.3);
	AudioOutput::SetDevice(nullptr);

	const std::vector<float> heard = Read(folder.Path);
	const float loud = Peak(heard, 0.3, 0.45);
	// Searches backwards for the last sample above 2% of the normal level. The distance from there
	// to rend counts the samples up to and including it, which gives the time when the tone ended.
	const auto last =
	    std::find_if(heard.rbegin(), heard.rend(), [&](float inSample) { return inSample > loud * 0.02f; });
	const double end = static_cast<double>(heard.rend() - last) / 44100.0;
	EXPECT_NEAR(end, 0.5, 0.06);
	// A sound that is cut off would keep its full level until the last sample.
	EXPECT_LT(Peak(heard, end - 0.003, end), loud * 0.5f);
}

// As for a player who respawns beside a loop that was out of earshot.
TEST(SoundDevice, LoopThatBecomesAudibleFadesInWithoutAClick)
{
	const OwnFolder folder;
	Window::RecordSound(folder.Path);
	SceneObject& ears = SceneObject::Create("Ears");
	ears.AddComponent<AudioListener>();
	AudioSource& band = Play("Band", "Sounds/Music/lobby", {1.0f, 0.0f, 0.0f}, true);
	band.SetRolloff(AudioRolloff::Linear);
	band.SetMaxDistance(10.0f);
	constexpr int RETURNS = 3;
	for (int i = 0; i < RETURNS; ++i)
	{
		// Far beyond the maximum distance of 10, so the loop is silent. A round takes one second,
		// 0.8 s away and 0.2 s beside the band, so round i becomes audible shortly after i + 0.8.
		ears.SetPosition({100.0f, 0.0f, 0.0f});
		RunSeconds(0.8);
		ears.SetPosition({});
		RunSeconds(0.2);
	}
	AudioOutput::SetDevice(nullptr);

	const std::vector<float> heard = Read(folder.Path, "music.wav");
	for (int i = 0; i < RETURNS; ++i)
	{
		const double begin = i + 0.8 + Time::SERVER_FRAME; // the device is updated at the end of the frame
		// The level once the fade is over. The first 0.2 ms, about nine samples, must stay well
		// below it.
		const float loud = Peak(heard, begin, begin + 0.15);
		EXPECT_LT(Peak(heard, begin - 0.1, begin), 0.001f);
		EXPECT_GT(loud, 0.05f);
		// Some versions of the sound library reach full volume within a millisecond.
		EXPECT_LT(Peak(heard, begin, begin + 0.0002), loud * 0.2f);
	}
}

// OpenAL's wave driver writes the output into a file.
TEST(SoundDevice, PlaysMusicAndPositionalSounds)
{
	const OwnFolder folder;
	const std::string heard = folder.Path / "heard";
	// The stream is a temporary, so the settings are written and closed before the library reads
	// them.
	std::ofstream(heard + ".conf") << "[general]\nsample-type=int16\nfrequency=44100\n[wave]\nfile=" << heard
	                               << ".wav\n";
	setenv("ALSOFT_CONF", (heard + ".conf").c_str(), 1);
	const LogLines log;
	ASSERT_TRUE(OpenThrough("wave"));
	SceneObject::Create("Ears").AddComponent<AudioListener>();
	const AudioSource& music = Play("Music", "Sounds/Music/lobby", {}, true);
	AudioSource& shot = Play("Shot", "Sounds/Weapons/M16_shot", {3.0f, 0.0f, 2.0f}, false);
	// The driver may not have created the file yet; the error code turns that into 0 instead of an
	// exception.
	const auto written = [&] {
		std::error_code none;
		const auto size = std::filesystem::file_size(heard + ".wav", none);
		return none ? 0 : size;
	};
	// The driver plays in real time, so the loop sleeps as long as the frame time it simulates. It
	// gives up after 2000 rounds, at least 20 s.
	const auto run = [&](auto inIsDone) {
		for (int i = 0; i < 2000 && !inIsDone(); ++i)
		{
			Frame::Run(0.01);
			std::this_thread::sleep_for(std::chrono::milliseconds(10));
		}
		EXPECT_TRUE(inIsDone());
	};
	run([&] { return !shot.IsPlaying() && written() > 400'000; });
	shot.Holder().Destroy();
	Frame::Run(0.01);
	EXPECT_TRUE(music.IsPlaying());
	Window::Close();

	std::ifstream file(heard + ".wav", std::ios::binary);
	const std::string sound{std::istreambuf_iterator<char>(file), {}};
	// Silence consists of zero bytes, so a recording with sound in it has far fewer of them.
	const std::size_t silent = static_cast<std::size_t>(std::count(sound.begin(), sound.end(), '\0'));
	EXPECT_LT(silent, sound.size() / 2);
	EXPECT_THAT(log.Complaints(), testing::IsEmpty());
}

namespace
{

// The player connects a headset after the start, or chooses it in the desktop's settings.
void ExpectSoundAfterANewHeadset(const char* inWhere, const char* inPlayersSettings)
{
	// A skip or a failed assertion returns from this function only, so the tests do nothing after
	// calling it.
	if (!VirtualSoundServer::IsInstalled())
	{
		GTEST_SKIP() << "PulseAudio would replace the sound server of this desktop";
	}
	const OwnFolder folder;
	std::ofstream(folder.Path / ".alsoftrc") << inPlayersSettings;
	// The library looks for the player's settings in the home folder. Redirecting it, and clearing
	// the other variable, keeps the settings of whoever runs the test out of the result.
	setenv("HOME", folder.Path.c_str(), 1);
	unsetenv("XDG_CONFIG_HOME");
	const VirtualSoundServer server(folder.Path, {"speakers", "headset"});
	ASSERT_TRUE(OpenThrough("pulse"));
	Play("Tone", "Sounds/Weapons/flash_ringing", {}, true);
	RunSeconds(0.1);
	// Confirms the starting point; otherwise sound from the expected device could have been there
	// before the choice.
	EXPECT_TRUE(server.IsHeardOnlyFrom("speakers"));
	server.ChooseDevice("headset");
	EXPECT_TRUE(server.IsHeardOnlyFrom(inWhere));
	Window::Close();
}

} // namespace

TEST(SoundDevice, SoundMovesToANewDefaultDevice)
{
	ExpectSoundAfterANewHeadset("headset", "");
}

// This setting forbids moving a stream, so the sound has to stay on the speakers although the
// default is now the headset.
TEST(SoundDevice, DeviceChangesRespectThePlayersOpenAlSettings)
{
	ExpectSoundAfterANewHeadset("speakers", "[pulse]\nallow-moves = false\n");
}
