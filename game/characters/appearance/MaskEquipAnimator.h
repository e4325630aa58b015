#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

namespace engine
{
class Animator;
}

// Animates a character putting on its mask when the round begins.
class MaskEquipAnimator final : public engine::Component
{
public:
	engine::Event<> OnCharacterMaskEquipped;

	void PlayEquippingAnim();
	// Called by the animation clip at its end.
	void OnMaskEquiped();
	// Whether the arms rest, until the weapon is shown in the hands.
	void SetUnarmed(bool inIsUnarmed);
	bool IsUnarmed() const;

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task EquipWhenRoundBegins();

	engine::Ref<engine::Animator> m_Animator;
};
