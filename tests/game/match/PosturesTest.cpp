/*
 * Measures how far rendered heads and chests are from the server's hitboxes during a whole match.
 * The server process writes the hitbox places of each frame into shared memory; two client
 * processes, joined through a delaying relay, look up the frame they are rendering, measure the
 * distances and sort them by posture. When the server reports the end of the match, the clients
 * stop, and the test adds up their counts, prints a table and limits the share of misses. The
 * memory has to be mapped before the processes start.
 */
#include "apps/scripted/ScriptedClient.h"
#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Hitbox.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/moves/SoldierPartMovement.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/GameManager.h"
#include "game/net/entities/combat/NetHumanState.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "tests/support/LobbyMatch.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/Processes.h"
#include "tests/support/RenderVisibility.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <new>
#include <utility>

#include <sys/mman.h>

using engine::SceneObject;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;

// The server's hitboxes of head and chest are where clients render them, at the frame that lag compensation would use
// for a shot. A whole match covers more postures than a list of cases could.

namespace
{

constexpr const char* POSTURES[] = {
    "stands",     "walks",           "runs",     "turns",         "jumps", "crouches",
    "leans left", "leans right",     "looks up", "looks down",    "works", "carries a bag",
    "throws",     "gives first aid", "is heavy", "begins a life", "lands", "flinches",
};
// The values index POSTURES and the rows of the sheet, so both lists must keep the same order and
// length.
enum Posture : std::size_t
{
	Stands,
	Walks,
	Runs,
	Turns,
	Jumps,
	Crouches,
	LeansLeft,
	LeansRight,
	LooksUp,
	LooksDown,
	Works,
	CarriesBag,
	Throws,
	GivesFirstAid,
	IsHeavy,
	BeginsLife,
	Lands,
	Flinches
};
constexpr std::size_t KINDS = 2; // bots and players

// Counted separately: clients learn of a hit immediately, before they render its frame.
bool IsCountedSeparately(std::size_t inPosture)
{
	return inPosture == Flinches;
}

// In metres. A look is a miss if either the head or the chest exceeds its tolerance.
constexpr float HEAD_TOLERANCE = 0.08f;
constexpr float CHEST_TOLERANCE = 0.12f;
constexpr int FRAMES_BETWEEN_LOOKS = 10;
constexpr double SECONDS_OF_MATCH = 200.0;
constexpr double SECONDS_BETWEEN_JUMPS = 5.0;

// History of a character's hitbox positions, by server frame.
struct Track
{
	// Frame tells whose turn the slot holds, so that a reader can detect a place that is too old
	// or not yet written.
	struct Place
	{
		int Frame = 0;
		Vector3 Head;
		Vector3 Chest;
		EnemyDefs::LeanPose Lean = EnemyDefs::LeanPose::None;
	};

