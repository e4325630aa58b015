#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"
#include "engine/maths/Shapes.h"
#include "game/assets/loading/SpriteLoader.h"

#include <array>
#include <string>
#include <vector>

namespace engine
{
class Button;
}

namespace Ui::Loadout
{
class LoadoutItem;
}

class LoadoutBuilds;

// Panel of the older loadout screen for one side: shows one of the player's four builds and lets them change it. Not on
// the object of the element "LoadoutPanel", which it hides while switching builds.
class LoadoutPanel final : public engine::Component
{
public:
	static constexpr float SecondsOfPanelSwitchAnimation = 0.3f;

	void EnableButtons(bool inIsEnabled);
	void OnButtonClicked(int inIndex);
	void SelectBuildByIndex(int inIndex, bool inIsFirstLoad);
	int ActualBuild() const { return m_ActualBuild; }

	void HandleStarted() override { StartTask(WaitForBuilds()); }
	void HandleEnabled() override;
	void HandleDisabled() override;
	static void Describe(engine::TypeDescription& outType);

private:
	using Items = std::vector<std::string>;

	engine::Task WaitForBuilds();
	engine::Task HideAndShow(int inIndex);
	engine::Task LoadAllItems(int inTaskID, bool inIsFirstLoad);
	void ColorButtons(int inIndex);
	void OnItemChanged();
	// In the order of a build's items.
	std::array<engine::Ref<Ui::Loadout::LoadoutItem>, 7> Slots() const;

	engine::Ref<Ui::Loadout::LoadoutItem> m_ItemCharacter;
	engine::Ref<Ui::Loadout::LoadoutItem> m_ItemMask;
	engine::Ref<Ui::Loadout::LoadoutItem> m_ItemThrowable;
	engine::Ref<Ui::Loadout::LoadoutItem> m_ItemArmor;
	engine::Ref<Ui::Loadout::LoadoutItem> m_ItemWeaponBig;
	engine::Ref<Ui::Loadout::LoadoutItem> m_ItemWeaponSmall;
	engine::Ref<Ui::Loadout::LoadoutItem> m_ItemAbility;
	std::vector<engine::Ref<engine::Button>> m_BuildButtons;
	engine::Color m_ButtonNormalColor;
	engine::Color m_ButtonHighlightedColor;
	SpriteLoader::SideFilter m_SideFilter = SpriteLoader::SideFilter::NotSpecified;
	engine::Ref<LoadoutBuilds> m_LoadoutBuilds;

	int m_TaskID = 0; // cancels older loads
	int m_ActualBuild = 0;
};
