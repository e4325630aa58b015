#pragma once

#include "game/hud/status/HUDBase.h"

// Stands in the level and brings the screens on which characters are chosen: for the first round at once, for the
// second one some time after the first has ended.
class CharacterSelectionLoaderHUD final : public HUDBase
{
public:
	static constexpr const char* CharacterSelection = "CharacterSelection";

	void HandleStarted() override;

protected:
	void InitCurrentClientPlayerGameData() override {}
	void OnGameStateChange() override;

private:
	engine::Task LoadCharacterSelection();
	static void LoadOnce();
};
