// The builds of bots.

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/server/builds/ClientInventory.h"
#include "game/server/roster/ClientManager.h"

#include <algorithm>
#include <array>
#include <iterator>

using MultiplayerDefs::Side;
using WeaponDefs::WeaponID;

namespace
{

template <class Id>
std::string NameOf(Id inItem)
{
	return std::string(engine::EnumName(inItem));
}

// Returns the items that fulfil the condition, or all items if there would be nothing left.
template <class Id, class Condition>
std::vector<Id> Filter(const std::vector<Id>& inItems, const char* inBy, Condition inCondition)
{
	std::vector<Id> found;
	std::copy_if(inItems.begin(), inItems.end(), std::back_inserter(found),
	             [&](Id inItem) { return inCondition(NameOf(inItem)); });
	if (found.empty())
	{
		engine::Log::Error("No Items remained after Filter by " + std::string(inBy) + " ");
		return inItems;
	}
	return found;
}

template <class Id>
std::vector<Id> FilterByRarity(const std::vector<Id>& inItems, const std::vector<Rarity>& inAllowed)
{
	return Filter(inItems, "Rarity", [&](const std::string& inName) {
		return std::find(inAllowed.begin(), inAllowed.end(), PfGameData::GetRarity(inName)) != inAllowed.end();
	});
}

template <class Id>
std::vector<Id> FilterInactiveTokens(const std::vector<Id>& inItems)
{
	// Without a catalogue all items are allowed.
	return PfGameData::TokensData.IsEmpty() ? inItems : Filter(inItems, "Tokens", [](const std::string& inName) {
		return PfGameData::GetTokensData(inName) != nullptr;
	});
}

template <class Id>
Id Draw(const std::vector<Id>& inItems)
{
	return inItems[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(inItems.size())))];
}

template <class Id>
const std::vector<Id>& ListOf(Side inSide, const std::vector<Id>& inCops, const std::vector<Id>& inHeisters,
                              const std::vector<Id>& inAll)
{
	if (inSide == Side::SideBlue)
	{
		return inCops;
	}
	return inSide == Side::SideRed ? inHeisters : inAll;
}

// Removes weapons that bots can't handle: sniper rifles, and a gun with two shells that needs precise aim at close
// range.
void EraseDifficult(std::vector<WeaponID>& ioWeapons)
{
	std::erase_if(ioWeapons, [](WeaponID inWeapon) {
		return WeaponDefs::CanWeaponAim(inWeapon) || inWeapon == WeaponID::Volkov10G;
	});
}

// Also without the weapons of the heavy unit.
std::vector<WeaponID> GetPrimaryList()
{
	std::vector<WeaponID> weapons = WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Big);
	EraseDifficult(weapons);
	std::erase_if(weapons, WeaponDefs::IsHeavyUnitsWeapon);
	return weapons;
}

// In the order of `ClassBuild::Levels`.
std::array<std::string, ClassBuild::SLOT_COUNT> ItemNames(const ClassBuild& inBuild)
{
	return {NameOf(inBuild.PlayerCharacter), NameOf(inBuild.MaskID),    NameOf(inBuild.ThrowableID),
	        NameOf(inBuild.ArmorID),         NameOf(inBuild.PrimaryID), NameOf(inBuild.SecondaryID),
	        NameOf(inBuild.AbilityType)};
}

} // namespace

ClassBuild ClientInventory::GetRandomClassBuild(Side inSide)
{
	const int level = std::max(ClientManager::ReferenceLevel(), LeastReferenceLevel);
	const Rarities allowed = LevelStats::GetRarityList(level);
	ClassBuild build;
	build.PlayerCharacter = Draw(
	    FilterInactiveTokens(FilterByRarity(ListOf(inSide, PlayerDefs::CharacterListCops(),
	                                               PlayerDefs::CharacterListHeisters(), PlayerDefs::CharacterList()),
	                                        allowed)));
	build.MaskID = Draw(FilterByRarity(
	    ListOf(inSide, MaskDefs::MaskListCops(), MaskDefs::MaskListHeisters(), MaskDefs::MaskList()), allowed));
	build.ThrowableID = Draw(FilterInactiveTokens(
	    FilterByRarity(WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Explosive), allowed)));
	// Police armour has the same names.
	build.ArmorID = Draw(FilterInactiveTokens(FilterByRarity(ArmorDefs::ArmorListHeisters(), allowed)));
	build.PrimaryID = Draw(FilterByRarity(GetPrimaryList(), allowed));
	build.SecondaryID = Draw(FilterByRarity(WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Small), allowed));
	build.AbilityType = Draw(FilterByRarity(
	    ListOf(inSide, AbilityDefs::AbilityListCops(), AbilityDefs::AbilityListHeisters(), AbilityDefs::AbilityList()),
	    allowed));
	AssignLoadout(build, allowed);
	build.PrimaryID = GunOfAll.value_or(build.PrimaryID);
	AssignRandomLevels(build, level);
	AssignCompetitionLevels(build);
	return build;
}

