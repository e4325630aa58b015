#pragma once

#include "game/fx/impacts/SoundParticleMaterial.h"

class BodyPartStatus;

// Of a part of a body: its shield is hit as long as that holds.
class SoundParticleBodyMaterial final : public SoundParticleMaterial
{
public:
	SoundParticleTable::Material GetMaterial() const override;

	static void Describe(engine::TypeDescription& outType);

private:
	SoundParticleTable::Material m_ShieldMaterial = SoundParticleTable::Material::Mechanical;
	engine::Ref<BodyPartStatus> m_ObjectStatus;
};
