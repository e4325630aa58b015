#pragma once

#include "engine/core/DeviceResource.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

// A sound. Its length is known without a sound device and without reading its samples; only devices read those, and
// only they can read those of an Ogg Vorbis file.
class AudioClip
{
public:
	// DATA/PATH.wav or .ogg. A missing or unreadable file is none and one logged line, however often it is asked for.
	static std::shared_ptr<AudioClip> LoadResource(const std::string& inPath);

	// A clip of the first samples of this one, counted for each channel; beyond its end there is silence.
	std::shared_ptr<AudioClip> FirstSamples(std::string inName, int inSampleCount) const;

	const std::string& Name() const { return m_Name; }
	float Length() const { return static_cast<float>(m_SampleCount) / static_cast<float>(m_Frequency); }
	int SampleCount() const { return m_SampleCount; } // for each channel
	int Channels() const { return m_Channels; }
	int Frequency() const { return m_Frequency; }

	const std::string& File() const { return m_File; }
	// Ogg Vorbis; otherwise the samples stand in the file as they are.
	bool IsCompressed() const { return m_IsCompressed; }
	// How many the file has for each channel. The clip may be longer.
	int StoredCount() const { return m_StoredCount; }
	// All of them from a file that is not compressed, the channels in turn, in 16 bits.
	std::vector<std::int16_t> ReadSamples() const;

	mutable DeviceResource DeviceData;

private:
	AudioClip() = default;

	bool ReadWavHeader();
	bool ReadOggHeader();

	std::string m_Name;
	int m_SampleCount = 0;
	int m_Channels = 1;
	int m_Frequency = 44100;

	// Where the samples stand.
	std::string m_File;
	std::uint32_t m_DataOffset = 0;
	int m_StoredCount = 0; // samples for each channel in the file
	int m_BytesPerSample = 2;
	bool m_IsFloat = false;
	bool m_IsCompressed = false;
};

} // namespace engine
