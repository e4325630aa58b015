#include "unused/weapons/bots/HumanScreamAndVomitThrower.h"

#include "engine/core/Fields.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/animation/HumanAnimator.h"
#include "unused/weapons/explosives/AbilityVomit.h"

namespace
{

const engine::Registration<HumanScreamAndVomitThrower> SCREAM_THROWER_REGISTRATION("HumanScreamAndVomitThrower");

constexpr float VOMIT_DURATION = 3.0f;

} // namespace

void HumanScreamAndVomitThrower::Describe(engine::TypeDescription& outType)
{
	HumanObjectThrower::Describe(outType);
	outType.Field("m_ObjectToVomit", &HumanScreamAndVomitThrower::m_ObjectToVomit);
}

void HumanScreamAndVomitThrower::SetupObject()
{
	HumanObjectThrower::SetupObject();
	if (m_ObjectToThrow)
	{
		m_ObjectToThrow->SetActive(false);
	}
	if (m_ObjectToVomit)
	{
		engine::SceneObject& stream = *m_ObjectToVomit.Instantiate();
		stream.SetActive(false);
		m_AbilityVomitEnemyMouth = stream.GetComponent<AbilityVomitEnemyMouth>();
	}
}

void HumanScreamAndVomitThrower::HandleEnabled()
{
	if (m_HumanAnimator && m_HumanAnimator->PartAttackShoot() != nullptr)
	{
		Listen(m_HumanAnimator->PartAttackShoot()->OnSpitStateChanged, &HumanScreamAndVomitThrower::HandleSpitState);
	}
	if (m_HumanAnimator && m_HumanAnimator->PartAttackMelee() != nullptr)
	{
		Listen(m_HumanAnimator->PartAttackMelee()->OnAttackTypeChanged, &HumanScreamAndVomitThrower::HandleAttackType);
	}
}

void HumanScreamAndVomitThrower::HandleSpitState(ReactionDefs::AnimatorStateProgress inProgress)
{
	if (inProgress == ReactionDefs::AnimatorStateProgress::InProgress && (!m_HumanBrain || IsBrainActive()))
	{
		PlayThrowSound();
		if (m_ObjectToThrow)
		{
			m_ObjectToThrow->SetActive(true);
		}
	}
}

void HumanScreamAndVomitThrower::HandleAttackType(EnemyDefs::AttackSide inSide, EnemyDefs::AttackPower inPower)
{
	if (inSide != EnemyDefs::AttackSide::Center || inPower != EnemyDefs::AttackPower::Vomit ||
	    !m_AbilityVomitEnemyMouth || (m_HumanBrain && !IsBrainActive()))
	{
		return;
	}
	m_AbilityVomitEnemyMouth->SetOwnerBrain(m_HumanBrain.Get());
	m_AbilityVomitEnemyMouth->SetDuration(VOMIT_DURATION);
	m_AbilityVomitEnemyMouth->SetLinkTransform(m_ThrowFrom);
	m_AbilityVomitEnemyMouth->Holder().SetActive(true);
}
