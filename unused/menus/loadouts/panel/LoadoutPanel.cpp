/*
 * Copies a build's item IDs into seven slots, loads their models one after the other and writes
 * the IDs back when a slot changes. Start-up waits until the builds are loaded and then selects
 * the first one. After that the slots are the source for both loading and saving, so they have to
 * be filled before either begins. A shared task number lets a newer selection, or disabling the
 * panel, end an older load.
 */
#include "unused/menus/loadouts/panel/LoadoutPanel.h"

#include "engine/core/Fields.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/menus/loadouts/turntable/MenuModels.h"
#include "unused/menus/loadouts/builds/LoadoutBuilds.h"
#include "unused/menus/loadouts/panel/LoadoutItem.h"
#include "unused/menus/widgets/ButtonUtils.h"

#include <optional>

using engine::UiManager;

namespace
{

const engine::Registration<LoadoutPanel> LOADOUT_PANEL_REGISTRATION("LoadoutPanel");

constexpr const char* PANEL = "LoadoutPanel";

// RAII: hides the characters until they are complete.
class ScopedHideModels
{
public:
	ScopedHideModels() { Show(false); }
	// Runs however the owning task ends, so a load that is given up early also shows the
	// characters again.
	~ScopedHideModels() { Show(true); }
	// A copy's destructor would show the characters while the original still means to hide them.
	ScopedHideModels(const ScopedHideModels&) = delete;
	ScopedHideModels& operator=(const ScopedHideModels&) = delete;

private:
	static void Show(bool inIsShown)
	{
		if (MenuModels* models = MenuModels::Instance())
		{
			models->RootsSetActive(inIsShown);
		}
	}
};

} // namespace

void LoadoutPanel::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ItemCharacter", &LoadoutPanel::m_ItemCharacter);
	outType.Field("m_ItemMask", &LoadoutPanel::m_ItemMask);
	outType.Field("m_ItemThrowable", &LoadoutPanel::m_ItemThrowable);
	outType.Field("m_ItemArmor", &LoadoutPanel::m_ItemArmor);
	outType.Field("m_ItemWeaponBig", &LoadoutPanel::m_ItemWeaponBig);
	outType.Field("m_ItemWeaponSmall", &LoadoutPanel::m_ItemWeaponSmall);
	outType.Field("m_ItemAbility", &LoadoutPanel::m_ItemAbility);
	outType.Field("m_BuildButtons", &LoadoutPanel::m_BuildButtons);
	outType.Field("m_ButtonNormalColor", &LoadoutPanel::m_ButtonNormalColor);
	outType.Field("m_ButtonHighlightedColor", &LoadoutPanel::m_ButtonHighlightedColor);
	outType.Field("m_SideFilter", &LoadoutPanel::m_SideFilter);
	outType.Field("m_LoadoutBuilds", &LoadoutPanel::m_LoadoutBuilds);
}

// The position is the only link to a stored build: index 0 is the character and index 4 the big
// weapon. Another order would load and save IDs in the wrong slots.
std::array<engine::Ref<Ui::Loadout::LoadoutItem>, 7> LoadoutPanel::Slots() const
{
	return {m_ItemCharacter, m_ItemMask,        m_ItemThrowable, m_ItemArmor,
	        m_ItemWeaponBig, m_ItemWeaponSmall, m_ItemAbility};
}

void LoadoutPanel::HandleEnabled()
{
	for (std::size_t i = 0; i < m_BuildButtons.size(); ++i)
	{
		// Captures the index by value, because the loop variable is gone when the click comes.
		m_BuildButtons[i]->OnClicked.Add([this, index = static_cast<int>(i)] { OnButtonClicked(index); });
	}
	for (const engine::Ref<Ui::Loadout::LoadoutItem>& slot : Slots())
	{
		slot->SetSideFilter(m_SideFilter);
		Listen(slot->OnItemChanged, &LoadoutPanel::OnItemChanged);
	}
}

void LoadoutPanel::HandleDisabled()
{
	// A running LoadAllItems no longer finds its own number and ends before its next slot.
	++m_TaskID;
	for (const engine::Ref<engine::Button>& button : m_BuildButtons)
	{
		if (button)
		{
			// HandleEnabled adds the handlers again, so without this a click would be handled
			// twice after the panel is re-enabled.
			button->OnClicked.Clear();
		}
	}
}

