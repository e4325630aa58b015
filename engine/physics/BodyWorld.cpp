#include "engine/physics/BodyWorld.h"

#include "engine/core/SpareList.h"
#include "engine/core/Time.h"
#include "engine/physics/BulletMaths.h"
#include "engine/physics/Joints.h"
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SolidShapes.h"
#include "engine/physics/Touches.h"

#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

// Things that stand still never meet each other.
constexpr int MOVED_BY_PHYSICS = 1;
constexpr int MOVED_BY_OTHERS = 2;

constexpr float BOTTOMLESS = -1000.0f;  // what fell out of the level no longer keeps the world awake
constexpr float TELEPORT_SPEED = 50.0f; // nothing is hit by what jumps that fast

bool LayersMeet(std::uint32_t inLayersA, std::uint32_t inLayersB)
{
	for (int layer = 0; layer < 32; ++layer)
	{
		if ((inLayersA >> layer & 1u) != 0 && (PhysicsLayers::MaskOf(layer) & inLayersB) != 0)
		{
			return true;
		}
	}
	return false;
}

// Among the parts of a body, whose colliders may lie on several layers.
bool PartsMeet(const btCollisionShape* inA, const btCollisionShape* inB)
{
	const auto* a = static_cast<const ColliderPlace*>(inA->getUserPointer());
	const auto* b = static_cast<const ColliderPlace*>(inB->getUserPointer());
	return a == nullptr || b == nullptr || PhysicsLayers::Meet(a->Layer, b->Layer);
}

btDefaultCollisionConstructionInfo SmallPools()
{
	btDefaultCollisionConstructionInfo info;
	// The first pages of the pools; a server should be small.
	info.m_defaultMaxPersistentManifoldPoolSize = 128;
	info.m_defaultMaxCollisionAlgorithmPoolSize = 128;
	return info;
}

const SolidObject& SolidOf(const btCollisionObject& inObject)
{
	return *static_cast<const SolidObject*>(inObject.getUserPointer());
}

// Bullet has no use for a kinematic body that nothing can touch.
bool IsNeeded(const BodyPlace& inBody)
{
	return !inBody.Owner.IsKinematic() || inBody.IsJointed ||
	       std::any_of(inBody.Parts.begin(), inBody.Parts.end(),
	                   [](const ColliderPlace* inPart) { return inPart->IsSolidPart; });
}

} // namespace

BodyWorld& BodyWorld::The()
{
	static BodyWorld world;
	return world;
}

BodyWorld::BodyWorld()
    : m_Configuration(SmallPools()), m_Dispatcher(&m_Configuration),
      m_World(&m_Dispatcher, &m_Broadphase, &m_Solver, &m_Configuration)
{
	gCompoundChildShapePairCallback = PartsMeet;
	gCompoundCompoundChildShapePairCallback = PartsMeet;
	gDeactivationTime = 0.5f;
	m_World.setForceUpdateAllAabbs(false);
}

bool BodyWorld::LayerDispatcher::needsCollision(const btCollisionObject* inA, const btCollisionObject* inB)
{
	return LayersMeet(SolidOf(*inA).Layers, SolidOf(*inB).Layers) && btCollisionDispatcher::needsCollision(inA, inB);
}

// --- Colliders on their own ---

void BodyWorld::Update(ColliderPlace& ioPlace, BodyPlace* inBody, bool inIsReshaped)
{
	const bool isSolid = !ioPlace.IsTrigger && PhysicsLayers::MaskOf(ioPlace.Layer) != 0;
	if (inBody != ioPlace.Body)
	{
		Remove(ioPlace);
		ioPlace.Body = inBody;
		if (inBody != nullptr)
		{
			inBody->Parts.push_back(&ioPlace);
		}
	}
	if (inBody != nullptr)
	{
		UpdatePart(ioPlace, isSolid, inIsReshaped);
	}
	else if (ioPlace.Solid == nullptr || inIsReshaped || !isSolid)
	{
		Remove(ioPlace);
		if (isSolid)
		{
			MakeAlone(ioPlace);
		}
	}
	else
	{
		MoveAlone(ioPlace);
	}
}

