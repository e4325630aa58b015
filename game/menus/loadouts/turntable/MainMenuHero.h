#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/maths/Vector.h"

#include <string>

// The player's first character, dressed in his present build, who stands beside the main menu and leaves with it.
class MainMenuHero final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleLateUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task ShowFirstCharacter();
	void DressAnew();
	static std::string PresentLook();

	engine::Ref<engine::SceneObject> m_Root;

	engine::Vector3 m_Place;
	bool m_IsSeen = true;
	bool m_IsDressing = false;
	std::string m_Look; // of the build that he has on
};
