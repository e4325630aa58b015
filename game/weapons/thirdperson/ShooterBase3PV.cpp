#include "game/weapons/thirdperson/ShooterBase3PV.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/perception/HearEngine.h"
#include "game/backend/title/PassiveBonus.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/fx/weapons/MuzzleFlash.h"
#include "game/weapons/bullets/Bullet.h"

using engine::Quaternion;
using engine::Vector3;
using WeaponDefs::WeaponID;

namespace
{

template <class Enum>
Rarity RarityOf(Enum inId)
{
	return PfGameData::GetRarity(std::string(engine::EnumName(inId)));
}

} // namespace

void ShooterBase3PV::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_WeaponID", &ShooterBase3PV::m_WeaponID);
	outType.Field("m_UsesCatalogue", &ShooterBase3PV::m_UsesCatalogue);
	outType.Field("m_Bullet", &ShooterBase3PV::m_Bullet);
	outType.Field("m_MuzzleFlash", &ShooterBase3PV::m_MuzzleFlash);
	outType.Field("m_ShootSound", &ShooterBase3PV::m_ShootSound);
	outType.Field("m_ReloadSound", &ShooterBase3PV::m_ReloadSound);
	outType.Field("m_Imprecision", &ShooterBase3PV::m_Imprecision);
	outType.Field("m_AmmoCount", &ShooterBase3PV::m_AmmoCount);
	outType.Field("m_BulletSpeed", &ShooterBase3PV::m_BulletSpeed);
	outType.Field("m_MainAudioSource", &ShooterBase3PV::m_MainAudioSource);
}

// --- Lifetime ---

void ShooterBase3PV::HandleCreated()
{
	if (m_MuzzleFlash.empty())
	{
		for (MuzzleFlash* flash : Holder().GetComponentsInChildren<MuzzleFlash>(true))
		{
			m_MuzzleFlash.emplace_back(flash);
		}
	}
	for (const engine::Ref<MuzzleFlash>& flash : m_MuzzleFlash)
	{
		m_ShootFromTransform.emplace_back(flash->Holder());
	}
	if (m_UsesCatalogue)
	{
		m_AmmoCount = ItemFactory::Weapons::GetWeaponDescription(m_WeaponID)->m_MagazineCapacity;
	}
}

void ShooterBase3PV::HandleEnabled()
{
	FillMagazine(); // first, because the event handlers read it
	SetCanShoot(true);
	SetCanReload(false);
	SetIsReloading(false); // the last owner may have left while reloading
	RegisterForLevelChange();
}

void ShooterBase3PV::HandleDisabled()
{
	m_LevelSubscription.End();
}

void ShooterBase3PV::HandleDestroyed()
{
	if (m_BulletPool != nullptr)
	{
		m_BulletPool->DestroyPool();
	}
}

// --- Owner ---

void ShooterBase3PV::SetupShooter(BasicBrain& inBrain, engine::CharacterController* inBody)
{
	// A gun that is set up again has a new owner.
	m_LevelSubscription.End();
	m_HumanData = inBody != nullptr ? inBody->GetComponent<::HumanData>() : nullptr;
	m_HumanGameData = m_HumanData ? inBody->GetComponent<::HumanGameData>() : nullptr;
	m_Description = ItemFactory::Weapons::GetWeaponDescription(m_WeaponID);
	m_Pellets = m_Description->m_Pellets;
	ProcessCaseWhenOwnerIsAI(inBrain);
	m_OwnerBrain = inBrain;
	OwnerBrainOnLevelChanged(inBrain, inBrain.Level());
	m_BulletRange = GetBulletRange();
	m_CharacterController = inBody;
	SetMyEnemy();
	CreatePool();
	RegisterForLevelChange();
	SetUpSounds();
}

void ShooterBase3PV::SetUpSounds()
{
	if (m_MainAudioSource)
	{
		m_MainAudioSource->SetVolume(GetVolume());
		m_MainAudioSource->SetPitch(GetPitch());
	}
}

