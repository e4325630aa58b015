#include "engine/ui/EventSystem.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasPainter.h"
#include "engine/ui/ElementState.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/PointerTracker.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <memory>

namespace engine
{

namespace
{

const Registration<EventSystem> EVENT_SYSTEM_REGISTRATION("EventSystem");

// A held direction goes on after the first of these times, then again after each of the second.
constexpr double FIRST_REPEAT = 0.45;
constexpr double NEXT_REPEAT = 0.12;
// From how far a stick counts as a direction.
constexpr float STICK = 0.6f;
// How much a way aside is longer than one straight ahead, squared.
constexpr float STRAIGHT = 4.0f;
// What lies before any part of a wide element is straight ahead of it, too. This much of its way aside still counts, so
// of several the middle one is next.
constexpr float BEFORE_A_PART = 0.01f;
// What one is worth that lies before no part of the element: a row goes on past a gap rather than down to the next one.
constexpr float OFF_LINE = 0.25f;
// What one that lies more aside than ahead is worth.
constexpr float ASIDE = 0.25f;
// A new screen has come whole by then, and a gamepad's player sees where he is.
constexpr double UNTIL_BEGINNING = 0.5;
// Whoever jumped or fired when the screen came has stopped by then, and sees the way out, too.
constexpr double UNTIL_WAY_OUT = 3.0;

// Where the player was. Lists are often filled anew while another screen covers them: then it is what stands there now.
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

struct State
{
	Ref<SceneObject> Selected;
	bool ShowsSelection = false;
	bool HasMultiTouch = true;
	bool HasMouse = false;
	// One for each button of the mouse, then the fingers.
	std::vector<std::unique_ptr<PointerTracker>> Mouse;
	std::vector<std::unique_ptr<PointerTracker>> Fingers;
	Vector2 HeldDirection;
	double NextMove = 0.0;
	bool IsMoveTaken = false; // by the selected element, which the held direction changes
	double LostSince = 0.0;   // nothing that could be pressed is selected
	Ref<Selectable> WayOut;   // all that a screen has to press, though nobody begins there by himself
	double WayOutSince = 0.0;
	// The last step by keys or gamepad.
	Ref<Selectable> StepFrom;
	Ref<Selectable> StepTo;
	Vector2 StepBy;
	Place Last; // where he was last
	// Where he was on the screens that others have covered since, the latest last.
	std::vector<Place> Left;

