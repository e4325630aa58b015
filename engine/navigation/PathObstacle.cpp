#include "engine/navigation/PathObstacle.h"

#include "engine/core/Fields.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationPath.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

const Registration<PathObstacle> PATH_OBSTACLE("PathObstacle");

constexpr Vector3 ON_THE_SPOT{0.05f, 1.0f, 0.05f};
constexpr float SAME_FLOOR = 1.5f; // metres

std::vector<PathObstacle*> g_Obstacles;

Vector3 NearestOnStep(const Vector3& inFrom, const Vector3& inTo, const Vector3& inPlace)
{
	const Vector3 way = inTo - inFrom;
	const float length2 = way.SquaredLength();
	return length2 > 0.0f ? inFrom + way * std::clamp(Dot(inPlace - inFrom, way) / length2, 0.0f, 1.0f) : inFrom;
}

bool IsWithin(const Vector3& inPoint, const Vector3& inMiddle, float inRadius)
{
	const Vector3 way = inPoint - inMiddle;
	return std::abs(way.Y) < SAME_FLOOR && way.X * way.X + way.Z * way.Z < inRadius * inRadius;
}

bool CanWalk(const NavigationMesh& inMesh, const Vector3& inFrom, const Vector3& inTo)
{
	const auto from = inMesh.FindNearest(inFrom, ON_THE_SPOT);
	return from && inMesh.CanWalkStraight(*from, inTo);
}

// Adds a waypoint around the obstacle to the first segment that crosses it, if there is ground for it.
void BendAround(const NavigationMesh& inMesh, const Vector3& inMiddle, float inRadius, std::vector<Vector3>& ioPoints)
{
	constexpr float ROOM = 0.05f; // metres
	for (std::size_t i = 1; i < ioPoints.size(); ++i)
	{
		const Vector3 from = ioPoints[i - 1];
		const Vector3 to = ioPoints[i];
		const Vector3 nearest = NearestOnStep(from, to, inMiddle);
		if (!IsWithin(nearest, inMiddle, inRadius))
		{
			continue;
		}
		Vector3 away = nearest - inMiddle;
		away.Y = 0.0f;
		const Vector3 aside = Cross(to - from, Vector3::Up()).Normalized();
		away = away.SquaredLength() > 0.0001f ? away.Normalized() : aside;
		for (const Vector3& direction : {away, aside, -aside})
		{
			const auto bend = inMesh.FindNearest(inMiddle + direction * (inRadius + ROOM), ON_THE_SPOT);
			if (bend && CanWalk(inMesh, from, bend->Position) && inMesh.CanWalkStraight(*bend, to))
			{
				ioPoints.insert(ioPoints.begin() + static_cast<std::ptrdiff_t>(i), bend->Position);
				return;
			}
		}
		return;
	}
}

} // namespace

void PathObstacle::Describe(TypeDescription& outType)
{
	outType.Field("m_Radius", &PathObstacle::m_Radius);
}

void PathObstacle::HandleEnabled()
{
	g_Obstacles.push_back(this);
}

void PathObstacle::HandleDisabled()
{
	std::erase(g_Obstacles, this);
}

void PathObstacle::BendPath(const NavigationMesh& inMesh, NavigationPath& ioPath)
{
	for (const PathObstacle* obstacle : g_Obstacles)
	{
		const Vector3 middle = obstacle->Holder().Position();
		if (!IsWithin(ioPath.StartPoint, middle, obstacle->m_Radius) &&
		    !IsWithin(ioPath.EndPoint, middle, obstacle->m_Radius))
		{
			BendAround(inMesh, middle, obstacle->m_Radius, ioPath.Points);
		}
	}
}

} // namespace engine
