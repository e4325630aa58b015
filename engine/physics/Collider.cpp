#include "engine/physics/Collider.h"

#include "engine/core/Fields.h"
#include "engine/physics/RigidBody.h"

namespace engine
{

namespace
{

const Registration<BoxCollider> BOX("BoxCollider");
const Registration<SphereCollider> SPHERE("SphereCollider");
const Registration<CapsuleCollider> CAPSULE("CapsuleCollider");
const Registration<MeshCollider> MESH("MeshCollider");

} // namespace

struct ColliderPlace
{
};

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::HandleEnabled()
{
}

void Collider::HandleDisabled()
{
}

void Collider::HandlePoseChanged()
{
}

void Collider::HandleShapeChanged()
{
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
	return {Holder().TransformPoint(m_Center), {}};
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

void CapsuleCollider::Describe(TypeDescription& outType)
{
	outType.Field("IsTrigger", &CapsuleCollider::m_IsTrigger);
	outType.Field("Center", &CapsuleCollider::m_Center);
	outType.Field("Radius", &CapsuleCollider::m_Radius);
	outType.Field("Height", &CapsuleCollider::m_Height);
	outType.Field("Axis", &CapsuleCollider::m_Axis);
}

void MeshCollider::SetMesh(std::shared_ptr<const CollisionMesh> inMesh)
{
	m_Mesh = std::move(inMesh);
	HandleShapeChanged();
}

void MeshCollider::SetConvex(bool inIsConvex)
{
	m_IsConvex = inIsConvex;
	HandleShapeChanged();
}

void MeshCollider::Describe(TypeDescription& outType)
{
	outType.Field("IsTrigger", &MeshCollider::m_IsTrigger);
	outType.Field("Center", &MeshCollider::m_Center);
	outType.Field("IsConvex", &MeshCollider::m_IsConvex);
}

} // namespace engine
