#include "game/stats/analytics/ServerMetrics.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeMetrics.h"
#include "game/net/schema/ResultEvents.h"
#include "game/stats/feed/PlayerInfo.h"

using Type = Metrics::CustomEventTypes;

namespace
{

const engine::Registration<MetricsEventListener> METRICS_EVENT_LISTENER("MetricsEventListener");

template <class Id>
std::string NameOfItem(Id inId)
{
	return std::string(engine::EnumName(inId));
}

} // namespace

// --- On the server ---

void ServerMetrics::SendMetricsEvent(Connection* inClient, CustomEventTypes inType, std::vector<std::string> inStrings,
                                     std::vector<int> inInts, std::vector<float> inFloats)
{
	if (inClient == nullptr)
	{
		return;
	}
	const auto event = MetricsEvent::Create(inClient);
	event->SetCustomEventType(static_cast<int>(inType));
	event->SetMetricsCommonToken(
	    std::make_shared<MetricsCommonToken>(std::move(inStrings), std::move(inInts), std::move(inFloats)));
	engine::Network::Send(event);
}

void ServerMetrics::OnKill(const std::optional<PlayerInfo>& inKiller, const std::optional<PlayerInfo>& inDead)
{
	if (!inKiller || !inDead || GameManager::CurrentGameMode() == nullptr)
	{
		return;
	}
	const std::string match = GameModeMetrics::MatchID();
	const std::string round = GameModeMetrics::RoundID();
	if (inKiller->IsPlayer() && inKiller->Faction != inDead->Faction)
	{
		Connection* killer = inKiller->NetConnection.Get();
		PlayerKill(killer, inDead->EntityID(), std::to_string(inDead->CharacterLevel),
		           std::to_string(inKiller->CharacterLevel), inKiller->WeaponLevel, inKiller->WeaponID,
		           inDead->WeaponLevel, inDead->WeaponID, inDead->EntityType(), match, round);
		PointsEarned(killer, ScoreDefs::GetScore(ScoreDefs::EventType::Kill), "Kill");
	}
	if (inDead->IsPlayer())
	{
		PlayerDeath(inDead->NetConnection.Get(), inDead->EntityID(), inDead->CharacterLevel, inKiller->EntityType(),
		            inKiller->EntityID(), inKiller->CharacterLevel, inDead->WeaponLevel, inDead->WeaponID,
		            inKiller->WeaponLevel, inKiller->WeaponID, match, round);
	}
}

void ServerMetrics::PlayerKill(Connection* inClient, const Text& inTargetEntityId, const Text& inTargetLevel,
                               const Text& inPlayerLevel, int inWeaponLevel, const Text& inWeaponId,
                               int inTargetWeaponLevel, const Text& inTargetWeaponId, const Text& inEntityType,
                               const Text& inMatchId, const Text& inRoundId)
{
	SendMetricsEvent(inClient, Type::player_kill,
	                 {inTargetEntityId, inTargetLevel, inPlayerLevel, inWeaponId, inTargetWeaponId, inEntityType,
	                  inMatchId, inRoundId},
	                 {inWeaponLevel, inTargetWeaponLevel});
}

void ServerMetrics::PlayerDeath(Connection* inClient, const Text& inVictimEntityId, int inVictimLevel,
                                const Text& inKillerType, const Text& inKillerEntityId, int inKillerLevel,
                                int inVictimWeaponLevel, const Text& inVictimWeaponId, int inKillerWeaponLevel,
                                const Text& inKillerWeaponId, const Text& inMatchId, const Text& inRoundId)
{
	SendMetricsEvent(
	    inClient, Type::player_death,
	    {inVictimEntityId, inKillerType, inKillerEntityId, inVictimWeaponId, inKillerWeaponId, inMatchId, inRoundId},
	    {inVictimLevel, inKillerLevel, inVictimWeaponLevel, inKillerWeaponLevel});
}

