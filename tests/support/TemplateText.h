#pragma once

#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"

// Creates a template from its XML text. Replaces the data folder with one of the test's own.
inline engine::Template MakeTemplate(const std::string& inName, const std::string& inText)
{
	engine::Storage::Write("templates/" + inName + ".xml", inText);
	engine::Resources::SetDataFolder(engine::Storage::Folder());
	return engine::Template::Load(inName);
}
