#include "game/player/shooters/ThrowingShooters.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "game/abilities/deployables/ProjectileBase.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/assets/bundles/ResourceLoaders.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/viewmodel/WeaponAnimators.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/weapons/bullets/ThrowingKnifeBullet.h"
#include "game/weapons/explosives/GrenadeBullet.h"

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace
{

const engine::Registration<GrenadeShooter> GRENADE_SHOOTER_REGISTRATION("GrenadeShooter");
const engine::Registration<ThrowingKnifeShooter> KNIFE_SHOOTER_REGISTRATION("ThrowingKnifeShooter");

constexpr float GRENADE_THROW = 1.5f;
constexpr float STRENGTH_ALIVE = 10.0f;
constexpr float KNIFE_SPEED = 25.0f;
constexpr float KNIFE_LIFT = 2.0f;
// In metres. At closer targets, the knife starts from the camera, because from the hand it would fly past them.
constexpr float KNIFE_HAND_DISTANCE = 1.0f;

void SayLaunching()
{
	PlayerChatterManager* chatter = PlayerChatterManager::Instance();
	// The server's copy of the hands throws as well, but silently. Players who die during the throw only scream.
	if (chatter != nullptr && !NetworkingUtilities::IsServer() && !PlayerGameData::IsCurrentClientDead())
	{
		chatter->PlayOnSelf(ChatterType::LaunchingGrenade, true, PlayerDefs::PlayerCharacter::Unknown);
	}
}

} // namespace

// --- Shared ---

void ThrowableShooter::HandleEnabled()
{
	OneShotShooter::HandleEnabled();
	if (m_WeaponAnimator)
	{
		Listen(m_WeaponAnimator->OnGrenadeThrowStateChanged, &ThrowableShooter::HandleThrowState);
	}
}

void ThrowableShooter::HandleDisabled()
{
	OneShotShooter::HandleDisabled();
	if (SceneObject* inHand = InHand())
	{
		inHand->SetActive(true);
	}
}

bool ThrowableShooter::IsInHand() const
{
	return InHand() != nullptr && InHand()->IsActive();
}

void ThrowableShooter::HandleThrowState(Progress inProgress)
{
	if (inProgress == Progress::Began)
	{
		Release();
	}
}

SceneObject* ThrowableShooter::CreateBulletForPool(bool inHasNetEntity)
{
	SceneObject* projectile = OneShotShooter::CreateBulletForPool(inHasNetEntity);
	auto* skin = projectile != nullptr ? projectile->GetComponentInChildren<ResourceLoader_Texture>(true) : nullptr;
	if (skin != nullptr && PlayerGameData() != nullptr)
	{
		// The player's component loads the skin, because the projectile is inactive until it is thrown.
		skin->StartResourceLoading(*PlayerGameData());
	}
	return projectile;
}

float ThrowableShooter::DamageOfItem() const
{
	if (m_WeaponItem == nullptr)
	{
		return 0.0f;
	}
	return LevelStats::GetThrownEffect(m_WeaponItem->WeaponID, m_WeaponItem->Level(),
	                                   static_cast<int>(m_WeaponItem->DamageMax),
	                                   PfGameData::GetRarity(std::string(engine::EnumName(m_WeaponItem->WeaponID))));
}

SceneObject* ThrowableShooter::SceneCamera() const
{
	return PlayerGameData()->SceneCamera() != nullptr ? &PlayerGameData()->SceneCamera()->Holder()
	                                                  : OwnerShootTransform();
}

Vector3 ThrowableShooter::StartPoint() const
{
	AimPointUpdater* aim = PlayerGameData()->AimPointUpdater();
	const Vector3 hand = InHand() != nullptr ? InHand()->Position() : SceneCamera()->Position();
	return ProjectileBase::CheckProjectileCollision(
	    aim != nullptr ? aim->ConvertWeaponPositionToScenePosition(hand) : hand, *SceneCamera());
}

void ThrowableShooter::Prepare(Bullet& outProjectile) const
{
	outProjectile.SetOwnerBrain(OwnerHumanBrain());
	outProjectile.SetWeaponID(m_WeaponItem->WeaponID);
	outProjectile.SetWeaponLevel(m_WeaponItem->Level());
}

Quaternion ThrowableShooter::HandRotation() const
{
	return InHand() != nullptr ? InHand()->Rotation() : Quaternion();
}

void ThrowableShooter::ConsumeOne()
{
	if (m_MainAudioSource && m_ShootSound != nullptr)
	{
		m_MainAudioSource->PlayOneShot(m_ShootSound);
	}
	if (SceneObject* inHand = InHand())
	{
		inHand->SetActive(false);
	}
	m_WeaponItem->ConsumeThrowable();
}

// --- Grenades ---

