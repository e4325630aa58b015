/*
 * Queues timed input actions and plays them into the engine's input feed frame by frame. The
 * public methods mostly wrap a function that reports to the feed and hand it to Add, which stamps
 * it with the start time that Wait moves on. Feed runs the due actions through PlayOn and drops
 * those whose progress has reached 1. An action's first run has progress 0 and a later one ends
 * it, so even an action without a duration is run in two frames.
 */
#include "apps/scripted/ScriptedInput.h"

#include "engine/core/Time.h"

#include <algorithm>

using engine::InputFeed;
using engine::KeyCode;
using engine::Time;
using engine::Vector2;

namespace
{

// Frame times are rounded. Tolerance in seconds.
constexpr double EARLY = 1e-6;

// Actions added during a frame start in the next, however long that is.
double FrameBegin()
{
	// An action added at time 10 has Begin 10. This gives less than 10 in that frame and 10 in the
	// next, where the action starts with progress 0.
	return Time::UnscaledNow() - Time::UnscaledDelta();
}

} // namespace

ScriptedInput& ScriptedInput::Add(double inSeconds, Play inWhat)
{
	// A start time that has passed is raised to now. It isn't moved on by inSeconds, so actions
	// without a Wait between them overlap.
	m_Begin = std::max(m_Begin, Time::UnscaledNow());
	m_Actions.push_back({.Begin = m_Begin, .Seconds = inSeconds, .What = std::move(inWhat)});
	return *this;
}

ScriptedInput& ScriptedInput::Wait(double inSeconds)
{
	m_Begin = std::max(m_Begin, Time::UnscaledNow()) + inSeconds;
	return *this;
}

ScriptedInput& ScriptedInput::Press(KeyCode inKey, double inSeconds)
{
	return Add(inSeconds, [inKey](InputFeed& outFeed, const Stretch& inStretch) {
		if (inStretch.To == 0.0f || inStretch.To == 1.0f)
		{
			outFeed.SetKey(inKey, inStretch.To == 0.0f);
		}
	});
}

ScriptedInput& ScriptedInput::Hold(KeyCode inKey)
{
	return Add(0.0, [inKey](InputFeed& outFeed, const Stretch&) { outFeed.SetKey(inKey, true); });
}

ScriptedInput& ScriptedInput::Release(KeyCode inKey)
{
	return Add(0.0, [inKey](InputFeed& outFeed, const Stretch&) { outFeed.SetKey(inKey, false); });
}

ScriptedInput& ScriptedInput::MoveAxis(std::string inName, float inValue, double inSeconds)
{
	return Add(inSeconds, [name = std::move(inName), inValue](InputFeed& outFeed, const Stretch& inStretch) {
		outFeed.SetAxis(name, inStretch.To < 1.0f ? inValue : 0.0f);
	});
}

ScriptedInput& ScriptedInput::MoveMouse(Vector2 inMovement, double inSeconds)
{
	return Add(inSeconds, [this, inMovement](InputFeed& outFeed, const Stretch& inStretch) {
		// Each run adds only the share since the last one, so the shares sum up to inMovement at
		// any frame rate. Y is negated for the position, which counts the other way.
		const Vector2 movement = inMovement * (inStretch.To - inStretch.From);
		m_MousePosition += Vector2{movement.X, -movement.Y};
		outFeed.MoveMouse(m_MousePosition, movement);
	});
}

ScriptedInput& ScriptedInput::PutMouse(Vector2 inPosition)
{
	return Add(0.0, [this, inPosition](InputFeed& outFeed, const Stretch&) {
		// The second run finds the mouse already there and reports no movement, unless another
		// action has moved it since.
		const Vector2 movement = inPosition - m_MousePosition;
		m_MousePosition = inPosition;
		outFeed.MoveMouse(inPosition, {movement.X, -movement.Y});
	});
}

ScriptedInput& ScriptedInput::Type(std::string inText)
{
	return Add(0.0, [text = std::move(inText)](InputFeed& outFeed, const Stretch& inStretch) {
		// Without this check the second run would type the text again.
		if (inStretch.To == 0.0f)
		{
			outFeed.TypeText(text);
		}
	});
}

ScriptedInput& ScriptedInput::TurnWheel(float inNotches)
{
	return Add(0.0, [inNotches](InputFeed& outFeed, const Stretch& inStretch) {
		if (inStretch.To == 0.0f)
		{
			outFeed.TurnWheel(inNotches);
		}
	});
}

ScriptedInput& ScriptedInput::Drag(int inFingerId, Vector2 inFrom, Vector2 inTo, double inSeconds, float inPressure)
{
	return Add(inSeconds, [=](InputFeed& outFeed, const Stretch& inStretch) {
		if (inStretch.To == 0.0f)
		{
			outFeed.BeginTouch(inFingerId, inFrom, inPressure);
			return;
		}
		outFeed.MoveTouch(inFingerId, inFrom + (inTo - inFrom) * inStretch.To, inPressure);
		if (inStretch.To == 1.0f)
		{
			outFeed.EndTouch(inFingerId);
		}
	});
}

ScriptedInput& ScriptedInput::Tap(int inFingerId, Vector2 inPosition, double inSeconds)
{
	return Drag(inFingerId, inPosition, inPosition, inSeconds);
}

ScriptedInput& ScriptedInput::PlugGamepad(int inGamepad, std::string inName)
{
	return Add(0.0, [inGamepad, name = std::move(inName)](InputFeed& outFeed, const Stretch&) {
		outFeed.SetGamepad(inGamepad, name);
	});
}

bool ScriptedInput::PlayOn(Action& outAction, InputFeed& outFeed)
{
	Stretch stretch{outAction.Reached, 0.0f};
	if (outAction.HasBegun)
	{
		const double gone = FrameBegin() - outAction.Begin;
		// With a duration of 0.3 seconds, 0.1 gone gives about 0.33. Without a duration the first
		// case applies, so nothing is divided by 0.
		stretch.To = gone > outAction.Seconds - EARLY ? 1.0f : static_cast<float>(gone / outAction.Seconds);
	}
	outAction.HasBegun = true;
	outAction.Reached = stretch.To;
	outAction.What(outFeed, stretch);
	return stretch.To == 1.0f;
}

void ScriptedInput::Feed(InputFeed& outFeed)
{
	// In the order in which they were added, not sorted by kind.
	std::erase_if(m_Actions, [&outFeed](Action& outAction) {
		return outAction.Begin < FrameBegin() + EARLY && PlayOn(outAction, outFeed);
	});
}
