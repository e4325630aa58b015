#include "game/ai/framework/TeamAI_Soldiers.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/ai/cover/Cover.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/memory/HumanResources.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/fx/audio/SoldierAudioManager.h"

#include <algorithm>

namespace
{

// Lowers the value of a target for each bot that has it already.
constexpr float LOWER_DESIRABILITY_MULTIPLIER = 0.5f;
// Raises the value of a bot's current target. Otherwise the bot would turn back and forth between two enemies at the
// same distance.
constexpr float KEPT_TARGET_MULTIPLIER = 1.5f;
constexpr double NEXT_TARGET_LOST_CHECK_DURATION = 15.0;
constexpr float TARGET_REAL_VS_LAST_SEEN_DISTANCE2 = 25.0f;
constexpr float MINIMAL_DISTANCE2_TO_THROW_GRENADE = 49.0f;
constexpr float MAXIMAL_DISTANCE2_TO_THROW_GRENADE = 225.0f;
constexpr float HEALTHY_SHARE = 0.3f;

using Category = HumanAudioHolder::Category;
using enum WeaponDefs::WeaponTypeCategory;

engine::Vector3 PlaceOf(const BasicBrain& inBrain)
{
	const engine::SceneObject* const root = inBrain.Memory().RootTransform.Get();
	return root != nullptr ? root->Position() : engine::Vector3::Zero();
}

float ComputeDesirabilityByDistance2(float inDistance2)
{
	return 10000.0f / (inDistance2 + 50.0f);
}

float ComputeDesirabilityByDamage(int inDamage)
{
	return 2.0f * static_cast<float>(inDamage);
}

bool IsHealthy(const HumanBrain& inBrain)
{
	const ObjectStatus* const status = inBrain.HumanMemory().ObjectStatus.Get();
	return status != nullptr && status->ActualHP() > status->MaximumHP() * HEALTHY_SHARE;
}

bool HasShortRangeWeapon(const HumanBrain& inBrain)
{
	const auto category = WeaponDefs::GetWeaponTypeCategory(inBrain.HumanMemory().Status.WeaponID);
	return category == Pistol || category == Revolver || category == Shotgun;
}

bool CanSpeak(const HumanBrain& inBrain)
{
	const HumanMemory& memory = inBrain.HumanMemory();
	return inBrain.IsAlive() && !memory.Script.ScriptOverride && !memory.Status.IsInIdle;
}

bool CanShootFromCover(const HumanMemory& inMemory)
{
	const auto& covers = inMemory.Targets.RecommendedCoverData;
	return covers != nullptr && std::any_of(covers->begin(), covers->end(),
	                                        [](const CoverData& inData) { return inData.m_ShootFlags >= 1; });
}

} // namespace

TeamAI_Soldiers::TeamAI_Soldiers(TeamAIDefs::Side inSide, TeamAIManager& inManager, engine::Component& inOwner,
                                 bool inSetupPusher)
    : m_Side(inSide), m_TeamAIManager(inManager), m_Owner(inOwner), m_SetupPusher(inSetupPusher),
      m_TeamMemory(std::make_shared<::TeamMemory>())
{
}

TeamAI_Soldiers::~TeamAI_Soldiers() = default;

void TeamAI_Soldiers::Tick(const Brains& inBrains, float)
{
	if (inBrains.empty())
	{
		m_PreviousEnemiesCount = m_PreviousFriendsCount = 0;
		return;
	}
	m_CachedBrains.clear();
	m_TeamAIManager.GetMyEnemies(m_Side, m_CachedBrains);
	HandleCounts(static_cast<int>(m_CachedBrains.size()), inBrains);
	CreateCombinations(inBrains, m_CachedBrains);
	if (m_CombinationCache.empty())
	{
		ClearTargets(inBrains);
		return;
	}
	ComputeDesirability();
	DistributeTargets();
	if (m_SetupPusher)
	{
		m_LastPusher = SetPusher(inBrains, m_LastPusher.Get());
	}
	HandleTargetLost(inBrains);
	HandleSearchingArea(inBrains);
}

void TeamAI_Soldiers::CreateCombinations(const Brains& inBrains, const std::vector<BasicBrain*>& inEnemies)
{
	m_CombinationCache.clear();
	for (HumanBrain* source : inBrains)
	{
		for (BasicBrain* target : inEnemies)
		{
			if (!source->HumanMemory().Status.IsInIdle)
			{
				m_CombinationCache.push_back({source, target, 0.0f});
			}
		}
	}
}

