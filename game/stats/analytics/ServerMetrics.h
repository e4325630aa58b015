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

// What only the server sees of a player and analytics wants to know. It goes to that player's client, which reports it
// under his own name; bots have no connection, and nothing is told of them.
class ServerMetrics
{
public:
	using Connection = engine::Connection;
	using Text = std::string;
	using CustomEventTypes = Metrics::CustomEventTypes;

	// To the killer and to the victim, as far as they are players. Nothing when either of them is not known.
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

// Reports on a client what its server has seen.
class MetricsEventListener final : public GlobalEventListener
{
public:
	void OnEvent(MetricsEvent& inEvent) override;
	// Lists of other lengths than the event's are passed over.
	static void HandleMetricsEvent(Metrics::CustomEventTypes inType, const MetricsCommonToken& inToken);
};

// Holds the place of the analytics in scenes.
class MetricsManager final : public engine::Component
{
};
