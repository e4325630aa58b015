/*
 * Works out the player's favourite equipment for the statistics grid. FillStandardBuilds draws one
 * of the player's own builds per side at random and keeps them in m_StandardClassBuilds, heister
 * at index 0 and cop at index 1. SetUpFavorites reads use counts from the statistics document and
 * takes the most used item of each kind, with those standard builds as the fallback, so it does
 * nothing until they exist. Both write their results to ProfileStatistics::Current(), from where
 * the grid takes the names for its rows.
 */
#include "game/menus/profile/PlayerProfileStatsGrid.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Unicode.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/TextValues.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/menus/format/MenuTexts.h"
#include "game/server/builds/ClientInventory.h"

#include <algorithm>
#include <cmath>

using engine::Log;

namespace
{

// Returns std::nullopt if the document has no such object.
std::optional<PlayerProfileStatsGrid::UseCounts> ReadCounts(const Json& inDocument, const char* inField)
{
	const Json* field = inDocument.Find(inField);
	const Json::Object* members = field != nullptr ? field->As<Json::Object>() : nullptr;
	if (members == nullptr)
	{
		return {};
	}
	PlayerProfileStatsGrid::UseCounts counts;
	for (const JsonMember& member : *members)
	{
		int id = 0;
		// The document's keys are item IDs written as text. Keys that aren't integers are skipped,
		// so one odd entry doesn't spoil the rest.
		if (DataParsing::ParseInt(member.Name, id))
		{
			// A value that isn't a number counts as 0, which MostUsed then ignores.
			counts[id] = static_cast<int>(std::nearbyint(member.Value.Number().value_or(0.0)));
		}
	}
	return counts;
}

template <class Id>
bool Contains(const std::vector<Id>& inIds, Id inId)
{
	return std::find(inIds.begin(), inIds.end(), inId) != inIds.end();
}

// Returns the most used ID of a kind, or inOtherwise if none was used.
template <class Id, class IsOfKind>
Id MostUsed(const PlayerProfileStatsGrid::UseCounts& inCounts, IsOfKind inIsOfKind, Id inOtherwise)
{
	Id best = inOtherwise;
	// Starting from 0 with a strict comparison means that items with a count of 0 can't win, and
	// that the first one met wins a tie: counts of 5, 9 and 9, met in that order, give the second
	// item.
	int most = 0;
	for (const auto& [number, count] : inCounts)
	{
		if (const Id id = static_cast<Id>(number); count > most && inIsOfKind(id))
		{
			best = id;
			most = count;
		}
	}
	return best;
}

} // namespace

// --- Default builds, for players without statistics ---

void PlayerProfileStatsGrid::FillStandardBuilds()
{
	if (PfPlayerData::LoadoutBuilds.IsEmpty())
	{
		Log::Error("PfPlayerData.LoadoutBuilds.Count <= 0!!!");
		return;
	}
	std::vector<LoadoutData> heisters;
	std::vector<LoadoutData> cops;
	ConvertBuildDataIntoLoadoutData(heisters, cops);
	Log::Information("heisters.Count == " + std::to_string(heisters.size()) +
	                 ", cops.Count == " + std::to_string(cops.size()));
	// Both sides are required, since later code reads index 0 and index 1 of the standard builds.
	// It also keeps the random draw below from running on an empty list.
	if (heisters.empty() || cops.empty())
	{
		Log::Error(heisters.empty() ? "heisters.Count <= 0!" : "cops.Count <= 0!");
		return;
	}
	// The order matters: the heisters' build must be parsed first, because index 0 is read as the
	// heister's and index 1 as the cop's.
	for (const std::vector<LoadoutData>* builds : {&heisters, &cops})
	{
		// The upper end has to be exclusive, as an index equal to the size would make at() throw.
		const int drawn = engine::Random::Range(0, static_cast<int>(builds->size()));
		ClientInventory::ParseBuild(builds->at(static_cast<std::size_t>(drawn)), m_StandardClassBuilds);
	}
	ProfileStatistics::Current().m_FavoriteHeisterEquip = m_StandardClassBuilds[0];
	ProfileStatistics::Current().m_FavoriteCopEquip = m_StandardClassBuilds[1];
}

void PlayerProfileStatsGrid::ConvertBuildDataIntoLoadoutData(std::vector<LoadoutData>& outHeisters,
                                                             std::vector<LoadoutData>& outCops)
{
	for (const auto& [character, build] : PfPlayerData::LoadoutBuilds)
	{
		// Builds of characters without token data are left out. Any group other than Heister
		// counts as cops.
		if (const TokenDataPtr* token = PfGameData::TokensData.Find(character))
		{
			std::vector<LoadoutData>& side = (*token)->Group == Group::Heister ? outHeisters : outCops;
			// Adds an empty entry and has it filled in place.
			PfPlayerData::ConvertBuildDataIntoLoadoutData(build, side.emplace_back());
		}
	}
}

