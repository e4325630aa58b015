#include "engine/physics/BodyWorld.h"

#include "engine/core/ScratchVector.h"
#include "engine/core/StepMotion.h"
#include "engine/core/Time.h"
#include "engine/physics/BulletMaths.h"
#include "engine/physics/BulletShapes.h"
#include "engine/physics/CollisionEvents.h"
#include "engine/physics/Joints.h"
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"

#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

// Collision groups. Objects that the physics does not move never collide with each other.
constexpr int MOVED_BY_PHYSICS = 1;
constexpr int MOVED_BY_OTHERS = 2;

constexpr float BOTTOMLESS = -1000.0f;  // fallen bodies below this are put to sleep
constexpr float TELEPORT_SPEED = 50.0f; // faster kinematic objects do not push bodies

bool LayersMeet(std::uint32_t inLayersA, std::uint32_t inLayersB)
{
	for (int layer = 0; layer < 32; ++layer)
	{
		if ((inLayersA >> layer & 1u) != 0 && (PhysicsLayers::CollisionMask(layer) & inLayersB) != 0)
		{
			return true;
		}
	}
	return false;
}

// Collision filter for the parts of bodies, whose colliders may be on different layers.
bool PartsMeet(const btCollisionShape* inA, const btCollisionShape* inB)
{
	const auto* a = static_cast<const ColliderProxy*>(inA->getUserPointer());
	const auto* b = static_cast<const ColliderProxy*>(inB->getUserPointer());
	return a == nullptr || b == nullptr || PhysicsLayers::CanCollide(a->Layer, b->Layer);
}

btDefaultCollisionConstructionInfo SmallPools()
{
	btDefaultCollisionConstructionInfo info;
	// Small initial pools, to save memory on servers.
	info.m_defaultMaxPersistentManifoldPoolSize = 128;
	info.m_defaultMaxCollisionAlgorithmPoolSize = 128;
	return info;
}

const CollisionObject& SolidOf(const btCollisionObject& inObject)
{
	return *static_cast<const CollisionObject*>(inObject.getUserPointer());
}

// Bullet does not need kinematic bodies without solid colliders and joints.
bool IsNeeded(const BodyProxy& inBody)
{
	return !inBody.Owner.IsKinematic() || inBody.IsJointed ||
	       std::any_of(inBody.Parts.begin(), inBody.Parts.end(),
	                   [](const ColliderProxy* inPart) { return inPart->IsSolidPart; });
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

void BodyWorld::World::createPredictiveContacts(btScalar inStep)
{
	releasePredictiveContacts();
	ScratchVector<btRigidBody*> bodies;
	for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i)
	{
		if (btRigidBody* body = m_nonStaticRigidBodies[i]; body->getRestitution() == 0.0f)
		{
			bodies->push_back(body);
		}
	}
	createPredictiveContactsInternal(bodies->data(), static_cast<int>(bodies->size()), inStep);
}

// --- Colliders without a rigid body ---

void BodyWorld::Update(ColliderProxy& ioProxy, BodyProxy* inBody, bool inIsReshaped)
{
	const bool isSolid = !ioProxy.IsTrigger && PhysicsLayers::CollisionMask(ioProxy.Layer) != 0;
	if (inBody != ioProxy.Body)
	{
		Remove(ioProxy);
		ioProxy.Body = inBody;
		if (inBody != nullptr)
		{
			inBody->Parts.push_back(&ioProxy);
		}
	}
	if (inBody != nullptr)
	{
		UpdatePart(ioProxy, isSolid, inIsReshaped);
	}
	else if (ioProxy.Solid == nullptr || inIsReshaped || !isSolid)
	{
		Remove(ioProxy);
		if (isSolid)
		{
			MakeAlone(ioProxy);
		}
	}
	else
	{
		MoveAlone(ioProxy);
	}
}

