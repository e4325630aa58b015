#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

namespace engine
{
class CharacterController;
}

class BasicBrain;
class ShooterComponent3PV;

namespace Fetchwell::AssetLoading::AssetLoaders
{

// Connects a character or a turret with its third-person weapon: the character sets the target and starts to fire, but
// never accesses the weapon itself.
class Weapon3PVManipulatorBase : public engine::Component
{
public:
	virtual void SetOwner(BasicBrain* inBrain, engine::CharacterController* inBody);
	// Does nothing without a weapon in the hands, or without a target.
	virtual void BeginFire(engine::SceneObject* inTarget);
	virtual void BeginFire(const engine::Vector3& inTarget);
	void StopFire();

	engine::SceneObject* TargetTransform() const { return m_TargetTransform.Get(); }
	void SetTargetTransform(engine::SceneObject* inTarget);
	// Zero means that there is no such position.
	const engine::Vector3& TargetPosition() const { return m_TargetPosition; }
	void SetTargetPosition(const engine::Vector3& inTarget) { m_TargetPosition = inTarget; }
	void UpdateTargetPosition(const engine::Vector3& inTarget);

	// These return false without a weapon.
	bool IsFiring() const;
	bool CanShoot() const;
	bool CanReload() const;
	bool IsReloading() const;
	bool IsMagazineLow() const;

protected:
	engine::Ref<engine::SceneObject> m_TargetTransform;
	bool m_IsWeaponLinked = false; // in the hands
	engine::Ref<engine::CharacterController> m_CharacterController;
	engine::Ref<BasicBrain> m_Brain;
	engine::Vector3 m_TargetPosition;
	engine::Ref<ShooterComponent3PV> m_CurrentShooter;
};

// Holds the weapon of a character with a single, built-in one.
class Weapon3PVManipulatorBaked final : public Weapon3PVManipulatorBase
{
public:
	void HandleCreated() override;
};

} // namespace Fetchwell::AssetLoading::AssetLoaders
