#pragma once

#include "engine/core/Subscriptions.h"
#include "game/abilities/runtime/AbilityProgressHandler.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/characters/health/HitInfo.h"
#include "game/hud/status/HUDBase.h"

namespace engine
{
class Image;
class Label;
} // namespace engine

class ScreenEffect;

// The player's ability: its icon, the progress of its use or cooldown, and an effect when it is ready and useful.
class AbilityHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override { StartTask(PrepareAbilityManager()); }

private:
	using AbilityState = AbilityProgressHandler::AbilityState;

	engine::Task PrepareAbilityManager();
	void PrepareAbilityProgressHandler();
	void OnAbilityHolderAdded() { PrepareAbilityProgressHandler(); }

	void SetAbilityImage(const AbilityBase& inAbility);
	void ShowAbilityCop() { ShowBackground(true); }
	void ShowAbilityHeister() { ShowBackground(false); }
	void ShowBackground(bool inIsPolice);

	void OnAbilityProgressHandlerStateChanged(AbilityState inState);
	engine::Task StartAbilityProgress(AbilityState inState, bool inFinal);
	void AbilityUseCheck();
	void OnReset() { AbilityUseCheck(); }
	void OnDamageReceived(float, float, float, DestructionDefs::DamageType, const HitInfo*, bool);
	void OnButtonUsed(AbilityType inType, bool inCanBeUsed);
	engine::Task FullHealth(int inTaskID);
	void OnAbilityUsed(AbilityBase& inAbility, BasicBrain* inTarget);
	engine::Task ShowHealing();

	// --- Loaded from data. The notices have their own instance without an icon, for touch controls as well. ---
	engine::Ref<engine::SceneObject> m_FullHealth;
	engine::Ref<engine::Image> m_AbilityHeister; // backgrounds
	engine::Ref<engine::Image> m_AbilityCop;
	engine::Ref<engine::Image> m_AbilityIcon;
	engine::Ref<engine::Image> m_AbilityProgress; // a ring that fills
	engine::Ref<engine::Label> m_AbilityHealText;
	engine::Ref<ScreenEffect> m_AbilityReady;
	engine::Ref<ScreenEffect> m_AbilityUsed;

	// --- Current state ---
	engine::Ref<AbilityProgressHandler> m_AbilityProgressHandler;
	engine::Subscriptions m_AbilitySubscriptions;
	engine::Subscriptions m_ResetSubscription;
	engine::Subscriptions m_DamageSubscription; // while the player is healthy
	int m_AbilityManagerInstanceID = 0;         // owner of the displayed ability
	int m_TaskID = 0;
	SpriteLoader::RequestHolder m_RequestHolder;
};
