#include "engine/window/StreamedVoice.h"

#include "engine/audio/AudioClip.h"

#include <algorithm>

namespace engine
{

StreamedVoice::StreamedVoice(const AudioClip& inClip, ALuint inSource)
    : m_Source(inSource), m_Stream(inClip), m_Channels(inClip.Channels()), m_Frequency(inClip.Frequency())
{
	alGenBuffers(static_cast<ALsizei>(m_Buffers.size()), m_Buffers.data());
	m_Free.assign(m_Buffers.begin(), m_Buffers.end());
}

StreamedVoice::~StreamedVoice()
{
	alDeleteBuffers(static_cast<ALsizei>(m_Buffers.size()), m_Buffers.data());
}

void StreamedVoice::Begin(float inSecond, bool inIsLooping)
{
	m_Stream.Seek(static_cast<int>(inSecond * static_cast<float>(m_Frequency)));
	m_NewPieces = 0;
	m_EndsWithPass = false;
	m_IsLooping = inIsLooping;
	while (!m_Free.empty() && QueueBuffer(m_Free.back(), inIsLooping))
	{
		m_Free.pop_back();
	}
}

bool StreamedVoice::QueueBuffer(ALuint inBuffer, bool inIsLooping)
{
	const int length = m_Frequency / static_cast<int>(m_Buffers.size());
	std::vector<std::int16_t> samples = m_Stream.Read(length);
	if (samples.empty() && inIsLooping)
	{
		m_Stream.Seek(0);
		m_NewPieces = 0;
		samples = m_Stream.Read(length);
	}
	if (samples.empty())
	{
		return false;
	}
	alBufferData(inBuffer, m_Channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
	             static_cast<ALsizei>(samples.size() * sizeof(std::int16_t)), m_Frequency);
	alSourceQueueBuffers(m_Source, 1, &inBuffer);
	++m_NewPieces;
	return true;
}

void StreamedVoice::UnqueuePlayed()
{
	ALint played = 0;
	alGetSourcei(m_Source, AL_BUFFERS_PROCESSED, &played);
	for (; played > 0; --played)
	{
		ALuint buffer = 0;
		alSourceUnqueueBuffers(m_Source, 1, &buffer);
		// The silence before a delayed start has its own buffer.
		if (std::find(m_Buffers.begin(), m_Buffers.end(), buffer) != m_Buffers.end())
		{
			m_Free.push_back(buffer);
		}
	}
}

void StreamedVoice::Seek(float inSecond, bool inIsPaused)
{
	alSourceStop(m_Source); // marks all its buffers as processed
	UnqueuePlayed();
	Begin(inSecond, m_IsLooping);
	// Starting in the middle of the samples would click. OpenAL fades in everything that does not start at the first
	// one.
	alSourcei(m_Source, AL_SAMPLE_OFFSET, 1);
	alSourcePlay(m_Source);
	if (inIsPaused)
	{
		alSourcePause(m_Source);
	}
}

bool StreamedVoice::Continue(bool inIsLooping)
{
	m_IsLooping = inIsLooping;
	UnqueuePlayed();
	ALint waiting = 0;
	alGetSourcei(m_Source, AL_BUFFERS_QUEUED, &waiting);
	// Looping was switched off when the next loop was already queued.
	m_EndsWithPass = !inIsLooping && (m_EndsWithPass || waiting > m_NewPieces);
	if (m_EndsWithPass)
	{
		return waiting > m_NewPieces;
	}
	while (!m_Free.empty() && QueueBuffer(m_Free.back(), inIsLooping))
	{
		m_Free.pop_back();
		++waiting;
	}
	ALint state = AL_PLAYING;
	alGetSourcei(m_Source, AL_SOURCE_STATE, &state);
	if (waiting > 0 && state == AL_STOPPED)
	{
		alSourcePlay(m_Source); // after a frame longer than the queue
	}
	return waiting > 0;
}

} // namespace engine
