/*
 * Adds up two sets of mission counters and works out how long a mission has lasted outside menus.
 * Adding whole `StatisticData` objects goes group by group, and each group's operator hands its
 * fields to the shared `Sum` helper. The mission clock takes no part in the addition.
 */
#include "game/defs/match/MissionStatistic.h"

#include "engine/core/Time.h"

#include <algorithm>

namespace
{

// The fold runs one assignment per member pointer, so `int` and `float` fields can mix in a call.
// A field left out of the list stays at its default without any error, so a new counter needs an
// entry in its group's operator.
template <class Group, class... Values>
Group Sum(const Group& inA, const Group& inB, Values Group::*... inFields)
{
	Group sum;
	((sum.*inFields = inA.*inFields + inB.*inFields), ...);
	return sum;
}

} // namespace

StatisticData::Shooting operator+(const StatisticData::Shooting& inA, const StatisticData::Shooting& inB)
{
	using Group = StatisticData::Shooting;
	return Sum(inA, inB, &Group::ShotsFired, &Group::ShotsHit, &Group::EnemiesKilled, &Group::HeadShots,
	           &Group::EnemiesKilledWithParalyzer, &Group::PistolKills, &Group::ShotgunKills, &Group::MachinegunKills,
	           &Group::MeleeKills, &Group::HiTechKills, &Group::ArcheryKills, &Group::AssistKills, &Group::GorePieces,
	           &Group::FullGorePieces, &Group::FleshReaverKilled, &Group::GoliathKilled, &Group::DroneKilled,
	           &Group::NinjasKilled, &Group::SuperSoldiersKilled, &Group::HornetsKilled);
}

StatisticData::Other operator+(const StatisticData::Other& inA, const StatisticData::Other& inB)
{
	using Group = StatisticData::Other;
	// Operands with a `LockersTotal` of 5 and 7 give 0, not 12.
	return Sum(inA, inB, &Group::MoneyCollected, &Group::MoneyCollectedTotal, &Group::MoneyReward,
	           &Group::CrystalReward, &Group::MoneyLooted, &Group::CrystalsLooted, &Group::LockersLooted,
	           &Group::OrbDestroyed, &Group::OrbTotal, &Group::HealChamberUsed, &Group::PlayTime, &Group::LootCount);
}

StatisticData::Player operator+(const StatisticData::Player& inA, const StatisticData::Player& inB)
{
	using Group = StatisticData::Player;
	return Sum(inA, inB, &Group::DamageReceived, &Group::ExperienceReceived, &Group::DeathCount, &Group::ReviveCount,
	           &Group::TravelDistance, &Group::TravelDistanceCrouch);
}

StatisticData::Shopping operator+(const StatisticData::Shopping& inA, const StatisticData::Shopping& inB)
{
	using Group = StatisticData::Shopping;
	return Sum(inA, inB, &Group::MoneyFromSelling, &Group::MoneySpent, &Group::CrystalsSpent, &Group::CrystalsOnRevive,
	           &Group::CreditsOnRevive, &Group::WeaponsBought, &Group::WeaponUpgradesBought, &Group::WeaponsUpgraded,
	           &Group::AbilitiesUpgraded, &Group::GearBought, &Group::ImplantBought, &Group::CodexBought,
	           &Group::BonusItemBought, &Group::AmmoTotalBought, &Group::CodexInstalled);
}

StatisticData operator+(const StatisticData& inA, const StatisticData& inB)
{
	// The braces fill the members by position, so this order must match their declaration.
	return {inA.m_Shooting + inB.m_Shooting, inA.m_Other + inB.m_Other, inA.m_Player + inB.m_Player,
	        inA.m_Shopping + inB.m_Shopping};
}

MissionStatistic::MissionStatistic() : m_MissionStartTime(engine::Time::Real())
{
}

float MissionStatistic::GetTimeInMission() const
{
	// Start 100, now 160 and 15 s in menus give 45; 70 s in menus would give -10, raised to 0.
	// Narrowing to `float` comes last to keep the precision of the large clock values.
	return static_cast<float>(
	    std::max(engine::Time::Real() - m_MissionStartTime - static_cast<double>(m_TimeInMenu), 0.0));
}
