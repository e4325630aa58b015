#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

namespace engine
{
class Animator;
}

// Lets a character put its mask on when the round begins.
class MaskEquipAnimator final : public engine::Component
{
public:
	engine::Event<> OnCharacterMaskEquipped;

	void PlayEquippingAnim();
	// Called by the clip at its end.
	void OnMaskEquiped();
	// Whether the arms rest, because the weapon is not in the hands yet.
	void SetUnarmed(bool inIsUnarmed);
	bool IsUnarmed() const;

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task EquipWhenRoundBegins();

	engine::Ref<engine::Animator> m_Animator;
};
