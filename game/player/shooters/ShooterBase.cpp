#include "game/player/shooters/ShooterBase.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/backend/title/PassiveBonus.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/MissionStatistic.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/fx/audio/AudioUtilities.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/fx/weapons/MuzzleFlash.h"
#include "game/fx/weapons/SimpleObjectEmitter.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/camera/CameraAnimator.h"
#include "game/player/control/HapticFeedback.h"
#include "game/player/control/PlayerController.h"
#include "game/player/viewmodel/WeaponAnimatorBase.h"
#include "game/player/viewmodel/WeaponController.h"

#include <algorithm>
#include <array>
#include <numeric>

using engine::Quaternion;
using engine::Random;
using engine::SceneObject;
using engine::Vector3;
using Springs::StiffnessAndDumping::SpringParameters;
using Springs::StiffnessAndDumping::TransformTypes;

namespace
{

const engine::Registration<ShooterSpring> SHOOTER_SPRING_REGISTRATION("ShooterSpring");

constexpr float MAX_MOVEMENT_IMPRECISION = 10.0f;
constexpr float MOVEMENT_IMPRECISION_FALL = 10.0f; // per second
constexpr float MOVEMENT_TOLERANCE = 1.1f;
constexpr float AIMING_WEAPON_KICK = 0.15f;

float Between(const engine::Vector2& inLimits)
{
	return Random::Range(inLimits.X, inLimits.Y);
}

Vector3 Between(const Vector3& inMin, const Vector3& inMax)
{
	const float x = Random::Range(inMin.X, inMax.X);
	const float y = Random::Range(inMin.Y, inMax.Y);
	return {x, y, Random::Range(inMin.Z, inMax.Z)};
}

float WeaponDamage(const WeaponItem& inItem, float inBase)
{
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(inItem.WeaponID)));
	return LevelStats::GetWeaponDmg(inItem.Level(), static_cast<int>(inBase), rarity) *
	       inItem.m_PreferredWeaponDamageMultiplier;
}

} // namespace

// --- All weapons ---

void ShooterComponent::HandleCreated()
{
	m_PlayerData = GetComponentInParents<::PlayerData>();
	m_PlayerGameData = m_PlayerData ? m_PlayerData->GetComponent<::PlayerGameData>() : nullptr;
}

PlayerData* ShooterComponent::PlayerData() const
{
	return m_PlayerData.Get();
}

PlayerGameData* ShooterComponent::PlayerGameData() const
{
	return m_PlayerGameData.Get();
}

bool ShooterComponent::IsAiming() const
{
	return m_PlayerGameData && m_PlayerGameData->IsAiming();
}

bool ShooterComponent::IsCrouching() const
{
	return m_PlayerGameData && m_PlayerGameData->IsCrouching();
}

// --- Records ---

void Imprecision::Describe(engine::RecordDescription<Imprecision>& outRecord)
{
	outRecord.Field("m_BaseAngleDegrees", &Imprecision::m_BaseAngleDegrees);
	outRecord.Field("m_IncreasePerShot", &Imprecision::m_IncreasePerShot);
	outRecord.Field("m_DecreasePerSecond", &Imprecision::m_DecreasePerSecond);
	outRecord.Field("m_IncreaseMax", &Imprecision::m_IncreaseMax);
	outRecord.Field("m_MoveImprecisionMultiplier", &Imprecision::m_MoveImprecisionMultiplier);
	outRecord.Field("m_AimMultiplier", &Imprecision::m_AimMultiplier);
	outRecord.Field("m_CrouchMultiplier", &Imprecision::m_CrouchMultiplier);
}

void CameraSpringDefinition::Describe(engine::RecordDescription<CameraSpringDefinition>& outRecord)
{
	outRecord.Field("m_Stiffness", &CameraSpringDefinition::m_Stiffness);
	outRecord.Field("m_Damping", &CameraSpringDefinition::m_Damping);
	outRecord.Field("m_Velocity", &CameraSpringDefinition::m_Velocity);
	outRecord.Field("m_VelocityRandomMin", &CameraSpringDefinition::m_VelocityRandomMin);
	outRecord.Field("m_VelocityRandomMax", &CameraSpringDefinition::m_VelocityRandomMax);
	outRecord.Field("m_CameraKickYaw", &CameraSpringDefinition::m_CameraKickYaw);
	outRecord.Field("m_RanomCameraKickYawMinMax", &CameraSpringDefinition::m_RanomCameraKickYawMinMax);
	outRecord.Field("m_CameraKickPitch", &CameraSpringDefinition::m_CameraKickPitch);
	outRecord.Field("m_RanomCameraKickPitchMinMax", &CameraSpringDefinition::m_RanomCameraKickPitchMinMax);
	outRecord.Field("m_FullKickAtXthShot", &CameraSpringDefinition::m_FullKickAtXthShot);
}

