#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class UiRect;
}

namespace Ui::Common
{

// Hides the loading screen when its scene starts.
class HideLoadingScreen final : public engine::Component
{
public:
	void HandleStarted() override;
};

// Frame around the element that has the keyboard focus or gamepad focus, while the player navigates with them.
class FocusFrame final : public engine::Component
{
public:
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::UiRect> m_Frame;
};

// On mobile devices, moves its element to the top edge of the screen, because the touch buttons are at the bottom.
class AtTopWithTouch final : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_Below = 0.0f; // distance from that edge
};

// Shows objects only for keyboard and mouse, for a gamepad or for touch, or for all devices but one. Players may change
// the device at any time.
class InputDeviceVisibility final : public engine::Component
{
public:
	void HandleEnabled() override { HandleUpdate(); }
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<engine::SceneObject>> ForMouse;
	std::vector<engine::Ref<engine::SceneObject>> ForGamepad;
	std::vector<engine::Ref<engine::SceneObject>> UnlessGamepad;
	std::vector<engine::Ref<engine::SceneObject>> ForTouch;
	std::vector<engine::Ref<engine::SceneObject>> UnlessTouch;
};

// Element that gets the keyboard and gamepad focus when a screen opens.
class SetDefaultObject final : public engine::Component
{
public:
	void HandleEnabled() override;

private:
	engine::Task SelectLater();
};

} // namespace Ui::Common

// Rotates forever, once in three seconds.
class AutoRotate final : public engine::Component
{
public:
	void HandleStarted() override;
};
