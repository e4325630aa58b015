#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace DataParsing
{

// Reads and writes CSV: a row per line, cells separated by commas, semicolons or tabs, in quotes if they contain those.
class CsvParser
{
public:
	enum class DelimiterType
	{
		Auto, // first comma, semicolon or tab; throws without any
		Comma,
		Semicolon,
		Tab
	};
	using Row = std::vector<std::string>;
	using ParserCallback = std::function<void(Row)>;

	static std::vector<Row> ParseString(std::string_view inText, DelimiterType inDelimiterType = DelimiterType::Auto,
	                                    bool inIgnoreEmptyLines = true);
	// Calls the handler for each row as soon as it is complete.
	static void ParseString(std::string_view inText, const ParserCallback& inDataHandler,
	                        DelimiterType inDelimiterType = DelimiterType::Auto, bool inIgnoreEmptyLines = true);
	static std::vector<Row> ParseFile(const std::string& inFileName,
	                                  DelimiterType inDelimiterType = DelimiterType::Auto);

	static std::string ConvertToCsv(const std::vector<Row>& inSourceData,
	                                DelimiterType inDelimiterType = DelimiterType::Comma);
};

} // namespace DataParsing