void WeaponSpringDefinition::Describe(engine::RecordDescription<WeaponSpringDefinition>& outRecord)
{
	outRecord.Field("m_Stiffness", &WeaponSpringDefinition::m_Stiffness);
	outRecord.Field("m_Damping", &WeaponSpringDefinition::m_Damping);
	outRecord.Field("m_Velocity", &WeaponSpringDefinition::m_Velocity);
	outRecord.Field("m_CameraShootHandling", &WeaponSpringDefinition::m_CameraShootHandling);
	outRecord.Field("m_WeaponShootHandling", &WeaponSpringDefinition::m_WeaponShootHandling);
	outRecord.Field("m_SteadyAim", &WeaponSpringDefinition::m_SteadyAim);
}

// --- Recoil of the weapon ---

void ShooterSpring::HandleCreated()
{
	m_KickWeaponSpring = std::make_unique<Springs::StiffnessAndDumping::AdvancedTransformSpring>(
	    Holder(), TransformTypes::Position,
	    std::make_shared<SpringParameters>(0.95f, 0.95f, 0.95f, 0.15f, 0.15f, 0.15f));
}

void ShooterSpring::SetupSpring(float inStiffness, float inDamping)
{
	m_KickWeaponSpring->SpringParameters().m_Stiffness = Vector3::One() * inStiffness;
	m_KickWeaponSpring->SpringParameters().m_Damping = Vector3::One() * inDamping;
}

void ShooterSpring::HandleEnabled()
{
	const SceneObject* around = Holder().Parent();
	m_HandsTransform = around != nullptr ? around->Children().front() : nullptr;
}

void ShooterSpring::HandlePhysicsStep()
{
	m_KickWeaponSpring->FixedUpdate(static_cast<float>(engine::Time::PHYSICS_STEP));
}

void ShooterSpring::HandleUpdate()
{
	if (m_HandsTransform && m_HandsTransform != &Holder())
	{
		m_HandsTransform->SetLocalPosition(Holder().LocalPosition());
	}
}

// --- Creation and destruction ---

ShooterBase::ShooterBase() = default;
ShooterBase::~ShooterBase() = default;

void ShooterBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Imprecision", &ShooterBase::m_Imprecision);
	outType.Field("m_CameraSpringDefinition", &ShooterBase::m_CameraSpringDefinition);
	outType.Field("m_WeaponSpringDefinition", &ShooterBase::m_WeaponSpringDefinition);
	outType.Field("m_MainAudioSource", &ShooterBase::m_MainAudioSource);
	outType.Field("m_ShootSound", &ShooterBase::m_ShootSound);
	outType.Field("m_ShellDropSounds", &ShooterBase::m_ShellDropSounds);
	outType.Field("m_DryShotSound", &ShooterBase::m_DryShotSound);
	outType.Field("m_Bullet", &ShooterBase::m_Bullet);
	outType.Field("m_AmmoPerShot", &ShooterBase::m_AmmoPerShot);
	outType.Field("m_ShooterSpring", &ShooterBase::m_ShooterSpring);
}

void ShooterBase::HandleCreated()
{
	ShooterComponent::HandleCreated();
	SetupWeaponItem();
	m_MuzzleFlash = GetComponentInChildren<::MuzzleFlash>(true);
	m_ShellEmitter = GetComponentInChildren<::SimpleObjectEmitter>(true);
	m_WeaponAnimatorInternal = GetComponent<WeaponAnimatorBase>();
	const SceneObject* human = PlayerGameData() != nullptr ? PlayerGameData()->HumanTransform() : nullptr;
	m_CameraAnimator = human != nullptr ? human->GetComponentInChildren<::CameraAnimator>(true) : nullptr;
	CreatePool();
	if (m_MainAudioSource)
	{
		m_ShellAudioSource = AudioUtilities::CloneAudioSource(*m_MainAudioSource);
	}
	const auto* camera = m_CameraAnimator ? m_CameraAnimator->GetComponentInChildren<engine::Camera>(true) : nullptr;
	m_OwnerShootTransform = camera != nullptr ? &camera->Holder() : nullptr;
	if (!m_ShooterSpring)
	{
		m_ShooterSpring = GetComponentInParents<ShooterSpring>();
	}
}

