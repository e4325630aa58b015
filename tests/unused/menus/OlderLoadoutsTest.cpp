/*
 * Drives the old loadout screen from outside: a fake backend answers with stored builds, the
 * Loadout scene is loaded and buttons are clicked by their path. The outcome is read back from the
 * item slots, the models in the scene, LoadoutBuilds and the requests that reached the backend.
 * The answers have to be set before the scene is loaded, and time has to run after a click before
 * its result is looked at.
 */
#include "engine/core/Scene.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "tests/support/FakeBackend.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "unused/menus/loadouts/builds/LoadoutBuilds.h"
#include "unused/menus/loadouts/panel/ConfigItem.h"
#include "unused/menus/loadouts/panel/LoadoutItem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

using engine::UiManager;
using PlayerDefs::PlayerCharacter;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using Ui::ConfigItem;

namespace
{

const std::string HEISTERS = "/Screens/Loadout/Heisters/";
const std::string POLICE = "/Screens/Loadout/Police/";

// The old loadout screen, with four builds for each side.
class OlderLoadoutsTest : public ::testing::Test
{
protected:
	// The members are destroyed after this body, so m_Log still exists while the scenes are
	// cleared.
	~OlderLoadoutsTest() override { engine::Scenes::Clear(); }

	// An empty inStored answers with no Builds entry at all, not with an empty one, so the screen
	// has to fill the slots without stored data.
	void Open(const std::string& inStored)
	{
		m_Backend.On("UpdateUserData", "{}");
		m_Backend.On("GetUserData",
		             inStored.empty() ? R"({"Data":{}})" : R"({"Data":{"Builds":{"Value":")" + inStored + R"("}}})");
		engine::Scenes::Load("Loadout");
		RunSeconds(3.0);
	}
	// The format of the backend: for each build, the items of the police and then those of the heisters.
	static std::string StoredBuilds(const std::string& inFirstHeister = "Rigby")
	{
		// Each text has seven items for its side, where the heister's first one is the name put in
		// front. Both end in a comma and heister also starts with one, so plain joining gives 4 *
		// 14 = 56 items with a comma after the last one too.
		const std::string police = "OwenTrask,SwatCrime,FlashGrenade,FlakJacket,G36,Glock,Bulldozer,";
		const std::string heister = ",Linnet,FragGrenade,NoArmour,AK74,Rage,TripMine,";
		return police + inFirstHeister + heister + police + "Kessel" + heister + police + "Marlow" + heister + police +
		       "Penrose" + heister;
	}
	template <class T>
	static T& Get(const std::string& inPath)
	{
		// The path must lead to an existing object that has a T, because neither pointer is
		// checked.
		return *engine::FindObject(inPath)->GetComponent<T>();
	}
	static void Press(const std::string& inPath, double inSeconds = 1.0)
	{
		Get<engine::Button>(inPath).Click();
		RunSeconds(inSeconds);
	}
	static std::string ItemAt(const std::string& inPath) { return Get<Ui::Loadout::LoadoutItem>(inPath).ActualItem(); }
	// Gives the first cell that offers the item, or null if there is none. The tests use null to
	// show that an open dialog leaves an item out.
	static ConfigItem* Cell(const std::string& inItem)
	{
		for (ConfigItem* cell : engine::FindComponents<ConfigItem>())
		{
			if (cell->ItemName() == inItem)
			{
				return cell;
			}
		}
		return nullptr;
	}
	// Whether the side's character wears or holds that model.
	static bool Has(const std::string& inRoot, const std::string& inModel)
	{
		// A lambda can't name itself, so it gets itself as inSelf to go down the tree. The root
		// counts too, and names have to match exactly.
		const auto search = [&](const auto& inSelf, const engine::SceneObject& inObject) -> bool {
			return inObject.Name() == inModel ||
			       std::any_of(inObject.Children().begin(), inObject.Children().end(),
			                   [&](const engine::SceneObject* inChild) { return inSelf(inSelf, *inChild); });
		};
		return search(search, *engine::FindObject(inRoot));
	}

	LogLines m_Log;
	FakeBackend& m_Backend = FakeBackend::Install();
};

} // namespace

