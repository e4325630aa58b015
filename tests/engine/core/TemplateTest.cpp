#include "engine/core/Template.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/TemplateBuilder.h"
#include "engine/ui/UiAction.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

using namespace engine;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

namespace
{

enum class LampKind
{
	Ceiling,
	Desk
};

struct Flicker
{
	float Seconds = 0.0f;
	Ref<SceneObject> Spark;

	static void Describe(RecordDescription<Flicker>& outRecord)
	{
		outRecord.Field("Seconds", &Flicker::Seconds);
		outRecord.Field("Spark", &Flicker::Spark);
	}
};

class TestLamp : public Component
{
public:
	static void Describe(TypeDescription& outType)
	{
		outType.Field("Range", &TestLamp::m_Range);
		outType.Field("Kind", &TestLamp::m_Kind);
		outType.Field("Partner", &TestLamp::m_Partner);
		outType.Field("Flickers", &TestLamp::m_Flickers);
		outType.Field("Pulled", &TestLamp::m_Pulled);
		outType.Operation("Dim", &TestLamp::Dim);
	}
	void HandleCreated() override { m_KnewPartnerWhenCreated = m_Partner && m_Partner->m_Range > 0.0f; }
	void Dim(float inRange) { m_Range = inRange; }

	float m_Range = 1.0f;
	LampKind m_Kind = LampKind::Ceiling;
	Ref<TestLamp> m_Partner;
	std::vector<Flicker> m_Flickers;
	std::vector<UiAction> m_Pulled;
	bool m_KnewPartnerWhenCreated = false;
};
const Registration<TestLamp> LAMP("TestLamp");

class TemplateTest : public testing::Test
{
protected:
	void SetUp() override
	{
		Resources::SetDataFolder(Storage::Folder());
		Log::SetSink([this](LogLevel inLevel, std::string_view inText) {
			if (inLevel == LogLevel::Error)
			{
				m_Errors.emplace_back(inText);
			}
		});
	}

	std::vector<std::string> m_Errors;
};

} // namespace

TEST_F(TemplateTest, ReferencesAndFieldsAreSetBeforeAnyComponentIsCreated)
{
	Storage::Write("templates/Desk.xml", R"(
		<Object name="Desk" position="1 2 3">
			<TestLamp Range="4" Kind="Desk" Partner="Shelf/Lamp">
				<Flickers><Item Seconds="0.5" Spark="/Shelf"/><Item/></Flickers>
			</TestLamp>
			<Object name="Shelf"><Object name="Lamp"><TestLamp Range="7" Partner="../.."/></Object></Object>
		</Object>)");
	SceneObject* desk = Template::Load("Desk").Instantiate();
	ASSERT_THAT(m_Errors, ElementsAre());
	const TestLamp& lamp = *desk->GetComponent<TestLamp>();
	EXPECT_EQ(lamp.m_Range, 4.0f);
	EXPECT_EQ(lamp.m_Kind, LampKind::Desk);
	EXPECT_TRUE(lamp.m_KnewPartnerWhenCreated);
	EXPECT_EQ(lamp.m_Flickers.at(0).Spark, desk->Find("Shelf"));
	EXPECT_EQ(lamp.m_Partner->m_Partner, &lamp);
	EXPECT_EQ(desk->Find("Shelf/Lamp")->Position(), Vector3(1, 2, 3));
	desk->Call("Dim", {2.5, ""});
	EXPECT_EQ(lamp.m_Range, 2.5f);
}

TEST_F(TemplateTest, NestedTemplateKeepsValuesThatAreNotOverridden)
{
	Storage::Write("templates/Lamp.xml", R"(
		<Object name="Lamp"><TestLamp Range="4" Kind="Desk"/><Object name="Bulb"><TestLamp Partner="/"/></Object></Object>)");
	Storage::Write("templates/Room.xml", R"(
		<Object name="Room"><Object name="Left" template="Lamp"><TestLamp Range="9"/>
			<Object name="Bulb"><TestLamp Range="3"/></Object></Object></Object>)");
	SceneObject* left = Template::Load("Room").Instantiate()->Find("Left");
	ASSERT_THAT(m_Errors, ElementsAre());
	const TestLamp& lamp = *left->GetComponent<TestLamp>();
	EXPECT_EQ(lamp.m_Range, 9.0f);
	EXPECT_EQ(lamp.m_Kind, LampKind::Desk);
	ASSERT_EQ(left->Children().size(), 1u);
	const TestLamp& bulb = *left->Children()[0]->GetComponent<TestLamp>();
	EXPECT_EQ(bulb.m_Range, 3.0f);
	EXPECT_EQ(bulb.m_Partner, &lamp) << "absolute paths start at the root of their own file";
}

