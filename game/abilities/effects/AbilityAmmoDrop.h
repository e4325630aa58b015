#pragma once

#include "game/abilities/effects/AbilityBase3PV.h"
#include "game/abilities/runtime/AbilityWithHandAnimation.h"

class HumanGameData;

// Refills the primary weapons of all living players of the user's side. The amount is in percent of what they can
// carry; he himself gets a full magazine as well. Ammunition is counted on the server and on each player's own client,
// and both fill up by themselves.
class AbilityAmmoDrop final : public AbilityUsableWithHandAnimation
{
public:
	// In percent. Bots and the user's mates, whose clients fill up by themselves, ask for it as well.
	static float AmountAt(int inItemLevel, const AbilityCustomData& inData);
	// On the server.
	static void FillAllClients(const HumanGameData& inUser, float inAmount);

	bool CanBeAbilityUsed() const override;

protected:
	void SetupAbilityValues(const AbilityCustomData& inData) override;
	BasicBrain* GetTarget() const override { return nullptr; }
	float GetDuration() const override { return m_Duration; }
	float GetForceMultiplier() const override { return 0.0f; }
	engine::Task GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int inTaskID) override;
};

// Fills up the player of this client when he is on the user's side.
class AbilityAmmoDrop3PV final : public AbilityWithHandAnimation3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;
};