void BodyWorld::UpdatePart(ColliderPlace& ioPlace, bool inIsSolid, bool inIsReshaped)
{
	if (!inIsSolid && !ioPlace.IsSolidPart)
	{
		return;
	}
	// The body usually moves as a whole; then its shape stays what it is.
	constexpr float SAME_PLACE = 1e-3f;
	const SceneObject& object = ioPlace.Body->Owner.Holder();
	const Quaternion inverse = object.Rotation().Inverse();
	const Vector3 center = inverse * (ioPlace.Shape.Center - object.Position());
	const Quaternion rotation = inverse * ioPlace.Shape.Rotation;
	// A capsule is the same however it is turned about itself, and a character's stays upright while its body turns.
	const bool isRound = ioPlace.Shape.Form == Volume::Kind::Round;
	const bool hasTurned = isRound ? Distance(rotation.Up(), ioPlace.PartRotation.Up()) > SAME_PLACE
	                               : std::abs(Dot(rotation, ioPlace.PartRotation)) < 1.0f - SAME_PLACE * SAME_PLACE;
	if (inIsReshaped || hasTurned || Distance(center, ioPlace.PartCenter) > SAME_PLACE)
	{
		ioPlace.IsSolidPart = inIsSolid;
		ioPlace.PartCenter = center;
		ioPlace.PartRotation = rotation;
		ioPlace.Body->IsReshaped = true;
		MarkStale(*ioPlace.Body);
	}
}

void BodyWorld::Remove(ColliderPlace& ioPlace)
{
	if (ioPlace.Solid != nullptr)
	{
		TakeFromWorld(*ioPlace.Solid);
		ioPlace.Solid.reset();
	}
	if (ioPlace.Body != nullptr)
	{
		std::erase(ioPlace.Body->Parts, &ioPlace);
		if (std::exchange(ioPlace.IsSolidPart, false))
		{
			ioPlace.Body->IsReshaped = true;
			MarkStale(*ioPlace.Body);
		}
		ioPlace.Body = nullptr;
	}
}

void BodyWorld::MakeAlone(ColliderPlace& ioPlace)
{
	ioPlace.Solid = std::make_unique<SolidObject>();
	SolidObject& solid = *ioPlace.Solid;
	AddShape(solid, ioPlace);
	btCollisionShape* shape = solid.Shapes.front().get();
	// What belongs to a character moves all the time and pushes bodies aside.
	if (ioPlace.Character != nullptr)
	{
		solid.Object = std::make_unique<btRigidBody>(0.0f, nullptr, shape);
		solid.Object->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
	}
	else
	{
		solid.Object = std::make_unique<btCollisionObject>();
		solid.Object->setCollisionShape(shape);
	}
	solid.Object->setWorldTransform(ToBullet(ioPlace.Shape.Center, ioPlace.Shape.Rotation));
	PutIntoWorld(solid, MOVED_BY_OTHERS);
}

void BodyWorld::MoveAlone(ColliderPlace& ioPlace)
{
	btCollisionObject& object = *ioPlace.Solid->Object;
	const Vector3 way = ioPlace.Shape.Center - FromBullet(object.getWorldTransform().getOrigin());
	if (!object.isKinematicObject())
	{
		WakeAround(*ioPlace.Solid);
	}
	object.setWorldTransform(ToBullet(ioPlace.Shape.Center, ioPlace.Shape.Rotation));
	m_World.updateSingleAabb(&object);
	if (object.isKinematicObject())
	{
		SetMoving(*ioPlace.Solid, way, Quaternion::Identity());
	}
	else
	{
		WakeAround(*ioPlace.Solid);
	}
}

// --- Bullet's world ---

void BodyWorld::PutIntoWorld(SolidObject& ioSolid, int inGroup)
{
	btCollisionObject& object = *ioSolid.Object;
	object.setUserPointer(&ioSolid);
	object.setFriction(0.77f); // of two things together 0.6
	object.setRollingFriction(0.02f);
	object.setSpinningFriction(0.02f);
	const int mask = inGroup == MOVED_BY_PHYSICS ? MOVED_BY_PHYSICS | MOVED_BY_OTHERS : MOVED_BY_PHYSICS;
	if (btRigidBody* body = ioSolid.Body())
	{
		m_World.addRigidBody(body, inGroup, mask);
	}
	else
	{
		// Only where pairs are looked for: Bullet walks through its list of objects several times a step, and a level
		// has thousands that never move.
		btVector3 low;
		btVector3 high;
		object.getCollisionShape()->getAabb(object.getWorldTransform(), low, high);
		object.setBroadphaseHandle(m_Broadphase.createProxy(low, high, object.getCollisionShape()->getShapeType(),
		                                                    &object, inGroup, mask, &m_Dispatcher));
	}
	if (inGroup == MOVED_BY_OTHERS)
	{
		object.forceActivationState(ISLAND_SLEEPING);
		WakeAround(ioSolid);
	}
}

