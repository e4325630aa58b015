#pragma once

#include "game/backend/services/Metrics.h"
#include "game/net/schema/EventListeners.h"
#include "game/stats/analytics/MetricsCommonToken.h"

#include <optional>
#include <string>
#include <vector>

namespace engine
{
class Connection;
} // namespace engine
class PlayerInfo;
struct ClassBuild;

// Analytics events that only the server can observe. It sends them to the player's client, which reports them for the
// player's account. Nothing is sent for bots, which have no connection.
class ServerMetrics
{
public:
	using Connection = engine::Connection;
	using Text = std::string;
	using CustomEventTypes = Metrics::CustomEventTypes;

	// Sends the event to the killer and the victim, if they are players. Does nothing if either of them is unknown.
	static void OnKill(const std::optional<PlayerInfo>& inKiller, const std::optional<PlayerInfo>& inDead);

	static void PlayerKill(Connection* inClient, const Text& inTargetEntityId, const Text& inTargetLevel,
	                       const Text& inPlayerLevel, int inWeaponLevel, const Text& inWeaponId,
	                       int inTargetWeaponLevel, const Text& inTargetWeaponId, const Text& inEntityType,
	                       const Text& inMatchId, const Text& inRoundId);
	static void PlayerDeath(Connection* inClient, const Text& inVictimEntityId, int inVictimLevel,
	                        const Text& inKillerType, const Text& inKillerEntityId, int inKillerLevel,
	                        int inVictimWeaponLevel, const Text& inVictimWeaponId, int inKillerWeaponLevel,
	                        const Text& inKillerWeaponId, const Text& inMatchId, const Text& inRoundId);
	static void PointsEarned(Connection* inClient, int inPoints, const Text& inOrigin);
	static void AbilityUsed(Connection* inClient, const Text& inAbility, const Text& inRoundId, const Text& inMatchId);
	static void TutorialStep(Connection* inClient, int inStep, const Text& inName);
	static void LobbyEnded(Connection* inClient, const Text& inGameMode, const Text& inReason, float inSeconds);
	static void PlayerMatch(Connection* inClient, const Text& inFaction, const Text& inMatchId, const Text& inLobbyId);
	static void PlayerMatchEnd(Connection* inClient, const Text& inFaction, const Text& inMatchId,
	                           const Text& inWinner);
	static void PlayerRoundStart(Connection* inClient, const Text& inRoundId, const Text& inFaction,
	                             const Text& inMatchId, int inPlayerCount, int inPlayerNumber,
	                             const ClassBuild& inBuild);
	static void PlayerRoundEnd(Connection* inClient, const Text& inRoundId, const Text& inFaction,
	                           const Text& inMatchId, int inPlayerCount, int inPlayerNumber, const Text& inWinner);

	static void SendMetricsEvent(Connection* inClient, CustomEventTypes inType, std::vector<std::string> inStrings,
	                             std::vector<int> inInts = {}, std::vector<float> inFloats = {});
};

// On a client: reports the events received from the server.
class MetricsEventListener final : public GlobalEventListener
{
public:
	void OnEvent(MetricsEvent& inEvent) override;
	// Ignores events whose lists have the wrong length.
	static void HandleMetricsEvent(Metrics::CustomEventTypes inType, const MetricsCommonToken& inToken);
};
