#pragma once

#include "engine/core/Log.h"

#include <string>
#include <utility>
#include <vector>

struct PlayFabError
{
	std::string ErrorMessage;
	std::vector<std::pair<std::string, std::vector<std::string>>> ErrorDetails; // lines by topic
};

class PlayFabErrorHandler
{
public:
	static void HandlePlayFabError(const PlayFabError& inError)
	{
		engine::Log::Error(inError.ErrorMessage);
		for (const auto& [about, lines] : inError.ErrorDetails)
		{
			for (const std::string& line : lines)
			{
				engine::Log::Error(line);
			}
		}
	}
};
