/*
 * Explores a map by moving one simulated player about and recording where it stands as a graph of
 * places and ways. The Begin methods put the first places into m_Open; Search takes them out one
 * by one and tries walks, jumps and random moves from each. These moves report to Note, which
 * merges nearby positions, adds ways and queues new places for Search. FindWays then works on the
 * finished graph, and DescribeWay needs its results.
 */
#include "tests/game/match/search/ReachedPlaces.h"

#include "engine/core/Scene.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/physics/Collider.h"
#include "game/match/triggers/DeadZone.h"
#include "tests/game/match/search/SimulatedPlayer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <deque>
#include <numbers>

using engine::Vector2;
using engine::Vector3;

namespace
{

// Neighbouring directions are 22.5 degrees apart.
constexpr int WAYS = 16;
// A third of a second, at 30 steps per second.
constexpr int STEPS_OF_A_WALK = 10;
constexpr float BOTTOM = -10.0f; // metres; who gets below it falls endlessly

// Way 0 gives (0, 1), north, and way 4 gives (1, 0), east.
Vector2 Direction(int inWay)
{
	const float angle = static_cast<float>(inWay) * 2.0f * std::numbers::pi_v<float> / WAYS;
	return {std::sin(angle), std::cos(angle)};
}

// Without a mesh the answer is no, so the search then tries jumps from all places that it
// continues from.
bool CanBotsReach(const Vector3& inPlace)
{
	const engine::NavigationMesh* mesh = engine::Navigation::Mesh();
	return mesh != nullptr && mesh->FindNearest(inPlace, {0.5f, 0.5f, 0.5f});
}

} // namespace

ReachedPlaces::ReachedPlaces(SimulatedPlayer& ioPlayer, Look inLook) : m_Player(ioPlayer), m_Look(std::move(inLook))
{
	for (const DeadZone* zone : engine::FindComponents<DeadZone>(true))
	{
		m_DeadZones.push_back(zone->GetComponent<engine::Collider>()->Bounds());
	}
}

// --- The search ---

void ReachedPlaces::BeginAt(const Vector3& inPlace)
{
	m_Player.StandAt(inPlace);
	// Standing still lets the player drop onto the ground. These steps neither count towards the
	// limit of Search nor reach m_Look.
	for (int i = 0; i < STEPS_OF_A_WALK; ++i)
	{
		m_Player.Step({});
	}
	// A start still in mid-air is dropped. The -1 below means that no way leads to it.
	if (m_Player.IsGrounded())
	{
		Note(-1, Movement::Walk);
	}
}

void ReachedPlaces::BeginWithBots(float inEvery)
{
	const engine::NavigationMesh* mesh = engine::Navigation::Mesh();
	if (mesh == nullptr)
	{
		return;
	}
	for (const engine::NavigationMesh::Polygon& polygon : mesh->Polygons())
	{
		if (!polygon.IsReachable)
		{
			continue;
		}
		Vector3 low = polygon.Corners.front();
		Vector3 high = low;
		for (const Vector3& corner : polygon.Corners)
		{
			low = {std::min(low.X, corner.X), std::min(low.Y, corner.Y), std::min(low.Z, corner.Z)};
			high = {std::max(high.X, corner.X), std::max(high.Y, corner.Y), std::max(high.Z, corner.Z)};
		}
		// Rounding up to a multiple of inEvery puts all polygons on one common grid: from 3.1 with
		// a spacing of 2, it begins at 4. The spacing must be above zero, or the loop won't end.
		for (float x = std::ceil(low.X / inEvery) * inEvery; x <= high.X; x += inEvery)
		{
			for (float z = std::ceil(low.Z / inEvery) * inEvery; z <= high.Z; z += inEvery)
			{
				const Vector3 middle{x, (low.Y + high.Y) / 2.0f, z};
				// The grid covers the box around the polygon. The tiny width rejects points beside
				// the mesh, while the height allows for slopes.
				if (const auto ground = mesh->FindNearest(middle, {0.01f, high.Y - low.Y + 0.1f, 0.01f}))
				{
					BeginAt(ground->Position + Vector3::Up() * 0.1f);
				}
			}
		}
	}
}

bool ReachedPlaces::Search(long inMostSteps)
{
	// The limit counts from this call, so another call can continue the search. It is checked
	// between places, and the last one may exceed it.
	const long end = m_Steps + inMostSteps;
	while (m_Steps < end && !m_Open.empty())
	{
		// The set is sorted, so its first entry is the most urgent. The index is copied before the
		// entry is erased.
		const int place = std::get<3>(*m_Open.begin());
		m_Open.erase(m_Open.begin());
		GoOnFrom(place);
		if (m_Open.size() % 256 == 0)
		{
			m_Player.Rest();
		}
	}
	return m_Open.empty();
}

