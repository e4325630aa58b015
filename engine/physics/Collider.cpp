#include "engine/physics/Collider.h"

#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/physics/BodyWorld.h"
#include "engine/physics/ColliderSpace.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Touches.h"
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

// A scale of zero would leave nothing to calculate with.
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
	m_Place = std::make_unique<ColliderPlace>(*this);
	Holder().AddPoseObserver(*this);
	ColliderSpace::The().MarkStale(*m_Place);
}

void Collider::HandleDisabled()
{
	Holder().RemovePoseObserver(*this);
	BodyWorld::The().Remove(*m_Place);
	ColliderSpace::The().Remove(*m_Place);
	// Tells those whom it leaves, who may switch it on again.
	const std::unique_ptr<ColliderPlace> place = std::move(m_Place);
	Touches::The().Remove(*place);
}

void Collider::HandlePoseChanged()
{
	ColliderSpace::The().MarkStale(*m_Place);
}

void Collider::HandleShapeChanged()
{
	if (m_Place != nullptr)
	{
		ColliderSpace::The().MarkStale(*m_Place);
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
	Volume volume;
	const std::shared_ptr<const MeshGeometry> geometry = BuildShape(volume, false);
	return volume.IsEmpty() ? engine::Bounds{volume.Center, {}} : volume.Box();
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

std::shared_ptr<const MeshGeometry> BoxCollider::BuildShape(Volume& outVolume, bool) const
{
	const Vector3 size = Scale(m_Size, ScaleOf(Holder()));
	outVolume.Form = Volume::Kind::Box;
	outVolume.Center = Holder().TransformPoint(m_Center);
	outVolume.Rotation = Holder().Rotation();
	outVolume.Extent = Vector3{std::abs(size.X), std::abs(size.Y), std::abs(size.Z)} * 0.5f;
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

std::shared_ptr<const MeshGeometry> SphereCollider::BuildShape(Volume& outVolume, bool) const
{
	const Vector3 scale = ScaleOf(Holder());
	const float largest = std::max({std::abs(scale.X), std::abs(scale.Y), std::abs(scale.Z)});
	outVolume.SetCapsule(Holder().TransformPoint(m_Center), Holder().Rotation(), m_Radius * largest, 0.0f);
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

std::shared_ptr<const MeshGeometry> CapsuleCollider::BuildShape(Volume& outVolume, bool) const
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
	outVolume.SetCapsule(Holder().TransformPoint(m_Center), Holder().Rotation() * m_Rotation * turn,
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

std::shared_ptr<const MeshGeometry> MeshCollider::BuildShape(Volume& outVolume, bool inMustBeConvex) const
{
	const bool isConvex = m_IsConvex || inMustBeConvex;
	std::shared_ptr<const MeshGeometry> geometry = m_Mesh != nullptr ? MeshGeometry::Get(m_Mesh, isConvex) : nullptr;
	outVolume.Form = isConvex ? Volume::Kind::Hull : Volume::Kind::Surface;
	outVolume.Center = Holder().TransformPoint(m_Center);
	outVolume.Rotation = Holder().Rotation();
	outVolume.Extent = ScaleOf(Holder());
	outVolume.Geometry = geometry.get();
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