void ShooterBase::SetupWeaponItem()
{
	const auto* controller = GetComponent<WeaponController>();
	const WeaponDefs::WeaponID weapon = controller != nullptr ? controller->m_WeaponID : WeaponDefs::WeaponID::Error;
	if (PlayerData() != nullptr && PlayerData()->CharacterInventory() != nullptr)
	{
		m_WeaponItem = PlayerData()->CharacterInventory()->GetWeapon(weapon, false);
	}
	if (m_WeaponItem == nullptr)
	{
		engine::Log::Error("[" + std::string(engine::EnumName(weapon)) + "] Weapon is not in Inventory!");
		return;
	}
	m_WeaponItem->ReloadWeapon(0);
	ApplyHeadshotPassive();
}

// Some characters do more damage with headshots. Starts from the description's value, because weapons are loaded more
// than once.
void ShooterBase::ApplyHeadshotPassive()
{
	const float bonus = PassiveBonus(PlayerData()->CurrentCharacter(), PlayerData()->CurrentCharacterLevel(),
	                                 PassiveAbilityType::HeadshotDamage);
	m_WeaponItem->HeadshotMult = m_WeaponItem->WeaponDescription()->m_HeadshotMult * (1.0f + bonus);
}

void ShooterBase::HandleStarted()
{
	const auto* player = GetComponentInParents<PlayerController>();
	const auto* brain = player != nullptr ? player->GetComponentInChildren<HumanBrain_Component>(true) : nullptr;
	m_OwnerHumanBrain = brain != nullptr ? brain->GetBrainSpecific() : nullptr;
	SetupBulletValues();
}

void ShooterBase::SetupBulletValues()
{
	m_Projectile.Speed = ComputeSpeed();
	m_Projectile.MaxDistance = ComputeMaximumDistance();
	if (m_WeaponItem != nullptr)
	{
		if (IsValidShooter())
		{
			m_Projectile.DamageMin = WeaponDamage(*m_WeaponItem, m_WeaponItem->DamageMin);
			m_Projectile.DamageMax = WeaponDamage(*m_WeaponItem, m_WeaponItem->DamageMax);
		}
		m_Projectile.FalloffDistanceMin = m_WeaponItem->FalloffMin;
		m_Projectile.FalloffDistanceMax = m_WeaponItem->FalloffMax;
		m_Projectile.CriticalDamageMultiplier = m_WeaponItem->HeadshotMult;
	}
	m_Projectile.Force = ComputeForce();
	m_Projectile.SecondaryDamage = ComputeSecondaryDamage();
	m_Projectile.SecondaryForce = ComputeSecondaryForce();
}

void ShooterBase::HandleEnabled()
{
	SetupSprings();
	if (m_WeaponAnimatorInternal)
	{
		const float zoom = m_WeaponItem != nullptr ? m_WeaponItem->ZoomModifier : 0.0f;
		m_WeaponAnimatorInternal->SetAimMultiplier(zoom > 0.0f ? 1.0f / zoom : 1.0f);
	}
	StartTask(UpdateImprecision(++m_ImprecisionTaskID));
	m_IsFiring = false;
	UpdateRelativeAmmo();
	m_CrouchControlAimMultiplier = 1.0f;
}

void ShooterBase::SetupSprings()
{
	if (m_ShooterSpring)
	{
		m_ShooterSpring->SetupSpring(m_WeaponSpringDefinition.m_Stiffness, m_WeaponSpringDefinition.m_Damping);
	}
	const auto* player = GetComponentInParents<PlayerController>();
	if (player != nullptr && player->ControllerLook() != nullptr)
	{
		player->ControllerLook()->SetupCameraKickSpring(m_CameraSpringDefinition.m_Stiffness,
		                                                m_CameraSpringDefinition.m_Damping);
	}
	if (m_CameraAnimator)
	{
		const float handling = m_WeaponSpringDefinition.m_CameraShootHandling;
		m_CameraAnimator->SetShootHandling(
		    handling * (m_WeaponItem != nullptr ? m_WeaponItem->WeaponStabilizationModifier : 1.0f));
		m_CameraAnimator->SetAimHandling(handling);
		// Has no lasting effect: at each change of weapons, CameraController resets the value right afterwards.
		m_CameraAnimator->SetSteadyAim(m_WeaponSpringDefinition.m_SteadyAim *
		                               (m_WeaponItem != nullptr ? m_WeaponItem->AimStabilizationModifier : 1.0f));
	}
}

