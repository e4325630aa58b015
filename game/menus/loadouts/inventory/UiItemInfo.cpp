#include "game/menus/loadouts/inventory/UiItemInfo.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Task.h"
#include "engine/core/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/player/SkinsManager.h"
#include "game/backend/rules/Prices.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuPrices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/customization/UiSkinSelection.h"
#include "game/menus/loadouts/inventory/UiItemInfoParts.h"
#include "game/menus/loadouts/inventory/UiItemInfoStats.h"
#include "game/menus/loadouts/turntable/Menu3DItemsManager.h"
#include "game/menus/widgets/UiToggle.h"

using engine::UiManager;
using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiItemInfo> ITEM_INFO("UiItemInfo");

// Text that explains how to get the item.
const char* KeyForMissing(Category inCategory)
{
	return inCategory == Category::Mask        ? "ItemInfo_MissingMask"
	       : inCategory == Category::Character ? "ItemInfo_MissingCharacter"
	                                           : "ItemInfo_MissingItem";
}

} // namespace

void UiItemInfo::Describe(engine::TypeDescription& outType)
{
	outType.Field("ToggleGroup", &UiItemInfo::ToggleGroup);
	outType.Field("Description", &UiItemInfo::Description);
	outType.Field("Stats", &UiItemInfo::Stats);
	outType.Field("UIInfo", &UiItemInfo::UIInfo);
	outType.Field("CharInfo", &UiItemInfo::CharInfo);
	outType.Field("ButtonsInfo", &UiItemInfo::ButtonsInfo);
	outType.Field("Title", &UiItemInfo::Title);
	outType.Field("Subtitle", &UiItemInfo::Subtitle);
	outType.Field("ItemInfo", &UiItemInfo::ItemInfo);
	outType.Field("MainScreen", &UiItemInfo::MainScreen);
	outType.Field("InfoScreen", &UiItemInfo::InfoScreen);
	outType.Field("ObjectScreen", &UiItemInfo::ObjectScreen);
	outType.Field("m_Menu3DItemsManager", &UiItemInfo::m_Menu3DItemsManager);
	outType.Field("SkinSelectionGrid", &UiItemInfo::SkinSelectionGrid);
	outType.Operation("CloseItemInfo", &UiItemInfo::CloseItemInfo);
}

std::vector<engine::Ref<UiToggle>> UiItemInfo::Tabs() const
{
	std::vector<engine::Ref<UiToggle>> tabs;
	if (ToggleGroup)
	{
		for (engine::SceneObject* tab : ToggleGroup->Holder().Children())
		{
			tabs.emplace_back(tab->GetComponent<UiToggle>());
		}
	}
	return tabs;
}

void UiItemInfo::HandleEnabled()
{
	Messenger<>::Listen(this, Messages::ItemInfoUpgrade, &UiItemInfo::ItemInfoUpgrade);
	Messenger<>::Listen(this, Messages::ItemInfoEquip, &UiItemInfo::UseSelectedLoadoutItem);
	Listen(UIInfo->OnHidden, &UiItemInfo::ItemInfoClosed);
	int id = 0;
	for (const engine::Ref<UiToggle>& tab : Tabs())
	{
		tab->TabId = id++;
		Listen(tab->onSelectedTab, &UiItemInfo::TabSelected);
	}
	SkinSelectionGrid->Holder().SetActive(false);
}

void UiItemInfo::LoadItemInfo(const std::string& inItemId, const SelectedLoadoutItem* inLoadoutItem,
                              std::function<void()> inOnClose)
{
	const TokenDataPtr token = PfGameData::FindToken(inItemId);
	if (token == nullptr)
	{
		engine::Log::Error("Can't show item '{}': not found", inItemId);
		return;
	}
	_onCloseInfo = std::move(inOnClose);
	_loadoutActive = inLoadoutItem != nullptr ? std::optional(*inLoadoutItem) : std::nullopt;
	_itemId = inItemId;
	ShowLevel(token);
	CharInfo->SetIcons(token);
	// Before the screen opens, because pages load their images when they are enabled.
	ShowPage("Main");
	UiManager::SendGameEvent("OpenItemInfo");
	Title->SetText(GetText(_loadoutActive ? GlobalStrings::StrLoadoutsTitle : GlobalStrings::StrInventoryTitle));
	Subtitle->SetText(NewMenus::Utils::GetCategoryName(token->Category));
	std::string text = NewMenus::Utils::StrItemInfo(inItemId);
	if (PfPlayerData::TokensInventory.Find(inItemId) == nullptr)
	{
		text += GlobalStrings::DoubleBreakLine + GetText(KeyForMissing(token->Category));
	}
	ItemInfo->SetText(text);
	TabSelected(0);
}

