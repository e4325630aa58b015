#pragma once

#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"

// A template from its text. The data folder is the test's own from then on.
inline engine::Template MakeTemplate(const std::string& inName, const std::string& inText)
{
	engine::Storage::Write("templates/" + inName + ".xml", inText);
	engine::Resources::SetDataFolder(engine::Storage::Folder());
	return engine::Template::Load(inName);
}
