#include "game/server/builds/ClientInventory.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/backend/player/LoadoutData.h"
#include "game/defs/match/GameMode.h"
#include "game/server/roster/PlayerDataHolder.h"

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

// A name that nothing has ends the reading.
void ReadIds(const LoadoutBuilds::ItemNames& inNames, ClassBuild& outBuild)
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
		engine::Log::Exception("ClientInventory", error);
	}
}

} // namespace

engine::Task ClientInventory::GetClientData(engine::Ref<engine::Component>, std::string,
                                            std::shared_ptr<PlayerDataHolder> outData)
{
	outData->IsValid = false;
	if (GameDefs::GameMode::IsTutorial())
	{
		ParseBuilds(outData->ClassBuilds, LoadoutBuilds::HEISTER_BUILDS_TUTORIAL);
		ParseBuilds(outData->ClassBuilds, LoadoutBuilds::ENFORCER_BUILDS_TUTORIAL);
	}
	else
	{
		SetFakeBuilds(outData->ClassBuilds);
	}
	outData->IsValid = true;
	co_return;
}

void ClientInventory::SetFakeBuilds(ClassBuilds& outBuilds)
{
	ParseBuilds(outBuilds, LoadoutBuilds::HEISTER_BUILDS);
	ParseBuilds(outBuilds, LoadoutBuilds::ENFORCER_BUILDS);
}

void ClientInventory::ParseBuilds(ClassBuilds& outBuilds, const LoadoutBuilds::Builds& inTable)
{
	for (const LoadoutBuilds::ItemNames& names : inTable)
	{
		ParseBuild(names, outBuilds);
	}
}

void ClientInventory::ParseBuild(const LoadoutBuilds::ItemNames& inNames, ClassBuilds& outBuilds)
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
	LoadoutBuilds::ItemNames names;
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
