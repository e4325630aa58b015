#include "game/server/diagnostics/NetServerInfoEventListener.h"

#include "engine/core/ComponentType.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/core/scene/BuildInformation.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/server/roster/ClientManager.h"

namespace
{

const engine::Registration<NetServerInfoEventListener>
    NET_SERVER_INFO_EVENT_LISTENER_REGISTRATION("NetServerInfoEventListener");

} // namespace

void NetServerInfoEventListener::HandleStarted()
{
	StartTask(ServerWatchRoster());
}

engine::Task NetServerInfoEventListener::ServerWatchRoster()
{
	while (!NetworkingUtilities::IsMultiplayerRunning())
	{
		co_await engine::Seconds(1.0);
	}
	if (!NetworkingUtilities::IsServer())
	{
		co_return;
	}
	while (ClientManager::Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
	ClientManager::Instance()->OnClientCreated.Add(this, &NetServerInfoEventListener::ServerSendInfo);
}

void NetServerInfoEventListener::ServerSendInfo(ClientHolder& inClient)
{
	const auto info = PS_ServerInfoEvent::Create(inClient.m_Connection.Get());
	info->SetServerVersion(SvnRevisionLoader::LoadRevisionFromResource());
	engine::Network::Send(info);
}

void NetServerInfoEventListener::OnEvent(PS_ServerInfoEvent& inEvent)
{
	s_ServerVersion = inEvent.ServerVersion();
}
