/*
 * Follows one pointer and turns its positions into press, click, drag, hover and scroll events.
 * MoveTo has to come before the other calls, because they work with the position and the hit that
 * it stores. Press fixes the targets for the whole gesture, Drag may take the pointer away from
 * the pressed object, and Release sends the final events and clears the targets. An element of the
 * UI always goes before a collider behind it.
 */
#include "engine/ui/PointerTracker.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Selectable.h"

#include <cmath>
#include <limits>

namespace engine
{

namespace
{

// A pointer that moves farther than this fraction of the screen's height begins a drag.
constexpr float DRAG_BEGIN = 0.012f;

// The last click of any pointer.
struct Click
{
	Ref<SceneObject> Target;
	Vector2 Place;
	// Lies far enough before time 0 that a first press right at the start is not taken for a
	// second one.
	double Time = -1.0;
};

Click& LastClick()
{
	// Shared by all trackers, so two quick taps by different fingers are compared as well.
	static Click click;
	return click;
}

float DragThreshold()
{
	// On a screen 1080 pixels high this is about 13 pixels.
	return DRAG_BEGIN * static_cast<float>(Screen::Height());
}

// Whether a double click's second half would hit what its first half has brought up.
bool IsStrayDoubleClick(const SceneObject* inTarget, Vector2 inPlace)
{
	constexpr double DOUBLE_CLICK_SECONDS = 0.3;
	const Click& last = LastClick();
	// A second click on the same target stays valid; only a different target at nearly the same
	// place is suspicious.
	return std::abs(Time::UnscaledNow() - last.Time) < DOUBLE_CLICK_SECONDS && last.Target.Get() != inTarget &&
	       (inPlace - last.Place).Length() < DragThreshold();
}

template <class Target>
SceneObject* FindTarget(SceneObject* inObject)
{
	for (SceneObject* object = inObject; object != nullptr; object = object->Parent())
	{
		for (Component* component : object->Components())
		{
			if (component->IsRunning() && dynamic_cast<Target*>(component) != nullptr)
			{
				// Returns the object and not the component, since Tell then calls every matching
				// component on it.
				return object;
			}
		}
	}
	return nullptr;
}

// Calls the handler of every component on the object that has the interface.
template <class Target, class Handler>
void Tell(const Ref<SceneObject>& inObject, Handler inHandler, const PointerEvent& inEvent)
{
	if (!inObject)
	{
		return;
	}
	// Copied, because a handler may change the object's list of components during the loop.
	const std::vector<Component*> components = inObject->Components();
	for (Component* component : components)
	{
		// Tested right before each call, so a component that an earlier handler has switched off
		// is left out.
		auto* target = component->IsRunning() ? dynamic_cast<Target*>(component) : nullptr;
		if (target == nullptr)
		{
			continue;
		}
		try
		{
			(target->*inHandler)(inEvent);
		}
		catch (const std::exception& error)
		{
			// A failing handler is logged here, so the other components still get the event and
			// the tracker completes its own state changes.
			Log::Exception(component->TypeName(), error);
		}
	}
}

SceneObject* FindCollider(Vector2 inScreen)
{
	const std::vector<Camera*>& cameras = Camera::All();
	// From the last camera to the first. A camera whose ray hits nothing lets the next one try.
	for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera)
	{
		const int mask = (*camera)->PointerMask() & (*camera)->LayerMask();
		// Cameras that draw into a texture are skipped, because a point on the screen is no point
		// in their picture.
		if (mask == 0 || (*camera)->TargetTexture() != nullptr || !(*camera)->PixelRect().Contains(inScreen))
		{
			continue;
		}
		const Ray ray = (*camera)->ScreenToRay(inScreen);
		if (const std::optional<RayHit> hit = PhysicsWorld::Raycast(ray, (*camera)->FarPlane(), mask))
		{
			return &hit->Collider->Holder();
		}
	}
	return nullptr;
}

} // namespace

PointerTracker::PointerTracker(int inPointerId, PointerButton inButton)
{
	m_Event.PointerId = inPointerId;
	m_Event.Button = inButton;
}

void PointerTracker::MoveTo(Vector2 inPosition, SceneObject* inHit)
{
	m_Event.Delta = inPosition - m_Event.Position;
	m_Event.Position = inPosition;
	m_Event.Hit = inHit;
	// Kept apart from the hit, because Press may store a collider there, which is not an element.
	m_IsOverElement = inHit != nullptr;
	if (m_IsDown)
	{
		Drag();
	}
}