// Updates everything that an upgrade changes.
void UiItemInfo::ShowLevel(const TokenDataPtr& inToken)
{
	const InventoryItem* owned = PfPlayerData::TokensInventory.Find(_itemId);
	Description->LoadDescription(inToken, owned);
	Stats->LoadItemInfoStats({inToken, owned});
	ButtonsInfo->LoadItemInfoButtons(*inToken, owned);
}

void UiItemInfo::CloseItemInfo()
{
	if (_onCloseInfo)
	{
		// Cleared first, because it may open the next item.
		std::exchange(_onCloseInfo, nullptr)();
	}
	else
	{
		UiManager::SendGameEvent("OpenMainMenu");
	}
	UiManager::PlaySound(GlobalStrings::SoundMenuExit);
	EndClear();
}

void UiItemInfo::ReturnToInventory()
{
	UiManager::SendGameEvent("OpenInventory");
}

void UiItemInfo::UseSelectedLoadoutItem()
{
	UiManager::SendGameEvent("OpenLoadoutMenu");
}

void UiItemInfo::LeavePreview(bool inIsClosing)
{
	if (_itemPreviewLoaded)
	{
		// Deactivating the model resets its animator, so it stays active until the page closes.
		m_Menu3DItemsManager->ItemPreviewExit(1.0f, false, inIsClosing);
	}
	_itemShown = false;
	SkinSelectionGrid->Holder().SetActive(false);
}

void UiItemInfo::EndClear()
{
	LeavePreview(true);
	_itemPreviewLoaded = false;
	Stats->ClearGrid();
	ButtonsInfo->StopUpgradeFX();
}

// --- The upgrade ---

void UiItemInfo::ItemInfoUpgrade()
{
	_noCashAvailable = false;
	const InventoryItem* owned = PfPlayerData::TokensInventory.Find(_itemId);
	const std::optional<UpgradePrice> price =
	    owned != nullptr && owned->Token != nullptr ? UpgradePrice::Of(*owned->Token, owned->Level) : std::nullopt;
	// Ignore the second click of a double click, which would buy another upgrade.
	constexpr double DOUBLE_CLICK_SECONDS = 0.4;
	const bool isDoubleClick = engine::Time::Now() - m_UpgradedAt < DOUBLE_CLICK_SECONDS;
	if (isDoubleClick || !price || owned->NumTokens < price->Cards)
	{
		return;
	}
	const std::int64_t cash = PfPlayerData::BalanceOf(GlobalStrings::CashCode);
	if (cash >= price->Cash)
	{
		Upgrade(0, 0);
		return;
	}
	_cashUpgrade = price->Cash - cash;
	_goldUpgrade = Prices::InstantGoldForCash(_cashUpgrade);
	_noCashAvailable = true;
	engine::NoticeRequest notice;
	notice.Template = "No Cash Use Gold Notification";
	notice.Title = GetText(GlobalStrings::NoCashTitle);
	notice.Message = GetText(GlobalStrings::NoCashMessage);
	notice.Buttons = {{.Name = "Close - Button",
	                   .Label = NewMenus::Utils::StrGetGoldInColor(_goldUpgrade),
	                   .Action =
	                       [self = engine::Ref(this)] {
		                       if (self)
		                       {
			                       self->ItemInfoUpgradeWithGold();
		                       }
	                       }},
	                  {.Name = "Cancel - Button"}};
	UiManager::ShowNotice(notice);
}

