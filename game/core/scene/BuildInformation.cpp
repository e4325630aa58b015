/*
 * Reads and trims the revision text, then serves it from a static string.
 */
#include "game/core/scene/BuildInformation.h"

#include "game/core/text/TextValues.h"

#include "engine/core/Resources.h"

const std::string& SvnRevisionLoader::LoadRevisionFromResource()
{
	static const std::string MISSING = "Not Available";
	static std::string revision;
	// A missing or blank text leaves this empty, so the next call loads again.
	if (revision.empty())
	{
		const std::optional<std::string> text = engine::Resources::Text("SVNRevision");
		if (!text)
		{
			return MISSING;
		}
		revision = DataParsing::Trim(*text);
	}
	return revision;
}
