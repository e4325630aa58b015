#include "game/server/host/PlayFabGameSettings.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/DataNodeJson.h"
#include "game/defs/match/GlobalStrings.h"

using DataParsing::DataNode;
using DataParsing::DataNodeJson;
using engine::Log;

namespace
{

const engine::Registration<PlayFabGameSettingsSync> PLAY_FAB_GAME_SETTINGS_SYNC_REGISTRATION("PlayFabGameSettingsSync");

// Returns nullopt unless it is a JSON object.
std::optional<DataNode> ReadObject(const std::string& inText)
{
	try
	{
		std::optional<DataNode> node = DataNodeJson::FromJson(inText, DataNodeJson::OuterNode::Keep);
		return node && !node->IsList && !node->Content ? node : std::nullopt;
	}
	catch (const std::exception& error)
	{
		Log::Error("{}: {}", GlobalStrings::GameSettings, error.what());
		return std::nullopt;
	}
}

} // namespace

engine::Task PlayFabGameSettingsSync::Sync()
{
	co_await engine::NextFrame();
	const auto isFinished = std::make_shared<bool>(false);
	PlayFabGameSettings::SuccessfullyLoaded = false;
	BackendService::Current().GetTitleData(
	    {{GlobalStrings::GameSettings}},
	    [isFinished](const TitleDataResult& inResult) {
		    *isFinished = true;
		    PlayFabGameSettings::SuccessfullyLoaded = false;
		    ExtractJson(inResult.Data);
	    },
	    [isFinished](const BackendError&) {
		    *isFinished = true;
		    PlayFabGameSettings::SuccessfullyLoaded = false;
		    Log::Information("GameSettings sync failed, using default value!!!");
	    });
	while (!*isFinished)
	{
		co_await engine::NextFrame();
	}
}

void PlayFabGameSettingsSync::ExtractJson(const OrderedMap<std::string>& inTitleData)
{
	const std::string* text = inTitleData.Find(GlobalStrings::GameSettings);
	const std::optional<DataNode> settings = text != nullptr ? ReadObject(*text) : std::optional<DataNode>();
	if (!settings)
	{
		return;
	}
	int seconds = 0;
	if (settings->TryFindIntValue("RoundTimeSecs", seconds))
	{
		Log::Information("GameSettings sync succesfull.");
		PlayFabGameSettings::RoundTimeSecs = seconds;
	}
	else
	{
		Log::Information("RoundTimeSecs sync failed, using default value!!!");
		PlayFabGameSettings::RoundTimeSecs = PlayFabGameSettings::DEFAULT_ROUND_TIME;
	}
	PlayFabGameSettings::SuccessfullyLoaded = true;
}
