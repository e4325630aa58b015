#include "game/menus/safes/OpenSafeSlotManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/party/PlayerParty.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/Prices.h"
#include "game/backend/rules/SafeRules.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/dialogs/DeviceNotificationsManager.h"
#include "game/menus/format/MenuColors.h"
#include "game/menus/format/MenuPrices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/safes/SafeRewardManager.h"
#include "game/menus/shop/ShopManager.h"

using engine::UiManager;
using NewMenus::Utils::GetText;
using SafeState = UiSafe::SafeState;

namespace
{

const engine::Registration<OpenSafeSlotManager> OPEN_SAFE_SLOT_MANAGER("OpenSafeSlotManager");

constexpr float SECONDS_BEFORE_OPENING = 0.5f;
constexpr std::int64_t HOUR_MS = 3'600'000;

bool IsDrilled(SafeState inState)
{
	return inState == SafeState::Ready || inState == SafeState::ReadyDirty;
}

} // namespace

void OpenSafeSlotManager::Describe(engine::TypeDescription& outType)
{
	using Self = OpenSafeSlotManager;
	outType.Field("TopTitle", &Self::TopTitle);
	outType.Field("TopSubtitle", &Self::TopSubtitle);
	outType.Field("SafeImage", &Self::SafeImage);
	outType.Field("SafeName", &Self::SafeName);
	outType.Field("CardsNum", &Self::CardsNum);
	outType.Field("CashNum", &Self::CashNum);
	outType.Field("Ranking", &Self::Ranking);
	outType.Field("ContainsObject", &Self::ContainsObject);
	outType.Field("RareText", &Self::RareText);
	outType.Field("EpicText", &Self::EpicText);
	outType.Field("AnotherDrilling", &Self::AnotherDrilling);
	outType.Field("OpenNowGold", &Self::OpenNowGold);
	outType.Field("Unlocking", &Self::Unlocking);
	outType.Field("UnlockingTime", &Self::UnlockingTime);
	outType.Field("ButtonOpenNow", &Self::ButtonOpenNow);
	outType.Field("ButtonStartDrill", &Self::ButtonStartDrill);
	outType.Field("DrillSuccess", &Self::DrillSuccess);
	outType.Field("StarDrillTime", &Self::StarDrillTime);
	outType.Field("TapToStart", &Self::TapToStart);
	outType.Field("PurchasedSafe", &Self::PurchasedSafe);
	outType.Field("ButtonPurchase", &Self::ButtonPurchase);
	outType.Field("PurchaseGold", &Self::PurchaseGold);
	outType.Operation("ForceClose", &Self::ForceClose);
}

void OpenSafeSlotManager::HandleEnabled()
{
	using Self = OpenSafeSlotManager;
	Messenger<int>::Listen(this, Messages::OpenSafeScreen, &Self::OpenSlotSafe);
	Messenger<int, int, int>::Listen(this, Messages::OpenPurchaseSafeScreen, &Self::OpenPurchaseSafe);
	Messenger<>::Listen(this, Messages::OpenSafeAction, &Self::ActionButtonClicked);
}

// --- Opening and closing the screen ---

void OpenSafeSlotManager::OpenSlotSafe(int inSlotId)
{
	_slotId = inSlotId;
	_slot = PfPlayerData::SafeSlots.at(static_cast<std::size_t>(inSlotId));
	if (_slot.Id < 0)
	{
		return;
	}
	_state = UiSafe::CalculateState(inSlotId);
	if (IsDrilled(_state))
	{
		_safeId = _slot.Id;
		_openDelay = 0.0f;
		ActionButtonClicked();
		return;
	}
	OpenScreen(_slot.Id, _slot.Rank, 0);
}

void OpenSafeSlotManager::OpenPurchaseSafe(int inSafeId, int inRankId, int inGoldPurchase)
{
	_state = SafeState::PurchaseSafe;
	_costPurchase = inGoldPurchase;
	OpenScreen(inSafeId, inRankId, inGoldPurchase);
}

