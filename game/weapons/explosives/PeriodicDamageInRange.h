#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/DestructionDefs.h"

class BasicBrain;

// Damage over time to the characters in range, in the name of its owner. Without an owner it does no damage.
// Grenades and deployables support it, but no template has one yet.
class PeriodicDamageInRange final : public engine::Component
{
public:
	PeriodicDamageInRange();
	~PeriodicDamageInRange() override;

	void SetOwnerBrain(BasicBrain* inBrain);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override { ++m_TaskID; }

private:
	engine::Task DealPeriodicDamage(int inTaskID);

	float m_Radius = 1.0f;
	float m_Period = 1.0f;
	float m_RelativeDamage = 0.05f; // fraction of 100 health points
	DestructionDefs::DamageType m_DamageType = DestructionDefs::DamageType::Electric;
	bool m_DamageSelfAndFriends = true;

	engine::Ref<BasicBrain> m_OwnerBrain;
	int m_TaskID = 0;
};
