#include "game/menus/shop/UiSafe.h"

#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"

UiSafe::SafeState UiSafe::CalculateState(int inSlotId)
{
	const SafeSlot& slot = PfPlayerData::SafeSlots.at(static_cast<std::size_t>(inSlotId));
	Drilling& drilling = PfPlayerData::Drilling;
	if (slot.Id < 0)
	{
		return SafeState::Empty;
	}
	if (drilling.Id == inSlotId)
	{
		const std::int64_t passed = PfGameData::ServerTime->GetTimeMs() - drilling.StartTime;
		const SafeData& kind = PfGameData::SafesData.at(static_cast<std::size_t>(slot.Id));
		return passed < kind.DrillTimeMs ? SafeState::OnCountDown : SafeState::ReadyDirty;
	}
	if (const bool* isFinished = drilling.IsSlotFinished(inSlotId); isFinished != nullptr && *isFinished)
	{
		return SafeState::Ready;
	}
	return drilling.Id < 0 ? SafeState::TapToDrill : SafeState::Locked;
}
