#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace DataParsing
{

// Tables as text: a row a line, cells parted by commas, semicolons or tabs, in quotes where they hold those.
class CsvParser
{
public:
	enum class DelimiterType
	{
		Auto, // the first comma, semicolon or tab of the text; one without any throws
		Comma,
		Semicolon,
		Tab
	};
	using Row = std::vector<std::string>;
	using ParserCallback = std::function<void(Row)>;

	static std::vector<Row> ParseString(std::string_view inText, DelimiterType inDelimiterType = DelimiterType::Auto,
	                                    bool inIgnoreEmptyLines = true);
	// Hands over each row as soon as it is complete.
	static void ParseString(std::string_view inText, const ParserCallback& inDataHandler,
	                        DelimiterType inDelimiterType = DelimiterType::Auto, bool inIgnoreEmptyLines = true);
	static std::vector<Row> ParseFile(const std::string& inFileName,
	                                  DelimiterType inDelimiterType = DelimiterType::Auto);

	static std::string ConvertToCsv(const std::vector<Row>& inSourceData,
	                                DelimiterType inDelimiterType = DelimiterType::Comma);
};

} // namespace DataParsing
