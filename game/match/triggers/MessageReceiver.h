#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/match/triggers/TriggerDefs.h"

// A thing of the level that trigger areas, buttons and the like can send messages to.
class MessageReceiver : public engine::Component
{
public:
	engine::Event<bool> OnEnabledStateChanged;
	engine::Event<TriggerDefs::Message> OnMessageReceivedEvent;

	virtual bool IsEnabled() const { return true; }
	// The way for all senders. The source is whoever caused the message; it may be none.
	void FireTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource);

protected:
	virtual void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) = 0;
	void FireEnabledStateChangedEvent(bool inIsEnabled) { OnEnabledStateChanged(inIsEnabled); }
};
