#include "game/server/host/HostListeners.h"

#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/server/host/ServerPackages.h"

namespace
{

const engine::Registration<NetStatusListener> STATUS("NetStatusListener");
const engine::Registration<NetAuthorizationListener> AUTHORIZATION_LISTENER("NetAuthorizationListener");
const engine::Registration<NetChatListener> CHAT_LISTENER("NetChatListener");

} // namespace

void NetStatusListener::HandleCreated()
{
	m_SessioningData = GetComponent<NetSessioningData>();
}

void NetStatusListener::StartDone()
{
	engine::Log::Information("Listening on " + engine::Network::LocalEndPoint().ToString());
	Injected<DedicatedServerStartSignal> (*this)();
}

void NetStatusListener::StartFailed()
{
	engine::Application::Quit(1);
}

void NetStatusListener::Connected(engine::Connection& inClient)
{
	Injected<NetClientConnectedSignal> (*this)(inClient);
}

void NetStatusListener::Disconnected(engine::Connection& inClient)
{
	Injected<NetClientDisconnectedSignal> (*this)(inClient);
}

void NetAuthorizationListener::OnEvent(PF_RequestAuthorizationEvent& inEvent)
{
	if (NetworkingUtilities::IsServer())
	{
		Injected<RequestAuthorizationEventSignal> (*this)(inEvent);
	}
}
