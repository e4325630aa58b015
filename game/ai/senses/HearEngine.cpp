/*
 * Passes a reported noise on to the listeners of OnHearEvent, or logs an error if its maker is
 * null.
 */
#include "game/ai/senses/HearEngine.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/ai/framework/BasicBrain.h"

namespace
{
const engine::Registration<HearEngine> HEAR_ENGINE_REGISTRATION("HearEngine");
} // namespace

void HearEngine::CreateSoundEvent(BasicBrain* inWhoDidIt, EventType inEventType)
{
	if (inWhoDidIt == nullptr)
	{
		engine::Log::Error("Originator is null!");
		return;
	}
	OnHearEvent(*inWhoDidIt, inEventType);
}
