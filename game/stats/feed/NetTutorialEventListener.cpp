#include "game/stats/feed/NetTutorialEventListener.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/backend/services/Metrics.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/match/modes/GameManager.h"
#include "game/match/tutorial/GameModeTutorial.h"
#include "game/net/schema/MessageEvents.h"

namespace
{

const engine::Registration<NetTutorialEventListener>
    NET_TUTORIAL_EVENT_LISTENER_REGISTRATION("NetTutorialEventListener");

GameModeTutorial* CurrentTutorial()
{
	return dynamic_cast<GameModeTutorial*>(GameManager::CurrentGameMode());
}

} // namespace

void NetTutorialEventListener::SendTutorialMessageEvent(TutorialMessageType inType, bool inIsToServer)
{
	engine::Log::Information("Sending Tutorial Message Event...");
	const auto event = G_TutorialMessageEvent::Create(inIsToServer ? engine::EventTargets::OnlyServer
	                                                               : engine::EventTargets::AllClients);
	event->SetMessageType(static_cast<int>(inType));
	engine::Network::Send(event);
}

void NetTutorialEventListener::SendTutorialMessageEventToClients(TutorialMessageType inType)
{
	if (GameModeTutorial* lesson = CurrentTutorial())
	{
		lesson->ExpectAnswerTo(inType);
	}
	SendTutorialMessageEvent(inType, false);
}

void NetTutorialEventListener::SendTutorialMessageEventToServer(TutorialMessageType inType)
{
	SendTutorialMessageEvent(inType, true);
}

void NetTutorialEventListener::OnEvent(G_TutorialMessageEvent& inEvent)
{
	const auto type = static_cast<TutorialMessageType>(inEvent.MessageType());
	NetworkingUtilities::IsServer() ? HandleEventOnServer(type) : HandleEventOnClient(type);
}

void NetTutorialEventListener::HandleEventOnServer(TutorialMessageType inType)
{
	// Other game modes have no prompts.
	if (GameModeTutorial* lesson = CurrentTutorial())
	{
		lesson->HandleAnswer(inType);
	}
}

void NetTutorialEventListener::HandleEventOnClient(TutorialMessageType inType)
{
	OnMessage(inType);
	if (inType == TutorialMessageType::Welcome)
	{
		Metrics::TutorialStep(111, "Loading finished");
	}
	GameModeTutorial* lesson = CurrentTutorial();
	if (inType == TutorialMessageType::DefendSafe && lesson != nullptr)
	{
		lesson->UnblockShooting();
	}
}
