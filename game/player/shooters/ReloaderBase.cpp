#include "game/player/shooters/ReloaderBase.h"

#include "engine/audio/AudioSource.h"

void ReloaderBase::StopAudio()
{
	for (const engine::Ref<engine::AudioSource>& source : AudioSourceList)
	{
		if (source)
		{
			source->Stop();
		}
	}
}
