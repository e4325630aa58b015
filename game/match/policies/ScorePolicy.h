#pragma once

#include "game/match/heist/Drill.h"
#include "game/match/policies/GameModePolicy.h"

#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}
namespace ScoreDefs
{
enum class EventType;
}
class BasicBrain;
struct HitInfo;

// On the server: gives scores for what happens to the safes.
class ScorePolicy final : public GameModePolicy
{
public:
	using PlayerIds = std::vector<std::string>;

	explicit ScorePolicy(engine::Component& outOwner);
	void Release() override;

	// Gives the police the points of every safe that stayed closed.
	void RoundEndBonus();

	// For a player or bot that has died.
	static void UpdateStats(engine::SceneObject& inDead, const HitInfo* inHit,
	                        const std::vector<engine::Ref<BasicBrain>>& inAttackers);
	// With the index of a drill, adds to the team's score of that safe. With -1, adds to the score of everyone on that
	// side.
	static void UpdateScore(ScoreDefs::EventType inEvent, MultiplayerDefs::Side inSide, int inDrillIndex);

	// --- Not called yet ---
	// Further rewards.
	void DrillStateDrilling(Drill& inDrill);
	void DrillStateJammed(Drill& inDrill);
	void OnScoreTimeChanged(Drill& inDrill);
	void OnVanContentCountChanged(int inCount, Drill::DrillDifficulty inSafe);
	void DeffendedAllSafes();
	void StolenAllLoot();

private:
	void Restart();
	void OnDrillStateChanged(Drill& inDrill);
	static void OnDrillStateFinished(const PlayerIds& inPlayers, ScoreDefs::EventType inEvent, int inDrillIndex);
	static void UpdateClients(ScoreDefs::EventType inEvent, MultiplayerDefs::Side inSide);
	static void UpdateAIs(ScoreDefs::EventType inEvent, MultiplayerDefs::Side inSide);
	static void UpdateStatsByBag(engine::SceneObject& inDead);

	std::vector<engine::Ref<Drill>> m_Drills;
	int m_FinishedCount = 0; // finished drills in this round
	int m_BagsCount = 0;
};