void BodyWorld::UpdatePart(ColliderProxy& ioProxy, bool inIsSolid, bool inIsReshaped)
{
	if (!inIsSolid && !ioProxy.IsSolidPart)
	{
		return;
	}
	// Usually the body moves as a whole, which does not change its shape.
	constexpr float SAME_PLACE = 1e-3f;
	const SceneObject& object = ioProxy.Body->Owner.Holder();
	const Quaternion inverse = object.Rotation().Inverse();
	const Vector3 center = inverse * (ioProxy.Shape.Center - object.Position());
	const Quaternion rotation = inverse * ioProxy.Shape.Rotation;
	// Ignores the rotation of a capsule about its own axis: a character's capsule stays upright while its body turns.
	const bool isRound = ioProxy.Shape.Form == CollisionShape::Kind::Capsule;
	const bool hasTurned = isRound ? Distance(rotation.Up(), ioProxy.PartRotation.Up()) > SAME_PLACE
	                               : std::abs(Dot(rotation, ioProxy.PartRotation)) < 1.0f - SAME_PLACE * SAME_PLACE;
	if (inIsReshaped || hasTurned || Distance(center, ioProxy.PartCenter) > SAME_PLACE)
	{
		ioProxy.IsSolidPart = inIsSolid;
		ioProxy.PartCenter = center;
		ioProxy.PartRotation = rotation;
		ioProxy.Body->IsReshaped = true;
		MarkDirty(*ioProxy.Body);
	}
}

void BodyWorld::Remove(ColliderProxy& ioProxy)
{
	if (ioProxy.Solid != nullptr)
	{
		TakeFromWorld(*ioProxy.Solid);
		ioProxy.Solid.reset();
	}
	if (ioProxy.Body != nullptr)
	{
		std::erase(ioProxy.Body->Parts, &ioProxy);
		if (std::exchange(ioProxy.IsSolidPart, false))
		{
			ioProxy.Body->IsReshaped = true;
			MarkDirty(*ioProxy.Body);
		}
		ioProxy.Body = nullptr;
	}
}

void BodyWorld::MakeAlone(ColliderProxy& ioProxy)
{
	ioProxy.Solid = std::make_unique<CollisionObject>();
	CollisionObject& solid = *ioProxy.Solid;
	AddShape(solid, ioProxy);
	btCollisionShape* shape = solid.Shapes.front().get();
	// Colliders of characters move all the time and push bodies aside, so they are kinematic.
	if (ioProxy.Character != nullptr)
	{
		solid.Object = std::make_unique<btRigidBody>(0.0f, nullptr, shape);
		solid.Object->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
	}
	else
	{
		solid.Object = std::make_unique<btCollisionObject>();
		solid.Object->setCollisionShape(shape);
	}
	solid.Object->setWorldTransform(ToBullet(ioProxy.Shape.Center, ioProxy.Shape.Rotation));
	PutIntoWorld(solid, MOVED_BY_OTHERS);
}

void BodyWorld::MoveAlone(ColliderProxy& ioProxy)
{
	btCollisionObject& object = *ioProxy.Solid->Object;
	const Vector3 way = ioProxy.Shape.Center - FromBullet(object.getWorldTransform().getOrigin());
	if (!object.isKinematicObject())
	{
		WakeAround(*ioProxy.Solid);
	}
	object.setWorldTransform(ToBullet(ioProxy.Shape.Center, ioProxy.Shape.Rotation));
	m_World.updateSingleAabb(&object);
	if (object.isKinematicObject())
	{
		SetMoving(*ioProxy.Solid, way, Quaternion::Identity());
	}
	else
	{
		WakeAround(*ioProxy.Solid);
	}
}

// --- Bullet's world ---

