#pragma once

#include "engine/core/Component.h"

namespace engine
{
class Collider;
class NetEntity;
class RigidBody;
} // namespace engine

class IMaskLoader;
class Player_DamageEvent;

// Knocks off a character's mask if it is killed by a headshot.
class MaskShotHandler final : public engine::Component
{
public:
	// `HandleDamageEvent` is for hits on dead characters, `CheckHeadShot` for living ones.
	void HandleDamageEvent(const Player_DamageEvent& inEvent);
	void CheckHeadShot(const Player_DamageEvent& inEvent);
	// Knocks off the mask if the last hit was a headshot.
	void HandleDeath();
	void ResetHeadShot();
	// Puts the mask back on.
	void Restart();

	void HandleCreated() override;
	void HandleEnabled() override;

private:
	void HandleMaskLoaded(engine::SceneObject& inMask);
	void ShootOff(const engine::NetEntity* inAttacker);
	void Push(const engine::NetEntity* inAttacker);
	void SwitchPhysics(bool inIsOn);
	engine::Task ForgetHeadShot();

	engine::Ref<IMaskLoader> m_MaskLoader;
	engine::Ref<engine::SceneObject> m_MaskGO;
	engine::Ref<engine::SceneObject> m_MaskTransformParent;
	engine::Ref<engine::RigidBody> m_RigidBody;
	engine::Ref<engine::Collider> m_Collider;
	engine::Ref<engine::SceneObject> m_TailGO;
	bool m_WasHeadShot = false;
	engine::Ref<engine::NetEntity> m_Entity; // the shooter
};
