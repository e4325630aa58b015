#include "game/core/data/DataNodeJson.h"
#include "unused/core/data/CsvSerializer.h"
#include "unused/core/data/DataNodeBinary.h"
#include "unused/core/data/DataNodeDictionary.h"
#include "unused/core/data/DataNodeSerializer.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

using namespace DataParsing;
using ::testing::Contains;
using ::testing::ElementsAre;
using Format = DataNodeBinary::BinaryFormat;

namespace
{

enum class Rarity
{
	Common,
	Rare
};

struct Offer
{
	std::string m_Name;
	int m_Price = 7;
	float m_Discount = 0.0f;
	bool m_IsNew = false;
	Rarity m_Rarity = Rarity::Common;
	std::vector<int> m_Sizes;

	static void DescribeFields(SerializableType& outType)
	{
		outType.Add("m_Name", &Offer::m_Name);
		outType.Add("m_Price", &Offer::m_Price);
		outType.Add("m_Discount", &Offer::m_Discount);
		outType.Add("m_IsNew", &Offer::m_IsNew);
		outType.Add("m_Rarity", &Offer::m_Rarity);
		outType.Add("m_Sizes", &Offer::m_Sizes);
	}
};

struct Coin
{
	float m_Worth = 0.0f;
	std::string m_Name;

	static void DescribeFields(SerializableType& outType)
	{
		outType.Add("m_Worth", &Coin::m_Worth);
		outType.Add("m_Name", &Coin::m_Name);
	}
};

DataNode SmallTree()
{
	DataNode root("root");
	root.AddString("a", "x");
	root.AddString("b", "x");
	return root;
}

} // namespace

TEST(DataNodeBinary, StoresEachTextOnce)
{
	const std::string bytes = DataNodeBinary::ToBinaryBytes(SmallTree());
	const char expected[] = "\4DEF2\2\0\0\0"
	                        "\4\0\0\0\4root\1a\1x\1b\4"
	                        "\3\1\0\2\0\0\0"
	                        "\1\2\0\3\0"
	                        "\1\4\0\3\0"
	                        "\5";
	EXPECT_EQ(bytes, std::string(expected, sizeof(expected) - 1));
}

TEST(DataNodeBinary, RoundTripKeepsTheTree)
{
	DataNode root = SmallTree();
	root.AddIntArray("numbers", {1, 2});
	root.AddString("long", std::string(300, 'w'));
	root.AddNode(DataNode("empty", true));
	for (const Format format : {Format::Simple, Format::SimpleCompresssed})
	{
		DataNode tree = root;
		tree["numbers"]->Nodes.front().Name = tree["numbers"]->Nodes.back().Name = "";
		const std::optional<DataNode> read =
		    DataNodeBinary::FromBinaryBytes(DataNodeBinary::ToBinaryBytes(tree, format));
		ASSERT_TRUE(read);
		EXPECT_FALSE(read->FindNode("empty")->IsList) << "an empty list is read as an empty node";
		tree["empty"]->IsList = false;
		EXPECT_EQ(DataNodeJson::ToJson(*read), DataNodeJson::ToJson(tree));
	}
	EXPECT_THROW(DataNodeBinary::ToBinaryBytes(root, Format::Simple), std::invalid_argument)
	    << "list elements have no names";
	EXPECT_THROW(DataNodeBinary::ToBinaryBytes(root, Format::Encrypted), std::out_of_range);
	DataNodeBinary::ToBinaryFile(SmallTree(), "tree.bin");
	EXPECT_EQ(DataNodeBinary::FromBinaryFile("tree.bin")->TotalCount(), 3);
}