void OpenSafeSlotManager::OpenScreen(int inSafeId, int inRankId, int inGoldPurchaseSafe)
{
	_safeId = inSafeId;
	ShowHeading(inGoldPurchaseSafe);
	ShowContents(inRankId);
	ShowActions();
	StartTask(SpriteLoader::LoadSafeSprite(SafeImage, m_RequestHolder, inSafeId));
	ShowPrice();
	UiManager::SendGameEvent("OpenSafeSlot");
}

void OpenSafeSlotManager::HandleUpdate()
{
	// The price falls while the drill runs. After a click it stays at what the player has paid.
	if (_actionButtonReady && Unlocking->IsActive())
	{
		ShowPrice();
	}
}

void OpenSafeSlotManager::ShowPrice()
{
	UiSafe::SetDrillTime(*UnlockingTime, _safeId, _cost);
	_cost = OpenNowCost();
	const bool isFree = _state != SafeState::PurchaseSafe && _cost < 1;
	if (isFree)
	{
		_state = SafeState::Ready;
	}
	_openDelay = isFree ? 0.0f : SECONDS_BEFORE_OPENING;
	OpenNowGold->SetText(isFree ? GetText(GlobalStrings::StrOpenFree)
	                            : NewMenus::Utils::StrGetGoldInColor(_cost, true));
}

void OpenSafeSlotManager::ShowHeading(int inGoldPurchaseSafe)
{
	if (_state == SafeState::PurchaseSafe)
	{
		TopTitle->SetText(GetText(GlobalStrings::StrShopTitle));
		TopSubtitle->SetText(GetText(GlobalStrings::StrShopSafes));
		PurchaseGold->SetText(NewMenus::Utils::StrGetGoldInColor(inGoldPurchaseSafe, true));
		return;
	}
	TopTitle->SetText(GetText(GlobalStrings::StrSafeOpenSlot, std::to_string(_slotId + 1)));
	TopSubtitle->SetText(GetText(_state == SafeState::Locked        ? GlobalStrings::StrSafeOpenLocked
	                             : _state == SafeState::OnCountDown ? GlobalStrings::StrSafeOpenDrilling
	                                                                : GlobalStrings::StrSafeOpenDrill));
}

void OpenSafeSlotManager::ShowContents(int inRankId)
{
	const SafeData& safe = PfGameData::SafesData.at(static_cast<std::size_t>(_safeId));
	const SafeRules::Contents contents =
	    SafeRules::ContentsAtRank(safe.RankStart, safe.RankExtra, safe.Kr, safe.Ke, inRankId);
	SafeName->SetText(NewMenus::Utils::StrGetSafeName(_safeId));
	CardsNum->SetText(std::to_string(contents.Cards));
	CashNum->SetText(std::to_string(contents.Cards * safe.Cash));
	Ranking->SetText(NewMenus::Utils::StrGetRankName(inRankId));
	Ranking->SetColor(
	    NewMenus::Utils::StrGetRankTextColor(PfGameData::RankPoints.at(static_cast<std::size_t>(inRankId)).RankCat));
	ContainsObject->SetActive(contents.Rare > 0 || contents.Epic > 0);
	RareText->Holder().SetActive(contents.Rare > 0);
	EpicText->Holder().SetActive(contents.Epic > 0);
	RareText->SetText(GetText(GlobalStrings::StrSafeOpenContainsRare, std::to_string(contents.Rare)));
	EpicText->SetText(GetText(GlobalStrings::StrSafeOpenContainsEpic, std::to_string(contents.Epic)));
	StarDrillTime->SetText(GetText(GlobalStrings::StrSafeHours, std::to_string(safe.DrillTime)));
}