void TeamAI_Soldiers::ComputeDesirability()
{
	for (BrainDesirabilityInfo& pair : m_CombinationCache)
	{
		// Mines keep the value 0: they are only targets if there are no other enemies.
		if (pair.m_HumanBrainTarget->Type != GameDefs::EnemyType::TripMine)
		{
			const float distance2 =
			    (PlaceOf(*pair.m_HumanBrainSource) - PlaceOf(*pair.m_HumanBrainTarget)).SquaredLength();
			const int damage =
			    HumanMemory::Status::GetDamageTakenFrom(*pair.m_HumanBrainSource, *pair.m_HumanBrainTarget);
			const bool isKept =
			    pair.m_HumanBrainSource->HumanMemory().Targets.RecommendedTarget == pair.m_HumanBrainTarget;
			pair.m_Desirability = (ComputeDesirabilityByDistance2(distance2) + ComputeDesirabilityByDamage(damage)) *
			                      (isKept ? KEPT_TARGET_MULTIPLIER : 1.0f);
		}
	}
}

void TeamAI_Soldiers::DistributeTargets()
{
	while (!m_CombinationCache.empty())
	{
		const BrainDesirabilityInfo best =
		    *std::max_element(m_CombinationCache.begin(), m_CombinationCache.end(),
		                      [](const auto& inA, const auto& inB) { return inA.m_Desirability < inB.m_Desirability; });
		HumanMemory& memory = best.m_HumanBrainSource->HumanMemory();
		const bool isThrowing = memory.HumanResources != nullptr && memory.HumanResources->IsThrowingGrenade.GetValue();
		if (!isThrowing)
		{
			memory.Targets.RecommendedTarget = best.m_HumanBrainTarget;
			memory.Targets.RecommendedTargetDesirability = best.m_Desirability;
		}
		std::erase_if(m_CombinationCache,
		              [&](const auto& inPair) { return inPair.m_HumanBrainSource == best.m_HumanBrainSource; });
		for (BrainDesirabilityInfo& pair : m_CombinationCache)
		{
			if (pair.m_HumanBrainTarget == best.m_HumanBrainTarget)
			{
				pair.m_Desirability *= LOWER_DESIRABILITY_MULTIPLIER;
			}
		}
	}
}

void TeamAI_Soldiers::ClearTargets(const Brains& inBrains)
{
	for (HumanBrain* brain : inBrains)
	{
		auto& targets = brain->HumanMemory().Targets;
		targets.RecommendedTarget = nullptr;
		targets.SetRecommendedMovePosition({});
		targets.RecommendedTargetDesirability = 0.0f;
	}
}

HumanBrain* TeamAI_Soldiers::SetPusher(const Brains& inBrains, HumanBrain* inLastPusher)
{
	if (inBrains.empty() || (inLastPusher != nullptr && IsHealthy(*inLastPusher)))
	{
		return inBrains.empty() ? nullptr : inLastPusher;
	}
	HumanBrain* chosen = nullptr;
	for (HumanBrain* brain : inBrains)
	{
		if (IsHealthy(*brain) && (chosen == nullptr || HasShortRangeWeapon(*brain)))
		{
			chosen = brain;
			if (HasShortRangeWeapon(*brain))
			{
				break;
			}
		}
	}
	chosen = chosen != nullptr ? chosen : inBrains.front();
	for (HumanBrain* brain : inBrains)
	{
		brain->HumanMemory().Targets.IsPusher.SetValue(brain == chosen);
	}
	return chosen;
}

void TeamAI_Soldiers::HandleTargetLost(const Brains& inBrains)
{
	std::optional<TargetPosition>& last = m_LastRecommendedTargetPosition;
	if (last && (!last->m_Brain || !last->m_Brain->IsActive()))
	{
		last.reset();
	}
	if (last && engine::Time::Now() < last->m_NextCheckTimeStamp)
	{
		return;
	}
	if (CanShootSomebody(inBrains))
	{
		InvalidateLastRecommendedTargetPosition();
		return;
	}
	bool areAllLost = true;
	if (const std::optional<TargetPosition> found = FindWhoCanShootAtLastPosition(inBrains, areAllLost))
	{
		found->m_Brain->HumanMemory().Targets.RecommendedTargetPosition = found->m_Position;
		last = found;
		return;
	}
	if (areAllLost && !m_TeamMemory->m_AllTargetsLost)
	{
		m_TeamMemory->m_AllTargetsLost = true;
		PlayOnRandomBrain(Category::TargetLost, 0.5f, inBrains);
	}
	InvalidateLastRecommendedTargetPosition();
}

bool TeamAI_Soldiers::CanShootSomebody(const Brains& inBrains)
{
	return std::any_of(inBrains.begin(), inBrains.end(), [](const HumanBrain* inBrain) {
		const HumanMemory& memory = inBrain->HumanMemory();
		return memory.HumanResources != nullptr &&
		       (!memory.HumanResources->IsInCover.GetValue() || CanShootFromCover(memory));
	});
}

