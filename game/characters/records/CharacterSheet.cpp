#include "game/characters/records/CharacterSheet.h"

#include "engine/core/EnumNames.h"
#include "engine/core/SceneObject.h"
#include "game/characters/records/PlayerData.h"
#include "game/defs/abilities/Ability.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/abilities/AbilityManager.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/items/ArmorItemDescription.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponDataHolder.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/defs/weapons/WeaponUpgradeDescription.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace
{

using PlayerDefs::PlayerCharacter;
using WeaponDefs::WeaponID;

__attribute__((format(printf, 2, 3))) void Add(std::string& outText, const char* inFormat, ...)
{
	char line[512];
	va_list arguments;
	va_start(arguments, inFormat);
	std::vsnprintf(line, sizeof(line), inFormat, arguments);
	va_end(arguments);
	outText += line;
}

// What a reload makes of an empty magazine; tried on a twin, since the weapon is somebody's own.
void AddReload(std::string& outText, const WeaponItem& inWeapon, const std::string& inUpgrades)
{
	const std::shared_ptr<WeaponItem> twin =
	    ItemFactory::Weapons::CreateWeapon(inWeapon.WeaponID, inWeapon.Level(), inUpgrades, 0);
	twin->SetAmmoCount(0);
	twin->SetTotalAmmoCount(inWeapon.TotalAmmoCount());
	twin->ReloadWeapon(0);
	Add(outText, ", once reloaded %d + %d", twin->AmmoCount(), twin->TotalAmmoCount());
}

void AddWeapon(std::string& outText, const WeaponItem& inWeapon)
{
	outText += "  " + inWeapon.WeaponDescription()->LocalizedName() + ", level " + std::to_string(inWeapon.Level());
	std::string upgrades;
	for (int slot = 0; slot < WeaponItem::UPGRADE_SLOTS; ++slot)
	{
		if (const auto upgrade = inWeapon.GetWeaponUpgrade(slot))
		{
			outText += (upgrades.empty() ? " with " : ", ") + upgrade->LocalizedName();
			upgrades += (upgrades.empty() ? "" : ",") + upgrade->Guid();
		}
	}
	const WeaponItemDescription& plain = *inWeapon.WeaponDescription();
	Add(outText, "\n    damage %.1f", static_cast<double>(inWeapon.DamageMax));
	if (inWeapon.Pellets > 1)
	{
		Add(outText, " x %d", inWeapon.Pellets);
	}
	Add(outText, " up to %.0f m, %.1f from %.0f m (plain %.0f, %.0f), head x %.1f\n",
	    static_cast<double>(inWeapon.FalloffMin), static_cast<double>(inWeapon.DamageMin),
	    static_cast<double>(inWeapon.FalloffMax), static_cast<double>(plain.m_DamageMax),
	    static_cast<double>(plain.m_DamageMin), static_cast<double>(inWeapon.HeadshotMult));
	Add(outText, "    rounds %d + %d (plain %d + %d)", inWeapon.AmmoCount(), inWeapon.TotalAmmoCount(),
	    plain.m_MagazineCapacity, plain.m_MaxAmmoCapacity);
	AddReload(outText, inWeapon, upgrades);
	if (inWeapon.Category == WeaponDefs::WeaponSlot::Explosive)
	{
		Add(outText, ", fuse %.0f s\n", static_cast<double>(inWeapon.RoundsPerMinute));
		return;
	}
	Add(outText, ", %.0f a minute (plain %d), reload %.1f s, accuracy %.2f (plain %.2f)%s\n",
	    static_cast<double>(inWeapon.RoundsPerMinute), plain.m_RPM, static_cast<double>(inWeapon.ReloadTime),
	    static_cast<double>(inWeapon.AccuracyModifier), static_cast<double>(plain.m_AccuracyMultiplier),
	    inWeapon.HasSilencer ? ", silenced" : "");
}

void AddAbilities(std::string& outText, const PlayerData& inPlayer)
{
	static const Abilities::AbilityManager abilities;
	if (const Ability* ability = abilities.GetAbility(inPlayer.Ability()))
	{
		outText += "  Ability: " + ability->LocalizedName() + " (";
		for (const auto& [label, text] : ability->LocalizedData())
		{
			outText += label + " " + text + ", ";
		}
		outText.replace(outText.size() - 2, 2, ")\n    " + ability->LocalizedDescription() + "\n");
	}
	if (const auto passive = AbilityDefs::GetPassiveAbilityInfo(inPlayer.CurrentCharacter()))
	{
		Add(outText, "  Always: %s %.0f %%\n", std::string(engine::EnumName(passive->m_Type)).c_str(),
		    static_cast<double>(passive->m_Value));
	}
}

// One for each place, of those whose lists name the weapon.
std::string FittingUpgrades(WeaponID inWeapon)
{
	std::array<std::string, WeaponItem::UPGRADE_SLOTS> chosen;
	for (const auto& [guid, upgrade] : ItemFactory::Weapons::GetWeaponUpgradeDescriptions())
	{
		const std::vector<WeaponID>& weapons = upgrade->m_WhiteList;
		const auto slot = static_cast<std::size_t>(upgrade->m_Slot);
		if (slot < chosen.size() && std::find(weapons.begin(), weapons.end(), inWeapon) != weapons.end())
		{
			// The register has no order of its own.
			chosen[slot] = chosen[slot].empty() ? guid : std::min(chosen[slot], guid);
		}
	}
	std::string list;
	for (const std::string& guid : chosen)
	{
		list += guid.empty() ? "" : (list.empty() ? "" : ",") + guid;
	}
	return list;
}

void Arm(PlayerData_Wrapper& outPlayer, PlayerCharacter inCharacter, AbilityType inAbility)
{
	std::vector<WeaponDataHolder> weapons;
	for (const WeaponID weapon :
	     {PlayerDefs::GetWeaponForCharacter(inCharacter), WeaponID::Glock, WeaponID::FragGrenade})
	{
		weapons.emplace_back(weapon, std::int16_t(1), FittingUpgrades(weapon), std::int16_t(0), std::int16_t(0), 0.0f);
	}
	outPlayer.CreateInventory(inCharacter, weapons, PlayerDefs::GetMaskForCharacter(inCharacter), inAbility,
	                          {1, 1, 1, 1, 1, 1, 1}, nullptr);
}

} // namespace

