#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/Resources.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRect.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/builds/UiLoadoutGridItemNew.h"
#include "game/menus/loadouts/inventory/UiGridInventoryItem.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"
#include "game/menus/widgets/UiToggle.h"
#include "tests/support/MenuScreens.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <utility>

using engine::SceneObject;

// The loadout and inventory screens with the sample account, operated by mouse and by touch.
class LoadoutScreensTest : public testing::TestWithParam<UiDriver::Device>
{
protected:
	void SetUp() override { ASSERT_TRUE(m_Menu.Open()); }

	void Play() { m_Menu.Play(); }
	void Click(const std::string& inPath) { m_Menu.Click(inPath, GetParam()); }
	static SceneObject* Find(const std::string& inPath) { return MenuScreens::Find(inPath); }

	// Names the cell of that item after it, and returns that name.
	template <class Cell>
	static std::string NameCell(const std::string& inGrid, const std::string& inItem)
	{
		for (SceneObject* cell : Find(inGrid + "/Content")->Children())
		{
			if (cell->GetComponent<Cell>()->ItemId == inItem)
			{
				cell->SetName("Cell of " + inItem);
				return cell->Name();
			}
		}
		ADD_FAILURE() << inItem << " is not in " << inGrid;
		return {};
	}

	void OpenBuild()
	{
		Click("MainMenuBar/Places/Loadouts");
		Click("Heisters/Column/CharacterButton"); // Marlow
		ASSERT_TRUE(Find("Screen/LoadoutBuildConfig")->IsActive());
	}

	void EquipChosen()
	{
		const std::string buttons = "LoadoutGrid/Grid/Chosen/Full/";
		Click(buttons + (Find(buttons + "Wide")->IsActive() ? "Wide" : "Narrow") + "/Equip");
	}

	MenuScreens m_Menu;
};

INSTANTIATE_TEST_SUITE_P(, LoadoutScreensTest, testing::Values(UiDriver::Device::Mouse, UiDriver::Device::Finger),
                         [](const auto& inInfo) {
	                         return inInfo.param == UiDriver::Device::Mouse ? "Mouse" : "Finger";
                         });

TEST_P(LoadoutScreensTest, EquippedWeaponIsSaved)
{
	OpenBuild();
	Click("LoadoutBuildConfig/Build/Slots/Primary");
	const std::string before = PfPlayerData::LoadoutBuilds.Find("Marlow")->Primary;
	const std::string wanted = before == "AK74" ? "G36" : "AK74";
	Click(NameCell<UiLoadoutGridItemNew>("LoadoutGrid/Grid", wanted));
	EXPECT_EQ(PfPlayerData::LoadoutBuilds.Find("Marlow")->Primary, before);
	EquipChosen();
	EXPECT_EQ(PfPlayerData::LoadoutBuilds.Find("Marlow")->Primary, wanted);
	Click("LoadoutBuildConfig/Heading/Back");
	EXPECT_TRUE(Find("Screen/LoadoutMain")->IsActive());

	// The character beside the main menu has it, too.
	Click("MainMenuBar/Places/Home");
	EXPECT_NE(engine::FindObject("Menu_" + wanted), nullptr);
	EXPECT_EQ(engine::FindObject("Menu_" + before), nullptr);

	// Reads the data back from the backend.
	WritableAccount::Player.LoadoutBuilds.Clear();
	PfPlayerData::GetPlayerLoadouts();
	Play();
	ASSERT_TRUE(PfPlayerData::LoadoutBuilds.Contains("Marlow"));
	EXPECT_EQ(PfPlayerData::LoadoutBuilds.Find("Marlow")->Primary, wanted);
}

