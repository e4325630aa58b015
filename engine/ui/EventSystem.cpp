#include "engine/ui/EventSystem.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasBuilder.h"
#include "engine/ui/FocusNavigation.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/InheritedState.h"
#include "engine/ui/PointerTracker.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <memory>

namespace engine
{

namespace
{

const Registration<EventSystem> EVENT_SYSTEM_REGISTRATION("EventSystem");

struct EventState
{
	Ref<SceneObject> Selected;
	bool HasMultiTouch = true;
	bool HasMouse = false;
	// One tracker per mouse button, and one per finger.
	std::vector<std::unique_ptr<PointerTracker>> Mouse;
	std::vector<std::unique_ptr<PointerTracker>> Fingers;

	EventState()
	{
		for (const PointerButton button : {PointerButton::Left, PointerButton::Right, PointerButton::Middle})
		{
			Mouse.push_back(std::make_unique<PointerTracker>(PointerEvent::MOUSE, button));
		}
	}
};

EventState& TheEventState()
{
	static EventState state;
	return state;
}

void StepMouse()
{
	EventState& state = TheEventState();
	const Vector2 position = Input::MousePosition();
	// Without any movement there may be no mouse, and a locked cursor points nowhere.
	state.HasMouse = state.HasMouse || !(position == Vector2());
	const bool isThere = state.HasMouse && !Input::IsCursorLocked();
	SceneObject* hit = isThere ? EventSystem::FindAt(position) : nullptr;
	constexpr KeyCode BUTTONS[] = {KeyCode::MouseLeft, KeyCode::MouseRight, KeyCode::MouseMiddle};
	for (std::size_t i = 0; i < state.Mouse.size(); ++i)
	{
		PointerTracker& pointer = *state.Mouse[i];
		pointer.MoveTo(position, hit);
		if (Input::WentDown(BUTTONS[i]) && isThere)
		{
			FocusNavigation::HideSelection();
			pointer.Press();
		}
		if (Input::WentUp(BUTTONS[i]))
		{
			pointer.Release();
		}
	}
	PointerTracker& left = *state.Mouse.front();
	left.Hover(isThere);
	if (const float notches = Input::RawAxis("Mouse ScrollWheel"); notches != 0.0f)
	{
		left.Scroll({0.0f, notches});
	}
}

PointerTracker& FindFinger(int inFingerId)
{
	std::vector<std::unique_ptr<PointerTracker>>& fingers = TheEventState().Fingers;
	for (const std::unique_ptr<PointerTracker>& finger : fingers)
	{
		if (finger->PointerId() == inFingerId)
		{
			return *finger;
		}
	}
	return *fingers.emplace_back(std::make_unique<PointerTracker>(inFingerId, PointerButton::Left));
}

void StepFinger(const Touch& inTouch)
{
	EventState& state = TheEventState();
	const bool isOver = inTouch.Phase == TouchPhase::Ended || inTouch.Phase == TouchPhase::Canceled;
	if (inTouch.Phase == TouchPhase::Began && !state.HasMultiTouch && !state.Fingers.empty())
	{
		return;
	}
	PointerTracker& pointer = FindFinger(inTouch.FingerId);
	pointer.MoveTo(inTouch.Position, EventSystem::FindAt(inTouch.Position));
	pointer.Hover(!isOver);
	if (inTouch.Phase == TouchPhase::Began)
	{
		FocusNavigation::HideSelection();
		pointer.Press();
	}
	if (isOver)
	{
		pointer.Release(inTouch.Phase == TouchPhase::Canceled);
	}
}

void StepFingers()
{
	const std::vector<Touch>& touches = Input::Touches();
	// Removes fingers that were lifted in the last frame.
	std::erase_if(TheEventState().Fingers, [&touches](const std::unique_ptr<PointerTracker>& inFinger) {
		return std::none_of(touches.begin(), touches.end(),
		                    [&inFinger](const Touch& inTouch) { return inTouch.FingerId == inFinger->PointerId(); });
	});
	for (const Touch& touch : touches)
	{
		StepFinger(touch);
	}
}

// Hit test: returns the topmost graphic at a point of the canvas's drawing that blocks pointers, or nullptr.
SceneObject* FindIn(SceneObject& inObject, const Canvas& inTop, const CanvasPlane& inPlane, InheritedState inState,
                    Vector2 inPoint)
{
	if (!inObject.IsActive())
	{
		return nullptr;
	}
	UiRect* rect = UiRect::Find(inObject);
	const Rect clip = inState.Clip;
	if (rect != nullptr)
	{
		const Canvas* canvas = rect->Parts().Canvas;
		if (canvas != nullptr && canvas != &inTop && canvas->OverridesSorting())
		{
			return nullptr;
		}
		inState.AddGroup(*rect);
		inState.AddMask(*rect, inPlane);
	}
	const std::vector<SceneObject*>& children = inObject.Children();
	for (auto child = children.rbegin(); child != children.rend(); ++child)
	{
		if (SceneObject* found = FindIn(**child, inTop, inPlane, inState, inPoint))
		{
			return found;
		}
	}
	const Graphic* graphic = rect != nullptr ? rect->Parts().Graphic : nullptr;
	const bool isHit = graphic != nullptr && graphic->IsPointerTarget() && inState.BlocksPointers &&
	                   inState.Alpha > 0.0f && clip.Contains(inPoint) &&
	                   rect->Local().Contains(inPlane.PlaceOf(inObject).ToLocal(inPoint));
	return isHit ? &inObject : nullptr;
}

} // namespace

void EventSystem::HandleDisabled()
{
	EventState& state = TheEventState();
	for (const std::unique_ptr<PointerTracker>& pointer : state.Mouse)
	{
		pointer->Release(true);
		pointer->Hover(false);
	}
	for (const std::unique_ptr<PointerTracker>& pointer : state.Fingers)
	{
		pointer->Release(true);
		pointer->Hover(false);
	}
	Select(nullptr);
}

SceneObject* EventSystem::Selected()
{
	return TheEventState().Selected.Get();
}

void EventSystem::Select(SceneObject* inObject)
{
	EventState& state = TheEventState();
	if (state.Selected == inObject)
	{
		return;
	}
	Selectable* previous = FocusNavigation::SelectedElement();
	state.Selected = inObject;
	if (previous != nullptr)
	{
		previous->HandleDeselected();
		previous->UpdateState();
	}
	// The callbacks above may have selected something else.
	Selectable* next = state.Selected == inObject ? FocusNavigation::SelectedElement() : nullptr;
	if (next != nullptr)
	{
		next->HandleSelected();
		next->UpdateState();
	}
}

bool EventSystem::ShowsSelection()
{
	return FocusNavigation::ShowsSelection() || Input::UsesGamepad();
}

bool EventSystem::IsSubmitPressed()
{
	return !Input::IsTextInputEnabled() && (Input::WentDown(KeyCode::Return) || Input::WentDown(KeyCode::KeypadEnter) ||
	                                        Input::WentDown(KeyCode::GamepadButton0));
}

bool EventSystem::IsPointerOver()
{
	const auto isOver = [](const std::unique_ptr<PointerTracker>& inPointer) { return inPointer->IsOverElement(); };
	const EventState& state = TheEventState();
	return isOver(state.Mouse.front()) || std::any_of(state.Fingers.begin(), state.Fingers.end(), isOver);
}

bool EventSystem::IsPointerOver(int inFingerId)
{
	const EventState& state = TheEventState();
	const auto isOver = [inFingerId](const std::unique_ptr<PointerTracker>& inPointer) {
		return inPointer->PointerId() == inFingerId && inPointer->IsOverElement();
	};
	return isOver(state.Mouse.front()) || std::any_of(state.Fingers.begin(), state.Fingers.end(), isOver);
}

SceneObject* EventSystem::FindAt(Vector2 inScreen)
{
	const std::vector<Canvas*>& order = CanvasBuilder::Order();
	for (auto canvas = order.rbegin(); canvas != order.rend(); ++canvas)
	{
		Vector3 world;
		if ((*canvas)->ScreenToWorld(inScreen, world))
		{
			const CanvasPlane plane((*canvas)->RootCanvas());
			const InheritedState above = InheritedState::Above((*canvas)->Holder());
			if (SceneObject* found = FindIn((*canvas)->Holder(), **canvas, plane, above, plane.ToDrawing(world)))
			{
				return found;
			}
		}
	}
	return nullptr;
}

bool EventSystem::HasMultiTouch()
{
	return TheEventState().HasMultiTouch;
}

void EventSystem::SetMultiTouch(bool inHasMultiTouch)
{
	TheEventState().HasMultiTouch = inHasMultiTouch;
}

void EventSystem::Step()
{
	if (Canvas::All().empty())
	{
		// Colliders receive pointer events as well, but only in menus, and these have canvases.
		return;
	}
	StepMouse();
	StepFingers();
	FocusNavigation::Step();
}

} // namespace engine