ClientInventory::ClassBuilds ClientInventory::GenerateRandomClassBuilds(Side inSide, int inCount)
{
	const bool isPolice = inSide == Side::SideBlue;
	std::vector<WeaponID> primaries = WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Big);
	std::erase_if(primaries, [](WeaponID inWeapon) {
		return inWeapon == WeaponID::Kestrel77 || WeaponDefs::IsHeavyUnitsWeapon(inWeapon);
	});
	std::vector<ArmorDefs::ArmorID> armors;
	ClassBuilds builds(static_cast<std::size_t>(inCount));
	for (ClassBuild& build : builds)
	{
		// Draw without replacement until all are used.
		armors = armors.empty() ? ArmorDefs::ArmorListHeisters() : armors;
		build.PlayerCharacter = Draw(isPolice ? PlayerDefs::CharacterListCops() : PlayerDefs::CharacterListHeisters());
		build.MaskID = Draw(isPolice ? MaskDefs::MaskListCops() : MaskDefs::MaskListHeisters());
		build.ThrowableID = Draw(WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Explosive));
		build.ArmorID = Draw(armors);
		std::erase(armors, build.ArmorID);
		build.PrimaryID = Draw(primaries);
		build.SecondaryID = Draw(WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Small));
		build.AbilityType = Draw(isPolice ? AbilityDefs::AbilityListCops() : AbilityDefs::AbilityListHeisters());
	}
	return builds;
}

void ClientInventory::AssignLoadout(ClassBuild& outBuild, const Rarities& inAllowed)
{
	const TokenDataPtr character = PfGameData::GetTokensData(NameOf(outBuild.PlayerCharacter));
	if (character == nullptr)
	{
		return;
	}
	const auto assign = [](const std::string& inName, auto& outId) {
		const TokenDataPtr token = PfGameData::GetTokensData(inName);
		outId = token != nullptr
		            ? engine::EnumFromName<std::remove_cvref_t<decltype(outId)>>(token->ItemID).value_or(outId)
		            : outId;
	};
	assign(character->Mask, outBuild.MaskID);
	assign(character->Ability, outBuild.AbilityType);
	outBuild.PrimaryID = GetWeaponID(character->Primary, inAllowed);
	outBuild.SecondaryID = GetWeaponID(character->Secondary, inAllowed);
}

WeaponID ClientInventory::GetWeaponID(const std::vector<std::string>& inNames, const Rarities& inAllowed)
{
	std::vector<WeaponID> weapons;
	for (const std::string& name : inNames)
	{
		const TokenDataPtr* token = PfGameData::TokensData.Find(name);
		if (token == nullptr)
		{
			engine::Log::Error("------ No key for item: " + name);
		}
		else if (const auto weapon = engine::EnumFromName<WeaponID>((*token)->ItemID))
		{
			weapons.push_back(*weapon);
		}
	}
	EraseDifficult(weapons);
	return weapons.empty() ? WeaponID::M16 : Draw(FilterByRarity(weapons, inAllowed));
}

void ClientInventory::AssignRandomLevels(ClassBuild& outBuild, int inReferenceLevel)
{
	const auto names = ItemNames(outBuild);
	for (std::size_t i = 0; i < names.size(); ++i)
	{
		const int level = engine::Random::Range(PfGameData::GetLevelLow(inReferenceLevel),
		                                        PfGameData::GetLevelHigh(inReferenceLevel) + 1);
		outBuild.Levels[i] = LevelStats::CheckAndGetMaxLevel(level, PfGameData::GetRarity(names[i]));
	}
}

void ClientInventory::AssignCompetitionLevels(ClassBuild& outBuild)
{
	if (GameDefs::GameMode::ModeType() != GameDefs::GameMode::GameModeType::Regular)
	{
		return;
	}
	const auto names = ItemNames(outBuild);
	for (std::size_t i = 0; i < names.size(); ++i)
	{
		// Empty slots have no rarity.
		if (names[i] != "Error" && names[i] != "Unknown")
		{
			outBuild.Levels[i] =
			    LevelStats::CheckAndGetCompetitionLevel(outBuild.Levels[i], PfGameData::GetRarity(names[i]));
		}
	}
}