void ShooterBase::HandleDisabled()
{
	++m_ImprecisionTaskID;
	if (m_IsFiring)
	{
		// A weapon that is put away in the middle of a burst would otherwise seem to go on firing. Its sounds have
		// already stopped.
		ShooterBase::StopFire(FireMode::Standart);
	}
	if (PlayerGameData() != nullptr)
	{
		PlayerGameData()->CurrentWeaponAmmoRelative().SetValue(1.0f);
	}
}

void ShooterBase::HandleDestroyed()
{
	if (m_BulletPool != nullptr)
	{
		m_BulletPool->DestroyPool();
	}
}

void ShooterBase::BeginFire(FireMode)
{
	m_IsFiring = true;
	m_ShotsFired = 0;
	PlayerGameData()->SetIsShooting(true);
}

void ShooterBase::StopFire(FireMode)
{
	m_IsFiring = false;
	if (PlayerGameData() != nullptr)
	{
		PlayerGameData()->SetIsShooting(false);
	}
}

// --- Spread ---

engine::Task ShooterBase::UpdateImprecision(int inId)
{
	m_ActualMovementImprecision = 0.0f;
	std::array<float, 10> speeds{};
	std::size_t next = 0;
	while (PlayerGameData() != nullptr && PlayerGameData()->HumanTransform() == nullptr)
	{
		co_await engine::NextFrame();
	}
	// Ten samples at a fixed rate: the last ten frames would cover more time at a low frame rate than at a high one.
	constexpr float STEP = 1.0f / 60.0f;
	float seconds = 0.0f;
	while (inId == m_ImprecisionTaskID && PlayerGameData() != nullptr)
	{
		const engine::CharacterController* body = PlayerGameData()->PlayerController();
		for (seconds += engine::Time::Delta(); seconds >= STEP; seconds -= STEP)
		{
			m_ActualProjectileImprecision =
			    std::max(m_ActualProjectileImprecision - m_Imprecision.m_DecreasePerSecond * STEP, 0.0f);
			speeds[next] = body != nullptr ? 0.5f * body->Velocity().SquaredLength() : 0.0f;
			next = (next + 1) % speeds.size();
			const float mean = std::accumulate(speeds.begin(), speeds.end(), 0.0f) / static_cast<float>(speeds.size());
			// Rises immediately, and falls slowly.
			m_ActualMovementImprecision =
			    m_ActualMovementImprecision <= MOVEMENT_TOLERANCE * mean
			        ? std::min(mean, MAX_MOVEMENT_IMPRECISION)
			        : std::max(0.0f, m_ActualMovementImprecision - MOVEMENT_IMPRECISION_FALL * STEP);
		}
		m_ActualImprecision = GetImprecision();
		co_await engine::NextFrame();
	}
}

float ShooterBase::CrouchFactor() const
{
	return IsCrouching() ? m_Imprecision.m_CrouchMultiplier * m_CrouchControlAimMultiplier : 1.0f;
}

float ShooterBase::AimFactor() const
{
	return IsAiming() ? m_Imprecision.m_AimMultiplier : 1.0f;
}

float ShooterBase::GetImprecision() const
{
	if (m_WeaponItem == nullptr)
	{
		return 0.0f;
	}
	const float byShots = (m_ActualProjectileImprecision + 1.0f) * m_WeaponItem->Spread;
	const float byMoving =
	    m_ActualMovementImprecision * m_Imprecision.m_MoveImprecisionMultiplier * m_WeaponItem->SpreadIncrease;
	return CrouchFactor() * AimFactor() * (byShots + byMoving);
}

void ShooterBase::IncreaseActualImprecision()
{
	if (m_WeaponItem != nullptr && m_WeaponItem->PersistentFire)
	{
		return;
	}
	const float most = CrouchFactor() * AimFactor() * m_Imprecision.m_IncreaseMax;
	m_ActualProjectileImprecision =
	    std::clamp(m_ActualProjectileImprecision + m_Imprecision.m_IncreasePerShot, 0.0f, most);
}

// --- Volleys ---

namespace
{
// Whether a bullet can reach that point of the target: a character behind a counter may only show the head.
bool HasClearShot(const Vector3& inFrom, const Vector3& inTo, SceneObject& inTarget)
{
	const Vector3 way = inTo - inFrom;
	const auto hit = RaycastThroughGlass({inFrom, way}, way.Length(), Physics::ShotsByPlayerHitAll);
	return !hit || &hit->Collider->Holder().Root() == &inTarget.Root();
}
} // namespace

