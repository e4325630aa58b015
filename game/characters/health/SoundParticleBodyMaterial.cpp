/*
 * Picks the hit material anew at each query: the shield's while the root status has shield points
 * left, otherwise that of the base class. Without a linked body part, or if that has no root, the
 * base material applies too.
 */
#include "game/characters/health/SoundParticleBodyMaterial.h"

#include "engine/core/Fields.h"
#include "game/characters/health/BodyPartStatus.h"

namespace
{
const engine::Registration<SoundParticleBodyMaterial> BODY_SURFACE_REGISTRATION("SoundParticleBodyMaterial");
} // namespace

SoundParticleTable::Material SoundParticleBodyMaterial::GetMaterial() const
{
	const BodyPartStatus* root = m_ObjectStatus ? m_ObjectStatus->RootBodyPartStatus() : nullptr;
	return root != nullptr && root->ActualSP() > 0.0f ? m_ShieldMaterial : SoundParticleMaterial::GetMaterial();
}

void SoundParticleBodyMaterial::Describe(engine::TypeDescription& outType)
{
	SoundParticleMaterial::Describe(outType);
	outType.Field("m_ShieldMaterial", &SoundParticleBodyMaterial::m_ShieldMaterial);
	outType.Field("m_ObjectStatus", &SoundParticleBodyMaterial::m_ObjectStatus);
}
