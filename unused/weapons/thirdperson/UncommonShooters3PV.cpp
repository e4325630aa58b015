/*
 * Adapts the one-shot shooter to less common weapons. The bow hides its arrow when it fires and
 * shows it again through a delayed task. The grenade launcher builds its own bullets, to give them
 * a secondary damage that depends on the level and rarity of the owner. The crossbow, grenade and
 * knife shooters are registered here under their own names and add no behaviour.
 */
#include "unused/weapons/thirdperson/UncommonShooters3PV.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/HumanData.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/defs/items/LevelStats.h"
#include "game/weapons/bullets/Bullet.h"

namespace
{

const engine::Registration<BowShooter3PV> BOW_REGISTRATION("BowShooter3PV");
const engine::Registration<CrossbowShooter3PV> CROSSBOW_REGISTRATION("CrossbowShooter3PV");
const engine::Registration<GrenadeShooter3PV> GRENADE_SHOOTER_REGISTRATION("GrenadeShooter3PV");
const engine::Registration<ThrowingKnifeShooter3PV> KNIFE_SHOOTER_REGISTRATION("ThrowingKnifeShooter3PV");
const engine::Registration<GrenadeLauncherShooter3PV> LAUNCHER_REGISTRATION("GrenadeLauncherShooter3PV");

constexpr float SECONDS_TO_NOCK = 1.0f;

} // namespace

void BowShooter3PV::Describe(engine::TypeDescription& outType)
{
	OneShotShooter3PV::Describe(outType);
	outType.Field("m_Projectile", &BowShooter3PV::m_Projectile);
}

void BowShooter3PV::HandleEnabled()
{
	OneShotShooter3PV::HandleEnabled();
	// Brings the arrow back if the bow was disabled after a shot, before NockNext had shown it.
	m_Projectile->SetActive(true);
}

void BowShooter3PV::Fire()
{
	OneShotShooter3PV::Fire();
	m_Projectile->SetActive(false);
	StartTask(NockNext());
}

engine::Task BowShooter3PV::NockNext()
{
	co_await engine::Seconds(SECONDS_TO_NOCK);
	m_Projectile->SetActive(true);
}

void GrenadeLauncherShooter3PV::Describe(engine::TypeDescription& outType)
{
	OneShotShooter3PV::Describe(outType);
	outType.Field("m_ExplosiveDamageMultiplier", &GrenadeLauncherShooter3PV::m_ExplosiveDamageMultiplier);
}

Bullet* GrenadeLauncherShooter3PV::CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
                                                float inImprecision)
{
	// Without a pool, or if the pool supplies nothing, there is no shot and the caller gets null.
	Bullet* bullet = m_BulletPool != nullptr ? m_BulletPool->Acquire() : nullptr;
	if (bullet == nullptr)
	{
		return nullptr;
	}
	const int dataLevel = m_HumanData ? m_HumanData->CurrentCharacterLevel() : 0;
	// The level of the owner's brain comes first, then that of the character data, and 0 if there
	// is neither.
	const int level = m_OwnerBrain ? m_OwnerBrain->Level() : dataLevel;
	const PlayerDefs::PlayerCharacter character =
	    m_HumanData ? m_HumanData->CurrentCharacter() : PlayerDefs::PlayerCharacter::Unknown;
	// Rarity is looked up by the name of the enum value, so renaming a character there changes the
	// lookup.
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(character)));
	bullet->SetBulletPosition(inPosition, Bullet::GetInaccurateRotation(inRotation, inImprecision));
	// The secondary damage is the level's weapon damage times the multiplier: 40 with a multiplier
	// of 1.5 gives 60.
	bullet->SetBulletProperties(
	    {.Speed = m_BulletSpeed,
	     .MaxDistance = m_BulletRange,
	     .DamageMax = m_DamageMax,
	     .DamageMin = m_DamageMin,
	     .FalloffDistanceMin = m_FalloffMin,
	     .FalloffDistanceMax = m_FalloffMax,
	     .SecondaryDamage = m_ExplosiveDamageMultiplier * LevelStats::GetWeaponDmg(level, 1, rarity)});
	bullet->SetOwnerBrain(m_OwnerBrain);
	// Comes last, so that position, damage and owner are set when the bullet becomes active.
	bullet->Activate();
	return bullet;
}
