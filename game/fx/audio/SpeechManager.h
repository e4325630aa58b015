#pragma once

#include "game/core/scene/ComponentSingleton.h"

#include <string>

// Loads and plays what people say. A scene may be without one.
class SpeechManager : public Singletons::ComponentSingleton<SpeechManager>
{
public:
	// Keeps the clip; false when there is none.
	virtual bool PreloadSpeech(const std::string& inSpeechId) = 0;
};
