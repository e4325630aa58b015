#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

namespace engine
{

// Brings fingers, mouse, keys and gamepad to the screen elements. It works without any component of this kind; one that
// is switched off and on again lets go of everything that was pressed.
class EventSystem final : public Component
{
public:
	void HandleDisabled() override;

	// What the keys and the gamepad go to.
	static SceneObject* Selected();
	static void Select(SceneObject* inObject);
	// Whether the player steers by keys or gamepad at the moment, and must see where he is.
	static bool ShowsSelection();

	// The keyboard's or the gamepad's way to click, now.
	static bool IsSubmitPressed();

	// Whether the mouse or any finger is over a screen element that stops pointers, in this frame.
	static bool IsPointerOver();
	static bool IsPointerOver(int inFingerId);
	// The uppermost element at a point of the screen.
	static SceneObject* FindAt(Vector2 inScreen);

	static bool HasMultiTouch();
	static void SetMultiTouch(bool inHasMultiTouch);

	// For the frame alone: before the updates.
	static void Step();
};

} // namespace engine
