/*
 * Silences every reload sound in the shared list, skipping empty references.
 */
#include "game/fx/audio/ReloadAudio.h"

#include "engine/audio/AudioSource.h"

void ReloadAudio::StopAudio()
{
	for (const engine::Ref<engine::AudioSource>& source : AudioSourceList)
	{
		if (source)
		{
			source->Stop();
		}
	}
}
