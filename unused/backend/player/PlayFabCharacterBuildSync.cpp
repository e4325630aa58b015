/*
 * Saves and loads character builds as one text under a single key of the player's data. Both tasks
 * send a request, suspend until it is over and report through m_OperationResult, which stays
 * UNKNOWN while they wait. They must agree on the order of the items, since the text holds nothing
 * but names: a change to one task needs the same change in the other.
 */
#include "unused/backend/player/PlayFabCharacterBuildSync.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/backend/services/ActionResults.h"
#include "game/backend/services/BackendService.h"

#include <sstream>

using engine::Log;

namespace
{

const engine::Registration<PlayFabCharacterBuildSync> BUILD_SYNC("PlayFabCharacterBuildSync");

constexpr const char* BUILDS = "Builds";

// Drops empty pieces, so the comma that UpdateCharacterBuildTask writes after the last item adds
// nothing: "a,b," gives a and b. To survive saving and loading, an item name must therefore be
// non-empty and contain no comma.
std::vector<std::string> SplitItems(const std::string& inText)
{
	std::vector<std::string> items;
	std::istringstream text(inText);
	for (std::string item; std::getline(text, item, ',');)
	{
		if (!item.empty())
		{
			items.push_back(item);
		}
	}
	return items;
}

} // namespace

engine::Task PlayFabCharacterBuildSync::GetCharacterBuildTask(List ioResult, int inNumberOfBuilds,
                                                              int inNumberOfItemsPerBuild, std::string)
{
	ioResult->m_OperationResult = PlayFabCharacterBuildSyncResult::UNKNOWN;
	const auto answer = std::make_shared<PlayFabGetUserDataResult>();
	const PendingAction<UserDataResult> action(answer);
	BackendService::Current().GetUserData({}, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	if (!answer->m_IsSuccessful)
	{
		Log::Warning("GetUserData() failed!");
		ioResult->m_OperationResult = PlayFabCharacterBuildSyncResult::FAIL;
		co_return;
	}
	// A missing key and an empty text are treated alike. Saving a list without builds writes an
	// empty text, so loading it again ends here too.
	const UserDataRecord* builds = answer->m_ActionResult->Data.Find(BUILDS);
	if (builds == nullptr || builds->Value.empty())
	{
		Log::Information("'Builds' key not found in player data, nothing will happen.");
		ioResult->m_OperationResult = PlayFabCharacterBuildSyncResult::BUILD_KEY_NOT_PRESENT;
		co_return;
	}
	const std::vector<std::string> items = SplitItems(builds->Value);
	// The factor 2 stands for the two sides: 3 builds with 4 items per side need 3 * 4 * 2 = 24
	// names. Without this check the iterators below could run past the end.
	if (static_cast<int>(items.size()) != inNumberOfBuilds * inNumberOfItemsPerBuild * 2)
	{
		Log::Warning("Token count does not match with expected count!!!");
		ioResult->m_OperationResult = PlayFabCharacterBuildSyncResult::TOKEN_MISMATCH;
		co_return;
	}
	// Discards the previous builds. This happens only after all the checks, so a failed load keeps
	// them.
	ioResult->m_Builds.assign(static_cast<std::size_t>(inNumberOfBuilds), {});
	auto next = items.begin();
	for (CharacterBuild& build : ioResult->m_Builds)
	{
		// With 4 items per side, the first build takes names 0 to 3 for the enforcer and 4 to 7
		// for the heister, and the second starts at 8.
		build.m_Enforcer.assign(next, next + inNumberOfItemsPerBuild);
		next += inNumberOfItemsPerBuild;
		build.m_Heister.assign(next, next + inNumberOfItemsPerBuild);
		next += inNumberOfItemsPerBuild;
	}
	ioResult->m_OperationResult = PlayFabCharacterBuildSyncResult::SUCCESS;
}

engine::Task PlayFabCharacterBuildSync::UpdateCharacterBuildTask(List ioBuildList, std::string)
{
	ioBuildList->m_OperationResult = PlayFabCharacterBuildSyncResult::UNKNOWN;
	std::string text;
	for (const CharacterBuild& build : ioBuildList->m_Builds)
	{
		// The stored order puts the enforcer first, although the struct declares the heister
		// first.
		for (const std::vector<std::string>* items : {&build.m_Enforcer, &build.m_Heister})
		{
			for (const std::string& item : *items)
			{
				text += item + ",";
			}
		}
	}
	// Write only this key: writing all of them would undo changes that another screen has made meanwhile.
	UpdateUserDataRequest request;
	request.Data.Set(BUILDS, std::move(text));
	const auto answer = std::make_shared<PlayFabActionResult<NoRecord>>();
	const PendingAction<NoRecord> action(answer);
	BackendService::Current().UpdateUserData(request, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	if (!answer->m_IsSuccessful)
	{
		Log::Warning("UpdateUserData() failed.");
	}
	ioBuildList->m_OperationResult =
	    answer->m_IsSuccessful ? PlayFabCharacterBuildSyncResult::SUCCESS : PlayFabCharacterBuildSyncResult::FAIL;
}