TEST(DataNodeBinary, IndicesGrowWiderWithManyTexts)
{
	for (const int count : {65534, 65535})
	{
		DataNode root;
		for (int i = 0; i < count; ++i)
		{
			root.AddNode("n" + std::to_string(i));
		}
		const std::string bytes = DataNodeBinary::ToBinaryBytes(root);
		const std::size_t nodeBytes = count == 65534 ? 3 : 5;
		EXPECT_EQ(static_cast<unsigned char>(bytes[bytes.size() - 1 - nodeBytes]), 0) << "start of the last node";
		EXPECT_EQ(DataNodeBinary::FromBinaryBytes(bytes)->Nodes.back().Name, "n" + std::to_string(count - 1));
	}
}

TEST(DataNodeBinary, DamagedDataAreRefused)
{
	LogLines log;
	const std::string good = DataNodeBinary::ToBinaryBytes(SmallTree());
	// Only the end marker may be missing.
	for (std::size_t length = 0; length + 1 < good.size(); ++length)
	{
		EXPECT_EQ(DataNodeBinary::FromBinaryBytes(good.substr(0, length)), std::nullopt) << length;
	}
	const auto changed = [&](std::size_t inPlace, char inByte) {
		std::string bytes = good;
		bytes[inPlace] = inByte;
		return bytes;
	};
	std::string deep("\4DEF2\1\0\0\0", 9);
	for (int i = 0; i < 100000; ++i)
	{
		deep += std::string("\3\0\1\0\0\0", 6);
	}
	const std::pair<std::string, const char*> cases[] = {
	    {changed(1, 'X'), "Unknown header XEF2"},
	    {changed(5, 3), "Unknown version 3"},
	    {changed(24, 9), "Malformed header!!!!"},
	    {changed(25, 5), "Unknown node type 5"},
	    {changed(26, 5), "Wrong index counter in compressed file."},
	    {changed(12, 0x7F), "The data end too early"},
	    {deep, "Too many nodes inside each other"},
	};
	for (const auto& [bytes, message] : cases)
	{
		log.Clear();
		EXPECT_EQ(DataNodeBinary::FromBinaryBytes(bytes), std::nullopt);
		EXPECT_THAT(log.All(), Contains(message));
	}
	EXPECT_EQ(DataNodeBinary::FromBinaryFile("missing.bin"), std::nullopt);
	EXPECT_EQ(log.All().back(), "File missing.bin doesn't exist");
}

TEST(DataNodeDictionary, ConvertsToADictionaryAndBack)
{
	const std::optional<DataNode> node =
	    DataNodeJson::FromJson(R"({"a":"1","list":["x",{"b":"2","c":"3"}],"a":"4","none":{}})");
	const std::optional<DataDictionary> dictionary = DataNodeDictionary::ToDictionary(*node);
	ASSERT_TRUE(dictionary);
	EXPECT_EQ(DataNodeJson::ToJson(DataNodeDictionary::FromDictionary(*dictionary)),
	          R"({"rval":{"a":"4","list":["x",{"b":"2","c":"3"}],"none":""}})");
	EXPECT_EQ(DataNodeDictionary::ToDictionary(*node->FindNode("list")), std::nullopt);
	EXPECT_EQ(DataNodeDictionary::ToDictionary(*node->FindNode("a")), std::nullopt);
	EXPECT_EQ(DataNodeJson::ToJson(DataNodeDictionary::FromDictionary({{"i", {5}}, {"f", {0.5f}}, {"b", {true}}})),
	          R"({"rval":{"i":"5","f":"0.5","b":"True"}})");
}

TEST(DataNodeSerializer, FieldsWithoutANodeKeepTheirValues)
{
	const Offer offer{"Mask", 100, 0.25f, true, Rarity::Rare, {1, 2}};
	DataNode node = DataNodeSerializer::Serialize(offer);
	EXPECT_EQ(DataNodeJson::ToJson(node),
	          R"({"Offer":{"m_Name":"Mask","m_Price":"100","m_Discount":"0.25","m_IsNew":"True","m_Rarity":"Rare",)"
	          R"("m_Sizes":["1","2"]}})");
	node.DeleteNode("m_Price");
	node["m_Rarity"]->Content = "Odd";
	const Offer read = DataNodeSerializer::Deserizalize<Offer>(node);
	EXPECT_EQ(read.m_Price, 7);
	EXPECT_EQ(read.m_Rarity, Rarity::Common);
	EXPECT_EQ(read.m_Discount, 0.25f);
	EXPECT_TRUE(read.m_IsNew);
	EXPECT_THAT(read.m_Sizes, ElementsAre(1, 2));
}

