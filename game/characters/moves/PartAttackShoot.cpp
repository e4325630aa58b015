/*
 * Answers which kinds of weapons a human can carry, from the category list in its data, and clears
 * the shoot request when the part is enabled.
 */
#include "game/characters/moves/PartAttackShoot.h"

#include "engine/core/Fields.h"

#include <algorithm>

using WeaponDefs::WeaponTypeCategory;

namespace
{
bool HoldsCategory(const std::vector<WeaponTypeCategory>& inCategories, WeaponTypeCategory inWanted)
{
	return std::find(inCategories.begin(), inCategories.end(), inWanted) != inCategories.end();
}
} // namespace

// Shotguns and rifles both count as big; one of them in the list is enough. An empty list gives
// false here and in the two checks below.
bool PartAttackShoot::AttackShootData::HasBigWeapon() const
{
	return HoldsCategory(m_WeaponCategories, WeaponTypeCategory::Shotgun) ||
	       HoldsCategory(m_WeaponCategories, WeaponTypeCategory::Rifle);
}

bool PartAttackShoot::AttackShootData::HasSmallWeapon() const
{
	return HoldsCategory(m_WeaponCategories, WeaponTypeCategory::Pistol);
}

bool PartAttackShoot::AttackShootData::HasBlade() const
{
	return HoldsCategory(m_WeaponCategories, WeaponTypeCategory::Melee);
}

void PartAttackShoot::AttackShootData::Describe(engine::RecordDescription<AttackShootData>& outRecord)
{
	outRecord.Field("m_CanShoot", &AttackShootData::m_CanShoot);
	outRecord.Field("m_CanSpit", &AttackShootData::m_CanSpit);
	outRecord.Field("m_CanLean", &AttackShootData::m_CanLean);
	outRecord.Field("m_WeaponCategories", &AttackShootData::m_WeaponCategories);
}

void PartAttackShoot::OnPartEnabled()
{
	// SetShoot is left to the derived class, so it must already work at this point. Humans that
	// can't shoot skip the call.
	if (m_AttackShootData.m_CanShoot)
	{
		SetShoot(false);
	}
}
