#pragma once

#include "engine/maths/Quaternion.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/fx/impacts/SoundParticleManager.h"

// Leaves marks on surfaces. A scene may be without one.
//
// STAND-IN: no scene has one yet.
class DecalSystemManager : public Singletons::ComponentSingleton<DecalSystemManager>
{
public:
	// It looks along the rotation.
	virtual void CreateDecal(SoundParticleTable::Material inMaterial, const engine::Vector3& inPosition,
	                         const engine::Quaternion& inRotation, float inScale) = 0;
};
