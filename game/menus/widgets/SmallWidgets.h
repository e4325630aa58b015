#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class UiRect;
}

namespace Ui::Common
{

// Ends the loading screen as soon as its scene runs.
class HideLoadingScreen final : public engine::Component
{
public:
	void HandleStarted() override;
};

// Keeps another element at its own place.
class PseudoLinker final : public engine::Component
{
public:
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::UiRect> m_TargetTransform;
};

// Frames what the keys or the gamepad go to, as long as the player steers by them.
class FocusFrame final : public engine::Component
{
public:
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::UiRect> m_Frame;
};

// Hangs on the upper edge of the screen where thumbs have their buttons at the lower one.
class AtTopWithTouch final : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_Below = 0.0f; // that edge
};

// What is there only for those who play with keys and mouse, with a gamepad or with their thumbs, or for all but them.
// Players change between them while they read.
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

// Where keys and gamepad begin on a screen.
class SetDefaultObject final : public engine::Component
{
public:
	void HandleEnabled() override;

private:
	engine::Task SelectLater();
};

} // namespace Ui::Common
