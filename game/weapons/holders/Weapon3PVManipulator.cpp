#include "game/weapons/holders/Weapon3PVManipulator.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Renderer.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/health/DissolvingUtilities.h"
#include "game/characters/health/HumanStatus.h"
#include "game/core/pools/PooledRigidbody.h"
#include "game/core/scene/DebugLine.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/Physics.h"
#include "game/fx/weapons/MuzzleFlash.h"
#include "game/weapons/bots/GrenadeThrow.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "game/weapons/thirdperson/ShooterComponent3PV.h"

#include <algorithm>

using engine::SceneObject;
using engine::Vector3;
using ReactionDefs::AnimatorStateProgress;
using ReactionDefs::GrenadeThrowStateProgress;

namespace Fetchwell::AssetLoading::AssetLoaders
{

namespace
{

constexpr double FULL_AMMO_SECONDS = 2.0;
constexpr float SMALLEST_DROP_RADIUS = 0.25f;
constexpr int DROP_OBSTACLES = Physics::Obstacles;

// Half the longest side of the weapon's colliders.
float DropRadius(const PooledRigidbody& inWeapon)
{
	float largest = 0.0f;
	for (const engine::Collider* collider : inWeapon.Colliders())
	{
		const Vector3 size = collider->Bounds().Size();
		largest = std::max({largest, size.X, size.Y, size.Z});
	}
	return largest > 0.0f ? largest / 2.0f : SMALLEST_DROP_RADIUS;
}

} // namespace

void Weapon3PVManipulator::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_GrenadeOffset", &Weapon3PVManipulator::m_GrenadeOffset);
	outType.Field("m_GrenadeRotation", &Weapon3PVManipulator::m_GrenadeRotation);
	outType.Field("m_WeaponHolder", &Weapon3PVManipulator::m_WeaponHolder);
	outType.Field("m_LeftHand", &Weapon3PVManipulator::m_LeftHand);
}

void Weapon3PVManipulator::HandleCreated()
{
	m_Animator = GetComponent<HumanAnimator>();
	m_HumanStatus = GetComponent<HumanStatus>();
}

void Weapon3PVManipulator::HandleEnabled()
{
	PartAttackShoot& shooting = *m_Animator->PartAttackShoot();
	Listen(shooting.OnAttackStateChanged, &Weapon3PVManipulator::HandleShootingState);
	Listen(shooting.OnReloadStateChanged, &Weapon3PVManipulator::HandleReloadState);
	PartGrenade& throwing = *m_Animator->PartGrenade();
	Listen(throwing.OnGrenadeStateChanged, &Weapon3PVManipulator::HandleGrenadeState);
	Listen(throwing.OnThrowGrenadeStateChanged, &Weapon3PVManipulator::HandleThrowState);
	Listen(m_HumanStatus->OnDestruction, &Weapon3PVManipulator::HandleDeath);
	Listen(m_HumanStatus->OnReset, &Weapon3PVManipulator::HandleReset);
	RegisterShooter();
}

void Weapon3PVManipulator::HandleDisabled()
{
	m_ShooterSubscriptions.End();
	m_CurrentWeapon = nullptr;
	m_CurrentShooter = nullptr;
	m_IsShooting = false;
	++m_SetToFullTaskID;
}

void Weapon3PVManipulator::RegisterShooter()
{
	if (!m_CurrentShooter)
	{
		OnCanReloadChanged(false);
		OnCanShootChanged(false);
		OnIsReloadingChanged(false);
		return;
	}
	if (!m_ShooterSubscriptions.IsEmpty())
	{
		return;
	}
	ShooterComponent3PV& shooter = *m_CurrentShooter;
	m_ShooterSubscriptions.Add(shooter.OnCanShootChanged, this, &Weapon3PVManipulator::HandleCanShootChanged);
	m_ShooterSubscriptions.Add(shooter.OnCanReloadChanged, this, &Weapon3PVManipulator::HandleCanReloadChanged);
	m_ShooterSubscriptions.Add(shooter.OnIsReloadingChanged, this, &Weapon3PVManipulator::HandleIsReloadingChanged);
	HandleCanReloadChanged(m_CurrentShooter->CanReload());
	HandleCanShootChanged(m_CurrentShooter->CanShoot());
	HandleIsReloadingChanged(m_CurrentShooter->IsReloading());
}

void Weapon3PVManipulator::HandleCanShootChanged(bool inValue)
{
	OnCanShootChanged(inValue);
}

void Weapon3PVManipulator::HandleCanReloadChanged(bool inValue)
{
	OnCanReloadChanged(inValue);
}

void Weapon3PVManipulator::HandleIsReloadingChanged(bool inValue)
{
	if (inValue)
	{
		StartTask(SetAmmoToFull(++m_SetToFullTaskID));
	}
	OnIsReloadingChanged(inValue);
}

