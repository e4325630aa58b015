#pragma once

#include "game/abilities/runtime/AbilityWithHandAnimation.h"
#include "game/abilities/runtime/HeldItemSwap.h"
#include "game/defs/weapons/WeaponID.h"

// The player heals themselves with an injection.
class AbilityMediShot final : public AbilityUsableWithHandAnimation
{
public:
	static constexpr float WaitBeforeDuration = 0.8f;
	static constexpr float WaitAfterAbility = 0.5f;

	// Whether the player is alive and lacks more than one point of health.
	static bool IsInjured(const PlayerStatus* inStatus);
	bool CanBeAbilityUsed() const override;

	void HandleEnabled() override;

protected:
	BasicBrain* GetTarget() const override { return nullptr; }
	float GetDuration() const override { return m_Duration; }
	float GetForceMultiplier() const override { return 0.0f; }
	engine::Task GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int inTaskID) override;
	void EndUse() override { m_HandItem.End(); }
	engine::SceneObject* FindHand() const override;

private:
	engine::Task Activate(engine::Ref<PlayerStatus> inStatus);

	HeldItemSwap m_HandItem{*this, WeaponDefs::WeaponID::MediShot};
};