TEST(CsvSerializer, ParsesCellsLeniently)
{
	LogLines log;
	const std::vector<Offer> offers =
	    CsvSerializer::DeserializeData<Offer>("some title,\nm_Discount;m_Price;other;m_IsNew;m_Rarity;m_Name;m_Price\n"
	                                          "2,5;1 000;?; Yes ; Rare ;Mask;5\n"
	                                          "x;y;?;No;Odd;Hat\n"
	                                          "1",
	                                          nullptr, 1, CsvParser::DelimiterType::Semicolon);
	ASSERT_EQ(offers.size(), 3u);
	EXPECT_EQ(offers[0].m_Price, 1000);
	EXPECT_EQ(offers[0].m_Discount, 2.5f);
	EXPECT_TRUE(offers[0].m_IsNew);
	EXPECT_EQ(offers[0].m_Rarity, Rarity::Rare);
	EXPECT_EQ(offers[0].m_Name, "Mask");
	EXPECT_EQ(offers[1].m_Price, 7);
	EXPECT_FALSE(offers[1].m_IsNew);
	EXPECT_EQ(offers[2].m_Discount, 1.0f);
	EXPECT_THAT(log.All(), ElementsAre("Header contains duplicate m_Price", "Failed to parse enumeration Odd"));
	EXPECT_THROW(CsvSerializer::DeserializeData<Offer>("a,b", nullptr, 1), std::invalid_argument);

	CsvDataDescriptor descriptor({"Price", "Price", "Price"});
	EXPECT_THAT(descriptor.CreateCsvHeader(), ElementsAre("Price", "Price_dup_0", "Price_dup_1"));
}

TEST(CsvSerializer, MixedObjectsIncludeTheirClassName)
{
	LogLines log;
	Coin coin{0.5f, "Penny"};
	const std::vector<SerializableObject> objects = {SerializableObject::Of(coin),
	                                                 SerializableObject::Of(Offer{"Mask", 3, 0.0f, false, {}, {}})};
	const std::string text = CsvSerializer::SerializeData(objects);
	EXPECT_EQ(text, "itemType?,m_Worth,m_Name,m_Price,m_Discount,m_IsNew,m_Rarity,m_Sizes\n"
	                "Coin,0.5,Penny\n"
	                "Offer,,Mask,3,0,False,Common,\n");
	// The file has an unknown class, and lacks one of the coin's fields.
	const std::vector<SerializableObject> read =
	    CsvSerializer::DeserializeData("m_Name,itemType?\nPenny,Coin\nBill,Note\nDime,Coin", nullptr, 0,
	                                   CsvParser::DelimiterType::Auto, {&SerializableType::Of<Coin>()});
	ASSERT_EQ(read.size(), 2u);
	EXPECT_EQ(read[1].As<Coin>()->m_Name, "Dime");
	EXPECT_EQ(read[1].As<Coin>()->m_Worth, 0.0f);
	EXPECT_EQ(read[1].As<Offer>(), nullptr);
	EXPECT_THAT(log.All(), Contains("Can't instantiate type Note this type is not in the descriptor!"));
	EXPECT_THROW(CsvSerializer::DeserializeData(text, nullptr), std::invalid_argument);
	EXPECT_THROW(CsvSerializer::DeserializeData("a,b\n1,2", nullptr, 0, CsvParser::DelimiterType::Auto,
	                                            {&SerializableType::Of<Coin>()}),
	             std::invalid_argument);
}
