#pragma once

#include "engine/maths/Vector.h"

#include <SDL2/SDL.h>

struct _XDisplay;

namespace engine
{

// Hears of every single report of a mouse that is caught, over a line of its own to the display. SDL would tell the
// same ways, but its version 2.26 takes equal ones of one millisecond for one: of 8000 a second it loses nine tenths.
class RawMouse
{
public:
	explicit RawMouse(SDL_Window& inWindow);
	~RawMouse();
	RawMouse(const RawMouse&) = delete;
	RawMouse& operator=(const RawMouse&) = delete;

	// As long as it listens SDL tells of no movement. Where there is no X, it never does.
	void SetListening(bool inIsListening);
	// The way since the last call, in the mouse's own steps.
	Vector2 TakeWay();

private:
	_XDisplay* m_Display = nullptr;
	int m_Extension = 0;
	bool m_IsListening = false;
};

} // namespace engine
