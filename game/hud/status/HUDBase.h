#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/input/Input.h"
#include "engine/maths/Shapes.h"
#include "game/defs/match/ColorDefs.h"
#include "game/fx/audio/ChatterType.h"

#include <string>

// Base of the in-match HUD components: follows the clock and the state of the match, and connects to each new local
// player.
class HUDBase : public engine::Component
{
public:
	// Lock the mouse cursor to control the character, or release it for the menus.
	static void LockCurosr() { engine::Input::SetCursorLocked(true); }
	static void UnlockCurosr() { engine::Input::SetCursorLocked(false); }

	// Derived classes that override these must call the base version.
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	static constexpr engine::Color WHITE{1.0f, 1.0f, 1.0f, 1.0f};
	static constexpr engine::Color RED = ColorDefs::HeisterRedLight; // pure red is hard to read on dark panels

	// Whether the local player is currently on the police's side; false without a player.
	static bool IsPolice();
	// Plays a voice line of the player's character that only the local player hears.
	static void Say(ChatterType inType);

	// Called for each new local player and whenever this is shown again; maybe twice for the same one.
	virtual void InitCurrentClientPlayerGameData() = 0;
	virtual void OnIsExtraTimeChange() {}
	virtual void OnGameStateChange();
	virtual void OnSecondsLeftChange() {}

private:
	void GameModePropertyChanged(const std::string& inName);
	void StartGettingPlayerGameData();
	engine::Task GetPlayerGameData();

	int m_PlayerGameDataInstanceID = 0; // player it is connected to; 0: none
};
