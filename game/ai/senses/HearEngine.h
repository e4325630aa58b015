#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"

class BasicBrain;

// Where noises are reported. A scene may be without one.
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

	// Who made it.
	engine::Event<BasicBrain&, EventType> OnHearEvent;

	// STAND-IN: no brain pricks up its ears yet; only the event tells of the noise.
	void CreateSoundEvent(BasicBrain* inWhoDidIt, EventType inEventType);
};
