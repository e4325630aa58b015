#pragma once

#include "engine/input/Input.h"

// What all parts of the match's display share.
class HUDBase
{
public:
	// The mouse belongs to the screens again.
	static void UnlockCurosr() { engine::Input::SetCursorLocked(false); }
};
