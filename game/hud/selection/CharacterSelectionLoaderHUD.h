#pragma once

#include "game/hud/status/HUDBase.h"

// Loads the character selection over the level: for the first round immediately, for the second one some time after the
// first has ended.
class CharacterSelectionLoaderHUD final : public HUDBase
{
public:
	void HandleStarted() override;
	static void Describe(engine::TypeDescription& outType);

protected:
	void InitCurrentClientPlayerGameData() override {}
	void OnGameStateChange() override;

private:
	engine::Task LoadCharacterSelection();
	void LoadOnce();

	std::string m_Scene = "CharacterSelection"; // loaded in addition to the level
	bool m_IsRound = false;                     // a round is being played
};
