/*
 * Defines the IDs of the backend titles and a constant table that pairs them with environment
 * names.
 */
#pragma once

#include <string_view>

// Backend titles (environments). Each has its own players and content.
struct PlayFabTitleIds
{
	static constexpr std::string_view Ostrane = "ostrane"; // production
	static constexpr std::string_view OstraneBeta = "ostrane-beta";
	static constexpr std::string_view OstraneDev = "ostrane-dev";
	static constexpr std::string_view OstraneRc = "ostrane-rc";

	struct Name
	{
		std::string_view TitleId;
		std::string_view Environment;
	};
	// A title missing here has no environment name; "ostrane-rc" is paired with "OstraneRc".
	static constexpr Name TitleIdMapping[] = {
	    {Ostrane, "Ostrane"}, {OstraneBeta, "OstraneBeta"}, {OstraneDev, "OstraneDev"}, {OstraneRc, "OstraneRc"}};
};
