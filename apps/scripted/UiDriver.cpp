/*
 * Turns the path of a UI element into a point on the screen and queues the mouse or finger input
 * that clicks or drags there. Click and Drag look up the point when they are called, not when the
 * script plays, so the element must already be visible then. Both end with a wait, because the
 * script's next actions would overlap with theirs otherwise.
 */
#include "apps/scripted/UiDriver.h"

#include "apps/scripted/ScriptedInput.h"
#include "engine/core/Scene.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"

#include <array>

using engine::Vector2;
using engine::Vector3;

namespace
{

constexpr double REACH_SECONDS = 0.1;
constexpr double PRESS_SECONDS = 0.1;
constexpr double DRAG_SECONDS = 0.4;

// The path may begin at any object.
engine::SceneObject* FindByPath(const std::string& inPath)
{
	// Menu/Panel/Button looks up Menu in the scene and then Panel/Button below it. Without a slash
	// the whole path is the name.
	const std::size_t end = inPath.find('/');
	engine::SceneObject* object = engine::FindObject(inPath.substr(0, end));
	return object != nullptr && end != std::string::npos ? object->Find(inPath.substr(end + 1)) : object;
}

} // namespace

bool UiDriver::FindPosition(const std::string& inPath, Vector2& outPlace, Vector2 inPart)
{
	const engine::SceneObject* object = FindByPath(inPath);
	const engine::Canvas* canvas = object != nullptr && object->IsActive() ? engine::Canvas::Find(*object) : nullptr;
	engine::UiRect* rect = canvas != nullptr ? engine::UiRect::Find(*object) : nullptr;
	if (rect == nullptr)
	{
		return false;
	}
	// Corner 0 is the origin, 3 lies along X and 1 along Y, so parts of 0.5 give the middle.
	const std::array<Vector3, 4> corners = rect->WorldCorners();
	outPlace =
	    canvas->WorldToScreen(corners[0] + (corners[3] - corners[0]) * inPart.X + (corners[1] - corners[0]) * inPart.Y);
	const engine::Rect screen{0.0f, 0.0f, static_cast<float>(engine::Screen::Width()),
	                          static_cast<float>(engine::Screen::Height())};
	// outPlace has been set even if it lies off the screen and the result is false.
	return screen.Contains(outPlace);
}

bool UiDriver::Click(const std::string& inPath, Vector2 inPart) const
{
	Vector2 place;
	if (!FindPosition(inPath, place, inPart))
	{
		return false;
	}
	if (m_Device == Device::Finger)
	{
		m_Script.Tap(0, place, PRESS_SECONDS);
	}
	else
	{
		m_Script.PutMouse(place).Wait(REACH_SECONDS).Press(engine::KeyCode::MouseLeft, PRESS_SECONDS);
	}
	// Counted from the start of the press: 0.1 seconds until the release and 0.1 before the next
	// action.
	m_Script.Wait(PRESS_SECONDS + REACH_SECONDS);
	return true;
}

bool UiDriver::Drag(const std::string& inPath, Vector2 inTo, Vector2 inPart) const
{
	Vector2 place;
	if (!FindPosition(inPath, place, inPart))
	{
		return false;
	}
	if (m_Device == Device::Finger)
	{
		m_Script.Drag(0, place, inTo, DRAG_SECONDS).Wait(DRAG_SECONDS + REACH_SECONDS);
		return true;
	}
	m_Script.PutMouse(place).Wait(REACH_SECONDS).Hold(engine::KeyCode::MouseLeft);
	constexpr int STEPS = 8;
	for (int i = 1; i <= STEPS; ++i)
	{
		// Eight moves 0.05 seconds apart, the last one to inTo itself.
		m_Script.Wait(DRAG_SECONDS / STEPS).PutMouse(place + (inTo - place) * (static_cast<float>(i) / STEPS));
	}
	m_Script.Wait(REACH_SECONDS).Release(engine::KeyCode::MouseLeft).Wait(REACH_SECONDS);
	return true;
}
