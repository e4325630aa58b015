#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

class BasicBrain;

// Hearing of the AI. A noise event is a stimulus that alerts all idle brains of other sides, at any distance. A scene
// may have none.
class HearEngine final : public Singletons::ComponentSingleton<HearEngine>
{
public:
	enum class EventType
	{
		Standart = 0,
		Shot = 1,      // of a first-person weapon
		ShotEnemy = 2, // of a third-person weapon
		Melee = 3,
		Explosion = 4,
		Ability = 5,
		WeaponSwitch = 6
	};

	// Raised for every noise, with the character who made it.
	engine::Event<BasicBrain&, EventType> OnHearEvent;

	void RegisterForHearEvents(BasicBrain& inBrain);
	void Unregister(BasicBrain& inBrain);
	void CreateSoundEvent(BasicBrain* inWhoDidIt, EventType inEventType);
	// Whether the noise alerts brains.
	static bool IsHearableEvent(EventType inEventType);

private:
	std::vector<engine::Ref<BasicBrain>> m_NotifyBrains;
};
