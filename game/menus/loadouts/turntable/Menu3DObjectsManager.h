#pragma once

#include "engine/core/Component.h"

#include <string>

// The characters that stand in the menu.
// STAND-IN: only the player's first heister, as he last dressed him; the stages of the other screens are still missing.
class Menu3DObjectsManager final : public engine::Component
{
public:
	void HandleStarted() override { StartTask(ShowFirstCharacter()); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task ShowFirstCharacter();

	engine::Ref<engine::SceneObject> m_Root;
};
