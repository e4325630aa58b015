#include "engine/navigation/PathSearch.h"

#include "engine/maths/Scalar.h"
#include "engine/navigation/FunnelModifier.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationPath.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <queue>

namespace engine
{

namespace
{

constexpr Vector3 SNAP_REACH{2.0f, 2.0f, 2.0f};
constexpr float UNITS_PER_METRE = 1000.0f;

// Positive if the point lies to the left of the line, seen from above.
float FlatSide(const Vector3& inFrom, const Vector3& inTo, const Vector3& inPoint)
{
	return (inTo.X - inFrom.X) * (inPoint.Z - inFrom.Z) - (inTo.Z - inFrom.Z) * (inPoint.X - inFrom.X);
}

// Where the straight line to the goal crosses the portal, or the portal's end over which the way to the goal is
// shorter.
Vector3 PassPortal(const Vector3& inLeft, const Vector3& inRight, const Vector3& inFrom, const Vector3& inGoal)
{
	const float left = FlatSide(inFrom, inGoal, inLeft);
	const float right = FlatSide(inFrom, inGoal, inRight);
	if (left <= 0.0f || right >= 0.0f)
	{
		const auto lengthOver = [&](const Vector3& inEnd) { return Distance(inFrom, inEnd) + Distance(inEnd, inGoal); };
		return lengthOver(inLeft) < lengthOver(inRight) ? inLeft : inRight;
	}
	return Lerp(inLeft, inRight, left / (left - right));
}

// A* search over the polygons. The nodes after the polygons are the links, two for each: entered from its start and
// from its end.
class PolygonSearch
{
public:
	PolygonSearch(const NavigationMesh& inMesh, const PathRules& inRules, const NavigationPath& inPath)
	    : m_Mesh(inMesh), m_Rules(inRules), m_Path(inPath), m_PolygonCount(static_cast<int>(inMesh.Polygons().size())),
	      m_Nodes(inMesh.Polygons().size() + 2 * inMesh.Links().size())
	{
	}

	// A step of the path. Run returns them from the start, or an empty list if there is no path.
	struct Step
	{
		const NavigationMesh::Portal* Portal = nullptr; // the portal crossed in this step
		const NavigationMesh::LinkEnds* Link = nullptr; // the link, if no portal was crossed
		bool IsFromEnd = false;
		float LinkCost = 0.0f;
	};
	std::vector<Step> Run(const NavigationPoint& inStart, const NavigationPoint& inEnd)
	{
		m_Goal = inEnd.Position;
		Reach(inStart.Polygon, inStart.Position, 0.0f, -1, {});
		while (!m_Open.empty())
		{
			const int current = m_Open.top().second;
			m_Open.pop();
			Node& node = m_Nodes[static_cast<std::size_t>(current)];
			if (node.IsClosed)
			{
				continue;
			}
			node.IsClosed = true;
			++m_Visited;
			if (current == inEnd.Polygon)
			{
				return Trace(current);
			}
			if (current < m_PolygonCount)
			{
				ExpandPolygon(current);
			}
			else
			{
				ExpandLink(current);
			}
		}
		return {};
	}

	int Visited() const { return m_Visited; }

private:
	struct Node
	{
		float Cost = std::numeric_limits<float>::max();
		Vector3 Position;
		int Previous = -1;
		bool IsClosed = false;
		Step Arrival{};
	};

	void Reach(int inNode, const Vector3& inPosition, float inCost, int inPrevious, const Step& inArrival)
	{
		Node& node = m_Nodes[static_cast<std::size_t>(inNode)];
		if (node.IsClosed || inCost >= node.Cost)
		{
			return;
		}
		node = {inCost, inPosition, inPrevious, false, inArrival};
		m_Open.emplace(inCost + Distance(inPosition, m_Goal) * UNITS_PER_METRE, inNode);
	}

