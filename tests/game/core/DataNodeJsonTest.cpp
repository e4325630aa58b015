#include "game/core/data/DataNodeJson.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

using namespace DataParsing;
using ::testing::ElementsAre;

namespace
{

// The whole tree on one line: names, values after "=", children in brackets.
std::string Outline(const DataNode& inNode)
{
	std::string text = inNode.Name ? *inNode.Name : "(none)";
	if (inNode.Content)
	{
		text += "=" + *inNode.Content;
	}
	if (inNode.IsList || !inNode.Nodes.empty())
	{
		text += inNode.IsList ? "[" : "{";
		for (const DataNode& child : inNode)
		{
			text += (&child != &inNode.Nodes.front() ? " " : "") + Outline(child);
		}
		text += inNode.IsList ? "]" : "}";
	}
	return text;
}

} // namespace

TEST(DataNodeJson, ParsesLenientJson)
{
	const std::pair<const char*, const char*> cases[] = {
	    {R"({"a":"1","b":"2"})", "(none){a=1 b=2}"},
	    {R"({"a":"1"})", "a=1"},
	    {R"(["x","y"])", "(none)[=x =y]"},
	    {R"({"a":"","b":"2","c":{},"d":[]})", "(none){b=2 c d[]}"},
	    {R"({"settings":{"A":"1","B":["x","y"]}})", "settings{A=1 B[=x =y]}"},
	    // Bare words, and spaces in them.
	    {R"({a: 1 2, b: true, c: null})", "(none){a=12 b=true c=null}"},
	    // Brackets of the wrong kind, and missing ones.
	    {R"({"a":{"b":"1","c":"2"]})", "a{b=1 c=2}"},
	    {R"({"a":{"b":"1"})", "a{b=1}"},
	    {R"({"a":{"b":"1","c":"2")", "b=1"},
	    // Keys lose their spaces in front of a bracket only.
	    {R"({" a ":"1"," b ":{" c ":"2"}})", "(none){ a =1 b{c=2}}"},
	    // Before and after the outer brackets.
	    {R"(junk {"a":"1","b":"2"} more, lost)", "(none){a=1 b=2 =more}"},
	    {R"({"a":"1","b":"2"}{"c":"3","d":"4"})", "{c=3 d=4}"},
	    // Escapes.
	    {R"({"a":"\"\\\/\n\u0041\u00e4\u20AC\ud83d\ude00\q","b":"1"})",
	     "(none){a=\"\\/\nA\u00e4\u20ac\U0001F600q b=1}"},
	    {R"({"a":"\ud83d!","b":"1"})", "(none){a=\uFFFD! b=1}"},
	};
	for (const auto& [text, outline] : cases)
	{
		const std::optional<DataNode> node = DataNodeJson::FromJson(text);
		ASSERT_TRUE(node) << text;
		EXPECT_EQ(Outline(*node), outline) << text;
	}
}

TEST(DataNodeJson, MalformedTextsThrow)
{
	const std::pair<std::string, const char*> cases[] = {
	    {"}", "JSON Parse: Too many closing brackets"},
	    {R"({"a":"1)", "JSON Parse: too many quotation marks."},
	    {"1,2", "JSON Parse: Closing brackets without context!"},
	    {R"({"a":""})", "JSON Parse: the outer node is empty"},
	    {R"({"a":"\)", "JSON Parse: the text ends in an escape"},
	    {R"({"a":"\u12)", "JSON Parse: '12' is not a character code"},
	    {R"({"a":"\u12g4"})", "JSON Parse: '12g4' is not a character code"},
	    {std::string(100000, '['), "JSON Parse: Too many opening brackets"},
	};
	for (const auto& [text, message] : cases)
	{
		EXPECT_THAT([&text = text] { DataNodeJson::FromJson(text); }, testing::ThrowsMessage<std::exception>(message));
	}
}

TEST(DataNodeJson, RoundTripKeepsTheTree)
{
	DataNode settings("settings");
	settings.AddInt("A", 1);
	DataNode& list = settings.AddNode(DataNode("B", true));
	list.AddString("", "x \"quoted\"");
	list.AddNode(DataNode("", true));
	list.AddNode("").AddFloat("", 0.5f);
	settings.AddNode("C");
	const std::string text = DataNodeJson::ToJson(settings);
	EXPECT_EQ(text, R"({"settings":{"A":"1","B":["x \"quoted\"",[],{"nullName":"0.5"}],"C":""}})");
	EXPECT_EQ(Outline(*DataNodeJson::FromJson(text)), "settings{A=1 B[=x \"quoted\" [] {nullName=0.5}]}");
	settings.Content = "both";
	EXPECT_THROW(DataNodeJson::ToJson(settings), std::logic_error);
	EXPECT_EQ(Outline(*DataNodeJson::FromSanitizedJson(R"({\"a\":\"1\"})")), "a=1");
}

TEST(DataNodeJson, ReadsAndWritesFilesAndResources)
{
	const LogLines log;
	DataNode node("settings");
	node.AddInt("A", 1);
	DataNodeJson::ToJsonFile(node, "settings.data");
	EXPECT_EQ(Outline(*DataNodeJson::FromJsonFile("settings.data")), "settings{A=1}");
	EXPECT_THROW(DataNodeJson::FromJsonFile("missing.data"), std::runtime_error);
	EXPECT_EQ(DataNodeJson::FromJson("no brackets"), std::nullopt);
	EXPECT_EQ(DataNodeJson::FromJsonResource("No/Such/File"), std::nullopt);
	EXPECT_THAT(log.All(), ElementsAre("No context in json:'no brackets'", "Can't find resource file No/Such/File"));
}
