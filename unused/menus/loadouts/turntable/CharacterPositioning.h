#pragma once

#include "engine/core/Component.h"

// Moves all characters between their positions for the main menu and for the loadouts.
class CharacterPositioning final : public engine::Component
{
public:
	void LoadoutPosition();
	void MainMenuPosition();

	static void Describe(engine::TypeDescription& outType);

private:
	bool m_IsMainMenu = true;
};