// --- Favourites from the statistics ---

void PlayerProfileStatsGrid::SetUpFavorites(const Json& inDocument)
{
	const auto heisterWeapons = ReadCounts(inDocument, "FavoriteWeaponHeister");
	// This and copAbilities aren't const, because the heisters' counts are added to them further
	// down.
	auto copWeapons = ReadCounts(inDocument, "FavoriteWeaponEnforcer");
	const auto armors = ReadCounts(inDocument, "FavoriteArmor");
	const auto characters = ReadCounts(inDocument, "FavoriteCharacter");
	const auto heisterAbilities = ReadCounts(inDocument, "FavoriteAbilityHeister");
	auto copAbilities = ReadCounts(inDocument, "FavoriteAbilityEnforcer");
	// All six tables are needed, so a document that lacks one leaves the earlier favourites
	// untouched. The helpers below read the standard builds with at(), which would throw if there
	// were none.
	if (!heisterWeapons || !copWeapons || !armors || !characters || !heisterAbilities || !copAbilities ||
	    m_StandardClassBuilds.empty())
	{
		return;
	}
	using MultiplayerDefs::Side;
	const OfSides<ArmorDefs::ArmorID> armor = SetUpFavoriteArmors(*armors);
	const OfSides<PlayerDefs::PlayerCharacter> character = SetUpFavoriteCharacters(*characters);
	// Builds one side's equipment. Weapons and abilities have a table per side, so the caller
	// passes the right one, whereas armours and characters share a table and were split by side
	// above.
	const auto makeBuild = [&](const UseCounts& inWeapons, const UseCounts& inAbilities, Side inSide) {
		const bool isHeister = inSide == Side::SideRed;
		const FavoriteWeapons weapons = SetUpFavoriteWeapons(inWeapons);
		ClassBuild build;
		build.PlayerCharacter = isHeister ? character.Heister : character.Cop;
		build.PrimaryID = weapons.Primary;
		build.SecondaryID = weapons.Secondary;
		build.ThrowableID = weapons.Throwable;
		build.ArmorID = isHeister ? armor.Heister : armor.Cop;
		build.AbilityType = SetUpFavoriteAbility(inAbilities, inSide);
		// Must follow the assignments, because the levels are looked up by the names of the chosen
		// items.
		SetUpLevels(build);
		return build;
	};
	ProfileStatistics& stats = ProfileStatistics::Current();
	stats.m_FavoriteHeisterEquip = makeBuild(*heisterWeapons, *heisterAbilities, Side::SideRed);
	stats.m_FavoriteCopEquip = makeBuild(*copWeapons, *copAbilities, Side::SideBlue);
	stats.m_FavoriteHeister = engine::ToUpper(PlayerDefs::GetName(character.Heister));
	stats.m_FavoriteCop = engine::ToUpper(PlayerDefs::GetName(character.Cop));

	// From here on copWeapons holds the sum of both sides, so the cop's build has to be made
	// before this. A weapon used 3 times as heister and 5 times as cop now counts 8, which decides
	// the overall favourite.
	SumDictionaries(*heisterWeapons, *copWeapons);
	stats.m_FavoriteWeapon = WeaponDefs::GetName(SetUpFavoriteWeapons(*copWeapons).Primary);
	SumDictionaries(*heisterAbilities, *copAbilities);
	// NoSide falls back on the heister's standard ability if none was used.
	const AbilityType ability = SetUpFavoriteAbility(*copAbilities, Side::NoSide);
	stats.m_FavoriteAbility = engine::ToUpper(NewMenus::Utils::StrItemName(std::string(engine::EnumName(ability))));
}

PlayerProfileStatsGrid::FavoriteWeapons PlayerProfileStatsGrid::SetUpFavoriteWeapons(const UseCounts& inCounts) const
{
	using WeaponDefs::WeaponSlot;
	// Makes a filter for one slot, so that the same counts can be searched three times, once per
	// slot. The results are returned in the order primary, secondary, throwable.
	const auto ofSlot = [](WeaponSlot inSlot) {
		return [inSlot](WeaponDefs::WeaponID inWeapon) { return WeaponDefs::GetWeaponSlot(inWeapon) == inSlot; };
	};
	const ClassBuild& standard = m_StandardClassBuilds.at(0);
	return {MostUsed(inCounts, ofSlot(WeaponSlot::Big), standard.PrimaryID),
	        MostUsed(inCounts, ofSlot(WeaponSlot::Small), standard.SecondaryID),
	        MostUsed(inCounts, ofSlot(WeaponSlot::Explosive), standard.ThrowableID)};
}

