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

// On the server: turns what happens to the safes into scores.
class ScorePolicy final : public GameModePolicy
{
public:
	using PlayerIds = std::vector<std::string>;

	explicit ScorePolicy(engine::Component& outOwner);
	void Release() override;

	// The police get the points of every safe that they kept shut.
	void RoundEndBonus();

	// --- Further rewards, which no match gives yet: nobody calls these ---
	void DrillStateDrilling(Drill& inDrill);
	void DrillStateJammed(Drill& inDrill);
	void OnScoreTimeChanged(Drill& inDrill);
	void OnVanContentCountChanged(int inCount, Drill::DrillDifficulty inSafe);
	void DeffendedAllSafes();
	void StolenAllLoot();

	// Of a player or a bot that has died.
	static void UpdateStats(engine::SceneObject& inDead, const HitInfo* inHit,
	                        const std::vector<engine::Ref<BasicBrain>>& inAttackers);
	// With a drill's index it goes to the team's score of that safe, with -1 to everybody on that side.
	static void UpdateScore(ScoreDefs::EventType inEvent, MultiplayerDefs::Side inSide, int inDrillIndex);

private:
	void Restart();
	void OnDrillStateChanged(Drill& inDrill);
	static void OnDrillStateFinished(const PlayerIds& inPlayers, ScoreDefs::EventType inEvent, int inDrillIndex);
	static void UpdateClients(ScoreDefs::EventType inEvent, MultiplayerDefs::Side inSide);
	static void UpdateAIs(ScoreDefs::EventType inEvent, MultiplayerDefs::Side inSide);
	static void UpdateStatsByBag(engine::SceneObject& inDead);

	std::vector<engine::Ref<Drill>> m_Drills;
	int m_FinishedCount = 0; // drills, in this round
	int m_BagsCount = 0;
};
