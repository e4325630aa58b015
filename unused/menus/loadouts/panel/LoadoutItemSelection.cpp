/*
 * Runs the item dialog from loading its scene to reporting the choice. LoadScene waits until the
 * instance exists; OpenLoadoutSelectionDialog then stores the request in members and picks either
 * the loadout or the inventory form. The list code calls ShowItems, which replaces the cells and
 * connects their events to the handlers here. A click on a cell selects it and scrolls to its row,
 * and its use button closes the dialog and delivers the result through the stored callback one
 * frame later.
 */
#include "unused/menus/loadouts/panel/LoadoutItemSelection.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"
#include "game/menus/startup/LevelLoaderData.h"
#include "unused/menus/loadouts/panel/ConfigItem.h"
#include "unused/menus/loadouts/turntable/SceneRotator.h"
#include "unused/menus/widgets/ButtonUtils.h"

#include <algorithm>
#include <cmath>

using engine::UiManager;
using engine::Vector3;
using Ui::ConfigItem;

namespace
{

const engine::Registration<LoadoutItemSelection> LOADOUT_ITEM_SELECTION_REGISTRATION("LoadoutItemSelection");
const engine::Registration<LoadoutSelectionWatcher> LOADOUT_SELECTION_WATCHER("LoadoutSelectionWatcher");

constexpr double SECONDS_TO_OPEN = 0.5;
// Position when browsing: beside the menu's own column.
constexpr Vector3 INVENTORY_PLACE{-200.0f, 0.0f, 0.0f};

void EnableSceneRotator(bool inIsEnabled)
{
	// A scene without a SceneRotator is fine; the call then does nothing.
	if (SceneRotator* rotator = SceneRotator::Instance())
	{
		rotator->EnableRotating(inIsEnabled);
	}
}

} // namespace

void LoadoutItemSelection::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ScrollRect", &LoadoutItemSelection::m_ScrollRect);
	outType.Field("m_AutoScrollTime", &LoadoutItemSelection::m_AutoScrollTime);
	outType.Field("m_GridLayoutGroup", &LoadoutItemSelection::m_GridLayoutGroup);
	outType.Field("m_ItemLoadoutTemplate", &LoadoutItemSelection::m_ItemLoadoutTemplate);
	outType.Field("m_ItemInventoryTemplate", &LoadoutItemSelection::m_ItemInventoryTemplate);
	outType.Field("m_UiElement", &LoadoutItemSelection::m_UiElement);
	outType.Field("m_PrimaryFilter", &LoadoutItemSelection::m_PrimaryFilter);
	outType.Field("m_SecondaryFilter", &LoadoutItemSelection::m_SecondaryFilter);
	outType.Field("m_SawFilter", &LoadoutItemSelection::m_SawFilter);
	outType.Field("m_InventoryFilter", &LoadoutItemSelection::m_InventoryFilter);
	outType.Field("m_SceneTypeText", &LoadoutItemSelection::m_SceneTypeText);
	outType.Field("m_DialogTypeText", &LoadoutItemSelection::m_DialogTypeText);
	outType.Field("m_ItemKindText", &LoadoutItemSelection::m_ItemKindText);
	outType.Field("m_CategoryButtons", &LoadoutItemSelection::m_CategoryButtons);
	outType.Field("m_InventoryButtons", &LoadoutItemSelection::m_InventoryButtons);
	outType.Field("m_ButtonNormalColor", &LoadoutItemSelection::m_ButtonNormalColor);
	outType.Field("m_ButtonHighlightedColor", &LoadoutItemSelection::m_ButtonHighlightedColor);
	outType.Operation("CloseConfig", &LoadoutItemSelection::CloseConfig);
	outType.Operation("OnVoidClicked", &LoadoutItemSelection::OnVoidClicked);
	outType.Operation("ShowPistols", &LoadoutItemSelection::ShowPistols);
	outType.Operation("ShowDoublePistols", &LoadoutItemSelection::ShowDoublePistols);
	outType.Operation("ShowSmallShotguns", &LoadoutItemSelection::ShowSmallShotguns);
	outType.Operation("ShowSMGs", &LoadoutItemSelection::ShowSMGs);
	outType.Operation("ShowAssaultRifles", &LoadoutItemSelection::ShowAssaultRifles);
	outType.Operation("ShowShotguns", &LoadoutItemSelection::ShowShotguns);
	outType.Operation("ShowSniperRifles", &LoadoutItemSelection::ShowSniperRifles);
}

