#pragma once

#include "engine/input/KeyCode.h"
#include "engine/maths/Vector.h"

#include <string>

namespace engine
{

// An event from an input source. Internal to `InputFeed` and `Input`.
struct InputEvent
{
	enum class Kind
	{
		KeyDown,
		KeyUp,
		Axis,
		Mouse,
		Wheel,
		TouchBegan,
		TouchMoved,
		TouchEnded,
		TouchCanceled,
		Text,
		Gamepad,
		ReleaseAll
	};

	Kind What = Kind::ReleaseAll;
	int Subject = 0; // key, finger or gamepad
	std::string Name{};
	float Value = 0.0f;
	Vector2 Position{};
	Vector2 Movement{};
};

} // namespace engine
