#include "game/match/scripted/ScriptedHeist.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "game/characters/HumanStatus.h"
#include "game/characters/HumanUtilities.h"
#include "game/defs/PlayerGameData.h"
#include "game/match/GameManager.h"
#include "game/match/objects/Drill.h"
#include "game/match/objects/Van.h"
#include "game/match/objects/VaultDoor.h"
#include "game/net/entities/ScriptedClient.h"
#include "game/net/entities/TargetInteraction.h"

#include <limits>

using engine::Vector3;
using DrillState = Drill::DrillState;

namespace
{

const engine::Registration<ScriptedHeist> REGISTRATION("ScriptedHeist");

constexpr double SECONDS_BETWEEN_THOUGHTS = 0.5;
constexpr double SECONDS_BETWEEN_SEARCHES = 4.0;
constexpr float REACH = 1.3f; // from which things can be used
constexpr float FARTHEST_REACH = 2.0f;
constexpr float CORNER_REACHED = 0.35f;

Vector3 OnGround(const Vector3& inPoint)
{
	return {inPoint.X, 0.0f, inPoint.Z};
}

// Where a thing is used.
Vector3 PlaceOf(const engine::Component& inThing)
{
	const auto* interaction = inThing.GetComponentInChildren<TargetInteraction>(true);
	return interaction != nullptr ? interaction->Holder().Position() : inThing.Holder().Position();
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
			continue;
		}
		if (const std::optional<Goal> goal = ChooseGoal())
		{
			Follow(*goal);
		}
	}
}

// --- What to do ---

std::optional<ScriptedHeist::Goal> ScriptedHeist::ChooseGoal() const
{
	return HumanUtilities::LocalIsCop() ? ChooseAsPolice()
	                                    : ChooseAsHeister(PlayerGameData::CurrentClient()->IsCarryingBag());
}

template <class Condition>
const Drill* ScriptedHeist::NearestDrill(Condition inCondition) const
{
	const Drill* nearest = nullptr;
	float distance = std::numeric_limits<float>::infinity();
	for (const Drill* drill : engine::FindComponents<Drill>())
	{
		const float way = engine::Distance(Position(), drill->Holder().Position());
		if (way < distance && inCondition(*drill))
		{
			distance = way;
			nearest = drill;
		}
	}
	return nearest;
}

std::optional<ScriptedHeist::Goal> ScriptedHeist::ChooseAsHeister(bool inIsCarryingBag) const
{
	if (inIsCarryingBag)
	{
		const auto* van = engine::FindComponent<Van>();
		return van != nullptr ? std::optional(Goal{PlaceOf(*van), PlaceOf(*van)}) : std::nullopt;
	}
	const Drill* idle = NearestDrill([](const Drill& inDrill) {
		return inDrill.State() == DrillState::Waiting || inDrill.State() == DrillState::Jammed ||
		       inDrill.State() == DrillState::Placing;
	});
	const Drill* open = NearestDrill([](const Drill& inDrill) {
		return inDrill.State() == DrillState::Finished && inDrill.Vault() != nullptr && HasLoot(*inDrill.Vault());
	});
	// The keen ones see to the drills first, the others to the loot.
	if (open != nullptr && (idle == nullptr || !m_IsKeen))
	{
		return Goal{PlaceOf(*open->Vault()), PlaceOf(*open->Vault())};
	}
	const Drill* drill =
	    idle != nullptr ? idle
	                    : NearestDrill([](const Drill& inDrill) { return inDrill.State() == DrillState::Drilling; });
	return drill != nullptr ? std::optional(Goal{PlaceOf(*drill), PlaceOf(*drill)}) : std::nullopt;
}

std::optional<ScriptedHeist::Goal> ScriptedHeist::ChooseAsPolice() const
{
	const Drill* drill = NearestDrill([this](const Drill& inDrill) {
		const bool isWorking = inDrill.State() == DrillState::Drilling || inDrill.State() == DrillState::Jamming;
		return m_IsKeen ? isWorking : inDrill.State() != DrillState::Disabled;
	});
	if (drill == nullptr)
	{
		return std::nullopt;
	}
	// The others stand guard a few steps away.
	const Vector3 place = PlaceOf(*drill);
	constexpr float GUARD_DISTANCE = 4.0f;
	return Goal{m_IsKeen ? place : place - drill->Holder().Forward() * GUARD_DISTANCE, place};
}

// --- How to get there ---

void ScriptedHeist::Follow(const Goal& inGoal)
{
	m_View = inGoal.View;
	const Vector3 place = OnGround(inGoal.Place);
	const float left = engine::Distance(Position(), place);
	const bool isNew = engine::Distance(place, m_Goal) > REACH;
	// Some things stand in their own way.
	if (left < REACH || (left < FARTHEST_REACH && m_Way.empty() && !isNew))
	{
		m_Way.clear();
		m_Client->Stop();
		m_Client->LookAt(m_View);
		return;
	}
	if (isNew || engine::Time::Now() >= m_NextSearch)
	{
		m_Goal = place;
		m_NextSearch = engine::Time::Now() + SECONDS_BETWEEN_SEARCHES;
		m_Way = m_WayFinder.Find(Position(), place);
	}
}

void ScriptedHeist::HandleUpdate()
{
	if (PlayerGameData::CurrentClient() == nullptr || m_Way.empty())
	{
		return;
	}
	while (!m_Way.empty() && engine::Distance(Position(), m_Way.front()) < CORNER_REACHED)
	{
		m_Way.erase(m_Way.begin());
	}
	if (!m_Way.empty())
	{
		m_Client->GoTo(m_Way.front());
	}
}
