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

// A finger on the touch screen. A lifted finger is listed for one more frame, as ended or cancelled.
struct Touch
{
	int FingerId = -1;
	Vector2 Position; // pixels from the lower left corner
	Vector2 Delta{};  // since the last frame
	TouchPhase Phase = TouchPhase::Began;
	float Pressure = 1.0f; // 1 is an ordinary touch
};

// The player's input, constant within a frame.
//
// The named axes:
// - "Joy1 Axis 1" to "Joy1 Axis 11": the first gamepad's sticks, triggers and directional pad, -1 to 1;
// - "Mouse X", "Mouse Y" (down is positive), "Mouse ScrollWheel": the movement in this frame;
// - "Mouse Left", "Mouse Right", "Mouse Middle": the mouse buttons, 0 or 1;
// - "Cancel": Escape, or the gamepad's second button.
// The dead zone of the sticks is removed here, so any value but 0 is intended by the player.
class Input
{
public:
	static bool IsHeld(KeyCode inKey);
	static bool WentDown(KeyCode inKey);
	static bool WentUp(KeyCode inKey);

	// Key codes of letters and digits are positions on an American keyboard, whatever the player's layout: W is above
	// S. Returns the key of the letter at that position in the player's layout, or inKey if that is not a letter from A
	// to Z.
	static KeyCode KeyInLayout(KeyCode inKey);

	// Sticks and triggers are smoothed over a few frames; RawAxis is not. Returns 0 for an unknown name.
	static float Axis(std::string_view inName);
	static float RawAxis(std::string_view inName);
	// All axes are 0 for the rest of the frame, and smoothing starts again.
	static void ResetAxes();

	static const std::vector<Touch>& Touches();
	static Vector2 MousePosition(); // pixels from the lower left corner

	// The text typed in this frame. Only filled while text input is enabled, which also shows the keyboard on phones.
	// "\b" deletes a character.
	static const std::string& TypedText();
	static void SetTextInputEnabled(bool inIsWanted);
	static bool IsTextInputEnabled();

	// The first gamepad is the player's. An unplugged one stays listed as an empty name.
	static const std::vector<std::string>& GamepadNames();
	// Whether the player uses a gamepad: one is plugged in, and was used more recently than keys, mouse and touch
	// screen.
	static bool UsesGamepad();

	// Vibrates the player's gamepad, if it supports that. The strength is 0 to 1.
	static void Rumble(float inStrength, double inSeconds);
	static bool CanRumble();

	// The text last copied in this program. SetClipboard also offers it to other programs.
	static const std::string& Clipboard();
	static void SetClipboard(std::string inText);

	// A locked cursor is invisible and stays in the window; only its movement counts.
	static void SetCursorLocked(bool inIsLocked);
	static bool IsCursorLocked();

	// Sets where input comes from: the window, a script, or nullptr. Releases all keys and touches. Returns the
	// previous source.
	static InputSource* SetSource(InputSource* inSource);

	// Polls the source and updates the state. Called by Frame.
	static void Step();
};

} // namespace engine