	State()
	{
		for (const PointerButton button : {PointerButton::Left, PointerButton::Right, PointerButton::Middle})
		{
			Mouse.push_back(std::make_unique<PointerTracker>(PointerEvent::MOUSE, button));
		}
	}
};

State& TheState()
{
	static State state;
	return state;
}

Selectable* SelectedElement()
{
	const SceneObject* selected = TheState().Selected.Get();
	auto* element = selected != nullptr ? selected->GetComponent<Selectable>() : nullptr;
	return element != nullptr && element->IsRunning() ? element : nullptr;
}

void StepMouse()
{
	State& state = TheState();
	const Vector2 position = Input::MousePosition();
	// Who never moved a mouse has none, and a locked one points nowhere.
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
			state.ShowsSelection = false;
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
	std::vector<std::unique_ptr<PointerTracker>>& fingers = TheState().Fingers;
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
	State& state = TheState();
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
		state.ShowsSelection = false;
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
	// One that was lifted in the last frame is over an element no longer.
	std::erase_if(TheState().Fingers, [&touches](const std::unique_ptr<PointerTracker>& inFinger) {
		return std::none_of(touches.begin(), touches.end(),
		                    [&inFinger](const Touch& inTouch) { return inTouch.FingerId == inFinger->PointerId(); });
	});
	for (const Touch& touch : touches)
	{
		StepFinger(touch);
	}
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

bool CanBeSelected(const Selectable& inElement)
{
	return inElement.Navigation().Mode != NavigationMode::None && inElement.CanInteract();
}

bool CanBeReached(const Selectable& inElement)
{
	return CanBeSelected(inElement) && inElement.IsInReach();
}

// In a list one goes on to what is scrolled away.
bool CanBeScrolledTo(const Selectable& inElement, const Selectable& inFrom)
{
	const auto* list = inFrom.GetComponentInParents<ScrollView>();
	return list != nullptr && CanBeSelected(inElement) && list->Hides(UiRect::Get(inElement.Holder()));
}

// A screen's largest element is what it is about; of several alike the first, as one reads.
bool IsBetterBeginning(const Rect& inArea, const Rect& inBest)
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

// Where keys and gamepad begin on a screen, or within an element; by themselves, or because the player means to.
Selectable* FindBeginning(bool inIsMeant, const SceneObject* inWithin = nullptr)
{
	Selectable* best = nullptr;
	Rect bestArea;
	for (Selectable* element : Selectable::AllRunning())
	{
		const Rect area = element->ScreenArea();
		const bool isAllowed =
		    (inIsMeant || element->Navigation().IsBeginning) &&
		    (inWithin == nullptr || (element->Holder().IsBelow(*inWithin) && &element->Holder() != inWithin));
		if (isAllowed && IsBetterBeginning(area, bestArea) && CanBeReached(*element))
		{
			best = element;
			bestArea = area;
		}
	}
	return best;
}

// The child of the list that holds the element.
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

// What stands nearest to a place in its list, if that one is seen.
Selectable* FindInList(const Place& inPlace)
{
	Selectable* best = nullptr;
	int bestWay = 0;
	bool isSeen = false;
	for (Selectable* element : Selectable::AllRunning())
	{
		const SceneObject* parent = element->Holder().Parent(); // the list itself may be a button
		if (!inPlace.List || parent == nullptr || !parent->IsBelow(*inPlace.List) || !CanBeSelected(*element))
		{
			continue;
		}
		const bool isInReach = element->IsInReach();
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
	// When something lies over it, that comes first, and not what the list has beside it.
	return element->IsInReach() ? element : CanBeScrolledTo(*element, *element) ? FindInList(inPlace) : nullptr;
}

// Where the player was before another screen came, if that one is gone again.
Selectable* TakeLeftPlace()
{
	State& state = TheState();
	if (Selectable* found = FindAgain(state.Last))
	{
		return found;
	}
	for (std::size_t i = state.Left.size(); i-- > 0;)
	{
		// Where nobody begins by himself nobody comes back to by himself, either.
		Selectable* found = FindAgain(state.Left[i]);
		if (found != nullptr && found->Navigation().IsBeginning)
		{
			state.Left.resize(i);
			return found;
		}
	}
	return nullptr;
}

// What a list has laid over the item that the player has chosen, to be pressed there.
Selectable* FindCover()
{
	const Selectable* last = TheState().Last.Element.Get();
	const auto* list = last != nullptr && last->IsRunning() ? last->GetComponentInParents<ScrollView>() : nullptr;
	const SceneObject* hit = list != nullptr ? EventSystem::FindAt(last->ScreenArea().Center()) : nullptr;
	auto* cover = hit != nullptr && hit->IsBelow(list->Holder()) ? hit->GetComponentInParents<Selectable>() : nullptr;
	if (cover == nullptr || cover == last || !CanBeReached(*cover))
	{
		return nullptr;
	}
	// The whole of it may take back the choice, and the buttons on it are what it is for.
	Selectable* button = FindBeginning(false, &cover->Holder());
	return button != nullptr ? button : cover;
}

void RememberLast()
{
	State& state = TheState();
	std::erase_if(state.Left, [&](const Place& inPlace) { return inPlace.IsGone() || inPlace.IsSame(state.Last); });
	// Whoever has left a page by its way out begins anew when it comes again.
	const Selectable* last = state.Last.Element.Get();
	if (last == nullptr || last->IsRunning() || !last->Navigation().IsWayOut)
	{
		state.Left.push_back(state.Last);
	}
}

Selectable* FindPlace(bool inIsMeant)
{
	if (Selectable* cover = FindCover())
	{
		RememberLast();
		return cover;
	}
	if (Selectable* place = TakeLeftPlace())
	{
		return place;
	}
	Selectable* beginning = FindBeginning(inIsMeant);
	if (beginning != nullptr)
	{
		RememberLast();
	}
	return beginning;
}

Selectable* FindWayOut()
{
	State& state = TheState();
	Selectable* wayOut = FindBeginning(true);
	if (wayOut != state.WayOut.Get())
	{
		state.WayOut = wayOut;
		state.WayOutSince = Time::UnscaledNow();
	}
	return Time::UnscaledNow() - state.WayOutSince > UNTIL_WAY_OUT ? wayOut : nullptr;
}

void GoTo(Selectable& inPlace)
{
	if (auto* list = inPlace.GetComponentInParents<ScrollView>())
	{
		list->Reveal(UiRect::Get(inPlace.Holder()));
	}
	inPlace.Select();
	TheState().Last = Place(inPlace);
}

// The middle of an element along a direction, and its nearest part across it: a wide one lies ahead of all that is over
// it.
Vector2 NearestAcross(const Rect& inArea, Vector2 inFrom, Vector2 inDirection)
{
	Vector2 place = inArea.Center();
	if (inDirection.X == 0.0f)
	{
		place.X = std::clamp(inFrom.X, inArea.X, inArea.X + inArea.Width);
	}
	else
	{
		place.Y = std::clamp(inFrom.Y, inArea.Y, inArea.Y + inArea.Height);
	}
	return place;
}

// What reaches back past an element's middle stands over or under it, not beside it. A row and its buttons do neither.
bool IsBeyond(const Selectable& inElement, const Selectable& inFrom, Vector2 inDirection)
{
	const Rect area = inElement.ScreenArea();
	const float half = 0.5f * (inDirection.X == 0.0f ? area.Height : area.Width);
	return Dot(area.Center() - inFrom.ScreenArea().Center(), inDirection) >= half ||
	       inElement.Holder().IsBelow(inFrom.Holder()) || inFrom.Holder().IsBelow(inElement.Holder());
}

// The opposite direction leads back, whatever else lies there; but a list is gone through to its end.
Selectable* FindWayBack(const Selectable& inFrom, Vector2 inDirection)
{
	const State& state = TheState();
	Selectable* before = state.StepFrom.Get();
	const bool isWayBack = state.StepTo == &inFrom && state.StepBy == inDirection * -1.0f && before != nullptr &&
	                       before->IsRunning() && CanBeReached(*before) &&
	                       before->GetComponentInParents<ScrollView>() == inFrom.GetComponentInParents<ScrollView>();
	return isWayBack ? before : nullptr;
}

// Up and down lead to the next row, though it has nothing straight ahead: not over it to what is farther away anyway.
Selectable* FindInRowBetween(const Selectable& inFrom, Selectable& inFound, Vector2 inDirection)
{
	const Rect area = inFrom.ScreenArea();
	const Vector2 edge = area.Center() + inDirection * (area.Height * 0.5f);
	const Rect found = inFound.ScreenArea();
	const float end = Dot(found.Center() - edge, inDirection) - found.Height * 0.5f;
	Selectable* best = &inFound;
	float bestWay = (NearestAcross(found, edge, inDirection) - edge).SquaredLength();
	for (Selectable* element : Selectable::AllRunning())
	{
		const Rect place = element->ScreenArea();
		const float way = (NearestAcross(place, edge, inDirection) - edge).SquaredLength();
		const float middle = Dot(place.Center() - edge, inDirection);
		if (way < bestWay && middle > 0.0f && middle + place.Height * 0.5f <= end && CanBeReached(*element))
		{
			best = element;
			bestWay = way;
		}
	}
	return best;
}

// Whoever looks for more of a page to the left or right must not come to where it is left.
bool LeadsAwayAside(const Selectable& inElement, const Selectable& inFrom, Vector2 inDirection)
{
	const Rect area = inElement.ScreenArea();
	const Rect from = inFrom.ScreenArea();
	const bool isInRow = area.Y < from.Y + from.Height && from.Y < area.Y + area.Height;
	return inElement.Navigation().IsWayOut && inDirection.X != 0.0f && !isInRow;
}

Selectable* FindNeighbour(const Selectable& inFrom, Vector2 inDirection)
{
	const Navigation& navigation = inFrom.Navigation();
	if (navigation.Mode == NavigationMode::Explicit)
	{
		return (inDirection.X > 0.0f   ? navigation.Right
		        : inDirection.X < 0.0f ? navigation.Left
		        : inDirection.Y > 0.0f ? navigation.Up
		                               : navigation.Down)
		    .Get();
	}
	if (navigation.Mode == NavigationMode::None)
	{
		return nullptr;
	}
	if (Selectable* before = FindWayBack(inFrom, inDirection))
	{
		return before;
	}
	// From the edge, or what lies below a wide element's middle would be nearer than what stands beside it. A button
	// within a row is reached from the row's middle.
	const Rect area = inFrom.ScreenArea();
	const Vector2 edge = area.Center() + Vector2{inDirection.X * area.Width * 0.5f, inDirection.Y * area.Height * 0.5f};
	const float halfAcross = 0.5f * (inDirection.X == 0.0f ? area.Width : area.Height);
	Selectable* best = nullptr;
	float bestScore = 0.0f;
	for (Selectable* element : Selectable::AllRunning())
	{
		const Vector2 from = element->Holder().IsBelow(inFrom.Holder()) ? area.Center() : edge;
		const Vector2 way = NearestAcross(element->ScreenArea(), from, inDirection) - from;
		const float along = Dot(way, inDirection);
		float aside = way.SquaredLength() - along * along;
		const bool isInLine = aside <= halfAcross * halfAcross;
		if (isInLine)
		{
			aside *= BEFORE_A_PART;
		}
		const bool isAhead = along * along >= aside;
		const float worth = !isAhead ? ASIDE : isInLine ? 1.0f : OFF_LINE;
		// Near ones that lie straight ahead.
		const float score = along > 0.0f ? worth * along / (along * along + STRAIGHT * aside) : 0.0f;
		if (element != &inFrom && score > bestScore && IsBeyond(*element, inFrom, inDirection) &&
		    !LeadsAwayAside(*element, inFrom, inDirection) &&
		    (CanBeReached(*element) || CanBeScrolledTo(*element, inFrom)))
		{
			best = element;
			bestScore = score;
		}
	}
	return best != nullptr && inDirection.X == 0.0f ? FindInRowBetween(inFrom, *best, inDirection) : best;
}

// What the right stick scrolls, and a direction in which nothing can be selected: the largest list of a screen that
// hides some of its content. One that holds what is selected scrolls with that.
ScrollView* FindReading()
{
	const Selectable* selected = SelectedElement();
	ScrollView* largest = nullptr;
	float size = 0.0f;
	for (ScrollView* view : FindComponents<ScrollView>())
	{
		const Rect area = UiRect::Get(view->Holder()).Local();
		const bool isHere = selected != nullptr && selected->Holder().IsBelow(view->Holder());
		if (!isHere && view->HidesSome() && area.Width * area.Height > size)
		{
			largest = view;
			size = area.Width * area.Height;
		}
	}
	return largest;
}

void Move(Selectable& inElement, Vector2 inDirection, bool inIsNew)
{
	State& state = TheState();
	state.ShowsSelection = true;
	// Who holds a slider's direction wants its end, not what comes after it.
	state.IsMoveTaken = inElement.HandleMove(inDirection) || (!inIsNew && state.IsMoveTaken);
	if (state.IsMoveTaken)
	{
		return;
	}
	if (Selectable* next = FindNeighbour(inElement, inDirection))
	{
		state.StepFrom = &inElement;
		state.StepTo = next;
		state.StepBy = inDirection;
		GoTo(*next);
	}
	else if (ScrollView* view = FindReading())
	{
		constexpr float NOTCHES = 2.0f;
		view->Scroll(NOTCHES * (view->IsVertical() ? inDirection.Y : -inDirection.X));
	}
}

void StepKeys()
{
	State& state = TheState();
	Selectable* element = SelectedElement();
	if (Input::IsTextWanted())
	{
		return;
	}
	const Vector2 direction = ReadDirection();
	const bool isNew = !(direction == state.HeldDirection);
	state.HeldDirection = direction;
	const bool isMeant = (isNew && !(direction == Vector2())) || EventSystem::IsSubmitPressed();
	// Only gamepads ask in every frame: looking for what lies above takes its time.
	const bool isAsked = isMeant || (Input::UsesGamepad() && !Input::IsCursorLocked());
	// A message may lie over what was selected before it came: it must not be pressed through that.
	const bool isLost = element == nullptr || !element->CanInteract() || (isAsked && !element->IsInReach());
	if (!isLost)
	{
		state.LostSince = Time::UnscaledNow();
		if (state.Last.Element != element)
		{
			RememberLast(); // a message has begun at its own button
			state.Last = Place(*element);
		}
	}
	if (isLost)
	{
		// Who plays steers himself, not the screen.
		const bool isWanted = !Input::IsCursorLocked() &&
		                      (isMeant || (isAsked && Time::UnscaledNow() - state.LostSince > UNTIL_BEGINNING));
		Selectable* place = isWanted ? FindPlace(isMeant) : nullptr;
		if (isWanted && place == nullptr)
		{
			place = FindWayOut();
		}
		if (place != nullptr)
		{
			state.ShowsSelection = true;
			state.NextMove = Time::UnscaledNow() + FIRST_REPEAT;
			GoTo(*place);
		}
	}
	else if (!(direction == Vector2()) && (isNew || Time::UnscaledNow() >= state.NextMove))
	{
		state.NextMove = Time::UnscaledNow() + (isNew ? FIRST_REPEAT : NEXT_REPEAT);
		Move(*element, direction, isNew);
	}
	else if (EventSystem::IsSubmitPressed())
	{
		state.ShowsSelection = true;
		state.StepTo = nullptr; // what follows is another page, where no direction leads back
		element->HandleSubmit();
	}
}

void StepScrolling()
{
	constexpr float LEAST = 0.25f;
	constexpr float NOTCHES_A_SECOND = 12.0f;
	const Vector2 stick{Input::RawAxis("Joy1 Axis 4"), Input::RawAxis("Joy1 Axis 5")};
	if (std::max(std::abs(stick.X), std::abs(stick.Y)) < LEAST || Input::IsCursorLocked())
	{
		return;
	}
	ScrollView* view = FindReading();
	const float way = view == nullptr ? 0.0f : view->IsVertical() ? stick.Y : stick.X;
	if (std::abs(way) >= LEAST)
	{
		view->Scroll(-way * NOTCHES_A_SECOND * Time::UnscaledDelta());
	}
}

// The uppermost graphic at a point of the canvas's drawing that stops pointers.
SceneObject* FindIn(SceneObject& inObject, const Canvas& inTop, const CanvasPlane& inPlane, ElementState inState,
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
	State& state = TheState();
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
	return TheState().Selected.Get();
}

void EventSystem::Select(SceneObject* inObject)
{
	State& state = TheState();
	if (state.Selected == inObject)
	{
		return;
	}
	Selectable* previous = SelectedElement();
	state.Selected = inObject;
	if (previous != nullptr)
	{
		previous->HandleDeselected();
		previous->UpdateState();
	}
	// Whoever was told may have selected something else.
	Selectable* next = state.Selected == inObject ? SelectedElement() : nullptr;
	if (next != nullptr)
	{
		next->HandleSelected();
		next->UpdateState();
	}
}

bool EventSystem::ShowsSelection()
{
	return TheState().ShowsSelection || Input::UsesGamepad();
}

bool EventSystem::IsSubmitPressed()
{
	return !Input::IsTextWanted() && (Input::WentDown(KeyCode::Return) || Input::WentDown(KeyCode::KeypadEnter) ||
	                                  Input::WentDown(KeyCode::GamepadButton0));
}

bool EventSystem::IsPointerOver()
{
	const auto isOver = [](const std::unique_ptr<PointerTracker>& inPointer) { return inPointer->IsOverElement(); };
	const State& state = TheState();
	return isOver(state.Mouse.front()) || std::any_of(state.Fingers.begin(), state.Fingers.end(), isOver);
}

bool EventSystem::IsPointerOver(int inFingerId)
{
	const State& state = TheState();
	const auto isOver = [inFingerId](const std::unique_ptr<PointerTracker>& inPointer) {
		return inPointer->PointerId() == inFingerId && inPointer->IsOverElement();
	};
	return isOver(state.Mouse.front()) || std::any_of(state.Fingers.begin(), state.Fingers.end(), isOver);
}

SceneObject* EventSystem::FindAt(Vector2 inScreen)
{
	const std::vector<Canvas*>& order = CanvasPainter::Order();
	for (auto canvas = order.rbegin(); canvas != order.rend(); ++canvas)
	{
		Vector3 world;
		if ((*canvas)->ScreenToWorld(inScreen, world))
		{
			const CanvasPlane plane((*canvas)->RootCanvas());
			const ElementState above = ElementState::Above((*canvas)->Holder());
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
	return TheState().HasMultiTouch;
}

void EventSystem::SetMultiTouch(bool inHasMultiTouch)
{
	TheState().HasMultiTouch = inHasMultiTouch;
}

void EventSystem::Step()
{
	if (Canvas::All().empty())
	{
		// Colliders hear of pointers as well, but only menus have such, and these have screens.
		return;
	}
	StepMouse();
	StepFingers();
	StepKeys();
	StepScrolling();
}

} // namespace engine
