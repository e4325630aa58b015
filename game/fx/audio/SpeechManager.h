#pragma once

#include "game/core/scene/ComponentSingleton.h"

#include <memory>
#include <string>

namespace engine
{
class AudioClip;
}

// Loads and plays what people say. A scene may be without one.
// STAND-IN: there are no lines yet.
class SpeechManager : public Singletons::ComponentSingleton<SpeechManager>
{
public:
	// Keeps the clip; false when there is none.
	virtual bool PreloadSpeech(const std::string& inSpeechId) = 0;
	// In the language of the sound; none when there is none.
	virtual std::shared_ptr<engine::AudioClip> LoadSpeech(const std::string& inSpeechId) = 0;
};
