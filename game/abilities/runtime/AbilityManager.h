#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/core/scene/TimedObject.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/settings/controls/ActionControlType.h"

#include <vector>

class AbilityProgressHandler;

// What a character can do besides shooting.
// STAND-IN: only what the buttons on the screen ask; nobody has abilities yet.
class AbilityBase : public engine::Component
{
public:
	virtual float GetPowerCost() const = 0;
	// None while it was never used.
	virtual const TimeManipulation::TimedObject* AvailableIn() const = 0;
	virtual ::AbilityType AbilityType() const = 0;
};

// Charges an ability again and again.
class AbilityProgressHandler : public engine::Component
{
public:
	enum class AbilityState
	{
		Stopped = 0,
		Loading = 1,
		Ready = 2,
		Using = 3
	};

	virtual AbilityState State() const = 0;
	virtual AbilityBase* Ability() const = 0;
};

namespace Player::Abilities
{

// On the root of a player's body: all that he has registered.
class AbilityManager : public engine::Component
{
public:
	struct AbilityHolder
	{
		engine::Ref<AbilityBase> m_AbilityBase;
		engine::Ref<AbilityProgressHandler> m_ProgressHandler;
	};

	engine::Event<Settings::ActionControlType> OnAbilityRegistered;

	// That of the player at this machine.
	static AbilityManager* CurrentClient() { return s_CurrentClient.Get(); }

	virtual AbilityBase* GetAbility(Settings::ActionControlType inAction) const = 0;
	virtual const std::vector<AbilityHolder>& GetAbilityHolders() const = 0;

protected:
	static inline engine::Ref<AbilityManager> s_CurrentClient;
};

} // namespace Player::Abilities
