#pragma once

#include "engine/maths/Vector.h"

#include <SDL2/SDL.h>

#include <array>
#include <map>
#include <optional>

struct _XDisplay;

namespace engine
{

// Hears of every single report of a mouse that is caught, over a line of its own to the display. SDL would tell the
// same ways, but its version 2.26 takes equal ones of one millisecond for one, and so loses nine tenths of 8000 a
// second; all versions cut off what is less than a step.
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
	Vector2 TakeMotion();

private:
	class Axis
	{
	public:
		Axis() = default;
		// Those of tablets and of virtual machines tell places on this length instead of ways. It stands for the
		// screen's.
		Axis(double inLength, int inPixels) : m_Scale(inPixels / inLength) {}
		float WayTo(double inTold);

	private:
		std::optional<double> m_Scale;
		std::optional<double> m_Place;
	};
	using Axes = std::array<Axis, 2>;

	Axes AxesOf(int inDevice) const;

	_XDisplay* m_Display = nullptr;
	int m_Extension = 0;
	bool m_IsListening = false;
	std::map<int, Axes> m_Devices; // that have told anything since it listens
};

} // namespace engine
