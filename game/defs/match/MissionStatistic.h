/*
 * Holds a player's counters in four groups that start at zero and can be added singly or as a
 * whole. `MissionStatistic` inherits them and adds a clock that starts on construction. Since the
 * operators take the base type, adding two missions gives a plain `StatisticData` without a clock.
 */
#pragma once

// Counters of what one player did in a mission.
struct StatisticData
{
	struct Shooting
	{
		int ShotsFired = 0;
		int ShotsHit = 0;
		int EnemiesKilled = 0;
		int HeadShots = 0;
		int EnemiesKilledWithParalyzer = 0;
		int PistolKills = 0;
		int ShotgunKills = 0;
		int MachinegunKills = 0;
		int MeleeKills = 0;
		int HiTechKills = 0;
		int ArcheryKills = 0;
		int AssistKills = 0;
		int GorePieces = 0;
		int FullGorePieces = 0;
		int FleshReaverKilled = 0;
		int GoliathKilled = 0;
		int DroneKilled = 0;
		int NinjasKilled = 0;
		int SuperSoldiersKilled = 0;
		int HornetsKilled = 0;
	};
	struct Other
	{
		int MoneyCollected = 0;
		int MoneyCollectedTotal = 0;
		int MoneyReward = 0;
		int CrystalReward = 0;
		int MoneyLooted = 0;
		int CrystalsLooted = 0;
		int LockersLooted = 0;
		int LockersTotal = 0;
		int TabletsCollected = 0;
		int TabletsTotal = 0;
		int OrbDestroyed = 0;
		int OrbTotal = 0;
		int HealChamberUsed = 0;
		// Summed as `float`, unlike the counters around it.
		float PlayTime = 0.0f;
		int LootCount = 0;
	};
	struct Player
	{
		float DamageReceived = 0.0f;
		int ExperienceReceived = 0;
		int DeathCount = 0;
		int ReviveCount = 0;
		float TravelDistance = 0.0f;
		float TravelDistanceCrouch = 0.0f;
	};
	struct Shopping
	{
		int MoneyFromSelling = 0;
		int MoneySpent = 0;
		int CrystalsSpent = 0;
		int CrystalsOnRevive = 0;
		int CreditsOnRevive = 0;
		int WeaponsBought = 0;
		int WeaponUpgradesBought = 0;
		int WeaponsUpgraded = 0;
		int AbilitiesUpgraded = 0;
		int GearBought = 0;
		int ImplantBought = 0;
		int CodexBought = 0;
		int BonusItemBought = 0;
		int AmmoTotalBought = 0;
		int CodexInstalled = 0;
	};

	// `operator+` initializes these by position, so reordering them means changing it too.
	Shooting m_Shooting;
	Other m_Other;
	Player m_Player;
	Shopping m_Shopping;
};

StatisticData::Shooting operator+(const StatisticData::Shooting& inA, const StatisticData::Shooting& inB);
// `LockersTotal` and both tablet counters aren't added up: they belong to a single mission.
StatisticData::Other operator+(const StatisticData::Other& inA, const StatisticData::Other& inB);
StatisticData::Player operator+(const StatisticData::Player& inA, const StatisticData::Player& inB);
StatisticData::Shopping operator+(const StatisticData::Shopping& inA, const StatisticData::Shopping& inB);
StatisticData operator+(const StatisticData& inA, const StatisticData& inB);

// Counters of the current mission, with its clock: real time minus the time in menus.
class MissionStatistic : public StatisticData
{
public:
	// Starts the clock at once, so create the object when the mission begins or set the start time
	// afterwards.
	MissionStatistic();

	// --- Not called yet ---
	double MissionStartTime() const { return m_MissionStartTime; }
	// Expects a value of the `engine::Time::Real()` clock, as `GetTimeInMission` subtracts it from
	// that. A start in the future yields 0.
	void SetMissionStartTime(double inTime) { m_MissionStartTime = inTime; }
	float TimeInMenu() const { return m_TimeInMenu; }
	// Replaces the total instead of adding to it: 10 and then 5 leaves 5.
	void SetTimeInMenu(float inSeconds) { m_TimeInMenu = inSeconds; }
	// Never below 0.
	float GetTimeInMission() const;

private:
	// A `double`, because a `float` gets coarser as the clock grows: near 100,000 s its steps are
	// already 1/128 s.
	double m_MissionStartTime;
	float m_TimeInMenu = 0.0f;
};
