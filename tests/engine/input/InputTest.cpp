#include "engine/input/Input.h"
#include "apps/scripted/ScriptedInput.h"
#include "engine/frame/Frame.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

namespace engine
{

namespace
{

constexpr double FRAME = 1.0 / 30.0;

using Tell = std::function<void(InputFeed&)>;

// Feeds scripted input, one function per frame, and nothing afterwards.
struct FrameByFrame final : InputSource
{
	explicit FrameByFrame(std::vector<Tell> inFrames) : Frames(std::move(inFrames)) { Input::SetSource(this); }

	void Feed(InputFeed& outFeed) override
	{
		if (Next < Frames.size() && Frames[Next])
		{
			Frames[Next](outFeed);
		}
		++Next;
	}

	std::vector<Tell> Frames;
	std::size_t Next = 0;
};

// One letter per frame: went down, held, went up, or "." for neither.
std::string KeyHistory(KeyCode inKey, int inFrames)
{
	std::string history;
	for (int i = 0; i < inFrames; ++i)
	{
		Frame::Run(FRAME);
		history += Input::WentDown(inKey) ? 'd' : Input::IsHeld(inKey) ? 'h' : Input::WentUp(inKey) ? 'u' : '.';
	}
	return history;
}

// One letter per frame: began, moved, stationary, ended, cancelled, or "." without a touch.
std::string TouchHistory(int inFrames)
{
	std::string history;
	for (int i = 0; i < inFrames; ++i)
	{
		Frame::Run(FRAME);
		history += Input::Touches().empty() ? '.' : "BMSEC"[static_cast<int>(Input::Touches()[0].Phase)];
	}
	return history;
}

} // namespace

TEST(Input, KeyChangesAtMostOncePerFrameAndNoChangeIsLost)
{
	const Tell down = [](InputFeed& outFeed) { outFeed.SetKey(KeyCode::F, true); };
	const Tell up = [](InputFeed& outFeed) { outFeed.SetKey(KeyCode::F, false); };
	const Tell tap = [&](InputFeed& outFeed) { down(outFeed), up(outFeed); };
	const Tell lostFocus = [](InputFeed& outFeed) { outFeed.ReleaseAll(); };
	const std::pair<std::vector<Tell>, std::string> cases[] = {
	    {{down, nullptr, up}, "dhu..."},
	    {{down, down, up}, "dhu..."}, // key repeat of the system
	    {{tap}, "du...."},
	    {{[&](InputFeed& outFeed) { tap(outFeed), tap(outFeed); }}, "dudu.."},
	    {{down, lostFocus}, "du...."},
	    // Losing the focus also discards a queued tap.
	    {{[&](InputFeed& outFeed) { tap(outFeed), tap(outFeed); }, lostFocus}, "du...."},
	};
	for (const auto& [frames, history] : cases)
	{
		FrameByFrame source(frames);
		EXPECT_EQ(KeyHistory(KeyCode::F, 6), history);
	}
}

TEST(Input, ClickCountsWhereThePointerWasEvenIfItMovesOnInTheSameFrame)
{
	FrameByFrame source({[](InputFeed& outFeed) {
		for (const float place : {10.0f, 20.0f})
		{
			outFeed.MoveMouse({place, 0.0f}, {10.0f, 0.0f}, false);
			outFeed.SetKey(KeyCode::MouseLeft, true);
			outFeed.SetKey(KeyCode::MouseLeft, false);
		}
		outFeed.MoveMouse({30.0f, 0.0f}, {10.0f, 0.0f}, false);
	}});
	std::string history;
	for (int i = 0; i < 5; ++i)
	{
		history += KeyHistory(KeyCode::MouseLeft, 1);
		history += std::to_string(std::lround(Input::MousePosition().X)) + " ";
	}
	EXPECT_EQ(history, "d10 u10 d20 u20 .30 ");
}

TEST(Input, EndedTouchIsListedForOneMoreFrame)
{
	const Tell begin = [](InputFeed& outFeed) { outFeed.BeginTouch(3, {10, 20}); };
	const Tell move = [](InputFeed& outFeed) { outFeed.MoveTouch(3, {15, 20}); };
	const Tell end = [](InputFeed& outFeed) { outFeed.EndTouch(3); };
	const std::pair<std::vector<Tell>, std::string> cases[] = {
	    {{begin, nullptr, move, end}, "BSME.."},
	    {{[&](InputFeed& outFeed) { begin(outFeed), move(outFeed), end(outFeed); }}, "BE...."},
	    {{begin, [&](InputFeed& outFeed) { end(outFeed), begin(outFeed), end(outFeed); }}, "BEBE.."},
	    {{begin, [](InputFeed& outFeed) { outFeed.ReleaseAll(); }}, "BC...."},
	    {{begin, [](InputFeed&) { Input::SetSource(nullptr); }}, "BC...."},
	};
	for (const auto& [frames, history] : cases)
	{
		FrameByFrame source(frames);
		EXPECT_EQ(TouchHistory(6), history);
	}
}

TEST(Input, DeadZoneReadsZeroAndReleasingAStickIsNotSmoothed)
{
	const auto tell = [](float inValue) {
		return [inValue](InputFeed& outFeed) { outFeed.SetAxis("Joy1 Axis 3", inValue); };
	};
	FrameByFrame source({tell(0.1f), tell(-1.0f), nullptr, tell(0.0f), tell(1.0f)});

	Frame::Run(FRAME);
	EXPECT_EQ(Input::Axis("Joy1 Axis 3"), 0.0f);
	EXPECT_EQ(Input::RawAxis("Joy1 Axis 3"), 0.0f);
	Frame::Run(FRAME);
	EXPECT_FLOAT_EQ(Input::RawAxis("Joy1 Axis 3"), -1.0f);
	EXPECT_LT(Input::Axis("Joy1 Axis 3"), 0.0f);
	EXPECT_GT(Input::Axis("Joy1 Axis 3"), -1.0f);
	Frame::Run(FRAME);
	EXPECT_FLOAT_EQ(Input::Axis("Joy1 Axis 3"), -1.0f);
	Frame::Run(FRAME);
	EXPECT_EQ(Input::Axis("Joy1 Axis 3"), 0.0f);
	Frame::Run(FRAME);
	Input::ResetAxes();
	EXPECT_EQ(Input::Axis("Joy1 Axis 3"), 0.0f);
	EXPECT_EQ(Input::RawAxis("Joy1 Axis 3"), 0.0f);
}

TEST(Input, GentlePushOfAStickKeepsItsDirection)
{
	const auto push = [](float inX, float inY) {
		return [inX, inY](InputFeed& outFeed) {
			outFeed.SetAxis("Joy1 Axis 4", inX);
			outFeed.SetAxis("Joy1 Axis 5", inY);
		};
	};
	FrameByFrame source({push(0.12f, -0.12f), push(0.1f, 0.1f), push(0.05f, 1.0f)});
	const auto expect = [](float inX, float inY) {
		Frame::Run(FRAME);
		EXPECT_NEAR(Input::RawAxis("Joy1 Axis 4"), inX, 0.01f);
		EXPECT_NEAR(Input::RawAxis("Joy1 Axis 5"), inY, 0.01f);
	};
	expect(0.015f, -0.015f);
	EXPECT_GT(Input::RawAxis("Joy1 Axis 4"), 0.0f);
	expect(0.0f, 0.0f);
	expect(0.0f, 1.0f);
	EXPECT_EQ(Input::RawAxis("Joy1 Axis 4"), 0.0f) << "the stick is worn";
}

TEST(Input, ShortTriggerPullCountsForOneFrame)
{
	const auto tell = [](std::vector<float> inValues) {
		return [values = std::move(inValues)](InputFeed& outFeed) {
			for (const float value : values)
			{
				outFeed.SetAxis("Joy1 Axis 10", value);
			}
		};
	};
	const Tell pull = tell({0.5f, 1.0f, 0.3f, 0.0f});
	const Tell lostFocus = [](InputFeed& outFeed) { outFeed.ReleaseAll(); };
	// In tenths, frame by frame.
	const std::pair<std::vector<Tell>, std::vector<int>> cases[] = {
	    {{pull, nullptr, pull, nullptr}, {10, 0, 10, 0}},
	    {{tell({1.0f}), nullptr, tell({0.0f, 1.0f}), nullptr, tell({0.0f})}, {10, 10, 0, 10, 0}},
	    // A stick that jumps from one side to the other was released as well.
	    {{tell({-1.0f}), tell({-0.5f, 0.0f, 1.0f}), nullptr}, {-10, 10, 10}},
	    {{tell({0.0f}), [&](InputFeed& outFeed) { pull(outFeed), lostFocus(outFeed); }, nullptr}, {0, 0, 0}},
	};
	for (const auto& [frames, history] : cases)
	{
		FrameByFrame source(frames);
		for (std::size_t i = 0; i < history.size(); ++i)
		{
			Frame::Run(FRAME);
			EXPECT_EQ(std::lround(Input::RawAxis("Joy1 Axis 10") * 10.0f), history[i]) << i;
		}
	}
}

TEST(Input, UnpluggedGamepadStaysListedAndReleasesItsButtons)
{
	ScriptedInput script;
	Input::SetSource(&script);
	script.PlugGamepad(1, "Pad").Hold(GamepadKey(1, 4)).PlugGamepad(2, "Other").Wait(FRAME);
	script.PlugGamepad(1, "");

	Frame::Run(FRAME);
	EXPECT_EQ(Input::GamepadNames(), (std::vector<std::string>{"Pad", "Other"}));
	EXPECT_TRUE(Input::WentDown(GamepadKey(0, 4)));
	EXPECT_FALSE(Input::IsHeld(GamepadKey(2, 4)));
	Frame::Run(FRAME);
	EXPECT_EQ(Input::GamepadNames(), (std::vector<std::string>{"", "Other"}));
	EXPECT_TRUE(Input::WentUp(GamepadKey(1, 4)));
}

TEST(Input, ScriptedInputPlaysOverTime)
{
	ScriptedInput script;
	Input::SetSource(&script);
	script.Press(KeyCode::W, 1.0).Wait(0.5).MoveMouse({200, 100}, 0.2).Press(KeyCode::MouseLeft);
	script.Wait(1.0).Drag(0, {100, 100}, {160, 100}, 0.3).Wait(1.0).Press(KeyCode::W);

	int heldFrames = 0;
	int clickedFrames = 0;
	Vector2 turned;
	Vector2 dragged;
	int frames = 0;
	for (; !script.IsFinished(); ++frames)
	{
		Frame::Run(FRAME);
		heldFrames += Input::IsHeld(KeyCode::W);
		clickedFrames += Input::Axis("Mouse Left") > 0.0f;
		turned += {Input::RawAxis("Mouse X"), Input::RawAxis("Mouse Y")};
		dragged += Input::Touches().empty() ? Vector2() : Input::Touches()[0].Delta;
	}
	EXPECT_EQ(heldFrames, 30 + 1);
	EXPECT_EQ(clickedFrames, 1);
	EXPECT_NEAR(turned.X / turned.Y, 2.0f, 1e-4f);
	EXPECT_GT(turned.Y, 0.0f);
	EXPECT_NEAR(dragged.X, 60.0f, 1e-3f);
	EXPECT_NEAR(frames, 76, 1);
}

TEST(KeyCode, NamesAndNumbersStayCompatibleWithSavedSettings)
{
	const std::pair<int, const char*> cases[] = {
	    {0, "None"},
	    {27, "Escape"},
	    {32, "Space"},
	    {97, "A"},
	    {119, "W"},
	    {122, "Z"},
	    {304, "LeftShift"},
	    {323, "MouseLeft"},
	    {324, "MouseRight"},
	    {329, "Mouse7"},
	    {330, "GamepadButton0"},
	    {349, "GamepadButton19"},
	    {350, "Gamepad1Button0"},
	    {365, "Gamepad1Button15"},
	    {370, "Gamepad2Button0"},
	};
	for (const auto& [number, name] : cases)
	{
		EXPECT_EQ(KeyCodeName(static_cast<KeyCode>(number)), name);
		EXPECT_EQ(static_cast<int>(KeyCodeFromName(name)), number);
	}
	for (const char* name : {"", "w", "Gamepad", "Gamepad9Button0", "Gamepad1Button20", "Gamepad01Button1",
	                         "Gamepad1Button-1", "Gamepad1Button1x"})
	{
		EXPECT_EQ(KeyCodeFromName(name), KeyCode::None) << name;
	}
}

} // namespace engine
