#pragma once

#include "engine/maths/Vector.h"

#include <SDL2/SDL.h>

#include <array>
#include <map>
#include <optional>

struct _XDisplay;

namespace engine
{

// Raw mouse input (raw input) while the mouse is captured, over a separate connection to the X server. SDL 2.26 would
// merge equal movements within a millisecond, which loses nine tenths of the events of an 8000 Hz mouse; all versions
// drop fractions of a step.
class RawMouse
{
public:
	explicit RawMouse(SDL_Window& inWindow);
	~RawMouse();
	RawMouse(const RawMouse&) = delete;
	RawMouse& operator=(const RawMouse&) = delete;

	// While it listens, SDL reports no mouse movement. Does nothing without X11.
	void SetListening(bool inIsListening);
	// Returns the movement since the last call, in the mouse's own steps.
	Vector2 TakeMotion();

private:
	class Axis
	{
	public:
		Axis() = default;
		// For tablets and virtual machines, which report absolute positions: scales their range to the screen's size.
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
	std::map<int, Axes> m_Devices; // that have moved since it listens
};

} // namespace engine
