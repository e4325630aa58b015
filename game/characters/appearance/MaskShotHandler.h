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

// Knocks the mask off the head of whoever is killed by a shot to it.
class MaskShotHandler final : public engine::Component
{
public:
	// For hits on the dead, and on the living.
	void HandleDamageEvent(const Player_DamageEvent& inEvent);
	void CheckHeadShot(const Player_DamageEvent& inEvent);
	// Off, when a shot to the head was what killed.
	void HandleDeath();
	void ResetHeadShot();
	// Back on the head.
	void Restart();

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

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
	engine::Ref<engine::NetEntity> m_Entity; // who shot
};
