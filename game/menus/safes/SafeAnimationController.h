#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Animator;
} // namespace engine
class MenuDrill;
class MenuSafe;

// Lets the player skip the drilling with a tap, once the safe's scene is loaded.
class SafeAnimationController final : public engine::Component
{
public:
	bool IsSkipable = false;

	void SkipAnimation();

	void HandleEnabled() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleSceneLoaded(const std::string& inName);

	engine::Ref<engine::Animator> _cameraAnimator;
	engine::Ref<MenuDrill> _drill;
	engine::Ref<MenuSafe> _safe;
};
