#include "game/server/roster/PlayerDataHolder.h"

#include "game/defs/weapons/WeaponID.h"

PlayerDataHolder::PlayerDataHolder()
    : m_BigWeapon(WeaponDefs::WeaponID::M16, 1, {}, 0, 0, 0.0f),
      m_SmallWeapon(WeaponDefs::WeaponID::Glock, 1, {}, 0, 0, 0.0f),
      m_SpecialWeapon(WeaponDefs::WeaponID::Error, 1, {}, 0, 0, 0.0f),
      m_Explosives(WeaponDefs::WeaponID::FragGrenade, 1, {}, 0, 0, 0.0f)
{
}

ClassBuild* PlayerDataHolder::ActualBuild()
{
	return const_cast<ClassBuild*>(std::as_const(*this).ActualBuild());
}

const ClassBuild* PlayerDataHolder::ActualBuild() const
{
	const auto index = static_cast<std::size_t>(ActualBuildIndex);
	return index < ClassBuilds.size() ? &ClassBuilds[index] : nullptr;
}