void BodyWorld::PutIntoWorld(CollisionObject& ioObject, int inGroup)
{
	btCollisionObject& object = *ioObject.Object;
	object.setUserPointer(&ioObject);
	object.setFriction(0.77f); // Bullet multiplies both: 0.6 for two objects
	object.setRollingFriction(0.02f);
	object.setSpinningFriction(0.02f);
	object.setRestitution(1.0f); // multiplied as well; bodies set their own
	const int mask = inGroup == MOVED_BY_PHYSICS ? MOVED_BY_PHYSICS | MOVED_BY_OTHERS : MOVED_BY_PHYSICS;
	if (btRigidBody* body = ioObject.Body())
	{
		m_World.addRigidBody(body, inGroup, mask);
	}
	else
	{
		// Adds the object to the broadphase only. Bullet iterates over its list of objects several times per step, and
		// a level has thousands that never move.
		btVector3 low;
		btVector3 high;
		object.getCollisionShape()->getAabb(object.getWorldTransform(), low, high);
		object.setBroadphaseHandle(m_Broadphase.createProxy(low, high, object.getCollisionShape()->getShapeType(),
		                                                    &object, inGroup, mask, &m_Dispatcher));
	}
	if (inGroup == MOVED_BY_OTHERS)
	{
		object.forceActivationState(ISLAND_SLEEPING);
		WakeAround(ioObject);
	}
}

void BodyWorld::TakeFromWorld(CollisionObject& ioObject)
{
	std::erase(m_Moving, &ioObject);
	WakeAround(ioObject);
	if (btRigidBody* body = ioObject.Body())
	{
		RemoveJointsOf(*body);
		m_World.removeRigidBody(body);
	}
	else
	{
		btBroadphaseProxy* proxy = ioObject.Object->getBroadphaseHandle();
		m_Broadphase.getOverlappingPairCache()->cleanProxyFromPairs(proxy, &m_Dispatcher);
		m_Broadphase.destroyProxy(proxy, &m_Dispatcher);
		ioObject.Object->setBroadphaseHandle(nullptr);
	}
}

void BodyWorld::SetMoving(CollisionObject& ioObject, const Vector3& inWay, const Quaternion& inTurn)
{
	// The frame moves the object once, for any number of physics steps, so its velocity is the average over the whole
	// frame.
	const float seconds = std::max(Time::Delta(), static_cast<float>(Time::PHYSICS_STEP));
	const Vector3 velocity = inWay / seconds;
	btRigidBody& body = *ioObject.Body();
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
	if (std::find(m_Moving.begin(), m_Moving.end(), &ioObject) == m_Moving.end())
	{
		m_Moving.push_back(&ioObject);
	}
}

