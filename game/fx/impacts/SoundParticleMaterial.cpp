#include "game/fx/impacts/SoundParticleMaterial.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"

namespace
{
const engine::Registration<SoundParticleMaterial> SURFACE_REGISTRATION("SoundParticleMaterial");
} // namespace

float SoundParticleMaterial::Penetration() const
{
	return engine::Clamp01(m_Penetration);
}

void SoundParticleMaterial::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Material", &SoundParticleMaterial::m_Material);
	outType.Field("m_Penetration", &SoundParticleMaterial::m_Penetration);
	outType.Field("m_DoDecal", &SoundParticleMaterial::m_DoDecal);
}
