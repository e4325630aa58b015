#pragma once

namespace engine
{

// How a change spreads over its time: slow where the name says In or Out.
enum class Ease
{
	Linear,
	SineIn,
	SineOut,
	SineInOut,
	QuadIn,
	QuadOut,
	QuadInOut,
	CubicIn,
	CubicOut,
	CubicInOut,
	BackIn,  // draws back first
	BackOut, // overshoots and returns
	BackInOut,
	ElasticOut,
	BounceOut
};

// What everything uses that names no other.
inline constexpr Ease DEFAULT_EASE = Ease::QuadOut;

// The way that is done at this part of the time, 0..1; some go beyond 0..1 in between.
float ApplyEase(Ease inEase, float inPart);

} // namespace engine