void ShooterBase3PV::ProcessCaseWhenOwnerIsAI(const BasicBrain& inBrain)
{
	const TeamAIDefs::Side side = inBrain.GetID().Side;
	if (side == TeamAIDefs::Side::Team1 || side == TeamAIDefs::Side::Team2)
	{
		m_ImprecisionMultiplier = 1.0f; // a player's sentry gun is set up with its own brain first
		return;
	}
	const bool hasShot = m_WeaponID == WeaponID::SPAS12 || m_WeaponID == WeaponID::Valverde10;
	m_ImprecisionMultiplier = hasShot ? AI_REDUCED_IMPRECISION_MULTIPLIER : AI_IMPRECISION_MULTIPLIER;
}

void ShooterBase3PV::SetMyEnemy()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const HumanBrain* brain = player != nullptr ? player->HumanBrain() : nullptr;
	m_IsEnemy =
	    brain != nullptr && m_OwnerBrain && TeamAIDefs::IsEnemy(brain->GetID().Side, m_OwnerBrain->GetID().Side);
}

float ShooterBase3PV::GetVolume() const
{
	return NetworkingUtilities::HasAuthority() ? 1.0f : m_IsEnemy ? 0.8f : 0.5f;
}

float ShooterBase3PV::GetPitch() const
{
	return NetworkingUtilities::HasAuthority() ? 1.0f : m_IsEnemy ? 0.9f : 1.1f;
}

void ShooterBase3PV::SetPreferredWeaponDamageMultiplier()
{
	if (!m_HumanData)
	{
		return;
	}
	const PlayerDefs::PlayerCharacter character = m_HumanData->CurrentCharacter();
	const auto info = WeaponDefs::GetPreferredWeaponInfo(character);
	if (info != nullptr && info->m_WeaponClass == WeaponDefs::GetWeaponClass(m_WeaponID))
	{
		m_PreferredWeaponDamageMultiplier = LevelStats::GetPreferredWeaponDamageMultiplier(
		    info->m_WeaponDamageMultiplier, m_HumanData->CurrentCharacterLevel(), RarityOf(character));
	}
}

// --- Level and damage ---

void ShooterBase3PV::RegisterForLevelChange()
{
	if (m_LevelSubscription.IsEmpty() && m_OwnerBrain)
	{
		m_LevelSubscription.Add(m_OwnerBrain->OnLevelChanged, this, &ShooterBase3PV::OwnerBrainOnLevelChanged);
	}
}

void ShooterBase3PV::SetWeaponLevel(int inLevel)
{
	m_WeaponLevel = inLevel;
	m_SetUpLevel = false;
}

void ShooterBase3PV::OwnerBrainOnLevelChanged(BasicBrain&, int)
{
	ComputeLevel();
	ComputeDamage();
}

void ShooterBase3PV::ComputeLevel()
{
	if (m_SetUpLevel)
	{
		using Indices = ClassBuild::LevelIndices;
		// The weapons of heavy units have the level of the ability that grants them.
		const Indices item = WeaponDefs::IsHeavyUnitsWeapon(m_WeaponID) ? Indices::Ability : Indices::Primary;
		m_WeaponLevel = m_HumanData ? m_HumanData->InventoryItemLevels()[static_cast<std::size_t>(item)] : 1;
	}
}

void ShooterBase3PV::ComputeDamage()
{
	m_CriticalDamageMultiplier = m_ComputeDamage ? m_Description->m_HeadshotMult : 1.0f;
	if (m_ComputeDamage)
	{
		const auto damage = [&](float inBase) {
			return LevelStats::GetWeaponDmg(m_WeaponLevel, static_cast<int>(inBase), RarityOf(m_WeaponID)) *
			       m_PreferredWeaponDamageMultiplier;
		};
		m_DamageMin = damage(m_Description->m_DamageMin);
		m_DamageMax = damage(m_Description->m_DamageMax);
	}
	m_FalloffMin = m_Description->m_FalloffMin;
	m_FalloffMax = m_Description->m_FalloffMax;
	if (m_HumanData)
	{
		m_CriticalDamageMultiplier *=
		    1.0f + PassiveBonus(m_HumanData->CurrentCharacter(), m_HumanData->CurrentCharacterLevel(),
		                        PassiveAbilityType::HeadshotDamage);
		// Damage that was set directly must not be multiplied again with each change of level.
		if (m_ComputeDamage)
		{
			m_DamageMin *= m_HumanData->EasyCasualDamageMultiplier();
			m_DamageMax *= m_HumanData->EasyCasualDamageMultiplier();
		}
	}
}

