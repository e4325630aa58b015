/*
 * Turns an aim reference into a weapon position and a normalized aim direction, so both direction
 * overloads start from the same point.
 */
#include "game/defs/characters/EnemyDefs.h"

#include "engine/core/SceneObject.h"

engine::Vector3 EnemyDefs::GetShootPositionFromShootAtTransform(const engine::SceneObject& inTransform)
{
	constexpr float WEAPON_HEIGHT = 0.4f;
	// The offset follows the fixed up axis, so tilting the reference doesn't tilt it.
	return inTransform.Position() + engine::Vector3::Up() * WEAPON_HEIGHT;
}

engine::Vector3 EnemyDefs::GetAimDirection(const engine::SceneObject& inShootAt, const engine::Vector3& inPosition)
{
	return (inPosition - GetShootPositionFromShootAtTransform(inShootAt)).Normalized();
}

engine::Vector3 EnemyDefs::GetAimDirection(const engine::SceneObject& inShootAt, const engine::SceneObject& inLookAt)
{
	return GetAimDirection(inShootAt, inLookAt.Position());
}