void BodyWorld::WakeAround(const CollisionObject& inSolid)
{
	const btBroadphaseProxy& own = *inSolid.Object->getBroadphaseHandle();
	for (BodyProxy* place : m_Bodies)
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

void BodyWorld::Add(BodyProxy& inProxy)
{
	m_Bodies.push_back(&inProxy);
	m_AreJointsDirty = true;
	MarkDirty(inProxy);
}

void BodyWorld::Remove(BodyProxy& ioProxy)
{
	std::erase(m_Bodies, &ioProxy);
	std::erase(m_DirtyProxies, &ioProxy);
	std::erase(m_ToWrite, &ioProxy);
	if (ioProxy.Solid.Object != nullptr)
	{
		TakeFromWorld(ioProxy.Solid);
	}
	// Its colliders now have no body, or belong to a body further up.
	for (ColliderProxy* part : ioProxy.Parts)
	{
		part->Body = nullptr;
		part->IsSolidPart = false;
		ColliderBroadphase::The().MarkNew(*part);
	}
	m_AreJointsDirty = true;
}

void BodyWorld::MarkDirty(BodyProxy& ioProxy)
{
	if (!ioProxy.IsDirty)
	{
		ioProxy.IsDirty = true;
		m_DirtyProxies.push_back(&ioProxy);
	}
}

void BodyWorld::HandleMoved(BodyProxy& ioProxy)
{
	// True for most: the limbs of living characters, their masks and held weapons.
	if (ioProxy.Solid.Object == nullptr && !IsNeeded(ioProxy))
	{
		return;
	}
	if (!m_IsWriting || ioProxy.Owner.IsKinematic())
	{
		ioProxy.HasMoved = true;
		MarkDirty(ioProxy);
	}
	else if (m_Written != &ioProxy && ioProxy.Solid.Object != nullptr)
	{
		// Moved along with the body above it. Its own simulated pose is written again afterwards.
		m_ToWrite.push_back(&ioProxy);
	}
}

void BodyWorld::Refresh(BodyProxy& ioProxy)
{
	ColliderBroadphase::The().Refresh(PhysicsLayers::CollidingLayers());
	if (ioProxy.IsDirty)
	{
		std::erase(m_DirtyProxies, &ioProxy);
		UpdateBody(ioProxy);
	}
}

void BodyWorld::UpdateBody(BodyProxy& ioProxy)
{
	ioProxy.IsDirty = false;
	if (!ioProxy.Owner.Holder().Position().IsFinite())
	{
		return;
	}
	const bool isNeeded = IsNeeded(ioProxy);
	if (ioProxy.Solid.Object != nullptr && (ioProxy.IsReshaped || !isNeeded))
	{
		TakeFromWorld(ioProxy.Solid);
		ioProxy.Solid = {};
	}
	if (isNeeded && ioProxy.Solid.Object == nullptr)
	{
		MakeBody(ioProxy);
	}
	else if (isNeeded && ioProxy.HasMoved)
	{
		MoveBody(ioProxy);
	}
	ioProxy.HasMoved = false;
	// Reading the pose re-arms its change notification.
	ioProxy.Position = ioProxy.Owner.Holder().Position();
	ioProxy.Rotation = ioProxy.Owner.Holder().Rotation();
}

void BodyWorld::MakeBody(BodyProxy& ioProxy)
{
	const RigidBody& owner = ioProxy.Owner;
	const SceneObject& object = owner.Holder();
	ioProxy.IsReshaped = false;
	ioProxy.MassCenter = JoinShapes(ioProxy.Solid, ioProxy.Parts);

	btCollisionShape* shape = ioProxy.Solid.WholeShape();
	const float mass = owner.IsKinematic() ? 0.0f : owner.Mass();
	auto body = std::make_unique<btRigidBody>(mass, nullptr, shape, InertiaOf(ioProxy.Solid, mass));
	body->setWorldTransform(ToBullet(object.Position() + object.Rotation() * ioProxy.MassCenter, object.Rotation()));
	body->setInterpolationWorldTransform(body->getWorldTransform());
	body->updateInertiaTensor();
	body->setFlags(BT_DISABLE_WORLD_GRAVITY | BT_ENABLE_GYROPSCOPIC_FORCE);
	body->setSleepingThresholds(0.1f, 0.15f);
	if (owner.IsKinematic())
	{
		body->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
	}
	EnableCcd(*body);
	ioProxy.Solid.Object = std::move(body);
	PutIntoWorld(ioProxy.Solid, owner.IsKinematic() ? MOVED_BY_OTHERS : MOVED_BY_PHYSICS);
	ApplySettings(ioProxy);
	m_AreJointsDirty = true;
}

void BodyWorld::ApplySettings(BodyProxy& ioProxy)
{
	btRigidBody* body = ioProxy.Solid.Body();
	if (body == nullptr || body->isKinematicObject())
	{
		return;
	}
	const RigidBody& owner = ioProxy.Owner;
	// Our drag multiplies the velocity by (1 - drag * STEP) in each step; Bullet's damping is the fraction lost per
	// second.
	const auto toDamping = [](float inDrag) {
		constexpr float STEP = static_cast<float>(Time::PHYSICS_STEP);
		return 1.0f - std::pow(std::max(1.0f - inDrag * STEP, 0.0f), 1.0f / STEP);
	};
	body->setDamping(toDamping(owner.Drag()), toDamping(owner.AngularDrag()));
	body->setRestitution(owner.Bounciness());
	body->setGravity(owner.UsesGravity() ? ToBullet(PhysicsWorld::GRAVITY) : btVector3(0.0f, 0.0f, 0.0f));
	body->setLinearVelocity(ToBullet(owner.Velocity()));
	body->setAngularVelocity(ToBullet(owner.AngularVelocity()));
	body->activate(true);
}

void BodyWorld::MoveBody(BodyProxy& ioProxy)
{
	const SceneObject& object = ioProxy.Owner.Holder();
	btRigidBody& body = *ioProxy.Solid.Body();
	const Vector3 center = object.Position() + object.Rotation() * ioProxy.MassCenter;
	const Vector3 way = center - FromBullet(body.getWorldTransform().getOrigin());
	body.setCenterOfMassTransform(ToBullet(center, object.Rotation()));
	m_World.updateSingleAabb(&body);
	if (body.isKinematicObject())
	{
		SetMoving(ioProxy.Solid, way, object.Rotation() * ioProxy.Rotation.Inverse());
	}
	else
	{
		body.activate(true);
	}
}

// --- The step ---

bool BodyWorld::IsStepNeeded()
{
	for (CollisionObject* solid : m_Moving)
	{
		WakeAround(*solid);
	}
	return std::any_of(m_Bodies.begin(), m_Bodies.end(), [](const BodyProxy* inProxy) {
		const btRigidBody* body = inProxy->Solid.Body();
		return body != nullptr && !body->isKinematicObject() && body->isActive();
	});
}

void BodyWorld::Step()
{
	MarkJointed();
	ScratchVector<BodyProxy*> stale;
	stale->swap(m_DirtyProxies);
	for (BodyProxy* place : *stale)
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
	for (CollisionObject* solid : m_Moving)
	{
		solid->Body()->setLinearVelocity({0.0f, 0.0f, 0.0f});
		solid->Body()->setAngularVelocity({0.0f, 0.0f, 0.0f});
		solid->Object->forceActivationState(ISLAND_SLEEPING);
	}
	m_Moving.clear();
}

void BodyWorld::ReportContacts()
{
	constexpr float TOUCHING = 0.01f; // Bullet reports points before objects touch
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
				// Uses the point on the object that holds still, since the moving one may have penetrated deeply before
				// it was stopped.
				const bool isBMoved = a.isStaticOrKinematicObject();
				CollisionEvents::The().AddContact(
				    SolidOf(a).ProxyAt(point.m_partId0, point.m_index0),
				    SolidOf(b).ProxyAt(point.m_partId1, point.m_index1),
				    FromBullet(isBMoved ? point.getPositionWorldOnA() : point.getPositionWorldOnB()),
				    FromBullet(point.m_normalWorldOnB));
			}
		}
	}
}