// --- Firing ---

float ShooterBase3PV::CatalogueInterval() const
{
	return 60.0f / static_cast<float>(ItemFactory::Weapons::GetWeaponDescription(m_WeaponID)->m_RPM);
}

void ShooterBase3PV::BeginFire(engine::SceneObject& inTarget, FireMode inMode)
{
	BeginFire(Position(inTarget), inMode);
}

void ShooterBase3PV::BeginFire(const Position&, FireMode)
{
	// Bots get their guns while the local player is still choosing a character, whose side is only known now.
	const bool wasEnemy = m_IsEnemy;
	SetMyEnemy();
	if (m_IsEnemy != wasEnemy)
	{
		SetUpSounds();
	}
	if (m_HumanGameData)
	{
		m_HumanGameData->SetIsShooting(true);
	}
}

void ShooterBase3PV::StopFire(FireMode)
{
	if (m_HumanGameData)
	{
		m_HumanGameData->SetIsShooting(false);
	}
}

void ShooterBase3PV::TakeTarget(const Position& inTarget)
{
	const bool isServer = NetworkingUtilities::IsServer();
	if (m_Target && isServer)
	{
		m_Target->UseAimLatency = true;
		m_Target->Set(inTarget);
		return;
	}
	m_Target = inTarget;
	m_Target->UseAimLatency |= isServer;
}

Quaternion ShooterBase3PV::GetRotation(const engine::SceneObject& inMuzzle) const
{
	const Vector3 way = m_Target ? m_Target->AimPoint() - inMuzzle.Position() : Vector3::Zero();
	return way != Vector3::Zero() ? Quaternion::LookRotation(way) : inMuzzle.Rotation();
}

float ShooterBase3PV::GetImprecision() const
{
	const float speed = m_CharacterController ? m_CharacterController->Velocity().Length() : 0.0f;
	return (1.0f + 0.5f * speed) * m_Description->m_Spread * m_ImprecisionMultiplier;
}

void ShooterBase3PV::FireAllMuzzles(int inBulletCount)
{
	for (const engine::Ref<engine::SceneObject>& muzzle : m_ShootFromTransform)
	{
		StartTask(CreateBullets(muzzle->Position(), GetRotation(*muzzle), GetImprecision(), inBulletCount));
	}
}

engine::Task ShooterBase3PV::CreateBullets(Vector3 inPosition, Quaternion inRotation, float inImprecision, int inCount)
{
	if (!m_OwnerBrain)
	{
		co_return;
	}
	--m_CurrentAmmoCount;
	SetCanReload(m_CurrentAmmoCount < 1);
	co_await engine::NextFrame();
	for (int i = 0; i < inCount && NetworkingUtilities::HasAuthority(); ++i)
	{
		CreateBullet(inPosition, inRotation, inImprecision);
	}
}

Bullet* ShooterBase3PV::CreateBullet(const Vector3& inPosition, const Quaternion& inRotation, float inImprecision)
{
	return CreateBullet(inPosition, Bullet::GetInaccurateRotation(inRotation, inImprecision));
}

Bullet* ShooterBase3PV::CreateBullet(const Vector3& inPosition, const Quaternion& inRotation)
{
	Bullet* bullet = PrepareBullet(inPosition, inRotation);
	if (bullet != nullptr)
	{
		LaunchBullet(*bullet);
	}
	return bullet;
}

