#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/match/triggers/TriggerDefs.h"

// Object in the level that receives messages from trigger areas, buttons and the like.
class MessageReceiver : public engine::Component
{
public:
	engine::Event<bool> OnEnabledStateChanged;
	engine::Event<TriggerDefs::Message> OnMessageReceivedEvent;

	virtual bool IsEnabled() const { return true; }
	// Call this to send a message. inSource is the object that caused it, or nullptr.
	void FireTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource);

protected:
	virtual void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) = 0;
	void FireEnabledStateChangedEvent(bool inIsEnabled) { OnEnabledStateChanged(inIsEnabled); }
};
