#include "apps/scripted/ScriptedHeist.h"

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/KeyCode.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/health/HumanUtilities.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Physics.h"
#include "game/defs/match/GameMode.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/Van.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/interaction/TargetInteraction.h"
#include "game/match/modes/GameManager.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/triggers/MovingDoor.h"

#include <algorithm>
#include <cmath>
#include <limits>

using engine::Vector3;
using DrillState = Drill::DrillState;

namespace
{

const engine::Registration<ScriptedHeist> SCRIPTED_HEIST_REGISTRATION("ScriptedHeist");

constexpr double SECONDS_BETWEEN_THOUGHTS = 0.5;
constexpr double SECONDS_BETWEEN_SEARCHES = 4.0;
constexpr float REACH = 1.3f; // distance from which objects can be used
constexpr float FARTHEST_REACH = 2.0f;
constexpr float MIN_STEP = 0.5f;
constexpr double SECONDS_ASIDE = 1.0;
constexpr float CORNER_REACHED = 0.35f;
constexpr float EYE_HEIGHT = 1.62f;
constexpr float CHEST_HEIGHT = 1.3f;
constexpr float SIGHT = 35.0f;

Vector3 OnGround(const Vector3& inPoint)
{
	return {inPoint.X, 0.0f, inPoint.Z};
}

// Returns the position from which an object is used.
Vector3 PlaceOf(const engine::Component& inThing)
{
	const auto* interaction = inThing.GetComponentInChildren<TargetInteraction>(true);
	return interaction != nullptr ? interaction->Holder().Position() : inThing.Holder().Position();
}

template <class Thing>
void AddPlaces(std::vector<Vector3>& outPlaces)
{
	for (const Thing* thing : engine::FindComponents<Thing>())
	{
		outPlaces.push_back(thing->Holder().Position());
	}
}

bool IsLivingEnemy(const HumanGameData& inHuman)
{
	return inHuman.MultiplayerTeam() != PlayerGameData::CurrentClient()->MultiplayerTeam() &&
	       inHuman.HumanState() != nullptr && !inHuman.HumanState()->IsDeath();
}

bool HasLoot(const VaultDoor& inSafe)
{
	return inSafe.State() != VaultDoor::SafeState::Closed && inSafe.ContentCount() > 0;
}

} // namespace

void ScriptedHeist::HandleStarted()
{
	m_Client = GetComponent<ScriptedClient>();
	StartTask(Play());
	StartTask(Fight());
}

Vector3 ScriptedHeist::Position() const
{
	return OnGround(PlayerGameData::CurrentClient()->Holder().Position());
}

engine::Task ScriptedHeist::Play()
{
	while (true)
	{
		co_await engine::Seconds(SECONDS_BETWEEN_THOUGHTS);
		const PlayerGameData* player = PlayerGameData::CurrentClient();
		if (player == nullptr || player->HumanState() == nullptr || player->HumanState()->IsDeath() ||
		    !GameManager::IsGameRunning())
		{
			m_Way.clear();
			m_Client->Stop();
			continue;
		}
		if (const std::optional<Goal> goal = ChooseGoal())
		{
			Follow(*goal);
		}
	}
}

// --- Choosing a goal ---

std::optional<ScriptedHeist::Goal> ScriptedHeist::ChooseGoal()
{
	return HumanUtilities::LocalIsCop() ? ChooseAsPolice()
	                                    : ChooseAsHeister(PlayerGameData::CurrentClient()->IsCarryingBag());
}

template <class Thing, class Condition>
const Thing* ScriptedHeist::Nearest(Condition inCondition) const
{
	const Thing* nearest = nullptr;
	float distance = std::numeric_limits<float>::infinity();
	for (const Thing* thing : engine::FindComponents<Thing>())
	{
		const float way = engine::Distance(Position(), thing->Holder().Position());
		if (way < distance && inCondition(*thing))
		{
			distance = way;
			nearest = thing;
		}
	}
	return nearest;
}

