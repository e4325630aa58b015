#pragma once

namespace engine
{

// Easing functions: slow at the start (In), at the end (Out), or at both.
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
	BackIn,  // moves backwards first
	BackOut, // overshoots and returns
	BackInOut,
	ElasticOut,
	BounceOut
};

// Used by all tweens that don't set another.
inline constexpr Ease DEFAULT_EASE = Ease::QuadOut;

// Maps the elapsed fraction of the time to the fraction of the way. Some functions leave 0..1 in between.
float ApplyEase(Ease inEase, float inPart);

} // namespace engine
