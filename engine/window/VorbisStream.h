#pragma once

#include <vorbis/vorbisfile.h>

#include <cstdint>
#include <vector>

namespace engine
{

class AudioClip;

// Reads a compressed clip piece by piece.
class VorbisStream
{
public:
	// A damaged file is one logged error with its name, and silence as long as the clip.
	explicit VorbisStream(const AudioClip& inClip);
	VorbisStream(const VorbisStream&) = delete;
	VorbisStream& operator=(const VorbisStream&) = delete;
	~VorbisStream();

	// Samples are counted for each channel.
	void Seek(int inSample);
	// So many from here on, the channels in turn; fewer at the clip's end.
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
