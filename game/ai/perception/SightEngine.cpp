/*
 * Checks at intervals which registered brains have a character of another side in view, and
 * notifies them. The static functions reach the scene's instance through m_THIS, so brains can
 * register only after HandleCreated. While enabled, a task collects all sightings in LookAround
 * and then raises them one by one.
 */
#include "game/ai/perception/SightEngine.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/records/BasicBrain.h"

#include <algorithm>
#include <cmath>

namespace
{

const engine::Registration<SightEngine> SIGHT_ENGINE("SightEngine");

constexpr float MINIMAL_DISTANCE2 = 4.0f; // nearer characters are seen in any direction
constexpr float MAX_SIGHT_DISTANCE2 = 225.0f;
constexpr float SECONDS_BETWEEN_CHECKS = 0.3f;

} // namespace

void SightEngine::RegisterForSightEvents(BasicBrain& inBrain)
{
	if (m_THIS == nullptr)
	{
		// Menus and small levels have none.
		engine::Log::Information("No SightEngine in the scene for brain " + inBrain.GetID().ToString());
		return;
	}
	std::vector<engine::Ref<BasicBrain>>& brains = m_THIS->m_RegisteredBrains;
	if (std::find(brains.begin(), brains.end(), &inBrain) == brains.end())
	{
		brains.emplace_back(inBrain);
	}
}

void SightEngine::Unregister(BasicBrain& inBrain)
{
	if (m_THIS != nullptr)
	{
		std::erase_if(m_THIS->m_RegisteredBrains,
		              [&](const engine::Ref<BasicBrain>& inEach) { return !inEach || inEach == &inBrain; });
	}
}

void SightEngine::HandleCreated()
{
	m_THIS = this;
}

void SightEngine::HandleEnabled()
{
	// The new ID ends the loop of an earlier task, so that two of them don't keep checking side by
	// side.
	StartTask(HandleSightChecks(++m_TaskID));
}

void SightEngine::HandleDisabled()
{
	++m_TaskID;
}

void SightEngine::HandleDestroyed()
{
	m_THIS = nullptr;
}

engine::Task SightEngine::HandleSightChecks(int inTaskID)
{
	while (inTaskID == m_TaskID)
	{
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
		// Alerted brains unregister themselves. So the list is searched first, and the events are raised afterwards.
		const std::vector<FutureEvent> events = LookAround();
		for (const FutureEvent& event : events)
		{
			// Spreads the notifications over frames: ten sightings take ten frames, and only then
			// does the next wait begin.
			co_await engine::NextFrame();
			// Either brain can be gone by now, since frames have passed since the check.
			if (event.m_FireOnBrain && event.m_WhoBrain)
			{
				event.m_FireOnBrain->Notify(*event.m_WhoBrain, BasicBrain::EventType::SightEngine);
			}
		}
	}
}

std::vector<SightEngine::FutureEvent> SightEngine::LookAround() const
{
	std::vector<FutureEvent> events;
	const TeamAIManager* const manager = TeamAIManager_Component::Instance();
	if (manager == nullptr || m_RegisteredBrains.empty())
	{
		return events;
	}
	std::vector<BasicBrain*> brains;
	for (int side = 0; side < TeamAIDefs::SIDE_COUNT; ++side)
	{
		manager->GetBrains(static_cast<TeamAIDefs::Side>(side), brains);
	}
	for (const engine::Ref<BasicBrain>& observer : m_RegisteredBrains)
	{
		// Brains of team 1 are never alerted by sight, but the others can see them as targets.
		if (!observer || observer->GetID().Side == TeamAIDefs::Side::Team1)
		{
			continue;
		}
		for (BasicBrain* target : brains)
		{
			if (CheckSight(*observer, *target))
			{
				// An observer gets one event for each target in view, so it can be notified
				// several times in a round.
				events.push_back({observer, target});
			}
		}
	}
	return events;
}

bool SightEngine::CheckSight(const BasicBrain& inObserver, const BasicBrain& inTarget)
{
	const engine::SceneObject* const observer = inObserver.Memory().RootTransform.Get();
	const engine::SceneObject* const target = inTarget.Memory().RootTransform.Get();
	return &inObserver != &inTarget && inObserver.GetID().Side != inTarget.GetID().Side && observer != nullptr &&
	       target != nullptr && DoSightCheck(*observer, *target);
}

bool SightEngine::DoSightCheck(const engine::SceneObject& inObserver, const engine::SceneObject& inTarget)
{
	const engine::Vector3 way = inTarget.Position() - inObserver.Position();
	const float distance2 = way.SquaredLength();
	// The early return also keeps a distance of zero away from the division below.
	if (distance2 > MAX_SIGHT_DISTANCE2 || distance2 <= MINIMAL_DISTANCE2)
	{
		return distance2 <= MINIMAL_DISTANCE2;
	}
	// Maps the direction to 1 straight ahead, 0.5 sideways and 0 behind. The squared limit is then
	// 225, 114.5 or 4, so the sight reaches 15, about 10.7 or 2 metres.
	const float ahead = (engine::Dot(way / std::sqrt(distance2), inObserver.Forward()) + 1.0f) * 0.5f;
	return distance2 <= MINIMAL_DISTANCE2 + (MAX_SIGHT_DISTANCE2 - MINIMAL_DISTANCE2) * ahead;
}
