/*
 * Turns a fraction of time into a fraction of the way. ApplyEase answers the two ends itself and
 * picks a curve for what lies between. Sine, Quad, Cubic and Back are written once as In
 * functions, from which Reverse and Join derive the other forms.
 */
#include "engine/tween/Ease.h"

#include "engine/maths/Scalar.h"

#include <cmath>
#include <numbers>

namespace engine
{

namespace
{

// How far the Back functions overshoot.
constexpr float REACH = 1.70158f;

// Reverse makes an Out function from an In function; Join makes an InOut function.
template <class Function>
float Reverse(Function inIn, float inPart)
{
	return 1.0f - inIn(1.0f - inPart);
}

template <class Function>
float Join(Function inIn, float inPart)
{
	// Each half runs the In function at double speed and half height, the second one mirrored.
	// With Quad, 0.25 gives 0.125 and 0.75 gives 0.875.
	return inPart < 0.5f ? inIn(2.0f * inPart) * 0.5f : 1.0f - inIn(2.0f - 2.0f * inPart) * 0.5f;
}

float Sine(float inPart)
{
	return 1.0f - std::cos(inPart * std::numbers::pi_v<float> * 0.5f);
}

float Quad(float inPart)
{
	return inPart * inPart;
}

float Cubic(float inPart)
{
	return inPart * inPart * inPart;
}

float Back(float inPart)
{
	// Negative until about 0.63, with a lowest value of about -0.1 near 0.42.
	return inPart * inPart * ((REACH + 1.0f) * inPart - REACH);
}

float ElasticOut(float inPart)
{
	constexpr float SWING = 0.3f;
	// The shift by a quarter swing makes the sine -1 at the start, so the curve begins at 0.
	return std::exp2(-10.0f * inPart) * std::sin((inPart - SWING * 0.25f) * 2.0f * std::numbers::pi_v<float> / SWING) +
	       1.0f;
}

float BounceOut(float inPart)
{
	// Four arcs, each lower and shorter.
	constexpr float STEEPNESS = 7.5625f;
	constexpr float LENGTH = 2.75f;
	// Times are in units of 1 / LENGTH. At 0.5 the second arc applies: x is about -0.045, the
	// result about 0.766.
	constexpr float ARCS[][3] = {
	    {1.0f, 0.0f, 0.0f}, {2.0f, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {3.0f, 2.625f, 0.984375f}};
	for (const auto& [end, middle, floor] : ARCS)
	{
		if (inPart < end / LENGTH)
		{
			const float x = inPart - middle / LENGTH;
			return STEEPNESS * x * x + floor;
		}
	}
	return 1.0f;
}

} // namespace

float ApplyEase(Ease inEase, float inPart)
{
	// Makes both ends exact; the elastic curve alone would end at about 1.0005.
	if (inPart <= 0.0f || inPart >= 1.0f)
	{
		return Clamp01(inPart);
	}
	switch (inEase)
	{
	case Ease::Linear:
		return inPart;
	case Ease::SineIn:
		return Sine(inPart);
	case Ease::SineOut:
		return Reverse(Sine, inPart);
	case Ease::SineInOut:
		return Join(Sine, inPart);
	case Ease::QuadIn:
		return Quad(inPart);
	case Ease::QuadOut:
		return Reverse(Quad, inPart);
	case Ease::QuadInOut:
		return Join(Quad, inPart);
	case Ease::CubicIn:
		return Cubic(inPart);
	case Ease::CubicOut:
		return Reverse(Cubic, inPart);
	case Ease::CubicInOut:
		return Join(Cubic, inPart);
	case Ease::BackIn:
		return Back(inPart);
	case Ease::BackOut:
		return Reverse(Back, inPart);
	case Ease::BackInOut:
		return Join(Back, inPart);
	case Ease::ElasticOut:
		return ElasticOut(inPart);
	case Ease::BounceOut:
		return BounceOut(inPart);
	}
	return inPart;
}

} // namespace engine
