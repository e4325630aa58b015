#include "game/characters/records/HumanGameData.h"

#include "engine/core/ComponentType.h"
#include "game/defs/weapons/WeaponID.h"

namespace
{
const engine::Registration<HumanGameData> HUMAN_GAME_DATA_REGISTRATION("HumanGameData");
} // namespace

void HumanGameData::HandleCreated()
{
	// Uses the setters, because listeners may have subscribed before the object was activated.
	SetIsShooting(false);
	SetIsAiming(false);
	SetIsReloading(false);
	SetIsCrouching(false);
	SetIsSprinting(false);
	SetIsUsing(false);
	SetIsUsingTarget(false);
	SetIsCarryingBag(false);
	SetCurrentWeapon(WeaponDefs::WeaponID::Error);
	m_WeaponCameraFOV = 1.0f;
	m_WeaponCameraFOVMultiplier = 1.0f;
	m_WeaponCameraZCompress = 1.0f;
	m_CurrentWeaponAmmoRelative.SetValue(0.0f);
	m_WeaponShineColor = {0.0f, 0.0f, 0.0f, 0.0f};
}

void HumanGameData::SetCurrentWeapon(WeaponDefs::WeaponID inWeapon)
{
	m_CurrentWeapon = inWeapon;
	m_CurrentWeaponType = WeaponDefs::GetWeaponTypeCategory(inWeapon);
	OnCurrentWeaponChanged(inWeapon);
}

void HumanGameData::Change(bool& outFlag, bool inValue, const engine::Event<bool>& inEvent)
{
	if (outFlag != inValue)
	{
		outFlag = inValue;
		inEvent(inValue);
	}
}