Quaternion ShooterBase::GetBulletDirection(bool inUseAutoAim, const Vector3& inPosition,
                                           const Quaternion& inRotation) const
{
	const AimPointUpdater* aim = inUseAutoAim ? PlayerGameData()->AimPointUpdater() : nullptr;
	SceneObject* target = aim != nullptr ? aim->GetLastShootAtTransform() : nullptr;
	const auto* status = target != nullptr ? target->GetComponent<ObjectStatus>() : nullptr;
	// No aim assist against teammates.
	if (target == nullptr ||
	    (status != nullptr && m_OwnerHumanBrain && Bullet::IsFriendlyFire(*m_OwnerHumanBrain, *status)))
	{
		return inRotation;
	}
	// The origin of a body part is its joint, for the head that in the neck. The collider's centre is in the middle.
	const auto* collider = target->GetComponent<engine::Collider>();
	const Vector3 middle = collider != nullptr ? target->TransformPoint(collider->Center()) : target->Position();
	return HasClearShot(inPosition, middle, *target) ? Quaternion::LookRotation(middle - inPosition) : inRotation;
}

void ShooterBase::CreateBulletsFromPlayerCamera(bool inUseAutoAim, int inCount)
{
	if (m_OwnerShootTransform)
	{
		CreateBulletsFromPositionAndRotation(m_OwnerShootTransform->Position(), m_OwnerShootTransform->Rotation(),
		                                     inUseAutoAim, inCount);
	}
}

void ShooterBase::CreateBulletsFromPositionAndDirection(const Vector3& inPosition, const Vector3& inDirection,
                                                        bool inUseAutoAim, int inCount)
{
	CreateBulletsFromPositionAndRotation(inPosition, Quaternion::LookRotation(inDirection), inUseAutoAim, inCount);
}

void ShooterBase::CreateBulletsFromPositionAndRotation(const Vector3& inPosition, const Quaternion& inRotation,
                                                       bool inUseAutoAim, int inCount)
{
	const float imprecision = GetImprecision();
	CreateBullets(inPosition, GetBulletDirection(inUseAutoAim, inPosition, inRotation), imprecision, inCount);
	IncreaseActualImprecision();
	if (!NetworkingUtilities::IsServer())
	{
		TakeAmmo();
	}
}

void ShooterBase::CreateBullets(const Vector3& inPosition, const Quaternion& inRotation, float inImprecision,
                                int inCount)
{
	if (PlayerGameData()->MissionStatistic() != nullptr)
	{
		PlayerGameData()->MissionStatistic()->m_Shooting.ShotsFired += inCount;
	}
	m_ShotsFired += inCount;
	for (int i = 0; i < inCount && !NetworkingUtilities::IsServer(); ++i)
	{
		CreateBullet(inPosition, inRotation, inImprecision);
	}
}

Bullet* ShooterBase::CreateBullet(const Vector3& inPosition, const Quaternion& inRotation, float inImprecision)
{
	return CreateBullet(inPosition, Bullet::GetInaccurateRotation(inRotation, inImprecision));
}

Bullet* ShooterBase::CreateBullet(const Vector3& inPosition, const Quaternion& inRotation)
{
	Bullet* bullet = m_BulletPool != nullptr ? m_BulletPool->Acquire() : nullptr;
	if (bullet == nullptr)
	{
		return nullptr;
	}
	bullet->SetBulletPosition(inPosition, inRotation);
	bullet->SetBulletProperties(m_Projectile);
	bullet->SetWeaponID(m_WeaponItem != nullptr ? m_WeaponItem->WeaponID : WeaponDefs::WeaponID::Error);
	bullet->SetWeaponLevel(m_WeaponItem != nullptr ? m_WeaponItem->Level() : 0);
	bullet->SetOwnerBrain(m_OwnerHumanBrain);
	if (m_WeaponItem != nullptr && m_WeaponItem->BodyExploder)
	{
		bullet->SetDamageTypeOverride(DestructionDefs::DamageType::HeadExplosion);
	}
	bullet->SetClientInfo(PlayerGameData()->ClientInfo());
	bullet->Activate();
	if (!NetworkingUtilities::HasAuthority())
	{
		Bullet::SendBulletEvent(Holder().Root(), inPosition, inRotation);
	}
	return bullet;
}

