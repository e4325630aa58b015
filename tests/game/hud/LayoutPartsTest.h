#pragma once

#include "engine/core/Template.h"

#include "tests/support/OwnData.h"

// Optional HUD components: custom layouts may have them, ours doesn't.
inline engine::SceneObject& BuildLayout(const std::string& inText)
{
	ReplaceData("templates/HUD/Part.xml", inText);
	return *engine::Template::Load("HUD/Part").Instantiate();
}
