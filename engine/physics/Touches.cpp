/*
 * Keeps the list of touching collider pairs and calls the trigger and contact callbacks of the
 * components that override them. Contacts are reported through AddContact before Step; trigger
 * touches are found by Step itself, around colliders that have changed. Step then drops old
 * contacts and tells ends, stays and beginnings, in that order. m_Touches owns the touches, while
 * both colliders hold plain pointers to them. Detach therefore only unlinks a touch and clears its
 * ends; the object lives on until Step erases it, so loops that are interrupted by callbacks can
 * still test A. The step number in Seen tells fresh touches from stale ones.
 */
#include "engine/physics/Touches.h"

#include "engine/core/ComponentLists.h"
#include "engine/core/ComponentType.h"
#include "engine/core/SpareList.h"
#include "engine/physics/BodyWorld.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderSpace.h"
#include "engine/physics/Contact.h"
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/RigidBody.h"

#include <algorithm>
#include <array>

namespace engine
{

namespace
{

// The objects that hear of a collider's touches: its own and its body's.
std::array<SceneObject*, 2> HearersOf(const ColliderPlace& inPlace)
{
	SceneObject* own = &inPlace.Owner.Holder();
	SceneObject* body = inPlace.Body != nullptr ? &inPlace.Body->Owner.Holder() : own;
	// The second entry stays empty when both are the same object, so that its components are not
	// called twice.
	return {own, body != own ? body : nullptr};
}

// Lets the callers skip touches that nobody would hear of.
bool Listens(const ColliderPlace& inPlace, std::uint32_t inCallback)
{
	const auto listens = [&](const SceneObject* inObject) {
		return inObject != nullptr &&
		       std::any_of(inObject->Components().begin(), inObject->Components().end(),
		                   [&](const Component* inComponent) {
			                   return (inComponent->Type().OverriddenCallbacks() & inCallback) != 0;
		                   });
	};
	const std::array<SceneObject*, 2> hearers = HearersOf(inPlace);
	return listens(hearers[0]) || listens(hearers[1]);
}

template <class Call>
void TellSide(const std::array<SceneObject*, 2>& inHearers, std::uint32_t inCallback, Call inCall)
{
	for (SceneObject* object : inHearers)
	{
		// By index: a callback may add components.
		for (std::size_t i = 0; object != nullptr && object->IsActive() && i < object->Components().size(); ++i)
		{
			// The loop tests IsActive before each component, so a callback that switches the
			// object off silences the components after it.
			Component& component = *object->Components()[i];
			if ((component.Type().OverriddenCallbacks() & inCallback) != 0)
			{
				ComponentLists::Guard(component, [&] { inCall(component); });
			}
		}
	}
}

using TriggerCallback = void (Component::*)(Collider&);

void TellTrigger(const std::array<SceneObject*, 2>& inHearers, TriggerCallback inCallback, Collider& inOther)
{
	TellSide(inHearers, ComponentType::TRIGGER, [&](Component& inComponent) { (inComponent.*inCallback)(inOther); });
}

// A callback for one side may end the touch; then the other is not told.
void TellBoth(const ColliderTouch& inTouch, TriggerCallback inCallback)
{
	TellTrigger(HearersOf(*inTouch.A), inCallback, inTouch.B->Owner);
	if (inTouch.A != nullptr)
	{
		TellTrigger(HearersOf(*inTouch.B), inCallback, inTouch.A->Owner);
	}
}

void TellBoth(const ColliderTouch& inTouch, void (Component::*inCallback)(const Contact&))
{
	const auto tell = [&](const ColliderPlace& inOwn, const ColliderPlace& inOther, const Vector3& inNormal) {
		const Contact contact{inOwn.Owner, inOther.Owner, inTouch.Points, inNormal};
		TellSide(HearersOf(inOwn), ComponentType::CONTACT,
		         [&](Component& inComponent) { (inComponent.*inCallback)(contact); });
	};
	// Each side gets the normal that points toward itself, hence the opposite sign for B.
	tell(*inTouch.A, *inTouch.B, inTouch.Normal);
	if (inTouch.A != nullptr)
	{
		tell(*inTouch.B, *inTouch.A, -inTouch.Normal);
	}
}

bool IsDoomed(const SceneObject& inObject)
{
	// Climbs until it meets a destroyed object or runs out of parents, so an object below a
	// destroyed one counts too.
	const SceneObject* object = &inObject;
	while (object != nullptr && !object->IsDestroyed())
	{
		object = object->Parent();
	}
	return object != nullptr;
}

// Bodies that sleep keep their contacts, though nobody looks at them.
bool IsAsleep(const ColliderPlace& inPlace)
{
	// Whatever has no body and no character counts as asleep, as does a kinematic body. A sleeping
	// box on a fixed floor thus keeps its contact.
	return inPlace.Character == nullptr &&
	       (inPlace.Body == nullptr || inPlace.Body->Owner.IsKinematic() || inPlace.Body->Owner.IsSleeping());
}

} // namespace

Touches& Touches::The()
{
	static Touches touches;
	return touches;
}

ColliderTouch& Touches::FindOrBegin(ColliderPlace& inA, ColliderPlace& inB, bool inIsContact)
{
	for (ColliderTouch* touch : inA.Touches)
	{
		// The pair has no order: a touch that began as A and B is also found as B and A.
		if (touch->IsContact == inIsContact && (touch->A == &inB || touch->B == &inB))
		{
			return *touch;
		}
	}
	// Each touch is allocated by itself, so the pointers in both colliders stay valid when
	// m_Touches grows.
	ColliderTouch& touch =
	    *m_Touches.emplace_back(std::make_unique<ColliderTouch>(ColliderTouch{&inA, &inB, inIsContact}));
	inA.Touches.push_back(&touch);
	inB.Touches.push_back(&touch);
	return touch;
}

void Touches::Detach(ColliderTouch& ioTouch)
{
	std::erase(ioTouch.A->Touches, &ioTouch);
	std::erase(ioTouch.B->Touches, &ioTouch);
	ioTouch.A = nullptr;
	ioTouch.B = nullptr;
}

void Touches::AddContact(ColliderPlace& inA, ColliderPlace& inB, const Vector3& inPoint, const Vector3& inNormal)
{
	if (!Listens(inA, ComponentType::CONTACT) && !Listens(inB, ComponentType::CONTACT))
	{
		return;
	}
	ColliderTouch& touch = FindOrBegin(inA, inB, true);
	// The first point in a step replaces those of the step before; further points are added to it.
	if (touch.Seen != m_Step)
	{
		touch.Seen = m_Step;
		touch.Points.clear();
	}
	touch.Points.push_back(inPoint);
	// The stored normal points from B toward A. If the floor is A and the ball is reported first
	// with a normal of (0, 1, 0), then (0, -1, 0) is stored.
	touch.Normal = touch.A == &inA ? inNormal : -inNormal;
}

void Touches::FindTouches(ColliderPlace& ioPlace)
{
	const std::uint32_t meeting = PhysicsLayers::MaskOf(ioPlace.Layer);
	const bool listens = Listens(ioPlace, ComponentType::TRIGGER);
	const auto look = [&](ColliderPlace& ioOther) {
		// One of the two must be a trigger and one must be able to move, their layers must meet,
		// and they must not belong to the same body. The costly Overlap is left until all cheaper
		// tests have passed.
		const bool canTouch = (ioPlace.IsTrigger || ioOther.IsTrigger) && (ioPlace.IsMover() || ioOther.IsMover()) &&
		                      (meeting >> ioOther.Layer & 1u) != 0 && &ioOther != &ioPlace &&
		                      (ioPlace.Body == nullptr || ioPlace.Body != ioOther.Body);
		// The other one may have looked already; then that holds.
		if (canTouch && ioOther.LookedAround != m_Step && (listens || Listens(ioOther, ComponentType::TRIGGER)) &&
		    Overlap(ioPlace.Shape, ioOther.Shape))
		{
			FindOrBegin(ioPlace, ioOther, false).Seen = m_Step;
		}
	};
	if (meeting != 0 && ioPlace.Leaf != nullptr)
	{
		ColliderSpace::The().ForEachNear(ioPlace.Box, look);
	}
}

void Touches::LookAround(ColliderPlace& ioPlace)
{
	FindTouches(ioPlace);
	// Marked after the search: colliders that look around later in this step skip this one and
	// rely on the Seen it has set.
	ioPlace.LookedAround = m_Step;
	for (ColliderTouch* touch : ioPlace.Touches)
	{
		// A trigger touch that the new search did not find is over. Touches between colliders that
		// did not change are not examined and so go on; contacts are left to EndContacts.
		touch->HasEnded = touch->HasEnded || (!touch->IsContact && touch->Seen != m_Step);
	}
}

void Touches::BeginAround(ColliderPlace& ioPlace)
{
	// Brings the search structure up to date first, as the collider may have moved since the last
	// step.
	ColliderSpace::The().Refresh(PhysicsLayers::OfAllThatMeet());
	FindTouches(ioPlace);
	// A callback may end some of them.
	const std::vector<ColliderTouch*> touches = ioPlace.Touches;
	for (ColliderTouch* touch : touches)
	{
		// IsTold is set before the call, so neither a nested call nor the next step tells the same
		// beginning again.
		if (touch->A != nullptr && !touch->IsContact && !std::exchange(touch->IsTold, true))
		{
			TellBoth(*touch, &Component::HandleTriggerEntered);
		}
	}
}

void Touches::EndContacts()
{
	// Bodies bounce a little while they settle, and a character walks only every other step.
	constexpr std::uint64_t PATIENCE = 2;
	for (const std::unique_ptr<ColliderTouch>& touch : m_Touches)
	{
		// A contact last seen in step 5 survives steps 6 and 7 and ends in step 8. It ends without
		// a callback.
		if (touch->IsContact && touch->A != nullptr && touch->Seen + PATIENCE < m_Step &&
		    !(IsAsleep(*touch->A) && IsAsleep(*touch->B)))
		{
			Detach(*touch);
		}
	}
}

void Touches::Step()
{
	SpareList<ColliderPlace*> changed;
	ColliderSpace::The().TakeChanged(*changed);
	for (ColliderPlace* place : *changed)
	{
		LookAround(*place);
	}
	EndContacts();
	Tell();
	// Only after Tell, which compares Seen with the current step. Erasing comes last as well,
	// because Tell goes through m_Touches by index.
	++m_Step;
	std::erase_if(m_Touches, [](const std::unique_ptr<ColliderTouch>& inTouch) { return inTouch->A == nullptr; });
}

void Touches::Tell()
{
	// The callbacks may switch colliders off, which ends touches, or let characters walk, which begins new ones for the
	// next step.
	const std::size_t count = m_Touches.size();
	const auto forEach = [&](auto inTell) {
		for (std::size_t i = 0; i < count; ++i)
		{
			if (ColliderTouch& touch = *m_Touches[i]; touch.A != nullptr)
			{
				inTell(touch);
			}
		}
	};
	// Ends come first, so that a touch that is over is not told as staying. Beginnings come last,
	// so that a new touch is not told as staying in the same step.
	forEach([this](ColliderTouch& ioTouch) { ioTouch.HasEnded ? TellEnd(ioTouch) : void(); });
	forEach([this](ColliderTouch& ioTouch) {
		if (ioTouch.IsTold && !ioTouch.IsContact)
		{
			TellBoth(ioTouch, &Component::HandleTriggerStays);
		}
		else if (ioTouch.IsTold && ioTouch.Seen == m_Step)
		{
			TellBoth(ioTouch, &Component::HandleContactStays);
		}
	});
	forEach([](ColliderTouch& ioTouch) {
		if (!std::exchange(ioTouch.IsTold, true))
		{
			ioTouch.IsContact ? TellBoth(ioTouch, &Component::HandleContactBegan)
			                  : TellBoth(ioTouch, &Component::HandleTriggerEntered);
		}
	});
}

void Touches::TellEnd(ColliderTouch& ioTouch)
{
	// Everything the callbacks need is fetched before Detach clears A and B. Detaching before the
	// calls keeps Remove from finding this touch again if a callback switches a collider off.
	const std::array<SceneObject*, 2> hearersA = HearersOf(*ioTouch.A);
	const std::array<SceneObject*, 2> hearersB = HearersOf(*ioTouch.B);
	Collider& a = ioTouch.A->Owner;
	Collider& b = ioTouch.B->Owner;
	Detach(ioTouch);
	// A touch that ended before its beginning was told disappears silently.
	if (ioTouch.IsTold)
	{
		TellTrigger(hearersA, &Component::HandleTriggerLeft, b);
		TellTrigger(hearersB, &Component::HandleTriggerLeft, a);
	}
}

void Touches::Remove(ColliderPlace& ioPlace)
{
	std::vector<std::array<SceneObject*, 2>> left;
	while (!ioPlace.Touches.empty())
	{
		// Detach takes the touch out of this list, which is what ends the loop.
		ColliderTouch& touch = *ioPlace.Touches.back();
		const ColliderPlace& other = touch.A == &ioPlace ? *touch.B : *touch.A;
		if (touch.IsTold && !touch.IsContact && !IsDoomed(other.Owner.Holder()))
		{
			left.push_back(HearersOf(other));
		}
		Detach(touch);
	}
	// The calls wait until the list is empty, since a callback may change touches too. Objects
	// that are being destroyed, themselves or through a parent, were left out above.
	for (const std::array<SceneObject*, 2>& hearers : left)
	{
		TellTrigger(hearers, &Component::HandleTriggerLeft, ioPlace.Owner);
	}
}

} // namespace engine
