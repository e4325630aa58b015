#include "engine/window/VorbisStream.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace engine
{

VorbisStream::VorbisStream(const AudioClip& inClip)
    : m_Channels(inClip.Channels()), m_StoredCount(inClip.StoredCount()), m_SampleCount(inClip.SampleCount())
{
	m_IsOpen = ov_fopen(inClip.File().c_str(), &m_File) == 0;
	if (!m_IsOpen)
	{
		Log::Error("The sound " + inClip.File() + " is damaged");
	}
}

VorbisStream::~VorbisStream()
{
	if (m_IsOpen)
	{
		ov_clear(&m_File);
	}
}

void VorbisStream::Seek(int inSample)
{
	m_Place = std::clamp(inSample, 0, m_SampleCount);
	if (m_IsOpen && m_Place < m_StoredCount)
	{
		ov_pcm_seek(&m_File, m_Place);
	}
}

std::vector<std::int16_t> VorbisStream::Read(int inCount)
{
	const int count = std::min(inCount, m_SampleCount - m_Place);
	const int stored = std::clamp(m_StoredCount - m_Place, 0, count);
	m_Place += count;
	std::vector<std::int16_t> samples(static_cast<std::size_t>(count) * m_Channels);
	auto* place = reinterpret_cast<char*>(samples.data());
	char* const end = place + static_cast<std::ptrdiff_t>(stored) * m_Channels * static_cast<int>(sizeof(std::int16_t));
	while (m_IsOpen && place < end)
	{
		constexpr int IS_BIG_ENDIAN = 0;
		constexpr int IS_SIGNED = 1;
		int section = 0;
		const long got = ov_read(&m_File, place, static_cast<int>(end - place), IS_BIG_ENDIAN, sizeof(std::int16_t),
		                         IS_SIGNED, &section);
		if (got <= 0)
		{
			break; // the rest stays silent
		}
		place += got;
	}
	return samples;
}

} // namespace engine
