#pragma once

#include "engine/core/Trackable.h"

#include <vector>

namespace engine
{
class AudioSource;
}

// Audio sources of the local player's reload sounds, one per weapon.
class ReloadAudio
{
public:
	static inline std::vector<engine::Ref<engine::AudioSource>> AudioSourceList;
	// Called when the player dies.
	static void StopAudio();
};
