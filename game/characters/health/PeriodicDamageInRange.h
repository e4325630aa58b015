#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/DestructionDefs.h"

class BasicBrain;

// What an area that hurts again and again is like. Nothing is hurt by it yet.
// STAND-IN: hurts nobody yet.
class PeriodicDamageInRange final : public engine::Component
{
public:
	void SetOwnerBrain(BasicBrain*) {}

	static void Describe(engine::TypeDescription& outType);

private:
	float m_Radius = 1.0f;
	float m_Period = 1.0f;
	float m_RelativeDamage = 0.05f;
	DestructionDefs::DamageType m_DamageType = DestructionDefs::DamageType::Electric;
	bool m_DamageSelfAndFriends = true;
};