engine::Task LoadoutPanel::WaitForBuilds()
{
	// Off while waiting, as SelectBuildByIndex would ignore the choice anyway.
	EnableButtons(m_LoadoutBuilds->IsBuildLoaded());
	while (!m_LoadoutBuilds->IsBuildLoaded())
	{
		co_await engine::NextFrame();
	}
	EnableButtons(true);
	SelectBuildByIndex(0, true);
}

void LoadoutPanel::EnableButtons(bool inIsEnabled)
{
	for (const engine::Ref<engine::Button>& button : m_BuildButtons)
	{
		button->SetInteractable(inIsEnabled);
	}
}

void LoadoutPanel::ColorButtons(int inIndex)
{
	Ui::ButtonUtils::ColorizeButtons(m_BuildButtons, inIndex, m_ButtonNormalColor, m_ButtonHighlightedColor);
}

// --- Switching builds ---

void LoadoutPanel::OnButtonClicked(int inIndex)
{
	if (inIndex != m_ActualBuild)
	{
		StartTask(HideAndShow(inIndex));
	}
}

engine::Task LoadoutPanel::HideAndShow(int inIndex)
{
	UiManager::Hide(PANEL, false, false);
	// Marks the button at once rather than after the animation. SelectBuildByIndex marks it again
	// for callers that do not come through here.
	ColorButtons(inIndex);
	co_await engine::Seconds(SecondsOfPanelSwitchAnimation);
	SelectBuildByIndex(inIndex, false);
	UiManager::Show(PANEL);
}

void LoadoutPanel::SelectBuildByIndex(int inIndex, bool inIsFirstLoad)
{
	if (!m_LoadoutBuilds->IsBuildLoaded())
	{
		return;
	}
	m_ActualBuild = inIndex;
	ColorButtons(inIndex);
	// A bad index throws std::out_of_range; a negative one does too, as the cast turns it into a
	// huge number.
	const CharacterBuild& build = m_LoadoutBuilds->BuildList()->m_Builds.at(static_cast<std::size_t>(inIndex));
	// Any filter but Enforcer, including NotSpecified, uses the heister's items.
	const Items& items = m_SideFilter == SpriteLoader::SideFilter::Enforcer ? build.m_Enforcer : build.m_Heister;
	const auto slots = Slots();
	// All slots first: a change saves what the slots show, even while models are still loading.
	for (std::size_t i = 0; i < slots.size(); ++i)
	{
		slots[i]->ShowItem(items.at(i), items.front());
	}
	// Raising the number first outdates older loads: if it goes from 3 to 4, the load that holds 3
	// stops and the new one holds 4.
	StartTask(LoadAllItems(++m_TaskID, inIsFirstLoad));
}

engine::Task LoadoutPanel::LoadAllItems(int inTaskID, bool inIsFirstLoad)
{
	// Lives in the task's frame, so the characters stay hidden across every wait below.
	std::optional<ScopedHideModels> hidden;
	if (inIsFirstLoad)
	{
		hidden.emplace();
	}
	for (const engine::Ref<Ui::Loadout::LoadoutItem>& slot : Slots())
	{
		if (inTaskID != m_TaskID)
		{
			co_return;
		}
		// Reads the slot now, so a change made while earlier slots were loading is the one that
		// gets loaded.
		co_await slot->SetItem(slot->ActualItem(), inIsFirstLoad, m_ItemCharacter->ActualItem());
	}
}

// --- Changing the build ---

void LoadoutPanel::OnItemChanged()
{
	// Collected apart from the build, so the early return below leaves the stored build unchanged.
	Items items;
	for (const engine::Ref<Ui::Loadout::LoadoutItem>& slot : Slots())
	{
		if (!slot->SetCharacter(m_ItemCharacter->ActualItem()))
		{
			return;
		}
		items.push_back(slot->ActualItem());
	}
	CharacterBuild& build = m_LoadoutBuilds->BuildList()->m_Builds.at(static_cast<std::size_t>(m_ActualBuild));
	(m_SideFilter == SpriteLoader::SideFilter::Enforcer ? build.m_Enforcer : build.m_Heister) = std::move(items);
	m_LoadoutBuilds->SaveBuild();
}
