#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/characters/LoadoutBuildTables.h"
#include "unused/backend/player/PlayFabCharacterBuildSync.h"

#include <vector>

// The player's builds for the older loadout screen: four per side, stored as one text at the backend. Players who have
// none there get the default builds.
class LoadoutBuilds final : public engine::Component, public LoadoutBuildTables
{
public:
	// For reading and editing. To edit, replace the whole item list of a side, then call SaveBuild. Contains no builds
	// until they are loaded.
	const PlayFabCharacterBuildSync::List& BuildList() const { return m_CharacterBuildList; }
	bool IsBuildLoaded() const { return m_IsBuildLoaded; }
	// The player's builds in the format of matches: heisters at 0 to 3, then the police.
	static const std::vector<ClassBuild>& ClassBuilds() { return m_ClassBuilds; }

	// Retries until the backend responds.
	engine::Task LoadBuild();
	void SaveBuild();
	void PrepareClassBuilds() const;
	static void CreateNewBuilds(CharacterBuildList& outBuildList);

	void HandleCreated() override;

private:
	PlayFabCharacterBuildSync::List m_CharacterBuildList = std::make_shared<CharacterBuildList>();
	static inline std::vector<ClassBuild> m_ClassBuilds;
	bool m_IsLoadingBuild = false;
	bool m_IsBuildLoaded = false;
};
