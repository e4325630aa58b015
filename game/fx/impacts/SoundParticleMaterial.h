#pragma once

#include "engine/core/Component.h"
#include "game/fx/impacts/ImpactMaterial.h"

// Beside a collider: what the thing is made of. A collider without one counts as `Default`, which stops every bullet.
class SoundParticleMaterial : public engine::Component
{
public:
	virtual SoundParticleTable::Material GetMaterial() const { return m_Material; }
	// The share of a bullet's damage that goes through, 0 to 1.
	float Penetration() const;
	bool DoDecal() const { return m_DoDecal; }

	static void Describe(engine::TypeDescription& outType);

private:
	SoundParticleTable::Material m_Material = SoundParticleTable::Material::Default;
	float m_Penetration = 0.0f;
	bool m_DoDecal = true;
};
