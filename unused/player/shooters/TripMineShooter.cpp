/*
 * Puts a mine on a static surface within reach of the player's eyes, in the form of a pooled
 * bullet. CanBeWeaponUsed and Release both search through FindSurface, which remembers the last
 * surface found; a zero position means none. Release therefore works from a fresh hit or, failing
 * that, from the remembered place, which is forgotten when the weapon is disabled.
 */
#include "unused/player/shooters/TripMineShooter.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/records/PlayerData.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/core/scene/Physics.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/player/viewmodel/WeaponAnimators.h"

#include <algorithm>
#include <cmath>

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace
{

const engine::Registration<TripMineShooter> TRIP_MINE_SHOOTER_REGISTRATION("TripMineShooter");

constexpr float MINE_REACH = 1.5f;
constexpr float MINE_FALLOFF = 999.0f;
// A cosine: above 0.9, the normal is within about 26 degrees of straight up or down.
constexpr float FLAT = 0.9f;

} // namespace

void TripMineShooter::Describe(engine::TypeDescription& outType)
{
	ThrowableShooter::Describe(outType);
	outType.Field("m_TripMineTransform", &TripMineShooter::m_TripMineTransform);
}

void TripMineShooter::HandleCreated()
{
	ThrowableShooter::HandleCreated();
	if (m_MainAudioSource)
	{
		m_MainAudioSource->SetClip(m_ShootSound);
	}
}

void TripMineShooter::HandleEnabled()
{
	ThrowableShooter::HandleEnabled();
	if (m_MainAudioSource)
	{
		m_MainAudioSource->Play();
	}
}

void TripMineShooter::HandleDisabled()
{
	ThrowableShooter::HandleDisabled();
	m_LastPosition = Vector3::Zero();
}

float TripMineShooter::ComputeSecondaryDamage() const
{
	const ::PlayerData* player = PlayerData();
	return player != nullptr
	           ? LevelStats::GetWeaponDmg(player->CurrentCharacterLevel(), 1, PfGameData::GetRarity("Tripmine"))
	           : 0.0f;
}

bool TripMineShooter::FindSurface()
{
	const SceneObject* eyes = OwnerShootTransform();
	const std::optional<engine::RayHit> hit =
	    eyes != nullptr
	        ? engine::PhysicsWorld::Raycast({eyes->Position(), eyes->Forward()}, MINE_REACH, Physics::StaticObjects)
	        : std::nullopt;
	// A miss keeps the former surface, and just the return value tells the difference.
	if (hit)
	{
		m_LastPosition = hit->Point;
		m_LastDirection = hit->Normal;
	}
	return hit.has_value();
}

bool TripMineShooter::CanBeWeaponUsed()
{
	return FindSurface();
}

Quaternion TripMineShooter::MineRotation(const Vector3& inNormal) const
{
	const bool isFlat = std::abs(Dot(Vector3::Up(), inNormal)) > FLAT;
	// LookRotation needs an up vector that isn't parallel to the normal. On a wall the world's up
	// will do; on a level floor, where the dot product is 1, the up of the player's eyes takes its
	// place and turns the mine with the view.
	return Quaternion::LookRotation(inNormal, isFlat ? OwnerShootTransform()->Up() : Vector3::Up());
}

void TripMineShooter::Release()
{
	FindSurface();
	if (OwnerHumanBrain() == nullptr || m_LastPosition == Vector3::Zero())
	{
		return;
	}
	++m_ShotsFired;
	if (Bullet* mine = m_BulletPool != nullptr ? m_BulletPool->Acquire() : nullptr)
	{
		mine->SetBulletPosition(m_LastPosition, MineRotation(m_LastDirection));
		// A copy, so that the changes below don't reach the weapon's own m_Projectile.
		BulletProperties properties = m_Projectile;
		// The lower limit is raised to the upper one, so that a falloff between them has nothing
		// to take away.
		properties.DamageMin = m_Projectile.DamageMax;
		properties.FalloffDistanceMin = 0.0f;
		properties.FalloffDistanceMax = MINE_FALLOFF;
		properties.CriticalDamageMultiplier = 1.0f;
		mine->SetBulletProperties(properties);
		mine->SetOwnerBrain(OwnerHumanBrain());
		mine->SetWeaponID(m_WeaponItem != nullptr ? m_WeaponItem->WeaponID : WeaponDefs::WeaponID::Error);
		mine->Activate();
	}
	if (InHand() != nullptr)
	{
		InHand()->SetActive(false);
	}
	if (m_WeaponItem != nullptr)
	{
		m_WeaponItem->SetAmmoCount(std::max(0, m_WeaponItem->AmmoCount() - 1));
	}
}
