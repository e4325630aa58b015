#include "game/core/data/CsvParser.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

using DataParsing::CsvParser;
using Rows = std::vector<CsvParser::Row>;

TEST(CsvParser, SplitsTextIntoCells)
{
	using enum CsvParser::DelimiterType;
	struct Case
	{
		const char* Text;
		CsvParser::DelimiterType Delimiter;
		Rows Expected;
	};
	const Case cases[] = {
	    {"key,\"a \"\"b\"\" c\",x", Comma, {{"key", "a \"b\" c", "x"}}},
	    {"\"x,y\"\n", Comma, {{"x,y"}}},
	    {"\"two\r\nlines\",\"\"", Comma, {{"two\nlines", ""}}},
	    {"\"ab\"c,d", Comma, {{"\"ab\"c", "d"}}},
	    {"\"open,d", Comma, {{"\"open", "d"}}},
	    {"a,b\n", Comma, {{"a", "b"}}},
	    {"a,b,", Comma, {{"a", "b"}}},
	    {",a\n\nb", Comma, {{"", "a"}, {""}, {"b"}}},
	    {"KEYID;English,Russian", Auto, {{"KEYID", "English,Russian"}}},
	    {"a,b\tc;d", Tab, {{"a,b", "c;d"}}},
	    {"", Semicolon, {}},
	};
	for (const Case& each : cases)
	{
		EXPECT_EQ(CsvParser::ParseString(each.Text, each.Delimiter), each.Expected) << each.Text;
	}
	EXPECT_THAT([] { CsvParser::ParseString("word"); },
	            testing::ThrowsMessage<std::runtime_error>("CSV string doesn't contain any delimiter!"));
}

TEST(CsvParser, RoundTripKeepsAllRows)
{
	const Rows rows = {{"a", "", "b;c"}, {"say \"hi\"", "two\nlines", "d,e"}};
	const std::string text = CsvParser::ConvertToCsv(rows, CsvParser::DelimiterType::Semicolon);
	EXPECT_EQ(text, "a;;\"b;c\"\n\"say \"\"hi\"\"\";\"two\nlines\";d,e\n");
	EXPECT_EQ(CsvParser::ParseString(text), rows);
	EXPECT_THROW(CsvParser::ConvertToCsv(rows, CsvParser::DelimiterType::Auto), std::invalid_argument);
}
