#pragma once

#include "game/hud/status/HUDBase.h"

// Stands in the level and brings the screens on which characters are chosen: for the first round at once, for the
// second one some time after the first has ended.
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

	std::string m_Scene = "CharacterSelection"; // that holds the screens; it lies over the level's
};
