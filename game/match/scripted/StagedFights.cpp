#include "game/match/scripted/StagedFights.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/match/modes/GameManager.h"

#include <limits>

using engine::BodyBone;
using engine::Vector3;

namespace
{

const engine::Registration<StagedFights> STAGED_FIGHTS_REGISTRATION("StagedFights");

struct Duel
{
	HumanGameData* Winner = nullptr;
	HumanGameData* Loser = nullptr;
};

bool CanFight(const HumanGameData& inHuman)
{
	return inHuman.HumanBrain() != nullptr && inHuman.HumanState() != nullptr && !inHuman.HumanState()->IsDeath();
}

// The two enemies that are closest to each other; nobody when one side is down.
Duel FindDuel()
{
	Duel closest;
	float distance = std::numeric_limits<float>::infinity();
	const std::vector<HumanGameData*> humans = engine::FindComponents<HumanGameData>();
	for (HumanGameData* first : humans)
	{
		for (HumanGameData* second : humans)
		{
			const float between = engine::Distance(first->Holder().Position(), second->Holder().Position());
			if (first->MultiplayerSide() != second->MultiplayerSide() && CanFight(*first) && CanFight(*second) &&
			    between < distance)
			{
				distance = between;
				closest = {first, second};
			}
		}
	}
	return engine::Random::Value() < 0.5f ? closest : Duel{closest.Loser, closest.Winner};
}

void Shoot(const Duel& inDuel)
{
	HumanStatus& victim = *inDuel.Loser->HumanState();
	const BodyBone bone = engine::Random::Value() < 0.25f ? BodyBone::Head : BodyBone::Chest;
	BodyPartStatus* part = victim.GetChildBodyBone(bone);
	ObjectStatus& target = part != nullptr ? static_cast<ObjectStatus&>(*part) : victim;
	const Vector3 from = inDuel.Winner->Holder().Position();
	const Vector3 way = (victim.Holder().Position() - from).Normalized();
	HitInfo hit(inDuel.Winner->HumanBrain(), &inDuel.Winner->Holder(), target.Holder().Position(), way, -way,
	            WeaponDefs::WeaponID::M16);
	hit.m_BoneType = bone;
	target.DoDamage(victim.ActualHP() + victim.ActualSP(), DestructionDefs::DamageType::ShotBig, &hit);
}

} // namespace

void StagedFights::HandleStarted()
{
	StartTask(Fight());
}

engine::Task StagedFights::Fight()
{
	while (true)
	{
		co_await engine::Seconds(m_Pause);
		if (!NetworkingUtilities::IsServer() || !GameManager::IsGameRunning())
		{
			continue;
		}
		const Duel duel = FindDuel();
		if (duel.Loser != nullptr)
		{
			Shoot(duel);
		}
	}
}
