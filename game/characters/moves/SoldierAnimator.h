#pragma once

#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/moves/SoldierPartAttackShoot.h"
#include "game/characters/moves/SoldierPartMovement.h"

// Animation of AI-controlled soldiers: armed humans without jump attacks.
class SoldierAnimator final : public HumanAnimator
{
public:
	static constexpr int STANDING_DEATHS = 4;

	SoldierPartMovement* PartMovement() const { return static_cast<SoldierPartMovement*>(m_PartMovement.get()); }
	SoldierPartAttackShoot* PartAttackShoot() const
	{
		return static_cast<SoldierPartAttackShoot*>(m_PartAttackShoot.get());
	}

	// Called by animation clips that load one cartridge at a time.
	void OnReloadLoopBegin();

	static void Describe(engine::TypeDescription& outType);

protected:
	void SetupParts() override;
	void HandleDeath() override;
	void RestoreAnimatorValues() override {}
};