std::string CharacterSheet::Write(const PlayerData& inPlayer, ArmorDefs::ArmorID inArmor)
{
	std::string text = PlayerDefs::GetName(inPlayer.CurrentCharacter()) + ", level " +
	                   std::to_string(inPlayer.CurrentCharacterLevel()) + ", " +
	                   MaskDefs::GetName(inPlayer.CurrentMask()) + "\n";
	const std::shared_ptr<ArmorItemDescription> armor = ItemFactory::Armors::GetArmorDescription(inArmor);
	Add(text, "  %s: %.0f points, speed x %.2f\n", armor->LocalizedName().c_str(),
	    static_cast<double>(armor->m_ArmorMax), static_cast<double>(armor->m_Speed));
	for (const auto slot : {WeaponDefs::WeaponSlot::Big, WeaponDefs::WeaponSlot::Small, WeaponDefs::WeaponSlot::Special,
	                        WeaponDefs::WeaponSlot::Explosive})
	{
		if (const std::shared_ptr<WeaponItem>& weapon = inPlayer.CharacterInventory()->GetWeaponSlot(slot)->Weapon())
		{
			AddWeapon(text, *weapon);
		}
	}
	AddAbilities(text, inPlayer);
	return text;
}

std::string CharacterSheet::WriteAll()
{
	std::string text;
	const auto write = [&](const std::vector<PlayerCharacter>& inCharacters,
	                       const std::vector<AbilityType>& inAbilities,
	                       const std::vector<ArmorDefs::ArmorID>& inArmors) {
		for (std::size_t i = 0; i < inCharacters.size(); ++i)
		{
			engine::SceneObject& object = engine::SceneObject::Create("Character");
			auto& player = object.AddComponent<PlayerData_Wrapper>();
			Arm(player, inCharacters[i], inAbilities[i % inAbilities.size()]);
			text += Write(player, inArmors[i % inArmors.size()]) + "\n";
			object.Destroy();
		}
	};
	write(PlayerDefs::CharacterListHeisters(), AbilityDefs::AbilityListHeisters(), ArmorDefs::ArmorListHeisters());
	write(PlayerDefs::CharacterListCops(), AbilityDefs::AbilityListCops(), ArmorDefs::ArmorListCops());
	return text;
}