Bullet* ShooterBase3PV::PrepareBullet(const Vector3& inPosition, const Quaternion& inRotation)
{
	Bullet* bullet = m_BulletPool != nullptr ? m_BulletPool->Acquire() : nullptr;
	if (bullet == nullptr)
	{
		return nullptr;
	}
	bullet->SetBulletPosition(inPosition, inRotation);
	bullet->SetBulletProperties({.Speed = m_BulletSpeed,
	                             .MaxDistance = m_BulletRange,
	                             .DamageMax = m_DamageMax,
	                             .DamageMin = m_DamageMin,
	                             .FalloffDistanceMin = m_FalloffMin,
	                             .FalloffDistanceMax = m_FalloffMax,
	                             .CriticalDamageMultiplier = m_CriticalDamageMultiplier});
	bullet->SetOwnerBrain(m_OwnerBrain);
	bullet->SetWeaponID(m_WeaponID);
	bullet->SetWeaponLevel(m_WeaponLevel);
	// A bullet event may arrive before the weapon has been active for the first time.
	bullet->SetShootTransform(m_ShootFromTransform.empty() ? engine::Ref<engine::SceneObject>()
	                                                       : m_ShootFromTransform.front());
	return bullet;
}

void ShooterBase3PV::LaunchBullet(Bullet& outBullet)
{
	// Copies the start pose, because the bullet may fly its whole way in `Activate`.
	const Vector3 position = outBullet.Holder().Position();
	const Quaternion rotation = outBullet.Holder().Rotation();
	outBullet.Activate();
	if (NetworkingUtilities::HasAuthority())
	{
		Bullet::SendBulletEvent(Holder().Root(), position, rotation);
	}
}

void ShooterBase3PV::CreatePool()
{
	if (m_Bullet && m_BulletPool == nullptr)
	{
		engine::SceneObject& container = engine::SceneObject::Create("Container_" + Holder().Name() + "_3PV");
		m_BulletPool = SceneObjectPool<Bullet>::CreatePool(GetStartingPoolSize(), {m_Bullet}, &container);
	}
}

void ShooterBase3PV::CreateMuzzleFlash()
{
	for (const engine::Ref<MuzzleFlash>& flash : m_MuzzleFlash)
	{
		flash->Flash();
	}
}

double ShooterBase3PV::NextDue(double inLastDue, double inPause)
{
	const double now = engine::Time::Now();
	return (now - inLastDue < inPause ? inLastDue : now) + inPause;
}

void ShooterBase3PV::ReportShot()
{
	HearEngine* ear = HearEngine::Instance();
	if (ear != nullptr && m_OwnerBrain)
	{
		ear->CreateSoundEvent(m_OwnerBrain.Get(), HearEngine::EventType::ShotEnemy);
	}
}

void ShooterBase3PV::PlayOnce(const std::shared_ptr<engine::AudioClip>& inClip, float inPitch)
{
	if (inClip != nullptr && m_MainAudioSource)
	{
		m_MainAudioSource->PlayOneShot(inClip, 1.0f, inPitch);
	}
}

void ShooterBase3PV::PlayReloadSound()
{
	const float seconds =
	    m_HumanData ? ReloadSeconds(m_HumanData->CurrentCharacter(), m_HumanData->CurrentCharacterLevel(), m_WeaponID)
	                : 0.0f;
	PlayOnce(m_ReloadSound, m_ReloadSound != nullptr && seconds > 0.0f ? m_ReloadSound->Length() / seconds : 1.0f);
	if (Holder().IsActive())
	{
		StartTask(StopReloadSoundOnDeath(seconds));
	}
}

engine::Task ShooterBase3PV::StopReloadSoundOnDeath(float inSeconds)
{
	const double end = engine::Time::Now() + inSeconds;
	while (engine::Time::Now() < end)
	{
		const HumanStatus* owner = m_HumanGameData ? m_HumanGameData->HumanState() : nullptr;
		if (owner != nullptr && owner->IsDeath() && m_MainAudioSource)
		{
			m_MainAudioSource->Stop();
			co_return;
		}
		co_await engine::NextFrame();
	}
}

// --- State for the holder ---

void ShooterBase3PV::SetCanShoot(bool inValue)
{
	m_CanShoot = inValue;
	OnCanShootChanged(inValue);
}

void ShooterBase3PV::SetCanReload(bool inValue)
{
	m_CanReload = inValue;
	OnCanReloadChanged(inValue);
}

void ShooterBase3PV::SetIsReloading(bool inValue)
{
	m_IsReloading = inValue;
	OnIsReloadingChanged(inValue);
}
