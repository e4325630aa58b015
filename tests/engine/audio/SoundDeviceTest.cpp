#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/frame/Frame.h"
#include "engine/render/Window.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include <unistd.h>

using namespace engine;

namespace
{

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

} // namespace

// The sound library writes into a file what a player would hear.
TEST(SoundDevice, PlaysMusicAndSoundsInSpace)
{
	const std::filesystem::path folder =
	    std::filesystem::path(testing::TempDir()) / ("heist-sound-" + std::to_string(getpid()));
	std::filesystem::create_directories(folder);
	const std::string heard = folder / "heard";
	std::ofstream(heard + ".conf") << "[general]\nsample-type=int16\nfrequency=44100\n[wave]\nfile=" << heard
	                               << ".wav\n";
	setenv("ALSOFT_CONF", (heard + ".conf").c_str(), 1);
	setenv("ALSOFT_DRIVERS", "wave", 1);
	const LogLines log;
	WindowOptions options;
	options.IsOffscreen = true;
	options.Width = options.Height = 16;
	ASSERT_TRUE(Window::Open(options));
	SceneObject::Create("Ears").AddComponent<AudioListener>();
	const AudioSource& music = Play("Music", "Sounds/Music/lobby", {}, true);
	AudioSource& shot = Play("Shot", "Sounds/Weapons/M16_shot", {3.0f, 0.0f, 2.0f}, false);
	const auto written = [&] {
		std::error_code none;
		const auto size = std::filesystem::file_size(heard + ".wav", none);
		return none ? 0 : size;
	};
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
	const std::size_t silent = static_cast<std::size_t>(std::count(sound.begin(), sound.end(), '\0'));
	EXPECT_LT(silent, sound.size() / 2);
	EXPECT_THAT(log.Complaints(), testing::IsEmpty());
	std::filesystem::remove_all(folder);
}
