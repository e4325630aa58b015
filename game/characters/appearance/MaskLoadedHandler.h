#pragma once

#include "engine/core/Component.h"
#include "game/defs/weapons/WeaponDefs.h"

class IMaskLoader;
class MaskEquipAnimator;

// Hides a character's mask and main weapon until it has put on the mask at the beginning of a round.
class MaskLoadedHandler final : public engine::Component
{
public:
	// The tail is hair that the mask covers. nullptr is ignored.
	static void HideTail(engine::SceneObject* outTail);
	static void ShowTail(engine::SceneObject* outTail);
	static engine::SceneObject* FindTail(engine::SceneObject& inCharacter);

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleMaskLoaded(engine::SceneObject& inMask);
	void HandleWeaponLoaded(engine::SceneObject& inWeapon, WeaponDefs::WeaponID inWeaponID);
	void HandleMaskEquipped();
	engine::Task ShowWeapon();

	bool m_ShouldAnimate = true;
	engine::Ref<IMaskLoader> m_MaskLoader;
	engine::Ref<MaskEquipAnimator> m_MaskEquipAnimator;
	engine::Ref<engine::SceneObject> m_MaskGO;
	engine::Ref<engine::SceneObject> m_WeaponGO;
};
