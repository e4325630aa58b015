#include "engine/ui/FocusNavigation.h"

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/FocusNeighbours.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace engine
{

namespace
{

using FocusNavigation::SelectedElement;
using FocusNeighbours::CanBeReached;
using FocusNeighbours::CanBeScrolledTo;
using FocusNeighbours::CanBeSelected;

// Key repeat of a held direction, in seconds: delay before the first repetition, then between the next ones.
constexpr double REPEAT_DELAY = 0.45;
constexpr double REPEAT_INTERVAL = 0.12;
// Dead zone: a stick counts as a direction from this deflection on.
constexpr float STICK = 0.6f;
// Seconds without a selection until a gamepad gets one: by then a new screen has appeared completely.
constexpr double INITIAL_FOCUS_DELAY = 0.5;
// Seconds before a gamepad selects the way out: by then the player has released jump and fire, and has seen the button.
constexpr double PAGE_EXIT_DELAY = 3.0;

// Remembered focus. Lists are often rebuilt while another screen covers them; then the element at the same index
// counts.
struct Place
{
	Ref<Selectable> Element;
	Ref<SceneObject> List;
	int Index = 0;

	Place() = default;
	explicit Place(Selectable& inElement);

	bool IsGone() const { return !Element && !List; }
	bool IsSame(const Place& inOther) const { return Element ? Element == inOther.Element : List == inOther.List; }
};

struct KeyState
{
	bool ShowsSelection = false;
	Vector2 HeldDirection;
	double NextMove = 0.0;
	bool IsMoveTaken = false; // the held direction changes the selected element
	double LostSince = 0.0;   // last time when a usable element was selected
	Ref<Selectable> WayOut;   // selected only after a delay
	double WayOutSince = 0.0;
	// The last step by keys or gamepad, to undo it.
	Ref<Selectable> StepFrom;
	Ref<Selectable> StepTo;
	Vector2 StepBy;
	Place Last; // the latest focus
	// Earlier focus on screens that others have covered since, the latest last.
	std::vector<Place> Left;
};

KeyState& Keys()
{
	static KeyState state;
	return state;
}

Vector2 ReadDirection()
{
	const auto held = [](KeyCode inKey) { return Input::IsHeld(inKey) ? 1.0f : 0.0f; };
	const Vector2 way{held(KeyCode::RightArrow) - held(KeyCode::LeftArrow) + Input::RawAxis("Joy1 Axis 1") +
	                      Input::RawAxis("Joy1 Axis 6"),
	                  held(KeyCode::UpArrow) - held(KeyCode::DownArrow) - Input::RawAxis("Joy1 Axis 2") +
	                      Input::RawAxis("Joy1 Axis 7")};
	if (std::max(std::abs(way.X), std::abs(way.Y)) < STICK)
	{
		return {};
	}
	return std::abs(way.X) > std::abs(way.Y) ? Vector2{way.X > 0.0f ? 1.0f : -1.0f, 0.0f}
	                                         : Vector2{0.0f, way.Y > 0.0f ? 1.0f : -1.0f};
}

// Focus starts at a screen's largest element; of several alike, at the first in reading order.
bool IsBetterInitialFocus(const Rect& inArea, const Rect& inBest)
{
	constexpr float ALIKE = 0.01f;
	const float size = inArea.Width * inArea.Height;
	const float best = inBest.Width * inBest.Height;
	if (std::abs(size - best) > best * ALIKE)
	{
		return size > best;
	}
	const Vector2 way = inArea.Center() - inBest.Center();
	return std::abs(way.Y) > 0.5f * inBest.Height ? way.Y > 0.0f : way.X < 0.0f;
}

// Returns the element where the focus starts on the screen or within `inWithin`, or nullptr. `inIsMeant`: the player
// has pressed a key, so elements that are never selected automatically count, too.
Selectable* FindInitialFocus(bool inIsMeant, const SceneObject* inWithin = nullptr)
{
	Selectable* best = nullptr;
	Rect bestArea;
	for (Selectable* element : Selectable::AllRunning())
	{
		const Rect area = element->ScreenArea();
		const bool isAllowed =
		    (inIsMeant || element->Navigation().IsBeginning) &&
		    (inWithin == nullptr || (element->Holder().IsInSubtreeOf(*inWithin) && &element->Holder() != inWithin));
		if (isAllowed && IsBetterInitialFocus(area, bestArea) && CanBeReached(*element))
		{
			best = element;
			bestArea = area;
		}
	}
	return best;
}

// Returns the index of the list's child that contains the element.
int IndexIn(const SceneObject& inList, const SceneObject& inElement)
{
	const SceneObject* child = &inElement;
	while (child->Parent() != &inList)
	{
		child = child->Parent();
	}
	return child->SiblingIndex();
}

Place::Place(Selectable& inElement) : Element(&inElement)
{
	const SceneObject* parent = inElement.Holder().Parent();
	if (const auto* layout = parent != nullptr ? parent->GetComponentInParents<LayoutGroup>() : nullptr)
	{
		List = &layout->Holder();
		Index = IndexIn(*List, inElement.Holder());
	}
}

// Returns the element nearest to the remembered index, or nullptr if the list is not visible.
Selectable* FindInList(const Place& inPlace)
{
	Selectable* best = nullptr;
	int bestWay = 0;
	bool isSeen = false;
	for (Selectable* element : Selectable::AllRunning())
	{
		const SceneObject* parent = element->Holder().Parent(); // the list itself may be a button
		if (!inPlace.List || parent == nullptr || !parent->IsInSubtreeOf(*inPlace.List) || !CanBeSelected(*element))
		{
			continue;
		}
		const bool isInReach = element->IsClickable();
		isSeen = isSeen || isInReach;
		const int way = std::abs(IndexIn(*inPlace.List, element->Holder()) - inPlace.Index);
		if ((best == nullptr || way < bestWay) && (isInReach || CanBeScrolledTo(*element, *element)))
		{
			best = element;
			bestWay = way;
		}
	}
	return isSeen ? best : nullptr;
}

Selectable* FindAgain(const Place& inPlace)
{
	Selectable* element = inPlace.Element.Get();
	if (element == nullptr || !element->IsRunning() || !CanBeSelected(*element))
	{
		return FindInList(inPlace);
	}
	// If something covers the element, that comes first, not its neighbours in the list.
	return element->IsClickable() ? element : CanBeScrolledTo(*element, *element) ? FindInList(inPlace) : nullptr;
}

// Returns the element that had the focus before another screen opened, or nullptr if that screen is still open.
Selectable* TakeRememberedFocus()
{
	KeyState& state = Keys();
	if (Selectable* found = FindAgain(state.Last))
	{
		return found;
	}
	for (std::size_t i = state.Left.size(); i-- > 0;)
	{
		// Elements that are never selected automatically don't get the focus back automatically, either.
		Selectable* found = FindAgain(state.Left[i]);
		if (found != nullptr && found->Navigation().IsBeginning)
		{
			state.Left.resize(i);
			return found;
		}
	}
	return nullptr;
}

// Returns the element that a list has laid over the chosen item, such as its buttons, or nullptr.
Selectable* FindOverlay()
{
	const Selectable* last = Keys().Last.Element.Get();
	const auto* list = last != nullptr && last->IsRunning() ? last->GetComponentInParents<ScrollView>() : nullptr;
	const SceneObject* hit = list != nullptr ? EventSystem::FindAt(last->ScreenArea().Center()) : nullptr;
	auto* cover =
	    hit != nullptr && hit->IsInSubtreeOf(list->Holder()) ? hit->GetComponentInParents<Selectable>() : nullptr;
	if (cover == nullptr || cover == last || !CanBeReached(*cover))
	{
		return nullptr;
	}
	// Prefers a button on the cover, because pressing the cover itself may undo the choice.
	Selectable* button = FindInitialFocus(false, &cover->Holder());
	return button != nullptr ? button : cover;
}

void RememberLast()
{
	KeyState& state = Keys();
	std::erase_if(state.Left, [&](const Place& inPlace) { return inPlace.IsGone() || inPlace.IsSame(state.Last); });
	// A page that was left by its way out starts anew the next time.
	const Selectable* last = state.Last.Element.Get();
	if (last == nullptr || last->IsRunning() || !last->Navigation().IsWayOut)
	{
		state.Left.push_back(state.Last);
	}
}

Selectable* FindPosition(bool inIsMeant)
{
	if (Selectable* cover = FindOverlay())
	{
		RememberLast();
		return cover;
	}
	if (Selectable* place = TakeRememberedFocus())
	{
		return place;
	}
	Selectable* beginning = FindInitialFocus(inIsMeant);
	if (beginning != nullptr)
	{
		RememberLast();
	}
	return beginning;
}

Selectable* FindPageExit()
{
	KeyState& state = Keys();
	Selectable* wayOut = FindInitialFocus(true);
	if (wayOut != state.WayOut.Get())
	{
		state.WayOut = wayOut;
		state.WayOutSince = Time::UnscaledNow();
	}
	return Time::UnscaledNow() - state.WayOutSince > PAGE_EXIT_DELAY ? wayOut : nullptr;
}

void GoTo(Selectable& inPlace)
{
	if (auto* list = inPlace.GetComponentInParents<ScrollView>())
	{
		list->Reveal(UiRect::Get(inPlace.Holder()));
	}
	inPlace.Select();
	Keys().Last = Place(inPlace);
}

// Returns the scroll view for the right stick, and for directions that lead to no element: the largest one that hides
// some of its content, or nullptr. The one that contains the selection scrolls with it.
ScrollView* FindScrollTarget()
{
	const Selectable* selected = SelectedElement();
	ScrollView* largest = nullptr;
	float size = 0.0f;
	for (ScrollView* view : FindComponents<ScrollView>())
	{
		const Rect area = UiRect::Get(view->Holder()).Local();
		const bool isHere = selected != nullptr && selected->Holder().IsInSubtreeOf(view->Holder());
		if (!isHere && view->CanScroll() && area.Width * area.Height > size)
		{
			largest = view;
			size = area.Width * area.Height;
		}
	}
	return largest;
}

// The opposite direction undoes the last step, whatever else lies there. But a list is walked through to its end.
Selectable* FindWayBack(const Selectable& inFrom, Vector2 inDirection)
{
	const KeyState& state = Keys();
	Selectable* before = state.StepFrom.Get();
	const bool isWayBack = inFrom.Navigation().Mode == NavigationMode::Automatic && state.StepTo == &inFrom &&
	                       state.StepBy == inDirection * -1.0f && before != nullptr && before->IsRunning() &&
	                       CanBeReached(*before) &&
	                       before->GetComponentInParents<ScrollView>() == inFrom.GetComponentInParents<ScrollView>();
	return isWayBack ? before : nullptr;
}

void Move(Selectable& inElement, Vector2 inDirection, bool inIsNew)
{
	KeyState& state = Keys();
	state.ShowsSelection = true;
	// Holding a slider's direction leads to its end, not on to the next element.
	state.IsMoveTaken = inElement.HandleMove(inDirection) || (!inIsNew && state.IsMoveTaken);
	if (state.IsMoveTaken)
	{
		return;
	}
	Selectable* before = FindWayBack(inElement, inDirection);
	if (Selectable* next = before != nullptr ? before : FocusNeighbours::Find(inElement, inDirection))
	{
		state.StepFrom = &inElement;
		state.StepTo = next;
		state.StepBy = inDirection;
		GoTo(*next);
	}
	else if (ScrollView* view = FindScrollTarget())
	{
		constexpr float NOTCHES = 2.0f;
		view->Scroll(NOTCHES * (view->IsVertical() ? inDirection.Y : -inDirection.X));
	}
}

void StepKeys()
{
	KeyState& state = Keys();
	Selectable* element = SelectedElement();
	if (Input::IsTextInputEnabled())
	{
		return;
	}
	const Vector2 direction = ReadDirection();
	const bool isNew = !(direction == state.HeldDirection);
	state.HeldDirection = direction;
	const bool isMeant = (isNew && !(direction == Vector2())) || EventSystem::IsSubmitPressed();
	// Only gamepads need it in every frame, and the hit test is slow.
	const bool isAsked = isMeant || (Input::UsesGamepad() && !Input::IsCursorLocked());
	// A notice may cover the selected element, which must not be pressed through it.
	const bool isLost = element == nullptr || !element->CanInteract() || (isAsked && !element->IsClickable());
	if (!isLost)
	{
		state.LostSince = Time::UnscaledNow();
		if (state.Last.Element != element)
		{
			RememberLast(); // a notice has selected its own button
			state.Last = Place(*element);
		}
	}
	if (isLost)
	{
		// While the cursor is locked, the input controls the character, not the UI.
		const bool isWanted = !Input::IsCursorLocked() &&
		                      (isMeant || (isAsked && Time::UnscaledNow() - state.LostSince > INITIAL_FOCUS_DELAY));
		Selectable* place = isWanted ? FindPosition(isMeant) : nullptr;
		if (isWanted && place == nullptr)
		{
			place = FindPageExit();
		}
		if (place != nullptr)
		{
			state.ShowsSelection = true;
			state.NextMove = Time::UnscaledNow() + REPEAT_DELAY;
			GoTo(*place);
		}
	}
	else if (!(direction == Vector2()) && (isNew || Time::UnscaledNow() >= state.NextMove))
	{
		state.NextMove = Time::UnscaledNow() + (isNew ? REPEAT_DELAY : REPEAT_INTERVAL);
		Move(*element, direction, isNew);
	}
	else if (EventSystem::IsSubmitPressed())
	{
		state.ShowsSelection = true;
		state.StepTo = nullptr; // no direction leads back from the next page
		element->HandleSubmit();
	}
}

void StepScrolling()
{
	constexpr float LEAST = 0.25f;
	constexpr float NOTCHES_PER_SECOND = 12.0f;
	const Vector2 stick{Input::RawAxis("Joy1 Axis 4"), Input::RawAxis("Joy1 Axis 5")};
	if (std::max(std::abs(stick.X), std::abs(stick.Y)) < LEAST || Input::IsCursorLocked())
	{
		return;
	}
	ScrollView* view = FindScrollTarget();
	const float way = view == nullptr ? 0.0f : view->IsVertical() ? stick.Y : stick.X;
	if (std::abs(way) >= LEAST)
	{
		view->Scroll(-way * NOTCHES_PER_SECOND * Time::UnscaledDelta());
	}
}

} // namespace

Selectable* FocusNavigation::SelectedElement()
{
	const SceneObject* selected = EventSystem::Selected();
	auto* element = selected != nullptr ? selected->GetComponent<Selectable>() : nullptr;
	return element != nullptr && element->IsRunning() ? element : nullptr;
}

bool FocusNavigation::ShowsSelection()
{
	return Keys().ShowsSelection;
}

void FocusNavigation::HideSelection()
{
	Keys().ShowsSelection = false;
}

void FocusNavigation::Step()
{
	StepKeys();
	StepScrolling();
}

} // namespace engine
