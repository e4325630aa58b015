#include "apps/scripted/MapErrors.h"

#include "engine/core/Scene.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/Van.h"
#include "game/match/respawn/PlayerRespawnPoint.h"

#include <fmt/format.h>

#include <algorithm>

std::vector<std::string> FindMapErrors()
{
	const engine::NavigationMesh* const mesh = engine::Navigation::Mesh();
	if (mesh == nullptr)
	{
		return {}; // LevelNavigation has logged it
	}
	std::vector<std::string> errors;
	const auto report = [&](const char* inProblem, const engine::SceneObject& inObject) {
		const engine::Vector3 place = inObject.Position();
		errors.push_back(
		    fmt::format("{} {} at {:.1f} {:.1f} {:.1f}", inProblem, inObject.Name(), place.X, place.Y, place.Z));
	};

	for (const PlayerRespawnPoint* point : engine::FindComponents<PlayerRespawnPoint>(true))
	{
		if (!mesh->FindStart(point->Holder().Position(), {0.2f, 0.5f, 0.2f}))
		{
			report("bots can't walk from the spawn point", point->Holder());
		}
	}

	int vaults = 0;
	int safes = 0;
	for (const Drill* drill : engine::FindComponents<Drill>(true))
	{
		vaults += drill->Difficulty() == Drill::DrillDifficulty::Premium ? 1 : 0;
		safes += drill->Difficulty() == Drill::DrillDifficulty::Standard ? 1 : 0;
		if (drill->Vault() == nullptr)
		{
			report("there is no safe for the drill", drill->Holder());
		}
		else if (!mesh->FindNearest(drill->Holder().Position(), {1.0f, 0.5f, 1.0f}))
		{
			report("bots can't walk to the safe", *drill->Holder().Parent());
		}
	}
	if (vaults < 1 || safes < 2)
	{
		errors.push_back(fmt::format("a match needs a vault and two safes, but there are {} and {}", vaults, safes));
	}
	if (engine::FindComponents<Van>(true).empty())
	{
		errors.emplace_back("there is no van for the loot");
	}
	return errors;
}