std::optional<ScriptedHeist::Goal> ScriptedHeist::ChooseAsHeister(bool inIsCarryingBag)
{
	if (inIsCarryingBag)
	{
		const auto* van = engine::FindComponent<Van>();
		return van != nullptr ? std::optional(Goal{PlaceOf(*van), PlaceOf(*van)}) : std::nullopt;
	}
	const Drill* idle = Nearest<Drill>([](const Drill& inDrill) {
		return inDrill.State() == DrillState::Waiting || inDrill.State() == DrillState::Jammed ||
		       inDrill.State() == DrillState::Placing;
	});
	// In the tutorial, the loot doesn't matter.
	const VaultDoor* open = GameDefs::GameMode::IsTutorial() ? nullptr : Nearest<VaultDoor>(HasLoot);
	// Keen players go for the drills first, the others for the loot.
	if (open != nullptr && (idle == nullptr || !m_IsKeen))
	{
		return Goal{PlaceOf(*open), PlaceOf(*open)};
	}
	if (idle != nullptr)
	{
		return Goal{PlaceOf(*idle), PlaceOf(*idle)};
	}
	const Drill* working = Nearest<Drill>([](const Drill& inDrill) { return inDrill.State() == DrillState::Drilling; });
	return working != nullptr ? GuardPlace(*working) : LookForEnemies();
}

std::optional<ScriptedHeist::Goal> ScriptedHeist::ChooseAsPolice() const
{
	const Drill* working = Nearest<Drill>([](const Drill& inDrill) {
		return inDrill.State() == DrillState::Drilling || inDrill.State() == DrillState::Jamming;
	});
	if (m_IsKeen && working != nullptr)
	{
		return Goal{PlaceOf(*working), PlaceOf(*working)};
	}
	const Drill* drill = Nearest<Drill>([](const Drill&) { return true; });
	return drill != nullptr ? std::optional(GuardPlace(*drill)) : std::nullopt;
}

// Chases visible enemies. Otherwise searches room by room, because the remaining enemies may be anywhere.
ScriptedHeist::Goal ScriptedHeist::LookForEnemies()
{
	constexpr double LONGEST_WAY = 15.0; // seconds
	if (const engine::SceneObject* enemy = FindTarget())
	{
		m_LookedFor = enemy->Position();
		m_EndOfLook = engine::Time::Now() + LONGEST_WAY;
	}
	else if (engine::Time::Now() >= m_EndOfLook || engine::Distance(Position(), OnGround(m_LookedFor)) < FARTHEST_REACH)
	{
		if (m_Unsearched.empty())
		{
			AddPlaces<MovingDoor>(m_Unsearched);
			AddPlaces<Drill>(m_Unsearched);
			AddPlaces<PlayerRespawnPoint>(m_Unsearched);
		}
		const auto next =
		    std::min_element(m_Unsearched.begin(), m_Unsearched.end(), [this](const Vector3& inA, const Vector3& inB) {
			    return engine::Distance(Position(), OnGround(inA)) < engine::Distance(Position(), OnGround(inB));
		    });
		if (next != m_Unsearched.end())
		{
			m_LookedFor = *next;
			m_EndOfLook = engine::Time::Now() + LONGEST_WAY;
			m_Unsearched.erase(next);
		}
	}
	return {m_LookedFor, m_LookedFor};
}

// A few metres away from the safe, so that others get through.
ScriptedHeist::Goal ScriptedHeist::GuardPlace(const Drill& inDrill)
{
	constexpr float GUARD_DISTANCE = 4.0f;
	return {PlaceOf(inDrill) - inDrill.Holder().Forward() * GUARD_DISTANCE, PlaceOf(inDrill)};
}

// --- Moving ---

void ScriptedHeist::Follow(const Goal& inGoal)
{
	const Vector3 place = OnGround(inGoal.Place);
	const float left = engine::Distance(Position(), place);
	const bool isNew = engine::Distance(place, m_Goal) > REACH;
	// Some objects block their own position.
	if (left < REACH || (left < FARTHEST_REACH && m_Way.empty() && !isNew))
	{
		m_Way.clear();
		m_Client->Stop();
		// Sways a little, because the server kicks idle players.
		const auto sway = static_cast<float>(std::sin(engine::Time::Now()));
		m_View = inGoal.View + Vector3(0.1f * sway, 0.0f, 0.1f * sway);
		return;
	}
	m_View.reset();
	if (isNew || engine::Time::Now() >= m_NextSearch)
	{
		m_Goal = place;
		m_NextSearch = engine::Time::Now() + SECONDS_BETWEEN_SEARCHES;
		m_Way = m_Pathfinder.Find(Position(), place);
	}
}