void BodyWorld::WriteBack()
{
	for (BodyProxy* place : m_Bodies)
	{
		const btRigidBody* body = place->Solid.Body();
		if (body != nullptr && !body->isKinematicObject() &&
		    (body->isActive() || place->Owner.Velocity() != Vector3::Zero() ||
		     place->Owner.AngularVelocity() != Vector3::Zero()))
		{
			m_ToWrite.push_back(place);
			StepMotion::Track(place->Owner.Holder());
		}
	}
	m_IsWriting = true;
	// By index: writing a body may append the bodies below it.
	for (std::size_t i = 0; i < m_ToWrite.size(); ++i)
	{
		WriteBack(*m_ToWrite[i]);
	}
	m_ToWrite.clear();
	m_Written = nullptr;
	m_IsWriting = false;
	StepMotion::EndMoves();
}

void BodyWorld::WriteBack(BodyProxy& ioProxy)
{
	btRigidBody& body = *ioProxy.Solid.Body();
	SceneObject& object = ioProxy.Owner.Holder();
	const Quaternion rotation = FromBullet(body.getWorldTransform().getRotation());
	const Vector3 position = FromBullet(body.getWorldTransform().getOrigin()) - rotation * ioProxy.MassCenter;
	const Vector3 velocity = FromBullet(body.getLinearVelocity());
	const Vector3 spin = ClampLength(FromBullet(body.getAngularVelocity()), ioProxy.Owner.MaxAngularVelocity());
	body.setAngularVelocity(ToBullet(spin));
	ioProxy.Owner.SetSimulatedVelocity(velocity, spin);

	if (position.Y < BOTTOMLESS)
	{
		body.forceActivationState(ISLAND_SLEEPING);
	}
	m_Written = &ioProxy;
	object.SetPose(position, rotation);
	// Reading the pose re-arms its change notification.
	ioProxy.Position = object.Position();
	ioProxy.Rotation = object.Rotation();
}

} // namespace engine