TEST_P(LoadoutScreensTest, EachClickIsHeardOnce)
{
	engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
	std::vector<std::string> sounds;
	const engine::Callback<void(const engine::SoundEvent&)> note = [&](const engine::SoundEvent& inEvent) {
		if (inEvent.IsBeginning())
		{
			sounds.push_back(inEvent.Clip.Name());
		}
	};
	OpenBuild();
	Click("LoadoutBuildConfig/Build/Slots/Primary");
	const std::string cell = NameCell<UiLoadoutGridItemNew>("LoadoutGrid/Grid", "G36");
	engine::AudioOutput::OnPlayback.Add(note);
	Click(cell);
	EXPECT_THAT(std::exchange(sounds, {}), testing::ElementsAre("selection_next"));
	EquipChosen();
	EXPECT_THAT(std::exchange(sounds, {}), testing::ElementsAre("menu_enter"));
	Click("LoadoutBuildConfig/Tabs/Looks");
	EXPECT_THAT(std::exchange(sounds, {}), testing::ElementsAre("menu_enter"));
	Click("MainMenuWealth/Gold");
	EXPECT_THAT(std::exchange(sounds, {}), testing::ElementsAre("menu_enter"));
	engine::AudioOutput::OnPlayback.Remove(note);
	engine::AudioOutput::SetDevice(nullptr);
}

TEST_P(LoadoutScreensTest, ItemsNotOwnedCannotBeEquipped)
{
	OpenBuild();
	Click("LoadoutBuildConfig/Build/Slots/Throw");
	Click(NameCell<UiLoadoutGridItemNew>("LoadoutGrid/Grid", "ThrowingKnife"));
	EXPECT_FALSE(Find("LoadoutGrid/Grid/Chosen/Full")->IsActive());
	Click("LoadoutGrid/Grid/Chosen/Info/Button");
	const std::string told = Find("ItemInfo/Main/Panel/Info")->GetComponent<engine::Label>()->Text();
	EXPECT_THAT(told, testing::HasSubstr("You don't have this yet. Safes and new characters bring"));
}

TEST_P(LoadoutScreensTest, BuildOpensWithTheValuesOfItsOwnCharacter)
{
	OpenBuild();
	Click("LoadoutBuildConfig/Heading/Back");
	ASSERT_TRUE(UiDriver(m_Menu.Script(), GetParam()).Click("Police/Column/CharacterButton"));
	for (int i = 0; i < 30 && !Find("Screen/LoadoutBuildConfig")->IsActive(); ++i)
	{
		RunFrame();
	}
	RunFrame(); // now it begins to fade in
	EXPECT_EQ(MenuScreens::TextAt("LoadoutBuildConfig/Build/Panel/Name"),
	          MenuScreens::TextAt("LoadoutBuildConfig/Heading/Title"));
}

TEST_P(LoadoutScreensTest, ItemPageLeadsBackToTheLoadout)
{
	OpenBuild();
	Click("LoadoutBuildConfig/Build/Panel/BuildConfigInfoButton");
	EXPECT_TRUE(Find("Screen/ItemInfo")->IsActive());
	Click("ItemInfo/Heading/Back");
	EXPECT_FALSE(Find("Screen/ItemInfo")->IsActive());
	EXPECT_TRUE(Find("Screen/LoadoutBuildConfig")->IsActive());
	EXPECT_NE(Find("Stages/Build")->Find("Menu_Marlow"), nullptr);
}

TEST_P(LoadoutScreensTest, AbilityIconOfAnotherCharacterIsNotShownWhileLoading)
{
	const auto icon = [] {
		return Find("ItemInfo/Info/Panel/Ability/Icons/Icon")->GetComponent<engine::RawImage>()->Texture();
	};
	OpenBuild();
	Click("LoadoutBuildConfig/Build/Panel/BuildConfigInfoButton");
	Click("ItemInfo/Tabs/Info");
	EXPECT_NE(icon(), nullptr);
	Click("ItemInfo/Heading/Back");
	Click("LoadoutBuildConfig/Heading/Back");

	Click("Police/Column/CharacterButton");
	Click("LoadoutBuildConfig/Build/Panel/BuildConfigInfoButton");
	EXPECT_EQ(icon(), nullptr) << "it is loaded when its tab opens";
}

TEST_P(LoadoutScreensTest, ComparedItemIsNamed)
{
	OpenBuild();
	Click("LoadoutBuildConfig/Build/Slots/Primary");
	const std::string compared = "LoadoutBuildConfig/Build/Panel/Stats/Other/Item";
	EXPECT_FALSE(Find(compared)->IsActive()) << "not with itself";
	Click(NameCell<UiLoadoutGridItemNew>("LoadoutGrid/Grid", "M16"));
	const std::string& carried = PfPlayerData::LoadoutBuilds.Find("Marlow")->Primary;
	EXPECT_THAT(MenuScreens::TextAt(compared), testing::EndsWith(NewMenus::Utils::StrItemName(carried)));
}

