#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <vector>

namespace engine
{

class MeshGeometry;
class RigidBody;
class TypeDescription;
struct ColliderProxy;
struct CollisionShape;

// The volume in which an object is solid or, as a trigger, notices what enters it. It follows its object, whatever
// moves that. A collider on or below a rigid body is a part of that body.
//
// Triggers report a touch when at least one of the two belongs to a rigid body or a character, and the collision
// matrix lets their layers meet. All components of the object hear it, those that are switched off as well.
class Collider : public Component, private PoseObserver
{
public:
	Collider();
	~Collider() override;

	bool IsTrigger() const { return m_IsTrigger; }
	void SetTrigger(bool inIsTrigger);
	// Of the volume, in the object's own space.
	const Vector3& Center() const { return m_Center; }
	void SetCenter(const Vector3& inCenter);

	// The box around it in the world, where it is now; also while it is switched off.
	engine::Bounds Bounds() const;
	// The rigid body that it is a part of, or none.
	RigidBody* Body() const;

	void HandleEnabled() override;
	void HandleDisabled() override;

	// For the physics alone: the volume as it now stands in the world, and whoever owns its geometry. A part of a body
	// that the physics moves has to be convex.
	virtual std::shared_ptr<const MeshGeometry> BuildShape(CollisionShape& outShape, bool inMustBeConvex) const = 0;
	ColliderProxy* Place() const { return m_Proxy.get(); }

protected:
	// After every change of the volume.
	void HandleShapeChanged();

	bool m_IsTrigger = false;
	Vector3 m_Center;

private:
	void HandlePoseChanged() override;

	std::unique_ptr<ColliderProxy> m_Proxy; // while it is switched on
};

class BoxCollider final : public Collider
{
public:
	const Vector3& Size() const { return m_Size; }
	void SetSize(const Vector3& inSize);

	std::shared_ptr<const MeshGeometry> BuildShape(CollisionShape& outShape, bool inMustBeConvex) const override;

	static void Describe(TypeDescription& outType);

private:
	Vector3 m_Size = Vector3::One();
};

class SphereCollider final : public Collider
{
public:
	float Radius() const { return m_Radius; }
	void SetRadius(float inRadius);

	std::shared_ptr<const MeshGeometry> BuildShape(CollisionShape& outShape, bool inMustBeConvex) const override;

	static void Describe(TypeDescription& outType);

private:
	float m_Radius = 0.5f;
};

class CapsuleCollider final : public Collider
{
public:
	enum class CapsuleAxis
	{
		X,
		Y,
		Z
	};

	float Radius() const { return m_Radius; }
	void SetRadius(float inRadius);
	// From end to end, the round caps included.
	float Height() const { return m_Height; }
	void SetHeight(float inHeight);
	CapsuleAxis Axis() const { return m_Axis; }
	void SetAxis(CapsuleAxis inAxis);

	std::shared_ptr<const MeshGeometry> BuildShape(CollisionShape& outShape, bool inMustBeConvex) const override;

	static void Describe(TypeDescription& outType);

private:
	float m_Radius = 0.5f;
	float m_Height = 2.0f;
	CapsuleAxis m_Axis = CapsuleAxis::Y;
	Quaternion m_Rotation; // away from that axis, for limbs that lie between two
};

// Triangles, three corners each, listed clockwise as seen from their front. Rays pass through from behind. As a
// resource it has the geometry of the render mesh at that path.
struct CollisionMesh
{
	std::vector<Vector3> Vertices;
	std::vector<int> Triangles;

	static std::shared_ptr<CollisionMesh> LoadResource(const std::string& inPath);
};

// Any shape. Unless it is convex it is a surface for things that do not move: a rigid body's parts must be convex.
class MeshCollider final : public Collider
{
public:
	const std::shared_ptr<CollisionMesh>& Mesh() const { return m_Mesh; }
	// Shared; nobody changes it any more.
	void SetMesh(std::shared_ptr<CollisionMesh> inMesh);
	// The hull around the vertices.
	bool IsConvex() const { return m_IsConvex; }
	void SetConvex(bool inIsConvex);

	std::shared_ptr<const MeshGeometry> BuildShape(CollisionShape& outShape, bool inMustBeConvex) const override;

	static void Describe(TypeDescription& outType);

private:
	std::shared_ptr<CollisionMesh> m_Mesh;
	bool m_IsConvex = false;
};

} // namespace engine
