/*
 * Loads the player's builds, fills in defaults if there are none, and converts them to the format
 * of matches. LoadBuild starts on creation and repeats the request until it gets a definite
 * result. The converted list is static, so all instances share it and the latest conversion wins.
 */
#include "unused/menus/loadouts/builds/LoadoutBuilds.h"

#include "engine/core/ComponentType.h"
#include "game/server/builds/ClientInventory.h"

#include <algorithm>

using SyncResult = PlayFabCharacterBuildSyncResult;

namespace
{

const engine::Registration<LoadoutBuilds> LOADOUT_BUILDS_REGISTRATION("LoadoutBuilds");

constexpr double SECONDS_BETWEEN_ATTEMPTS = 5.0;

void ParseSide(const std::vector<std::string>& inItems, std::vector<ClassBuild>& outBuilds)
{
	LoadoutBuildTables::ItemNames names;
	// Surplus names are dropped, and missing ones leave their slots as constructed.
	std::copy_n(inItems.begin(), std::min(inItems.size(), names.size()), names.begin());
	ClientInventory::ParseBuild(names, outBuilds);
}

} // namespace

void LoadoutBuilds::HandleCreated()
{
	StartTask(LoadBuild());
}

engine::Task LoadoutBuilds::LoadBuild()
{
	// A second call during loading returns at once, without waiting for the first to finish.
	if (m_IsLoadingBuild)
	{
		co_return;
	}
	m_IsLoadingBuild = true;
	// A new list object: pointers copied from BuildList earlier keep showing the old one.
	m_CharacterBuildList = std::make_shared<CharacterBuildList>();
	while (true)
	{
		co_await PlayFabCharacterBuildSync::GetCharacterBuildTask(m_CharacterBuildList, NumberOfBuilds,
		                                                          NumberOfItemsPerBuild, "");
		const SyncResult result = m_CharacterBuildList->m_OperationResult;
		// Only these two results are retried; any other ends the loop, even with an empty list.
		if (result != SyncResult::UNKNOWN && result != SyncResult::FAIL)
		{
			break;
		}
		co_await engine::Seconds(SECONDS_BETWEEN_ATTEMPTS);
	}
	// The default builds are saved only when the player changes one.
	if (m_CharacterBuildList->m_Builds.empty())
	{
		CreateNewBuilds(*m_CharacterBuildList);
	}
	PrepareClassBuilds();
	// Set after the conversion, so whoever sees it true also finds ClassBuilds filled.
	m_IsBuildLoaded = true;
	m_IsLoadingBuild = false;
}

void LoadoutBuilds::SaveBuild()
{
	StartTask(PlayFabCharacterBuildSync::UpdateCharacterBuildTask(m_CharacterBuildList, ""));
	// Converts the edited list right away, without waiting for the upload to finish.
	PrepareClassBuilds();
}

void LoadoutBuilds::PrepareClassBuilds() const
{
	m_ClassBuilds.clear();
	for (const CharacterBuild& build : m_CharacterBuildList->m_Builds)
	{
		ParseSide(build.m_Heister, m_ClassBuilds);
	}
	// A second pass, because a single loop would alternate the sides and break the index ranges
	// that readers of ClassBuilds rely on.
	for (const CharacterBuild& build : m_CharacterBuildList->m_Builds)
	{
		ParseSide(build.m_Enforcer, m_ClassBuilds);
	}
}

void LoadoutBuilds::CreateNewBuilds(CharacterBuildList& outBuildList)
{
	outBuildList.m_Builds.clear();
	for (std::size_t i = 0; i < NumberOfBuilds; ++i)
	{
		const ItemNames& heister = HEISTER_BUILDS[i];
		const ItemNames& enforcer = ENFORCER_BUILDS[i];
		outBuildList.m_Builds.push_back({{heister.begin(), heister.end()}, {enforcer.begin(), enforcer.end()}});
	}
}
