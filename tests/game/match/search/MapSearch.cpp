#include "tests/game/match/search/MapSearch.h"

#include "engine/core/Scene.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/Physics.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/GlassStatus.h"
#include "game/match/heist/SceneBlockersManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/triggers/MovingDoor.h"
#include "game/presentation/sectors/Sector.h"
#include "tests/game/match/search/DrawnWorld.h"
#include "tests/support/Frames.h"

#include <algorithm>
#include <random>

using engine::PhysicsWorld;
using engine::Vector3;

namespace
{

constexpr MapFaults::Kind UNDRAWN{"Nothing of the map is drawn there:"};
constexpr MapFaults::Kind NO_WAY_BACK{"No way leads back from there:"};
constexpr MapFaults::Kind BOTTOMLESS{"One falls there without end:"};
constexpr MapFaults::Kind SEEN_THROUGH{"One sees people from there who see a wall or a ceiling:", 20};
// The top of a drill has room for few places.
constexpr MapFaults::Kind SEEN_THROUGH_AT_DRILL{"From a drill, players see people who see a wall or a ceiling:", 5};
constexpr MapFaults::Kind ONLY_DRAWN{"One walks there through something that is only drawn:", 2};
constexpr MapFaults::Kind SAFE{"Neither bots nor their bullets come there:", 20};
constexpr MapFaults::Kind EYE_INSIDE{"The eye gets into something there:", 20};

constexpr int ALL_DRAWN = 1 << DrawnWorld::LAYER;
constexpr float PROBE = 0.3f; // metres, as in CameraProfileManager
const Vector3 MIDDLE_OF_MAPS{60.0f, 1.6f, 60.0f};

// Finished drills are inactive and not found.
bool IsAtDrill(const Vector3& inPlace)
{
	constexpr float NEAR = 3.5f; // metres
	const auto drills = engine::FindComponents<Drill>();
	return std::any_of(drills.begin(), drills.end(), [&](const Drill* inDrill) {
		return engine::Distance(inDrill->Holder().Position(), inPlace) < NEAR;
	});
}

bool IsWayFree(const Vector3& inFrom, const Vector3& inTo, int inLayers)
{
	const Vector3 way = inTo - inFrom;
	return !PhysicsWorld::Raycast({inFrom, way}, way.Length(), inLayers);
}

} // namespace

