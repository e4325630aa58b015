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

namespace engine
{

class Joint;
class RigidBody;

// One thing in Bullet's world: a rigid body with all its solid colliders, or a collider of its own. The user pointer
// of a shape is its ColliderProxy, that of the object is this.
struct CollisionObject
{
	std::unique_ptr<btCollisionObject> Object;
	std::vector<std::unique_ptr<btCollisionShape>> Shapes;
	std::vector<std::shared_ptr<const MeshGeometry>> Geometries; // that the shapes refer to
	std::unique_ptr<btCompoundShape> Compound;
	std::uint32_t Layers = 0;

	btRigidBody* Body() const { return Object != nullptr ? btRigidBody::upcast(Object.get()) : nullptr; }
	btCollisionShape* WholeShape() const;
	// The collider that a point of a manifold is on.
	ColliderProxy& PlaceAt(int inPartId, int inIndex) const;
};

// What the physics keeps of a rigid body while it is switched on.
struct BodyProxy
{
	explicit BodyProxy(RigidBody& inOwner) : Owner(inOwner) {}

	// Pooled things such as spent shells come and go all the time.
	static void* operator new(std::size_t inSize) { return BlockPool::Take(inSize); }
	static void operator delete(void* inPlace, std::size_t inSize) { BlockPool::Return(inPlace, inSize); }

	RigidBody& Owner;
	std::vector<ColliderProxy*> Parts; // triggers, too
	CollisionObject Solid;             // empty for a kinematic body that nothing can touch
	Vector3 MassCenter;                // from the object's position, turning with it
	Vector3 Position;                  // of the object, when Bullet last heard of it
	Quaternion Rotation;
	bool IsDirty = false; // waits for the next step
	bool IsReshaped = true;
	bool HasMoved = false;
	bool IsJointed = false; // to a body that the physics moves
};

// The world in which Bullet moves the rigid bodies. It is stepped only while one of them is awake.
class BodyWorld
{
public:
	static BodyWorld& The();

	// A collider has moved or changed; `inIsReshaped` when it is not just somewhere else.
	void Update(ColliderProxy& ioProxy, BodyProxy* inBody, bool inIsReshaped);
	void Remove(ColliderProxy& ioProxy);

	void Add(BodyProxy& inPlace);
	void Remove(BodyProxy& ioProxy);
	void MarkDirty(BodyProxy& ioProxy);
	// Its object has been moved, by whomever.
	void HandleMoved(BodyProxy& ioProxy);
	// Mass, drag, gravity and velocities.
	void ApplySettings(BodyProxy& ioProxy);
	// Makes Bullet's body current at once, for those who must ask it something.
	void Refresh(BodyProxy& ioProxy);

	void Add(Joint& inJoint);
	void Remove(Joint& inJoint);
	void MarkJointsDirty() { m_AreJointsStale = true; }

	void Step();

private:
	// Decides by layers who touches whom, also for the look-ahead of fast bodies.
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
		// Bullet keeps what its last step foresaw.
		~World() override { releasePredictiveContacts(); }

	protected:
		// Ours know better how fast the frame has moved them.
		void saveKinematicState(btScalar) override {}
	};

	BodyWorld();

	void UpdatePart(ColliderProxy& ioProxy, bool inIsSolid, bool inIsReshaped);
	void MakeAlone(ColliderProxy& ioProxy);
	void MoveAlone(ColliderProxy& ioProxy);

	void PutIntoWorld(CollisionObject& ioObject, int inGroup);
	void TakeFromWorld(CollisionObject& ioObject);
	void SetMoving(CollisionObject& ioObject, const Vector3& inWay, const Quaternion& inTurn);
	// Sleeping bodies that it touches or may have held.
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
	std::vector<BodyProxy*> m_Stale;
	std::vector<CollisionObject*> m_Moving; // kinematic ones that have moved since the last step
	std::vector<Joint*> m_Joints;
	std::vector<Joint*> m_Springs; // those that Bullet does not know
	std::vector<BodyProxy*> m_ToWrite;
	const BodyProxy* m_Written = nullptr;
	bool m_AreJointsStale = false;
	bool m_IsWriting = false;
};

} // namespace engine
