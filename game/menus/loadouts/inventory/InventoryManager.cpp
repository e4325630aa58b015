#include "game/menus/loadouts/inventory/InventoryManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/dialogs/AdvisorManager.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/inventory/UiGridInventoryItem.h"
#include "game/menus/loadouts/inventory/UiGridInventoryMenu.h"
#include "game/menus/loadouts/inventory/UiItemInfo.h"
#include "game/menus/widgets/UiToggle.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace
{

const engine::Registration<InventoryManager> INVENTORY_MANAGER("InventoryManager");

// Indexed by tab.
constexpr Category TABS[] = {Category::Character, Category::Primary, Category::Secondary, Category::Mask,
                             Category::Armor,     Category::Throw,   Category::Ability};

} // namespace

void InventoryManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("GridGroup", &InventoryManager::GridGroup);
	outType.Field("GridTransform", &InventoryManager::GridTransform);
	outType.Field("ToggleGroup", &InventoryManager::ToggleGroup);
	outType.Field("TemplateItem", &InventoryManager::TemplateItem);
	outType.Field("ItemInfo", &InventoryManager::ItemInfo);
	outType.Field("CategoryText", &InventoryManager::CategoryText);
	outType.Field("Scroll", &InventoryManager::Scroll);
	outType.Operation("OpenInventory", &InventoryManager::OpenInventory);
	outType.Operation("CloseInventory", &InventoryManager::CloseInventory);
}

Category InventoryManager::GetTabCategory(int inTab)
{
	return inTab >= 0 && inTab < static_cast<int>(std::size(TABS)) ? TABS[inTab] : Category::Character;
}

int InventoryManager::GetTabId(Category inCategory)
{
	const auto found = std::find(std::begin(TABS), std::end(TABS), inCategory);
	return found != std::end(TABS) ? static_cast<int>(found - std::begin(TABS)) : 0;
}

void InventoryManager::HandleEnabled()
{
	ToggleGroup->FollowTabs(*this, &InventoryManager::TabSelected);
	Messenger<>::Listen(this, Messages::InfoSelectedLoadoutItem, &InventoryManager::InfoSelectedLoadoutItem);
	_selectedTab = std::exchange(m_ReturnsFromItem, false) ? _selectedTab : 0;
}

void InventoryManager::OpenInventory()
{
	TabSelected(_selectedTab);
	AdvisorManager::ShowAdvisor(GlobalStrings::AdvisorInventory);
}

void InventoryManager::CloseInventory()
{
	m_Loading.Stop();
	ClearGrid();
	_itemsListInInventory.clear();
	_itemsListNonInventory.clear();
	engine::Resources::UnloadUnused();
}

void InventoryManager::ReturnToInventory()
{
	engine::UiManager::SendGameEvent("OpenInventory");
}

void InventoryManager::ScrollAreaClicked(const engine::PointerEvent&)
{
	UiGridInventoryMenu::SetSelectedItem(nullptr);
}

void InventoryManager::InfoSelectedLoadoutItem()
{
	if (const UiGridInventoryItem* cell = UiGridInventoryMenu::SelectedItem())
	{
		ItemInfo->LoadItemInfo(cell->ItemId, nullptr, [self = engine::Ref(this)] {
			if (self)
			{
				self->m_ReturnsFromItem = true;
			}
			ReturnToInventory();
		});
	}
}

void InventoryManager::TabSelected(int inTab)
{
	if (_gridLoaded && inTab == _selectedTab)
	{
		return;
	}
	_selectedTab = inTab;
	ToggleGroup->Tabs().at(static_cast<std::size_t>(inTab))->Set(true, false);
	LoadInventory(GetTabCategory(inTab));
}

void InventoryManager::LoadInventory(Category inCategory)
{
	// If the player switches tabs quickly, only the last one is loaded.
	m_Loading.Stop();
	m_Loading = StartTask(LoadInventoryIenumerator(inCategory));
}

void InventoryManager::ClearGrid()
{
	UiGridInventoryMenu::SetSelectedItem(nullptr);
	Ui::Common::UiTools::EmptyList(*GridTransform);
	_gridLoaded = false;
}

engine::Task InventoryManager::LoadInventoryIenumerator(Category inCategory)
{
	engine::Until isVisible([this] { return GridTransform->IsActive(); });
	co_await isVisible;
	co_await engine::EndOfFrame();
	ClearGrid();
	CategoryText->SetText(NewMenus::Utils::GetCategoryName(inCategory));
	if (const GlobalAssets* assets = GlobalAssets::Instance())
	{
		const bool isBig = inCategory == Category::Primary;
		GridGroup->SetCellSize(isBig ? assets->CellSizeInvBig : assets->CellSizeInvSmall);
		GridGroup->SetSpacing(isBig ? assets->SpacingInvBig : assets->SpacingInvSmall);
	}
	_itemsListInInventory.clear();
	_itemsListNonInventory.clear();
	for (const auto& [id, token] : PfGameData::TokensData)
	{
		if (token->Category == inCategory)
		{
			(PfPlayerData::TokensInventory.Contains(id) ? _itemsListInInventory : _itemsListNonInventory)
			    .push_back(token);
		}
	}
	for (std::vector<TokenDataPtr>* list : {&_itemsListInInventory, &_itemsListNonInventory})
	{
		std::sort(list->begin(), list->end(),
		          [](const TokenDataPtr& inA, const TokenDataPtr& inB) { return inA->CompareTo(inB.get()) < 0; });
		for (const TokenDataPtr& token : *list)
		{
			if (list == &_itemsListNonInventory)
			{
				UiGridInventoryItem::MarkAsMissing(token->Token->ItemId);
			}
			TemplateItem.Instantiate(GridTransform.Get())->GetComponent<UiGridInventoryItem>()->SetItem(token);
		}
	}
	_gridLoaded = true;
	StartTask(SetScroll());
}

engine::Task InventoryManager::SetScroll()
{
	co_await engine::EndOfFrame();
	engine::UiRect& content = *Scroll->Content();
	Scroll->SetEnabled(content.Size().Y > engine::UiRect::Get(Scroll->Holder()).Size().Y);
	content.SetAnchoredPosition({});
}
