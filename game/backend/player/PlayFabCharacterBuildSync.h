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
	TOKEN_MISMATCH = 3, // another number of items
	BUILD_KEY_NOT_PRESENT = 4
};

// The items' names for each side.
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

// Keeps the player's builds as one text at the backend: of each build the police's items, then the heisters', every one
// followed by a comma.
class PlayFabCharacterBuildSync final : public engine::Component
{
public:
	using List = std::shared_ptr<CharacterBuildList>;

	// The builds stay as they are unless the text fits.
	static engine::Task GetCharacterBuildTask(List ioResult, int inNumberOfBuilds, int inNumberOfItemsPerBuild,
	                                          std::string inPlayFabId);
	static engine::Task UpdateCharacterBuildTask(List ioBuildList, std::string inPlayFabId);
};
