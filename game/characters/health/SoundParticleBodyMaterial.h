#pragma once

#include "game/fx/impacts/SoundParticleMaterial.h"

class BodyPartStatus;

// Surface type of a body part for hit effects: that of the shield as long as the human has one.
class SoundParticleBodyMaterial final : public SoundParticleMaterial
{
public:
	SoundParticleTable::Material GetMaterial() const override;

	static void Describe(engine::TypeDescription& outType);

private:
	SoundParticleTable::Material m_ShieldMaterial = SoundParticleTable::Material::Mechanical;
	engine::Ref<BodyPartStatus> m_ObjectStatus;
};
