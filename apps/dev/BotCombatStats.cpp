#include "apps/dev/BotCombatStats.h"

#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/characters/health/HitInfo.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/GameModeAIManager.h"

#include <algorithm>

using engine::Vector3;

const HumanMemory* MemoryOf(const BotHolder& inBot)
{
	const auto* const brain = inBot.m_AICharacterSceneObject
	                              ? inBot.m_AICharacterSceneObject->GetComponentInChildren<HumanBrain_Component>(true)
	                              : nullptr;
	const HumanBrain* const mind = brain != nullptr ? brain->GetBrainSpecific() : nullptr;
	return mind != nullptr && mind->IsAlive() && mind->HumanMemory().HumanResources != nullptr ? &mind->HumanMemory()
	                                                                                           : nullptr;
}

bool SeesEnemy(const HumanMemory& inMemory, float inFarthest)
{
	std::vector<DistanceInfo> enemies;
	HasEnemyInRange(inMemory, inFarthest, enemies);
	return std::any_of(enemies.begin(), enemies.end(), [&](const DistanceInfo& inEnemy) {
		const engine::SceneObject* const chest = inEnemy.Brain()->Memory().GetShootAtTransform();
		return chest != nullptr && inEnemy.Brain()->IsAlive() &&
		       HasLineOfSight(ChestPositionOf(inMemory), chest->Position(), SIGHT_LAYERS);
	});
}

void BotCombatStats::Tally::Add(const Tally& inOther)
{
	Arrivals += inOther.Arrivals;
	Covered += inOther.Covered;
	Bursts += inOther.Bursts;
	BurstSeconds += inOther.BurstSeconds;
	Retreats += inOther.Retreats;
	RetreatMetres += inOther.RetreatMetres;
	Attacks += inOther.Attacks;
	Answers += inOther.Answers;
	ReloadSeconds += inOther.ReloadSeconds;
	ExposedSeconds += inOther.ExposedSeconds;
	MineDeaths += inOther.MineDeaths;
	MineDeathsOfOwners += inOther.MineDeathsOfOwners;
	MineDeathsOfMates += inOther.MineDeathsOfMates;
}

void BotCombatStats::Look()
{
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		if (const HumanMemory* const memory = MemoryOf(*bot))
		{
			Body& body = m_Bodies[bot->m_AICharacterSceneObject->InstanceId()];
			LookAtCover(*memory, body);
			LookAtFire(*memory, body);
			LookAtRetreat(*memory, body);
			LookAtAnswer(*memory, body);
			LookAtReload(*memory);
		}
	}
}

void BotCombatStats::LookAtCover(const HumanMemory& inMemory, Body& ioBody)
{
	constexpr float ON_PLACE = 0.32f; // metres
	constexpr float GONE = 0.8f;
	constexpr double STAYS = 0.6; // seconds, long enough for two AI ticks
	const double now = engine::Time::Now();
	const Cover* const cover = inMemory.Targets.RecommendedCover.Value().Get();
	const float distance = cover != nullptr ? engine::Distance(cover->Position(), RootPositionOf(inMemory)) : GONE;
	if (cover != ioBody.Place || distance >= GONE)
	{
		ioBody.Place = nullptr;
		ioBody.IsArrivalCounted = ioBody.IsCoverCounted = false;
	}
	if (ioBody.Place == nullptr && distance < ON_PLACE)
	{
		ioBody.Place = cover;
		ioBody.OnPlaceSince = now;
	}
	if (ioBody.Place == nullptr || now - ioBody.OnPlaceSince < STAYS)
	{
		return;
	}
	m_Tally.Arrivals += ioBody.IsArrivalCounted ? 0 : 1;
	ioBody.IsArrivalCounted = true;
	if (!ioBody.IsCoverCounted && inMemory.HumanResources->IsInCover.GetValue())
	{
		ioBody.IsCoverCounted = true;
		++m_Tally.Covered;
	}
}

