#include "game/server/NetHashLoader.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"

std::string NetHashLoader::LoadHashFromResource()
{
	static std::string hash;
	if (hash.empty())
	{
		const std::string text = engine::Resources::Text("NetHash").value_or("");
		const std::size_t first = text.find_first_not_of(" \t\r\n");
		if (first == std::string::npos)
		{
			engine::Log::Error("The resource NetHash is missing");
			return {};
		}
		hash = text.substr(first, text.find_last_not_of(" \t\r\n") + 1 - first);
	}
	return hash;
}
