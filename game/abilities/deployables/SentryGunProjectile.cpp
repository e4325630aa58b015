#include "game/abilities/deployables/SentryGunProjectile.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/weapons/thirdperson/QuickShotShooter3PV.h"

#include <algorithm>

namespace
{

const engine::Registration<SentryGunProjectile> SENTRY_GUN_REGISTRATION("SentryGunProjectile");

constexpr double SETTLING_SECONDS = 2.0; // after one second, a gun from a gallery is still in the air
constexpr float SECONDS_WITHOUT_AMMO = 5.0f;
constexpr float STEP_AHEAD = 1.3f;
constexpr float HALF_WIDTH = 0.35f;

} // namespace

void SentryGunProjectile::Describe(engine::TypeDescription& outType)
{
	ProjectileBase::Describe(outType);
	outType.Field("m_Smoke", &SentryGunProjectile::m_Smoke);
	outType.Field("m_CharacterController", &SentryGunProjectile::m_CharacterController);
}

void SentryGunProjectile::HandleCreated()
{
	ProjectileBase::HandleCreated();
	m_ObjectStatus = GetComponent<ObjectStatus>();
	m_Shooter = GetComponent<QuickShotShooter3PV>();
	if (m_Smoke)
	{
		m_SmokeInstance = m_Smoke.Instantiate();
		Extensions::LinkAndResetPositionAndRotation(*m_SmokeInstance, &Holder());
	}
}

engine::Vector3 SentryGunProjectile::PlaceAhead(const engine::Vector3& inFrom, const engine::Vector3& inForward)
{
	// Includes glass, drills, and the map's border, beyond which there may be no ground.
	constexpr int WALLS = Physics::Obstacles | Physics::Bit(Physics::Shield) | Physics::Bit(Physics::Border) |
	                      Physics::Bit(Physics::FreeSpace);
	const auto wall = engine::PhysicsWorld::Raycast({inFrom, inForward}, STEP_AHEAD + HALF_WIDTH, WALLS);
	return inFrom + inForward * (wall ? std::max(wall->Distance - HALF_WIDTH, 0.0f) : STEP_AHEAD);
}

void SentryGunProjectile::SetFeatures(float inDamage, int inWeaponLevel)
{
	m_Shooter->SetDamageMax(inDamage);
	m_Shooter->SetDamageMin(inDamage);
	m_Shooter->SetWeaponLevel(inWeaponLevel);
	if (Owner() != nullptr)
	{
		// Replaces the gun's own brain, which NetSentryGunState has set: kills count for the owner.
		m_Shooter->SetupShooter(*Owner(), m_CharacterController.Get());
	}
}

void SentryGunProjectile::DoSmoke(bool inHasAmmo)
{
	if (m_SmokeInstance)
	{
		m_SmokeInstance->SetActive(!inHasAmmo);
	}
}

void SentryGunProjectile::HandleEnabled()
{
	ProjectileBase::HandleEnabled();
	if (NetworkingUtilities::HasAuthority())
	{
		Listen(m_ObjectStatus->OnDestruction, &SentryGunProjectile::HandleDestruction);
		Listen(m_Shooter->OnCanReloadChanged, &SentryGunProjectile::ShooterOnCanReloadChanged);
	}
	DoSmoke(true);
	StartTask(MoveSentryGun(++m_TaskID));
}

void SentryGunProjectile::HandleDisabled()
{
	++m_TaskID;
	ProjectileBase::HandleDisabled();
}

engine::Task SentryGunProjectile::MoveSentryGun(int inTaskID)
{
	const double end = engine::Time::Now() + SETTLING_SECONDS;
	while (inTaskID == m_TaskID && engine::Time::Now() < end && m_CharacterController)
	{
		m_CharacterController->SimpleMove({});
		co_await engine::NextFrame();
	}
}

void SentryGunProjectile::ShooterOnCanReloadChanged(bool inCanReload)
{
	if (inCanReload)
	{
		m_Shooter->OnCanReloadChanged.Remove(this, &SentryGunProjectile::ShooterOnCanReloadChanged);
		ExplodeIn(SECONDS_WITHOUT_AMMO);
	}
}

void SentryGunProjectile::HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	ProjectileBase::Explode(true);
}

void SentryGunProjectile::Explode(int inTaskID, bool inIsSynchronized)
{
	if (!IsNonOwnerAndSynchronized() || inIsSynchronized)
	{
		// The object stays active for some seconds, in which the gun must neither fire nor explode again.
		m_ObjectStatus->OnDestruction.Remove(this, &SentryGunProjectile::HandleDestruction);
		m_Shooter->OnCanReloadChanged.Remove(this, &SentryGunProjectile::ShooterOnCanReloadChanged);
		m_Shooter->StopFire(ShooterComponent3PV::FireMode::Alternative2);
		m_Shooter->SetEnabled(false);
	}
	ProjectileBase::Explode(inTaskID, inIsSynchronized);
}