engine::Task Weapon3PVManipulator::SetAmmoToFull(int inTaskID)
{
	for (const bool isFull : {true, false})
	{
		co_await engine::Seconds(FULL_AMMO_SECONDS);
		if (inTaskID != m_SetToFullTaskID)
		{
			co_return;
		}
		m_Animator->PartAttackShoot()->SetAmmoFull(isFull);
	}
}

void Weapon3PVManipulator::HandleShootingState(PartAttackShoot::ShootingState inState)
{
	using State = PartAttackShoot::ShootingState;
	m_IsShooting = inState != State::None && inState != State::Stopping;
	if (!m_IsShooting)
	{
		StopFire();
	}
	else if (inState != State::Shooting)
	{
		FireAtTarget();
	}
}

void Weapon3PVManipulator::FireAtTarget()
{
	if (m_TargetTransform)
	{
		BeginFire(m_TargetTransform.Get());
	}
	else
	{
		BeginFire(m_TargetPosition);
	}
}

void Weapon3PVManipulator::HandleReloadState(AnimatorStateProgress inProgress)
{
	if (!m_CurrentShooter)
	{
		return;
	}
	if (inProgress == AnimatorStateProgress::Began)
	{
		m_CurrentShooter->BeginReload();
	}
	else if (inProgress == AnimatorStateProgress::InProgress)
	{
		m_CurrentShooter->BulletLoaded();
	}
	else if (inProgress == AnimatorStateProgress::Ended)
	{
		m_CurrentShooter->StopReload();
	}
}

void Weapon3PVManipulator::HandleGrenadeState(GrenadeThrowStateProgress inProgress)
{
	if (m_CurrentGrenadeGO && inProgress == GrenadeThrowStateProgress::SpawnInHand)
	{
		TakeGrenade();
	}
	else if (m_CurrentGrenadeGO && inProgress == GrenadeThrowStateProgress::Throw)
	{
		ThrowGrenade();
	}
}

void Weapon3PVManipulator::HandleThrowState(AnimatorStateProgress inProgress)
{
	if (inProgress != AnimatorStateProgress::Began)
	{
		PutGrenadeAway();
	}
}

void Weapon3PVManipulator::PutGrenadeAway()
{
	if (m_CurrentGrenadeGO && m_CurrentGrenadeGO->Parent() == m_LeftHand.Get())
	{
		m_CurrentGrenadeGO->SetActive(false);
	}
}

void Weapon3PVManipulator::TakeGrenade()
{
	Extensions::LinkAndResetPositionAndRotation(*m_CurrentGrenadeGO, m_LeftHand.Get());
	m_CurrentGrenadeGO->SetLocalPosition(m_GrenadeOffset);
	m_CurrentGrenadeGO->SetLocalEuler(m_GrenadeRotation);
	m_CurrentGrenadeGO->SetActive(true);
}

void Weapon3PVManipulator::ThrowGrenade()
{
	if (!m_CurrentGrenadeBullet)
	{
		// The grenade in the hand is only a model: another object is thrown in its place.
		m_CurrentGrenadeGO->SetActive(false);
		return;
	}
	m_CurrentGrenadeGO->SetParent(nullptr);
	const bool hasPoint = m_TargetPosition != Vector3::Zero();
	const Vector3 target = hasPoint || !m_TargetTransform ? m_TargetPosition : m_TargetTransform->Position();
	if (target != Vector3::Zero())
	{
		GrenadeThrow::ThrowAtTarget(*m_CurrentGrenadeBullet, target, dynamic_cast<HumanBrain*>(m_Brain.Get()),
		                            GrenadeThrow::ObjectType::Grenade, true);
	}
}

void Weapon3PVManipulator::SetAnimatorWeapon(WeaponDefs::WeaponID inWeaponID)
{
	m_Animator->PartAttackShoot()->SetWeaponID(inWeaponID);
}

void Weapon3PVManipulator::SelectWeapon(const Slot& inSlot, WeaponDefs::WeaponID inWeaponID)
{
	m_ShooterSubscriptions.End();
	if (m_CurrentWeapon)
	{
		m_CurrentWeapon->Deactivate(false);
	}
	m_CurrentWeapon = inSlot.Weapon;
	m_CurrentShooter = inSlot.Shooter;
	RegisterShooter();
	if (m_CurrentWeapon)
	{
		m_CurrentWeapon->Activate();
	}
	if (!std::exchange(m_IsFirstLoad, false))
	{
		SetAnimatorWeapon(inWeaponID);
	}
	// The animator only reports the beginning of a burst.
	if (m_IsShooting)
	{
		FireAtTarget();
	}
}

bool Weapon3PVManipulator::SwitchTo(const Slot& inSlot, WeaponDefs::WeaponID inWeaponID)
{
	if (!inSlot.Weapon || m_CurrentWeapon == inSlot.Weapon)
	{
		return false;
	}
	SelectWeapon(inSlot, inWeaponID);
	return true;
}

