#include "engine/physics/CollisionEvents.h"

#include "engine/core/ComponentScheduler.h"
#include "engine/core/ComponentType.h"
#include "engine/core/ScratchVector.h"
#include "engine/physics/BodyWorld.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderBroadphase.h"
#include "engine/physics/Contact.h"
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/RigidBody.h"

#include <algorithm>
#include <array>

namespace engine
{

namespace
{

// Returns the objects that get a collider's events: its own and its body's.
std::array<SceneObject*, 2> ListenersOf(const ColliderProxy& inProxy)
{
	SceneObject* own = &inProxy.Owner.Holder();
	SceneObject* body = inProxy.Body != nullptr ? &inProxy.Body->Owner.Holder() : own;
	return {own, body != own ? body : nullptr};
}

bool Listens(const ColliderProxy& inProxy, std::uint32_t inCallback)
{
	const auto listens = [&](const SceneObject* inObject) {
		return inObject != nullptr &&
		       std::any_of(inObject->Components().begin(), inObject->Components().end(),
		                   [&](const Component* inComponent) {
			                   return (inComponent->Type().OverriddenCallbacks() & inCallback) != 0;
		                   });
	};
	const std::array<SceneObject*, 2> hearers = ListenersOf(inProxy);
	return listens(hearers[0]) || listens(hearers[1]);
}

template <class Call>
void NotifyListeners(const std::array<SceneObject*, 2>& inHearers, std::uint32_t inCallback, Call inCall)
{
	for (SceneObject* object : inHearers)
	{
		// By index: a callback may add components.
		for (std::size_t i = 0; object != nullptr && object->IsActive() && i < object->Components().size(); ++i)
		{
			Component& component = *object->Components()[i];
			if ((component.Type().OverriddenCallbacks() & inCallback) != 0)
			{
				ComponentScheduler::Guard(component, [&] { inCall(component); });
			}
		}
	}
}

using TriggerCallback = void (Component::*)(Collider&);

void NotifyTrigger(const std::array<SceneObject*, 2>& inHearers, TriggerCallback inCallback, Collider& inOther)
{
	NotifyListeners(inHearers, ComponentType::TRIGGER,
	                [&](Component& inComponent) { (inComponent.*inCallback)(inOther); });
}

// A callback for one side may end the touch; then the other side gets no event.
void NotifyBoth(const CollisionPair& inTouch, TriggerCallback inCallback)
{
	NotifyTrigger(ListenersOf(*inTouch.A), inCallback, inTouch.B->Owner);
	if (inTouch.A != nullptr)
	{
		NotifyTrigger(ListenersOf(*inTouch.B), inCallback, inTouch.A->Owner);
	}
}

void NotifyBoth(const CollisionPair& inTouch, void (Component::*inCallback)(const Contact&))
{
	const auto tell = [&](const ColliderProxy& inOwn, const ColliderProxy& inOther, const Vector3& inNormal) {
		const Contact contact{inOwn.Owner, inOther.Owner, inTouch.Points, inNormal};
		NotifyListeners(ListenersOf(inOwn), ComponentType::CONTACT,
		                [&](Component& inComponent) { (inComponent.*inCallback)(contact); });
	};
	tell(*inTouch.A, *inTouch.B, inTouch.Normal);
	if (inTouch.A != nullptr)
	{
		tell(*inTouch.B, *inTouch.A, -inTouch.Normal);
	}
}

bool IsBeingDestroyed(const SceneObject& inObject)
{
	const SceneObject* object = &inObject;
	while (object != nullptr && !object->IsDestroyed())
	{
		object = object->Parent();
	}
	return object != nullptr;
}

// Contacts between resting colliders persist, although Bullet no longer reports them.
bool IsAsleep(const ColliderProxy& inProxy)
{
	return inProxy.Character == nullptr &&
	       (inProxy.Body == nullptr || inProxy.Body->Owner.IsKinematic() || inProxy.Body->Owner.IsSleeping());
}

} // namespace

CollisionEvents& CollisionEvents::The()
{
	static CollisionEvents touches;
	return touches;
}

CollisionPair& CollisionEvents::FindOrBegin(ColliderProxy& inA, ColliderProxy& inB, bool inIsContact)
{
	for (CollisionPair* touch : inA.Touches)
	{
		if (touch->IsContact == inIsContact && (touch->A == &inB || touch->B == &inB))
		{
			return *touch;
		}
	}
	CollisionPair& touch =
	    *m_Pairs.emplace_back(std::make_unique<CollisionPair>(CollisionPair{&inA, &inB, inIsContact}));
	inA.Touches.push_back(&touch);
	inB.Touches.push_back(&touch);
	return touch;
}

void CollisionEvents::Detach(CollisionPair& ioPair)
{
	std::erase(ioPair.A->Touches, &ioPair);
	std::erase(ioPair.B->Touches, &ioPair);
	ioPair.A = nullptr;
	ioPair.B = nullptr;
}

void CollisionEvents::AddContact(ColliderProxy& inA, ColliderProxy& inB, const Vector3& inPoint,
                                 const Vector3& inNormal)
{
	if (!Listens(inA, ComponentType::CONTACT) && !Listens(inB, ComponentType::CONTACT))
	{
		return;
	}
	CollisionPair& touch = FindOrBegin(inA, inB, true);
	if (touch.Seen != m_Step)
	{
		touch.Seen = m_Step;
		touch.Points.clear();
	}
	touch.Points.push_back(inPoint);
	touch.Normal = touch.A == &inA ? inNormal : -inNormal;
}

void CollisionEvents::FindTouches(ColliderProxy& ioProxy)
{
	const std::uint32_t meeting = PhysicsLayers::CollisionMask(ioProxy.Layer);
	const bool listens = Listens(ioProxy, ComponentType::TRIGGER);
	const auto look = [&](ColliderProxy& ioOther) {
		const bool canTouch = (ioProxy.IsTrigger || ioOther.IsTrigger) && (ioProxy.IsMover() || ioOther.IsMover()) &&
		                      (meeting >> ioOther.Layer & 1u) != 0 && &ioOther != &ioProxy &&
		                      (ioProxy.Body == nullptr || ioProxy.Body != ioOther.Body);
		// If the other collider has already searched in this step, its result counts.
		if (canTouch && ioOther.LastSearchStep != m_Step && (listens || Listens(ioOther, ComponentType::TRIGGER)) &&
		    Overlap(ioProxy.Shape, ioOther.Shape))
		{
			FindOrBegin(ioProxy, ioOther, false).Seen = m_Step;
		}
	};
	if (meeting != 0 && ioProxy.Leaf != nullptr)
	{
		ColliderBroadphase::The().ForEachNear(ioProxy.Box, look);
	}
}

void CollisionEvents::UpdateTouches(ColliderProxy& ioProxy)
{
	FindTouches(ioProxy);
	ioProxy.LastSearchStep = m_Step;
	for (CollisionPair* touch : ioProxy.Touches)
	{
		touch->HasEnded = touch->HasEnded || (!touch->IsContact && touch->Seen != m_Step);
	}
}

void CollisionEvents::BeginAround(ColliderProxy& ioProxy)
{
	ColliderBroadphase::The().Refresh(PhysicsLayers::CollidingLayers());
	FindTouches(ioProxy);
	// A copy, since a callback may end some of them.
	const std::vector<CollisionPair*> touches = ioProxy.Touches;
	for (CollisionPair* touch : touches)
	{
		if (touch->A == nullptr || touch->IsContact)
		{
			continue;
		}
		touch->Seen = 0; // the collider may leave before the next step, which searches again
		if (!std::exchange(touch->HasRaisedBegin, true))
		{
			NotifyBoth(*touch, &Component::HandleTriggerEntered);
		}
	}
}

void CollisionEvents::EndContacts()
{
	// Steps without contact before it ends. Bodies bounce a little while they settle, and a character moves only every
	// other step.
	constexpr std::uint64_t PATIENCE = 2;
	for (const std::unique_ptr<CollisionPair>& touch : m_Pairs)
	{
		if (touch->IsContact && touch->A != nullptr && touch->Seen + PATIENCE < m_Step &&
		    !(IsAsleep(*touch->A) && IsAsleep(*touch->B)))
		{
			Detach(*touch);
		}
	}
}

void CollisionEvents::Step()
{
	ScratchVector<ColliderProxy*> changed;
	ColliderBroadphase::The().TakeChanged(*changed);
	for (ColliderProxy* proxy : *changed)
	{
		UpdateTouches(*proxy);
	}
	EndContacts();
	NotifyAll();
	++m_Step;
	std::erase_if(m_Pairs, [](const std::unique_ptr<CollisionPair>& inTouch) { return inTouch->A == nullptr; });
}

void CollisionEvents::NotifyAll()
{
	// Callbacks may disable colliders, which ends touches, or move characters, which adds touches for the next step.
	const std::size_t count = m_Pairs.size();
	const auto forEach = [&](auto inTell) {
		for (std::size_t i = 0; i < count; ++i)
		{
			if (CollisionPair& touch = *m_Pairs[i]; touch.A != nullptr)
			{
				inTell(touch);
			}
		}
	};
	forEach([this](CollisionPair& ioPair) { ioPair.HasEnded ? NotifyEnd(ioPair) : void(); });
	forEach([this](CollisionPair& ioPair) {
		if (ioPair.HasRaisedBegin && !ioPair.IsContact)
		{
			NotifyBoth(ioPair, &Component::HandleTriggerStays);
		}
		else if (ioPair.HasRaisedBegin && ioPair.Seen == m_Step)
		{
			NotifyBoth(ioPair, &Component::HandleContactStays);
		}
	});
	forEach([](CollisionPair& ioPair) {
		if (!std::exchange(ioPair.HasRaisedBegin, true))
		{
			ioPair.IsContact ? NotifyBoth(ioPair, &Component::HandleContactBegan)
			                 : NotifyBoth(ioPair, &Component::HandleTriggerEntered);
		}
	});
}

void CollisionEvents::NotifyEnd(CollisionPair& ioPair)
{
	const std::array<SceneObject*, 2> hearersA = ListenersOf(*ioPair.A);
	const std::array<SceneObject*, 2> hearersB = ListenersOf(*ioPair.B);
	Collider& a = ioPair.A->Owner;
	Collider& b = ioPair.B->Owner;
	Detach(ioPair);
	if (ioPair.HasRaisedBegin)
	{
		NotifyTrigger(hearersA, &Component::HandleTriggerLeft, b);
		NotifyTrigger(hearersB, &Component::HandleTriggerLeft, a);
	}
}

void CollisionEvents::Remove(ColliderProxy& ioProxy)
{
	std::vector<std::array<SceneObject*, 2>> left;
	while (!ioProxy.Touches.empty())
	{
		CollisionPair& touch = *ioProxy.Touches.back();
		const ColliderProxy& other = touch.A == &ioProxy ? *touch.B : *touch.A;
		if (touch.HasRaisedBegin && !touch.IsContact && !IsBeingDestroyed(other.Owner.Holder()))
		{
			left.push_back(ListenersOf(other));
		}
		Detach(touch);
	}
	for (const std::array<SceneObject*, 2>& hearers : left)
	{
		NotifyTrigger(hearers, &Component::HandleTriggerLeft, ioProxy.Owner);
	}
}

} // namespace engine
