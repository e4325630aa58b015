#pragma once

#include "game/abilities/runtime/AbilityWithHandAnimation.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <memory>

class HeavyArmorBuff;

// Turns the player into a heavy unit for a while: other hands, another weapon, a large shield. Heavy units can neither
// run nor jump.
class AbilityBulldozer : public AbilityUsableWithHandAnimation
{
public:
	struct Unit
	{
		PlayerDefs::PlayerCharacter Character;
		WeaponDefs::WeaponID Weapon;
		::AbilityType Ability;
	};

	AbilityBulldozer();
	~AbilityBulldozer() override;

	void HandleEnabled() override;

protected:
	explicit AbilityBulldozer(const Unit& inUnit);

	void SetupAbilityValues(const AbilityCustomData& inData) override;
	BasicBrain* GetTarget() const override { return nullptr; }
	float GetDuration() const override { return m_Duration; }
	float GetForceMultiplier() const override { return 0.0f; }
	engine::Task GetPrepareAbilityTask(engine::Ref<engine::SceneObject> inHand, float inTimeToStart,
	                                   int inTaskID) override;
	engine::Task GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int inTaskID) override;
	void EndUse() override;
	engine::SceneObject* FindHand() const override;

private:
	void HandleHandsLoaded(engine::SceneObject* inHands);
	void Block(bool inBlock);
	engine::Task SwitchToBulldozer();
	engine::Task WaitForAbilityDuration();
	engine::Task SwitchToRegular(int inTaskID);

	const Unit m_Unit;
	engine::Ref<engine::SceneObject> m_BulldozerHands;
	WeaponDefs::WeaponID m_ActualWeapon{}; // weapon to switch back to
	std::unique_ptr<HeavyArmorBuff> m_HeavyArmor;
};

class AbilityGravebreaker final : public AbilityBulldozer
{
public:
	AbilityGravebreaker();
};
