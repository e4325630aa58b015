#pragma once

#include "engine/core/SceneObject.h"

#include <map>

class Cover;
class HumanMemory;
struct BotHolder;
struct HitInfo;

// Watches how the bots of a match fight: whether they use a cover that they have reached, how long they fire, whether
// they shoot back, how far they get away from somebody close, and whom their mines kill.
class BotCombatStats
{
public:
	struct Tally
	{
		int Arrivals = 0; // on a cover, and stayed there
		int Covered = 0;  // and knew it
		int Bursts = 0;
		double BurstSeconds = 0.0;
		int Retreats = 0; // from somebody at three metres
		double RetreatMetres = 0.0;
		int Attacks = 0; // on those who live on and see somebody
		int Answers = 0; // by fire
		double ReloadSeconds = 0.0;
		double ExposedSeconds = 0.0; // of them, standing in the open before an enemy's eyes
		int MineDeaths = 0;
		int MineDeathsOfOwners = 0;
		int MineDeathsOfMates = 0;

		void Add(const Tally& inOther);
		double MeanBurst() const { return Bursts > 0 ? BurstSeconds / Bursts : 0.0; }
		double ExposedShare() const { return ReloadSeconds > 0.0 ? ExposedSeconds / ReloadSeconds : 0.0; }
		double MeanRetreat() const { return Retreats > 0 ? RetreatMetres / Retreats : 0.0; }
	};

	// Each frame, while a round is played.
	void Look();
	void HandleDeath(const BotHolder& inBot, const HitInfo* inHit);
	const Tally& Result() const { return m_Tally; }

private:
	struct Body
	{
		const Cover* Place = nullptr; // on which it stands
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

// Of a bot whose character lives, or none.
const HumanMemory* MemoryOf(const BotHolder& inBot);
// One who lives, so many metres away at most.
bool SeesEnemy(const HumanMemory& inMemory, float inFarthest);
