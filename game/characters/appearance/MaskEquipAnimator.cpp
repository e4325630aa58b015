#include "game/characters/appearance/MaskEquipAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "game/defs/characters/EnemyAnimationDefs.h"
#include "game/defs/characters/PlayerAnimationDefs.h"
#include "game/match/modes/GameManager.h"

namespace
{

const engine::Registration<MaskEquipAnimator> MASK_EQUIP_ANIMATOR_REGISTRATION("MaskEquipAnimator");

void SetPoi(engine::Animator* outAnimator, PlayerAnimationDefs::POI inValue)
{
	if (outAnimator != nullptr)
	{
		outAnimator->SetInteger(EnemyDefs::ParametersID::ID_POI, static_cast<int>(inValue));
	}
}

} // namespace

void MaskEquipAnimator::Describe(engine::TypeDescription& outType)
{
	outType.Operation("OnMaskEquiped", &MaskEquipAnimator::OnMaskEquiped);
}

void MaskEquipAnimator::HandleStarted()
{
	m_Animator = GetComponent<engine::Animator>();
}

void MaskEquipAnimator::PlayEquippingAnim()
{
	StartTask(EquipWhenRoundBegins());
}

engine::Task MaskEquipAnimator::EquipWhenRoundBegins()
{
	while (!GameManager::IsGameRunning())
	{
		co_await engine::NextFrame();
	}
	SetPoi(m_Animator.Get(), PlayerAnimationDefs::POI::MaskEquip);
}

void MaskEquipAnimator::SetUnarmed(bool inIsUnarmed)
{
	// Weapons can be loaded before `HandleStarted`.
	if (auto* animator = GetComponent<engine::Animator>())
	{
		animator->SetBool(EnemyDefs::ParametersID::ID_UNARMED, inIsUnarmed);
	}
}

bool MaskEquipAnimator::IsUnarmed() const
{
	const auto* animator = GetComponent<engine::Animator>();
	return animator != nullptr && animator->GetBool(EnemyDefs::ParametersID::ID_UNARMED);
}

void MaskEquipAnimator::OnMaskEquiped()
{
	SetPoi(m_Animator.Get(), PlayerAnimationDefs::POI::None);
	OnCharacterMaskEquipped();
}
