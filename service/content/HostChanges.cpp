#include "service/content/HostChanges.h"

#include "game/core/data/CsvParser.h"
#include "game/core/text/TextValues.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <string_view>
#include <utility>
#include <vector>

namespace service
{

namespace
{

// Whether the value is a list whose entries have an `ItemId`, such as a store or the cards.
bool IsItemList(const Document& inValue)
{
	return inValue.is_array() && !inValue.empty() &&
	       std::all_of(inValue.begin(), inValue.end(),
	                   [](const Document& inItem) { return inItem.contains("ItemId"); });
}

// Whether other values refer to the list's entries by their position.
bool IsNumberedList(std::string_view inKey)
{
	return inKey == "SafesData" || inKey == "SeasonGoldReward";
}

} // namespace

void MergeChanges(Document& ioValue, const Document& inChanges)
{
	if (inChanges.is_object())
	{
		if (!ioValue.is_object())
		{
			ioValue = Document::object();
		}
		for (const auto& [key, change] : inChanges.items())
		{
			if (change.is_null())
			{
				ioValue.erase(key);
			}
			else if (Document& value = ioValue[key];
			         IsNumberedList(key) && value.is_array() && change.is_array() && change.size() < value.size())
			{
				std::copy(change.begin(), change.end(), value.begin());
			}
			else
			{
				MergeChanges(value, change);
			}
		}
	}
	else if (IsItemList(ioValue) && IsItemList(inChanges))
	{
		for (const Document& change : inChanges)
		{
			auto item = std::find_if(ioValue.begin(), ioValue.end(),
			                         [&](const Document& inItem) { return inItem["ItemId"] == change["ItemId"]; });
			item = item != ioValue.end() ? item : ioValue.insert(item, Document::object());
			MergeChanges(*item, change);
			if (item->size() == 1) // only its ID remains
			{
				ioValue.erase(item);
			}
		}
	}
	else
	{
		ioValue = inChanges;
	}
}

std::string MergeTexts(const std::string& inGame, const std::string& inOwn)
{
	using Row = DataParsing::CsvParser::Row;
	const std::vector<Row> game = DataParsing::CsvParser::ParseString(inGame);
	std::vector<Row> merged = DataParsing::CsvParser::ParseString(inOwn);
	if (game.empty() || merged.empty())
	{
		return inOwn;
	}
	const Row& languages = game.front();
	std::copy_if(languages.begin(), languages.end(), std::back_inserter(merged.front()),
	             [own = merged.front()](const std::string& inLanguage) {
		             return std::find(own.begin(), own.end(), inLanguage) == own.end();
	             });
	for (const Row& row : game)
	{
		const bool isChanged = std::any_of(merged.begin(), merged.end(), [&row](const Row& inRow) {
			return DataParsing::Trim(inRow.front()) == DataParsing::Trim(row.front());
		});
		if (!isChanged)
		{
			Row added;
			for (const std::string& language : merged.front())
			{
				const auto column = static_cast<std::size_t>(std::find(languages.begin(), languages.end(), language) -
				                                             languages.begin());
				added.push_back(column < row.size() ? row[column] : "");
			}
			merged.push_back(std::move(added));
		}
	}
	return DataParsing::CsvParser::ConvertToCsv(merged);
}

} // namespace service