void ScriptedHeist::HandleUpdate()
{
	if (PlayerGameData::CurrentClient() == nullptr || m_Way.empty())
	{
		return;
	}
	StepAsideWhenStuck();
	while (!m_Way.empty() && engine::Distance(Position(), m_Way.front()) < CORNER_REACHED)
	{
		m_Way.erase(m_Way.begin());
	}
	if (!m_Way.empty())
	{
		m_Client->GoTo(m_Way.front());
	}
}

// A random side step, so that two players who meet in a doorway don't block each other for ever.
void ScriptedHeist::StepAsideWhenStuck()
{
	if (engine::Time::Now() < m_NextCheck)
	{
		return;
	}
	if (engine::Distance(Position(), m_LastPosition) < MIN_STEP)
	{
		m_Way.insert(m_Way.begin(), Position() + OnGround(engine::Random::OnUnitSphere()) * 2.0f);
		m_NextSearch = engine::Time::Now() + SECONDS_ASIDE;
	}
	m_LastPosition = Position();
	m_NextCheck = engine::Time::Now() + SECONDS_ASIDE;
}

// --- Fighting ---

namespace
{
// Whether it is time for a short key press, inSecond seconds into each cycle of 8 s. Used for throwables and abilities.
bool IsTimeFor(double inSecond)
{
	constexpr double SECONDS_OF_A_ROUND = 8.0;
	constexpr double SECONDS_OF_A_PRESS = 0.2;
	const double second = std::fmod(engine::Time::Now(), SECONDS_OF_A_ROUND);
	return second >= inSecond && second < inSecond + SECONDS_OF_A_PRESS;
}
} // namespace

// Shoots at visible enemies in bursts, also while walking.
engine::Task ScriptedHeist::Fight()
{
	constexpr int FRAMES_BETWEEN_LOOKS = 8;
	constexpr double BURST = 0.6;
	constexpr double PAUSE = 0.5;
	constexpr float GOOD_ENOUGH = 0.35f; // metres
	constexpr double THROW = 2.0;        // seconds into each cycle, see IsTimeFor
	constexpr double ABILITY = 6.0;
	engine::Ref<const engine::SceneObject> target;
	for (int frame = 0;; ++frame)
	{
		co_await engine::NextFrame();
		if (frame % FRAMES_BETWEEN_LOOKS == 0)
		{
			const bool hadTarget = target != nullptr;
			target = FindTarget();
			m_Client->Set(engine::KeyCode::R, hadTarget && target == nullptr);
		}
		if (target == nullptr)
		{
			m_Client->LookAt(m_View);
			m_Client->Release(engine::KeyCode::MouseLeft);
			m_Client->Release(engine::KeyCode::G);
			m_Client->Release(engine::KeyCode::F);
			continue;
		}
		const Vector3 chest = target->Position() + Vector3(0.0f, CHEST_HEIGHT, 0.0f);
		m_Client->LookAt(chest);
		const bool isBurst = std::fmod(engine::Time::Now(), BURST + PAUSE) < BURST;
		m_Client->Set(engine::KeyCode::MouseLeft, isBurst && m_Client->IsAimedAt(chest, GOOD_ENOUGH));
		m_Client->Set(engine::KeyCode::G, IsTimeFor(THROW));
		m_Client->Set(engine::KeyCode::F, IsTimeFor(ABILITY));
	}
}

// Returns the nearest enemy in sight, or nullptr.
const engine::SceneObject* ScriptedHeist::FindTarget() const
{
	const PlayerGameData* self = PlayerGameData::CurrentClient();
	if (self == nullptr || self->HumanState() == nullptr || self->HumanState()->IsDeath() ||
	    !GameManager::IsGameRunning())
	{
		return nullptr;
	}
	const Vector3 eyes = self->Holder().Position() + Vector3(0.0f, EYE_HEIGHT, 0.0f);
	const engine::SceneObject* nearest = nullptr;
	float distance = SIGHT;
	for (const HumanGameData* player : engine::FindComponents<HumanGameData>())
	{
		const Vector3 way = player->Holder().Position() + Vector3(0.0f, CHEST_HEIGHT, 0.0f) - eyes;
		if (IsLivingEnemy(*player) && way.Length() < distance &&
		    !engine::PhysicsWorld::Raycast({eyes, way}, way.Length(), Physics::Obstacles))
		{
			nearest = &player->Holder();
			distance = way.Length();
		}
	}
	return nearest;
}