void BodyWorld::TakeFromWorld(SolidObject& ioSolid)
{
	std::erase(m_Moving, &ioSolid);
	WakeAround(ioSolid);
	if (btRigidBody* body = ioSolid.Body())
	{
		RemoveJointsOf(*body);
		m_World.removeRigidBody(body);
	}
	else
	{
		btBroadphaseProxy* proxy = ioSolid.Object->getBroadphaseHandle();
		m_Broadphase.getOverlappingPairCache()->cleanProxyFromPairs(proxy, &m_Dispatcher);
		m_Broadphase.destroyProxy(proxy, &m_Dispatcher);
		ioSolid.Object->setBroadphaseHandle(nullptr);
	}
}

void BodyWorld::SetMoving(SolidObject& ioSolid, const Vector3& inWay, const Quaternion& inTurn)
{
	// The frame moved it once, however many steps follow: it pushes with the speed that it has over the whole frame.
	const float seconds = std::max(Time::Delta(), static_cast<float>(Time::PHYSICS_STEP));
	const Vector3 velocity = inWay / seconds;
	btRigidBody& body = *ioSolid.Body();
	if (velocity.SquaredLength() < TELEPORT_SPEED * TELEPORT_SPEED)
	{
		const btQuaternion turn =
		    ToBullet(inTurn.W < 0.0f ? Quaternion{-inTurn.X, -inTurn.Y, -inTurn.Z, -inTurn.W} : inTurn);
		body.setLinearVelocity(ToBullet(velocity));
		body.setAngularVelocity(turn.getAngle() > 1e-4f ? turn.getAxis() * (turn.getAngle() / seconds)
		                                                : btVector3(0.0f, 0.0f, 0.0f));
	}
	body.forceActivationState(ACTIVE_TAG);
	body.setDeactivationTime(0.0f);
	if (std::find(m_Moving.begin(), m_Moving.end(), &ioSolid) == m_Moving.end())
	{
		m_Moving.push_back(&ioSolid);
	}
}

void BodyWorld::WakeAround(const SolidObject& inSolid)
{
	const btBroadphaseProxy& own = *inSolid.Object->getBroadphaseHandle();
	for (BodyPlace* place : m_Bodies)
	{
		btRigidBody* body = place->Solid.Body();
		if (body != nullptr && !body->isKinematicObject() && !body->isActive())
		{
			const btBroadphaseProxy& other = *body->getBroadphaseHandle();
			if (TestAabbAgainstAabb2(own.m_aabbMin, own.m_aabbMax, other.m_aabbMin, other.m_aabbMax))
			{
				body->activate(true);
			}
		}
	}
}

// --- Rigid bodies ---

void BodyWorld::Add(BodyPlace& inPlace)
{
	m_Bodies.push_back(&inPlace);
	m_AreJointsStale = true;
	MarkStale(inPlace);
}

void BodyWorld::Remove(BodyPlace& ioPlace)
{
	std::erase(m_Bodies, &ioPlace);
	std::erase(m_Stale, &ioPlace);
	std::erase(m_ToWrite, &ioPlace);
	if (ioPlace.Solid.Object != nullptr)
	{
		TakeFromWorld(ioPlace.Solid);
	}
	// Its colliders are on their own, or belong to another body above.
	for (ColliderPlace* part : ioPlace.Parts)
	{
		part->Body = nullptr;
		part->IsSolidPart = false;
		ColliderSpace::The().MarkNew(*part);
	}
	m_AreJointsStale = true;
}

void BodyWorld::MarkStale(BodyPlace& ioPlace)
{
	if (!ioPlace.IsStale)
	{
		ioPlace.IsStale = true;
		m_Stale.push_back(&ioPlace);
	}
}

void BodyWorld::HandleMoved(BodyPlace& ioPlace)
{
	// The limbs of all who live, the masks and the weapons in their hands.
	if (ioPlace.Solid.Object == nullptr && !IsNeeded(ioPlace))
	{
		return;
	}
	if (!m_IsWriting || ioPlace.Owner.IsKinematic())
	{
		ioPlace.HasMoved = true;
		MarkStale(ioPlace);
	}
	else if (m_Written != &ioPlace && ioPlace.Solid.Object != nullptr)
	{
		// The body above it took it along; its own place is what the physics says.
		m_ToWrite.push_back(&ioPlace);
	}
}