void ReachedPlaces::Note(int inFrom, Movement inHow)
{
	constexpr float SIZE = 0.25f; // metres; nearer positions are the same place
	constexpr float WIDE = 1.0f;
	const Vector3 at = m_Player.Place();
	// Heights of -0.001 and 0.001 on the same floor would fall into two cells; raised by 0.05 they
	// share one.
	const Vector3 middle = at + Vector3::Up() * (SIZE / 5.0f); // floors lie on the boundaries of cells
	// The size is the index that a new place is about to get. A known cell keeps its place and the
	// position first found there.
	const auto [cell, isNew] = m_ByCell.try_emplace(CellOf(middle, SIZE), static_cast<int>(m_Places.size()));
	const int place = cell->second;
	if (isNew)
	{
		m_Places.emplace_back().At = at;
		m_Places.back().HasBots = CanBotsReach(at);
		// Smaller tuples come first: the first place in a metre cube gets 0 and the third 2, false
		// sorts before true, and the negative height favours high places. The index keeps equal
		// entries apart.
		m_Open.emplace(m_Neighbours[CellOf(middle, WIDE)]++, m_Places.back().HasBots, -static_cast<int>(middle.Y),
		               place);
	}
	if (inFrom >= 0 && inFrom != place)
	{
		// This reference is taken after the insertion above, which may move all places in memory.
		std::vector<Way>& ways = m_Places[static_cast<std::size_t>(inFrom)].Ways;
		// One way per destination is enough; the movement found first stays.
		if (std::none_of(ways.begin(), ways.end(), [=](const Way& inWay) { return inWay.To == place; }))
		{
			ways.push_back({place, inHow});
		}
	}
}

void ReachedPlaces::GoOnFrom(int inPlace)
{
	constexpr int WANDERERS = 3;
	m_Places[static_cast<std::size_t>(inPlace)].IsKnown = true;
	// On open ground that bots reach, walking will do. An obstacle, an edge or a place without
	// bots calls for jumps.
	bool isWorthJumping = !m_Places[static_cast<std::size_t>(inPlace)].HasBots;
	for (int way = 0; way < WAYS; ++way)
	{
		// Walk stands first, as the short circuit would otherwise skip the remaining directions.
		isWorthJumping = Walk(inPlace, way) || isWorthJumping;
	}
	if (!isWorthJumping)
	{
		return;
	}
	for (int way = 0; way < WAYS; ++way)
	{
		for (const int runUp : {0, STEPS_OF_A_WALK, 2 * STEPS_OF_A_WALK})
		{
			Jump(inPlace, way, runUp);
		}
	}
	for (int i = 0; i < WANDERERS; ++i)
	{
		Wander(inPlace); // finds what systematic moves miss
	}
}

// Returns whether something is in the way or the ground ends.
bool ReachedPlaces::Walk(int inPlace, int inWay)
{
	m_Player.StandAt(m_Places[static_cast<std::size_t>(inPlace)].At);
	bool isHindered = false;
	for (int i = 0; i < STEPS_OF_A_WALK; ++i)
	{
		Step(inPlace, inWay);
		isHindered = isHindered || m_Player.WasBlocked();
		if (!m_Player.IsGrounded())
		{
			// The walk led over an edge, so the fall is followed to where it ends.
			Land(inPlace, inWay, Movement::Walk);
			return true;
		}
		Note(inPlace, Movement::Walk);
	}
	return isHindered;
}

void ReachedPlaces::Jump(int inPlace, int inWay, int inRunUp)
{
	// The player sprints just for jumps with a run-up.
	m_Player.StandAt(m_Places[static_cast<std::size_t>(inPlace)].At, inRunUp > 0);
	for (int i = 0; i < inRunUp; ++i)
	{
		Step(inPlace, inWay);
		if (!m_Player.IsGrounded())
		{
			return; // Walk has covered that
		}
	}
	Step(inPlace, inWay, true);
	Land(inPlace, inWay, inRunUp > 0 ? Movement::RunAndJump : Movement::Jump);
}

void ReachedPlaces::Wander(int inPlace)
{
	const auto draw = [this](unsigned inCount) { return static_cast<int>(m_Chance() % inCount); };
	m_Player.StandAt(m_Places[static_cast<std::size_t>(inPlace)].At, draw(2) == 0);
	int way = draw(WAYS);
	for (int i = 0; i < 4 * STEPS_OF_A_WALK; ++i)
	{
		// The direction changes in about one step of five, by up to three ways to either side.
		// Adding WAYS avoids a negative remainder: way 1 turned by -3 gives 14.
		if (draw(5) == 0)
		{
			way = (way + WAYS + draw(7) - 3) % WAYS;
		}
		Step(inPlace, way, m_Player.IsGrounded() && draw(4) == 0);
		if (m_Player.IsGrounded())
		{
			Note(inPlace, Movement::Wander);
		}
		else if (IsDeadly(m_Player.Place()))
		{
			return;
		}
	}
	// Finishes a jump that the last step left in mid-air; on the ground it merely notes the place
	// again.
	Land(inPlace, way, Movement::Wander);
}

