#include "game/player/camera/AimPointUpdater.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/input/actions/InputManager.h"
#include "game/weapons/bullets/Bullet.h"

#include <unordered_map>

using engine::SceneObject;
using engine::Vector3;
using InputSystem::InputManager;
using MultiplayerDefs::Side;

namespace
{

const engine::Registration<AimPointUpdater> AIM_POINT_REGISTRATION("AimPointUpdater");

constexpr int AIMED_LAYERS = Physics::ShotsByPlayerHitAll & ~Physics::Bit(Physics::Water);
constexpr float BEHIND_HIT = 0.01f;

constexpr double ENEMY_SECONDS = 0.2;
constexpr double SHOOT_AT_SECONDS = 0.15;

bool IsBody(int inLayer)
{
	return inLayer == Physics::HitCollider || inLayer == Physics::HitColliderRagdoll;
}

// Dead characters that are still falling, and a teammate who overlaps the player.
bool IsIgnoredByAim(SceneObject& inHit)
{
	if (!IsBody(inHit.Layer()))
	{
		return false;
	}
	const auto* target = inHit.Root().GetComponentInChildren<BaseBrain_Component>();
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const HumanBrain* shooter = player != nullptr ? player->HumanBrain() : nullptr;
	return (target != nullptr && target->GetBrain() != nullptr && !target->GetBrain()->IsAlive()) ||
	       (shooter != nullptr && Bullet::OverlapsShooter(*shooter, inHit));
}

bool IsSeenThrough(const SceneObject& inHit)
{
	const auto* surface = inHit.GetComponent<SoundParticleMaterial>();
	return inHit.Layer() == Physics::Shield || inHit.Layer() == Physics::DynamicMedium ||
	       (surface != nullptr && surface->IsTransparent());
}

// Deployables by the instance IDs of their objects, which are never reused.
std::unordered_map<int, Side>& SpecialTargets()
{
	static std::unordered_map<int, Side> targets;
	return targets;
}

} // namespace

void AimPointUpdater::HandleCreated()
{
	m_SceneCamera = GetComponent<engine::Camera>();
	m_IsAimingNearEnemy = false;
	if (auto* player = GetComponentInParents<PlayerGameData>())
	{
		player->SetAimPointUpdater(*this);
	}
	SceneObject& weaponCamera = SceneObject::Create("FakeWeaponCamera", &Holder());
	weaponCamera.SetActive(false);
	auto& camera = weaponCamera.AddComponent<engine::Camera>();
	camera.SetEnabled(false);
	m_FakeWeaponCamera = camera;
}

void AimPointUpdater::HandleEnabled()
{
	m_LastFieldOfView = -1.0f;
	m_CanAim = true;
	InputManager* input = InputManager::Instance();
	if (input != nullptr && input->InputLocking() != nullptr)
	{
		Listen(input->InputLocking()->m_ShootingEnabled.OnValueChanged, &AimPointUpdater::HandleShootingEnabled);
	}
}

void AimPointUpdater::HandleUpdate()
{
	if (NetworkingUtilities::IsServer())
	{
		return; // the client's commands contain the aim point
	}
	if (m_CanAim)
	{
		CastAimRay({Holder().Position(), Holder().Forward()}, MAX_DISTANCE, true);
	}
	else
	{
		m_IsAimingAtEnemy = false;
	}
}

void AimPointUpdater::CastAimRay(const engine::Ray& inRay, float inLength, bool inIsFirst)
{
	const std::optional<engine::RayHit> hit = engine::PhysicsWorld::Raycast(inRay, inLength, AIMED_LAYERS);
	if (hit && IsIgnoredByAim(hit->Collider->Holder()))
	{
		CastAimRay({inRay.PointAt(hit->Distance + BEHIND_HIT), inRay.Direction}, inLength - hit->Distance, inIsFirst);
		return;
	}
	if (inIsFirst)
	{
		m_HitPosition = hit ? hit->Point : inRay.PointAt(inLength);
		m_Distance = hit ? engine::Distance(Holder().Position(), hit->Point) : MAX_DISTANCE;
		m_IsAimingAtEnemy = false;
	}
	if (!hit)
	{
		return;
	}
	SceneObject& object = hit->Collider->Holder();
	const auto special = SpecialTargets().find(object.InstanceId());
	const bool isSpecial = special != SpecialTargets().end();
	m_IsAimingAtEnemy = IsBody(object.Layer()) || isSpecial;
	if (m_IsAimingAtEnemy)
	{
		NoticeEnemy(object);
	}
	else if (IsSeenThrough(object))
	{
		CastAimRay({inRay.PointAt(hit->Distance + BEHIND_HIT), inRay.Direction}, inLength - hit->Distance, false);
	}
	m_SpecialTargetSide = isSpecial ? special->second : Side::NoSide;
}

void AimPointUpdater::NoticeEnemy(SceneObject& inHit)
{
	const auto* component = inHit.Root().GetComponentInChildren<BaseBrain_Component>();
	if (component != nullptr && component->GetBrain() != nullptr)
	{
		m_AimingNearEnemy = component->GetBrain();
		m_AimingNearEnemyTimestamp = engine::Time::Now() + ENEMY_SECONDS;
	}
	// Aim assist pulls shots to the middle of a body part. The origin of a deployable is on the ground, so there is no
	// pull.
	m_LastHitTransform = IsBody(inHit.Layer()) ? engine::Ref(inHit) : nullptr;
	m_LastHitTimestamp = engine::Time::Now() + SHOOT_AT_SECONDS;
}

BasicBrain* AimPointUpdater::EnemyInCrosshair() const
{
	return engine::Time::Now() < m_AimingNearEnemyTimestamp ? m_AimingNearEnemy.Get() : nullptr;
}

SceneObject* AimPointUpdater::GetLastShootAtTransform() const
{
	return engine::Time::Now() <= m_LastHitTimestamp ? m_LastHitTransform.Get() : nullptr;
}

// --- Deployables ---

void AimPointUpdater::AddSpecialTarget(SceneObject* inObject, Side inSide)
{
	if (inObject == nullptr || inSide == Side::NoSide)
	{
		return;
	}
	if (!SpecialTargets().emplace(inObject->InstanceId(), inSide).second)
	{
		engine::Log::Error("A special target is registered twice: " + inObject->Name());
	}
	for (SceneObject* child : inObject->Children())
	{
		AddSpecialTarget(child, inSide);
	}
}

void AimPointUpdater::RemoveSpecialTarget(SceneObject* inObject)
{
	if (inObject == nullptr)
	{
		return;
	}
	SpecialTargets().erase(inObject->InstanceId());
	for (SceneObject* child : inObject->Children())
	{
		RemoveSpecialTarget(child);
	}
}

// --- The weapon's field of view ---

Vector3 AimPointUpdater::ConvertWeaponPositionToScenePosition(const Vector3& inPosition)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player == nullptr || !m_SceneCamera || !m_FakeWeaponCamera)
	{
		return inPosition;
	}
	if (player->WeaponCameraFOV() != m_LastFieldOfView)
	{
		m_LastFieldOfView = player->WeaponCameraFOV();
		m_FakeWeaponCamera->SetFieldOfView(m_LastFieldOfView);
	}
	m_FakeWeaponCamera->SetAspect(m_SceneCamera->Aspect());
	return m_SceneCamera->ViewportToWorld(m_FakeWeaponCamera->WorldToViewport(inPosition));
}
