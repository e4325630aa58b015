#include "game/server/host/ServerTimeManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "game/core/scene/NetworkingUtilities.h"

namespace
{

const engine::Registration<ServerTimeManager> SERVER_TIME_MANAGER_REGISTRATION("ServerTimeManager");

constexpr double FIRST_SECONDS = 10.0;

} // namespace

void ServerTimeManager::SetTimers()
{
	if (NetworkingUtilities::IsServer())
	{
		engine::Frame::SetRate(1.0 / engine::Time::SERVER_FRAME);
	}
}

void ServerTimeManager::HandleUpdate()
{
	if (engine::Time::UnscaledNow() < FIRST_SECONDS)
	{
		SetTimers();
	}
}
