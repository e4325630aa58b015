#pragma once

#include "game/ai/framework/HumanBrain_Component.h"

class HumanStatus;

// Brain of a companion. Disabled on death, and enabled again when the companion is healed.
class FriendBrain_Component final : public HumanBrain_Component
{
public:
	void HandleCreated() override;

private:
	void HandleDamage(float inDamage, float, float, DestructionDefs::DamageType, const HitInfo*, bool);
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*);

	engine::Ref<HumanStatus> m_PlayerStatus;
};