void ReachedPlaces::Land(int inPlace, int inWay, Movement inHow)
{
	while (!m_Player.IsGrounded())
	{
		// Death ends the attempt without a trace: no place, no way and no entry in m_Bottomless.
		if (IsDeadly(m_Player.Place()))
		{
			return;
		}
		if (m_Player.Place().Y < BOTTOM)
		{
			m_Bottomless.push_back(inPlace);
			return;
		}
		Step(inPlace, inWay);
	}
	Note(inPlace, inHow);
}

bool ReachedPlaces::IsDeadly(const Vector3& inPlace) const
{
	return std::any_of(m_DeadZones.begin(), m_DeadZones.end(),
	                   [&](const engine::Bounds& inZone) { return inZone.Contains(inPlace); });
}

void ReachedPlaces::Step(int inPlace, int inWay, bool inJumps)
{
	m_Player.Step(Direction(inWay), inJumps);
	++m_Steps;
	// Gets the place where the move began, not the player's present position.
	m_Look(inPlace);
}

// --- Results ---

void ReachedPlaces::FindWays()
{
	// For each place, those with a way to it, so that the second search can go backwards.
	std::vector<std::vector<int>> before(m_Places.size());
	std::deque<int> open;
	std::vector<int> home;
	for (std::size_t i = 0; i < m_Places.size(); ++i)
	{
		for (const Way& way : m_Places[i].Ways)
		{
			before[static_cast<std::size_t>(way.To)].push_back(static_cast<int>(i));
		}
		// Places that the search hasn't continued from get the benefit of the doubt.
		m_Places[i].LeadsBack = m_Places[i].HasBots || !m_Places[i].IsKnown;
		if (m_Places[i].LeadsBack)
		{
			home.push_back(static_cast<int>(i));
		}
		if (m_Places[i].HasBots)
		{
			open.push_back(static_cast<int>(i));
		}
	}
	// Breadth first from all places with bots at once, so the first visit comes by the fewest
	// ways. A From of -1 marks a place as not yet visited.
	for (; !open.empty(); open.pop_front())
	{
		for (const Way& way : m_Places[static_cast<std::size_t>(open.front())].Ways)
		{
			Place& next = m_Places[static_cast<std::size_t>(way.To)];
			if (!next.HasBots && next.From < 0)
			{
				next.From = open.front();
				next.How = way.How;
				open.push_back(way.To);
			}
		}
	}
	// Spreads LeadsBack against the direction of the ways. The exchange queues a place just when
	// its mark changes, so circles end. A pit without a way out stays unmarked.
	while (!home.empty())
	{
		const auto place = static_cast<std::size_t>(home.back());
		home.pop_back();
		for (const int from : before[place])
		{
			if (!std::exchange(m_Places[static_cast<std::size_t>(from)].LeadsBack, true))
			{
				home.push_back(from);
			}
		}
	}
}

std::int64_t ReachedPlaces::CellOf(const Vector3& inPlace, float inSize)
{
	// Floor keeps the cells around zero apart: at a size of 0.25, 0.1 gives 0 and -0.1 gives -1,
	// stored as 65535. Numbers repeat after 65536 cells along an axis.
	const auto cell = [=](float inMetres) { return static_cast<std::int64_t>(std::floor(inMetres / inSize)) & 0xFFFF; };
	return cell(inPlace.X) << 32 | cell(inPlace.Y) << 16 | cell(inPlace.Z);
}

std::string ReachedPlaces::DescribeWay(int inPlace) const
{
	const auto& [at, hasBots, isKnown, leadsBack, ways, from, how] = m_Places[static_cast<std::size_t>(inPlace)];
	const std::string place = fmt::format("{:.1f} {:.1f} {:.1f}", at.X, at.Y, at.Z);
	// Ends the recursion at a place with bots. A place to which FindWays found no way is described
	// like a start, too.
	if (from < 0)
	{
		return "from " + place;
	}
	const char* movement = how == Movement::Walk         ? "walk"
	                       : how == Movement::Jump       ? "jump"
	                       : how == Movement::RunAndJump ? "run and jump"
	                                                     : "run and jump about";
	return DescribeWay(from) + ", " + movement + " to " + place;
}
