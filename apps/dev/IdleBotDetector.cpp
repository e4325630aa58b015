/*
 * Watches the bots of a running match, and counts and logs those that waste time. About once a
 * second, Look passes each bot that has a memory to LookAt, which compares it with the record kept
 * for its scene object. Three conditions, built from the small predicates at the top, each run
 * their own timer there. A condition that holds at every look for long enough adds one to the
 * tally and writes a log line with the bot's state.
 */
#include "apps/dev/IdleBotDetector.h"

#include "apps/dev/BotCombatStats.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai/controllers/AIController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/memory/HumanResourceList.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/ai/nodes/objectives/SafeNodes.h"
#include "game/match/bots/GameModeAIManager.h"

#include <algorithm>

namespace
{

using engine::Vector3;

bool IsAt(const HumanMemory& inMemory, const Drill& inDrill)
{
	// Guards may stand further off: a bot 4 m from the drill is at it while guarding, but not
	// while operating it.
	const float reach = inMemory.HumanResources->IsGuardingSafe.GetValue() ? 6.0f : 2.5f; // metres
	return AISafeHelper::DistanceTo(inMemory, inDrill) < reach;
}

// Whether the bot is at a drill in use, to operate or guard it.
bool IsAtDrill(const HumanMemory& inMemory)
{
	const std::vector<Drill*> drills = AISafeHelper::DrillsInUse();
	return std::any_of(drills.begin(), drills.end(), [&](const Drill* inDrill) {
		return inDrill->State() != Drill::DrillState::Finished && IsAt(inMemory, *inDrill);
	});
}

// Whether an enemy is in sight or close, or has just shot at the bot.
bool IsFighting(const HumanMemory& inMemory)
{
	constexpr float BREAK_OFF_DISTANCE = 14.0f; // metres
	constexpr float SIGHT = 25.0f;
	const HumanMemory* const enemy = TargetHumanOf(inMemory);
	return SeesEnemy(inMemory, SIGHT) || AIUtils::IsUnderFire(*inMemory.HumanResources) ||
	       (enemy != nullptr &&
	        engine::Distance(RootPositionOf(*enemy), RootPositionOf(inMemory)) < BREAK_OFF_DISTANCE);
}

// Narrower than IsFighting: being shot at, or having an enemy near but out of sight, is no reason
// to stand still.
bool HasReasonToStand(const HumanMemory& inMemory)
{
	constexpr float SIGHT = 25.0f; // metres
	return inMemory.HumanResources->IsInCover.GetValue() || IsAtDrill(inMemory) || SeesEnemy(inMemory, SIGHT);
}

bool IsAtWrongSafe(const HumanMemory& inMemory)
{
	const Drill* const drill = AISafeHelper::RecommendedDrillOf(inMemory);
	return drill != nullptr && IsAt(inMemory, *drill) &&
	       !DesireDrillSafe::ShouldDrill(AISafeHelper::SideOf(inMemory), *drill) &&
	       AISafeHelper::IsSomeOtherDrillMoreInteresting(inMemory, *drill) && !IsFighting(inMemory);
}

// Compares the destination with the drill's position, because a bot may still have a lost drill
// recommended while it already walks elsewhere. Bots that have arrived are left out.
bool GoesToLostSafe(const HumanMemory& inMemory)
{
	constexpr float THERE = 0.5f; // metres
	const Drill* const drill = AISafeHelper::RecommendedDrillOf(inMemory);
	return drill != nullptr && drill->IsOutOfPlay() && !IsAt(inMemory, *drill) &&
	       engine::Distance(inMemory.HumanResources->MovePosition.GetValue(), drill->Holder().Position()) < THERE;
}

// Overload resolution picks this one for real bools only. For other types, such as an int, the
// template below matches better than a conversion to bool, so a number 1 isn't listed as a flag.
bool IsTrue(bool inValue)
{
	return inValue;
}

template <class Value>
bool IsTrue(const Value&)
{
	return false; // not a bool
}

// For the log: the bot's destination, the state of each safe (its own in brackets) and all blackboard flags that are
// true.
std::string Describe(const HumanMemory& inMemory)
{
	const HumanResources& resources = *inMemory.HumanResources;
	const Vector3 way = resources.MovePosition.GetValue();
	std::string text = fmt::format("destination {:.1f} {:.1f} {:.1f},", way.X, way.Y, way.Z);
	for (const engine::Ref<Drill>& drill : AISafeHelper::ChosenDrills())
	{
		const std::string state(engine::EnumName(drill->State()));
		text += drill == AISafeHelper::RecommendedDrillOf(inMemory) ? " (" + state + ")" : " " + state;
	}
// Expands to one statement for each blackboard entry. The same macro is passed for all four
// parameters, so that the type of the value alone decides what is listed.
#define NAME_IF_TRUE(Type, Name, ...) text += IsTrue(resources.Name.GetValue()) ? " " #Name : "";
	HUMAN_RESOURCES(NAME_IF_TRUE, NAME_IF_TRUE, NAME_IF_TRUE, NAME_IF_TRUE)
#undef NAME_IF_TRUE
	return text;
}

} // namespace

