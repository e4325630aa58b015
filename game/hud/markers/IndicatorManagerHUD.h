#pragma once

#include "engine/maths/Vector.h"
#include "game/core/scene/ComponentSingleton.h"

// Writes on the screen what belongs to things in the world. A scene may be without one.
class IndicatorManagerHUD : public Singletons::ComponentSingleton<IndicatorManagerHUD>
{
public:
	// A number that floats away.
	virtual void CreateDamageIndicator(engine::SceneObject& inTarget, const engine::Vector3& inHitPoint, float inDamage,
	                                   const engine::Vector3& inNormal, float inOffset) = 0;
};
