#pragma once

#include "engine/net/NetBehaviour.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/net/entities/world/NetGetHandlingState.h"
#include "game/net/schema/ProjectileStates.h"

class BasicBrain;
class HealingObject;
class ObjectStatus;
class ProjectileBase;
class SentryGunController;
class ShooterBase3PV;
struct AbilityToken;
struct HitInfo;

namespace Fetchwell::AssetLoading::AssetLoaders
{
class Weapon3PVManipulatorBaked;
}

// Replicates an object deployed by an ability. The server simulates it; the clients' copies follow it and explode when
// it does.
class ProjectileStateSimpleAbility : public engine::NetBehaviourOf<IB_ProjectileStateSimple>
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void Attached() override;

protected:
	const AbilityToken* Token() const;

	engine::Ref<ProjectileBase> m_Projectile;

private:
	void HandleExplosion();
	void HandleDelayedDeactivation();
	void HandleHitChanged();
};

// Replicates a healing object. Also tells the clients which side it heals.
class ProjectileStateHealAbility final : public ProjectileStateSimpleAbility
{
public:
	static void Describe(engine::TypeDescription& outType);
	void Attached() override;

private:
	engine::Ref<HealingObject> m_HealingObject;
};

// A deployed object with health of its own and an AI brain, so that bots see and attack it.
class DeployedTargetState : public ProjectileStateSimpleAbility, public INetStateHandleDamage
{
public:
	void HandleDamageEvent(Player_DamageEvent& inEvent) override;

	void HandleCreated() override;
	void Attached() override;
	void Detached() override;

protected:
	// Only called on the server.
	virtual void HandleDamage(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                          const HitInfo* inHit, bool inIsTransferred);
	BasicBrain* SetupBrain();

	engine::Ref<ObjectStatus> m_Status;
};

class NetTripMineState final : public DeployedTargetState
{
public:
	void Attached() override;
	void SimulateOwner() override;

protected:
	void HandleDamage(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                  const HitInfo* inHit, bool inIsTransferred) override;
};

class NetSentryGunState final : public DeployedTargetState, public INetStateHandleBullet
{
public:
	void HandleBulletEvent(CreateBulletEvent& inEvent) override;

	void HandleCreated() override;
	void HandleDestroyed() override;
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;
	void HandleLateUpdate() override;

private:
	IB_SentryGunState* Gun() const;
	void SetUpClientCopy(const AbilityToken* inToken);
	void HandleShootingChanged();
	void HandleAmmoChanged();
	void HandleHealthChanged();

	engine::Ref<SentryGunController> m_SentryGunController;
	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorBaked> m_WeaponManipulator;
	engine::Ref<ShooterBase3PV> m_Shooter;
	engine::Ref<engine::SceneObject> m_ShootingTransform; // on clients: what the gun points at
};
