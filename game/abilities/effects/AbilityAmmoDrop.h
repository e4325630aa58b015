#pragma once

#include "game/abilities/effects/AbilityBase3PV.h"
#include "game/abilities/runtime/AbilityWithHandAnimation.h"

class HumanGameData;

// Refills the primary weapons of all living players on the user's side. The amount is a percentage of the ammo that
// they can carry; the user also gets a full magazine. Ammo is counted on the server and on each player's own client,
// and both refill it independently.
class AbilityAmmoDrop final : public AbilityUsableWithHandAnimation
{
public:
	// Server only.
	static void FillAllClients(const HumanGameData& inUser, float inAmount);

	bool CanBeAbilityUsed() const override;

protected:
	BasicBrain* GetTarget() const override { return nullptr; }
	float GetDuration() const override { return m_Duration; }
	float GetForceMultiplier() const override { return 0.0f; }
	engine::Task GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int inTaskID) override;
};

// Refills the local player if they are on the user's side.
class AbilityAmmoDrop3PV final : public AbilityWithHandAnimation3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;
};
