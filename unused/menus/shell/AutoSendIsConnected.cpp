#include "unused/menus/shell/AutoSendIsConnected.h"

#include "engine/core/ComponentType.h"
#include "game/backend/player/PfPlayerData.h"

namespace
{

const engine::Registration<AutoSendIsConnected> AUTO_SEND_IS_CONNECTED("AutoSendIsConnected");

constexpr double SECONDS_BEFORE_PRESENCE = 5.0;
constexpr double SECONDS_BETWEEN_CHECKS = 30.0; // online friends; every second time also own presence
constexpr double SECONDS_BETWEEN_REQUESTS = 120.0;

} // namespace

void AutoSendIsConnected::HandleStarted()
{
	StartTask(ReportPresence());
	StartTask(PollFriendRequests());
}

engine::Task AutoSendIsConnected::ReportPresence()
{
	co_await engine::Seconds(SECONDS_BEFORE_PRESENCE);
	while (true)
	{
		PfPlayerData::SendIsConnected();
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
		PfPlayerData::GetOnlineFriends(false);
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
		PfPlayerData::GetOnlineFriends(false);
	}
}

engine::Task AutoSendIsConnected::PollFriendRequests()
{
	while (true)
	{
		PfPlayerData::GetFriendRequests();
		co_await engine::Seconds(SECONDS_BETWEEN_REQUESTS);
	}
}