void ServerMetrics::PointsEarned(Connection* inClient, int inPoints, const Text& inOrigin)
{
	SendMetricsEvent(inClient, Type::points_earned, {inOrigin}, {}, {static_cast<float>(inPoints)});
}

void ServerMetrics::AbilityUsed(Connection* inClient, const Text& inAbility, const Text& inRoundId,
                                const Text& inMatchId)
{
	SendMetricsEvent(inClient, Type::ability_used, {inAbility, inRoundId, inMatchId});
}

void ServerMetrics::TutorialStep(Connection* inClient, int inStep, const Text& inName)
{
	SendMetricsEvent(inClient, Type::tutorial_step, {inName}, {inStep});
}

void ServerMetrics::LobbyEnded(Connection* inClient, const Text& inGameMode, const Text& inReason, float inSeconds)
{
	SendMetricsEvent(inClient, Type::lobby_ended, {inGameMode, inReason}, {}, {inSeconds});
}

void ServerMetrics::PlayerMatch(Connection* inClient, const Text& inFaction, const Text& inMatchId,
                                const Text& inLobbyId)
{
	SendMetricsEvent(inClient, Type::player_match_start, {inFaction, inMatchId, inLobbyId});
}

void ServerMetrics::PlayerMatchEnd(Connection* inClient, const Text& inFaction, const Text& inMatchId,
                                   const Text& inWinner)
{
	SendMetricsEvent(inClient, Type::player_match_end, {inFaction, inMatchId, inWinner});
}

void ServerMetrics::PlayerRoundStart(Connection* inClient, const Text& inRoundId, const Text& inFaction,
                                     const Text& inMatchId, int inPlayerCount, int inPlayerNumber,
                                     const ClassBuild& inBuild)
{
	SendMetricsEvent(inClient, Type::player_round_start,
	                 {inRoundId, inFaction, inMatchId, NameOfItem(inBuild.PlayerCharacter), NameOfItem(inBuild.MaskID),
	                  NameOfItem(inBuild.AbilityType), NameOfItem(inBuild.ArmorID), NameOfItem(inBuild.PrimaryID),
	                  NameOfItem(inBuild.SecondaryID), NameOfItem(inBuild.ThrowableID)},
	                 {inPlayerCount, inPlayerNumber, inBuild.CharacterLevel(), inBuild.AbilityLevel(),
	                  inBuild.ArmorLevel(), inBuild.PrimaryLevel(), inBuild.SecondaryLevel(),
	                  inBuild.ThrowableLevel()});
}

void ServerMetrics::PlayerRoundEnd(Connection* inClient, const Text& inRoundId, const Text& inFaction,
                                   const Text& inMatchId, int inPlayerCount, int inPlayerNumber, const Text& inWinner)
{
	SendMetricsEvent(inClient, Type::player_round_end, {inRoundId, inFaction, inMatchId, inWinner},
	                 {inPlayerCount, inPlayerNumber});
}

// --- On a client ---

