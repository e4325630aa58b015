/*
 * Throws a fixed pool of grenades again and again from places a player can reach, and reports
 * those that end in a roofed room after flying through its drawn shell. The constructor picks the
 * closed rooms and creates the pool. Throw launches the whole pool, then runs frames and has Watch
 * compare each grenade's position with the one a frame before. Launch must come before Watch, as
 * it resets the position and the crossing that Watch works from.
 */
#include "tests/game/match/search/MapThrows.h"

#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "game/abilities/deployables/ProjectileBase.h"
#include "game/core/scene/Physics.h"
#include "game/player/shooters/ThrowingShooters.h"
#include "game/presentation/sectors/Sector.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "tests/game/match/search/DrawnWorld.h"
#include "tests/game/match/search/MapFaults.h"
#include "tests/game/match/search/ReachedPlaces.h"
#include "tests/game/match/search/SimulatedPlayer.h"
#include "tests/support/Frames.h"

#include <algorithm>
#include <cmath>

using engine::PhysicsWorld;
using engine::Vector3;

namespace
{

std::optional<Vector3> FindDrawnBetween(const Vector3& inA, const Vector3& inB)
{
	// Rays only hit the front of a triangle, so this tries both directions.
	const Vector3 way = inB - inA;
	constexpr int LAYERS = 1 << DrawnWorld::LAYER;
	auto hit = PhysicsWorld::Raycast({inA, way}, way.Length(), LAYERS);
	hit = hit ? hit : PhysicsWorld::Raycast({inB, -way}, way.Length(), LAYERS);
	return hit ? std::optional(hit->Point) : std::nullopt;
}

// A wall or a ceiling continues on all sides; leaves, curtains and frames don't.
std::optional<Vector3> FindWallBetween(const Vector3& inA, const Vector3& inB)
{
	// The four probes start this far from the hole. A frame 0.3 m wide fails, since a probe 0.4 m
	// to its side meets nothing.
	constexpr float AROUND = 0.4f; // metres
	const std::optional<Vector3> hole = FindDrawnBetween(inA, inB);
	if (!hole)
	{
		return std::nullopt;
	}
	// With a length of 1, each probe below reaches 1 m to both sides of the surface, however far
	// the grenade flew in that frame.
	const Vector3 way = (inB - inA).Normalized();
	// The cross product with Up vanishes for a vertical flight, so steep ones use Right instead.
	const Vector3 aside = engine::Cross(way, std::abs(way.Y) < 0.9f ? Vector3::Up() : Vector3::Right()).Normalized();
	for (const Vector3& offset : {aside, -aside, engine::Cross(way, aside), -engine::Cross(way, aside)})
	{
		const Vector3 beside = *hole + offset * AROUND;
		// A single gap is enough to take the surface for something that a grenade may pass.
		if (!FindDrawnBetween(beside - way, beside + way))
		{
			return std::nullopt;
		}
	}
	return hole;
}

// Whether nearly the whole room is covered, and not just the part below an awning or a gallery.
bool HasCeiling(const engine::Bounds& inRoom)
{
	constexpr int PLACES = 5; // along each side
	int covered = 0;
	for (int i = 0; i < PLACES * PLACES; ++i)
	{
		// The half puts the rays in the middle of their fields, at 0.1, 0.3, 0.5, 0.7 and 0.9 of
		// the side, and so off the walls.
		const float east = (static_cast<float>(i % PLACES) + 0.5f) / PLACES;
		const float north = (static_cast<float>(i / PLACES) + 0.5f) / PLACES;
		const Vector3 place{engine::Lerp(inRoom.Min().X, inRoom.Max().X, east), inRoom.Center.Y,
		                    engine::Lerp(inRoom.Min().Z, inRoom.Max().Z, north)};
		// The ray starts at half the height and is as long as the room is high, so it also finds a
		// ceiling up to half a height above the bounds.
		covered += PhysicsWorld::Raycast({place, Vector3::Up()}, inRoom.Size().Y, 1 << DrawnWorld::LAYER) ? 1 : 0;
	}
	// In whole numbers, more than 90 %: 23 of 25 places give 230 > 225, while 22 give 220 and
	// fail.
	return covered * 10 > PLACES * PLACES * 9;
}

} // namespace

MapThrows::MapThrows(const ReachedPlaces& inPlaces) : m_Places(inPlaces)
{
	constexpr std::size_t AT_ONCE = 200;
	for (const Sector* sector : engine::FindComponents<Sector>(true))
	{
		// Each sector needs a collider, as its bounds stand for the room.
		const engine::Bounds room = sector->GetComponent<engine::Collider>()->Bounds();
		if (HasCeiling(room))
		{
			m_ClosedRooms.push_back(room);
		}
	}
	const engine::Template grenade = engine::Template::Load("Entities/FragGrenade");
	while (m_Grenades.size() < AT_ONCE)
	{
		engine::SceneObject& object = *grenade.Instantiate();
		// Disables its effects and what makes bots react to it.
		for (engine::SceneObject* part : object.Children())
		{
			part->SetActive(false);
		}
		object.GetComponent<GrenadeBullet>()->Activate();
		// The pool keeps just a pointer to the body; the object lives in the scene until the
		// destructor destroys it.
		m_Grenades.emplace_back().Body = object.GetComponent<engine::RigidBody>();
	}
}

