#include "apps/dev/BotMovementStats.h"

#include "apps/dev/BotCombatStats.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/match/bots/GameModeAIManager.h"

#include <algorithm>

namespace
{

using engine::Vector3;

constexpr double STEP = 0.25;           // seconds
constexpr std::size_t PLACE_COUNT = 13; // three seconds

} // namespace

void BotMovementStats::Tally::Add(const Tally& inOther)
{
	TurnsBack += inOther.TurnsBack;
	Seconds += inOther.Seconds;
}

void BotMovementStats::Look()
{
	const double now = engine::Time::Now();
	if (now < m_NextLook)
	{
		return;
	}
	m_NextLook = now + STEP;
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		const HumanMemory* const memory = MemoryOf(*bot);
		Places& places = m_Places[bot];
		if (memory == nullptr)
		{
			places.clear(); // the bot respawns elsewhere
			continue;
		}
		const Vector3 place = RootPositionOf(*memory);
		places.push_back(place);
		if (places.size() > PLACE_COUNT)
		{
			places.pop_front();
		}
		m_Tally.Seconds += STEP;
		if (IsTurnedBack(places))
		{
			++m_Tally.TurnsBack;
			engine::Log::Information(
			    fmt::format("Turned back: {} at {:.1f} {:.1f} {:.1f}", bot->m_Name, place.X, place.Y, place.Z));
			places.clear();
		}
	}
}

// Whether the bot has turned by more than 120 degrees, with at least 1.5 metres walked before and after.
bool BotMovementStats::IsTurnedBack(const Places& inPlaces)
{
	constexpr float SOME_STEPS = 1.5f; // metres
	constexpr float NO_STEP = 4.0f;    // metres: a teleport, as at the beginning of a round
	const auto isJump = [](const Vector3& inA, const Vector3& inB) { return engine::Distance(inA, inB) > NO_STEP; };
	if (std::adjacent_find(inPlaces.begin(), inPlaces.end(), isJump) != inPlaces.end())
	{
		return false;
	}
	return std::any_of(inPlaces.begin(), inPlaces.end(), [&](const Vector3& inTurn) {
		const Vector3 there = inTurn - inPlaces.front();
		const Vector3 back = inPlaces.back() - inTurn;
		return there.Length() > SOME_STEPS && back.Length() > SOME_STEPS &&
		       engine::Dot(there.Normalized(), back.Normalized()) < -0.5f;
	});
}