// A new counter in Tally must be added here too, or it is lost when tallies are summed.
void IdleBotDetector::Tally::Add(const Tally& inOther)
{
	Idle += inOther.Idle;
	AtWrongSafes += inOther.AtWrongSafes;
	ToLostSafes += inOther.ToLostSafes;
}

void IdleBotDetector::Look()
{
	const double now = engine::Time::Now();
	if (now < m_NextLook)
	{
		return;
	}
	// Counts from now rather than from the planned time, so a long pause leads to one look and not
	// to several in a row.
	m_NextLook = now + 1.0;
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		if (const HumanMemory* const memory = MemoryOf(*bot))
		{
			LookAt(*bot, *memory, m_Bodies[bot->m_AICharacterSceneObject->InstanceId()]);
		}
	}
}

void IdleBotDetector::LookAt(const BotHolder& inBot, const HumanMemory& inMemory, Body& ioBody)
{
	constexpr float SAME_SPOT = 0.5f; // metres
	const double now = engine::Time::Now();
	const Vector3 place = inBot.m_AICharacterSceneObject->Position();
	// Counts each unbroken stretch once. With a limit of 10 s, a bot idle from 20 to 45 s is
	// counted at about 30 s and not again; the first look at which the condition is false restarts
	// the timer and allows a new count.
	const auto count = [&](const char* inWhat, bool inIsSo, double inTooLong, Waste& ioWaste, int& outCount) {
		if (!inIsSo)
		{
			ioWaste = {now};
		}
		else if (!ioWaste.IsCounted && now - ioWaste.Since >= inTooLong)
		{
			ioWaste.IsCounted = true;
			++outCount;
			engine::Log::Information(fmt::format("{}: {} at {:.1f} {:.1f} {:.1f}, {}", inWhat, inBot.m_Name, place.X,
			                                     place.Y, place.Z, Describe(inMemory)));
		}
	};
	// Dead bots are skipped, so a gap means a respawn: start again.
	if (now - ioBody.SeenAt > 1.5)
	{
		// One missed look already makes a gap of 2 s. Without the restart, the time since the last
		// look would be added to the old timers.
		ioBody = {.Place = place, .Idle = {now}, .AtWrongSafe = {now}, .ToLostSafe = {now}};
	}
	ioBody.SeenAt = now;
	const bool isStanding = engine::Distance(place, ioBody.Place) <= SAME_SPOT;
	// The reference place moves only when the bot has left it by more than 0.5 m. A bot creeping
	// 0.3 m per look is thus seen to move at the second look, at 0.6 m; comparing with the
	// previous look would call it standing.
	ioBody.Place = isStanding ? ioBody.Place : place;
	// Cover, a drill or a visible enemy restarts the 10 s, so time spent there doesn't count
	// towards idling afterwards.
	count("Idle", isStanding && !HasReasonToStand(inMemory), 10.0, ioBody.Idle, m_Tally.Idle);
	count("Idle at the wrong safe", isStanding && IsAtWrongSafe(inMemory), 2.0, ioBody.AtWrongSafe,
	      m_Tally.AtWrongSafes);
	// Must last for 2 s, because extra time may have just begun.
	count("Goes to a lost safe", GoesToLostSafe(inMemory), 2.0, ioBody.ToLostSafe, m_Tally.ToLostSafes);
}
