#include "game/fx/impacts/SoundParticleMaterial.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/Collider.h"

namespace
{

const engine::Registration<SoundParticleMaterial> SURFACE_REGISTRATION("SoundParticleMaterial");

bool IsTransparent(const engine::RayHit& inHit)
{
	const auto* surface = inHit.Collider->GetComponent<SoundParticleMaterial>();
	return surface != nullptr && surface->IsTransparent();
}

} // namespace

float SoundParticleMaterial::Penetration() const
{
	return engine::Clamp01(m_Penetration);
}

bool SoundParticleMaterial::IsTransparent() const
{
	return GetMaterial() == SoundParticleTable::Material::Glass && Penetration() > 0.0f;
}

void SoundParticleMaterial::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Material", &SoundParticleMaterial::m_Material);
	outType.Field("m_Penetration", &SoundParticleMaterial::m_Penetration);
	outType.Field("m_DoDecal", &SoundParticleMaterial::m_DoDecal);
}

std::optional<engine::RayHit> RaycastThroughGlass(const engine::Ray& inRay, float inLength, int inLayerMask)
{
	const std::optional<engine::RayHit> nearest = engine::PhysicsWorld::Raycast(inRay, inLength, inLayerMask);
	if (!nearest || !IsTransparent(*nearest))
	{
		return nearest;
	}
	for (const engine::RayHit& hit : engine::PhysicsWorld::RaycastAll(inRay, inLength, inLayerMask))
	{
		if (!IsTransparent(hit))
		{
			return hit;
		}
	}
	return std::nullopt;
}