std::optional<TeamAI_Soldiers::TargetPosition> TeamAI_Soldiers::FindWhoCanShootAtLastPosition(const Brains& inBrains,
                                                                                              bool& outAreAllLost)
{
	outAreAllLost = true;
	for (HumanBrain* brain : inBrains)
	{
		const HumanMemory& memory = brain->HumanMemory();
		if (memory.Targets.RecommendedCoverData == nullptr || !memory.ChestTransform)
		{
			continue;
		}
		for (const CoverData& entry : *memory.Targets.RecommendedCoverData)
		{
			if (!entry.m_Brain)
			{
				continue;
			}
			const engine::Vector3 lastSeen = entry.m_Brain->Memory().LastSeenPosition;
			const engine::Vector3 place = PlaceOf(*entry.m_Brain);
			if (lastSeen == engine::Vector3::Zero())
			{
				outAreAllLost = false;
				continue;
			}
			if ((place - lastSeen).SquaredLength() > TARGET_REAL_VS_LAST_SEEN_DISTANCE2)
			{
				continue;
			}
			outAreAllLost = false;
			const float distance2 = (memory.ChestTransform->Position() - place).SquaredLength();
			if (distance2 >= MINIMAL_DISTANCE2_TO_THROW_GRENADE && distance2 <= MAXIMAL_DISTANCE2_TO_THROW_GRENADE &&
			    Cover::CanShootAt(entry.m_Cover.Get(), lastSeen) > 0)
			{
				return TargetPosition{brain, lastSeen, engine::Time::Now() + NEXT_TARGET_LOST_CHECK_DURATION};
			}
		}
	}
	return std::nullopt;
}

void TeamAI_Soldiers::InvalidateLastRecommendedTargetPosition()
{
	if (m_LastRecommendedTargetPosition && m_LastRecommendedTargetPosition->m_Brain)
	{
		m_LastRecommendedTargetPosition->m_Brain->HumanMemory().Targets.RecommendedTargetPosition = {};
		m_LastRecommendedTargetPosition->m_Brain = nullptr;
	}
}

void TeamAI_Soldiers::HandleCounts(int inEnemyCount, const Brains& inBrains)
{
	const int friendCount = static_cast<int>(inBrains.size());
	if (inEnemyCount > m_PreviousEnemiesCount)
	{
		PlayOnRandomBrain(Category::SeeEnemy, 1.0f, inBrains);
	}
	else if (inEnemyCount < m_PreviousEnemiesCount)
	{
		PlayOnRandomBrain(Category::TargetDeath, 1.0f, inBrains);
	}
	if (friendCount < m_PreviousFriendsCount)
	{
		PlayOnRandomBrain(Category::Death, 0.0f, inBrains);
	}
	m_PreviousEnemiesCount = inEnemyCount;
	m_PreviousFriendsCount = friendCount;
}

void TeamAI_Soldiers::HandleSearchingArea(const Brains& inBrains)
{
	const double now = engine::Time::Now();
	if (m_TeamMemory->m_LastShotTimeStamp > 0.0 &&
	    now > m_TeamMemory->m_LastShotTimeStamp + engine::Random::Range(10.0f, 20.0f))
	{
		m_TeamMemory->m_LastShotTimeStamp = now;
		PlayOnRandomBrain(Category::SearchingArea, 0.3f, inBrains);
	}
}

void TeamAI_Soldiers::PlayOnRandomBrain(Category inCategory, float inConfirmation, const Brains& inBrains)
{
	HumanBrain* const speaker = PickRandomBrain(inBrains);
	if (speaker == nullptr)
	{
		return;
	}
	const float length = SoldierAudioManager::PlaySound(inCategory, speaker->HumanMemory().Audio.AudioHolder.Get());
	if (inConfirmation <= 0.0f || length <= 0.0f || inConfirmation < engine::Random::Value() || inBrains.size() < 2)
	{
		return;
	}
	const auto count = static_cast<int>(inBrains.size());
	int other = engine::Random::Range(0, count);
	other = inBrains[static_cast<std::size_t>(other)] == speaker ? (other + 1) % count : other;
	m_Owner.StartTask(Confirm(inBrains[static_cast<std::size_t>(other)], length * 1.3f));
}

HumanBrain* TeamAI_Soldiers::PickRandomBrain(const Brains& inBrains)
{
	HumanBrain* const drawn =
	    inBrains[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(inBrains.size())))];
	if (CanSpeak(*drawn))
	{
		return drawn;
	}
	const auto found =
	    std::find_if(inBrains.begin(), inBrains.end(), [](const HumanBrain* inBrain) { return CanSpeak(*inBrain); });
	return found != inBrains.end() ? *found : nullptr;
}

engine::Task TeamAI_Soldiers::Confirm(engine::Ref<HumanBrain> inBrain, float inDelay)
{
	co_await engine::Seconds(inDelay);
	if (inBrain && inBrain->IsActive())
	{
		SoldierAudioManager::PlaySound(Category::Confirm, inBrain->HumanMemory().Audio.AudioHolder.Get());
	}
}
