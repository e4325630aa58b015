/*
 * Passes a noise on to registered brains of other sides and then to the listeners of OnHearEvent.
 * Brains have to register first, and get no notice of noises that IsHearableEvent excludes.
 */
#include "game/ai/perception/HearEngine.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/characters/records/BasicBrain.h"

#include <algorithm>

namespace
{
const engine::Registration<HearEngine> HEAR_ENGINE_REGISTRATION("HearEngine");
} // namespace

void HearEngine::RegisterForHearEvents(BasicBrain& inBrain)
{
	// A brain that was listed twice would be notified twice for one noise.
	if (std::find(m_NotifyBrains.begin(), m_NotifyBrains.end(), &inBrain) == m_NotifyBrains.end())
	{
		m_NotifyBrains.emplace_back(inBrain);
	}
}

void HearEngine::Unregister(BasicBrain& inBrain)
{
	std::erase_if(m_NotifyBrains, [&](const engine::Ref<BasicBrain>& inEach) { return !inEach || inEach == &inBrain; });
}

bool HearEngine::IsHearableEvent(EventType inEventType)
{
	return inEventType != EventType::Melee && inEventType != EventType::WeaponSwitch;
}

void HearEngine::CreateSoundEvent(BasicBrain* inWhoDidIt, EventType inEventType)
{
	if (inWhoDidIt == nullptr)
	{
		engine::Log::Error("Originator is null!");
		return;
	}
	if (IsHearableEvent(inEventType))
	{
		// Alerted brains unregister themselves, so this loop uses a copy.
		for (const engine::Ref<BasicBrain>& brain : std::vector(m_NotifyBrains))
		{
			// A reference can become empty while earlier brains in the copy are notified.
			if (brain && brain->GetID().Side != inWhoDidIt->GetID().Side)
			{
				brain->Notify(*inWhoDidIt, BasicBrain::EventType::HearEngine);
			}
		}
	}
	// Listeners also learn of melee and weapon switches, which alert no brain.
	OnHearEvent(*inWhoDidIt, inEventType);
}
