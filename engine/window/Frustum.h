/*
 * Derives six planes from a view projection matrix and tests boxes against them.
 */
#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/maths/Shapes.h"

#include <array>
#include <cmath>

namespace engine
{

// View frustum, for frustum culling.
class Frustum
{
public:
	explicit Frustum(const Matrix4& inViewProjection)
	{
		const std::array<float, 16>& m = inViewProjection.M;
		for (std::size_t side = 0; side < 6; ++side)
		{
			const std::size_t row = side / 2;
			const float sign = side % 2 == 0 ? 1.0f : -1.0f;
			// A point is inside if -w <= x <= w, and likewise for y and z. Each plane is therefore
			// the matrix's last row plus or minus one of the others.
			m_Planes[side] = {m[3] + sign * m[row], m[7] + sign * m[4 + row], m[11] + sign * m[8 + row],
			                  m[15] + sign * m[12 + row]};
		}
	}

	bool Sees(const Bounds& inBounds) const
	{
		const Vector3& c = inBounds.Center;
		const Vector3& h = inBounds.HalfExtents;
		for (const std::array<float, 4>& p : m_Planes)
		{
			// The box's extent along the plane's normal. The planes need no normalising, because
			// both sides of the comparison scale alike.
			const float reach = std::abs(p[0]) * h.X + std::abs(p[1]) * h.Y + std::abs(p[2]) * h.Z;
			if (p[0] * c.X + p[1] * c.Y + p[2] * c.Z + p[3] < -reach)
			{
				return false;
			}
		}
		return true;
	}

private:
	std::array<std::array<float, 4>, 6> m_Planes{};
};

} // namespace engine