TEST_P(LoadoutScreensTest, SmallStatDifferencesAreNotRoundedToZero)
{
	OpenBuild();
	Click("LoadoutBuildConfig/Build/Slots/Primary");
	Click(NameCell<UiLoadoutGridItemNew>("LoadoutGrid/Grid", "M16"));
	EquipChosen();
	std::vector<std::string> differences;
	for (const char* weapon : {"AK5", "AK74", "G36"})
	{
		Click(NameCell<UiLoadoutGridItemNew>("LoadoutGrid/Grid", weapon));
		for (SceneObject* cell : Find("LoadoutBuildConfig/Build/Panel/Stats/Other/Rows")->Children())
		{
			differences.push_back(cell->GetComponentInChildren<engine::Label>()->Text());
		}
	}
	EXPECT_THAT(differences, testing::Contains(testing::MatchesRegex("[+-]0\\.0[0-9]+")));
	EXPECT_THAT(differences, testing::Not(testing::Contains(testing::EndsWith("0.0"))));
}

TEST_P(LoadoutScreensTest, DraggingRotatesTheModels)
{
	const auto yaw = [](const char* inRoot) { return Find(inRoot)->LocalEuler().Y; };
	const auto drag = [this](const char* inArea, engine::Vector2 inTo, float inFrom = 0.1f) {
		m_Menu.Drag(inArea, inTo, GetParam(), {inFrom, 0.5f});
	};
	Click("MainMenuBar/Places/Loadouts");
	const char* turntable = "Stages/Turntable";
	const auto isPolice = [&] { return std::abs(engine::DeltaAngle(yaw(turntable), 50.0f)) < 1.0f; };
	for (int i = 0; i < 2; ++i)
	{
		const bool wasPolice = isPolice();
		wasPolice ? drag("LoadoutMain/Turn", {960.0f, 500.0f}) : drag("LoadoutMain/Turn", {100.0f, 500.0f}, 0.9f);
		EXPECT_NE(isPolice(), wasPolice) << "it snaps to the nearer side";
		Click("LoadoutMain/Turn");
		EXPECT_EQ(isPolice(), wasPolice) << "a click rotates to the other side";
	}

	Click("MainMenuBar/Places/Inventory");
	Click("InventoryMain/Tabs/Primary");
	Click(NameCell<UiGridInventoryItem>("InventoryMain/Grid", "AK74"));
	Click("InventoryMain/Grid/Chosen/Menu/Info");
	Click("ItemInfo/Tabs/3D");
	const char* item = "Stages/Item";
	const float before = yaw(item);
	drag("ItemInfo/Turn", {600.0f, 900.0f});
	EXPECT_GT(std::abs(engine::DeltaAngle(yaw(item), before)), 40.0f);
	EXPECT_NEAR(engine::DeltaAngle(Find(item)->LocalEuler().Z, 0.0f), 0.0f, 0.5f) << "it stands upright again";
}

TEST_P(LoadoutScreensTest, PreviewIsRightAfterAVisitToAnotherTab)
{
	const auto openPreview = [this](const std::string& inTab, const std::string& inItem) {
		Click("MainMenuBar/Places/Inventory");
		Click("InventoryMain/Tabs/" + inTab);
		Click(NameCell<UiGridInventoryItem>("InventoryMain/Grid", inItem));
		Click("InventoryMain/Grid/Chosen/Menu/Info");
		Click("ItemInfo/Tabs/3D");
	};
	const auto visitOtherTab = [this] {
		Click("ItemInfo/Tabs/Info");
		Click("ItemInfo/Tabs/3D");
	};
	openPreview("Character", "NoraVance");
	visitOtherTab();
	EXPECT_TRUE(Find("Stages/Item")->GetComponentInChildren<engine::Animator>()->GetBool("Is_female"));
	Click("ItemInfo/Heading/Back");

	openPreview("Primary", "AK74");
	const auto* weapon = Find("Stages/Item")->GetComponentInChildren<engine::Renderer>();
	const auto standard = weapon->SharedMaterials().front();
	Find("ItemInfo/Skins/List/Content")->Children().back()->SetName("Last skin");
	Click("Last skin");
	EXPECT_NE(weapon->SharedMaterials().front(), standard);
	visitOtherTab();
	EXPECT_EQ(weapon->SharedMaterials().front(), standard) << "the strip marks the standard skin again";
}

