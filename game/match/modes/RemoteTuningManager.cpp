#include "game/match/modes/RemoteTuningManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/backend/services/OutsideServices.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/scene/BuildInformation.h"
#include "game/core/text/Dates.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/settings/options/VideoSettings.h"

#include <algorithm>

using engine::Log;
using Settings::VideoSettings;

namespace
{

const engine::Registration<RemoteTuningManager> REMOTE_TUNING("RemoteTuningManager");

} // namespace

void TunableSettings::Members(JsonMembers& ioMembers)
{
	ioMembers("VideoQuality", VideoQuality);
}

bool RemoteTuningManager::IsRemoteTuningOn()
{
	return VideoSettings::_remoteTuningOn.Value();
}

void RemoteTuningManager::SetIsRemoteTuningOn(bool inIsOn)
{
	Log::Warning(std::string("Remote tuning requested: ") + (inIsOn ? "on" : "off"));
	VideoSettings::_remoteTuningOn.SetValue(inIsOn && _remoteTuningEnabled);
}

void RemoteTuningManager::InitRemoteTuning(OnInit inInitCallback)
{
	TuningService* service = TuningService::Current();
	if (!IsRemoteTuningOn() || service == nullptr)
	{
		return;
	}
	_onInit = std::move(inInitCallback);
	if (_isInitialized)
	{
		ReportQuality();
		return;
	}
	VideoQuality = TunableSettings().VideoQuality;
	service->Initialize(SharedAssembylInfo::Version,
	                    [self = engine::Ref(this)](const std::string& inSettings, bool inIsBaseline) {
		                    if (self)
		                    {
			                    self->TakeSettings(inSettings, inIsBaseline);
		                    }
	                    });
}

void RemoteTuningManager::TakeSettings(const std::string& inSettings, bool inIsBaseline)
{
	_isInitialized = true;
	if (!inIsBaseline)
	{
		VideoQuality = JsonRecord::Parse<TunableSettings>(inSettings).VideoQuality;
	}
	ReportQuality();
}

void RemoteTuningManager::ReportQuality()
{
	if (const OnInit onInit = std::exchange(_onInit, nullptr))
	{
		onInit(VideoQuality);
	}
}

void RemoteTuningManager::StartTimedSnapshot(std::int64_t inSeconds)
{
	constexpr std::int64_t LONGEST = 120;
	TuningService* service = TuningService::Current();
	if (!IsRemoteTuningOn() || service == nullptr)
	{
		return;
	}
	Log::Warning("snap shot started");
	const Dates::Calendar now = Dates::LocalNow();
	const std::string name = std::to_string(now.Hour) + ":" + (now.Minute < 10 ? "0" : "") +
	                         std::to_string(now.Minute) + "_" +
	                         std::string(engine::EnumName(engine::Device::Facts().Platform));
	service->StartTimedSnapshot(name, static_cast<int>(std::min(inSeconds, LONGEST)));
}

void RemoteTuningManager::GameModePropertyChanged(const std::string& inPropertyName)
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (!m_HasSeenRound && inPropertyName == "GameState" && mode != nullptr &&
	    mode->GameState() == GameModeBase::GameModeState::RoundOne)
	{
		m_HasSeenRound = true;
		StartTimedSnapshot(120);
	}
}
