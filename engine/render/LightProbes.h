#pragma once

#include "engine/maths/Vector.h"

#include <array>
#include <string>
#include <vector>

namespace engine
{

// Light probe: incoming light at a point as second-order spherical harmonics, with nine SH coefficients per colour
// channel.
struct LightProbe
{
	static constexpr std::size_t COLORS = 3;
	static constexpr std::size_t COEFFICIENTS = 9;

	std::array<std::array<float, COEFFICIENTS>, COLORS> Coefficients{};

	// Returns a probe with this light from all directions.
	static LightProbe FromAmbient(const Vector3& inLight);

	LightProbe operator*(float inFactor) const;
	LightProbe& operator+=(const LightProbe& inOther);
	bool operator==(const LightProbe&) const = default;

	// Irradiance from bands 0 and 1: dot(result, (normal, 1)) for each colour channel is what a white surface reflects.
	std::array<std::array<float, 4>, COLORS> LinearIrradiance() const;
};

// Axis-aligned grid of probes. x runs fastest, then y, then z.
struct LightProbeGrid
{
	Vector3 Origin;
	Vector3 Step{1.0f, 1.0f, 1.0f};
	std::array<int, 3> Counts{};

	std::size_t ProbeCount() const;
	Vector3 Size() const;
};

// Baked light for dynamic objects: all probes of a scene, grid by grid.
class LightProbes
{
public:
	// Needs as many probes as inGrid.ProbeCount().
	void AddGrid(const LightProbeGrid& inGrid, const std::vector<LightProbe>& inProbes);

	bool IsEmpty() const { return m_Probes.empty(); }
	std::vector<Vector3> Positions() const;
	const std::vector<LightProbe>& Probes() const { return m_Probes; }
	// Ignored unless there are as many as before.
	void SetProbes(const std::vector<LightProbe>& inProbes);

	// Trilinear interpolation in the smallest grid around the point, or in the nearest grid if there is none.
	LightProbe At(const Vector3& inPoint) const;

private:
	struct Grid
	{
		LightProbeGrid Shape;
		std::size_t First;
	};

	const Grid& FindGrid(const Vector3& inPoint) const;

	std::vector<Grid> m_Grids;
	std::vector<LightProbe> m_Probes;
};

} // namespace engine
