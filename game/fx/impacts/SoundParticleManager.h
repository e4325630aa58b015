#pragma once

#include "engine/maths/Quaternion.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/characters/DestructionDefs.h"

namespace SoundParticleTable
{

// What something is made of, for those who hit it.
enum class Material : int
{
	Default = 1,
	Wood = 2,
	Metal = 3,
	Paper = 4,
	Bricks = 5,
	Glass = 6,
	Concrete = 7,
	Marble = 8,
	ForceField = 9,
	Flesh = 10,
	Mechanical = 11,
	MetalNoDecal = 12,
	Water = 20,
	BloodSlash = 30,
	BloodSpray = 31,
	BloodExplosion = 32
};

} // namespace SoundParticleTable

// Shows and sounds impacts. A scene may be without one.
// STAND-IN: hits have no effects yet.
class SoundParticleManager : public Singletons::ComponentSingleton<SoundParticleManager>
{
public:
	// The factors stretch the distances from which it is seen and heard.
	virtual void CreateSoundAndParticle(SoundParticleTable::Material inMaterial,
	                                    DestructionDefs::DamageType inDamageType, const engine::Vector3& inPosition,
	                                    const engine::Quaternion& inRotation, engine::SceneObject* inParent,
	                                    float inParticleDistanceFactor, float inSoundDistanceFactor) = 0;
};