TEST_P(LoadoutScreensTest, UpgradeCostsCardsAndCash)
{
	Click("MainMenuBar/Places/Inventory");
	Click("InventoryMain/Tabs/Primary");
	WritableAccount::Player.TokensInventory.Find("AK74")->NumTokens += 500; // enough for several upgrades
	const InventoryItem before = *PfPlayerData::TokensInventory.Find("AK74");
	const std::int64_t cash = *PfPlayerData::VirtualCurrency.Find("CA");
	Click(NameCell<UiGridInventoryItem>("InventoryMain/Grid", "AK74"));
	Click("InventoryMain/Grid/Chosen/Menu/Info");
	Click("ItemInfo/Tabs/Info");
	m_Menu.ClickTwice("Upgrade/Area/Pay", 0.2);
	EXPECT_TRUE(Find("ItemInfo/Info")->IsActive()) << "shows the improved values";
	const InventoryItem& after = *PfPlayerData::TokensInventory.Find("AK74");
	EXPECT_EQ(after.Level, before.Level + 1);
	EXPECT_LT(after.NumTokens, before.NumTokens);
	EXPECT_LT(*PfPlayerData::VirtualCurrency.Find("CA"), cash);

	// The backend has the same data, and Back still leads to the inventory.
	PfPlayerData::ReloadGoods();
	Play();
	EXPECT_EQ(PfPlayerData::TokensInventory.Find("AK74")->Level, before.Level + 1);
	Click("ItemInfo/Heading/Back");
	EXPECT_TRUE(Find("Screen/InventoryMain")->IsActive());
	EXPECT_TRUE(Find("InventoryMain/Tabs/Primary")->GetComponent<UiToggle>()->isOn());
}

TEST_P(LoadoutScreensTest, MissingCashCanBePaidInGold)
{
	Click("MainMenuBar/Places/Inventory");
	Click("InventoryMain/Tabs/Primary");
	Click(NameCell<UiGridInventoryItem>("InventoryMain/Grid", "AK74"));
	Click("InventoryMain/Grid/Chosen/Menu/Info");
	const int level = PfPlayerData::TokensInventory.Find("AK74")->Level;
	const std::int64_t gold = *PfPlayerData::VirtualCurrency.Find("GO");
	WritableAccount::Player.VirtualCurrency.Set("CA", 1);
	Click("Upgrade/Area/Pay");
	EXPECT_EQ(PfPlayerData::TokensInventory.Find("AK74")->Level, level);
	Click("No Cash Use Gold Notification/Panel/Buttons/Close - Button");
	EXPECT_EQ(PfPlayerData::TokensInventory.Find("AK74")->Level, level + 1);
	EXPECT_LT(*PfPlayerData::VirtualCurrency.Find("GO"), gold);
	EXPECT_EQ(*PfPlayerData::VirtualCurrency.Find("CA"), 0);
}

TEST_P(LoadoutScreensTest, BestEquipmentIsSelectedWithOneClick)
{
	OpenBuild();
	const LoadoutBuildData best = PfPlayerData::GetBestEquipForLoadout(*PfPlayerData::LoadoutBuilds.Find("Marlow"));
	Click("LoadoutBuildConfig/Build/Panel/Best");
	EXPECT_TRUE(PfPlayerData::LoadoutBuilds.Find("Marlow")->Equals(&best));

	// The host may have removed pose 0.
	WritableAccount::Player.PlayerPoseIds = {2, 3};
	EXPECT_EQ(PfPlayerData::GetBestEquipForLoadout(best).PoseId, 2);
}