PlayerProfileStatsGrid::OfSides<ArmorDefs::ArmorID>
PlayerProfileStatsGrid::SetUpFavoriteArmors(const UseCounts& inCounts) const
{
	// The table doesn't say which side an armour belongs to, so membership in the lists decides
	// it. An ID in neither list is ignored.
	const auto isHeisters = [](ArmorDefs::ArmorID inArmor) {
		return Contains(ArmorDefs::ArmorListHeisters(), inArmor);
	};
	const auto isCops = [](ArmorDefs::ArmorID inArmor) { return Contains(ArmorDefs::ArmorListCops(), inArmor); };
	return {MostUsed(inCounts, isHeisters, m_StandardClassBuilds.at(0).ArmorID),
	        MostUsed(inCounts, isCops, m_StandardClassBuilds.at(1).ArmorID)};
}

PlayerProfileStatsGrid::OfSides<PlayerDefs::PlayerCharacter>
PlayerProfileStatsGrid::SetUpFavoriteCharacters(const UseCounts& inCounts) const
{
	using PlayerDefs::PlayerCharacter;
	// Splits the shared table by character list, as is done for the armours.
	const auto isHeister = [](PlayerCharacter inWho) { return Contains(PlayerDefs::CharacterListHeisters(), inWho); };
	const auto isCop = [](PlayerCharacter inWho) { return Contains(PlayerDefs::CharacterListCops(), inWho); };
	return {MostUsed(inCounts, isHeister, m_StandardClassBuilds.at(0).PlayerCharacter),
	        MostUsed(inCounts, isCop, m_StandardClassBuilds.at(1).PlayerCharacter)};
}

AbilityType PlayerProfileStatsGrid::SetUpFavoriteAbility(const UseCounts& inCounts, MultiplayerDefs::Side inSide) const
{
	// The side only chooses the fallback. The filter accepts any listed ability, so the caller's
	// counts determine whose favourite it is.
	const std::size_t standard = inSide == MultiplayerDefs::Side::SideBlue ? 1 : 0;
	return MostUsed(
	    inCounts, [](AbilityType inAbility) { return Contains(AbilityDefs::AbilityList(), inAbility); },
	    m_StandardClassBuilds.at(standard).AbilityType);
}

void PlayerProfileStatsGrid::SumDictionaries(const UseCounts& inSource, UseCounts& ioTarget)
{
	for (const auto& [id, count] : inSource)
	{
		// An ID that the target lacks starts at 0, so items used by one side alone are kept.
		ioTarget[id] += count;
	}
}

void PlayerProfileStatsGrid::SetUpLevels(ClassBuild& outBuild)
{
	using Slot = ClassBuild::LevelIndices;
	SetUpLevel(outBuild, engine::EnumName(outBuild.PlayerCharacter), Slot::Character);
	SetUpLevel(outBuild, engine::EnumName(outBuild.PrimaryID), Slot::Primary);
	SetUpLevel(outBuild, engine::EnumName(outBuild.SecondaryID), Slot::Secondary);
	// The level of an armour is stored under its card, so the armour's ID is first translated to
	// that card's name.
	SetUpLevel(outBuild, engine::EnumName(ArmorDefs::CardOf(outBuild.ArmorID)), Slot::Armor);
	SetUpLevel(outBuild, engine::EnumName(outBuild.ThrowableID), Slot::Throwable);
	SetUpLevel(outBuild, engine::EnumName(outBuild.AbilityType), Slot::Ability);
}

// Items that the player doesn't own have no level.
void PlayerProfileStatsGrid::SetUpLevel(ClassBuild& outBuild, std::string_view inItemName,
                                        ClassBuild::LevelIndices inSlot)
{
	// Goes from the item's name to its token and from the token's ItemId to the inventory. If
	// either step finds nothing, the slot in Levels keeps the value it had.
	const TokenDataPtr token = PfGameData::GetTokensData(std::string(inItemName));
	const InventoryItem* item = token != nullptr ? PfPlayerData::TokensInventory.Find(token->Token->ItemId) : nullptr;
	if (item != nullptr)
	{
		outBuild.Levels[static_cast<std::size_t>(inSlot)] = item->Level;
	}
}
