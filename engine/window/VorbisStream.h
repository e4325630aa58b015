#pragma once

#include <vorbis/vorbisfile.h>

#include <cstdint>
#include <vector>

namespace engine
{

class AudioClip;

// Decodes an Ogg Vorbis clip piece by piece.
class VorbisStream
{
public:
	// If the file is damaged, logs an error with its name and returns silence instead.
	explicit VorbisStream(const AudioClip& inClip);
	VorbisStream(const VorbisStream&) = delete;
	VorbisStream& operator=(const VorbisStream&) = delete;
	~VorbisStream();

	// inSample is counted per channel.
	void Seek(int inSample);
	// Returns the next inCount samples per channel, interleaved; fewer at the end of the clip.
	std::vector<std::int16_t> Read(int inCount);

private:
	OggVorbis_File m_File{};
	bool m_IsOpen = false;
	int m_Channels;
	int m_StoredCount;
	int m_SampleCount;
	int m_Place = 0;
};

} // namespace engine
