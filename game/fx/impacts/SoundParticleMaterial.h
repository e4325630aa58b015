#pragma once

#include "engine/core/Component.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/fx/impacts/ImpactMaterial.h"

// Surface type of the collider on the same object. A collider without this component counts as `Default`, which stops
// every bullet.
class SoundParticleMaterial : public engine::Component
{
public:
	virtual SoundParticleTable::Material GetMaterial() const { return m_Material; }
	// Bullet penetration: the fraction of a bullet's near damage (DamageMax) that is left behind this surface, 0 to 1.
	// DamageMin doesn't change.
	float Penetration() const;
	// Whether characters see through it: glass that bullets penetrate.
	bool IsTransparent() const;
	bool DoDecal() const { return m_DoDecal; }

	static void Describe(engine::TypeDescription& outType);

private:
	SoundParticleTable::Material m_Material = SoundParticleTable::Material::Default;
	float m_Penetration = 0.0f;
	bool m_DoDecal = true;
};

// Ray cast for lines of sight and of fire: returns the nearest hit that isn't transparent.
std::optional<engine::RayHit> RaycastThroughGlass(const engine::Ray& inRay, float inLength, int inLayerMask);
