#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/input/Input.h"
#include "engine/maths/Shapes.h"
#include "game/fx/audio/ChatterType.h"

#include <string>

// What follows a running match on the screen: hears of the clock and the state, and binds itself to each new player at
// this machine.
class HUDBase : public engine::Component
{
public:
	// The mouse belongs to the player, or to the screens again.
	static void LockCurosr() { engine::Input::SetCursorLocked(true); }
	static void UnlockCurosr() { engine::Input::SetCursorLocked(false); }

	// A class that overrides one of these calls it as well.
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	static constexpr engine::Color WHITE{1.0f, 1.0f, 1.0f, 1.0f};
	static constexpr engine::Color RED{1.0f, 0.0f, 0.0f, 1.0f};

	// Whether the player at this machine is on that side now; false without a player.
	static bool IsPolice();
	// His character says it, and nobody else hears it.
	static void Say(ChatterType inType);

	// There is a new player at this machine, or this display is shown again. May come twice for the same one.
	virtual void InitCurrentClientPlayerGameData() = 0;
	virtual void OnIsExtraTimeChange() {}
	virtual void OnGameStateChange();
	virtual void OnSecondsLeftChange() {}

private:
	void GameModePropertyChanged(const std::string& inName);
	void StartGettingPlayerGameData();
	engine::Task GetPlayerGameData();

	int m_PlayerGameDataInstanceID = 0; // for whom it was bound last; 0: for nobody since it was switched on
};
