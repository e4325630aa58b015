#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <string>
#include <vector>

enum class PlayFabCharacterBuildSyncResult : int
{
	UNKNOWN = 0,
	SUCCESS = 1,
	FAIL = 2,
	TOKEN_MISMATCH = 3, // unexpected number of items
	BUILD_KEY_NOT_PRESENT = 4
};

// Item names by side.
struct CharacterBuild
{
	std::vector<std::string> m_Heister;
	std::vector<std::string> m_Enforcer;
};

struct CharacterBuildList
{
	std::vector<CharacterBuild> m_Builds;
	PlayFabCharacterBuildSyncResult m_OperationResult = PlayFabCharacterBuildSyncResult::UNKNOWN;
};

// Stores the builds of the older loadout screen on the backend, as one comma-separated text: for each build the items
// of the police, then those of the heisters. Matches use the loadouts of `PlayerLoadouts`.
class PlayFabCharacterBuildSync final : public engine::Component
{
public:
	using List = std::shared_ptr<CharacterBuildList>;

	// Leaves the builds unchanged if the stored number of items does not match.
	static engine::Task GetCharacterBuildTask(List ioResult, int inNumberOfBuilds, int inNumberOfItemsPerBuild,
	                                          std::string inPlayFabId);
	static engine::Task UpdateCharacterBuildTask(List ioBuildList, std::string inPlayFabId);
};
