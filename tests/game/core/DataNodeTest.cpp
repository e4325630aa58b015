#include "game/core/data/DataNode.h"
#include "game/core/text/TextValues.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <stdexcept>

using namespace DataParsing;
using ::testing::ElementsAre;

namespace
{

enum class Fruit
{
	Nothing = 0,
	Apple = 1,
	Pear = 2,
	Plum = 4
};

} // namespace

TEST(TextValues, FloatsAreFormattedIndependentOfTheLocale)
{
	const std::pair<float, const char*> cases[] = {{0.5f, "0.5"},           {1.0f, "1"},
	                                               {1234567.0f, "1234567"}, {12345678.0f, "1.234568E+07"},
	                                               {0.0001f, "0.0001"},     {0.00001f, "1E-05"},
	                                               {-0.1f, "-0.1"},         {NAN, "NaN"},
	                                               {INFINITY, "Infinity"},  {-INFINITY, "-Infinity"}};
	for (const auto& [value, text] : cases)
	{
		EXPECT_EQ(FloatToText(value), text);
	}
}

TEST(TextValues, FloatsAreReadLeniently)
{
	const std::pair<const char*, float> good[] = {{"0.5", 0.5f},        {" \t1 ", 1.0f},   {"+2", 2.0f},
	                                              {"-2", -2.0f},        {"2-", -2.0f},     {"(2.5)", -2.5f},
	                                              {"1,234.5", 1234.5f}, {".5", 0.5f},      {"5.", 5.0f},
	                                              {"1E-05", 0.00001f},  {"1e+3", 1000.0f}, {"-Infinity", -INFINITY}};
	for (const auto& [text, value] : good)
	{
		float read = 0.0f;
		EXPECT_TRUE(ParseFloat(text, read)) << text;
		EXPECT_EQ(read, value) << text;
	}
	for (const char* text : {"", " ", "abc", "1.2.3", "1 2", "--1", "-1-", "(", "()", "(-1)", "inf", "nan", "0x10",
	                         "1e", "1E40", "1.5,0", "+", "1+2", "e5"})
	{
		float read = 7.0f;
		EXPECT_FALSE(ParseFloat(text, read)) << text;
		EXPECT_EQ(read, 7.0f) << text;
	}
}

TEST(DataNode, InvalidValuesReturnTheDefault)
{
	DataNode node;
	node.AddString("number", " 12 ");
	node.AddString("word", "12abc");
	node.AddString("huge", "3000000000");
	node.AddString("sign", "+7");
	node.AddString("signs", "+-7");
	node.AddString("loud", "TRUE");
	node.AddString("zero", "0");
	const std::pair<const char*, int> integers[] = {{"number", 12}, {"word", 5}, {"huge", 5},   {"sign", 7},
	                                                {"signs", 5},   {"zero", 0}, {"missing", 5}};
	for (const auto& [name, value] : integers)
	{
		EXPECT_EQ(node.FindIntValue(name, 5), value) << name;
	}
	EXPECT_TRUE(node.FindBoolValue("loud", true));
	EXPECT_FALSE(node.FindBoolValue("loud", false));
	EXPECT_FALSE(node.FindBoolValue("zero", true));
}

TEST(DataNode, EnumeratorsAreParsedByNameNumberOrList)
{
	const LogLines log;
	const std::pair<const char*, Fruit> cases[] = {
	    {" Pear ", Fruit::Pear}, {"4", Fruit::Plum}, {"Apple, Pear", static_cast<Fruit>(3)}, {"", Fruit::Plum}};
	for (const auto& [text, value] : cases)
	{
		DataNode node;
		node.AddString("fruit", text);
		EXPECT_EQ(node.FindEnumValue("fruit", Fruit::Plum), value) << text;
	}
	EXPECT_TRUE(log.All().empty());
	DataNode node;
	node.AddString("fruit", "pear");
	EXPECT_EQ(node.FindEnumValue("fruit", Fruit::Plum), Fruit::Plum);
	EXPECT_THAT(log.All(), ElementsAre("Can't parse pear as Fruit"));
}

TEST(DataNode, VectorsOnlyNeedTheRightNumberOfChildren)
{
	DataNode node;
	DataNode& misnamed = node.AddNode("misnamed");
	for (const char* name : {"A", "B", "C"})
	{
		misnamed.AddFloat(name, 1.0f);
	}
	node.AddVector2D("flat", {1.0f, 2.0f});
	node.AddVector("place", {1.0f, 2.0f, 3.0f});
	node.AddQuaternion("turn", {0.0f, 1.0f, 0.0f, 0.0f});
	engine::Vector3 vector = engine::Vector3::One();
	EXPECT_TRUE(misnamed.ReadAsVector(vector));
	EXPECT_EQ(vector, engine::Vector3());
	EXPECT_EQ(node.FindVectorValue("flat", engine::Vector3::Up()), engine::Vector3::Up());
	EXPECT_EQ(node.FindVector2DValue("flat"), (engine::Vector2{1.0f, 2.0f}));
	EXPECT_EQ(node.FindVectorValue("place"), (engine::Vector3{1.0f, 2.0f, 3.0f}));
	EXPECT_EQ(node.FindQuaternionValue("turn", {}), (engine::Quaternion{0.0f, 1.0f, 0.0f, 0.0f}));
}

TEST(DataNode, ListsAndRecordsAreDistinguished)
{
	const LogLines log;
	DataNode node;
	node.AddIntArray("empty", {});
	node.AddFloatArray("floats", {0.5f, 2.0f}).AddString("", "word");
	node.AddNode("record").AddInt("a", 1);
	EXPECT_TRUE(node["empty"]->ReadAsIntArray()->empty());
	EXPECT_THAT(*node["floats"]->ReadAsFloatArray(), ElementsAre(0.5f, 2.0f, 0.0f));
	EXPECT_EQ(node["record"]->ReadAsIntArray(), std::nullopt);
	EXPECT_THAT(node.FindStringList("floats"), ElementsAre("0.5", "2", "word"));
	EXPECT_TRUE(node.FindStringList("missing").empty());
	EXPECT_TRUE(node.FindStringList("record").empty());
	EXPECT_THAT(log.All(), ElementsAre("Data node is not a list - id record"));
}

TEST(DataNode, FirstNodeOfAnIdCounts)
{
	DataNode node("root");
	node.AddInt("a", 1);
	node.AddInt("b", 2);
	node.AddInt("a", 3);
	EXPECT_EQ(node.TotalCount(), 4);
	EXPECT_THROW(node.SetNode("a", DataNode("b")), std::invalid_argument);
	DataNode replacement("a");
	replacement.Content = "4";
	node.SetNode("a", replacement);
	EXPECT_EQ(node.ToDebugString(), "[a=4, b=2, a=3]");
	node.DeleteNode("a", false);
	EXPECT_EQ(node.ToDebugString(), "[b=2, a=3]");
	node.AddInt("a", 5);
	node.DeleteNode("a");
	EXPECT_EQ(node.ToDebugString(), "[b=2]");
	node.DeleteNode(*node["b"]);
	EXPECT_EQ(node.ToDebugString(), "[]");
	EXPECT_EQ(node.FindNode(std::nullopt), nullptr);
	node.AddInt(std::nullopt, 6);
	EXPECT_EQ(node.FindNode(""), nullptr) << "a missing name differs from an empty name";
	EXPECT_NE(node.FindNode(std::nullopt), nullptr);
}
