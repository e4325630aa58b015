#pragma once

#include "engine/core/Trackable.h"

#include <vector>

namespace engine
{
class AudioSource;
}

// Where the reloading of all weapons is heard.
class ReloadAudio
{
public:
	static inline std::vector<engine::Ref<engine::AudioSource>> AudioSourceList;
	// For deaths: nobody goes on reloading then.
	static void StopAudio();
};