void GrenadeShooter::Describe(engine::TypeDescription& outType)
{
	ThrowableShooter::Describe(outType);
	outType.Field("m_GrenadeTransform", &GrenadeShooter::m_GrenadeTransform);
	outType.Operation("DoSpeech", &GrenadeShooter::DoSpeech);
}

void GrenadeShooter::DoSpeech()
{
	SayLaunching();
	m_HasSpoken = true;
}

void GrenadeShooter::CreatePool()
{
	if (NetworkingUtilities::HasAuthority())
	{
		ThrowableShooter::CreatePool();
	}
}

void GrenadeShooter::Release()
{
	if (OwnerHumanBrain() == nullptr || m_WeaponItem == nullptr || m_WeaponItem->AmmoCount() < 1)
	{
		return;
	}
	// Most clips have already called DoSpeech when the arm reached back.
	if (!std::exchange(m_HasSpoken, false))
	{
		SayLaunching();
	}
	if (NetworkingUtilities::HasAuthority())
	{
		Launch();
	}
	ConsumeOne();
}

Vector3 GrenadeShooter::VelocityOfThrow(const Vector3& inLook, bool inIsAlive)
{
	return inLook * ((inIsAlive ? STRENGTH_ALIVE : 1.0f) * GRENADE_THROW) + Vector3::Up();
}

void GrenadeShooter::Launch()
{
	const Vector3 velocity = VelocityOfThrow(SceneCamera()->Forward(), OwnerHumanBrain()->IsAlive());
	auto* grenade = m_BulletPool != nullptr ? dynamic_cast<GrenadeBullet*>(m_BulletPool->Acquire()) : nullptr;
	if (grenade == nullptr)
	{
		return;
	}
	grenade->SetProperties(m_Projectile.Speed, m_Projectile.MaxDistance, m_Projectile.DamageMax,
	                       m_WeaponItem->FalloffMin, m_WeaponItem->FalloffMax, m_Projectile.Force,
	                       m_Projectile.SecondaryDamage, m_Projectile.SecondaryForce);
	Prepare(*grenade);
	grenade->SetBulletPosition(StartPoint(), HandRotation());
	grenade->SetVelocity(velocity);
	grenade->Activate();
	grenade->SetAutoExplode(m_WeaponItem->RoundsPerMinute); // for throwables, this is the fuse time
	grenade->DeactivateSafetyLock();
	if (engine::RigidBody* body = grenade->Rigidbody())
	{
		body->AddForce(velocity, engine::ForceMode::VelocityChange);
	}
	++m_ShotsFired;
	if (MatchStatsHolder* statistics = MatchStatsHolder::Instance())
	{
		statistics->UpdatePlayerCounters(OwnerHumanBrain()->PlayFabID(), ScoreDefs::EventType::GrenadeThrown);
	}
}

// --- Knives ---

void ThrowingKnifeShooter::Describe(engine::TypeDescription& outType)
{
	ThrowableShooter::Describe(outType);
	outType.Field("m_ThrowingKnifeTransform", &ThrowingKnifeShooter::m_ThrowingKnifeTransform);
	outType.Operation("DoSpeech", &ThrowingKnifeShooter::DoSpeech);
}

void ThrowingKnifeShooter::DoSpeech()
{
	SayLaunching();
}

void ThrowingKnifeShooter::CreatePool()
{
	if (!NetworkingUtilities::IsServer())
	{
		ThrowableShooter::CreatePool();
	}
}

void ThrowingKnifeShooter::Release()
{
	// The server deducts knives when they arrive from their throwers' clients.
	if (NetworkingUtilities::IsServer() || OwnerHumanBrain() == nullptr || m_WeaponItem == nullptr ||
	    m_WeaponItem->AmmoCount() < 1)
	{
		return;
	}
	Launch();
	ConsumeOne();
}

void ThrowingKnifeShooter::Launch()
{
	auto* knife = m_BulletPool != nullptr ? dynamic_cast<ThrowingKnifeBullet*>(m_BulletPool->Acquire()) : nullptr;
	if (knife == nullptr)
	{
		return;
	}
	const AimPointUpdater* aim = PlayerGameData()->AimPointUpdater();
	const bool isNear = aim != nullptr && aim->Distance() <= KNIFE_HAND_DISTANCE;
	const Vector3 velocity = SceneCamera()->Forward() * KNIFE_SPEED + Vector3::Up() * KNIFE_LIFT;
	knife->SetProperties(m_Projectile.Speed, m_Projectile.MaxDistance, m_Projectile.DamageMax, m_WeaponItem->FalloffMin,
	                     m_WeaponItem->FalloffMax, m_Projectile.Force, m_Projectile.SecondaryDamage,
	                     m_Projectile.SecondaryForce, m_WeaponItem->HeadshotMult);
	Prepare(*knife);
	knife->Throw(isNear ? OwnerShootTransform()->Position() : StartPoint(), HandRotation(), velocity);
	++m_ShotsFired;
}