MapThrows::~MapThrows()
{
	for (const Grenade& grenade : m_Grenades)
	{
		grenade.Body->Holder().Destroy();
	}
}

void MapThrows::Throw(int inTimes, MapFaults& outFaults)
{
	constexpr int FRAMES_OF_ITS_FUSE = 90;
	// A few pass through something like a large plant in front of an opening.
	const MapFaults::Kind THROWN_INTO{"Grenades come down in that room through a wall or a ceiling:",
	                                  static_cast<std::size_t>(inTimes / 300)};
	constexpr float DEEPEST_CARPET = 0.5f; // metres; grenades may sink into soft things
	// Whole batches are thrown, so the number is rounded up: 500 throws become 600 with a pool of
	// 200.
	for (int thrown = 0; thrown < inTimes; thrown += static_cast<int>(m_Grenades.size()))
	{
		std::for_each(m_Grenades.begin(), m_Grenades.end(), [this](Grenade& outGrenade) { Launch(outGrenade); });
		for (int i = 0; i < FRAMES_OF_ITS_FUSE; ++i)
		{
			RunFrame();
			// This has to follow each frame, because Watch draws a straight line between two
			// positions and would cut corners off a curve or a bounce.
			std::for_each(m_Grenades.begin(), m_Grenades.end(), &MapThrows::Watch);
		}
		for (const Grenade& grenade : m_Grenades)
		{
			const Vector3 start = SimulatedPlayer::EyeAt(m_Places.All()[static_cast<std::size_t>(grenade.From)].At);
			const Vector3 end = grenade.Body->Holder().Position();
			const int room = ClosedRoomOf(end);
			// A start outside all closed rooms gives -1, which differs from any room found. A
			// grenade that stays in its own room isn't reported, even if it went through something
			// there.
			if (grenade.HasCrossed && room >= 0 && room != ClosedRoomOf(start) &&
			    engine::Distance(grenade.Hole, end) > DEEPEST_CARPET)
			{
				outFaults.Add(THROWN_INTO, {end, grenade.Hole, grenade.From});
			}
		}
	}
}

void MapThrows::Launch(Grenade& outGrenade)
{
	// Radians, from about 29 degrees down to 80 degrees up.
	constexpr float LOWEST = -0.5f;
	constexpr float HIGHEST = 1.4f;
	const Vector3 HAND{0.17f, -0.25f, 0.36f}; // before the eye, as in Weapons/FPV_Weapon_FragGrenade
	const auto draw = [this](float inLow, float inHigh) {
		return std::uniform_real_distribution(inLow, inHigh)(m_Chance);
	};
	const float turn = draw(0.0f, 6.2832f);
	const float lift = draw(LOWEST, HIGHEST);
	const Vector3 look{std::sin(turn) * std::cos(lift), std::sin(lift), std::cos(turn) * std::cos(lift)};
	// There must be at least one place, as this divides by their number.
	outGrenade.From = static_cast<int>(m_Chance() % m_Places.All().size());
	outGrenade.HasCrossed = false;
	const Vector3 eye = SimulatedPlayer::EyeAt(m_Places.All()[static_cast<std::size_t>(outGrenade.From)].At);
	const auto rotation = engine::Quaternion::LookRotation(look);
	const Vector3 hand = eye + rotation * HAND;
	// A hand inside an obstacle could release the grenade within or behind a wall, so the throw
	// then starts below the eye.
	const bool isFree =
	    PhysicsWorld::OverlapSphere(hand, ProjectileBase::CheckSphereRadius, Physics::Obstacles).empty();
	outGrenade.Last = isFree ? hand : eye - Vector3::Up() * ProjectileBase::HeadOffset;
	// The pose equals Last, so the first check doesn't span the leap from where the previous throw
	// ended.
	outGrenade.Body->Holder().SetPose(outGrenade.Last, rotation);
	outGrenade.Body->SetVelocity(GrenadeShooter::VelocityOfThrow(look, true));
	// The bodies are reused: the spin of the last throw must go, and a body that came to rest may
	// be asleep.
	outGrenade.Body->SetAngularVelocity({});
	outGrenade.Body->Wake();
}

void MapThrows::Watch(Grenade& ioGrenade)
{
	const Vector3 place = ioGrenade.Body->Holder().Position();
	// The first crossing is kept; later ones cost no more rays and don't move the hole.
	const std::optional<Vector3> hole = ioGrenade.HasCrossed ? std::nullopt : FindWallBetween(ioGrenade.Last, place);
	if (hole)
	{
		ioGrenade.HasCrossed = true;
		ioGrenade.Hole = *hole;
	}
	ioGrenade.Last = place;
}

// Returns an index into m_ClosedRooms, or -1 outside them. Where rooms overlap, the first one
// counts.
int MapThrows::ClosedRoomOf(const Vector3& inPlace) const
{
	const auto room = std::find_if(m_ClosedRooms.begin(), m_ClosedRooms.end(),
	                               [&](const engine::Bounds& inRoom) { return inRoom.Contains(inPlace); });
	return room != m_ClosedRooms.end() ? static_cast<int>(room - m_ClosedRooms.begin()) : -1;
}