namespace
{

using Strings = std::vector<std::string>;
using Ints = std::vector<int>;
using Floats = std::vector<float>;

// How many values of each type an event has, and the function that reports it.
struct ReceivedMetric
{
	Type What;
	std::size_t Strings;
	std::size_t Ints;
	std::size_t Floats;
	void (*Report)(const ::Strings& inTexts, const ::Ints& inNumbers, const ::Floats& inValues);
};

std::string TokenOf(const std::string& inItem)
{
	return Metrics::GetTokenDataTokenId(inItem);
}

void ReportKill(const Strings& inTexts, const Ints& inNumbers, const Floats&)
{
	const std::string weapon = TokenOf(inTexts[3]);
	const std::string targetWeapon = TokenOf(inTexts[4]);
	if (!weapon.empty() && !targetWeapon.empty())
	{
		Metrics::PlayerKill(inTexts[0], inTexts[1], inTexts[2], inNumbers[0], weapon, inNumbers[1], targetWeapon,
		                    inTexts[5], inTexts[6], inTexts[7]);
	}
}

void ReportRoundStart(const Strings& inTexts, const Ints& inNumbers, const Floats&)
{
	Metrics::PlayerRoundStart(inTexts[0], inTexts[1], inTexts[2], inNumbers[0], inNumbers[1],
	                          {.Character = TokenOf(inTexts[3]),
	                           .CharacterLevel = inNumbers[2],
	                           .Mask = TokenOf(inTexts[4]),
	                           .Ability = TokenOf(inTexts[5]),
	                           .AbilityLevel = inNumbers[3],
	                           .Armor = TokenOf(inTexts[6]),
	                           .ArmorLevel = inNumbers[4],
	                           .Primary = TokenOf(inTexts[7]),
	                           .PrimaryLevel = inNumbers[5],
	                           .Secondary = TokenOf(inTexts[8]),
	                           .SecondaryLevel = inNumbers[6],
	                           .Throw = TokenOf(inTexts[9]),
	                           .ThrowLevel = inNumbers[7]});
}

void ReportDeath(const Strings& inTexts, const Ints& inNumbers, const Floats&)
{
	Metrics::PlayerDeath(inTexts[0], inNumbers[0], inTexts[1], inTexts[2], inNumbers[1], inNumbers[2],
	                     TokenOf(inTexts[3]), inNumbers[3], TokenOf(inTexts[4]), inTexts[5], inTexts[6]);
}

constexpr ReceivedMetric RECEIVED_METRICS[] = {
    {Type::player_kill, 8, 2, 0, ReportKill},
    {Type::lobby_ended, 2, 0, 1,
     [](const Strings& s, const Ints&, const Floats& f) { Metrics::LobbyEnded(s[0], s[1], f[0]); }},
    {Type::player_round_start, 10, 8, 0, ReportRoundStart},
    {Type::player_round_end, 4, 2, 0,
     [](const Strings& s, const Ints& i, const Floats&) {
	     Metrics::PlayerRoundEnd(s[0], s[1], s[2], i[0], i[1], s[3]);
     }},
    {Type::ability_used, 3, 0, 0,
     [](const Strings& s, const Ints&, const Floats&) { Metrics::AbilityUsed(s[0], s[1], s[2]); }},
    {Type::player_match_start, 3, 0, 0,
     [](const Strings& s, const Ints&, const Floats&) { Metrics::PlayerMatch(s[0], s[1], s[2]); }},
    {Type::player_match_end, 3, 0, 0,
     [](const Strings& s, const Ints&, const Floats&) { Metrics::PlayerMatchEnd(s[0], s[1], s[2]); }},
    {Type::points_earned, 1, 0, 1,
     [](const Strings& s, const Ints&, const Floats& f) { Metrics::PointsEarned(f[0], s[0]); }},
    {Type::tutorial_step, 1, 1, 0,
     [](const Strings& s, const Ints& i, const Floats&) { Metrics::TutorialStep(i[0], s[0]); }},
    {Type::player_death, 7, 4, 0, ReportDeath},
};

} // namespace

void MetricsEventListener::OnEvent(MetricsEvent& inEvent)
{
	const engine::TokenHandle handle = inEvent.MetricsCommonToken();
	if (const auto* token = dynamic_cast<const MetricsCommonToken*>(handle.get()))
	{
		HandleMetricsEvent(static_cast<Metrics::CustomEventTypes>(inEvent.CustomEventType()), *token);
	}
}

void MetricsEventListener::HandleMetricsEvent(Metrics::CustomEventTypes inType, const MetricsCommonToken& inToken)
{
	for (const ReceivedMetric& metric : RECEIVED_METRICS)
	{
		if (metric.What == inType && inToken.m_StringList.size() == metric.Strings &&
		    inToken.m_IntList.size() == metric.Ints && inToken.m_FloatList.size() == metric.Floats)
		{
			metric.Report(inToken.m_StringList, inToken.m_IntList, inToken.m_FloatList);
		}
	}
}
