#pragma once

#include "engine/maths/Vector.h"

#include <array>
#include <string>
#include <vector>

namespace engine
{

// How bright it is around a point, for each direction: nine factors of soft waves over the sphere for each colour, the
// first for all around, three for the sides, five for finer differences.
struct LightProbe
{
	static constexpr std::size_t COLORS = 3;
	static constexpr std::size_t COEFFICIENTS = 9;

	std::array<std::array<float, COEFFICIENTS>, COLORS> Coefficients{};

	// The same light all around.
	static LightProbe FromAmbient(const Vector3& inLight);

	LightProbe operator*(float inFactor) const;
	LightProbe& operator+=(const LightProbe& inOther);
	bool operator==(const LightProbe&) const = default;

	// What a white surface gives back for each colour, as good as a plane can tell it: the dot product with (normal,
	// 1).
	std::array<std::array<float, 4>, COLORS> LinearIrradiance() const;
};

// Probes at the corners of upright boxes side by side. x runs fastest, then y, then z.
struct LightProbeGrid
{
	Vector3 Origin;
	Vector3 Step{1.0f, 1.0f, 1.0f};
	std::array<int, 3> Counts{};

	std::size_t ProbeCount() const;
	Vector3 Size() const;
};

// The baked light for what moves: a scene's probes, in the order of its grids.
class LightProbes
{
public:
	// There must be a probe for each of its corners.
	void AddGrid(const LightProbeGrid& inGrid, const std::vector<LightProbe>& inProbes);

	bool IsEmpty() const { return m_Probes.empty(); }
	std::vector<Vector3> Positions() const;
	const std::vector<LightProbe>& Probes() const { return m_Probes; }
	// As many as there are positions, or else nothing changes.
	void SetProbes(const std::vector<LightProbe>& inProbes);

	// Between the probes around the point, in the smallest grid that holds it, or else in the nearest one.
	LightProbe At(const Vector3& inPoint) const;

private:
	struct Grid
	{
		LightProbeGrid Shape;
		std::size_t First;
	};

	const Grid& FindGrid(const Vector3& inPoint) const;

	std::vector<Grid> m_Grids; // the smallest first
	std::vector<LightProbe> m_Probes;
};

} // namespace engine