void PointerTracker::Press()
{
	m_IsDown = true;
	m_Event.PressPosition = m_Event.Position;
	m_Event.IsDragging = false;
	SceneObject* hit = m_IsOverElement ? m_Event.Hit.Get() : FindCollider(m_Event.Position);
	m_Event.Hit = hit;
	m_Event.PressHit = hit;
	const Canvas* canvas = hit != nullptr ? Canvas::Find(*hit) : nullptr;
	m_Event.PressCamera = canvas != nullptr ? canvas->EventCamera() : nullptr;
	// Press and click are looked up separately and may go to different objects, such as a child
	// and its parent.
	m_Pressed = FindTarget<PressTarget>(hit);
	m_Clicked = FindTarget<ClickTarget>(hit);
	if (IsStrayDoubleClick(m_Clicked.Get(), m_Event.Position))
	{
		// Only the click is dropped; the press itself and a drag still work.
		m_Clicked = nullptr;
	}
	if (m_Event.Button == PointerButton::Left)
	{
		// A click beside all elements ends text input. Otherwise the selection stays, so that Enter can still close a
		// notice.
		SceneObject* target = FindTarget<Selectable>(hit);
		if (target != nullptr || Input::IsTextInputEnabled())
		{
			EventSystem::Select(target);
		}
	}
	Tell<PressTarget>(m_Pressed, &PressTarget::HandlePointerDown, m_Event);
}

void PointerTracker::Drag()
{
	if (!m_Event.IsDragging)
	{
		const float threshold = DragThreshold();
		if ((m_Event.Position - m_Event.PressPosition).SquaredLength() < threshold * threshold)
		{
			return;
		}
		// Searched from where the press began, not from what is under the pointer now. If nothing
		// there can be dragged, the press stays as it was and can still become a click.
		m_Dragged = FindTarget<DragTarget>(m_Event.PressHit.Get());
		if (!m_Dragged)
		{
			return;
		}
		m_Event.IsDragging = true;
		if (m_Pressed != m_Dragged)
		{
			// Dragging a list must not click the button on which the finger landed.
			Tell<PressTarget>(m_Pressed, &PressTarget::HandlePointerUp, m_Event);
			// Cleared so that Release does not send a second pointer up.
			m_Pressed = nullptr;
			m_Clicked = nullptr;
		}
		Tell<DragTarget>(m_Dragged, &DragTarget::HandleDragBegan, m_Event);
	}
	// A pointer that is held still during a drag sends nothing.
	if (m_Event.Delta.SquaredLength() > 0.0f)
	{
		Tell<DragTarget>(m_Dragged, &DragTarget::HandleDragged, m_Event);
	}
}

void PointerTracker::Release(bool inIsCanceled)
{
	if (!m_IsDown)
	{
		return;
	}
	// Cleared before any handler runs, so a nested Release returns at once.
	m_IsDown = false;
	if (!m_IsOverElement && m_Event.PressHit && Canvas::Find(*m_Event.PressHit) == nullptr)
	{
		// After a press on a collider, MoveTo has left the hit empty where there is no element.
		// The collider is looked up again, as the click below compares the targets.
		m_Event.Hit = FindCollider(m_Event.Position);
	}
	Tell<PressTarget>(m_Pressed, &PressTarget::HandlePointerUp, m_Event);
	if (!inIsCanceled && m_Clicked && m_Clicked == FindTarget<ClickTarget>(m_Event.Hit.Get()))
	{
		LastClick() = {m_Clicked, m_Event.Position, Time::UnscaledNow()};
		Tell<ClickTarget>(m_Clicked, &ClickTarget::HandlePointerClick, m_Event);
	}
	if (m_Event.IsDragging)
	{
		Tell<DragTarget>(m_Dragged, &DragTarget::HandleDragEnded, m_Event);
	}
	// Reset only after the handlers, so pointer up and click can still see that there was a drag.
	m_Event.IsDragging = false;
	m_Event.PressHit = nullptr;
	m_Pressed = nullptr;
	m_Clicked = nullptr;
	m_Dragged = nullptr;
}

void PointerTracker::Hover(bool inIsThere)
{
	SceneObject* hovered = inIsThere && m_IsOverElement ? FindTarget<HoverTarget>(m_Event.Hit.Get()) : nullptr;
	// Moving between children of the same target causes no events.
	if (m_Hovered == hovered)
	{
		return;
	}
	Tell<HoverTarget>(m_Hovered, &HoverTarget::HandlePointerLeft, m_Event);
	m_Hovered = hovered;
	Tell<HoverTarget>(m_Hovered, &HoverTarget::HandlePointerEntered, m_Event);
}

void PointerTracker::Scroll(Vector2 inNotches)
{
	m_Event.Scroll = inNotches;
	Tell<ScrollTarget>(FindTarget<ScrollTarget>(m_Event.Hit.Get()), &ScrollTarget::HandleScrolled, m_Event);
	// Reset so that later events do not carry an old scroll value.
	m_Event.Scroll = {};
}

} // namespace engine
