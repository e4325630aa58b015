/*
 * Looks up names in a table that is read once, on the first call, and kept from then on.
 */
#include "game/core/text/CountryNames.h"

#include "engine/core/Resources.h"
#include "game/core/data/CsvParser.h"

#include <map>

std::string CountryName(const std::string& inTwoLetters)
{
	static const std::map<std::string, std::string> NAMES = [] {
		std::map<std::string, std::string> names;
		const std::string table = engine::Resources::Text("Countries").value_or("");
		for (const DataParsing::CsvParser::Row& row : DataParsing::CsvParser::ParseString(table))
		{
			// If a code is repeated, its last row counts. `at` throws for a row of fewer than two
			// cells.
			names[row.at(0)] = row.at(1);
		}
		return names;
	}();
	const auto name = NAMES.find(inTwoLetters);
	return name != NAMES.end() ? name->second : std::string();
}