TEST_P(LoadoutScreensTest, ArmourSkinCanBePreviewedAndEquipped)
{
	OpenBuild();
	Click("LoadoutBuildConfig/Tabs/Looks");
	Click("LoadoutBuildConfig/Looks/Slots/Armor");
	const std::string grid = "LoadoutBuildConfig/Looks/Panel/Items/Grid";
	const LoadoutBuildData& build = *PfPlayerData::LoadoutBuilds.Find("Marlow");
	const std::string wanted = build.Armor + "1";

	// Opens the close-up view and returns.
	Click(NameCell<UiLoadoutGridItemNew>(grid, wanted));
	Click(grid + "/Chosen/Full/Narrow/Info");
	EXPECT_TRUE(Find("LoadoutBuildConfig/Looks/Palette")->IsActive());
	m_Menu.Click("LoadoutBuildConfig/Looks/Palette/List", GetParam(), {0.97f, 0.5f});
	Click("LoadoutBuildConfig/Heading/Back");
	EXPECT_FALSE(Find("LoadoutBuildConfig/Looks/Palette")->IsActive());
	EXPECT_EQ(build.ArmorSkin, 0);
	EXPECT_FALSE(Find(grid + "/Chosen/Full")->IsActive()) << "a click beside the skins deselects the item";
	Click(NameCell<UiLoadoutGridItemNew>(grid, wanted));
	Click(grid + "/Chosen/Full/Narrow/Info");
	m_Menu.Script().Press(engine::KeyCode::Escape).Wait(0.1);
	Play();
	EXPECT_FALSE(Find("LoadoutBuildConfig/Looks/Palette")->IsActive()) << "the back key does the same";

	// The item is still selected.
	Click(grid + "/Chosen/Full/Narrow/Equip");
	EXPECT_EQ(build.ArmorSkin, 1);
	Click("LoadoutBuildConfig/Heading/Back");
	EXPECT_TRUE(Find("Screen/LoadoutMain")->IsActive());
}

TEST_P(LoadoutScreensTest, WeaponSkinIsShownAndSaved)
{
	OpenBuild();
	Click("LoadoutBuildConfig/Tabs/Looks");
	Click("LoadoutBuildConfig/Looks/Slots/Primary");
	const std::string grid = "LoadoutBuildConfig/Looks/Panel/Items/Grid";
	const LoadoutBuildData& build = *PfPlayerData::LoadoutBuilds.Find("Marlow");
	const std::string weapon = build.Primary;
	Click(NameCell<UiLoadoutGridItemNew>(grid, weapon + "3"));
	Click(grid + "/Chosen/Full/Narrow/Equip");
	EXPECT_EQ(build.PrimarySkin, 3);
	const auto* shown = Find("Stages/Item")->GetComponentInChildren<engine::Renderer>();
	ASSERT_NE(shown, nullptr);
	EXPECT_EQ(shown->SharedMaterials().front(), engine::Resources::Load<engine::Material>("Weapons/Skins/Weapon_3"));

	// The backend accepts that the player owns the skin.
	Click("LoadoutBuildConfig/Heading/Back");
	WritableAccount::Player.LoadoutBuilds.Clear();
	PfPlayerData::GetPlayerLoadouts();
	Play();
	ASSERT_TRUE(PfPlayerData::LoadoutBuilds.Contains("Marlow"));
	EXPECT_EQ(PfPlayerData::LoadoutBuilds.Find("Marlow")->PrimarySkin, 3);
}

