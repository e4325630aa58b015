#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/maths/Vector.h"

#include <string>

// The player's first character, in its current build, beside the main menu.
class MainMenuHero final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleLateUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task ShowFirstCharacter();
	void ReloadCharacter();
	static std::string CurrentBuildKey();

	engine::Ref<engine::SceneObject> m_Root;

	engine::Vector3 m_Place;
	bool m_IsSeen = true;
	bool m_IsLoadingCharacter = false;
	std::string m_ShownBuildKey; // build that the character wears
};
