#pragma once

#include "engine/core/Component.h"

// The match that teaches a player, step by step.
// STAND-IN: only the names of its steps stand.
class GameModeTutorial : public engine::Component
{
public:
	// Not numbered in their order.
	enum class TutorialModeState : int
	{
		Unknown = -1,
		Scene0RoundOne = 0,
		Scene1FirstCop = 1,
		Scene1Drill = 5,
		Scene2SecondCop = 2,
		Scene3RoundTwo = 3,
		Scene4Heister = 4,
		Scene5End = 6
	};

	virtual TutorialModeState TutorialState() const = 0;
	virtual void SetTutorialState(TutorialModeState inState) = 0;
	// Bots may fire at the learner.
	virtual bool CanAIShoot() const = 0;

	// Analytics has been told that the safe is open.
	bool IsDrillingSent = false;
};
