#include "game/menus/safes/UiSafe.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/Prices.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuPrices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/shell/MainMenuManager.h"

#include <algorithm>

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiSafe> UI_SAFE("UiSafe");

constexpr std::int64_t SECOND = 1000; // in milliseconds
constexpr std::int64_t MINUTE = 60 * SECOND;
constexpr std::int64_t HOUR = 60 * MINUTE;

const SafeData& KindOf(int inSafeId)
{
	return PfGameData::SafesData.at(static_cast<std::size_t>(inSafeId));
}

std::string HoursText(int inSafeId)
{
	return GetText(GlobalStrings::StrSafeHours, std::to_string(KindOf(inSafeId).DrillTime));
}

} // namespace

void UiSafe::Describe(engine::TypeDescription& outType)
{
	outType.Field("CowntDown", &UiSafe::CowntDown);
	outType.Field("Ready", &UiSafe::Ready);
	outType.Field("LockedBg", &UiSafe::LockedBg);
	outType.Field("Locked", &UiSafe::Locked);
	outType.Field("Empty", &UiSafe::Empty);
	outType.Field("TapToDrill", &UiSafe::TapToDrill);
	outType.Field("TapToDrillBg", &UiSafe::TapToDrillBg);
	outType.Field("SlotId", &UiSafe::SlotId);
	outType.Field("SafeImage", &UiSafe::SafeImage);
	outType.Field("TapToDrillRank", &UiSafe::TapToDrillRank);
	outType.Field("TapToDrillTime", &UiSafe::TapToDrillTime);
	outType.Field("CountGoldAmount", &UiSafe::CountGoldAmount);
	outType.Field("CountTimer", &UiSafe::CountTimer);
	outType.Field("LockDrillTime", &UiSafe::LockDrillTime);
	outType.Field("LockRank", &UiSafe::LockRank);
	outType.Operation("Clicked", &UiSafe::Clicked);
}

// --- Static functions ---

UiSafe::SafeState UiSafe::CalculateState(int inSlotId)
{
	const SafeSlot& slot = PfPlayerData::SafeSlots.at(static_cast<std::size_t>(inSlotId));
	const Drilling& drilling = PfPlayerData::Drilling;
	if (slot.Id < 0)
	{
		return SafeState::Empty;
	}
	if (drilling.Id == inSlotId)
	{
		const std::int64_t passed = PfGameData::ServerTime->GetTimeMs() - drilling.StartTime;
		return passed < KindOf(slot.Id).DrillTimeMs ? SafeState::OnCountDown : SafeState::ReadyDirty;
	}
	if (const bool* isFinished = drilling.IsSlotFinished(inSlotId); isFinished != nullptr && *isFinished)
	{
		return SafeState::Ready;
	}
	return drilling.Id < 0 ? SafeState::TapToDrill : SafeState::Locked;
}

std::string UiSafe::TimeText(std::int64_t inMilliseconds)
{
	const std::int64_t minutes = inMilliseconds % HOUR / MINUTE;
	return inMilliseconds < HOUR ? GetText(GlobalStrings::StrSafeMinuteSeconds, std::to_string(minutes),
	                                       std::to_string(inMilliseconds % MINUTE / SECOND))
	                             : GetText(GlobalStrings::StrSafeHourMinute, std::to_string(inMilliseconds / HOUR),
	                                       std::to_string(minutes));
}

bool UiSafe::SetDrillTime(engine::Label& outText, int inSafeId, int& outCost)
{
	const std::int64_t passed = PfGameData::ServerTime->GetTimeMs() - PfPlayerData::Drilling.StartTime;
	const std::int64_t left = KindOf(inSafeId).DrillTimeMs - passed;
	outText.SetText(TimeText(std::max<std::int64_t>(left, 0)));
	outCost = Prices::OpenNow(left);
	return left < 0;
}

// --- One slot ---

void UiSafe::HandleEnabled()
{
	Messenger<>::Listen(this, Messages::SafesRecalculate, &UiSafe::SetSafe);
	SetSafe();
}

void UiSafe::HandleUpdate()
{
	if (_isDirty)
	{
		Messenger<>::Broadcast(Messages::SafesRecalculate);
		// Also clears what the listeners have set. A countdown that is over sets it again.
		_isDirty = false;
	}
	if (_state == SafeState::OnCountDown)
	{
		SetDrillTime();
	}
}

void UiSafe::SetSafe()
{
	if (PfPlayerData::SafeSlots.empty())
	{
		return;
	}
	_slot = PfPlayerData::SafeSlots.at(static_cast<std::size_t>(SlotId));
	switch (CalculateState(SlotId))
	{
	case SafeState::Empty:
		SetEmpty();
		break;
	case SafeState::OnCountDown:
		SetCountdown();
		break;
	case SafeState::Ready:
		SetDrilled();
		break;
	case SafeState::Locked:
		SetLocked();
		break;
	case SafeState::TapToDrill:
		SetTapToDrill();
		break;
	case SafeState::ReadyDirty:
		PfPlayerData::FinishDrilling();
		SetDirty();
		break;
	case SafeState::PurchaseSafe:
		break;
	}
}

void UiSafe::SetEmpty()
{
	_state = SafeState::Empty;
	SafeImage->Holder().SetActive(false);
	SetActives();
}

void UiSafe::SetDrilled()
{
	_state = SafeState::Ready;
	SetActives();
	SetSafeImage();
}

void UiSafe::SetTapToDrill()
{
	_state = SafeState::TapToDrill;
	SetActives();
	TapToDrillRank->SetText(NewMenus::Utils::StrGetRankName(_slot.Rank));
	TapToDrillTime->SetText(HoursText(_slot.Id));
	SetSafeImage();
}

void UiSafe::SetLocked()
{
	_state = SafeState::Locked;
	SetActives();
	LockDrillTime->SetText(HoursText(_slot.Id));
	LockRank->SetText(NewMenus::Utils::StrGetRankName(_slot.Rank));
	SetSafeImage();
}

void UiSafe::SetCountdown()
{
	_state = SafeState::OnCountDown;
	SetActives();
	SetDrillTime();
	SetSafeImage();
}

void UiSafe::SetActives()
{
	CowntDown->SetActive(_state == SafeState::OnCountDown);
	Ready->SetActive(_state == SafeState::Ready);
	Locked->SetActive(_state == SafeState::Locked);
	LockedBg->SetActive(_state == SafeState::Locked);
	Empty->SetActive(_state == SafeState::Empty);
	GetComponent<engine::Selectable>()->SetInteractable(_state != SafeState::Empty); // an empty slot can't be opened
	TapToDrill->SetActive(_state == SafeState::TapToDrill);
	TapToDrillBg->SetActive(_state == SafeState::TapToDrill);
}

void UiSafe::SetSafeImage()
{
	if (_slot.Id >= 0)
	{
		SafeImage->Holder().SetActive(true);
		StartTask(SpriteLoader::LoadSafeSprite(SafeImage, m_RequestHolder, _slot.Id));
	}
}

void UiSafe::SetDrillTime()
{
	int cost = 0;
	if (SetDrillTime(*CountTimer, _slot.Id, cost))
	{
		SetDirty();
	}
	CountGoldAmount->SetText(cost < 1 ? GetText(GlobalStrings::StrOpenFree)
	                                  : NewMenus::Utils::StrGetGoldInColor(cost, true));
}

void UiSafe::Clicked()
{
	if (_state != SafeState::Empty)
	{
		Messenger<int>::Broadcast(Messages::OpenSafeScreen, SlotId);
		MainMenuManager::PlayButtonSound();
	}
}
