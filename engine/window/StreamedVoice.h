#pragma once

#include "engine/window/VorbisStream.h"

#include <AL/al.h>

#include <array>
#include <vector>

namespace engine
{

// Audio streaming to an OpenAL source: only the next second of the music is in memory.
class StreamedVoice
{
public:
	StreamedVoice(const AudioClip& inClip, ALuint inSource);
	StreamedVoice(const StreamedVoice&) = delete;
	StreamedVoice& operator=(const StreamedVoice&) = delete;
	// The source must have released its buffers.
	~StreamedVoice();

	// Queues the first buffers. The caller starts the source.
	void Begin(float inSecond, bool inIsLooping);
	// Call it every frame. Refills the queue; returns false at the end.
	bool Continue(bool inIsLooping);
	void Seek(float inSecond, bool inIsPaused);

private:
	bool QueueBuffer(ALuint inBuffer, bool inIsLooping);
	void UnqueuePlayed();

	ALuint m_Source;
	VorbisStream m_Stream;
	int m_Channels;
	int m_Frequency;
	std::array<ALuint, 4> m_Buffers{};
	std::vector<ALuint> m_Free;
	int m_NewPieces = 0; // buffers queued since the last loop began
	bool m_EndsWithPass = false;
	bool m_IsLooping = false;
};

} // namespace engine
