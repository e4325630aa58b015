#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class AudioSource;
}

// Fills the magazine of a first-person weapon.
class ReloaderBase : public engine::Component
{
public:
	// Where the reloading of all weapons is heard.
	static inline std::vector<engine::Ref<engine::AudioSource>> AudioSourceList;

	// For deaths: nobody goes on reloading then.
	static void StopAudio();
};
