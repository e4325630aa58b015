#include "game/stats/feed/NetTutorialEventListener.h"

#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/net/schema/MessageEvents.h"

void NetTutorialEventListener::SendTutorialMessageEventToClients(TutorialMessageType inType)
{
	engine::Log::Information("Sending Tutorial Message Event...");
	const auto event = G_TutorialMessageEvent::Create(engine::EventTargets::AllClients);
	event->SetMessageType(static_cast<int>(inType));
	engine::Network::Send(event);
}