void ShooterBase::CreateBulletOnServer(const Vector3& inPosition, const Quaternion& inRotation)
{
	if (m_WeaponItem == nullptr || m_WeaponItem->AmmoCount() < 1)
	{
		return;
	}
	if (++m_Pellets >= m_WeaponItem->Pellets)
	{
		m_Pellets = 0;
		TakeAmmo();
	}
	CreateBullet(inPosition, inRotation);
}

// --- Costs and recoil of a shot ---

void ShooterBase::TakeAmmo()
{
	if (m_WeaponItem != nullptr && m_WeaponItem->AmmoType != AmmoBaseType::None)
	{
		m_WeaponItem->SetAmmoCount(std::max(0, m_WeaponItem->AmmoCount() - m_AmmoPerShot));
		UpdateRelativeAmmo();
	}
}

void ShooterBase::UpdateRelativeAmmo()
{
	if (PlayerGameData() != nullptr && m_WeaponItem != nullptr)
	{
		PlayerGameData()->CurrentWeaponAmmoRelative().SetValue(m_WeaponItem->MagazineRatio());
	}
}

void ShooterBase::TakeStamina(float inCost)
{
	PlayerStatus& status = *PlayerGameData()->PlayerState();
	status.SetStamina(std::max(0.0f, status.ActualStamina() - inCost));
}

void ShooterBase::TakePower(float inCost)
{
	PlayerStatus& status = *PlayerGameData()->PlayerState();
	status.SetPower(std::max(0.0f, status.ActualPower() - inCost));
}

void ShooterBase::ApplyForcesToCameraAndWeapon()
{
	const CameraSpringDefinition& camera = m_CameraSpringDefinition;
	const float share = engine::Clamp01(static_cast<float>(m_ShotsFired + 1) /
	                                    static_cast<float>(std::max(camera.m_FullKickAtXthShot, 1)));
	const float pitch = (camera.m_CameraKickPitch + Between(camera.m_RanomCameraKickPitchMinMax)) * share;
	const float yaw = (camera.m_CameraKickYaw + Between(camera.m_RanomCameraKickYawMinMax)) * share;
	const Vector3 swing = camera.m_Velocity + Between(camera.m_VelocityRandomMin, camera.m_VelocityRandomMax);
	const auto* player = GetComponentInParents<PlayerController>();
	if (player != nullptr && player->ControllerLook() != nullptr)
	{
		player->ControllerLook()->KickCamera(yaw * AimFactor(), pitch * AimFactor());
		player->ControllerLook()->AddVelocityKick(swing * AimFactor());
	}
	if (m_ShooterSpring)
	{
		m_ShooterSpring->AddVelocity(m_WeaponSpringDefinition.m_Velocity *
		                             (m_Imprecision.m_AimMultiplier * (IsAiming() ? AIMING_WEAPON_KICK : 1.0f)));
	}
	HapticFeedback::Gunshot();
}

// --- The bullet pool ---

void ShooterBase::CreatePool()
{
	const bool hasNetEntity = m_Bullet && engine::EntityTemplates::IdOf(m_Bullet.Path()) != 0;
	const int size = GetStartingPoolSize();
	if (size < 1)
	{
		return;
	}
	SceneObject* container = hasNetEntity ? nullptr : &SceneObject::Create("Container_" + Holder().Name());
	m_BulletPool =
	    SceneObjectPool<Bullet>::CreatePool(size, {m_Bullet}, container, nullptr, nullptr,
	                                        [this, hasNetEntity] { return CreateBulletForPool(hasNetEntity); });
}

SceneObject* ShooterBase::CreateBulletForPool(bool inHasNetEntity)
{
	if (!m_Bullet)
	{
		return nullptr;
	}
	return inHasNetEntity && NetworkingUtilities::IsMultiplayerRunning()
	           ? &engine::Network::Instantiate(m_Bullet).Holder()
	           : m_Bullet.Instantiate();
}

// --- Sounds ---

void ShooterBase::PlayShellDropSound()
{
	if (!m_ShellDropSounds.empty() && m_ShellAudioSource)
	{
		const int chosen = Random::Range(0, static_cast<int>(m_ShellDropSounds.size()));
		m_ShellAudioSource->PlayOneShot(m_ShellDropSounds[static_cast<std::size_t>(chosen)]);
	}
}

void ShooterBase::PlayDryShotSound()
{
	if (m_DryShotSound != nullptr && m_MainAudioSource)
	{
		m_MainAudioSource->PlayOneShot(m_DryShotSound);
	}
}
