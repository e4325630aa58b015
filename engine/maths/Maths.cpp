/*
 * Implements the maths for scalars, vectors, rotations, matrices, boxes and colours. Callers pass
 * and receive angles in degrees; radians appear only inside the functions. Degenerate input, such
 * as a vector without direction or a singular matrix, mostly leads to a fixed fallback instead of
 * a division by zero. The rotation functions build on each other: LookRotation falls back on
 * FromTo, RotateTowards on Slerp, and Slerp on Lerp for tiny angles. Quaternions are expected to
 * have length 1.
 */
#include "engine/maths/Matrix4.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Scalar.h"
#include "engine/maths/Shapes.h"
#include "engine/maths/Vector.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine
{

namespace
{
// Shorter vectors have no usable direction.
constexpr float MIN_DIRECTION = 1e-5f;
} // namespace

float Repeat(float inValue, float inLength)
{
	// Rounding down instead of towards zero makes negative values wrap, too: -30 with length 360
	// gives 330.
	const float wrapped = inValue - std::floor(inValue / inLength) * inLength;
	// For a tiny negative value, the sum above rounds to inLength itself, which is outside the
	// range.
	return wrapped >= inLength ? 0.0f : wrapped;
}

float DeltaAngle(float inCurrent, float inTarget)
{
	// The short way round: from 350 to 10 is 20, from 10 to 350 is 340 and thus -20. Exactly
	// opposite angles give 180, never -180.
	const float delta = Repeat(inTarget - inCurrent, 360.0f);
	return delta > 180.0f ? delta - 360.0f : delta;
}

float LerpAngle(float inFrom, float inTo, float inFactor)
{
	// The result isn't wrapped: halfway from 350 to 10 is 360.
	return inFrom + DeltaAngle(inFrom, inTo) * Clamp01(inFactor);
}

float MoveTowards(float inCurrent, float inTarget, float inMaxStep)
{
	const float delta = inTarget - inCurrent;
	// Landing exactly on the target avoids overshooting: from 3 to 10 in steps of 5 gives 8, then
	// 10.
	return std::abs(delta) <= inMaxStep ? inTarget : inCurrent + std::copysign(inMaxStep, delta);
}

int RoundToInt(float inValue)
{
	// In the default rounding mode, halves go to the even neighbour: 2.5 becomes 2, and 3.5
	// becomes 4.
	return static_cast<int>(std::nearbyint(inValue));
}

Vector2 Vector2::Normalized() const
{
	const float length = Length();
	return length > MIN_DIRECTION ? *this / length : Vector2{};
}

Vector3 Vector3::Normalized() const
{
	const float length = Length();
	// The fallback is exactly zero, and LookRotation relies on that to recognise a missing
	// direction.
	return length > MIN_DIRECTION ? *this / length : Vector3{};
}

Vector3 Lerp(const Vector3& inFrom, const Vector3& inTo, float inFactor)
{
	return inFrom + (inTo - inFrom) * Clamp01(inFactor);
}

Vector3 MoveTowards(const Vector3& inFrom, const Vector3& inTo, float inMaxDistance)
{
	const Vector3 way = inTo - inFrom;
	const float length = way.Length();
	// A negative distance moves away from inTo. The second test is for that case: equal points
	// would pass the first and divide by zero.
	return length <= inMaxDistance || length == 0.0f ? inTo : inFrom + way * (inMaxDistance / length);
}

float Angle(const Vector3& inFrom, const Vector3& inTo)
{
	const float lengths = std::sqrt(inFrom.SquaredLength() * inTo.SquaredLength());
	if (lengths < 1e-15f)
	{
		return 0.0f;
	}
	// Rounding can push the quotient slightly beyond 1, where acos returns NaN.
	return std::acos(std::clamp(Dot(inFrom, inTo) / lengths, -1.0f, 1.0f)) * RADIANS_TO_DEGREES;
}

Vector3 ClampLength(const Vector3& inVector, float inMaxLength)
{
	// Comparing squares saves the square root for vectors that are short enough.
	return inVector.SquaredLength() > inMaxLength * inMaxLength ? inVector.Normalized() * inMaxLength : inVector;
}

Vector3 ProjectOnPlane(const Vector3& inVector, const Vector3& inNormal)
{
	const float squared = inNormal.SquaredLength();
	// Dividing by the squared length allows normals of any length: (1, 1, 0) with normal (0, 2, 0)
	// gives (1, 0, 0).
	return squared < 1e-12f ? inVector : inVector - inNormal * (Dot(inVector, inNormal) / squared);
}

Vector3 Reflect(const Vector3& inDirection, const Vector3& inNormal)
{
	// Unlike in ProjectOnPlane, the normal must have length 1, as nothing here divides by its
	// length.
	return inDirection - inNormal * (2.0f * Dot(inDirection, inNormal));
}

Quaternion Quaternion::FromAxis(float inDegrees, const Vector3& inAxis)
{
	const Vector3 axis = inAxis.Normalized();
	const float half = inDegrees * DEGREES_TO_RADIANS * 0.5f;
	const float sine = std::sin(half);
	return {axis.X * sine, axis.Y * sine, axis.Z * sine, std::cos(half)};
}

Quaternion Quaternion::FromEuler(const Vector3& inDegrees)
{
	// The rightmost factor acts first: roll about z, then pitch about x, then yaw about y. Euler
	// assumes the same order.
	return FromAxis(inDegrees.Y, Vector3::Up()) * FromAxis(inDegrees.X, Vector3::Right()) *
	       FromAxis(inDegrees.Z, Vector3::Forward());
}

Quaternion Quaternion::LookRotation(const Vector3& inForward, const Vector3& inUp)
{
	const Vector3 forward = inForward.Normalized();
	if (forward.SquaredLength() == 0.0f)
	{
		return {};
	}
	Vector3 right = Cross(inUp, forward).Normalized();
	if (right.SquaredLength() == 0.0f)
	{
		// The direction is parallel to inUp, so any right axis will do, as long as it is always the same.
		return FromTo(Vector3::Forward(), forward);
	}
	// Computed anew, so inUp needn't be perpendicular to the direction.
	const Vector3 up = Cross(forward, right);
	// The three axes are the columns of a rotation matrix. Each branch below first finds a
	// component that is surely not small, and divides by four times its value to get the others. A
	// single formula would divide by almost zero for some rotations.
	const float trace = right.X + up.Y + forward.Z;
	Quaternion result;
	if (trace > 0.0f)
	{
		const float s = std::sqrt(trace + 1.0f) * 2.0f;
		result = {(up.Z - forward.Y) / s, (forward.X - right.Z) / s, (right.Y - up.X) / s, 0.25f * s};
	}
	else if (right.X > up.Y && right.X > forward.Z)
	{
		const float s = std::sqrt(1.0f + right.X - up.Y - forward.Z) * 2.0f;
		result = {0.25f * s, (up.X + right.Y) / s, (forward.X + right.Z) / s, (up.Z - forward.Y) / s};
	}
	else if (up.Y > forward.Z)
	{
		// Looking backwards ends up here: right.X and forward.Z are -1 and up.Y is 1, so s is 4
		// and the result is a half turn about y.
		const float s = std::sqrt(1.0f + up.Y - right.X - forward.Z) * 2.0f;
		result = {(up.X + right.Y) / s, 0.25f * s, (forward.Y + up.Z) / s, (forward.X - right.Z) / s};
	}
	else
	{
		const float s = std::sqrt(1.0f + forward.Z - right.X - up.Y) * 2.0f;
		result = {(forward.X + right.Z) / s, (forward.Y + up.Z) / s, 0.25f * s, (right.Y - up.X) / s};
	}
	return result.Normalized();
}

Quaternion Quaternion::FromTo(const Vector3& inFrom, const Vector3& inTo)
{
	const Vector3 from = inFrom.Normalized();
	const Vector3 to = inTo.Normalized();
	const float cosine = Dot(from, to);
	if (cosine < -0.999999f)
	{
		// Opposite directions: 180 degrees about any perpendicular axis.
		Vector3 axis = Cross(Vector3::Up(), from);
		// The direction is nearly vertical, so its cross product with the up axis is too short to
		// use.
		if (axis.SquaredLength() < 1e-6f)
		{
			axis = Cross(Vector3::Right(), from);
		}
		return FromAxis(180.0f, axis);
	}
	const Vector3 axis = Cross(from, to);
	// The cross product has the sine of the angle as its length. With 1 plus the cosine as W,
	// normalising yields the half angle without trigonometry. For opposite directions all four
	// components would vanish, hence the branch above.
	return Quaternion{axis.X, axis.Y, axis.Z, 1.0f + cosine}.Normalized();
}

Quaternion Quaternion::Normalized() const
{
	const float length = std::sqrt(Dot(*this, *this));
	// Written as a negation so that NaN is caught, too.
	if (!(length > 1e-12f))
	{
		return {};
	}
	return {X / length, Y / length, Z / length, W / length};
}

Vector3 Quaternion::Euler() const
{
	// Sine of the pitch. The limit below is reached about a quarter of a degree from the vertical,
	// and also keeps asin within its domain.
	const float sineX = 2.0f * (W * X - Y * Z);
	Vector3 angles;
	if (std::abs(sineX) > 0.99999f)
	{
		// Gimbal lock, straight up or down: y and z rotate about the same axis, so y takes the whole rotation.
		angles = {std::copysign(90.0f, sineX), 2.0f * std::atan2(Y, W) * RADIANS_TO_DEGREES, 0.0f};
	}
	else
	{
		angles.X = std::asin(sineX) * RADIANS_TO_DEGREES;
		angles.Y = std::atan2(2.0f * (W * Y + X * Z), 1.0f - 2.0f * (X * X + Y * Y)) * RADIANS_TO_DEGREES;
		angles.Z = std::atan2(2.0f * (W * Z + X * Y), 1.0f - 2.0f * (X * X + Z * Z)) * RADIANS_TO_DEGREES;
	}
	// Angles come back as 0 to 360, so a pitch of -30 is returned as 330.
	return {Repeat(angles.X, 360.0f), Repeat(angles.Y, 360.0f), Repeat(angles.Z, 360.0f)};
}

Quaternion Lerp(const Quaternion& inFrom, const Quaternion& inTo, float inFactor)
{
	const float t = Clamp01(inFactor);
	// A quaternion and its negative are the same rotation. Flipping the sign chooses the shorter
	// way.
	const float sign = Dot(inFrom, inTo) < 0.0f ? -1.0f : 1.0f;
	const auto blend = [t, sign](float inA, float inB) { return inA * (1.0f - t) + inB * sign * t; };
	return Quaternion{blend(inFrom.X, inTo.X), blend(inFrom.Y, inTo.Y), blend(inFrom.Z, inTo.Z),
	                  blend(inFrom.W, inTo.W)}
	    .Normalized();
}

Quaternion Slerp(const Quaternion& inFrom, const Quaternion& inTo, float inFactor)
{
	const float t = Clamp01(inFactor);
	const float cosine = Dot(inFrom, inTo);
	const float sign = cosine < 0.0f ? -1.0f : 1.0f;
	// This is the angle between the quaternions, half that of the rotation between them.
	const float angle = std::acos(std::min(std::abs(cosine), 1.0f));
	// The sine would be almost zero as a divisor, and a straight blend hardly differs at such an
	// angle.
	if (angle < 1e-3f)
	{
		return Lerp(inFrom, inTo, t);
	}
	// Halfway through a turn of 90 degrees, the angle is 45 degrees and both weights are about
	// 0.54.
	const float a = std::sin((1.0f - t) * angle) / std::sin(angle);
	const float b = sign * std::sin(t * angle) / std::sin(angle);
	return {inFrom.X * a + inTo.X * b, inFrom.Y * a + inTo.Y * b, inFrom.Z * a + inTo.Z * b, inFrom.W * a + inTo.W * b};
}

Quaternion RotateTowards(const Quaternion& inFrom, const Quaternion& inTo, float inMaxDegrees)
{
	const float angle = Angle(inFrom, inTo);
	// With 90 degrees to go and a limit of 30, the factor is a third.
	return angle <= inMaxDegrees ? inTo : Slerp(inFrom, inTo, inMaxDegrees / angle);
}

float Angle(const Quaternion& inA, const Quaternion& inB)
{
	// Doubled because the dot product yields half the angle. Ignoring its sign keeps the result
	// within 0 to 180.
	return 2.0f * std::acos(std::min(std::abs(Dot(inA, inB)), 1.0f)) * RADIANS_TO_DEGREES;
}

Matrix4 Matrix4::FromPose(const Vector3& inPosition, const Quaternion& inRotation, const Vector3& inScale)
{
	const Vector3 x = inRotation.Right() * inScale.X;
	const Vector3 y = inRotation.Up() * inScale.Y;
	const Vector3 z = inRotation.Forward() * inScale.Z;
	// Each group of four is a column: the rotated and scaled axes, then the position. Points are
	// therefore scaled first, then rotated, then moved.
	return {{x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, inPosition.X, inPosition.Y, inPosition.Z, 1}};
}

Matrix4 Matrix4::Perspective(float inVerticalDegrees, float inAspect, float inNear, float inFar)
{
	const float scale = 1.0f / std::tan(inVerticalDegrees * DEGREES_TO_RADIANS * 0.5f);
	const float range = inFar - inNear;
	// The lone 1 copies the depth into w for the later division. With near 1 and far 3, depth 1
	// becomes (2 - 3) / 1 = -1, and depth 3 becomes (6 - 3) / 3 = 1.
	return {{scale / inAspect, 0, 0, 0, 0, scale, 0, 0, 0, 0, (inFar + inNear) / range, 1, 0, 0,
	         -2.0f * inFar * inNear / range, 0}};
}

Matrix4 Matrix4::Orthographic(float inHalfHeight, float inAspect, float inNear, float inFar)
{
	const float range = inFar - inNear;
	// Here w stays 1, so depth is linear: with near 1 and far 3, the middle at 2 becomes 0.
	return {{1.0f / (inHalfHeight * inAspect), 0, 0, 0, 0, 1.0f / inHalfHeight, 0, 0, 0, 0, 2.0f / range, 0, 0, 0,
	         -(inFar + inNear) / range, 1}};
}

Matrix4 Matrix4::operator*(const Matrix4& inOther) const
{
	Matrix4 result;
	for (int column = 0; column < 4; ++column)
	{
		for (int row = 0; row < 4; ++row)
		{
			float sum = 0.0f;
			for (int k = 0; k < 4; ++k)
			{
				// Row of this matrix times column of the other, so the product applies inOther
				// first.
				sum += M[k * 4 + row] * inOther.M[column * 4 + k];
			}
			result.M[column * 4 + row] = sum;
		}
	}
	return result;
}

Vector3 Matrix4::MultiplyPoint(const Vector3& inPoint) const
{
	return MultiplyDirection(inPoint) + Vector3{M[12], M[13], M[14]};
}

Vector3 Matrix4::MultiplyDirection(const Vector3& inDirection) const
{
	return {M[0] * inDirection.X + M[4] * inDirection.Y + M[8] * inDirection.Z,
	        M[1] * inDirection.X + M[5] * inDirection.Y + M[9] * inDirection.Z,
	        M[2] * inDirection.X + M[6] * inDirection.Y + M[10] * inDirection.Z};
}

Matrix4 Matrix4::Inverse() const
{
	// Gauss-Jordan elimination on the matrix beside the identity. Returns the identity for a singular matrix.
	std::array<std::array<double, 8>, 4> rows{};
	for (int row = 0; row < 4; ++row)
	{
		for (int column = 0; column < 4; ++column)
		{
			rows[row][column] = M[column * 4 + row];
		}
		rows[row][4 + row] = 1.0;
	}
	for (int column = 0; column < 4; ++column)
	{
		int pivot = column;
		for (int row = column + 1; row < 4; ++row)
		{
			// The largest pivot keeps rounding errors small, and a zero on the diagonal is no
			// obstacle while a row below can replace it.
			if (std::abs(rows[row][column]) > std::abs(rows[pivot][column]))
			{
				pivot = row;
			}
		}
		std::swap(rows[column], rows[pivot]);
		const double divisor = rows[column][column];
		if (divisor == 0.0)
		{
			return {};
		}
		for (double& value : rows[column])
		{
			value /= divisor;
		}
		for (int row = 0; row < 4; ++row)
		{
			const double factor = rows[row][column];
			// The pivot row is left out, as it would subtract itself to zero.
			for (int k = 0; row != column && k < 8; ++k)
			{
				rows[row][k] -= factor * rows[column][k];
			}
		}
	}
	Matrix4 result;
	for (int row = 0; row < 4; ++row)
	{
		for (int column = 0; column < 4; ++column)
		{
			result.M[column * 4 + row] = static_cast<float>(rows[row][4 + column]);
		}
	}
	return result;
}

bool Bounds::Contains(const Vector3& inPoint) const
{
	const Vector3 offset = inPoint - Center;
	// Points on the surface count as inside.
	return std::abs(offset.X) <= HalfExtents.X && std::abs(offset.Y) <= HalfExtents.Y &&
	       std::abs(offset.Z) <= HalfExtents.Z;
}

bool Bounds::Intersects(const Bounds& inOther) const
{
	// Growing this box by the other's size reduces the other to its centre. Boxes that just touch
	// intersect.
	return Bounds{Center, HalfExtents + inOther.HalfExtents}.Contains(inOther.Center);
}

void Bounds::Encapsulate(const Vector3& inPoint)
{
	Encapsulate(Bounds{inPoint, {}});
}

void Bounds::Encapsulate(const Bounds& inOther)
{
	const Vector3 a = Min();
	const Vector3 b = inOther.Min();
	const Vector3 c = Max();
	const Vector3 d = inOther.Max();
	const Vector3 low{std::min(a.X, b.X), std::min(a.Y, b.Y), std::min(a.Z, b.Z)};
	const Vector3 high{std::max(c.X, d.X), std::max(c.Y, d.Y), std::max(c.Z, d.Z)};
	// Both corners are complete before the box changes, so inOther may be this very box. A box
	// from -1 to 1 extended to 5 gets centre 2 and half extent 3.
	Center = (low + high) * 0.5f;
	HalfExtents = (high - low) * 0.5f;
}

std::array<std::uint8_t, 4> Color::ToBytes() const
{
	// Adding a half rounds to the nearest: 0.5 becomes 128. Without clamping, the cast would be
	// undefined for values beyond a byte.
	const auto byte = [](float inValue) { return static_cast<std::uint8_t>(Clamp01(inValue) * 255.0f + 0.5f); };
	return {byte(R), byte(G), byte(B), byte(A)};
}

Color Lerp(const Color& inFrom, const Color& inTo, float inFactor)
{
	const float t = Clamp01(inFactor);
	const auto blend = [t](float inA, float inB) { return inA + (inB - inA) * t; };
	return {blend(inFrom.R, inTo.R), blend(inFrom.G, inTo.G), blend(inFrom.B, inTo.B), blend(inFrom.A, inTo.A)};
}

} // namespace engine
