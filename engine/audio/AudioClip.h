#pragma once

#include "engine/core/DeviceResource.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

// A sound asset. Loading it only reads its format and length; the audio device reads the samples and decodes Ogg
// Vorbis.
class AudioClip
{
public:
	// Loads DATA/PATH.wav or .ogg. Returns nullptr if the file is missing or unreadable, which is logged once.
	static std::shared_ptr<AudioClip> LoadResource(const std::string& inPath);

	// Returns a clip of the first samples of this one, counted per channel. Beyond its end there is silence.
	std::shared_ptr<AudioClip> FirstSamples(std::string inName, int inSampleCount) const;

	const std::string& Name() const { return m_Name; }
	float Length() const { return static_cast<float>(m_SampleCount) / static_cast<float>(m_Frequency); }
	int SampleCount() const { return m_SampleCount; } // per channel
	int Channels() const { return m_Channels; }
	int Frequency() const { return m_Frequency; }

	const std::string& File() const { return m_File; }
	// Ogg Vorbis; otherwise uncompressed PCM (WAV).
	bool IsCompressed() const { return m_IsCompressed; }
	// Samples per channel in the file. The clip may be longer.
	int StoredCount() const { return m_StoredCount; }
	// Reads all samples of an uncompressed file as 16-bit integers, with interleaved channels.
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

	// Position and format of the samples.
	std::string m_File;
	std::uint32_t m_DataOffset = 0;
	int m_StoredCount = 0; // samples per channel in the file
	int m_BytesPerSample = 2;
	bool m_IsFloat = false;
	bool m_IsCompressed = false;
};

} // namespace engine