	void ExpandPolygon(int inPolygon)
	{
		const Vector3 position = m_Nodes[static_cast<std::size_t>(inPolygon)].Position;
		const float cost = m_Nodes[static_cast<std::size_t>(inPolygon)].Cost;
		const NavigationMesh::Polygon& polygon = m_Mesh.Polygons()[static_cast<std::size_t>(inPolygon)];
		for (const NavigationMesh::Portal& portal : polygon.Portals)
		{
			const Vector3 entry = PassPortal(portal.Left, portal.Right, position, m_Goal);
			Reach(portal.To, entry, cost + Distance(position, entry) * UNITS_PER_METRE, inPolygon, {&portal});
		}
		for (const NavigationMesh::Crossing& crossing : polygon.Crossings)
		{
			const NavigationMesh::LinkEnds& ends = m_Mesh.Links()[static_cast<std::size_t>(crossing.Link)];
			if ((m_Rules.TraversableTags >> ends.Link->Tag() & 1u) != 0)
			{
				const Vector3& entry = (crossing.IsFromEnd ? ends.End : ends.Start).Position;
				Reach(m_PolygonCount + 2 * crossing.Link + (crossing.IsFromEnd ? 1 : 0), entry,
				      cost + Distance(position, entry) * UNITS_PER_METRE, inPolygon, {});
			}
		}
	}

	void ExpandLink(int inNode)
	{
		const NavigationMesh::LinkEnds& ends = m_Mesh.Links()[static_cast<std::size_t>((inNode - m_PolygonCount) / 2)];
		const bool isFromEnd = (inNode - m_PolygonCount) % 2 != 0;
		const NavigationPoint& exit = isFromEnd ? ends.Start : ends.End;
		const Node& node = m_Nodes[static_cast<std::size_t>(inNode)];
		const float price = std::floor(Distance(node.Position, exit.Position) * UNITS_PER_METRE *
		                               ends.Link->GetConnectionCostMultiplier(m_Path.OwnerID)) +
		                    static_cast<float>(m_Rules.TagPenalties[static_cast<std::size_t>(ends.Link->Tag())]);
		Reach(exit.Polygon, exit.Position, node.Cost + price, inNode, {nullptr, &ends, isFromEnd, price});
	}

	std::vector<Step> Trace(int inLast) const
	{
		std::vector<Step> steps;
		for (int node = inLast; node >= 0; node = m_Nodes[static_cast<std::size_t>(node)].Previous)
		{
			steps.push_back(m_Nodes[static_cast<std::size_t>(node)].Arrival);
		}
		std::reverse(steps.begin(), steps.end());
		return steps;
	}

	using Entry = std::pair<float, int>;

	const NavigationMesh& m_Mesh;
	const PathRules& m_Rules;
	const NavigationPath& m_Path;
	int m_PolygonCount;
	std::vector<Node> m_Nodes;
	std::priority_queue<Entry, std::vector<Entry>, std::greater<>> m_Open;
	Vector3 m_Goal;
	int m_Visited = 0;
};

// String pulling (funnel algorithm): the shortest path through the portals. Appends its points, beginning with its
// start.
class Funnel
{
public:
	explicit Funnel(const Vector3& inStart) { Add(inStart, inStart); }

	void Add(const Vector3& inLeft, const Vector3& inRight)
	{
		m_Left.push_back(inLeft);
		m_Right.push_back(inRight);
	}

	void Finish(const Vector3& inEnd, FunnelModifier* inModifier, std::vector<Vector3>& outPoints)
	{
		Add(inEnd, inEnd);
		if (inModifier != nullptr)
		{
			KeepNearShortestPath();
			const int count = static_cast<int>(m_Left.size());
			for (int i = 0; i < count; ++i)
			{
				inModifier->ModifyPoints(m_Left[static_cast<std::size_t>(i)], m_Right[static_cast<std::size_t>(i)], i,
				                         count, count);
			}
		}
		outPoints.push_back(m_Left.front());
		for (const Corner& corner : FindCorners())
		{
			if (!(outPoints.back() == corner.Point))
			{
				outPoints.push_back(corner.Point);
			}
		}
	}

private:
	struct Corner
	{
		Vector3 Point;
		std::size_t Portal;
	};

	// Portals on open ground are many metres wide. Agents would run from one side to the other to keep to their lanes.
	void KeepNearShortestPath()
	{
		constexpr float REACH = 0.75f;
		Corner last{m_Left.front(), 0};
		for (const Corner& corner : FindCorners())
		{
			for (std::size_t i = last.Portal + 1; i <= corner.Portal; ++i)
			{
				const bool isAtCorner = i == corner.Portal || last.Point == corner.Point;
				const Vector3 middle =
				    isAtCorner ? corner.Point : PassPortal(m_Left[i], m_Right[i], last.Point, corner.Point);
				m_Left[i] = MoveTowards(middle, m_Left[i], REACH);
				m_Right[i] = MoveTowards(middle, m_Right[i], REACH);
			}
			last = corner;
		}
	}

