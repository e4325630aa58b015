#include "unused/weapons/bullets/BulletWithRenderer.h"

#include "engine/core/Fields.h"
#include "engine/render/Renderer.h"

namespace
{

constexpr float HEIGHT_ABOVE_SURFACE = 0.01f; // metres

// A projectile that sticks in an object on these layers moves along with it.
constexpr int CARRYING_LAYERS = Physics::Bit(Physics::Player) | Physics::Bit(Physics::Friend) |
                                Physics::Bit(Physics::HitCollider) | Physics::Bit(Physics::DynamicBig) |
                                Physics::Bit(Physics::DynamicMedium);

} // namespace

void BulletWithRenderer::Describe(engine::TypeDescription& outType)
{
	BulletWithEffect::Describe(outType);
	outType.Field("m_Renderer", &BulletWithRenderer::m_Renderer);
}

void BulletWithRenderer::HandleEnabled()
{
	if (m_Renderer)
	{
		m_Renderer->SetEnabled(true);
	}
}

void BulletWithRenderer::HideRenderer()
{
	if (m_Renderer)
	{
		m_Renderer->SetEnabled(false);
	}
}

void BulletWithRenderer::HandleLateUpdate()
{
	if (m_ParentTransform)
	{
		Holder().SetPose(m_ParentTransform->TransformPoint(m_LocalPosition),
		                 m_ParentTransform->Rotation() * m_LocalRotation);
	}
}

void BulletWithRenderer::AttachProjectileToCollider(const RaycastHit& inHit, const engine::Vector3&)
{
	Holder().SetPosition(inHit.point + inHit.normal * HEIGHT_ABOVE_SURFACE);
	if (inHit.transform && (CARRYING_LAYERS & Physics::Bit(inHit.transform->Layer())) != 0)
	{
		StoreLocalCoordinates(*inHit.transform);
	}
}

void BulletWithRenderer::StoreLocalCoordinates(engine::SceneObject& inParent)
{
	m_ParentTransform = inParent;
	m_LocalPosition = inParent.InverseTransformPoint(Holder().Position());
	m_LocalRotation = inParent.Rotation().Inverse() * Holder().Rotation();
}

void BulletWithRenderer::CreateParticle(SoundParticleTable::Material inMaterial, bool inDoDecal,
                                        const RaycastHit& inHit)
{
	m_LastHitMaterial = inMaterial;
	BulletWithEffect::CreateParticle(inMaterial, inDoDecal, inHit);
}
