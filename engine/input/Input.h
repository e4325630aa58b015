#pragma once

#include "engine/input/KeyCode.h"
#include "engine/maths/Vector.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class InputSource;

enum class TouchPhase
{
	Began = 0,
	Moved = 1,
	Stationary = 2,
	Ended = 3,
	Canceled = 4
};

// A finger on the screen. A lifted one is listed for one more frame, as ended or cancelled.
struct Touch
{
	int FingerId = -1;
	Vector2 Position; // pixels from the lower left corner
	Vector2 Delta{};  // since the last frame
	TouchPhase Phase = TouchPhase::Began;
	float Pressure = 1.0f; // 1 is an ordinary touch
};

// What the player does, the same throughout a frame.
//
// The named axes:
// - "Joy1 Axis 1" to "Joy1 Axis 11": the first gamepad's sticks and triggers, -1 to 1;
// - "Mouse X", "Mouse Y" (down is positive), "Mouse ScrollWheel": what the mouse moved in this frame;
// - "Mouse Left", "Mouse Right", "Mouse Middle": the mouse buttons, 0 or 1;
// - "Cancel": Escape, or the gamepad's second button.
// The dead zone of the sticks is taken off here, so any value but 0 is meant by the player.
class Input
{
public:
	static bool IsHeld(KeyCode inKey);
	static bool WentDown(KeyCode inKey);
	static bool WentUp(KeyCode inKey);

	// Letters and digits stand for places, as on an American keyboard: W lies above S, whatever the player's own writes
	// there. This is the letter that he finds on it, or the same key if that is none from A to Z.
	static KeyCode KeyInLayout(KeyCode inKey);

	// Sticks and triggers follow the player's hand over a few frames. 0 for a name that no axis has.
	static float Axis(std::string_view inName);
	static float RawAxis(std::string_view inName);
	// All axes read 0 for the rest of the frame and start anew.
	static void ResetAxes();

	static const std::vector<Touch>& Touches();
	static Vector2 MousePosition(); // pixels from the lower left corner

	// What the player wrote in this frame, while somebody wants text and phones show keys; "\b" takes a letter back.
	static const std::string& TypedText();
	static void SetTextInputEnabled(bool inIsWanted);
	static bool IsTextInputEnabled();

	// The one that he plays with is the first; one that was unplugged stays listed as an empty name.
	static const std::vector<std::string>& GamepadNames();
	// Whether he plays by gamepad now: one may lie beside the keys, and the last thing that was used counts.
	static bool UsesGamepad();

	// The player feels it in his hands, if his gamepad can do that. The strength is 0 to 1.
	static void Rumble(float inStrength, double inSeconds);
	static bool CanRumble();

	// What the player copied last here, for other programs of his machine as well.
	static const std::string& Clipboard();
	static void SetClipboard(std::string inText);

	// A locked cursor is invisible and stays in the window; only its movement counts.
	static void SetCursorLocked(bool inIsLocked);
	static bool IsCursorLocked();

	// Who tells of the devices: the window, or a script; or nobody. What was held or touched is let go. Gives who told
	// before.
	static InputSource* SetSource(InputSource* inSource);

	// For the frame alone.
	static void Step();
};

} // namespace engine