void Weapon3PVManipulator::SetupWeapon(PooledRigidbody* inWeapon, Slot& outSlot)
{
	outSlot = {inWeapon, nullptr};
	if (inWeapon == nullptr)
	{
		return;
	}
	LinkWeapon(inWeapon->Holder());
	TurnPhysics(*inWeapon, false);
	outSlot.Shooter = inWeapon->GetComponent<ShooterComponent3PV>();
	if (outSlot.Shooter && m_Brain)
	{
		outSlot.Shooter->SetupShooter(*m_Brain, m_CharacterController.Get());
	}
	// The previous owner may have died and vanished together with the weapon.
	for (engine::Renderer* renderer : inWeapon->Holder().GetComponentsInChildren<engine::Renderer>(true))
	{
		if (renderer->GetComponent<MuzzleFlash>() == nullptr)
		{
			renderer->SetEnabled(true);
		}
	}
	// The outline may still be the one for the previous owner.
	if (auto* outline = inWeapon->GetComponent<OutlineMesh>())
	{
		outline->Reset();
	}
	inWeapon->Activate();
	inWeapon->Deactivate(false);
}

void Weapon3PVManipulator::LinkWeapon(SceneObject& outWeapon)
{
	Extensions::LinkAndResetTransform(outWeapon, m_WeaponHolder.Get());
	m_IsWeaponLinked = true;
}

void Weapon3PVManipulator::UnlinkWeapon(SceneObject& outWeapon)
{
	outWeapon.SetParent(nullptr);
	outWeapon.SetLocalScale(Vector3::One());
	m_IsWeaponLinked = false;
}

void Weapon3PVManipulator::HandleDeath(float, DestructionDefs::DamageType, const HitInfo*)
{
	if (m_CurrentWeapon)
	{
		StartTask(DissolvingUtilities::SendToSky(m_CurrentWeapon->Holder(), nullptr));
		UnlinkWeapon(m_CurrentWeapon->Holder());
		TurnPhysics(*m_CurrentWeapon, true);
	}
	PutGrenadeAway();
	StopFire();
}

void Weapon3PVManipulator::HandleReset()
{
	ResetWeapon(m_Primary.Weapon.Get());
	ResetWeapon(m_Secondary.Weapon.Get());
	ResetWeapon(m_Special.Weapon.Get());
}

void Weapon3PVManipulator::ResetWeapon(PooledRigidbody* outWeapon)
{
	if (outWeapon != nullptr)
	{
		TurnPhysics(*outWeapon, false);
		LinkWeapon(outWeapon->Holder());
	}
}

void Weapon3PVManipulator::TurnPhysics(PooledRigidbody& outWeapon, bool inIsOn)
{
	engine::RigidBody& body = *outWeapon.Rigidbody();
	body.SetKinematic(!inIsOn);
	body.SetUsesGravity(inIsOn);
	for (engine::Collider* collider : outWeapon.Colliders())
	{
		collider->SetEnabled(inIsOn);
	}
	if (inIsOn)
	{
		TeleportToPlayerIfCollides(outWeapon);
		constexpr float WEAKEST = 2.0f;
		constexpr float STRONGEST = 6.0f;
		const auto draw = [] { return engine::Random::Range(WEAKEST, STRONGEST); };
		body.AddForce({draw(), draw(), draw()}, engine::ForceMode::Impulse);
	}
}

bool Weapon3PVManipulator::WeaponCollides(const PooledRigidbody& inWeapon, const Vector3& inPosition)
{
	return !engine::PhysicsWorld::OverlapSphere(inPosition, DropRadius(inWeapon), DROP_OBSTACLES).empty();
}

void Weapon3PVManipulator::TeleportToPlayerIfCollides(PooledRigidbody& outWeapon)
{
	SceneObject& weapon = outWeapon.Holder();
	const auto* brain = dynamic_cast<HumanBrain*>(m_Brain.Get());
	const SceneObject* root = brain != nullptr ? brain->Memory().RootTransform.Get() : nullptr;
	// Drops the weapon from inside the body if it overlaps a wall, where it would get stuck.
	if (root != nullptr && WeaponCollides(outWeapon, weapon.Position()))
	{
		weapon.SetPosition({root->Position().X, weapon.Position().Y, root->Position().Z});
	}
}

void Weapon3PVManipulator::DebugRender() const
{
	const auto* brain = dynamic_cast<HumanBrain*>(m_Brain.Get());
	const SceneObject* chest = brain != nullptr ? brain->HumanMemory().ChestTransform.Get() : nullptr;
	if (chest == nullptr)
	{
		return;
	}
	constexpr engine::Color MAGENTA{1.0f, 0.0f, 1.0f, 1.0f};
	const Vector3 ends[] = {chest->Position(), m_TargetPosition + Vector3::Up(), m_TargetPosition + Vector3::Right(),
	                        m_TargetPosition + Vector3::Forward()};
	for (const Vector3& end : ends)
	{
		DrawDebugLine(m_TargetPosition, end, MAGENTA);
	}
}

} // namespace Fetchwell::AssetLoading::AssetLoaders
