/*
 * Declares bot abilities that put an object built from a template into the world. The base class
 * owns the template and the deployed objects, and leaves the setup of the projectile and its
 * placement to two virtual methods, which both final classes override.
 */
#pragma once

#include "engine/core/Template.h"
#include "game/abilities/runtime/DeployedObjects.h"
#include "game/weapons/bots/AIAbilities.h"

class ProjectileBase;

// Bot ability that throws or places an object.
class AIAbilityProjectile : public AIAbilityWithItem
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleDestroyed() override;

protected:
	engine::Task ExecuteInternal() override;
	virtual void SetupProjectile(ProjectileBase& outProjectile);
	virtual void SetupProjectilePositionAndRotation(engine::SceneObject& outProjectile);
	// Makes the ability's duration the lifetime of the deployed object: the use itself takes no time.
	void UseDurationAsLifetime();
	void Deploy();

private:
	// Private, so derived abilities can't reach these fields and work through the protected
	// methods instead.
	engine::Template m_ProjectileTemplate;
	DeployedObjects m_Deployed;
	float m_Lifetime = 0.0f;
};

class AIAbilitySentryGun final : public AIAbilityProjectile
{
protected:
	void SetupAbilityValues(const AbilityCustomData& inData) override;
	void SetupProjectile(ProjectileBase& outProjectile) override;
	void SetupProjectilePositionAndRotation(engine::SceneObject& outProjectile) override;
};

// Replaces the execution as well, while the sentry gun keeps the inherited one.
class AIAbilityTripMine final : public AIAbilityProjectile
{
protected:
	void SetupAbilityValues(const AbilityCustomData& inData) override;
	engine::Task ExecuteInternal() override;
	void SetupProjectile(ProjectileBase& outProjectile) override;
	void SetupProjectilePositionAndRotation(engine::SceneObject& outProjectile) override;
};
