#pragma once

#include <string>

namespace engine
{
class Connection;
class SceneObject;
} // namespace engine
struct ClassBuild;
struct HitInfo;

// What only the server sees of a player and analytics wants to know. It goes to that player's client, which reports it
// under his own name; bots have no connection, and nothing is told of them. Nothing is sent yet.
class ServerMetrics
{
public:
	using Connection = engine::Connection;
	using Text = std::string;

	// To the killer and to the victim, as far as they are players.
	static void OnKill(const HitInfo* /*inHit*/, engine::SceneObject& /*inVictim*/) {}
	static void PointsEarned(Connection* /*inClient*/, int /*inPoints*/, const Text& /*inOrigin*/) {}
	static void AbilityUsed(Connection* /*inClient*/, const Text& /*inAbility*/, const Text& /*inRoundId*/,
	                        const Text& /*inMatchId*/)
	{
	}
	static void TutorialStep(Connection* /*inClient*/, int /*inStep*/, const Text& /*inName*/) {}

	static void LobbyEnded(Connection* /*inClient*/, const Text& /*inGameMode*/, const Text& /*inReason*/,
	                       float /*inSeconds*/)
	{
	}
	static void PlayerMatch(Connection* /*inClient*/, const Text& /*inFaction*/, const Text& /*inMatchId*/,
	                        const Text& /*inLobbyId*/)
	{
	}
	static void PlayerMatchEnd(Connection* /*inClient*/, const Text& /*inFaction*/, const Text& /*inMatchId*/,
	                           const Text& /*inWinner*/)
	{
	}
	static void PlayerRoundStart(Connection* /*inClient*/, const Text& /*inRoundId*/, const Text& /*inFaction*/,
	                             const Text& /*inMatchId*/, int /*inPlayerCount*/, int /*inPlayerNumber*/,
	                             const ClassBuild& /*inBuild*/)
	{
	}
	static void PlayerRoundEnd(Connection* /*inClient*/, const Text& /*inRoundId*/, const Text& /*inFaction*/,
	                           const Text& /*inMatchId*/, int /*inPlayerCount*/, int /*inPlayerNumber*/,
	                           const Text& /*inWinner*/)
	{
	}
};
