#include "game/defs/match/NetHashLoader.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "game/core/text/TextValues.h"

std::string NetHashLoader::LoadHashFromResource()
{
	static std::string hash;
	if (hash.empty())
	{
		hash = DataParsing::Trim(engine::Resources::Text("NetHash").value_or(""));
		if (hash.empty())
		{
			engine::Log::Error("The resource NetHash is missing");
		}
	}
	return hash;
}
