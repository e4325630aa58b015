/*
 * Requests all parts of the backend's data in one pass and counts the answers down. Each answer
 * comes back as a message, and the last one either has the data processed or, if a request has
 * failed, starts the whole load again after a pause. The counter and the failure flag are static,
 * since the static LoadFullData resets them and the component's handlers change them.
 */
#include "game/backend/player/PlayFabDataLoader.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/LoadReport.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"

using engine::Log;

namespace
{

const engine::Registration<PlayFabDataLoader> DATA_LOADER("PlayFabDataLoader");

constexpr double SECONDS_BEFORE_NEXT_LOAD = 3.0;

} // namespace

void PlayFabDataLoader::HandleEnabled()
{
	Messenger<std::string>::Listen(this, Messages::PfDataReceived, &PlayFabDataLoader::PfDataReceived);
	Messenger<std::string>::Listen(this, Messages::PfDataFailed, &PlayFabDataLoader::PfDataFailed);
}

void PlayFabDataLoader::HandleStarted()
{
	if (!BackendService::Current().Address().empty())
	{
		LoadFullData();
	}
}

void PlayFabDataLoader::LoadFullData()
{
	Log::Warning("------ LoadFullData started...");
	PfGameData::ClearData();
	_dataToLoad = 0;
	s_HasFailed = false;
	constexpr void (*REQUESTS[])() = {
	    PfGameData::GetTokensCatalog,
	    PfGameData::GetWeaponsCatalog,
	    PfGameData::GetArmorsCatalog,
	    PfGameData::GetShopCatalog,
	    [] { PfGameData::GetStore("NormalSafes"); },
	    PfGameData::GetAbilitiesCatalog,
	    PfGameData::GetTitleData,
	    PfGameData::GetRandomTables,
	};
	LoadReport::BeginPass();
	for (void (*request)() : REQUESTS)
	{
		request();
		++_dataToLoad;
	}
	LoadReport::EndPass();
	Log::Warning("------ LoadFullData finished. Waiting to load " + std::to_string(_dataToLoad) + " of _dataToLoad...");
}

void PlayFabDataLoader::PfDataReceived(std::string)
{
	// A late answer to an earlier load must not lower the present load's counter.
	if (!LoadReport::IsOfPresentPass())
	{
		return;
	}
	--_dataToLoad;
	Log::Warning("------ PfDataReceived actual _dataToLoad: " + std::to_string(_dataToLoad));
	if (_dataToLoad < 1)
	{
		// A failure does not cut the pass short: the repeat waits for the remaining answers. The
		// cast gives both branches the type void.
		s_HasFailed ? (void)StartTask(LoadAgain()) : FinishPfDataReceived();
	}
}

void PlayFabDataLoader::PfDataFailed(std::string inWhat)
{
	if (LoadReport::IsOfPresentPass())
	{
		// Set before the call, because this may be the last answer, which decides between
		// processing and repeating.
		s_HasFailed = true;
		PfDataReceived(std::move(inWhat));
	}
}

engine::Task PlayFabDataLoader::LoadAgain()
{
	co_await engine::Seconds(SECONDS_BEFORE_NEXT_LOAD);
	LoadFullData();
}

void PlayFabDataLoader::FinishPfDataReceived()
{
	Log::Warning("------ FinishPfDataReceived started. Will Process PfGameData...");
	PfGameData::Process();
	// Set after Process, so that code waiting for the first load finds the data processed.
	s_IsDataLoaded = true;
	Log::Warning("------ FinishPfDataReceived finished. PfGameData Processed");
}
