#include "engine/physics/Collider.h"

#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/physics/BodyWorld.h"
#include "engine/physics/ColliderBroadphase.h"
#include "engine/physics/CollisionEvents.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

const Registration<BoxCollider> BOX("BoxCollider");
const Registration<SphereCollider> SPHERE("SphereCollider");
const Registration<CapsuleCollider> CAPSULE("CapsuleCollider");
const Registration<MeshCollider> MESH("MeshCollider");

// Avoids divisions by a scale of zero.
Vector3 ScaleOf(const SceneObject& inObject)
{
	const auto guard = [](float inScale) { return std::abs(inScale) < 1e-4f ? 1e-4f : inScale; };
	const Vector3 scale = inObject.WorldScale();
	return {guard(scale.X), guard(scale.Y), guard(scale.Z)};
}

} // namespace

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::HandleEnabled()
{
	m_Proxy = std::make_unique<ColliderProxy>(*this);
	Holder().AddPoseObserver(*this);
	ColliderBroadphase::The().MarkDirty(*m_Proxy);
}

void Collider::HandleDisabled()
{
	Holder().RemovePoseObserver(*this);
	BodyWorld::The().Remove(*m_Proxy);
	ColliderBroadphase::The().Remove(*m_Proxy);
	// Raises trigger events, whose listeners may enable this collider again.
	const std::unique_ptr<ColliderProxy> place = std::move(m_Proxy);
	CollisionEvents::The().Remove(*place);
}

void Collider::HandlePoseChanged()
{
	ColliderBroadphase::The().MarkDirty(*m_Proxy);
}

void Collider::HandleShapeChanged()
{
	if (m_Proxy != nullptr)
	{
		ColliderBroadphase::The().MarkDirty(*m_Proxy);
	}
}

void Collider::SetTrigger(bool inIsTrigger)
{
	m_IsTrigger = inIsTrigger;
	HandleShapeChanged();
}

void Collider::SetCenter(const Vector3& inCenter)
{
	m_Center = inCenter;
	HandleShapeChanged();
}

Bounds Collider::Bounds() const
{
	CollisionShape shape;
	const std::shared_ptr<const MeshGeometry> geometry = BuildShape(shape, false);
	return shape.IsEmpty() ? engine::Bounds{shape.Center, {}} : shape.Box();
}

RigidBody* Collider::Body() const
{
	return Holder().GetComponentInParents<RigidBody>();
}

void BoxCollider::SetSize(const Vector3& inSize)
{
	m_Size = inSize;
	HandleShapeChanged();
}

std::shared_ptr<const MeshGeometry> BoxCollider::BuildShape(CollisionShape& outShape, bool) const
{
	const Vector3 size = Scale(m_Size, ScaleOf(Holder()));
	outShape.Form = CollisionShape::Kind::Box;
	outShape.Center = Holder().TransformPoint(m_Center);
	outShape.Rotation = Holder().Rotation();
	outShape.Extent = Vector3{std::abs(size.X), std::abs(size.Y), std::abs(size.Z)} * 0.5f;
	return nullptr;
}

void BoxCollider::Describe(TypeDescription& outType)
{
	outType.Field("IsTrigger", &BoxCollider::m_IsTrigger);
	outType.Field("Center", &BoxCollider::m_Center);
	outType.Field("Size", &BoxCollider::m_Size);
}

void SphereCollider::SetRadius(float inRadius)
{
	m_Radius = inRadius;
	HandleShapeChanged();
}

std::shared_ptr<const MeshGeometry> SphereCollider::BuildShape(CollisionShape& outShape, bool) const
{
	const Vector3 scale = ScaleOf(Holder());
	const float largest = std::max({std::abs(scale.X), std::abs(scale.Y), std::abs(scale.Z)});
	outShape.SetCapsule(Holder().TransformPoint(m_Center), Holder().Rotation(), m_Radius * largest, 0.0f);
	return nullptr;
}

