/*
 * Fills a player's data with builds from fixed tables of names, one set for the tutorial and one
 * for other modes. Each row passes through ParseBuild, which turns its names into ids and appends
 * one build.
 */
#include "game/server/ClientInventory.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/match/GameMode.h"
#include "game/server/PlayerDataHolder.h"

#include <stdexcept>

namespace
{

template <class Id>
void ReadId(const std::string& inName, Id& outId)
{
	// outId is written only on success, so an unknown name leaves it as it was.
	const std::optional<Id> id = engine::EnumFromName<Id>(inName);
	if (!id)
	{
		throw std::invalid_argument("'" + inName + "' is not a " + std::string(engine::EnumTypeName<Id>()));
	}
	outId = *id;
}

} // namespace

engine::Task ClientInventory::GetClientData(engine::Ref<engine::Component>, std::string,
                                            std::shared_ptr<PlayerDataHolder> outData)
{
	// Stays false until all builds are in place, so the flag tells a reader when they are
	// complete.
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
	try
	{
		// The names have the order of ClassBuild::LevelIndices. The first bad one ends the
		// reading: if the armor fails, the ids from armor to ability keep their zero values, and
		// the build is still appended.
		ReadId(inNames[0], build.PlayerCharacter);
		ReadId(inNames[1], build.MaskID);
		ReadId(inNames[2], build.ThrowableID);
		ReadId(inNames[3], build.ArmorID);
		ReadId(inNames[4], build.PrimaryID);
		ReadId(inNames[5], build.SecondaryID);
		ReadId(inNames[6], build.AbilityType);
	}
	catch (const std::exception& error)
	{
		engine::Log::Exception("ClientInventory", error);
	}
	build.Levels.fill(1);
	AssignCompetitionLevels(build);
	outBuilds.push_back(build);
}