void OpenSafeSlotManager::ShowActions()
{
	AnotherDrilling->SetActive(_state == SafeState::Locked);
	Unlocking->SetActive(_state == SafeState::OnCountDown);
	ButtonOpenNow->SetActive(_state == SafeState::OnCountDown || _state == SafeState::Locked);
	DrillSuccess->SetActive(IsDrilled(_state));
	ButtonStartDrill->SetActive(_state == SafeState::TapToDrill);
	TapToStart->SetActive(_state == SafeState::TapToDrill);
	PurchasedSafe->SetActive(_state == SafeState::PurchaseSafe);
	ButtonPurchase->SetActive(_state == SafeState::PurchaseSafe);
}

void OpenSafeSlotManager::ForceClose()
{
	if (_state != SafeState::PurchaseSafe)
	{
		UiManager::SendGameEvent("MenuBarMainMenu");
	}
	else if (_actionButtonReady)
	{
		ShopManager::OpenShop_Safes();
	}
}

// --- Action button ---

int OpenSafeSlotManager::OpenNowCost() const
{
	const SafeData& safe = PfGameData::SafesData.at(static_cast<std::size_t>(_safeId));
	return IsDrilled(_state)                  ? 0
	       : _state == SafeState::OnCountDown ? Prices::OpenNow(PfPlayerData::Drilling.StartTime + safe.DrillTimeMs -
	                                                            PfGameData::ServerTime->GetTimeMs())
	                                          : Prices::OpenNow(safe.DrillTime * HOUR_MS);
}

bool OpenSafeSlotManager::CanPay(int inGold)
{
	if (PfPlayerData::BalanceOf(GlobalStrings::GoldCode) >= inGold)
	{
		return true;
	}
	NewMenus::Utils::NoGoldPopup();
	_actionButtonReady = true;
	return false;
}

void OpenSafeSlotManager::ActionButtonClicked()
{
	if (!std::exchange(_actionButtonReady, false))
	{
		return;
	}
	switch (_state)
	{
	case SafeState::TapToDrill:
		PfPlayerData::StartADrill(_slotId);
		UiManager::SendGameEvent("OpenMainMenu");
		_actionButtonReady = true;
		DeviceNotificationsManager::RegisterForNotif();
		break;
	case SafeState::Ready:
	case SafeState::ReadyDirty:
	case SafeState::OnCountDown:
	case SafeState::Locked:
		// Recomputed, because the drill has gone on and the backend charges the current price.
		_cost = OpenNowCost();
		if (CanPay(_cost))
		{
			AppsFlyerManager::TrackEvent("safe_opened_by_gold");
			AppsFlyerManager::UserSpentGold(_cost);
			StartTask(PurchaseSafeSlot());
		}
		break;
	case SafeState::PurchaseSafe:
		if (CanPay(_costPurchase))
		{
			AppsFlyerManager::UserSpentGold(_costPurchase);
			StartTask(PurchaseSafe());
		}
		break;
	case SafeState::Empty:
		_actionButtonReady = true;
		break;
	}
}

engine::Task OpenSafeSlotManager::PurchaseSafeSlot()
{
	Messenger<int>::Broadcast(Messages::SetSafeReward, _safeId);
	PfPlayerData::PurchaseSafeSlot(_slotId, _cost);
	return ShowReward();
}

engine::Task OpenSafeSlotManager::PurchaseSafe()
{
	Messenger<int>::Broadcast(Messages::SetSafeReward, _safeId);
	PfPlayerData::PurchaseSafeShop(_safeId, _costPurchase);
	return ShowReward();
}

engine::Task OpenSafeSlotManager::ShowReward()
{
	co_await engine::Seconds(_openDelay);
	_actionButtonReady = true;
	// The player may have joined a friend's party meanwhile. Then the party's screen stays.
	if (const auto* party = GetComponent<PlayerParty>(); party != nullptr && !party->Id().empty())
	{
		GetComponent<SafeRewardManager>()->AbandonOpening();
	}
	else
	{
		UiManager::SendGameEvent("OpenSafeReward");
	}
}

void OpenSafeSlotManager::NoGold()
{
	engine::Log::Information("no gold");
}
