/*
 * Turns volumes into Bullet shapes and gathers them in a SolidObject, which owns them. JoinShapes
 * adds the solid parts of a body through AddShape, finds their common middle and, unless one
 * upright part is enough, sets them in a compound around that middle. WholeShape then gives the
 * shape for the body, and PlaceAt leads from a shape in a Bullet result back to its collider
 * through the user pointer. InertiaOf and LookAhead work on the finished shape.
 */
#include "engine/physics/SolidShapes.h"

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

std::unique_ptr<btCollisionShape> MakeShape(const Volume& inVolume)
{
	switch (inVolume.Form)
	{
	case Volume::Kind::Round:
		if (inVolume.Extent.Y == 0.0f)
		{
			return std::make_unique<btSphereShape>(inVolume.Radius);
		}
		// Bullet's capsule height leaves out the caps: an extent of 0.5 gives a height of 1, and
		// with a radius of 0.5 the whole capsule is 2 high.
		return std::make_unique<btCapsuleShape>(inVolume.Radius, 2.0f * inVolume.Extent.Y);
	case Volume::Kind::Box:
		return std::make_unique<btBoxShape>(ToBullet(inVolume.Extent));
	case Volume::Kind::Surface:
		return std::make_unique<btScaledBvhTriangleMeshShape>(inVolume.Geometry->BulletShape(),
		                                                      ToBullet(inVolume.Extent));
	default:
		break;
	}
	auto hull = std::make_unique<btConvexHullShape>();
	for (const Vector3& vertex : inVolume.Geometry->Vertices())
	{
		// False puts off the update of the bounds, which is then done once for all points by
		// recalcLocalAabb.
		hull->addPoint(ToBullet(Scale(vertex, inVolume.Extent)), false);
	}
	hull->recalcLocalAabb();
	hull->setMargin(0.01f);
	return hull;
}

} // namespace

btCollisionShape* SolidObject::WholeShape() const
{
	return Compound != nullptr ? Compound.get() : Shapes.front().get();
}

ColliderPlace& SolidObject::PlaceAt(int inPartId, int inIndex) const
{
	// Of a part that is a surface, Bullet tells the triangle in place of the part.
	const bool isPart = inPartId < 0 && inIndex >= 0 && inIndex < static_cast<int>(Shapes.size());
	// In a compound of three, part -1 with index 2 means the third shape; part 0 with index 57 is
	// a triangle, so the first shape answers. There must be at least one shape.
	const btCollisionShape& shape = Compound != nullptr && isPart ? *Shapes[inIndex] : *Shapes.front();
	return *static_cast<ColliderPlace*>(shape.getUserPointer());
}

void AddShape(SolidObject& ioSolid, ColliderPlace& inPlace)
{
	ioSolid.Shapes.push_back(MakeShape(inPlace.Shape));
	// PlaceAt reads this pointer, so the place must stay at its address as long as the shape is in
	// use.
	ioSolid.Shapes.back()->setUserPointer(&inPlace);
	ioSolid.Geometries.push_back(inPlace.Geometry);
	ioSolid.Layers |= 1u << inPlace.Layer;
}

Vector3 JoinShapes(SolidObject& ioSolid, const std::vector<ColliderPlace*>& inParts)
{
	std::vector<const ColliderPlace*> parts;
	Vector3 sum;
	float weight = 0.0f;
	for (ColliderPlace* part : inParts)
	{
		if (part->IsSolidPart)
		{
			AddShape(ioSolid, *part);
			parts.push_back(part);
			// The box may be centred away from the shape's own centre, as with a lopsided mesh.
			// The offset is turned back out of the world and then into the space of the body's
			// object.
			const Vector3 middle = part->PartCenter + part->PartRotation * (part->Shape.Rotation.Inverse() *
			                                                                (part->Box.Center - part->Shape.Center));
			const Vector3& extent = part->Box.HalfExtents;
			// The size of the box serves as weight: middles at x = 0 and x = 4 with sizes 1 and 3
			// join at x = 3. The lower bound keeps flat parts from making the sum of weights zero.
			const float size = std::max(extent.X * extent.Y * extent.Z, 1e-9f);
			sum += middle * size;
			weight += size;
		}
	}
	const Vector3 middle = parts.empty() ? Vector3::Zero() : sum / weight;
	// A single upright shape can do without the frame around it, and can then look ahead.
	const bool isSimple =
	    parts.size() == 1 && std::abs(parts.front()->PartRotation.W) > 0.999999f && parts.front()->PartCenter == middle;
	if (!isSimple)
	{
		// Without any solid part this compound stays empty, but WholeShape still has something to
		// return.
		ioSolid.Compound = std::make_unique<btCompoundShape>();
		for (std::size_t i = 0; i < parts.size(); ++i)
		{
			ioSolid.Compound->addChildShape(ToBullet(parts[i]->PartCenter - middle, parts[i]->PartRotation),
			                                ioSolid.Shapes[i].get());
		}
	}
	return middle;
}

btVector3 InertiaOf(const SolidObject& inSolid, float inMass)
{
	btVector3 inertia(0.0f, 0.0f, 0.0f);
	if (inMass > 0.0f && !inSolid.Shapes.empty())
	{
		inSolid.WholeShape()->calculateLocalInertia(inMass, inertia);
	}
	else if (inMass > 0.0f)
	{
		// A body without shapes gets the inertia of a small sphere, so that it can still turn:
		// 0.25 about each axis for a mass of 10.
		btSphereShape(0.25f).calculateLocalInertia(inMass, inertia);
	}
	return inertia;
}

void LookAhead(btRigidBody& ioBody)
{
	const btCollisionShape& shape = *ioBody.getCollisionShape();
	// Compounds and triangle meshes are not convex and are left as they are.
	if (shape.isConvex())
	{
		btVector3 low;
		btVector3 high;
		shape.getAabb(btTransform::getIdentity(), low, high);
		const btVector3 extent = (high - low) * 0.5f;
		const float smallest = extent[extent.minAxis()];
		// The search begins when one step moves the body further than its smallest half extent.
		// For half extents of 0.5, 0.2 and 1 that is 0.2, and the swept sphere has a radius of
		// 0.1, well inside the shape.
		ioBody.setCcdMotionThreshold(smallest);
		ioBody.setCcdSweptSphereRadius(smallest * 0.5f);
	}
}

} // namespace engine
