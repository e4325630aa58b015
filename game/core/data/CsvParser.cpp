/*
 * Turns delimited text into rows of cells and back. Parsing drops the carriage returns, settles on
 * one delimiter for the whole text, and then takes a cell and the separator behind it in turn; a
 * line feed there hands the finished row to the callback. The overload that returns rows and the
 * file reader both end up in that loop.
 */
#include "game/core/data/CsvParser.h"

#include "game/core/data/TextFile.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace DataParsing
{

namespace
{

char FindDelimiter(std::string_view inText, CsvParser::DelimiterType inType)
{
	if (inType == CsvParser::DelimiterType::Auto)
	{
		const std::size_t first = inText.find_first_of(",;\t");
		if (first == std::string_view::npos)
		{
			throw std::runtime_error("CSV string doesn't contain any delimiter!");
		}
		return inText[first];
	}
	return inType == CsvParser::DelimiterType::Tab ? '\t' : inType == CsvParser::DelimiterType::Semicolon ? ';' : ',';
}

// Reads cell after cell from a text without carriage returns.
class CellReader
{
public:
	// Keeps only a view, so the text must outlive the reader.
	CellReader(std::string_view inText, char inDelimiter) : m_Rest(inText), m_Ends{inDelimiter, '\n'} {}

	bool IsAtEnd() const { return m_Rest.empty(); }

	std::string TakeCell()
	{
		const std::size_t quote = FindClosingQuote();
		if (quote == 0)
		{
			// Without a further separator the search gives npos, and Take returns all that is
			// left.
			return std::string(Take(m_Rest.find_first_of(std::string_view(m_Ends, 2))));
		}
		// For "a""b" the closing quote is at index 5: six characters are taken, a""b is left
		// between the outer quotes, and the loop turns it into a"b.
		const std::string_view quoted = Take(quote + 1).substr(1, quote - 1);
		std::string cell;
		for (std::size_t i = 0; i < quoted.size(); ++i)
		{
			cell += quoted[i];
			i += quoted[i] == '"' ? 1 : 0; // skips the second quote of a pair
		}
		return cell;
	}

	// Skips the separator after a cell. Returns whether it ended the row.
	bool TakeEnd() { return Take(1) == "\n"; }

private:
	// Returns 0 if the cell is not quoted: quotes count only if they enclose the whole cell.
	std::size_t FindClosingQuote() const
	{
		if (!m_Rest.starts_with('"'))
		{
			return 0;
		}
		std::size_t quote = m_Rest.find('"', 1);
		// Two quotes in a row stand for one inside the cell, so the search jumps over both.
		while (quote != std::string_view::npos && m_Rest.substr(quote + 1).starts_with('"'))
		{
			quote = m_Rest.find('"', quote + 2);
		}
		const bool isWhole =
		    quote != std::string_view::npos &&
		    (quote + 1 == m_Rest.size() || m_Rest[quote + 1] == m_Ends[0] || m_Rest[quote + 1] == '\n');
		// In "a"b something follows the closing quote, so the cell is read as plain text and keeps
		// its quotes. 0 is free as a marker because a closing quote is at index 1 or later.
		return isWhole ? quote : 0;
	}

	std::string_view Take(std::size_t inLength)
	{
		const std::string_view taken = m_Rest.substr(0, inLength);
		// Goes by the length really taken, as inLength may be npos.
		m_Rest.remove_prefix(taken.size());
		return taken;
	}

	std::string_view m_Rest;
	char m_Ends[2];
};

} // namespace

void CsvParser::ParseString(std::string_view inText, const ParserCallback& inDataHandler, DelimiterType inDelimiterType,
                            bool inIgnoreEmptyLines)
{
	std::string text(inText);
	std::erase(text, '\r');
	CellReader reader(text, FindDelimiter(text, inDelimiterType));
	Row row;
	const auto endRow = [&] {
		if (!inIgnoreEmptyLines || !row.empty())
		{
			// Leaves an empty row behind; the check after the loop relies on that to see whether a
			// last line without a line feed is still open.
			inDataHandler(std::exchange(row, {}));
		}
	};
	while (!reader.IsAtEnd())
	{
		row.push_back(reader.TakeCell());
		if (!reader.IsAtEnd() && reader.TakeEnd())
		{
			endRow();
		}
	}
	if (!row.empty())
	{
		endRow();
	}
}

std::vector<CsvParser::Row> CsvParser::ParseString(std::string_view inText, DelimiterType inDelimiterType,
                                                   bool inIgnoreEmptyLines)
{
	std::vector<Row> rows;
	ParseString(
	    inText, [&rows](Row inRow) { rows.push_back(std::move(inRow)); }, inDelimiterType, inIgnoreEmptyLines);
	return rows;
}

std::vector<CsvParser::Row> CsvParser::ParseFile(const std::string& inFileName, DelimiterType inDelimiterType)
{
	return ParseString(ReadTextFile(inFileName), inDelimiterType);
}

std::string CsvParser::ConvertToCsv(const std::vector<Row>& inSourceData, DelimiterType inDelimiterType)
{
	if (inDelimiterType == DelimiterType::Auto)
	{
		throw std::invalid_argument("Auto or unknown type of delimiter can't be used for export: delimiterType");
	}
	// The text is searched for Auto only, which was refused above, so an empty one will do.
	const char delimiter = FindDelimiter({}, inDelimiterType);
	const char special[] = {'\n', '"', delimiter};
	std::string text;
	for (const Row& row : inSourceData)
	{
		for (std::size_t i = 0; i < row.size(); ++i)
		{
			text += i > 0 ? std::string_view(&delimiter, 1) : std::string_view();
			// With semicolons, 1,5 is written as it is, while 1;5 gets quotes and a"b becomes
			// "a""b".
			if (row[i].find_first_of(std::string_view(special, 3)) == std::string::npos)
			{
				text += row[i];
				continue;
			}
			text += '"';
			for (const char character : row[i])
			{
				text += character == '"' ? std::string_view("\"\"") : std::string_view(&character, 1);
			}
			text += '"';
		}
		text += '\n';
	}
	return text;
}

} // namespace DataParsing