void LoadoutItemSelection::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	// The grid's own size is kept apart, because browsing replaces the height in m_CellSize and a
	// later loadout dialog restores it from here.
	m_CellSizeOrg = m_GridLayoutGroup->CellSize();
	m_CellSize = m_CellSizeOrg;
	m_Spacing = m_GridLayoutGroup->Spacing();
}

void LoadoutItemSelection::HandleEnabled()
{
	for (std::size_t i = 0; i < m_CategoryButtons.size(); ++i)
	{
		// The index is copied into the handler. It is read as a FilterButtonCategory, so the
		// buttons must be in the order of that enum.
		m_CategoryButtons[i]->OnClicked.Add([this, index = static_cast<int>(i)] { OnFilterButtonClicked(index); });
	}
	for (std::size_t i = 0; i < m_InventoryButtons.size(); ++i)
	{
		// Here the index is read as an ItemType, so these buttons follow that order.
		m_InventoryButtons[i]->OnClicked.Add([this, index = static_cast<int>(i)] { OnInventoryButtonClicked(index); });
	}
}

void LoadoutItemSelection::HandleDisabled()
{
	for (const engine::Ref<ConfigItem>& cell : m_ConfigItems)
	{
		// A cell may already be gone at this point, for instance when the whole scene is unloaded.
		if (cell)
		{
			cell->OnItemClicked.Clear();
			cell->OnInfoClicked.Clear();
			cell->OnUseClicked.Clear();
		}
	}
	m_ConfigItems.clear();
	for (const auto* buttons : {&m_CategoryButtons, &m_InventoryButtons})
	{
		for (const engine::Ref<engine::Button>& button : *buttons)
		{
			if (button)
			{
				button->OnClicked.Clear();
			}
		}
	}
}

// --- Opening and closing ---

