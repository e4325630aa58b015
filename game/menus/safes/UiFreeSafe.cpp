#include "game/menus/safes/UiFreeSafe.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/SafeRules.h"
#include "game/backend/services/EngineRewardedVideos.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/DataConnector.h"
#include "game/menus/dialogs/UiDialog.h"
#include "game/menus/safes/UiSafe.h"

namespace
{

const engine::Registration<UiFreeSafe> UI_FREE_SAFE("UiFreeSafe");

std::int64_t FreeSafePeriod()
{
	return PfGameData::SafesData.at(SafeRules::FREE_SAFE).DrillTimeMs;
}

} // namespace

void UiFreeSafe::Describe(engine::TypeDescription& outType)
{
	outType.Field("TimePanel", &UiFreeSafe::TimePanel);
	outType.Field("OpenPanel", &UiFreeSafe::OpenPanel);
	outType.Field("Safe0", &UiFreeSafe::Safe0);
	outType.Field("Safe1", &UiFreeSafe::Safe1);
	outType.Field("Safe2", &UiFreeSafe::Safe2);
	outType.Field("TimeCounter", &UiFreeSafe::TimeCounter);
}

void UiFreeSafe::HandleEnabled()
{
	DataConnector::AddListener<std::int64_t>(Messages::FreeSafeTimer, {this, &UiFreeSafe::UpdatedTimer});
}

void UiFreeSafe::HandleDisabled()
{
	DataConnector::RemoveListener<std::int64_t>(Messages::FreeSafeTimer, {this, &UiFreeSafe::UpdatedTimer});
}

void UiFreeSafe::HandleUpdate()
{
	if (!_hasOneSafe && _timer > 0)
	{
		UpdatedTimer(_timer);
	}
}

void UiFreeSafe::UpdatedTimer(std::int64_t inNewTime)
{
	_timer = inNewTime;
	const std::int64_t now = PfGameData::ServerTime->GetTimeMs();
	const std::int64_t period = FreeSafePeriod();
	const int ready = SafeRules::FreeSafesReady(inNewTime, now, period);
	_hasOneSafe = ready >= 1;
	_hasTwoSafes = ready >= 2;
	_hasThreeSafes = ready >= 3;
	if (!_hasOneSafe)
	{
		TimeCounter->SetText(UiSafe::TimeText(period - (now - inNewTime)));
	}
	Safe0->SetActive(_hasOneSafe);
	Safe1->SetActive(_hasTwoSafes);
	Safe2->SetActive(_hasThreeSafes);
	TimePanel->SetActive(!_hasOneSafe);
	OpenPanel->SetActive(_hasOneSafe);
}

void UiFreeSafe::SubstractFreeSafeTime()
{
	PfPlayerData::SubstractFreeSafeTime();
}

void UiFreeSafe::TryOpenFreeSafe(OnSuccess inOnSuccess)
{
	if (_hasTwoSafes)
	{
		inOnSuccess();
		return;
	}
	_onSuccess = std::move(inOnSuccess);
	if (_hasOneSafe)
	{
		UiDialogManager::ShowPopup(
		    "VideoAd Notification", "", "",
		    [] { EngineRewardedVideos::Instance()->ShowRewardedAd(&UiFreeSafe::OnVideoFinished); }, {});
	}
}

void UiFreeSafe::OnVideoFinished(int inResult)
{
	constexpr int WATCHED = 1;
	const OnSuccess onSuccess = std::exchange(_onSuccess, nullptr);
	if (inResult == WATCHED && onSuccess)
	{
		onSuccess();
	}
}
