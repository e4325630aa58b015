#include "engine/physics/BulletShapes.h"

#include "engine/physics/BulletMaths.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

std::unique_ptr<btCollisionShape> MakeShape(const CollisionShape& inShape)
{
	switch (inShape.Form)
	{
	case CollisionShape::Kind::Capsule:
		if (inShape.Extent.Y == 0.0f)
		{
			return std::make_unique<btSphereShape>(inShape.Radius);
		}
		return std::make_unique<btCapsuleShape>(inShape.Radius, 2.0f * inShape.Extent.Y);
	case CollisionShape::Kind::Box:
		return std::make_unique<btBoxShape>(ToBullet(inShape.Extent));
	case CollisionShape::Kind::TriangleMesh:
		return std::make_unique<btScaledBvhTriangleMeshShape>(inShape.Geometry->BulletShape(),
		                                                      ToBullet(inShape.Extent));
	default:
		break;
	}
	auto hull = std::make_unique<btConvexHullShape>();
	for (const Vector3& vertex : inShape.Geometry->Vertices())
	{
		hull->addPoint(ToBullet(Scale(vertex, inShape.Extent)), false);
	}
	hull->recalcLocalAabb();
	hull->setMargin(0.01f);
	return hull;
}

} // namespace

btCollisionShape* CollisionObject::WholeShape() const
{
	return Compound != nullptr ? Compound.get() : Shapes.front().get();
}

ColliderProxy& CollisionObject::ProxyAt(int inPartId, int inIndex) const
{
	// For triangle meshes, Bullet reports the triangle instead of the part.
	const bool isPart = inPartId < 0 && inIndex >= 0 && inIndex < static_cast<int>(Shapes.size());
	const btCollisionShape& shape = Compound != nullptr && isPart ? *Shapes[inIndex] : *Shapes.front();
	return *static_cast<ColliderProxy*>(shape.getUserPointer());
}

void AddShape(CollisionObject& ioObject, ColliderProxy& inProxy)
{
	ioObject.Shapes.push_back(MakeShape(inProxy.Shape));
	ioObject.Shapes.back()->setUserPointer(&inProxy);
	ioObject.Geometries.push_back(inProxy.Geometry);
	ioObject.Layers |= 1u << inProxy.Layer;
}

Vector3 JoinShapes(CollisionObject& ioObject, const std::vector<ColliderProxy*>& inParts)
{
	std::vector<const ColliderProxy*> parts;
	Vector3 sum;
	float weight = 0.0f;
	for (ColliderProxy* part : inParts)
	{
		if (part->IsSolidPart)
		{
			AddShape(ioObject, *part);
			parts.push_back(part);
			const Vector3 middle = part->PartCenter + part->PartRotation * (part->Shape.Rotation.Inverse() *
			                                                                (part->Box.Center - part->Shape.Center));
			const Vector3& extent = part->Box.HalfExtents;
			const float size = std::max(extent.X * extent.Y * extent.Z, 1e-9f);
			sum += middle * size;
			weight += size;
		}
	}
	const Vector3 middle = parts.empty() ? Vector3::Zero() : sum / weight;
	// A single unrotated shape needs no compound shape, which continuous collision detection does not support.
	const bool isSimple =
	    parts.size() == 1 && std::abs(parts.front()->PartRotation.W) > 0.999999f && parts.front()->PartCenter == middle;
	if (!isSimple)
	{
		ioObject.Compound = std::make_unique<btCompoundShape>();
		for (std::size_t i = 0; i < parts.size(); ++i)
		{
			ioObject.Compound->addChildShape(ToBullet(parts[i]->PartCenter - middle, parts[i]->PartRotation),
			                                 ioObject.Shapes[i].get());
		}
	}
	return middle;
}

btVector3 InertiaOf(const CollisionObject& inObject, float inMass)
{
	btVector3 inertia(0.0f, 0.0f, 0.0f);
	if (inMass > 0.0f && !inObject.Shapes.empty())
	{
		inObject.WholeShape()->calculateLocalInertia(inMass, inertia);
	}
	else if (inMass > 0.0f)
	{
		btSphereShape(0.25f).calculateLocalInertia(inMass, inertia);
	}
	return inertia;
}

void EnableCcd(btRigidBody& ioBody)
{
	const btCollisionShape& shape = *ioBody.getCollisionShape();
	if (shape.isConvex())
	{
		btVector3 low;
		btVector3 high;
		shape.getAabb(btTransform::getIdentity(), low, high);
		const btVector3 extent = (high - low) * 0.5f;
		const float smallest = extent[extent.minAxis()];
		ioBody.setCcdMotionThreshold(smallest);
		ioBody.setCcdSweptSphereRadius(smallest * 0.5f);
	}
}

} // namespace engine
