#pragma once

#include "engine/maths/Vector.h"
#include "game/defs/characters/ReactionDefs.h"
#include "game/weapons/bots/GrenadeThrow.h"
#include "unused/weapons/bots/HumanObjectThrower.h"

class GrenadeBullet;

// Throws a bot's grenade, or its spit. No template has this component: bots throw with `ObjectThrower3PV`.
class HumanGrenadeThrower final : public HumanObjectThrower, public GrenadeThrow
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;

protected:
	void SetupObject() override;

private:
	void HandleGrenadeState(ReactionDefs::GrenadeThrowStateProgress inProgress);
	void HandleSpitState(ReactionDefs::AnimatorStateProgress inProgress);
	void TakeInHand();
	void Throw(const engine::SceneObject& inAim);
	// Returns what the bot looks at, or else its enemy. Returns nullptr if it has neither.
	const engine::SceneObject* FindAim(bool inIsAtBody) const;

	ObjectType m_ObjectType = ObjectType::Grenade;
	bool m_AddRandomRotation = true;
	engine::Vector3 m_GrenadeOffset{0.12f, 0.0f, -0.02f}; // relative to the hand
	engine::Ref<GrenadeBullet> m_CurrentGrenadeBullet;
};
