#include "game/server/NetServerInfoEventListener.h"

#include "engine/core/ComponentType.h"
#include "engine/net/Network.h"
#include "engine/net/Network.h"
#include "game/core/BuildInformation.h"
#include "game/net/schema/ConnectionEvents.h"

namespace
{

const engine::Registration<NetServerInfoEventListener> REGISTRATION("NetServerInfoEventListener");

} // namespace

void NetServerInfoEventListener::ServerSendInfo(engine::Connection* inClient)
{
	const auto info = PS_ServerInfoEvent::Create(inClient);
	info->SetServerVersion(SvnRevisionLoader::LoadRevisionFromResource());
	engine::Network::Send(info);
}

void NetServerInfoEventListener::OnEvent(PS_ServerInfoEvent& inEvent)
{
	s_ServerVersion = inEvent.ServerVersion();
}
