#pragma once

#include "engine/core/SceneObject.h"

#include <map>

class Cover;
class HumanMemory;
struct BotHolder;
struct HitInfo;

// Statistics on how bots fight in a match: use of cover, burst lengths, return fire, retreats from close enemies,
// reloads in the open, and kills by their mines.
class BotCombatStats
{
public:
	struct Tally
	{
		int Arrivals = 0; // reached a cover and stayed there
		int Covered = 0;  // of these, bots that took cover
		int Bursts = 0;
		double BurstSeconds = 0.0;
		int Retreats = 0; // from an enemy within 3.5 metres
		double RetreatMetres = 0.0;
		int Attacks = 0; // hits on bots that could shoot back
		int Answers = 0; // of these, bots that shot back
		double ReloadSeconds = 0.0;
		double ExposedSeconds = 0.0; // of these, standing in the open in enemy sight
		int MineDeaths = 0;
		int MineDeathsOfOwners = 0;
		int MineDeathsOfMates = 0;

		void Add(const Tally& inOther);
		double MeanBurst() const { return Bursts > 0 ? BurstSeconds / Bursts : 0.0; }
		double ExposedShare() const { return ReloadSeconds > 0.0 ? ExposedSeconds / ReloadSeconds : 0.0; }
		double MeanRetreat() const { return Retreats > 0 ? RetreatMetres / Retreats : 0.0; }
	};

	// Call it each frame while a round is played.
	void Look();
	void HandleDeath(const BotHolder& inBot, const HitInfo* inHit);
	const Tally& Result() const { return m_Tally; }

private:
	struct Body
	{
		const Cover* Place = nullptr; // the cover that the bot has reached
		double OnPlaceSince = 0.0;
		bool IsArrivalCounted = false;
		bool IsCoverCounted = false;
		double FiringSince = -1.0;
		double RetreatingSince = -1.0;
		engine::Vector3 RetreatsFrom; // where the enemy stood
		float Farthest = 0.0f;
		double HurtSince = 0.0;
		bool IsAnswerCounted = true;
	};

	void LookAtCover(const HumanMemory& inMemory, Body& ioBody);
	void LookAtFire(const HumanMemory& inMemory, Body& ioBody);
	void LookAtRetreat(const HumanMemory& inMemory, Body& ioBody);
	void LookAtAnswer(const HumanMemory& inMemory, Body& ioBody);
	void LookAtReload(const HumanMemory& inMemory);

	std::map<int, Body> m_Bodies;
	Tally m_Tally;
};

// Returns nullptr unless the bot's character is alive.
const HumanMemory* MemoryOf(const BotHolder& inBot);
// Whether the bot has a line of sight to a living enemy within inFarthest metres.
bool SeesEnemy(const HumanMemory& inMemory, float inFarthest);
