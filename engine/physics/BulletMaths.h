#pragma once

// Included by this folder's source files only, like every header of Bullet.

#include "engine/maths/Quaternion.h"

#include <LinearMath/btTransform.h>

namespace engine
{

// Bullet gets our numbers as they are, though its own world is thought of as right-handed. Its formulas never say
// which way the axes run: a mirrored world obeys the same laws, as long as positions, rotations and angular velocities
// all come from the same side. So nothing is ever converted, here or anywhere else.
inline btVector3 ToBullet(const Vector3& inVector)
{
	return {inVector.X, inVector.Y, inVector.Z};
}
inline btQuaternion ToBullet(const Quaternion& inRotation)
{
	return {inRotation.X, inRotation.Y, inRotation.Z, inRotation.W};
}
inline btTransform ToBullet(const Vector3& inPosition, const Quaternion& inRotation)
{
	return btTransform(ToBullet(inRotation), ToBullet(inPosition));
}
inline Vector3 FromBullet(const btVector3& inVector)
{
	return {inVector.x(), inVector.y(), inVector.z()};
}
inline Quaternion FromBullet(const btQuaternion& inRotation)
{
	return {inRotation.x(), inRotation.y(), inRotation.z(), inRotation.w()};
}

} // namespace engine
