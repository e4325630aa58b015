#include "game/hud/status/AmmunitionTexts.h"

#include "game/defs/match/ColorDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"

#include <cstdio>

using WeaponDefs::WeaponID;

namespace
{

constexpr engine::Color MANY_LEFT{1.0f, 1.0f, 1.0f, 1.0f};
constexpr engine::Color FEW_LEFT = ColorDefs::HeisterRedLight;
constexpr float LITTLE = 0.1f; // fraction of MaxAmmo
constexpr float SCARCE = 0.25f;
// More than any player carries: the weapon has unlimited ammo.
constexpr int LARGEST_RESERVE = 3276;

} // namespace

bool AmmunitionTexts::IsSpecial(const WeaponItem& inWeapon)
{
	return inWeapon.WeaponID == WeaponID::Error || inWeapon.WeaponID == WeaponID::Mask ||
	       WeaponDefs::GetWeaponClass(inWeapon.WeaponID) == WeaponDefs::WeaponClass::Explosive;
}

engine::Color AmmunitionTexts::Color(const WeaponItem* inWeapon)
{
	if (inWeapon == nullptr || inWeapon->WeaponID == WeaponID::Mask)
	{
		return MANY_LEFT;
	}
	const auto total = static_cast<float>(inWeapon->RoundsLeft());
	const auto most = static_cast<float>(inWeapon->MaxAmmo);
	return total <= LITTLE * most ? FEW_LEFT : total <= SCARCE * most ? ColorDefs::HUDYellow : MANY_LEFT;
}

std::string AmmunitionTexts::Magazine(int inCount, const engine::Color& inColor)
{
	const auto bytes = inColor.ToBytes();
	const char* zeros = inCount < 10 ? "00" : inCount < 100 ? "0" : "";
	char text[96];
	std::snprintf(text, sizeof(text), "<color=#%02X%02X%02X80>%s</color><color=#%02X%02X%02Xff>%d</color>", bytes[0],
	              bytes[1], bytes[2], zeros, bytes[0], bytes[1], bytes[2], inCount);
	return text;
}

std::string AmmunitionTexts::Reserve(const WeaponItem& inWeapon)
{
	const bool isEndless = WeaponDefs::GetWeaponSlot(inWeapon.WeaponID) == WeaponDefs::WeaponSlot::Small ||
	                       inWeapon.TotalAmmoCount() > LARGEST_RESERVE;
	return isEndless ? "\u221e" : ThreeDigits(inWeapon.TotalAmmoCount());
}

std::string AmmunitionTexts::ThreeDigits(int inCount)
{
	char text[16];
	std::snprintf(text, sizeof(text), "%03d", inCount);
	return text;
}
