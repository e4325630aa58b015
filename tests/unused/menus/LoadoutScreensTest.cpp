/*
 * Tests one slot of a loadout screen in an open menu: it is filled with an item, draws its icon
 * and reports clicks through a callback. The layout comes from replaced template data, and the
 * slot is set up twice, first empty and then with a weapon.
 */
#include "engine/audio/AudioClip.h"
#include "engine/core/Template.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "game/backend/title/PfGameData.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"
#include "unused/menus/loadouts/customization/UiLoadoutCustomizationItem.h"

#include "tests/support/MenuScreens.h"
#include "tests/support/OwnData.h"

using engine::SceneObject;

TEST(UiLoadoutCustomizationItemTest, ShowsItsItemAndIsSelectedOnce)
{
	MenuScreens menu;
	ASSERT_TRUE(menu.Open());
	ReplaceData("templates/Menu/CustomizationItem.xml", R"(<Object name="Slot"><Canvas/>
		<UiLoadoutCustomizationItem ItemCategory="Primary" ItemIcon="Item" SkinIcon="Skin" Background="Ground" Highlighted="Chosen" Corners="Corners"/>
		<Object name="Item"><UiRect/><RawImage/></Object><Object name="Skin"><UiRect/><RawImage/></Object><Object name="Ground"><UiRect/><Image/></Object>
		<Object name="Chosen"/><Object name="Corners"/></Object>)");
	const SceneObject& slot = *engine::Template::Load("Menu/CustomizationItem").Instantiate();
	auto& item = *slot.GetComponent<UiLoadoutCustomizationItem>();
	std::vector<int> chosen;
	const auto choose = [&chosen](int inToggle) { chosen.push_back(inToggle); };
	// With a null item the callback is still handed over, but a click must not reach it.
	item.SetupItem(nullptr, 0, 1, choose);
	item.OnClicked();
	EXPECT_TRUE(chosen.empty()) << "the slot is empty";
	// The 7 is the number that the callback gets back, which tells this setup from the first one
	// with its 1.
	item.SetupItem(PfGameData::FindToken("AK74"), 1, 7, choose);
	item.SetSelected(false);
	// The menu runs for a while before the texture of the icon is read.
	menu.Play();
	EXPECT_EQ(item.ItemId(), "AK74");
	EXPECT_NE(slot.Find("Item")->GetComponent<engine::RawImage>()->Texture(), nullptr);
	item.OnClicked();
	item.SetSelected(true);
	// A slot that is already selected ignores the click, so the list holds a single 7.
	item.OnClicked();
	EXPECT_EQ(chosen, std::vector<int>{7});
	EXPECT_TRUE(slot.Find("Chosen")->IsActive());
	EXPECT_FALSE(slot.Find("Corners")->IsActive());
}