	// Zero marks a free track.
	engine::EntityId Id = 0;
	int FirstFrame = 0; // since the last respawn
	// Far enough before frame 0 that the time windows in PostureOf are closed at the start: 0 <
	// -1000 + 45 is false.
	int HitFrame = -1000;
	int CrouchFrame = -1000;
	int LandFrame = -1000;
	bool IsClimbing = false;
	float Strength = 0.0f; // health and shield
	// A ring: frame 300 goes to slot 300 % 256 = 44 and replaces frame 44. Clients must therefore
	// lag less than 256 frames behind the server.
	std::array<Place, 256> Places;
};

// Histograms of the distance between rendered and hittable positions, in centimetres.
struct Deviations
{
	int Cases = 0;
	int Misses = 0;
	// Slot i counts distances from i up to i + 1 centimetres; the last slot also takes everything
	// beyond.
	std::array<int, 100> Heads{};
	std::array<int, 100> Chests{};
};

// Results of all clients, in memory that all processes share.
struct Sheet
{
	std::array<Track, 64> Tracks;
	// Indexed by client, kind and posture. Each client writes to its own half, so the counters
	// need no lock.
	std::array<std::array<std::array<Deviations, std::size(POSTURES)>, KINDS>, 2> Rows; // by client
};

Sheet& MakeSheet()
{
	// An anonymous shared mapping reaches other processes by inheritance alone, so it must exist
	// before they are started.
	void* memory = mmap(nullptr, sizeof(Sheet), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
	if (memory == MAP_FAILED)
	{
		throw std::bad_alloc();
	}
	// The mapping is filled with zeros; constructing the sheet sets the defaults that are not
	// zero, such as -1000 for the frames of events.
	return *new (memory) Sheet;
}

Track* TrackOf(Sheet& outSheet, engine::EntityId inId)
{
	// Finds the character's own track or else the first free one. This works because tracks are
	// claimed from the front and not released. The server claims a free track by writing its Id; a
	// client must check for Id 0 itself. With all 64 taken, the result is nullptr.
	const auto found = std::find_if(outSheet.Tracks.begin(), outSheet.Tracks.end(),
	                                [inId](const Track& inTrack) { return inTrack.Id == inId || inTrack.Id == 0; });
	return found != outSheet.Tracks.end() ? &*found : nullptr;
}

template <class Action>
void ForEachCharacter(Action inAction)
{
	for (const NetHumanState* bot : engine::FindComponents<NetHumanState>())
	{
		if (SceneObject* body = NetworkingEventSupport::GetSceneObjectFromNetEntity(&bot->Entity()))
		{
			inAction(*bot, *body);
		}
	}
	for (const NetPlayerState* player : engine::FindComponents<NetPlayerState>())
	{
		if (player->PlayerObject() != nullptr)
		{
			inAction(*player, *player->PlayerObject());
		}
	}
}

// --- The server ---

void NotePlace(Track& outTrack, const SceneObject& inBody)
{
	const int frame = engine::Network::ServerFrame();
	const auto* boxes = inBody.GetComponent<engine::HitboxBody>();
	const auto head = engine::HitboxHistory::FindPosition(*boxes, engine::Hitbox::BodyPart::Head, frame);
	const auto chest = engine::HitboxHistory::FindPosition(*boxes, engine::Hitbox::BodyPart::Chest, frame);
	if (!head || !chest)
	{
		// Without both hitboxes at this frame there is nothing to compare, so the life is taken to
		// begin with the next frame at the earliest.
		outTrack.FirstFrame = frame + 1;
		return;
	}
	const auto* animator = inBody.GetComponent<HumanAnimator>();
	const auto* moves =
	    animator != nullptr ? dynamic_cast<const SoldierPartMovement*>(animator->PartMovement()) : nullptr;
	const auto& status = *inBody.GetComponent<HumanStatus>();
	const float strength = status.ActualHP() + status.ActualSP();
	// A hit is recognised by the loss of strength since the last noted frame: 150 to 130 marks
	// this frame, while healing or a respawn raises the value and marks nothing.
	outTrack.HitFrame = strength < outTrack.Strength ? frame : outTrack.HitFrame;
	outTrack.Strength = strength;
	const auto* body = inBody.GetComponent<engine::Animator>();
	outTrack.CrouchFrame = body != nullptr && body->GetBool("Crouch") ? frame : outTrack.CrouchFrame;
	// The exchange stores the new state and returns the previous one, so LandFrame is set just
	// once, in the first frame after the obstacle.
	const bool wasClimbing = std::exchange(outTrack.IsClimbing, body != nullptr && body->GetInteger("Obstacle") != 0);
	outTrack.LandFrame = wasClimbing && !outTrack.IsClimbing ? frame : outTrack.LandFrame;
	outTrack.Places[static_cast<std::size_t>(frame) % outTrack.Places.size()] = {
	    frame, *head, *chest, moves != nullptr ? moves->LeanPose() : EnemyDefs::LeanPose::None};
}

void ServePostures(Board& outBoard, Sheet& outSheet)
{
	engine::Random::Seed(1);
	LobbyMatch::StartServer(outBoard, "HarborBank", 10.0);
	// Returns false so that the match runs for its full time. The abilities are set again in each
	// frame, which also covers clients whose player data arrives late.
	const auto note = [&] {
		// Anna can heal, and Boris can turn into a heavy unit.
		for (const ClientHolder* client : ClientManager::Clients())
		{
			for (std::size_t i = 0; client->m_PlayerData != nullptr && i < client->m_PlayerData->ClassBuilds.size();
			     ++i)
			{
				client->m_PlayerData->ClassBuilds[i].AbilityType =
				    client->m_PlayerName == "Anna" ? AbilityType::HealSelf : AbilityType::Bulldozer;
			}
		}
		ForEachCharacter([&](const engine::NetBehaviour& inEntity, const SceneObject& inBody) {
			if (Track* track = TrackOf(outSheet, inEntity.Entity().Id()))
			{
				track->Id = inEntity.Entity().Id();
				NotePlace(*track, inBody);
			}
		});
		return false;
	};
	RunFramesUntil(note, SECONDS_OF_MATCH);
	// Ends the loops of both clients.
	outBoard.Write("over", "");
}

// --- The clients ---

// Returns the visible model: a heavy unit has one of its own beside the character's.
const SceneObject& DrawnBody(const SceneObject& inBody)
{
	const auto* loader = inBody.GetComponent<AssetLoader_3pvModel>();
	const SceneObject* heavy = loader != nullptr ? loader->PlayerModelAbility() : nullptr;
	return heavy != nullptr && heavy->IsActive() ? *heavy : inBody;
}

std::optional<Vector3> DrawnPlace(const SceneObject& inBody, const std::string& inPart)
{
	// Takes the first collider whose object has the given name and returns its centre in world
	// coordinates, to be comparable with the server's places.
	for (const engine::Collider* part : inBody.GetComponentsInChildren<engine::Collider>())
	{
		if (part->Holder().Name() == inPart)
		{
			return part->Holder().TransformPoint(part->Center());
		}
	}
	return std::nullopt;
}

template <class State>
Posture PostureOf(const State& inState, const Track& inTrack, const Track::Place& inPlace, float inPitch, float inTurn)
{
	constexpr float STEEP = 8.0f; // degrees
	constexpr float FAST = 60.0f; // degrees a second
	// Clients learn of a hit before they render its frame.
	constexpr int FRAMES_BEFORE_HIT = 10;
	constexpr int FRAMES_AFTER_HIT = 25;
	constexpr int FRAMES_TO_BEGIN = 60;
	constexpr int FRAMES_TO_RISE = 45;
	constexpr int FRAMES_TO_LAND = 15;
	// Negative if the client is still rendering a frame before the hit. For a hit at frame 500,
	// frames 491 to 524 count as flinching.
	const int sinceHit = inPlace.Frame - inTrack.HitFrame;
	const engine::Animator& animator = *inState.BoundAnimator();
	// Combines both axes, so that moving sideways or backwards counts too: 3 and 3 give 4.24,
	// which is a run.
	const float speed = std::hypot(animator.GetFloat("Speed"), animator.GetFloat("Direction"));
	const int weapon = inState.WeaponID();
	// The first rule that holds wins, so the order is a ranking: someone who runs while leaning
	// left counts as LeansLeft. Brief events come first because they disturb the pose whatever
	// else the character does. The last rule holds in any case, so the search finds an entry.
	const std::pair<bool, Posture> rules[] = {
	    {sinceHit > -FRAMES_BEFORE_HIT && sinceHit < FRAMES_AFTER_HIT, Flinches},
	    {inPlace.Frame < inTrack.LandFrame + FRAMES_TO_LAND, Lands},
	    {inPlace.Frame < inTrack.CrouchFrame + FRAMES_TO_RISE, Crouches},
	    {inPlace.Frame < inTrack.FirstFrame + FRAMES_TO_BEGIN, BeginsLife},
	    {weapon == static_cast<int>(WeaponDefs::WeaponID::Bulldozer), IsHeavy},
	    {animator.GetBool("MediShot"), GivesFirstAid},
	    {animator.GetInteger("POI") == 1, Works},
	    {animator.GetInteger("Grenade") != 0, Throws},
	    {inPlace.Lean == EnemyDefs::LeanPose::Left, LeansLeft},
	    {inPlace.Lean == EnemyDefs::LeanPose::Right, LeansRight},
	    {animator.GetInteger("Jump") != 0, Jumps},
	    {animator.GetInteger("POI") == 10, CarriesBag},
	    {inPitch > STEEP, LooksUp},
	    {inPitch < -STEEP, LooksDown},
	    {speed > 4.0f, Runs},
	    {speed > 0.3f, Walks},
	    {std::abs(inTurn) > FAST, Turns},
	    {true, Stands},
	};
	return std::find_if(std::begin(rules), std::end(rules), [](const auto& inRule) { return inRule.first; })->second;
}

class Comparison
{
public:
	Comparison(Sheet& outSheet, std::size_t inClient) : m_Sheet(outSheet), m_Rows(outSheet.Rows[inClient]) {}

	void Step()
	{
		RenderAllCharacters();
		// Looks at steps 10, 20 and so on. PostureOf needs this fixed interval to judge turns, as
		// Compare divides by it.
		if (++m_Frames % FRAMES_BETWEEN_LOOKS != 0)
		{
			return;
		}
		for (const NetHumanState* bot : engine::FindComponents<NetHumanState>())
		{
			const SceneObject* body = NetworkingEventSupport::GetSceneObjectFromNetEntity(&bot->Entity());
			if (body != nullptr && bot->State() != nullptr)
			{
				constexpr float NO_AIM2 = 0.1f;
				constexpr float CHEST_HEIGHT = 1.3f;
				const Vector3& aim = bot->State()->ShootOffset();
				// Bots provide an aim offset instead of a pitch, so the angle is taken from chest
				// height: a point 10 m away at 2.8 m gives atan(1.5 / 10), about 8.5 degrees, just
				// enough for LooksUp.
				const float pitch = std::atan2(aim.Y - CHEST_HEIGHT, std::hypot(aim.X, aim.Z));
				// Without an aim the offset is near zero, and the formula would give -90 degrees
				// and count the bot as looking down.
				Compare(*bot, *body, aim.SquaredLength() < NO_AIM2 ? 0.0f : pitch * engine::RADIANS_TO_DEGREES, 0);
			}
		}
		for (const NetPlayerState* player : engine::FindComponents<NetPlayerState>())
		{
			if (player->PlayerObject() != nullptr && !player->Entity().IsController() && player->State() != nullptr)
			{
				Compare(*player, *player->PlayerObject(), player->State()->Pitch(), 1);
			}
		}
	}

private:
	template <class StateEntity>
	void Compare(const StateEntity& inWho, const SceneObject& inBody, float inPitch, std::size_t inKind)
	{
		const int frame = engine::Network::ServerFrame();
		const Track* track = TrackOf(m_Sheet, inWho.Entity().Id());
		if (track == nullptr || track->Id == 0 || inWho.State()->BoundAnimator() == nullptr)
		{
			return;
		}
		// Copied, because the server process keeps writing to the ring.
		const Track::Place place = track->Places[static_cast<std::size_t>(frame) % track->Places.size()];
		const SceneObject& drawn = DrawnBody(inBody);
		const std::optional<Vector3> head = DrawnPlace(drawn, "Head");
		const std::optional<Vector3> chest = DrawnPlace(drawn, "Chest");
		constexpr float SKY = 100.0f; // where characters wait to be placed
		// A different frame number means that the slot does not hold the frame rendered here;
		// comparing it would measure movement instead of deviation.
		if (place.Frame != frame || !head || !chest || head->Y > SKY || inWho.State()->IsDeath())
		{
			return;
		}
		// Yaws share the index of the tracks, so each character is compared with its own last
		// look.
		float& yaw = m_Yaws[static_cast<std::size_t>(track - m_Sheet.Tracks.data())];
		const float turned = engine::DeltaAngle(std::exchange(yaw, inWho.State()->Yaw()), inWho.State()->Yaw());
		// Degrees a second, from the angle turned since the last look.
		const float turn = turned / (FRAMES_BETWEEN_LOOKS * static_cast<float>(engine::Time::SERVER_FRAME));
		const Posture posture = PostureOf(*inWho.State(), *track, place, inPitch, turn);
		Deviations& row = m_Rows[inKind][posture];
		const float headOff = Distance(*head, place.Head);
		const float chestOff = Distance(*chest, place.Chest);
		++row.Cases;
		row.Misses += headOff > HEAD_TOLERANCE || chestOff > CHEST_TOLERANCE ? 1 : 0;
		// 0.085 m goes to slot 8, and 1.2 m is limited to slot 99.
		++row.Heads[std::min<std::size_t>(static_cast<std::size_t>(headOff * 100.0f), row.Heads.size() - 1)];
		++row.Chests[std::min<std::size_t>(static_cast<std::size_t>(chestOff * 100.0f), row.Chests.size() - 1)];
	}

	Sheet& m_Sheet;
	std::array<std::array<Deviations, std::size(POSTURES)>, KINDS>& m_Rows;
	std::array<float, 64> m_Yaws{};
	int m_Frames = 0;
};

void RunClient(const Board& inBoard, const std::string& inName, std::size_t inPlace, Sheet& outSheet)
{
	// The client joins through the relay, which must be running first.
	inBoard.WaitFor("relay");
	ScriptedClient& client = LobbyMatch::Join(inBoard, inName, static_cast<int>(inPlace), "relay");
	Comparison comparison(outSheet, inPlace);
	// Normally ends with the server's message; the doubled time is just a limit.
	RunFramesUntil(
	    [&] {
		    comparison.Step();
		    // Holds the key for the first 0.1 s of every five seconds, so that players jump
		    // repeatedly.
		    client.Set(engine::KeyCode::Space, std::fmod(engine::Time::Now(), SECONDS_BETWEEN_JUMPS) < 0.1);
		    return inBoard.Has("over");
	    },
	    SECONDS_OF_MATCH * 2.0);
}

// --- The table ---

int Percentile(const std::array<int, 100>& inCounts, double inShare)
{
	// Returns the upper edge, in centimetres, of the slot in which the share is reached. With 6
	// counts in slot 0 and 4 in slot 2, half gives 1 and 99 % gives 3. An empty histogram gives 1,
	// since 0 >= 0 holds at once.
	int all = 0;
	for (const int count : inCounts)
	{
		all += count;
	}
	int passed = 0;
	for (std::size_t i = 0; i < inCounts.size(); ++i)
	{
		passed += inCounts[i];
		if (passed >= inShare * all)
		{
			return static_cast<int>(i) + 1;
		}
	}
	return 0;
}

} // namespace

TEST(PosturesTest, HitboxesMatchTheRenderedCharacters)
{
	if (std::getenv("HEIST_WHOLE_MATCH") == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_WHOLE_MATCH";
	}
	Sheet& sheet = MakeSheet();
	Processes processes(Pace::Lockstep);
	processes.Add("server", [&](Board& outBoard) { ServePostures(outBoard, sheet); });
	processes.AddHelper("relay", [](Board& outBoard) { LossyRelay{.Delay = 0.03}.Run(outBoard); });
	processes.Add("Anna", [&](Board& outBoard) { RunClient(outBoard, "Anna", 0, sheet); });
	processes.Add("Boris", [&](Board& outBoard) { RunClient(outBoard, "Boris", 1, sheet); });
	processes.Run(1200.0);

	int cases = 0;
	int misses = 0;
	std::printf("%-24s %6s %7s %20s %20s\n", "centimetres off", "cases", "misses", "head: half, 99 %",
	            "chest: half, 99 %");
	for (std::size_t kind = 0; kind < KINDS; ++kind)
	{
		for (std::size_t i = 0; i < std::size(POSTURES); ++i)
		{
			// A copy, so that adding the other client's counts leaves the sheet unchanged.
			Deviations row = sheet.Rows[0][kind][i];
			const Deviations& other = sheet.Rows[1][kind][i];
			row.Cases += other.Cases;
			row.Misses += other.Misses;
			for (std::size_t k = 0; k < row.Heads.size(); ++k)
			{
				row.Heads[k] += other.Heads[k];
				row.Chests[k] += other.Chests[k];
			}
			// Flinching characters appear in the table but not in the totals that are checked.
			cases += IsCountedSeparately(i) ? 0 : row.Cases;
			misses += IsCountedSeparately(i) ? 0 : row.Misses;
			std::printf("%-6s %-17s %6d %7d %14d %5d %14d %5d\n", kind == 0 ? "bot" : "player", POSTURES[i], row.Cases,
			            row.Misses, Percentile(row.Heads, 0.5), Percentile(row.Heads, 0.99),
			            Percentile(row.Chests, 0.5), Percentile(row.Chests, 0.99));
		}
	}
	std::printf("%d misses in %d cases without those who flinch\n", misses, cases);
	// Guards the next check, which would pass with no cases at all. With 5000 cases, that one
	// allows 100 misses.
	EXPECT_GT(cases, 1000);
	// Usually one in a hundred.
	EXPECT_LE(misses, 0.02 * cases);
}
