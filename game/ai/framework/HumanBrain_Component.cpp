#include "game/ai/framework/HumanBrain_Component.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/BattleManager.h"

namespace
{

const engine::Registration<HumanBrain_Component> HUMAN_BRAIN_COMPONENT("HumanBrain_Component");

// Reaction time to sights and sounds, in seconds.
constexpr float MIN_REACTION = 0.5f;
constexpr float MAX_REACTION = 2.0f;

} // namespace

void HumanBrain_Component::Describe(engine::TypeDescription& outType)
{
	BaseBrain_Component::Describe(outType);
	outType.Field("m_ChestTransform", &HumanBrain_Component::m_ChestTransform);
	outType.Field("m_HeadTransform", &HumanBrain_Component::m_HeadTransform);
}

HumanBrain* HumanBrain_Component::GetBrainSpecific() const
{
	return static_cast<HumanBrain*>(GetBrain());
}

void HumanBrain_Component::HandleCreated()
{
	BaseBrain_Component::HandleCreated();
	if (HumanGameData* data = GetComponentInParents<HumanGameData>())
	{
		data->SetHumanBrain(GetBrainSpecific());
	}
}

void HumanBrain_Component::HandleEnabled()
{
	BaseBrain_Component::HandleEnabled();
	Listen(GetBrainSpecific()->HumanMemory().Script.SimulateDeath.OnValueChanged,
	       &HumanBrain_Component::HandleSimulateDeath);
	if (BattleManager* battle = BattleManager::Instance())
	{
		battle->RegisterReady(*GetBrain());
	}
}

void HumanBrain_Component::HandleDisabled()
{
	++m_BattleTaskID;
	BaseBrain_Component::HandleDisabled();
	BattleManager* const battle = BattleManager::Instance();
	if (GetBrain() != nullptr && battle != nullptr)
	{
		battle->Unregister(*GetBrain());
	}
}

std::shared_ptr<BasicBrain> HumanBrain_Component::CreateBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide)
{
	return std::make_shared<HumanBrain>(inType, inSide);
}

void HumanBrain_Component::SetupMemory(BasicBrain& outBrain)
{
	BaseBrain_Component::SetupMemory(outBrain);
	HumanBrain& brain = static_cast<HumanBrain&>(outBrain);
	brain.HumanMemory().HumanBrain = brain;
	brain.HumanMemory().ChestTransform = m_ChestTransform;
	brain.HumanMemory().HeadTransform = m_HeadTransform;
}

void HumanBrain_Component::BrainOnEventNotification(BasicBrain& inBrain, BasicBrain::EventType inEventType)
{
	BaseBrain_Component::BrainOnEventNotification(inBrain, inEventType);
	if (inEventType == BasicBrain::EventType::Damage)
	{
		GoToBattle();
	}
	else
	{
		StartTask(SwitchToBattle(++m_BattleTaskID, engine::Random::Range(MIN_REACTION, MAX_REACTION)));
	}
}

engine::Task HumanBrain_Component::SwitchToBattle(int inTaskID, float inDelay)
{
	co_await engine::Seconds(inDelay);
	if (inTaskID == m_BattleTaskID)
	{
		GoToBattle();
	}
}

void HumanBrain_Component::GoToBattle()
{
	++m_BattleTaskID;
	GetBrainSpecific()->HumanMemory().Status.IsInIdle = false;
	if (BattleManager* battle = BattleManager::Instance())
	{
		battle->RegisterToBattle(*GetBrain());
	}
}

void HumanBrain_Component::HandleSimulateDeath(DestructionDefs::DamageType inType)
{
	ObjectStatus* const status = GetMemory()->ObjectStatus.Get();
	if (static_cast<int>(inType) < 0 || status == nullptr)
	{
		return;
	}
	engine::SceneObject& root = status->Holder();
	const HitInfo hit(GetBrain(), &root, root.Position(), engine::Vector3::Up(), engine::Vector3::Up(),
	                  WeaponDefs::WeaponID::Error);
	status->DoDamage(2.0f * status->MaximumHP(), inType, &hit);
}
