#pragma once

#include "engine/core/SceneObject.h"
#include "game/defs/abilities/AbilityType.h"

// An ability as a computer-controlled character has it. Its wrapper keeps the time.
class AIAbilityBase : public engine::Component
{
public:
	// Seconds.
	float m_RechargeTime = 1.0f;
	float m_Duration = 10.0f;
	float m_Range = 5.0f; // metres
	float m_Damage = 20.0f;
	float m_Amount = 200.0f;
	// Game time; -1 while stopped.
	double m_RechargeTimerStart = -1.0;
	double m_DurationTimerStart = -1.0;
	// Where something that is put up looks.
	engine::Ref<engine::SceneObject> m_HintTransform;
	::AbilityType AbilityType{};

	// STAND-IN: the kinds of abilities, which tell clients and do their work.
	virtual void Execute() = 0;
};