void SphereCollider::Describe(TypeDescription& outType)
{
	outType.Field("IsTrigger", &SphereCollider::m_IsTrigger);
	outType.Field("Center", &SphereCollider::m_Center);
	outType.Field("Radius", &SphereCollider::m_Radius);
}

void CapsuleCollider::SetRadius(float inRadius)
{
	m_Radius = inRadius;
	HandleShapeChanged();
}

void CapsuleCollider::SetHeight(float inHeight)
{
	m_Height = inHeight;
	HandleShapeChanged();
}

void CapsuleCollider::SetAxis(CapsuleAxis inAxis)
{
	m_Axis = inAxis;
	HandleShapeChanged();
}

std::shared_ptr<const MeshGeometry> CapsuleCollider::BuildShape(CollisionShape& outShape, bool) const
{
	Vector3 scale = ScaleOf(Holder());
	Quaternion turn;
	if (m_Axis == CapsuleAxis::X)
	{
		std::swap(scale.X, scale.Y);
		turn = Quaternion::FromAxis(90.0f, Vector3::Forward());
	}
	else if (m_Axis == CapsuleAxis::Z)
	{
		std::swap(scale.Z, scale.Y);
		turn = Quaternion::FromAxis(90.0f, Vector3::Right());
	}
	outShape.SetCapsule(Holder().TransformPoint(m_Center), Holder().Rotation() * m_Rotation * turn,
	                    m_Radius * std::max(std::abs(scale.X), std::abs(scale.Z)), m_Height * std::abs(scale.Y));
	return nullptr;
}

void CapsuleCollider::Describe(TypeDescription& outType)
{
	outType.Field("IsTrigger", &CapsuleCollider::m_IsTrigger);
	outType.Field("Center", &CapsuleCollider::m_Center);
	outType.Field("Radius", &CapsuleCollider::m_Radius);
	outType.Field("Height", &CapsuleCollider::m_Height);
	outType.Field("Axis", &CapsuleCollider::m_Axis);
	outType.Field("Rotation", &CapsuleCollider::m_Rotation);
}

std::shared_ptr<CollisionMesh> CollisionMesh::LoadResource(const std::string& inPath)
{
	const std::shared_ptr<engine::Mesh> drawn = Resources::Load<engine::Mesh>(inPath);
	if (drawn == nullptr)
	{
		return nullptr;
	}
	auto mesh = std::make_shared<CollisionMesh>();
	for (const MeshVertex& vertex : drawn->Vertices())
	{
		mesh->Vertices.push_back(vertex.Position);
	}
	mesh->Triangles.assign(drawn->Indices().begin(), drawn->Indices().end());
	return mesh;
}

void MeshCollider::SetMesh(std::shared_ptr<CollisionMesh> inMesh)
{
	m_Mesh = std::move(inMesh);
	HandleShapeChanged();
}

void MeshCollider::SetConvex(bool inIsConvex)
{
	m_IsConvex = inIsConvex;
	HandleShapeChanged();
}

std::shared_ptr<const MeshGeometry> MeshCollider::BuildShape(CollisionShape& outShape, bool inMustBeConvex) const
{
	const bool isConvex = m_IsConvex || inMustBeConvex;
	std::shared_ptr<const MeshGeometry> geometry = m_Mesh != nullptr ? MeshGeometry::Get(m_Mesh, isConvex) : nullptr;
	outShape.Form = isConvex ? CollisionShape::Kind::Hull : CollisionShape::Kind::TriangleMesh;
	outShape.Center = Holder().TransformPoint(m_Center);
	outShape.Rotation = Holder().Rotation();
	outShape.Extent = ScaleOf(Holder());
	outShape.Geometry = geometry.get();
	return geometry;
}

void MeshCollider::Describe(TypeDescription& outType)
{
	outType.Field("IsTrigger", &MeshCollider::m_IsTrigger);
	outType.Field("Center", &MeshCollider::m_Center);
	outType.Field("Mesh", &MeshCollider::m_Mesh);
	outType.Field("IsConvex", &MeshCollider::m_IsConvex);
}

} // namespace engine
