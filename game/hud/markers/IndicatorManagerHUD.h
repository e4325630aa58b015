#pragma once

#include "engine/maths/Vector.h"
#include "game/core/scene/ComponentSingleton.h"

#include <string>

namespace MultiplayerDefs
{
enum class Side : int;
}

class ObjectStatus;

// Writes on the screen what belongs to things in the world. A scene may be without one.
// STAND-IN: nothing draws the markers yet.
class IndicatorManagerHUD : public Singletons::ComponentSingleton<IndicatorManagerHUD>
{
public:
	// A number that floats away.
	virtual void CreateDamageIndicator(engine::SceneObject& inTarget, const engine::Vector3& inHitPoint, float inDamage,
	                                   const engine::Vector3& inNormal, float inOffset) = 0;
	// A player's name and health, so far above the body's place.
	virtual void CreatePlayerIndicator(engine::SceneObject& inBody, const std::string& inName,
	                                   MultiplayerDefs::Side inSide, ObjectStatus& inStatus, float inOffset) = 0;
	// What belongs to the body, if anything does.
	virtual void DestroyIndicator(engine::SceneObject& inBody) = 0;
};
