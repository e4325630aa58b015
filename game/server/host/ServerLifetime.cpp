#include "game/server/host/ServerLifetime.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/ClientManager.h"

namespace
{

const engine::Registration<ServerLifetime> REGISTRATION("ServerLifetime");

constexpr double TIME_TO_COME_BACK = 10.0; // seconds

} // namespace

void ServerLifetime::SceneLoadLocalDone(const std::string& inScene)
{
	m_HasMatchBegun = inScene != NetScenes::Lobby3;
	m_LastSeen = engine::Time::Now();
}

void ServerLifetime::HandleUpdate()
{
	if (ClientManager::ClientsCount() > 0)
	{
		m_LastSeen = engine::Time::Now();
	}
	else if (m_HasMatchBegun && engine::Time::Now() - m_LastSeen > TIME_TO_COME_BACK &&
	         !engine::Application::IsQuitting())
	{
		engine::Log::Information("Everybody has left the match, the server ends");
		engine::Application::Quit();
	}
}
