#pragma once

#include "engine/input/InputSource.h"

#include <functional>
#include <vector>

// Simulates input devices by a script, for tests and for clients without a player.
//
//     ScriptedInput script;
//     engine::Input::SetSource(&script);
//     script.Press(KeyCode::W, 2.0).Wait(0.5).Press(KeyCode::Space).Wait(1.0).Drag(0, {100, 100}, {160, 100}, 0.3);
//
// Actions start now, or after the preceding `Wait`s; only `Wait` delays what follows. Times are in unscaled seconds;
// without one an action lasts a single frame.
class ScriptedInput final : public engine::InputSource
{
public:
	ScriptedInput& Wait(double inSeconds);

	ScriptedInput& Press(engine::KeyCode inKey, double inSeconds = 0.0);
	// Holds the key until `Release`.
	ScriptedInput& Hold(engine::KeyCode inKey);
	ScriptedInput& Release(engine::KeyCode inKey);

	// A stick goes back to 0 afterwards.
	ScriptedInput& MoveAxis(std::string inName, float inValue, double inSeconds = 0.0);
	// In the mouse's steps, spread evenly over the time.
	ScriptedInput& MoveMouse(engine::Vector2 inMovement, double inSeconds = 0.0);
	// Jumps to a point on the screen.
	ScriptedInput& PutMouse(engine::Vector2 inPosition);
	ScriptedInput& TurnWheel(float inNotches);
	ScriptedInput& Type(std::string inText);

	// Touches, moves evenly and lifts the finger.
	ScriptedInput& Drag(int inFingerId, engine::Vector2 inFrom, engine::Vector2 inTo, double inSeconds,
	                    float inPressure = 1.0f);
	ScriptedInput& Tap(int inFingerId, engine::Vector2 inPosition, double inSeconds = 0.0);

	ScriptedInput& PlugGamepad(int inGamepad, std::string inName);

	// Whether the script has ended.
	bool IsFinished() const { return m_Actions.empty(); }

	void Feed(engine::InputFeed& outFeed) override;

private:
	// The progress of an action since it was last run, from 0 to 1. The first run has `To` at 0, the last one at 1.
	struct Stretch
	{
		float From = 0.0f;
		float To = 0.0f;
	};
	using Play = std::function<void(engine::InputFeed&, const Stretch&)>;
	struct Action
	{
		double Begin = 0.0;
		double Seconds = 0.0;
		bool HasBegun = false;
		float Reached = 0.0f;
		Play What;
	};

	ScriptedInput& Add(double inSeconds, Play inWhat);
	// Runs an action. Returns whether it has ended.
	static bool PlayOn(Action& outAction, engine::InputFeed& outFeed);

	std::vector<Action> m_Actions;
	double m_Begin = 0.0; // start time of the next action
	engine::Vector2 m_MousePosition;
};
