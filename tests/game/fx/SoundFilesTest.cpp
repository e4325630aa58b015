#include "engine/audio/AudioClip.h"
#include "engine/core/Resources.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <numeric>

using namespace engine;

namespace
{

// Loudness of each kind of sound. It is the same within a kind, so that mixer groups and source volumes mean the same
// for all. The first entry whose name is part of the path counts.
struct Kind
{
	const char* Name;
	float Loudness; // dB
	float Tolerance;
};
constexpr Kind KINDS[] = {
    {"PaleComet_shot", -22.0f, 1.5f}, // has a silencer
    {"_shot", -15.5f, 3.0f},          {"explosion", -12.5f, 1.5f},  {"_reload", -23.0f, 1.5f},
    {"Weapons/", -23.0f, 4.5f},       {"Impacts/", -19.0f, 1.5f},   {"Steps/", -24.0f, 1.5f},
    {"Abilities/", -20.0f, 3.0f},     {"Level/", -20.0f, 4.5f},     {"Ambience/", -30.0f, 2.0f},
    {"Music/", -19.0f, 2.5f},         {"UI/", -22.5f, 2.5f},        {"Sprinting", -26.0f, 1.5f},
    {"Speech", -17.0f, 2.5f},         {"cash_drill", -19.0f, 1.5f}, {"_intro", -16.0f, 1.5f},
    {"_loop", -28.0f, 1.5f},
};
// Looping sounds; all others begin and end in silence. A dot marks the end of a name.
constexpr const char* ENDLESS[] = {"Ambience/", "Music/",  "drill.",      "drill_jammed.", "alarm.",
                                   "van_idle.", "flash_r", "jammer_beep", "_loop",         "Sprinting"};
constexpr const char* ENDING[] = {"victory", "defeat"};
// Too much dynamic compression would turn these into square waves, which buzz instead of banging.
constexpr const char* BANGING[] = {"_shot", "explosion"};
constexpr float MIN_PEAK = 4.5f; // crest factor of the first 0.1 s, in dB

template <class Names>
bool HoldsOne(const std::string& inPath, const Names& inNames)
{
	return std::any_of(std::begin(inNames), std::end(inNames),
	                   [&](const char* inName) { return inPath.find(inName) != std::string::npos; });
}

std::vector<std::int16_t> ReadAll(const AudioClip& inClip)
{
	if (!inClip.IsCompressed())
	{
		return inClip.ReadSamples();
	}
	OggVorbis_File file{};
	EXPECT_EQ(ov_fopen(inClip.File().c_str(), &file), 0);
	std::vector<std::int16_t> samples(static_cast<std::size_t>(inClip.SampleCount()) * inClip.Channels());
	auto* bytes = reinterpret_cast<char*>(samples.data());
	const long size = static_cast<long>(samples.size() * sizeof(std::int16_t));
	int section = 0;
	for (long done = 0, read = 1; done < size && read > 0; done += read)
	{
		read = ov_read(&file, bytes + done, static_cast<int>(std::min(size - done, 1L << 16)), 0, 2, 1, &section);
	}
	ov_clear(&file);
	return samples;
}

// Returns the loudness of the loudest 0.2 s in dB, without the rumble and hiss that ears hardly notice.
float Loudness(const std::vector<float>& inSamples, int inFrequency)
{
	const float low = std::exp(-2.0f * 3.14159f * 150.0f / static_cast<float>(inFrequency));
	const float high = std::exp(-2.0f * 3.14159f * 9000.0f / static_cast<float>(inFrequency));
	const auto window = static_cast<std::size_t>(inFrequency / 5);
	std::vector<float> power(inSamples.size() + window);
	float rumble = 0.0f;
	float heard = 0.0f;
	double sum = 0.0;
	double loudest = 0.0;
	for (std::size_t i = 0; i < power.size(); ++i)
	{
		const float sample = i < inSamples.size() ? inSamples[i] : 0.0f;
		rumble += (1.0f - low) * (sample - rumble);
		heard += (1.0f - high) * (sample - rumble - heard);
		power[i] = heard * heard;
		sum += power[i] - (i >= window ? power[i - window] : 0.0f);
		loudest = std::max(loudest, sum);
	}
	return static_cast<float>(10.0 * std::log10(loudest / static_cast<double>(window) + 1e-12));
}

// Returns the largest step from one sample to the next.
float Roughness(const std::vector<float>& inSamples, std::size_t inFrom, std::size_t inCount)
{
	float largest = 0.0f;
	for (std::size_t i = inFrom + 1; i < std::min(inFrom + inCount, inSamples.size()); ++i)
	{
		largest = std::max(largest, std::fabs(inSamples[i] - inSamples[i - 1]));
	}
	return largest;
}

float PeakOverMean(const std::vector<float>& inSamples, int inFrequency)
{
	const std::size_t count = std::min(inSamples.size(), static_cast<std::size_t>(inFrequency / 10));
	float peak = 0.0f;
	float power = 0.0f;
	for (std::size_t i = 0; i < count; ++i)
	{
		peak = std::max(peak, std::fabs(inSamples[i]));
		power += inSamples[i] * inSamples[i] / static_cast<float>(count);
	}
	return 20.0f * std::log10(peak / std::sqrt(power));
}

void Check(const std::string& inPath)
{
	const std::shared_ptr<AudioClip> clip = Resources::Load<AudioClip>(inPath);
	ASSERT_NE(clip, nullptr) << inPath;
	const std::vector<std::int16_t> stored = ReadAll(*clip);
	const auto channels = static_cast<std::size_t>(clip->Channels());
	std::vector<float> samples(stored.size() / channels);
	int peak = 0;
	for (std::size_t i = 0; i < stored.size(); ++i)
	{
		peak = std::max(peak, std::abs(static_cast<int>(stored[i])));
		samples[i / channels] += static_cast<float>(stored[i]) / 32768.0f / static_cast<float>(channels);
	}
	EXPECT_LT(peak, 32000) << inPath << " is clipped";

	const std::size_t near = static_cast<std::size_t>(clip->Frequency()) / 20;
	if (HoldsOne(inPath + ".", ENDLESS) && !HoldsOne(inPath, ENDING))
	{
		const float usual = std::max(Roughness(samples, 0, near), Roughness(samples, samples.size() - near, near));
		EXPECT_LT(std::fabs(samples.front() - samples.back()), usual * 1.3f + 0.01f)
		    << inPath << " clicks as it repeats";
	}
	else
	{
		EXPECT_LT(std::max(std::fabs(samples.front()), std::fabs(samples.back())), 0.02f) << inPath << " clicks";
	}

	if (HoldsOne(inPath, BANGING))
	{
		EXPECT_GE(PeakOverMean(samples, clip->Frequency()), MIN_PEAK) << inPath << " buzzes";
	}

	const auto* kind = std::find_if(std::begin(KINDS), std::end(KINDS),
	                                [&](const Kind& inKind) { return inPath.find(inKind.Name) != std::string::npos; });
	ASSERT_NE(kind, std::end(KINDS)) << inPath;
	EXPECT_NEAR(Loudness(samples, clip->Frequency()), kind->Loudness, kind->Tolerance) << inPath;
}

} // namespace

TEST(SoundFiles, NoneClipsOrClicksAndAllOfAKindAreEquallyLoud)
{
	const std::filesystem::path top = Resources::DataFolder();
	int count = 0;
	std::uintmax_t bytes = 0;
	for (const auto& entry : std::filesystem::recursive_directory_iterator(top))
	{
		if (entry.path().extension() == ".ogg" || entry.path().extension() == ".wav")
		{
			Check(entry.path().lexically_relative(top).replace_extension().string());
			++count;
			bytes += entry.file_size();
		}
	}
	EXPECT_GT(count, 0);
	EXPECT_LE(bytes, 25'000'000u) << "players wait for this download";
}
