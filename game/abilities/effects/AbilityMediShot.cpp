#include "game/abilities/effects/AbilityMediShot.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/player/viewmodel/WeaponSelector.h"

#include <algorithm>

using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<AbilityMediShot> MEDI_SHOT_REGISTRATION("AbilityMediShot");

// Seconds. The item may never get into the hand, if another weapon is selected.
constexpr double MAX_WAIT_FOR_ITEM = 3.0;

} // namespace

void AbilityMediShot::HandleEnabled()
{
	AbilityUsableWithHandAnimation::HandleEnabled();
	m_HandItem.Begin(Selector());
}

bool AbilityMediShot::IsInjured(const PlayerStatus* inStatus)
{
	return inStatus != nullptr && !inStatus->IsDeath() && inStatus->ActualHP() + 1.0f < inStatus->MaximumHP();
}

bool AbilityMediShot::CanBeAbilityUsed() const
{
	return IsInjured(OwnStatus()) && AbilityUsableWithHandAnimation::CanBeAbilityUsed();
}

engine::SceneObject* AbilityMediShot::FindHand() const
{
	return Selector() != nullptr ? &Selector()->Holder() : nullptr;
}

engine::Task AbilityMediShot::GetMainAbilityTask(engine::Ref<engine::SceneObject>, int)
{
	// Only the health is checked again: the power has been paid by now.
	if (!IsInjured(OwnStatus()))
	{
		co_return;
	}
	co_await m_HandItem.SwitchToItem();
	co_await Activate(OwnStatus());
	co_await m_HandItem.SwitchToRegular(WaitAfterAbility);
}

engine::Task AbilityMediShot::Activate(engine::Ref<PlayerStatus> inStatus)
{
	co_await engine::Seconds(WaitBeforeDuration);
	const double end = engine::Time::Now() + MAX_WAIT_FOR_ITEM;
	const auto hasItem = [this] { return Selector() != nullptr && Selector()->WantedWeapon() == WeaponID::MediShot; };
	while (!hasItem() && engine::Time::Now() < end)
	{
		co_await engine::NextFrame();
	}
	if (NetworkingUtilities::HasAuthority() && inStatus && hasItem())
	{
		inStatus->SetActualHP(std::min(inStatus->ActualHP() + m_Amount, inStatus->MaximumHP()));
	}
}