TEST_P(LoadoutScreensTest, CloseUpShowsTheSelectedSkinAndRestoresTheLayout)
{
	OpenBuild();
	const LoadoutBuildData& build = *PfPlayerData::LoadoutBuilds.Find("Marlow");
	const auto isShown = [](const char* inSkin) {
		return Find("Stages/Item")->GetComponentInChildren<engine::Renderer>()->SharedMaterials().front() ==
		       engine::Resources::Load<engine::Material>(std::string("Weapons/Skins/") + inSkin);
	};
	Click("LoadoutBuildConfig/Tabs/Looks");
	Click("LoadoutBuildConfig/Looks/Slots/Primary");
	const std::string grid = "LoadoutBuildConfig/Looks/Panel/Items/Grid";
	Click(NameCell<UiLoadoutGridItemNew>(grid, build.Primary + "3"));
	Click(grid + "/Chosen/Full/Narrow/Equip");
	ASSERT_TRUE(isShown("Weapon_3"));

	// Back to the weapon without a skin.
	engine::UiRect& panel = engine::UiRect::Get(*Find("LoadoutBuildConfig/Looks/Panel"));
	const float place = panel.AnchoredPosition().X;
	Click(NameCell<UiLoadoutGridItemNew>(grid, build.Primary + "0"));
	Click(grid + "/Chosen/Full/Narrow/Info");
	EXPECT_FALSE(isShown("Weapon_3"));
	EXPECT_EQ(build.PrimarySkin, 3);
	EXPECT_GT(panel.AnchoredPosition().X, panel.Size().X) << "leaves at its own side of the screen";
	engine::Screen::SetResolution(2560, 1080);
	Play();
	Click("LoadoutBuildConfig/Looks/Palette/Apply");
	EXPECT_EQ(build.PrimarySkin, 0);
	EXPECT_FALSE(isShown("Weapon_3"));
	EXPECT_NEAR(panel.AnchoredPosition().X, place, 0.1f);
	Click("LoadoutBuildConfig/Looks/Slots/Mask");
	EXPECT_NE(engine::FindObject("Menu_Mask_" + PfGameData::FindToken(build.Mask)->ItemID), nullptr);

	// The change is saved a second later, whichever screen is open.
	WritableAccount::Player.LoadoutBuilds.Clear();
	PfPlayerData::GetPlayerLoadouts();
	Play();
	ASSERT_TRUE(PfPlayerData::LoadoutBuilds.Contains("Marlow"));
	EXPECT_EQ(PfPlayerData::LoadoutBuilds.Find("Marlow")->PrimarySkin, 0);
}

TEST_P(LoadoutScreensTest, OpeningAnotherCharacterReplacesTheModel)
{
	OpenBuild();
	Click("LoadoutBuildConfig/Tabs/Looks");
	Click("MainMenuWealth/Gold"); // to the shop, without a way back
	Click("MainMenuBar/Places/Loadouts");
	Click("Police/Column/CharacterButton");
	EXPECT_EQ(Find("Stages/Build")->Find("Menu_Marlow"), nullptr);
}

TEST_P(LoadoutScreensTest, ClickBetweenButtonsKeepsTheScreenOpen)
{
	constexpr engine::Vector2 BETWEEN_TWO{0.5f, -0.03f};
	OpenBuild();
	m_Menu.Click("LoadoutBuildConfig/Build/Slots/Primary", GetParam(), BETWEEN_TWO);
	EXPECT_TRUE(Find("Screen/LoadoutBuildConfig")->IsActive());
	Click("LoadoutBuildConfig/Build/Slots/Primary");
	m_Menu.Click("LoadoutBuildConfig/Build/LoadoutGrid", GetParam(), BETWEEN_TWO);
	EXPECT_TRUE(Find("Screen/LoadoutBuildConfig")->IsActive());
	Click("LoadoutBuildConfig/Build/Slots/Character");
	Click("LoadoutBuildConfig/Build/Panel/BuildConfigInfoButton");
	m_Menu.Click("ItemInfo/Tabs/Info", GetParam(), BETWEEN_TWO);
	EXPECT_TRUE(Find("Screen/ItemInfo")->IsActive());
}

TEST_P(LoadoutScreensTest, SwitchingScreensLeaksNoObjects)
{
	const std::function<int(const SceneObject&)> countBelow = [&countBelow](const SceneObject& inObject) {
		int count = 1;
		for (const SceneObject* child : inObject.Children())
		{
			count += countBelow(*child);
		}
		return count;
	};
	const auto countAll = [&countBelow] {
		int count = 0;
		for (const auto& scene : engine::Scenes::All())
		{
			for (const SceneObject* root : scene->Roots())
			{
				count += countBelow(*root);
			}
		}
		return count;
	};
	const auto walk = [this] {
		OpenBuild();
		for (const char* slot : {"Primary", "Ability", "Throw", "Character"})
		{
			Click(std::string("LoadoutBuildConfig/Build/Slots/") + slot);
		}
		Click("LoadoutBuildConfig/Tabs/Looks");
		Click("LoadoutBuildConfig/Looks/Slots/Mask");
		Click("LoadoutBuildConfig/Heading/Back");
		Click("MainMenuBar/Places/Inventory");
		Click("InventoryMain/Tabs/Secondary");
		Click("InventoryMain/Grid/Content/InventoryCell");
		Click("InventoryMain/Grid/Chosen/Menu/Info");
		Click("ItemInfo/Tabs/3D");
		Click("ItemInfo/Heading/Back");
		Click("MainMenuBar/Places/Home");
	};
	walk();
	walk();
	const int before = countAll();
	constexpr int WALKS = 10;
	for (int i = 0; i < WALKS; ++i)
	{
		walk();
	}
	// Some of the characters on display have one object more than others.
	EXPECT_LT(countAll(), before + WALKS);
}

