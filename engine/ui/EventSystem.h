#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

namespace engine
{

// Routes mouse, touch, keyboard and gamepad input to the UI elements. Works without any component of this class;
// disabling one releases everything that is pressed.
class EventSystem final : public Component
{
public:
	void HandleDisabled() override;

	// The element that receives keyboard and gamepad input, or nullptr.
	static SceneObject* Selected();
	static void Select(SceneObject* inObject);
	// Whether the selected element is highlighted, because the player navigates by keys or gamepad.
	static bool ShowsSelection();

	// Whether Enter or the gamepad's confirm button was pressed in this frame.
	static bool IsSubmitPressed();

	// Whether the mouse or any finger is over a UI element that blocks pointers, in this frame.
	static bool IsPointerOver();
	static bool IsPointerOver(int inFingerId);
	// Hit test: returns the topmost element at a point of the screen, or nullptr.
	static SceneObject* FindAt(Vector2 inScreen);

	static bool HasMultiTouch();
	static void SetMultiTouch(bool inHasMultiTouch);

	// Called once a frame, before the updates.
	static void Step();
};

} // namespace engine
