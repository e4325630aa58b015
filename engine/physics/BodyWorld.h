#pragma once

#include "engine/core/BlockPool.h"
#include "engine/physics/ColliderBroadphase.h"

#include <BulletCollision/BroadphaseCollision/btDbvtBroadphase.h>
#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>
#include <BulletCollision/CollisionDispatch/btDefaultCollisionConfiguration.h>
#include <BulletCollision/CollisionShapes/btCompoundShape.h>
#include <BulletDynamics/ConstraintSolver/btSequentialImpulseConstraintSolver.h>
#include <BulletDynamics/Dynamics/btDiscreteDynamicsWorld.h>

#include <memory>
#include <vector>

// Ray casts, sweeps and triggers don't use Bullet but our own shapes and tree (`CollisionShape`, `ColliderBroadphase`),
// although Bullet holds the solid colliders as well. In a match of bots, Bullet's ray casts take 2.4 times as many
// instructions, its capsule sweeps 17 times and its overlap tests 20 times. With them, the server would need half as
// much CPU time again. Every seventh hit of its rays is off by more than 1 mm, some by 10 cm, with slanted normals on
// the edges of boxes.

namespace engine
{

class Joint;
class RigidBody;

// An object in Bullet's world: a rigid body with all its solid colliders, or a single collider without a body. The user
// pointer of a shape is its ColliderProxy, that of the btCollisionObject is this.
struct CollisionObject
{
	std::unique_ptr<btCollisionObject> Object;
	std::vector<std::unique_ptr<btCollisionShape>> Shapes;
	std::vector<std::shared_ptr<const MeshGeometry>> Geometries; // used by the shapes
	std::unique_ptr<btCompoundShape> Compound;
	std::uint32_t Layers = 0;

	btRigidBody* Body() const { return Object != nullptr ? btRigidBody::upcast(Object.get()) : nullptr; }
	btCollisionShape* WholeShape() const;
	// Returns the collider that a contact point of a manifold lies on.
	ColliderProxy& ProxyAt(int inPartId, int inIndex) const;
};

// Physics state of an enabled rigid body.
struct BodyProxy
{
	explicit BodyProxy(RigidBody& inOwner) : Owner(inOwner) {}

	// Pooled objects such as shell casings are enabled and disabled all the time.
	static void* operator new(std::size_t inSize) { return BlockPool::Take(inSize); }
	static void operator delete(void* inPlace, std::size_t inSize) { BlockPool::Return(inPlace, inSize); }

	RigidBody& Owner;
	std::vector<ColliderProxy*> Parts; // its colliders, including triggers
	CollisionObject Solid;             // empty if Bullet does not need it
	Vector3 MassCenter;                // centre of mass in the object's unscaled space
	Vector3 Position;                  // of the object, when last synchronised with Bullet
	Quaternion Rotation;
	bool IsDirty = false; // updated before the next step
	bool IsReshaped = true;
	bool HasMoved = false;
	bool IsJointed = false; // a joint connects it to another body
};

// Rigid body simulation with Bullet. Steps are skipped while all bodies sleep.
class BodyWorld
{
public:
	static BodyWorld& The();

	// Call it when a collider has moved or changed; `inIsReshaped` unless only its pose has.
	void Update(ColliderProxy& ioProxy, BodyProxy* inBody, bool inIsReshaped);
	void Remove(ColliderProxy& ioProxy);

	void Add(BodyProxy& inPlace);
	void Remove(BodyProxy& ioProxy);
	void MarkDirty(BodyProxy& ioProxy);
	// Call it when its object has moved, by game code or by the physics.
	void HandleMoved(BodyProxy& ioProxy);
	// Applies drag, gravity and velocities. The mass needs a new Bullet body.
	void ApplySettings(BodyProxy& ioProxy);
	// Updates Bullet's body immediately, for callers that are about to query it.
	void Refresh(BodyProxy& ioProxy);

	void Add(Joint& inJoint);
	void Remove(Joint& inJoint);
	void MarkJointsDirty() { m_AreJointsDirty = true; }

	void Step();

private:
	// Filters collisions by layer, also for continuous collision detection.
	class LayerDispatcher final : public btCollisionDispatcher
	{
	public:
		using btCollisionDispatcher::btCollisionDispatcher;
		bool needsCollision(const btCollisionObject* inA, const btCollisionObject* inB) override;
	};

	class World final : public btDiscreteDynamicsWorld
	{
	public:
		using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
		// Bullet does not free the predictive contacts of its last step.
		~World() override { releasePredictiveContacts(); }

	protected:
		// Keeps the velocities of kinematic bodies, which SetMoving has computed.
		void saveKinematicState(btScalar) override {}
		// Leaves out bodies that bounce: such a contact slows them down before they touch anything, so that hardly any
		// speed is left for the rebound.
		void createPredictiveContacts(btScalar inStep) override;
	};

	BodyWorld();

	void UpdatePart(ColliderProxy& ioProxy, bool inIsSolid, bool inIsReshaped);
	void MakeAlone(ColliderProxy& ioProxy);
	void MoveAlone(ColliderProxy& ioProxy);

	void PutIntoWorld(CollisionObject& ioObject, int inGroup);
	void TakeFromWorld(CollisionObject& ioObject);
	void SetMoving(CollisionObject& ioObject, const Vector3& inWay, const Quaternion& inTurn);
	// Wakes sleeping bodies whose bounding boxes overlap the object's: they touch it or may rest on it.
	void WakeAround(const CollisionObject& inObject);

	void UpdateBody(BodyProxy& ioProxy);
	void MakeBody(BodyProxy& ioProxy);
	void MoveBody(BodyProxy& ioProxy);

	void MarkJointed();
	void UpdateJoints();
	void RemoveJointsOf(const btRigidBody& inBody);
	void Disconnect(Joint& ioJoint);

	bool IsStepNeeded();
	void ReportContacts();
	void WriteBack();
	void WriteBack(BodyProxy& ioProxy);

	btDefaultCollisionConfiguration m_Configuration;
	LayerDispatcher m_Dispatcher;
	btDbvtBroadphase m_Broadphase;
	btSequentialImpulseConstraintSolver m_Solver;
	World m_World;

	std::vector<BodyProxy*> m_Bodies;
	std::vector<BodyProxy*> m_DirtyProxies;
	std::vector<CollisionObject*> m_Moving; // kinematic objects moved since the last step
	std::vector<Joint*> m_Joints;
	std::vector<Joint*> m_Springs; // joints without a Bullet constraint
	std::vector<BodyProxy*> m_ToWrite;
	const BodyProxy* m_Written = nullptr;
	bool m_AreJointsDirty = false;
	bool m_IsWriting = false;
};

} // namespace engine