TEST(LoadoutPicturesTest, EveryCardAndSkinHasAnImage)
{
	MenuScreens menu;
	ASSERT_TRUE(menu.Open());
	const auto isThere = [](std::string inPath) {
		std::replace(inPath.begin(), inPath.end(), '-', '/');
		return engine::Resources::Load<engine::Texture>(inPath) != nullptr;
	};
	for (const auto& [id, token] : PfGameData::TokensData)
	{
		EXPECT_TRUE(isThere(token->Token->ItemImageUrl)) << id;
		EXPECT_TRUE(isThere(token->Token->ItemImageUrl + "B")) << id;
		if (token->Category != Category::Primary && token->Category != Category::Secondary)
		{
			continue;
		}
		const std::vector<int> skins = PfPlayerData::PlayerSkins.GetWeaponSkins(id);
		EXPECT_GT(skins.size(), 1u) << id;
		for (const int skin : skins)
		{
			EXPECT_TRUE(isThere(NewMenus::Utils::GetSkinPalettePath(id, skin))) << id << " " << skin;
			for (const char* family : {"Weapon_", "HeldWeapon_"})
			{
				const std::string path = "Weapons/Skins/" + (family + std::to_string(skin));
				EXPECT_NE(engine::Resources::Load<engine::Material>(path), nullptr) << path;
			}
		}
	}
}

// Presses the back key 1 s after the drag has begun.
class UiRotateTest : public testing::Test
{
protected:
	void SetUp() override { ASSERT_TRUE(m_Menu.Open()); }

	void LeaveDuringDrag(const char* inPage, const char* inArea, double inDragSeconds)
	{
		m_Menu.Click(inPage);
		engine::Vector2 place;
		ASSERT_TRUE(UiDriver::FindPosition(inArea, place));
		m_Menu.Script().Drag(0, place, place + engine::Vector2(300.0f, 0.0f), inDragSeconds).Wait(1.0);
		m_Menu.Script().Press(engine::KeyCode::Escape, 0.1).Wait(2.0);
		m_Menu.Play();
	}

	MenuScreens m_Menu;
};

TEST_F(UiRotateTest, ProfileShowsTheCharacterFromTheFrontAfterLeavingDuringADrag)
{
	const SceneObject& stage = *engine::FindComponent<Menu3DObjectsManager>()->MainMenuRoot;
	for (const double seconds : {2.0, 0.95}) // it may already be turning back
	{
		LeaveDuringDrag("MainMenu/OpenPlayerProfile", "PlayerProfile/Turn", seconds);
		m_Menu.Click("MainMenu/OpenPlayerProfile");
		EXPECT_NEAR(engine::DeltaAngle(stage.LocalEuler().Y, 0.0f), 0.0f, 0.5f) << seconds;
		m_Menu.Click("PlayerProfile/Heading/Back");
	}
}

TEST_F(UiRotateTest, TurntableSnapsToOneSideAfterLeavingDuringADrag)
{
	LeaveDuringDrag("MainMenuBar/Places/Loadouts", "LoadoutMain/Turn", 2.0);
	const auto& stages = *engine::FindComponent<Menu3DObjectsManager>();
	const float yaw = stages.LoadoutRoot->LocalEuler().Y;
	const float toHeister = std::abs(engine::DeltaAngle(yaw, 0.0f));
	const float toCop = std::abs(engine::DeltaAngle(yaw, stages.RotationAngle));
	EXPECT_LT(std::min(toHeister, toCop), 0.5f) << yaw;
}
