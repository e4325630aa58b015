#pragma once

#include "engine/core/Resources.h"
#include "game/net/schema/NetScenes.h"

#include <fstream>
#include <string>
#include <vector>

// All scenes with a match, so that a new map is tested as soon as it is registered.
inline std::vector<std::string> AllMaps()
{
	std::vector<std::string> maps;
	for (const std::string& scene : NetScenes::AllScenes())
	{
		std::string head(400, '\0'); // the match is a map's first object
		std::ifstream(engine::Resources::DataFolder() + "/scenes/" + scene + ".xml").read(head.data(), 400);
		if (head.find("template=\"Level/Match\"") != std::string::npos)
		{
			maps.push_back(scene);
		}
	}
	return maps;
}