void BodyWorld::Refresh(BodyPlace& ioPlace)
{
	ColliderSpace::The().Refresh(PhysicsLayers::OfAllThatMeet());
	if (ioPlace.IsStale)
	{
		std::erase(m_Stale, &ioPlace);
		UpdateBody(ioPlace);
	}
}

void BodyWorld::UpdateBody(BodyPlace& ioPlace)
{
	ioPlace.IsStale = false;
	if (!ioPlace.Owner.Holder().Position().IsFinite())
	{
		return;
	}
	const bool isNeeded = IsNeeded(ioPlace);
	if (ioPlace.Solid.Object != nullptr && (ioPlace.IsReshaped || !isNeeded))
	{
		TakeFromWorld(ioPlace.Solid);
		ioPlace.Solid = {};
	}
	if (isNeeded && ioPlace.Solid.Object == nullptr)
	{
		MakeBody(ioPlace);
	}
	else if (isNeeded && ioPlace.HasMoved)
	{
		MoveBody(ioPlace);
	}
	ioPlace.HasMoved = false;
	// Read, so that its object tells of the next move.
	ioPlace.Position = ioPlace.Owner.Holder().Position();
	ioPlace.Rotation = ioPlace.Owner.Holder().Rotation();
}

void BodyWorld::MakeBody(BodyPlace& ioPlace)
{
	const RigidBody& owner = ioPlace.Owner;
	const SceneObject& object = owner.Holder();
	ioPlace.IsReshaped = false;
	ioPlace.MassCenter = JoinShapes(ioPlace.Solid, ioPlace.Parts);

	btCollisionShape* shape = ioPlace.Solid.WholeShape();
	const float mass = owner.IsKinematic() ? 0.0f : owner.Mass();
	auto body = std::make_unique<btRigidBody>(mass, nullptr, shape, InertiaOf(ioPlace.Solid, mass));
	body->setWorldTransform(ToBullet(object.Position() + object.Rotation() * ioPlace.MassCenter, object.Rotation()));
	body->setInterpolationWorldTransform(body->getWorldTransform());
	body->updateInertiaTensor();
	body->setFlags(BT_DISABLE_WORLD_GRAVITY | BT_ENABLE_GYROPSCOPIC_FORCE);
	body->setSleepingThresholds(0.1f, 0.15f);
	if (owner.IsKinematic())
	{
		body->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
	}
	LookAhead(*body);
	ioPlace.Solid.Object = std::move(body);
	PutIntoWorld(ioPlace.Solid, owner.IsKinematic() ? MOVED_BY_OTHERS : MOVED_BY_PHYSICS);
	ApplySettings(ioPlace);
	m_AreJointsStale = true;
}

void BodyWorld::ApplySettings(BodyPlace& ioPlace)
{
	btRigidBody* body = ioPlace.Solid.Body();
	if (body == nullptr || body->isKinematicObject())
	{
		return;
	}
	const RigidBody& owner = ioPlace.Owner;
	// Bullet's damping is the share lost in a second, ours is taken off step by step.
	const auto toDamping = [](float inDrag) {
		constexpr float STEP = static_cast<float>(Time::PHYSICS_STEP);
		return 1.0f - std::pow(std::max(1.0f - inDrag * STEP, 0.0f), 1.0f / STEP);
	};
	body->setDamping(toDamping(owner.Drag()), toDamping(owner.AngularDrag()));
	body->setGravity(owner.UsesGravity() ? ToBullet(PhysicsWorld::GRAVITY) : btVector3(0.0f, 0.0f, 0.0f));
	body->setLinearVelocity(ToBullet(owner.Velocity()));
	body->setAngularVelocity(ToBullet(owner.AngularVelocity()));
	body->activate(true);
}

void BodyWorld::MoveBody(BodyPlace& ioPlace)
{
	const SceneObject& object = ioPlace.Owner.Holder();
	btRigidBody& body = *ioPlace.Solid.Body();
	const Vector3 center = object.Position() + object.Rotation() * ioPlace.MassCenter;
	const Vector3 way = center - FromBullet(body.getWorldTransform().getOrigin());
	body.setCenterOfMassTransform(ToBullet(center, object.Rotation()));
	m_World.updateSingleAabb(&body);
	if (body.isKinematicObject())
	{
		SetMoving(ioPlace.Solid, way, object.Rotation() * ioPlace.Rotation.Inverse());
	}
	else
	{
		body.activate(true);
	}
}

