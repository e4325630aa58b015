#include "engine/render/LightProbes.h"

#include <algorithm>
#include <cassert>
#include <cmath>

namespace engine
{

namespace
{

// Spherical harmonics: constants of bands 0 and 1, times the cosine convolution (1 and 2/3).
constexpr float BAND_0 = 0.2820948f;
constexpr float BAND_1 = 0.4886025f * 2.0f / 3.0f;
constexpr float FULL_SPHERE = 12.5663706f;

std::array<float, 3> ToArray(const Vector3& inVector)
{
	return {inVector.X, inVector.Y, inVector.Z};
}

// Squared distance from the point to the grid; 0 inside.
float Outside(const LightProbeGrid& inGrid, const Vector3& inPoint)
{
	const std::array<float, 3> place = ToArray(inPoint - inGrid.Origin);
	const std::array<float, 3> size = ToArray(inGrid.Size());
	float squared = 0.0f;
	for (std::size_t axis = 0; axis < 3; ++axis)
	{
		const float off = place[axis] - std::clamp(place[axis], 0.0f, size[axis]);
		squared += off * off;
	}
	return squared;
}

} // namespace

LightProbe LightProbe::FromAmbient(const Vector3& inLight)
{
	LightProbe probe;
	const std::array<float, 3> light = ToArray(inLight);
	for (std::size_t color = 0; color < COLORS; ++color)
	{
		probe.Coefficients[color][0] = light[color] * BAND_0 * FULL_SPHERE;
	}
	return probe;
}

LightProbe LightProbe::operator*(float inFactor) const
{
	LightProbe product = *this;
	for (std::array<float, COEFFICIENTS>& color : product.Coefficients)
	{
		for (float& factor : color)
		{
			factor *= inFactor;
		}
	}
	return product;
}

LightProbe& LightProbe::operator+=(const LightProbe& inOther)
{
	for (std::size_t color = 0; color < COLORS; ++color)
	{
		for (std::size_t i = 0; i < COEFFICIENTS; ++i)
		{
			Coefficients[color][i] += inOther.Coefficients[color][i];
		}
	}
	return *this;
}

std::array<std::array<float, 4>, LightProbe::COLORS> LightProbe::LinearIrradiance() const
{
	std::array<std::array<float, 4>, COLORS> planes{};
	for (std::size_t color = 0; color < COLORS; ++color)
	{
		const std::array<float, COEFFICIENTS>& factors = Coefficients[color];
		planes[color] = {-BAND_1 * factors[3], -BAND_1 * factors[1], BAND_1 * factors[2], BAND_0 * factors[0]};
	}
	return planes;
}

std::size_t LightProbeGrid::ProbeCount() const
{
	std::size_t count = 1;
	for (const int number : Counts)
	{
		count *= static_cast<std::size_t>(std::max(number, 0));
	}
	return count;
}

Vector3 LightProbeGrid::Size() const
{
	const auto length = [this](std::size_t inAxis, float inStep) {
		return static_cast<float>(Counts[inAxis] - 1) * inStep;
	};
	return {length(0, Step.X), length(1, Step.Y), length(2, Step.Z)};
}

void LightProbes::AddGrid(const LightProbeGrid& inGrid, const std::vector<LightProbe>& inProbes)
{
	assert(!inProbes.empty() && inProbes.size() == inGrid.ProbeCount());
	m_Grids.push_back({inGrid, m_Probes.size()});
	m_Probes.insert(m_Probes.end(), inProbes.begin(), inProbes.end());
}

std::vector<Vector3> LightProbes::Positions() const
{
	std::vector<Vector3> positions;
	for (const Grid& grid : m_Grids)
	{
		const auto& [columns, rows, slices] = grid.Shape.Counts;
		for (int i = 0; i < columns * rows * slices; ++i)
		{
			const Vector3 place{static_cast<float>(i % columns), static_cast<float>(i / columns % rows),
			                    static_cast<float>(i / (columns * rows))};
			positions.push_back(grid.Shape.Origin + Scale(place, grid.Shape.Step));
		}
	}
	return positions;
}

void LightProbes::SetProbes(const std::vector<LightProbe>& inProbes)
{
	if (inProbes.size() == m_Probes.size())
	{
		m_Probes = inProbes;
	}
}

const LightProbes::Grid& LightProbes::FindGrid(const Vector3& inPoint) const
{
	const Grid* found = nullptr;
	float nearest = 0.0f;
	float smallest = 0.0f;
	for (const Grid& grid : m_Grids)
	{
		const float outside = Outside(grid.Shape, inPoint);
		const Vector3 size = grid.Shape.Size();
		const float room = size.SquaredLength();
		if (found == nullptr || outside < nearest || (outside == nearest && room < smallest))
		{
			found = &grid;
			nearest = outside;
			smallest = room;
		}
	}
	return *found;
}

LightProbe LightProbes::At(const Vector3& inPoint) const
{
	LightProbe light;
	if (m_Grids.empty())
	{
		return light;
	}
	const Grid& grid = FindGrid(inPoint);
	const std::array<float, 3> place = ToArray(inPoint - grid.Shape.Origin);
	const std::array<float, 3> step = ToArray(grid.Shape.Step);
	std::array<std::size_t, 3> first{};
	std::array<float, 3> share{};
	for (std::size_t axis = 0; axis < 3; ++axis)
	{
		const auto last = static_cast<float>(grid.Shape.Counts[axis] - 1);
		const float steps = std::clamp(place[axis] / step[axis], 0.0f, last);
		first[axis] = static_cast<std::size_t>(std::min(steps, std::max(last - 1.0f, 0.0f)));
		share[axis] = steps - static_cast<float>(first[axis]);
	}
	for (std::size_t corner = 0; corner < 8; ++corner)
	{
		float weight = 1.0f;
		std::size_t index = 0;
		for (std::size_t axis = 3; axis-- > 0;)
		{
			const std::size_t isNext = corner >> axis & 1u;
			weight *= isNext != 0 ? share[axis] : 1.0f - share[axis];
			index = index * static_cast<std::size_t>(grid.Shape.Counts[axis]) + first[axis] + isNext;
		}
		if (weight > 0.0f)
		{
			light += m_Probes[grid.First + index] * weight;
		}
	}
	return light;
}

} // namespace engine
