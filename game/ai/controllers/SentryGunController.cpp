#include "game/ai/controllers/SentryGunController.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/weapons/holders/Weapon3PVManipulatorBase.h"
#include "game/weapons/thirdperson/QuickShotShooter3PV.h"

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace
{

const engine::Registration<SentryGunController> SENTRY_GUN_CONTROLLER_REGISTRATION("SentryGunController");

constexpr float MAX_TILT = 25.0f;     // degrees
constexpr float FIRING_ANGLE = 50.0f; // degrees between barrel and wanted direction
constexpr float AIM_POINT_DISTANCE = 10.0f;
constexpr float SUNKEN_SLOPE = -0.25f;
// From the hand that throws it. Meanwhile it also unfolds.
constexpr double SECONDS_TO_FALL = 0.5;

} // namespace

void SentryGunController::Describe(engine::TypeDescription& outType)
{
	AIController::Describe(outType);
	outType.Field("m_GunHolders", &SentryGunController::m_GunHolders);
	outType.Field("m_StepKoef", &SentryGunController::m_StepKoef);
}

void SentryGunController::HandleCreated()
{
	AIController::HandleCreated();
	m_Weapon = GetComponent<Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorBaked>();
	m_Shooter = GetComponent<QuickShotShooter3PV>();
	m_ObjectStatus = GetComponent<ObjectStatus>();
}

void SentryGunController::SetupBrainMemory()
{
	AIController::SetupBrainMemory();
	if (m_Memory != nullptr)
	{
		m_Memory->HumanResources = m_Resources;
	}
}

void SentryGunController::HandleStarted()
{
	if (m_Weapon)
	{
		m_Weapon->SetOwner(GetBrain(), m_CharacterController.Get());
	}
}

void SentryGunController::HandleEnabled()
{
	AIController::HandleEnabled();
	m_OutOfAmmo = false;
	m_Direction = {};
	m_LastVertical = {};
	m_StandsFrom = engine::Time::Now() + SECONDS_TO_FALL;
	Listen(m_ResourcesInternal->m_AttackShoot.OnValueChanged, &SentryGunController::HandleAttackShootChanged);
	if (m_Shooter)
	{
		Listen(m_Shooter->OnCanReloadChanged, &SentryGunController::HandleCanReloadChanged);
	}
}

void SentryGunController::HandleCanReloadChanged(bool inCanReload)
{
	if (inCanReload && m_Weapon)
	{
		m_OutOfAmmo = true;
		m_Weapon->StopFire();
	}
}

void SentryGunController::HandleAttackShootChanged(bool inIsShooting)
{
	if (!inIsShooting && m_Weapon)
	{
		m_Weapon->StopFire();
	}
}

// --- The turret ---

void SentryGunController::HandleLateUpdate()
{
	AIController::HandleLateUpdate();
	if (!m_Weapon || m_Memory == nullptr || m_GunHolders.empty() || !NetworkingUtilities::HasAuthority())
	{
		return;
	}
	m_Weapon->SetTargetTransform(m_ResourcesInternal->m_LookTransform.GetValue().Get());
	m_Weapon->SetTargetPosition(m_Memory->Targets.RecommendedTargetPosition);
	const Vector3 wanted = WantedDirection();
	if (wanted == Vector3::Zero())
	{
		return;
	}
	const bool isUseless = m_OutOfAmmo || (m_ObjectStatus && m_ObjectStatus->IsDeath());
	for (const engine::Ref<SceneObject>& holder : m_GunHolders)
	{
		if (holder && isUseless)
		{
			RotateDown(*holder);
		}
		else if (holder)
		{
			RotateWithGunHolder(*holder, wanted);
		}
	}
	if (!isUseless && engine::Time::Now() >= m_StandsFrom && m_ResourcesInternal->m_AttackShoot.GetValue() &&
	    engine::Angle(m_Direction, wanted) < FIRING_ANGLE)
	{
		Fire();
	}
	else if (m_Weapon->IsFiring())
	{
		m_Weapon->StopFire();
	}
}

Vector3 SentryGunController::WantedDirection() const
{
	const SceneObject* target = m_ResourcesInternal->m_LookTransform.GetValue().Get();
	return target != nullptr ? (target->Position() - m_GunHolders.front()->Position()).Normalized()
	                         : m_ResourcesInternal->m_LookDirection.GetValue();
}

void SentryGunController::Fire()
{
	const Vector3 point = m_GunHolders.front()->Position() + m_Direction.Normalized() * AIM_POINT_DISTANCE;
	if (m_Weapon->IsFiring())
	{
		m_Weapon->UpdateTargetPosition(point);
	}
	else
	{
		m_Weapon->BeginFire(point);
	}
}

Quaternion SentryGunController::TurnTowards(const SceneObject& inHolder, const Vector3& inDirection) const
{
	return engine::RotateTowards(inHolder.Rotation(), Quaternion::LookRotation(inDirection),
	                             m_StepKoef * engine::Time::Delta());
}

// The yaw is free. If the tilt exceeds MAX_TILT, the last allowed one stays.
void SentryGunController::RotateWithGunHolder(SceneObject& outHolder, const Vector3& inDirection)
{
	const Vector3 angles = TurnTowards(outHolder, inDirection).Euler();
	const Quaternion tilt = Quaternion::FromEuler(angles.X, 0.0f, angles.Z);
	if (engine::Angle(tilt, Quaternion::Identity()) < MAX_TILT)
	{
		m_LastVertical = tilt;
	}
	const Vector3 allowed = m_LastVertical.Euler();
	outHolder.SetRotation(Quaternion::FromEuler(allowed.X, angles.Y, allowed.Z));
	m_Direction = outHolder.Forward();
}

void SentryGunController::RotateDown(SceneObject& outHolder) const
{
	Vector3 down = outHolder.Forward();
	down.Y = SUNKEN_SLOPE;
	outHolder.SetRotation(TurnTowards(outHolder, down.Normalized()));
}
