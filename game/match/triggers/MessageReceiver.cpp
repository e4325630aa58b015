#include "game/match/triggers/MessageReceiver.h"

void MessageReceiver::FireTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource)
{
	OnTriggerMessage(inMessage, inSource);
	OnMessageReceivedEvent(inMessage);
}
