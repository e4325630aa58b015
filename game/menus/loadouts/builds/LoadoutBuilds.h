#pragma once

#include "engine/core/Component.h"
#include "game/backend/player/PlayFabCharacterBuildSync.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/characters/LoadoutBuildTables.h"

#include <vector>

// The player's builds as the older loadout screen edits them: four for each side, kept as one text at the backend. Who
// has none there gets the same as everybody.
class LoadoutBuilds final : public engine::Component, public LoadoutBuildTables
{
public:
	// For reading and for editing; an edit replaces a side's whole list of items and then saves. Its builds are none
	// until they have come.
	const PlayFabCharacterBuildSync::List& BuildList() const { return m_CharacterBuildList; }
	bool IsBuildLoaded() const { return m_IsBuildLoaded; }
	// The same as matches use them: the heisters' at 0 to 3, then the police's.
	static const std::vector<ClassBuild>& ClassBuilds() { return m_ClassBuilds; }

	// Asks again and again until the backend answers.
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