TEST_F(OlderLoadoutsTest, BuildIsShownAndItsMaskReplaced)
{
	Open(StoredBuilds());
	EXPECT_EQ(ItemAt(HEISTERS + "Plate/Character"), "Rigby");
	EXPECT_TRUE(Has("/Models/Heister", "Menu_Rigby"));
	EXPECT_TRUE(Has("/Models/Heister", "Menu_AK74"));
	EXPECT_TRUE(Has("/Models/Heister", "Menu_Mask_Linnet"));
	EXPECT_TRUE(Has("/Models/Cop", "Menu_OwenTrask"));

	Press(HEISTERS + "Builds/Build1", 2.0);
	EXPECT_EQ(ItemAt(HEISTERS + "Plate/Character"), "Kessel");
	EXPECT_TRUE(Has("/Models/Heister", "Menu_Kessel"));
	EXPECT_FALSE(Has("/Models/Heister", "Menu_Rigby"));

	// Several clicks open only one dialog.
	Press(HEISTERS + "Plate/Things/Mask", 0.0);
	Press(HEISTERS + "Plate/Things/Ability");
	EXPECT_FALSE(UiManager::IsVisible("Loadout"));
	ASSERT_NE(Cell("Penrose"), nullptr);
	// SwatCrime is the mask in the police builds, so its absence shows that the list is limited to
	// the heisters.
	EXPECT_EQ(Cell("SwatCrime"), nullptr);
	Cell("Penrose")->OnUseClicked(*Cell("Penrose"));
	RunSeconds(2.0);
	EXPECT_TRUE(UiManager::IsVisible("Loadout"));
	EXPECT_FALSE(LoadoutItemSelection::IsLoaded());
	EXPECT_TRUE(Has("/Models/Heister", "Menu_Mask_Penrose"));

	// Exactly one save is expected: neither showing another build nor opening the dialog may send
	// one.
	ASSERT_EQ(m_Backend.CountOf("UpdateUserData"), 1);
	std::string expected = StoredBuilds();
	// The 13 characters are "Kessel,Linnet", 6 + 1 + 6. The pair occurs only in the second heister
	// build, so the expected text also proves that the other three heisters keep Linnet.
	expected.replace(expected.find("Kessel,Linnet"), 13, "Kessel,Penrose");
	EXPECT_THAT(m_Backend.Requests().back().second.Write(), HasSubstr(expected));
	EXPECT_EQ(LoadoutBuilds::ClassBuilds()[1].MaskID, MaskDefs::MaskID::Penrose);
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(OlderLoadoutsTest, ClosingTheDialogChangesNothing)
{
	Open("");
	EXPECT_EQ(ItemAt(POLICE + "Plate/Things/Primary"), "M16");
	Press(POLICE + "Plate/Things/Primary");
	ASSERT_NE(Cell("M16"), nullptr);
	// In a police build, Bulldozer and Glock belong to other slots than the primary weapon.
	EXPECT_EQ(Cell("Bulldozer"), nullptr);
	EXPECT_EQ(Cell("Glock"), nullptr);
	Press("/Dialogs/LoadoutItemSelectionClose", 2.0);
	EXPECT_EQ(ItemAt(POLICE + "Plate/Things/Primary"), "M16");
	EXPECT_EQ(m_Backend.CountOf("UpdateUserData"), 0);
	EXPECT_FALSE(LoadoutItemSelection::IsLoaded());
}

TEST_F(OlderLoadoutsTest, InventoryHasATabForEachCategory)
{
	Open("");
	Press("/Screens/MainMenuBar/Inventory");
	// A remainder of 0 would also come from an empty inventory, which the next assertion rules
	// out.
	EXPECT_EQ(engine::FindComponents<ConfigItem>().size() % LoadoutItemSelection::MasksCount, 0u);
	ASSERT_NE(Cell("Marlow"), nullptr);
	EXPECT_NE(Cell("NoraVance"), nullptr);
	const std::string tabs = "/Dialogs/Area/LoadoutItemSelection/Filters/Inventory/";
	Press(tabs + "Throwables", 0.2);
	EXPECT_EQ(Cell("Marlow"), nullptr);
	ASSERT_NE(Cell("FragGrenade"), nullptr);
	Press(tabs + "Masks", 0.2);
	ConfigItem* mask = Cell("SwatOrder");
	ASSERT_NE(mask, nullptr);
	Press(tabs + "Abilities", 0.2);
	EXPECT_NE(Cell("SentryGun"), nullptr);

	Press("/Screens/MainMenuBar/Loadouts");
	EXPECT_FALSE(LoadoutItemSelection::IsLoaded());
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(OlderLoadoutsTest, InvalidBuildsDoNotAffectTheOthers)
{
	struct Case
	{
		std::string Stored;
		PlayerCharacter First;
		PlayerCharacter Second;
	};
	// An unknown name costs only its own build: the first becomes Unknown while Kessel stays
	// second. One item too many, 57 instead of 56, affects the whole text: the first two are then
	// Marlow and Penrose, not the stored Rigby and Kessel.
	for (const Case& stored : {Case{StoredBuilds("Nobody"), PlayerCharacter::Unknown, PlayerCharacter::Kessel},
	                           Case{StoredBuilds() + "Marlow,", PlayerCharacter::Marlow, PlayerCharacter::Penrose}})
	{
		Open(stored.Stored);
		const std::vector<ClassBuild>& builds = LoadoutBuilds::ClassBuilds();
		// Four builds for each of the two sides. The heisters come first here, although the stored
		// text begins with the police.
		ASSERT_EQ(builds.size(), 8u);
		EXPECT_EQ(builds[0].PlayerCharacter, stored.First);
		EXPECT_EQ(builds[1].PlayerCharacter, stored.Second);
		// An invalid build doesn't hide the others.
		EXPECT_TRUE(engine::FindObject("/Models/Cop")->IsActive());
	}
}