void UiItemInfo::ItemInfoUpgradeWithGold()
{
	if (!std::exchange(_noCashAvailable, false))
	{
		return;
	}
	if (PfPlayerData::BalanceOf(GlobalStrings::GoldCode) < _goldUpgrade)
	{
		NewMenus::Utils::NoGoldPopup();
		CloseItemInfo();
		return;
	}
	Upgrade(_goldUpgrade, _cashUpgrade);
}

void UiItemInfo::Upgrade(std::int64_t inGold, std::int64_t inCashPaidByGold)
{
	m_UpgradedAt = engine::Time::Now();
	PfPlayerData::UpgradeItem(_itemId, inGold, inCashPaidByGold);
	ShowLevel(PfGameData::FindToken(_itemId));
	ButtonsInfo->PlayUpgradeFX();
}

// --- The tabs ---

void UiItemInfo::ShowPage(const std::string& inName)
{
	MainScreen->SetActive(inName == "Main");
	InfoScreen->SetActive(inName == "Info");
	ObjectScreen->SetActive(inName == "3D");
	ButtonsInfo->Holder().SetActive(inName != "3D");
}

void UiItemInfo::TabSelected(int inTab)
{
	const std::vector<engine::Ref<UiToggle>> tabs = Tabs();
	const engine::Ref<UiToggle>& tab = tabs.at(static_cast<std::size_t>(inTab));
	tab->SetIsOn(true);
	ShowPage(tab->TabName);
	if (tab->TabName != "3D")
	{
		LeavePreview(false);
		return;
	}
	if (_itemShown)
	{
		return;
	}
	const TokenDataPtr token = PfGameData::FindToken(_itemId);
	if (_itemPreviewLoaded)
	{
		m_Menu3DItemsManager->SetSkin(*token, 0); // the skin that ShowSkinsGrid marks
	}
	else
	{
		m_Menu3DItemsManager->SetPreviewItem(token, _loadoutActive ? &*_loadoutActive : nullptr, 0, false);
		_itemPreviewLoaded = true;
	}
	m_Menu3DItemsManager->ItemPreviewEnter(m_Menu3DItemsManager->m_ItemHide->LocalPosition(),
	                                       m_Menu3DItemsManager->ZoomShow->LocalPosition(), 0.7f);
	_itemShown = true;
	ShowSkinsGrid();
}

void UiItemInfo::ShowSkinsGrid()
{
	const InventoryItem* owned = PfPlayerData::TokensInventory.Find(_itemId);
	if (owned == nullptr)
	{
		engine::Log::Error("Tokens Inventory doesn't contain {}. Can't show skin grid.", _itemId);
		return;
	}
	const Category category = owned->Token->Category;
	if (category != Category::Primary && category != Category::Secondary)
	{
		return;
	}
	std::vector<TokenDataPtr> entries;
	for (const int skin : PfPlayerData::PlayerSkins.ContainsWeapon(_itemId)
	                          ? PfPlayerData::PlayerSkins.GetWeaponSkins(_itemId)
	                          : std::vector<int>{0})
	{
		entries.push_back(
		    std::make_shared<TokenData>(NewMenus::Utils::CreateFakeTokenForSkin(_itemId, skin, category)));
	}
	StartTask(ShowPaletteGrid(_itemId + "0", std::move(entries)));
}

engine::Task UiItemInfo::ShowPaletteGrid(std::string inSelected, std::vector<TokenDataPtr> inEntries)
{
	SkinSelectionGrid->Holder().SetActive(true);
	co_await engine::EndOfFrame();
	SkinSelectionGrid->LoadItemList(
	    inSelected, std::move(inEntries),
	    [this](const std::string& inItemId, int inSkinId) { OnSkinPaletteSelected(inItemId, inSkinId); }, false);
}

void UiItemInfo::OnSkinPaletteSelected(const std::string& inItemId, int inSkinId)
{
	if (const TokenDataPtr token = PfGameData::FindToken(inItemId))
	{
		m_Menu3DItemsManager->SetSkin(*token, inSkinId);
	}
}
