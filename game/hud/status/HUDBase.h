#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/input/Input.h"

#include <string>

class PlayerGameData;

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
	// There is a new player at this machine. May come twice for the same one.
	virtual void InitCurrentClientPlayerGameData() = 0;
	virtual void OnIsExtraTimeChange() {}
	virtual void OnGameStateChange();
	virtual void OnSecondsLeftChange() {}

private:
	void GameModePropertyChanged(const std::string& inName);
	void StartGettingPlayerGameData();
	engine::Task GetPlayerGameData();

	engine::Ref<PlayerGameData> m_PlayerGameData; // for whom it was bound last
};