engine::Task LoadoutItemSelection::LoadScene()
{
	// Set before the first wait, so the flag already holds while the scene is still loading.
	s_IsLoaded = true;
	engine::Scenes::Load(LevelLoaderData::NameOf(LevelLoaderData::Levels::LoadoutItemSelection),
	                     engine::SceneLoad::Additive);
	// Waits at least this long, then for as many frames as the instance needs. Callers use
	// Instance right after this without a check.
	co_await engine::Seconds(SECONDS_TO_OPEN);
	while (Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
}

void LoadoutItemSelection::OpenLoadoutSelectionDialog(ItemType inType, SideFilter inSideFilter,
                                                      const std::string& inEquipped, bool inIsLoadout,
                                                      ResultCallback inCallback)
{
	// These members come first, because ShowList and the list code read them instead of taking
	// parameters.
	m_ItemType = inType;
	m_SideFilter = inSideFilter;
	m_Equiped = inEquipped;
	m_IsLoadout = inIsLoadout;
	m_ResultCallback = std::move(inCallback);
	// Turned on again by Close.
	EnableSceneRotator(false);

	// A loadout dialog enters and leaves at the right edge, the inventory at the left.
	const engine::UiEdge edge = inIsLoadout ? engine::UiEdge::Right : engine::UiEdge::Left;
	m_UiElement->SetStartPosition(inIsLoadout ? Vector3() : INVENTORY_PLACE);
	m_UiElement->In().Move.Edge = edge;
	m_UiElement->Out().Move.Edge = edge;
	m_SceneTypeText->SetText(inIsLoadout ? "BUILD CONFIG" : "INVENTORY");
	if (inIsLoadout)
	{
		UiManager::Show(LoadoutItemSelectionClose);
		// Must be set before ShowList, whose layout methods read m_CellSize. The same goes for the
		// branch below.
		m_CellSize = m_CellSizeOrg;
		ShowList();
	}
	else
	{
		// ShowList changes the filters only for a loadout, so the inventory's buttons are switched
		// on here.
		ShowFilters({m_InventoryFilter});
		m_CellSize = {m_CellSizeOrg.X, InventoryItemHeight};
		// Goes through the button's path, so the button of the opening type is highlighted, too.
		SelectInventoryByIndex(static_cast<int>(inType));
	}
}

void LoadoutItemSelection::Close(Result inResult, const std::string& inItem)
{
	EnableSceneRotator(true);
	UiManager::Hide(Loadoutitemselection);
	UiManager::Hide(LoadoutItemSelectionClose);
	// Delivered by a task, so the callback runs a frame later and not inside the click that caused
	// it.
	StartTask(DeliverResult(inResult, inItem));
}

// The item is taken by value. OnUseClicked passes a reference into the cell, which may be
// destroyed before the next frame.
engine::Task LoadoutItemSelection::DeliverResult(Result inResult, std::string inItem)
{
	co_await engine::NextFrame();
	// Only once, even after a double click.
	if (const ResultCallback callback = std::exchange(m_ResultCallback, nullptr))
	{
		callback(inResult, inItem);
	}
}

// --- The cells ---

void LoadoutItemSelection::OnUseClicked(ConfigItem& inCell)
{
	Close(Result::Selected, inCell.ItemName());
}

void LoadoutItemSelection::OnVoidClicked()
{
	for (const engine::Ref<ConfigItem>& cell : m_ConfigItems)
	{
		cell->SetChoosed(false);
	}
}

void LoadoutItemSelection::OnItemClicked(ConfigItem& inCell)
{
	// At most one cell is selected. The clicked one is left out here because it must toggle from
	// its present state: clicking it twice leaves none selected.
	for (const engine::Ref<ConfigItem>& cell : m_ConfigItems)
	{
		if (cell != &inCell)
		{
			cell->SetChoosed(false);
		}
	}
	inCell.ToogleChoosed();
	const auto place = std::find(m_ConfigItems.begin(), m_ConfigItems.end(), &inCell) - m_ConfigItems.begin();
	// ShowItems fills up the last row, so the division leaves no remainder.
	const int rows = static_cast<int>(m_ConfigItems.size()) / m_ColumnItemCount;
	if (rows > 1)
	{
		// With 12 cells in 4 columns there are 3 rows. Cell 5 is in row 1, which gives 1 / 2 =
		// 0.5, and cell 9 is in row 2, which gives 1.0, the top. A single row is skipped above, as
		// it would divide by zero.
		const int row = static_cast<int>(place) / m_ColumnItemCount; // counted from the bottom
		// Two scrolling tasks at once would pull the view in different directions.
		m_Scrolling.Stop();
		m_Scrolling = StartTask(ScrollTo(static_cast<float>(row) / static_cast<float>(rows - 1)));
	}
}

engine::Task LoadoutItemSelection::ScrollTo(float inPosition)
{
	const float start = m_ScrollRect->VerticalPosition();
	// With m_AutoScrollTime at zero the body does not run, so it is not used as a divisor.
	for (float elapsed = engine::Time::Delta(); elapsed < m_AutoScrollTime; elapsed += engine::Time::Delta())
	{
		// Fast at first, then slowing down: halfway through the time it has covered 1 - e^-2,
		// about 86 percent, and near the end about 98 percent.
		const float part = 1.0f - std::exp(-4.0f * elapsed / m_AutoScrollTime);
		m_ScrollRect->SetVerticalPosition(engine::Lerp(start, inPosition, part));
		co_await engine::NextFrame();
	}
}

void LoadoutItemSelection::ShowItems(int inColumns, const std::vector<ItemInfo>& inInfos)
{
	// A scroll that is still running would move the new list away from its top.
	m_Scrolling.Stop();
	for (const engine::Ref<ConfigItem>& cell : m_ConfigItems)
	{
		cell->Holder().Destroy();
	}
	m_ConfigItems.clear();
	// Kept for OnItemClicked, which works out rows from it.
	m_ColumnItemCount = inColumns;
	m_GridLayoutGroup->SetColumns(inColumns);

	// The grid starts at its lower right corner, so the cells are added in reverse order. The first item ends up at the
	// upper left.
	const int count = static_cast<int>(inInfos.size());
	// Ten items in four columns need 4 - 2 = 2 empty cells. With twelve, the outer remainder turns
	// 4 into 0 and so avoids a whole empty row. Being added first, the empty cells end up after
	// the last item. The column count must not be zero.
	for (int empty = (inColumns - count % inColumns) % inColumns; empty > 0; --empty)
	{
		AddCell();
	}
	for (auto info = inInfos.rbegin(); info != inInfos.rend(); ++info)
	{
		ConfigItem& cell = AddCell();
		// The empty cells get neither of these two handlers, so they can't close the dialog.
		cell.OnInfoClicked.Add(this, &LoadoutItemSelection::OnInfoClicked);
		cell.OnUseClicked.Add(this, &LoadoutItemSelection::OnUseClicked);
		cell.SetItem(*info, m_ItemType);
		cell.SetEquipped(info->m_ItemID == m_Equiped);
	}
	// Ends any leftover movement of the view before it is set to the top, which is position 1.
	m_ScrollRect->StopMovement();
	m_ScrollRect->SetVerticalPosition(1.0f);
}

ConfigItem& LoadoutItemSelection::AddCell()
{
	const engine::Template& cell = m_IsLoadout ? m_ItemLoadoutTemplate : m_ItemInventoryTemplate;
	auto* item = cell.Instantiate(&m_GridLayoutGroup->Holder())->GetComponent<ConfigItem>();
	item->OnItemClicked.Add(this, &LoadoutItemSelection::OnItemClicked);
	// Returns the component itself and not the list's entry, so the reference stays valid when the
	// list grows.
	return *m_ConfigItems.emplace_back(item);
}

// --- Filter buttons ---

void LoadoutItemSelection::ShowFilters(const std::vector<engine::Ref<engine::SceneObject>>& inShown) const
{
	// Filters that are not in the argument are hidden, so an empty argument hides them all.
	for (const auto& filter : {m_PrimaryFilter, m_SecondaryFilter, m_SawFilter, m_InventoryFilter})
	{
		if (filter)
		{
			filter->SetActive(std::find(inShown.begin(), inShown.end(), filter) != inShown.end());
		}
	}
}

void LoadoutItemSelection::OnInventoryButtonClicked(int inIndex)
{
	// Skips rebuilding the list for the current button. The check is here and not in
	// SelectInventoryByIndex, so that opening the dialog always refreshes the list.
	if (inIndex != m_ActualInventory)
	{
		SelectInventoryByIndex(inIndex);
	}
}

void LoadoutItemSelection::SelectInventoryByIndex(int inIndex)
{
	Ui::ButtonUtils::ColorizeButtons(m_InventoryButtons, inIndex, m_ButtonNormalColor, m_ButtonHighlightedColor);
	m_ActualInventory = inIndex;
	// Must precede ShowList, which picks headings and items by this type.
	m_ItemType = static_cast<ItemType>(inIndex);
	ShowList();
}

void LoadoutItemSelection::OnFilterButtonClicked(int inIndex)
{
	// Skips the current category; m_ActualFilter is -1 after a list that marks no button.
	if (inIndex != m_ActualFilter)
	{
		SelectCategoryByIndex(inIndex);
	}
}