MapSearch::OpenMap::OpenMap(const std::string& inMap, Vaults inVaults)
{
	engine::WindowOptions options;
	options.IsOffscreen = true;
	options.Width = options.Height = 64; // only there to load the models
	engine::Window::Open(options);
	engine::Network::LoadScene(inMap);
	RunSeconds(0.1);
	engine::FindComponent<GameModeBase>()->Holder().SetActive(false); // a match would close things again
	SceneBlockersManager::Instance()->TurnSceneBlockersOn(false);
	for (const GlassStatus* pane : engine::FindComponents<GlassStatus>())
	{
		pane->GetComponent<ObjectStatus>()->DoDamage(10000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	}
	for (Drill* drill : engine::FindComponents<Drill>())
	{
		// A jammed drill looks like a working one, and never finishes.
		drill->SetState(inVaults == Vaults::Open ? Drill::DrillState::Finished : Drill::DrillState::Jammed);
	}
	for (MovingDoor* door : engine::FindComponents<MovingDoor>())
	{
		door->OpendDoor();
	}
	for (engine::Camera* camera : engine::FindComponents<engine::Camera>())
	{
		camera->SetEnabled(false);
	}
	RunSeconds(5.0);
	for (const MovingDoor* door : engine::FindComponents<MovingDoor>())
	{
		for (engine::Collider* leaf : door->Holder().GetComponentsInChildren<engine::Collider>())
		{
			leaf->Holder().SetActive(leaf->IsEnabled()); // players pass the leaves of open glass doors
		}
	}
	DrawnWorld::AddAll(DrawnWorld::Glass::LetsThrough);
}

MapSearch::OpenMap::~OpenMap()
{
	engine::Scenes::Clear();
	engine::Window::Close();
}

MapSearch::MapSearch(std::string inMap, Vaults inVaults)
    : m_Map(std::move(inMap)), m_OpenMap(m_Map, inVaults),
      m_Player(engine::FindComponent<PlayerRespawnPoint>(true)->Holder().Position()),
      m_Places(m_Player, [this](int inFrom) { LookRound(inFrom); })
{
	for (const Sector* sector : engine::FindComponents<Sector>(true))
	{
		for (const engine::Collider* box : sector->Holder().GetComponents<engine::Collider>())
		{
			m_Sectors.push_back(box->Bounds());
			m_Sectors.back().HalfExtents += Vector3::One() * PROBE; // sectors detect a sphere, not a point
		}
	}
}

bool MapSearch::Go(float inEvery, long inMostSteps)
{
	m_Places.BeginWithBots(inEvery);
	for (const ReachedPlaces::Place& place : m_Places.All())
	{
		m_People.push_back(place.At);
	}
	std::shuffle(m_People.begin(), m_People.end(), std::mt19937(1));
	const bool isDone = m_Places.Search(inMostSteps);
	m_Places.FindWays();
	for (const int place : m_Places.Bottomless())
	{
		m_Faults.Add(BOTTOMLESS, {m_Places.All()[place].At, MIDDLE_OF_MAPS, place});
	}
	for (std::size_t i = 0; i < m_Places.All().size(); ++i)
	{
		Judge(static_cast<int>(i));
	}
	return isDone;
}

bool MapSearch::IsMapDrawnFor(const Vector3& inEye) const
{
	return std::any_of(m_Sectors.begin(), m_Sectors.end(),
	                   [&](const engine::Bounds& inSector) { return inSector.Contains(inEye); });
}

void MapSearch::LookRound(int inFrom)
{
	constexpr float FINE = 0.1f;        // metres
	constexpr float NEAR_PLANE = 0.08f; // from the camera to its near plane's corners, beside walls
	constexpr float AT_HAND = 0.4f;     // as near as a wall the player touches
	const Vector3 eye = m_Player.Eye();
	if (!m_KnownEyes.insert(ReachedPlaces::CellOf(eye, FINE)).second)
	{
		return;
	}
	if (!IsMapDrawnFor(eye))
	{
		m_Faults.Add(UNDRAWN, {m_Player.Place(), MIDDLE_OF_MAPS, inFrom});
	}
	// Leaves have no collider, so they may touch the camera.
	if (m_Player.IsGrounded() && !PhysicsWorld::OverlapSphere(eye, NEAR_PLANE, ALL_DRAWN).empty() &&
	    !PhysicsWorld::OverlapSphere(eye, AT_HAND, Physics::StaticObjects).empty())
	{
		m_Faults.Add(EYE_INSIDE, {m_Player.Place(), MIDDLE_OF_MAPS, inFrom});
	}
}

void MapSearch::Judge(int inPlace)
{
	const ReachedPlaces::Place& place = m_Places.All()[static_cast<std::size_t>(inPlace)];
	if (!place.LeadsBack)
	{
		m_Faults.Add(NO_WAY_BACK, {place.At, MIDDLE_OF_MAPS, inPlace});
	}
	const Vector3 eye = SimulatedPlayer::EyeAt(place.At);
	if (place.HasBots)
	{
		// The first places are those of m_People, from which the search started. It has reached the others from there.
		const bool isAsked = static_cast<std::size_t>(inPlace) < m_People.size();
		if (const Vector3* person = isAsked ? FindOneSidedGeometry(eye, 300, 50) : nullptr)
		{
			m_Faults.Add(ONLY_DRAWN, {place.At, SimulatedPlayer::EyeAt(*person), inPlace});
		}
		return;
	}
	if (const Vector3* person = FindOneSidedGeometry(eye, 50, 10))
	{
		m_Faults.Add(IsAtDrill(place.At) ? SEEN_THROUGH_AT_DRILL : SEEN_THROUGH,
		             {place.At, SimulatedPlayer::EyeAt(*person), inPlace});
	}
	if (std::none_of(m_People.begin(), m_People.end(), [&](const Vector3& inPerson) {
		    return IsWayFree(SimulatedPlayer::EyeAt(inPerson), eye, Physics::ShotsByPlayerHitAll);
	    }))
	{
		m_Faults.Add(SAFE, {place.At, MIDDLE_OF_MAPS, inPlace});
	}
}

// Finds one-sided geometry: it hides a player behind it, who can see the others through its back. Returns the place of
// another player to whom this applies, or nullptr. Up to inFewPercent are tolerated, because small objects hide only
// few others.
const Vector3* MapSearch::FindOneSidedGeometry(const Vector3& inEye, std::size_t inAsked, int inFewPercent) const
{
	const Vector3 HIPS{0.0f, -0.7f, 0.0f};
	int seen = 0;
	int hidden = 0;
	const Vector3* found = nullptr;
	for (std::size_t i = 0; i < m_People.size(); i += m_People.size() / inAsked + 1)
	{
		const Vector3 other = SimulatedPlayer::EyeAt(m_People[i]);
		if (IsWayFree(inEye, other, ALL_DRAWN))
		{
			++seen;
			if (!IsWayFree(other, inEye, ALL_DRAWN) && !IsWayFree(other, inEye + HIPS, ALL_DRAWN))
			{
				++hidden;
				found = &m_People[i];
			}
		}
	}
	return hidden * 100 > seen * inFewPercent ? found : nullptr;
}