// --- The step ---

bool BodyWorld::IsStepNeeded()
{
	for (SolidObject* solid : m_Moving)
	{
		WakeAround(*solid);
	}
	return std::any_of(m_Bodies.begin(), m_Bodies.end(), [](const BodyPlace* inPlace) {
		const btRigidBody* body = inPlace->Solid.Body();
		return body != nullptr && !body->isKinematicObject() && body->isActive();
	});
}

void BodyWorld::Step()
{
	MarkJointed();
	SpareList<BodyPlace*> stale;
	stale->swap(m_Stale);
	for (BodyPlace* place : *stale)
	{
		UpdateBody(*place);
	}
	UpdateJoints();
	if (IsStepNeeded())
	{
		m_World.stepSimulation(static_cast<float>(Time::PHYSICS_STEP), 0);
		ReportContacts();
		WriteBack();
	}
	for (SolidObject* solid : m_Moving)
	{
		solid->Body()->setLinearVelocity({0.0f, 0.0f, 0.0f});
		solid->Body()->setAngularVelocity({0.0f, 0.0f, 0.0f});
		solid->Object->forceActivationState(ISLAND_SLEEPING);
	}
	m_Moving.clear();
}

void BodyWorld::ReportContacts()
{
	constexpr float TOUCHING = 0.01f; // Bullet lists points before things really touch
	for (int i = 0; i < m_Dispatcher.getNumManifolds(); ++i)
	{
		const btPersistentManifold& manifold = *m_Dispatcher.getManifoldByIndexInternal(i);
		const btCollisionObject& a = *manifold.getBody0();
		const btCollisionObject& b = *manifold.getBody1();
		for (int j = 0; j < manifold.getNumContacts() && (a.isActive() || b.isActive()); ++j)
		{
			const btManifoldPoint& point = manifold.getContactPoint(j);
			if (point.getDistance() < TOUCHING)
			{
				// On the one that holds still: the other may have sunk in deep before it was stopped.
				const bool isBMoved = a.isStaticOrKinematicObject();
				Touches::The().AddContact(
				    SolidOf(a).PlaceAt(point.m_partId0, point.m_index0),
				    SolidOf(b).PlaceAt(point.m_partId1, point.m_index1),
				    FromBullet(isBMoved ? point.getPositionWorldOnA() : point.getPositionWorldOnB()),
				    FromBullet(point.m_normalWorldOnB));
			}
		}
	}
}

void BodyWorld::WriteBack()
{
	for (BodyPlace* place : m_Bodies)
	{
		const btRigidBody* body = place->Solid.Body();
		if (body != nullptr && !body->isKinematicObject() &&
		    (body->isActive() || place->Owner.Velocity() != Vector3::Zero() ||
		     place->Owner.AngularVelocity() != Vector3::Zero()))
		{
			m_ToWrite.push_back(place);
		}
	}
	m_IsWriting = true;
	// Writing one may add those below it again.
	for (std::size_t i = 0; i < m_ToWrite.size(); ++i)
	{
		WriteBack(*m_ToWrite[i]);
	}
	m_ToWrite.clear();
	m_Written = nullptr;
	m_IsWriting = false;
}

void BodyWorld::WriteBack(BodyPlace& ioPlace)
{
	btRigidBody& body = *ioPlace.Solid.Body();
	SceneObject& object = ioPlace.Owner.Holder();
	const Quaternion rotation = FromBullet(body.getWorldTransform().getRotation());
	const Vector3 position = FromBullet(body.getWorldTransform().getOrigin()) - rotation * ioPlace.MassCenter;
	const Vector3 velocity = FromBullet(body.getLinearVelocity());
	const Vector3 spin = ClampLength(FromBullet(body.getAngularVelocity()), ioPlace.Owner.MaxAngularVelocity());
	body.setAngularVelocity(ToBullet(spin));
	ioPlace.Owner.TakeOver(velocity, spin);

	if (position.Y < BOTTOMLESS)
	{
		body.forceActivationState(ISLAND_SLEEPING);
	}
	m_Written = &ioPlace;
	object.SetPose(position, rotation);
	// Read, so that its object tells of the next move.
	ioPlace.Position = object.Position();
	ioPlace.Rotation = object.Rotation();
}

} // namespace engine
