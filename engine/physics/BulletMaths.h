#pragma once

// Converts vectors and rotations to and from Bullet's types.

#include "engine/maths/Quaternion.h"

#include <LinearMath/btTransform.h>

namespace engine
{

// Values are not mirrored, although our coordinates are left-handed and Bullet's are meant to be right-handed. Its
// formulas do not depend on that, as long as positions, rotations and angular velocities all use the same convention.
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
