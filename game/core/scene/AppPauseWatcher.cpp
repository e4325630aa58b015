#include "game/core/scene/AppPauseWatcher.h"

#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"

namespace
{

const engine::Registration<AppPauseWatcher> APP_PAUSE_WATCHER_REGISTRATION("AppPauseWatcher");

void ShutNetworkDown()
{
	if (engine::Network::IsRunning())
	{
		engine::Network::Shutdown();
	}
}

} // namespace

std::int64_t AppPauseWatcher::PassedTime = 0;

void AppPauseWatcher::HandleEnabled()
{
	PassedTime = 0;
	ShutNetworkDown();
	Listen(engine::Application::OnPaused, &AppPauseWatcher::HandlePaused);
}

void AppPauseWatcher::HandleStarted()
{
	// There is already one if the game has restarted within the same process.
	const std::vector<AppPauseWatcher*> all = engine::FindComponents<AppPauseWatcher>();
	if (all.size() > 1)
	{
		Holder().Destroy();
		return;
	}
	Holder().SurviveSceneLoads();
}

void AppPauseWatcher::HandleDestroyed()
{
	engine::Log::Information("AppPauseWatcher OnDestroy");
	ShutNetworkDown();
}

void AppPauseWatcher::HandlePaused(bool inIsPaused)
{
	// Not the wall clock, which players and the network can change.
	const double now = engine::Time::RealWithSleep();
	if (inIsPaused)
	{
		m_PausedTime = now;
	}
	else if (m_PausedTime > 0.0)
	{
		PassedTime = static_cast<std::int64_t>((now - m_PausedTime) * 1000.0);
	}
}
