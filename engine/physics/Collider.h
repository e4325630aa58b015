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

// The shape in which an object is solid or, as a trigger volume, detects what enters it. It follows the pose of its
// object. Colliders on or below a rigid body are parts of that body.
//
// Triggers raise events if at least one of the two colliders belongs to a rigid body or a character, and the collision
// matrix lets their layers collide. All components of the collider's object and of its rigid body's object get the
// events, even disabled ones.
class Collider : public Component, private PoseObserver
{
public:
	Collider();
	~Collider() override;

	bool IsTrigger() const { return m_IsTrigger; }
	void SetTrigger(bool inIsTrigger);
	// Centre of the shape, in object space.
	const Vector3& Center() const { return m_Center; }
	void SetCenter(const Vector3& inCenter);

	// World-space bounding box at the object's current pose, even while disabled.
	engine::Bounds Bounds() const;
	// The rigid body that the collider is a part of, or nullptr.
	RigidBody* Body() const;

	void HandleEnabled() override;
	void HandleDisabled() override;

	// For the physics only: computes the shape in world space, and returns the owner of its geometry, if it has one.
	// Parts of a body that the physics moves must be convex.
	virtual std::shared_ptr<const MeshGeometry> BuildShape(CollisionShape& outShape, bool inMustBeConvex) const = 0;
	ColliderProxy* Proxy() const { return m_Proxy.get(); }

protected:
	// Call it after every change of the shape.
	void HandleShapeChanged();

	bool m_IsTrigger = false;
	Vector3 m_Center;

private:
	void HandlePoseChanged() override;

	std::unique_ptr<ColliderProxy> m_Proxy; // while enabled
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
	// Includes the caps.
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
	Quaternion m_Rotation; // relative to m_Axis, for limbs between two axes
};

// Triangle mesh for collisions, with three indices per triangle, clockwise as seen from the front. Ray casts ignore
// back faces. As a resource, it has the geometry of the render mesh at that path.
struct CollisionMesh
{
	std::vector<Vector3> Vertices;
	std::vector<int> Triangles;

	static std::shared_ptr<CollisionMesh> LoadResource(const std::string& inPath);
};

// Collider of any shape. On a rigid body that the physics moves, it is replaced by its convex hull.
class MeshCollider final : public Collider
{
public:
	const std::shared_ptr<CollisionMesh>& Mesh() const { return m_Mesh; }
	// The mesh is shared and must not change any more.
	void SetMesh(std::shared_ptr<CollisionMesh> inMesh);
	// Whether it uses the convex hull of the vertices.
	bool IsConvex() const { return m_IsConvex; }
	void SetConvex(bool inIsConvex);

	std::shared_ptr<const MeshGeometry> BuildShape(CollisionShape& outShape, bool inMustBeConvex) const override;

	static void Describe(TypeDescription& outType);

private:
	std::shared_ptr<CollisionMesh> m_Mesh;
	bool m_IsConvex = false;
};

} // namespace engine
