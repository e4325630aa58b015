/*
 * Loads the description of a WAV or Ogg Vorbis file and, for WAV data, its samples as 16-bit
 * integers. LoadResource finds the file and has the matching header reader fill in channels,
 * frequency and length, without keeping the sound data. ReadSamples later opens the file again and
 * depends on the offset and sample size that ReadWavHeader stored. The stored count tells how many
 * samples the file has, the sample count how many the clip lasts.
 */
#include "engine/audio/AudioClip.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <set>

namespace engine
{

namespace
{

// Reads a little-endian number.
std::uint32_t ReadNumber(const char* inBytes, int inCount)
{
	// Starts with the last byte, the most significant: 0x44 0xAC gives 0xAC, then 0xAC44, which is
	// 44100.
	std::uint32_t number = 0;
	for (int i = inCount - 1; i >= 0; --i)
	{
		number = (number << 8) | static_cast<unsigned char>(inBytes[i]);
	}
	return number;
}

constexpr std::uint32_t FORMAT_INTEGERS = 1;
constexpr std::uint32_t FORMAT_FLOATS = 3;
constexpr std::uint32_t FORMAT_EXTENDED = 0xfffe; // the real format follows later in the header

// An Ogg file consists of pages: a header of this size, the sizes of up to 255 segments, then the segments.
constexpr std::size_t PAGE_HEAD = 27;
// With 27 + 255 + 65025 = 65307 bytes, the end of a file is sure to include the start of its last
// page.
constexpr std::size_t MAX_PAGE = PAGE_HEAD + 255 + 255 * 255;
constexpr std::size_t SERIAL_NUMBER_OFFSET = 14; // offset of the serial number of the stream
constexpr std::uint32_t NO_TIME = 0xffffffffu;

} // namespace

std::shared_ptr<AudioClip> AudioClip::LoadResource(const std::string& inPath)
{
	const std::optional<std::string> file = Resources::FindFile(inPath, {".wav", ".ogg"});
	std::shared_ptr<AudioClip> clip(new AudioClip());
	clip->m_Name = inPath.substr(inPath.rfind('/') + 1);
	if (file)
	{
		clip->m_File = *file;
		clip->m_IsCompressed = file->ends_with(".ogg");
		if (clip->m_IsCompressed ? clip->ReadOggHeader() : clip->ReadWavHeader())
		{
			return clip;
		}
	}
	// Remembers the paths that failed, so a sound that is requested again and again is reported
	// once.
	static std::set<std::string> reported;
	if (reported.insert(inPath).second)
	{
		Log::Warning(file ? "The sound '" + inPath + "' is not a readable sound file"
		                  : "There is no sound '" + inPath + "'");
	}
	return nullptr;
}

// The first page holds the format, and the last one the length.
bool AudioClip::ReadOggHeader()
{
	std::ifstream stream(m_File, std::ios::binary | std::ios::ate);
	const auto fileSize = static_cast<std::size_t>(std::max<std::streamoff>(stream.tellg(), 0));
	// Room for the page header, one segment size and 16 bytes of sound header: 11 to recognize it,
	// 1 for the channels and 4 for the frequency.
	char first[PAGE_HEAD + 1 + 16] = {};
	const char* const sound = first + PAGE_HEAD + 1;
	stream.seekg(0);
	if (!stream.read(first, sizeof(first)) || std::memcmp(first, "OggS", 4) != 0 ||
	    std::memcmp(sound, "\1vorbis\0\0\0\0", 11) != 0)
	{
		return false;
	}
	m_Channels = static_cast<int>(ReadNumber(sound + 11, 1));
	m_Frequency = static_cast<int>(ReadNumber(sound + 12, 4));
	std::string end(std::min(fileSize, MAX_PAGE), '\0');
	stream.seekg(static_cast<std::streamoff>(fileSize - end.size()));
	stream.read(end.data(), static_cast<std::streamsize>(end.size()));
	// Searches backwards for the last page that has a time. "OggS" can also occur by chance within
	// sound data, so the serial number must match that of the first page. Place 0 ends the loop,
	// since place - 1 would wrap around.
	for (std::size_t place = end.rfind("OggS"); place != std::string::npos && m_SampleCount == 0;
	     place = place > 0 ? end.rfind("OggS", place - 1) : std::string::npos)
	{
		const char* page = end.data() + place;
		const bool isWhole = place + PAGE_HEAD <= end.size();
		if (isWhole && std::memcmp(page + SERIAL_NUMBER_OFFSET, first + SERIAL_NUMBER_OFFSET, 4) == 0 &&
		    ReadNumber(page + 6, 4) != NO_TIME)
		{
			m_SampleCount = static_cast<int>(ReadNumber(page + 6, 4));
		}
	}
	m_StoredCount = m_SampleCount;
	return m_SampleCount > 0 && m_Frequency > 0 && m_Channels >= 1 && m_Channels <= 2;
}

bool AudioClip::ReadWavHeader()
{
	std::ifstream stream(m_File, std::ios::binary | std::ios::ate);
	const auto fileSize = static_cast<std::uint64_t>(std::max<std::streamoff>(stream.tellg(), 0));
	char bytes[40] = {};
	stream.seekg(0);
	if (!stream.read(bytes, 12) || std::memcmp(bytes, "RIFF", 4) != 0 || std::memcmp(bytes + 8, "WAVE", 4) != 0)
	{
		return false;
	}
	std::uint64_t place = 12;
	std::uint32_t frameSize = 0;
	while (stream.seekg(static_cast<std::streamoff>(place)) && stream.read(bytes, 8))
	{
		const std::uint32_t size = ReadNumber(bytes + 4, 4);
		place += 8;
		if (std::memcmp(bytes, "data", 4) == 0)
		{
			// Programs that write while recording leave the size open.
			const std::uint64_t available = std::min<std::uint64_t>(size, fileSize - place);
			m_DataOffset = static_cast<std::uint32_t>(place);
			// Without a format chunk before the data, the frame size is still 0; the count then
			// becomes 0 and the file is refused.
			m_StoredCount = frameSize != 0 ? static_cast<int>(available / frameSize) : 0;
			m_SampleCount = m_StoredCount;
			return m_SampleCount > 0;
		}
		if (std::memcmp(bytes, "fmt ", 4) == 0)
		{
			// Reads at least the 16 bytes of the basic format and at most what the buffer holds.
			// If the chunk is too short for the extended format, the bytes at 24 are still zero
			// and the samples count as integers.
			stream.read(bytes, std::clamp<std::streamsize>(size, 16, sizeof(bytes)));
			const std::uint32_t format = ReadNumber(bytes, 2);
			m_IsFloat = (format == FORMAT_EXTENDED ? ReadNumber(bytes + 24, 2) : format) == FORMAT_FLOATS;
			m_Channels = static_cast<int>(ReadNumber(bytes + 2, 2));
			m_Frequency = static_cast<int>(ReadNumber(bytes + 4, 4));
			m_BytesPerSample = static_cast<int>(ReadNumber(bytes + 14, 2)) / 8;
			frameSize = static_cast<std::uint32_t>(m_BytesPerSample * m_Channels);
			const bool isKnown = format == FORMAT_INTEGERS || format == FORMAT_FLOATS || format == FORMAT_EXTENDED;
			if (!stream || !isKnown || m_Channels < 1 || m_Channels > 2 || m_Frequency < 1 || m_BytesPerSample < 1 ||
			    m_BytesPerSample > 4 || (m_IsFloat && m_BytesPerSample != 4))
			{
				return false;
			}
		}
		// Chunks are padded to an even size: one of 5 bytes takes up 6.
		place += size + (size & 1u);
	}
	return false;
}

// Makes a clip of the given length, at least one sample, from the same file. It may be longer than
// the stored sound; ReadSamples then leaves the rest silent.
std::shared_ptr<AudioClip> AudioClip::FirstSamples(std::string inName, int inSampleCount) const
{
	std::shared_ptr<AudioClip> clip(new AudioClip(*this));
	clip->m_Name = std::move(inName);
	clip->m_SampleCount = std::max(inSampleCount, 1);
	clip->m_StoredCount = std::min(m_StoredCount, clip->m_SampleCount);
	return clip;
}

std::vector<std::int16_t> AudioClip::ReadSamples() const
{
	const auto storedValues = static_cast<std::size_t>(m_StoredCount) * m_Channels;
	std::vector<char> bytes(storedValues * m_BytesPerSample);
	std::ifstream stream(m_File, std::ios::binary);
	stream.seekg(m_DataOffset);
	stream.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));

	// Starts out as zeros, and the loop fills in just the stored values.
	std::vector<std::int16_t> samples(static_cast<std::size_t>(m_SampleCount) * m_Channels);
	for (std::size_t i = 0; i < storedValues; ++i)
	{
		const char* value = bytes.data() + i * m_BytesPerSample;
		if (m_IsFloat)
		{
			float level = 0.0f;
			std::memcpy(&level, value, sizeof(level));
			// Levels beyond full scale are clamped, so 1.5 gives 32767 instead of overflowing.
			samples[i] = static_cast<std::int16_t>(std::lround(std::clamp(level, -1.0f, 1.0f) * 32767.0f));
		}
		else if (m_BytesPerSample == 1)
		{
			// 8-bit samples are unsigned, all others signed.
			samples[i] = static_cast<std::int16_t>((static_cast<unsigned char>(*value) - 128) * 256);
		}
		else
		{
			// Takes the upper two bytes and drops the finer ones: of 24 bits, those at 1 and 2.
			samples[i] = static_cast<std::int16_t>(ReadNumber(value + m_BytesPerSample - 2, 2));
		}
	}
	return samples;
}

} // namespace engine