	// Returns the corners of the shortest path after its start. The last one is its end.
	std::vector<Corner> FindCorners() const
	{
		std::vector<Corner> corners;
		std::size_t apex = 0;
		std::size_t left = 0;
		std::size_t right = 0;
		Vector3 apexPoint = m_Left.front();
		for (std::size_t i = 1; i < m_Left.size(); ++i)
		{
			// A side that moves inwards narrows the funnel. If it crosses the other side, the path has a corner there.
			if (FlatSide(apexPoint, m_Right[right], m_Right[i]) >= 0.0f)
			{
				if (right == apex || FlatSide(apexPoint, m_Left[left], m_Right[i]) < 0.0f)
				{
					right = i;
				}
				else
				{
					Turn({m_Left[left], left}, corners, apexPoint, apex, right, i);
					left = apex;
					continue;
				}
			}
			if (FlatSide(apexPoint, m_Left[left], m_Left[i]) <= 0.0f)
			{
				if (left == apex || FlatSide(apexPoint, m_Right[right], m_Left[i]) > 0.0f)
				{
					left = i;
				}
				else
				{
					Turn({m_Right[right], right}, corners, apexPoint, apex, left, i);
					right = apex;
					continue;
				}
			}
		}
		corners.push_back({m_Left.back(), m_Left.size() - 1});
		return corners;
	}

	// Adds the corner and restarts the funnel there.
	static void Turn(const Corner& inCorner, std::vector<Corner>& outCorners, Vector3& outApex,
	                 std::size_t& outApexIndex, std::size_t& outOther, std::size_t& outNext)
	{
		outCorners.push_back(inCorner);
		outApex = inCorner.Point;
		outApexIndex = outOther = outNext = inCorner.Portal;
	}

	std::vector<Vector3> m_Left;
	std::vector<Vector3> m_Right;
};

float LengthOf(const std::vector<Vector3>& inPoints, std::size_t inFirst)
{
	float length = 0.0f;
	for (std::size_t i = inFirst + 1; i < inPoints.size(); ++i)
	{
		length += Distance(inPoints[i - 1], inPoints[i]);
	}
	return length;
}

void Fail(NavigationPath& outPath)
{
	outPath.HasError = true;
	outPath.Cost = std::numeric_limits<float>::max();
}

} // namespace

int FindPath(const NavigationMesh& inMesh, const PathRules& inRules, NavigationPath& ioPath)
{
	const auto start = inMesh.FindStart(ioPath.StartPoint, SNAP_REACH);
	const auto end = inMesh.FindNearest(ioPath.EndPoint, SNAP_REACH);
	if (!start || !end)
	{
		Fail(ioPath);
		return 1;
	}
	PolygonSearch search(inMesh, inRules, ioPath);
	const std::vector<PolygonSearch::Step> steps = search.Run(*start, *end);
	if (steps.empty())
	{
		Fail(ioPath);
		return search.Visited();
	}
	Funnel funnel(start->Position);
	std::size_t stretch = 0;
	const auto finish = [&](const Vector3& inEnd) {
		funnel.Finish(inEnd, inRules.Funnel, ioPath.Points);
		ioPath.Cost += std::round(LengthOf(ioPath.Points, stretch) * UNITS_PER_METRE);
		stretch = ioPath.Points.size();
	};
	for (const PolygonSearch::Step& step : steps)
	{
		if (step.Portal != nullptr)
		{
			funnel.Add(step.Portal->Left, step.Portal->Right);
		}
		else if (step.Link != nullptr)
		{
			finish((step.IsFromEnd ? step.Link->End : step.Link->Start).Position);
			funnel = Funnel((step.IsFromEnd ? step.Link->Start : step.Link->End).Position);
			ioPath.Links.emplace_back(step.Link->Link);
			ioPath.Cost += step.LinkCost;
		}
	}
	finish(end->Position);
	return search.Visited();
}

} // namespace engine