void BotCombatStats::LookAtFire(const HumanMemory& inMemory, Body& ioBody)
{
	const double now = engine::Time::Now();
	const bool isFiring = inMemory.HumanResources->AttackShoot.GetValue();
	if (isFiring && ioBody.FiringSince < 0.0)
	{
		ioBody.FiringSince = now;
	}
	else if (!isFiring && ioBody.FiringSince >= 0.0)
	{
		++m_Tally.Bursts;
		m_Tally.BurstSeconds += now - ioBody.FiringSince;
		ioBody.FiringSince = -1.0;
	}
}

void BotCombatStats::LookAtRetreat(const HumanMemory& inMemory, Body& ioBody)
{
	constexpr float CLOSE = 3.5f; // metres
	constexpr double LONGEST = 5.0;
	const double now = engine::Time::Now();
	const Vector3 me = RootPositionOf(inMemory);
	const HumanResources& resources = *inMemory.HumanResources;
	const bool isRetreating = resources.IsMovingBack.GetValue() && !resources.IsMovingToCover.GetValue() &&
	                          !resources.IsMovingToTarget.GetValue();
	const HumanMemory* const enemy = TargetHumanOf(inMemory);
	if (ioBody.RetreatingSince < 0.0)
	{
		if (isRetreating && enemy != nullptr && engine::Distance(RootPositionOf(*enemy), me) < CLOSE)
		{
			ioBody.RetreatingSince = now;
			ioBody.RetreatsFrom = RootPositionOf(*enemy);
			ioBody.Farthest = 0.0f;
		}
		return;
	}
	ioBody.Farthest = std::max(ioBody.Farthest, engine::Distance(ioBody.RetreatsFrom, me));
	if (!isRetreating || now - ioBody.RetreatingSince > LONGEST)
	{
		++m_Tally.Retreats;
		m_Tally.RetreatMetres += ioBody.Farthest;
		ioBody.RetreatingSince = -1.0;
	}
}

void BotCombatStats::LookAtAnswer(const HumanMemory& inMemory, Body& ioBody)
{
	constexpr double TIME_TO_TURN = 2.0; // seconds
	constexpr float FARTHEST = 17.0f;    // metres
	const double now = engine::Time::Now();
	const double hurt = inMemory.HumanResources->HurtTimeStamp.GetValue();
	if (hurt > ioBody.HurtSince + TIME_TO_TURN)
	{
		ioBody.HurtSince = hurt;
		ioBody.IsAnswerCounted = false;
	}
	const bool isFiring = inMemory.HumanResources->AttackShoot.GetValue();
	if (!ioBody.IsAnswerCounted && (isFiring || now > ioBody.HurtSince + TIME_TO_TURN))
	{
		ioBody.IsAnswerCounted = true;
		m_Tally.Attacks += isFiring || SeesEnemy(inMemory, FARTHEST) ? 1 : 0;
		m_Tally.Answers += isFiring ? 1 : 0;
	}
}

void BotCombatStats::LookAtReload(const HumanMemory& inMemory)
{
	constexpr float FARTHEST = 25.0f; // metres
	constexpr float STANDS = 1.0f;    // metres a second
	if (!inMemory.HumanResources->IsReloading.GetValue())
	{
		return;
	}
	m_Tally.ReloadSeconds += engine::Time::Delta();
	if (!inMemory.HumanResources->IsInCover.GetValue() && inMemory.CharacterController &&
	    inMemory.CharacterController->Velocity().Length() < STANDS && SeesEnemy(inMemory, FARTHEST))
	{
		m_Tally.ExposedSeconds += engine::Time::Delta();
	}
}

void BotCombatStats::HandleDeath(const BotHolder& inBot, const HitInfo* inHit)
{
	if (inHit == nullptr || inHit->m_WeaponID != WeaponDefs::WeaponID::Tripmine)
	{
		return;
	}
	const BasicBrain* const owner = inHit->m_SourceBrain.Get();
	const bool isOwner = owner != nullptr && GameModeAIManager::GetBot(owner) == &inBot;
	++m_Tally.MineDeaths;
	m_Tally.MineDeathsOfOwners += isOwner ? 1 : 0;
	m_Tally.MineDeathsOfMates += !isOwner && owner != nullptr && owner->Side == inBot.m_Side ? 1 : 0;
}
