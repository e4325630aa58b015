#pragma once

#include "engine/core/ComponentType.h"
#include "game/match/triggers/TriggerArea.h"

class Receiver final : public MessageReceiver
{
public:
	std::vector<TriggerDefs::Message> Heard;

protected:
	void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject*) override { Heard.push_back(inMessage); }
};
inline const engine::Registration<Receiver> RECEIVER_REGISTRATION("Receiver");
