#pragma once

#include "engine/core/Trackable.h"

#include <vector>

namespace engine
{
class AudioSource;
}

// Where the player hears himself reload, one source for each of his weapons.
class ReloadAudio
{
public:
	static inline std::vector<engine::Ref<engine::AudioSource>> AudioSourceList;
	// For his death.
	static void StopAudio();
};
