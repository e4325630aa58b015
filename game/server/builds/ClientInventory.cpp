#include "game/server/builds/ClientInventory.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace
{

template <class Id>
void ReadId(const std::string& inName, Id& outId)
{
	const std::optional<Id> id = engine::EnumFromName<Id>(inName);
	if (!id)
	{
		throw std::invalid_argument("'" + inName + "' is not a " + std::string(engine::EnumTypeName<Id>()));
	}
	outId = *id;
}

// An unknown name ends the parsing.
void ReadIds(const LoadoutBuildTables::ItemNames& inNames, ClassBuild& outBuild)
{
	try
	{
		ReadId(inNames[0], outBuild.PlayerCharacter);
		if (outBuild.IsLocked)
		{
			return;
		}
		ReadId(inNames[1], outBuild.MaskID);
		ReadId(inNames[2], outBuild.ThrowableID);
		ReadId(inNames[3], outBuild.ArmorID);
		ReadId(inNames[4], outBuild.PrimaryID);
		ReadId(inNames[5], outBuild.SecondaryID);
		ReadId(inNames[6], outBuild.AbilityType);
	}
	catch (const std::exception& error)
	{
		engine::Log::Error("Invalid stored build: {}", error.what());
	}
}

} // namespace

engine::Task ClientInventory::GetClientData(engine::Ref<engine::Component>, std::string inPlayFabId,
                                            std::shared_ptr<PlayerDataHolder> outData)
{
	outData->IsValid = false;
	if (GameDefs::GameMode::IsTutorial())
	{
		ParseBuilds(outData->ClassBuilds, LoadoutBuildTables::HEISTER_BUILDS_TUTORIAL);
		ParseBuilds(outData->ClassBuilds, LoadoutBuildTables::ENFORCER_BUILDS_TUTORIAL);
		outData->IsValid = true;
		co_return;
	}
	const auto stored = std::make_shared<PlayFabGetPlayerLoadouts>();
	co_await PlayFabServerPlayerData::GetPlayerLoadoutsServer(stored, std::move(inPlayFabId));
	if (stored->m_IsSuccessful && stored->m_LoadoutsData.size() == 2 * NumberOfBuilds)
	{
		for (const LoadoutData& loadout : stored->m_LoadoutsData)
		{
			ParseBuild(loadout, outData->ClassBuilds);
		}
		outData->RankID = stored->RankID;
		outData->ACVP = stored->ACVP;
		outData->AccumulatedVictories = stored->AccumulatedVictories;
	}
	else
	{
		SetFakeBuilds(outData->ClassBuilds);
		for (ClassBuild& build : outData->ClassBuilds)
		{
			build.PrimaryID = GunOfAll.value_or(build.PrimaryID);
		}
	}
	outData->IsValid = true;
}

void ClientInventory::SetFakeBuilds(ClassBuilds& outBuilds)
{
	ParseBuilds(outBuilds, LoadoutBuildTables::HEISTER_BUILDS);
	ParseBuilds(outBuilds, LoadoutBuildTables::ENFORCER_BUILDS);
}

void ClientInventory::ParseBuilds(ClassBuilds& outBuilds, const LoadoutBuildTables::Builds& inTable)
{
	for (const LoadoutBuildTables::ItemNames& names : inTable)
	{
		ParseBuild(names, outBuilds);
	}
}

void ClientInventory::ParseBuild(const LoadoutBuildTables::ItemNames& inNames, ClassBuilds& outBuilds)
{
	ClassBuild build;
	ReadIds(inNames, build);
	build.Levels.fill(1);
	AssignCompetitionLevels(build);
	outBuilds.push_back(build);
}

void ClientInventory::ParseBuild(const LoadoutData& inLoadout, ClassBuilds& outBuilds)
{
	ClassBuild build;
	build.IsLocked = !inLoadout.Mask;
	const std::array items{inLoadout.Character ? &inLoadout.Character : &inLoadout.Char,
	                       &inLoadout.Mask,
	                       &inLoadout.Throw,
	                       &inLoadout.Armor,
	                       &inLoadout.Primary,
	                       &inLoadout.Secondary,
	                       &inLoadout.Ability};
	LoadoutBuildTables::ItemNames names;
	for (std::size_t i = 0; i < (build.IsLocked ? 1 : items.size()); ++i)
	{
		const LoadoutItem item = items[i]->value_or(LoadoutItem());
		names[i] = item.CatalogItem;
		build.Levels[i] = item.Lvl;
	}
	ReadIds(names, build);
	build.SkinIDs = {inLoadout.PoseID, 0, 0, inLoadout.ArmorSkin, inLoadout.PrimarySkin, inLoadout.SecondarySkin, 0};
	AssignCompetitionLevels(build);
	outBuilds.push_back(build);
}

void ClientInventory::PrepareOldLoadoutsData(std::vector<LoadoutData>& outHeisters, std::vector<LoadoutData>& outCops,
                                             const std::vector<LoadoutData>& inLoadouts)
{
	outHeisters.clear();
	outCops.clear();
	for (const auto& [name, token] : PfGameData::TokensData)
	{
		if (token->Category != Category::Character)
		{
			continue;
		}
		const auto stored =
		    std::find_if(inLoadouts.begin(), inLoadouts.end(), [character = name](const LoadoutData& inLoadout) {
			    return inLoadout.Character && inLoadout.Character->Name == character;
		    });
		LoadoutData loadout;
		if (stored != inLoadouts.end())
		{
			loadout = *stored;
		}
		else
		{
			LoadoutBuildData alone;
			alone.Character = name;
			PfPlayerData::ConvertBuildDataIntoLoadoutData(alone, loadout);
		}
		(token->Group == Group::Heister ? outHeisters : outCops).push_back(std::move(loadout));
	}
}
