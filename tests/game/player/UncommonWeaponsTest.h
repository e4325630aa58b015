#pragma once

#include "tests/support/OwnData.h"

// inAnimator is the animator component with its attributes.
inline void PutInPlaceOfM16(const std::string& inComponents,
                            const std::string& inAnimator = R"(FirearmWeaponAnimator m_CanReload="false")",
                            const std::string& inController = "Animations/Hands/Rifle")
{
	ReplaceData("templates/Weapons/FPV_Weapon_M16.xml", R"(<Object name="FPV_Weapon_M16" active="false">
		<Animator Controller=")" + inController + R"("/><)" +
	                                                        inAnimator + R"( m_HandsRuntimeAnimatorController=")" +
	                                                        inController + R"("/>
		<WeaponController m_WeaponID="M16"/>)" + inComponents +
	                                                        R"(<ShooterSpring/>
		<Object name="Sound"><AudioSource/></Object>
		<Object name="Weapon"><Object name="Muzzle"/></Object>
	</Object>)");
}
