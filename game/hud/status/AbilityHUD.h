#pragma once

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

// The player's ability: what it is, how far it is loaded or used, and when it is worth pressing.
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
	void ReleaseHandler();
	void UnregisterEvents();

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

	// --- From the file. The button for thumbs shows the ability as well, without the notices. ---
	engine::Ref<engine::SceneObject> m_FullHealth;
	engine::Ref<engine::Image> m_AbilityHeister; // backgrounds
	engine::Ref<engine::Image> m_AbilityCop;
	engine::Ref<engine::Image> m_AbilityIcon;
	engine::Ref<engine::Image> m_AbilityProgress; // a ring by its fill
	engine::Ref<engine::Label> m_AbilityHealText;
	engine::Ref<ScreenEffect> m_AbilityReady;
	engine::Ref<ScreenEffect> m_AbilityUsed;

	// --- While playing ---
	engine::Ref<AbilityProgressHandler> m_AbilityProgressHandler;
	int m_AbilityManagerInstanceID = 0; // whose ability is shown
	int m_TaskID = 0;
	SpriteLoader::RequestHolder m_RequestHolder;
};
