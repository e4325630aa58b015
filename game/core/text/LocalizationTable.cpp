/*
 * Loads translations into maps from key to text. A table remembers its source, and `Reload` parses
 * it into rows, from which `Fill` takes one text per key in the language that is current at that
 * moment. A list loads its tables in the given order and merges copies of their texts into one
 * map, which answers its lookups. After a change of language, `Reload` must therefore run before
 * texts are looked up again.
 */
#include "game/core/text/LocalizationTable.h"

#include "game/core/data/CsvParser.h"
#include "game/core/data/TextFile.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"

#include <algorithm>

namespace TextLocalization
{

namespace
{

using engine::Log;
using Row = DataParsing::CsvParser::Row;

// Columns of the current and the default language; at least one of them exists.
struct Columns
{
	std::optional<std::size_t> Current;
	std::optional<std::size_t> Default;
};

// Names must match the header cell exactly, including case and spaces.
std::optional<std::size_t> FindColumn(const Row& inHeader, const std::string& inLanguage)
{
	const auto found = std::find(inHeader.begin(), inHeader.end(), inLanguage);
	return found != inHeader.end() ? std::optional<std::size_t>(found - inHeader.begin()) : std::nullopt;
}

// One of the two columns is enough to go on. Only if both are missing does the result become
// nullopt, and `Fill` then reads no rows.
std::optional<Columns> FindColumns(const Row& inHeader, const std::string& inSource)
{
	const std::string& language = TextBase::CurrentLanguage();
	const Columns columns = {FindColumn(inHeader, language), FindColumn(inHeader, TextBase::DefaultLanguage)};
	if (!columns.Current)
	{
		Log::Error("Current language " + language + " not found during the localization " + inSource);
	}
	if (!columns.Default && !columns.Current)
	{
		Log::Error(inSource + " contain neither default language nor selected language " + language);
		return std::nullopt;
	}
	if (!columns.Default)
	{
		Log::Warning(inSource + " no default language!");
	}
	return columns;
}

// Returns nullptr if there is no such column, or if the row is too short.
const std::string* FindCell(const Row& inRow, std::optional<std::size_t> inColumn)
{
	// Rows can be shorter than the header, so the index is checked for each row.
	return inColumn && *inColumn < inRow.size() ? &inRow[*inColumn] : nullptr;
}

// Returns the row's text in the current language, or in the default one if it is missing.
const std::string* ChooseText(const Row& inRow, const Columns& inColumns, const std::string& inKey,
                              const std::string& inSource)
{
	const std::string* text = FindCell(inRow, inColumns.Current);
	const std::string* defaultText = FindCell(inRow, inColumns.Default);
	if (text == nullptr && defaultText == nullptr)
	{
		Log::Warning(inSource + " no current language " + TextBase::CurrentLanguage() + " or default value for id " +
		             inKey);
		return nullptr;
	}
	// An empty translation gives way to a default text that isn't empty: "" and "Play" give
	// "Play". If both are empty, the empty translation is returned without a warning. If there is
	// no default, `text` can't be null here, since that case has returned above.
	if (defaultText == nullptr || (text != nullptr && (!text->empty() || defaultText->empty())))
	{
		return text;
	}
	if (TextBase::ReportLoadingErrors())
	{
		Log::Warning(inSource +
		             (text != nullptr ? " default language nonnull text, localized is null, using default "
		                                "language value for id "
		                              : " using default language value for id ") +
		             inKey);
	}
	return defaultText;
}

// Replaces typographic characters that the game's fonts lack, and escaped line breaks.
std::string Normalized(std::string inText)
{
	// The second entry looks for a backslash followed by the letter n, as written in the table,
	// and puts a real line break in its place.
	constexpr std::pair<std::string_view, std::string_view> REPLACEMENTS[] = {
	    {"\u2026", "..."}, {"\\n", "\n"}, {"\u201C", "\""}, {"\u201D", "\""}, {"\u2019", "'"}};
	for (const auto& [old, replacement] : REPLACEMENTS)
	{
		DataParsing::Replace(inText, old, replacement);
	}
	return inText;
}

} // namespace

LocalizationTable::LocalizationTable(SourceTableType inType, std::string inSource)
    : m_SourceType(inType), m_Source(std::move(inSource))
{
	// Loads at once, so the type and the source must be set before, as the initialisers do.
	Reload();
}

LocalizationTable LocalizationTable::FromAsset(std::string inAssetName)
{
	return {SourceTableType::CsvResource, std::move(inAssetName)};
}

LocalizationTable LocalizationTable::FromFile(std::string inFileName)
{
	return {SourceTableType::CsvFile, std::move(inFileName)};
}

LocalizationTable LocalizationTable::FromString(std::string inFileString)
{
	return {SourceTableType::TsvString, std::move(inFileString)};
}

// The pointer refers to the text inside `Values`, so it is invalid after `Reload`.
const std::string* LocalizationTable::operator[](const std::string& inKey) const
{
	const auto found = Values.find(inKey);
	return found != Values.end() ? &found->second : nullptr;
}

std::string LocalizationTable::SourceDescription() const
{
	return m_SourceType == SourceTableType::CsvResource ? "Resource " + m_Source
	       : m_SourceType == SourceTableType::CsvFile   ? "File " + m_Source
	                                                    : "String";
}

void LocalizationTable::Reload()
{
	// Must come first: `Fill` skips keys that exist, so old texts would survive a change of
	// language. It also means that a failed load leaves the table empty.
	Values.clear();
	if (m_SourceType == SourceTableType::TsvString)
	{
		// Outside the `try`, so errors of the parser reach the caller.
		Fill(DataParsing::CsvParser::ParseString(m_Source));
		return;
	}
	try
	{
		if (m_SourceType == SourceTableType::CsvFile)
		{
			Fill(DataParsing::CsvParser::ParseFile(m_Source));
		}
		else if (const std::optional<std::string> text = engine::Resources::Text(m_Source))
		{
			Fill(DataParsing::CsvParser::ParseString(*text));
		}
		else
		{
			Log::Error("Localization resource table not found! - " + m_Source);
		}
	}
	catch (const std::exception& error)
	{
		// One broken file must not affect the other texts.
		const std::string kind = m_SourceType == SourceTableType::CsvFile ? "file " : "resource ";
		Log::Error("Localization loading from " + kind + m_Source + " failed: " + error.what());
	}
}

void LocalizationTable::Fill(const std::vector<Row>& inRows)
{
	const std::string source = SourceDescription();
	// The check for an empty table must come first, because the second one reads the first row.
	if (inRows.empty() || inRows[0][0] != "KEYID")
	{
		Log::Error("Localization table load failed, " +
		           std::string(inRows.empty() ? "null data " : "header possibly wrong ") + source);
		return;
	}
	const std::optional<Columns> columns = FindColumns(inRows[0], source);
	// Starts at 1, after the header. Without columns, the loop doesn't run at all.
	for (std::size_t i = 1; i < inRows.size() && columns; ++i)
	{
		const std::string key(DataParsing::Trim(inRows[i][0]));
		// Within one table, the first row with a text counts for a key, unlike between tables,
		// where the later one wins. A row without any text stores nothing, so a later row can
		// still supply its key.
		const std::string* text =
		    key.empty() || KeyExists(key) ? nullptr : ChooseText(inRows[i], *columns, key, source);
		if (text != nullptr)
		{
			Values[key] = Normalized(*text);
		}
	}
}

LocalizationTableList LocalizationTableList::FromAssets(const std::vector<std::string>& inAssets)
{
	return LocalizationTableList(inAssets, &LocalizationTable::FromAsset);
}

LocalizationTableList LocalizationTableList::FromFiles(const std::vector<std::string>& inFileNames)
{
	return LocalizationTableList(inFileNames, &LocalizationTable::FromFile);
}

LocalizationTableList LocalizationTableList::FromStrings(const std::vector<std::string>& inFileStrings)
{
	return LocalizationTableList(inFileStrings, &LocalizationTable::FromString);
}

// `inMake` decides how a source is read. The order of the sources is kept, as it settles which
// text wins in `Merge`.
LocalizationTableList::LocalizationTableList(const std::vector<std::string>& inSources,
                                             LocalizationTable (*inMake)(std::string))
{
	for (const std::string& source : inSources)
	{
		m_Tables.push_back(inMake(source));
	}
	Merge();
}

void LocalizationTableList::Reload()
{
	// All tables are read again before merging, because the merged map holds copies of their
	// texts.
	for (LocalizationTable& table : m_Tables)
	{
		table.Reload();
	}
	Merge();
}

void LocalizationTableList::Merge()
{
	m_Values.clear();
	for (const LocalizationTable& table : m_Tables)
	{
		for (const auto& [key, text] : table.Values)
		{
			// `second` is false if the key was already there; its text has then been replaced by
			// that of the later table.
			if (!m_Values.insert_or_assign(key, text).second)
			{
				Log::Warning("Duplicated text id " + key);
			}
		}
	}
}

// An empty key counts as missing. As in a single table, `Reload` makes the returned pointer
// invalid.
const std::string* LocalizationTableList::operator[](const std::string& inKey) const
{
	const auto found = inKey.empty() ? m_Values.end() : m_Values.find(inKey);
	return found != m_Values.end() ? &found->second : nullptr;
}

} // namespace TextLocalization
