#pragma once

#include "engine/window/VorbisStream.h"

#include <AL/al.h>

#include <array>
#include <vector>

namespace engine
{

// Music on one source of OpenAL: only the next second of it is in memory.
class StreamedVoice
{
public:
	StreamedVoice(const AudioClip& inClip, ALuint inSource);
	StreamedVoice(const StreamedVoice&) = delete;
	StreamedVoice& operator=(const StreamedVoice&) = delete;
	// The source must have let go of its buffers.
	~StreamedVoice();

	// Puts the first pieces into the source's queue. The caller starts it.
	void Begin(float inSecond, bool inIsLooping);
	// Every frame; false at the end.
	bool Continue(bool inIsLooping);
	void Seek(float inSecond, bool inIsPaused);

private:
	bool QueuePiece(ALuint inBuffer, bool inIsLooping);
	void TakeBackPlayed();

	ALuint m_Source;
	VorbisStream m_Stream;
	int m_Channels;
	int m_Frequency;
	std::array<ALuint, 4> m_Buffers{};
	std::vector<ALuint> m_Free;
	int m_NewPieces = 0; // of the newest pass, counted back from the last one in the queue
	bool m_EndsWithPass = false;
	bool m_IsLooping = false;
};

} // namespace engine