TEST_F(TemplateTest, EachErrorIsLoggedOnceWithItsLine)
{
	Storage::Write("templates/Broken.xml",
	               "<Object name=\"A\">\n<Lamp/>\n<TestLamp Size=\"1\"\nRange=\"x\" Kind=\"Sun\"/>\n"
	               "<TestLamp Partner=\"Nowhere\" Range=\"2\"/>\n<Object name=\"B\" layer=\"32\"/>\n"
	               "<TestLamp><Pulled><Call Target=\".\" Operation=\"Dimm\"/></Pulled></TestLamp>\n</Object>");
	SceneObject* object = Template::Load("Broken").Instantiate();
	EXPECT_THAT(m_Errors,
	            ElementsAre(HasSubstr("Broken.xml:2: there is no component 'Lamp'"),
	                        HasSubstr("Broken.xml:3: TestLamp has no field 'Size'"),
	                        HasSubstr("Range: 'x' does not hold 1 numbers"), HasSubstr("Kind: 'Sun' is not a LampKind"),
	                        HasSubstr("Broken.xml:6: layer 32 is not within 0 to 31"),
	                        HasSubstr("Broken.xml:5: Partner: there is no object at the path 'Nowhere'"),
	                        HasSubstr("Broken.xml:7: Call: 'A' has no operation 'Dimm'")));
	EXPECT_EQ(object->GetComponents<TestLamp>().at(1)->m_Range, 2.0f) << "the other values are read";
	m_Errors.clear();
	Storage::Write("templates/Cut.xml", "<Object name=\"A\">\n<TestLamp>");
	EXPECT_FALSE(Template::Load("Cut"));
	EXPECT_THAT(m_Errors, ElementsAre(HasSubstr("Cut.xml:2:")));
}

TEST_F(TemplateTest, ComponentsAreCreatedAtAnyDepth)
{
	const std::string nested =
	    "<Object name=\"A\"><TestLamp/><Object name=\"B\"><TestLamp/><Object name=\"C\"><TestLamp/>"
	    "<Object name=\"D\"><TestLamp/></Object></Object></Object></Object>";
	Storage::Write("templates/Deep.xml", nested);
	Storage::Write("scenes/Deep.xml", "<Scene>" + nested + "</Scene>");
	Template::Load("Deep").Instantiate(&SceneObject::Create("Parent"));
	EXPECT_EQ(FindComponents<TestLamp>().size(), 4u);
	Scenes::Load("Deep");
	Scenes::ApplyPendingLoads();
	EXPECT_EQ(FindComponents<TestLamp>().size(), 4u);
}

TEST_F(TemplateTest, SceneIsCreatedAfterTheOldOneIsDestroyed)
{
	Storage::Write("scenes/One.xml",
	               "<Scene><Object name=\"Lamp\"><TestLamp/></Object><Object name=\"Kept\"/></Scene>");
	Storage::Write("scenes/Two.xml",
	               "<Scene><Object name=\"Second\"><TestLamp Partner=\"/Third/Lamp\"/></Object>"
	               "<Object name=\"Third\"><Object name=\"Lamp\"><TestLamp/></Object></Object></Scene>");
	Scenes::Load("One");
	EXPECT_EQ(FindObject("Lamp"), nullptr) << "scenes load at the end of the frame";
	Scenes::ApplyPendingLoads();
	FindObject("Kept")->SurviveSceneLoads();
	const Ref<SceneObject> old = FindObject("Lamp");
	Scenes::Load("Two");
	Scenes::ApplyPendingLoads();
	EXPECT_FALSE(old);
	EXPECT_NE(FindObject("Kept"), nullptr);
	EXPECT_TRUE(FindObject("/Second")->GetComponent<TestLamp>()->m_KnewPartnerWhenCreated);
	EXPECT_EQ(Scenes::Active().Name(), "Two");
	EXPECT_THAT(m_Errors, ElementsAre());
}

// Everything in data/ must fit the code: every component, field, path and value.
TEST(Data, EveryTemplateAndSceneLoads)
{
	std::vector<std::string> errors;
	Log::SetSink([&](LogLevel inLevel, std::string_view inText) {
		if (inLevel != LogLevel::Information)
		{
			errors.emplace_back(inText);
		}
	});
	for (const char* folder : {"/templates", "/scenes"})
	{
		const std::string top = Resources::DataFolder() + folder;
		if (!std::filesystem::exists(top))
		{
			continue;
		}
		for (const auto& entry : std::filesystem::recursive_directory_iterator(top))
		{
			if (entry.path().extension() == ".xml")
			{
				TemplateBuilder::Check(entry.path().string());
			}
		}
	}
	EXPECT_THAT(errors, ElementsAre());
}
