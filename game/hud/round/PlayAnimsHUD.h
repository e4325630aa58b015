#pragma once

#include "game/hud/status/HUDBase.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <vector>

namespace engine
{
class UiElement;
}

class ScreenEffect;

// Shows the in-round HUD while the first-person camera is active, the level is loaded and the match state needs it.
// Must not be inside the elements that it hides.
class PlayAnimsHUD final : public HUDBase
{
public:
	// Shows the HUD and the objective of the round. The tutorial calls it when the player can move.
	void ShowHUDElements();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override {}
	void OnGameStateChange() override;

private:
	using CameraType = CameraProfileManagerBase::CameraType;

	engine::Task WaitForManagers();
	void RegisterEvents();
	void CameraProfileManagerOnProfileActivated(CameraType inType, engine::Camera*);
	engine::Task WaitForAssetBundlesLoad();
	void ShowHUD();
	void HideHUD();
	void HandleGameState();
	engine::Task ShowHUDObjective();

	engine::Ref<engine::SceneObject> m_CountdownGO;
	engine::Ref<engine::SceneObject> m_AvatarGO;
	engine::Ref<engine::SceneObject> m_PointsGO;
	engine::Ref<engine::SceneObject> m_AbilityGO;
	std::vector<engine::Ref<ScreenEffect>> m_ParticlesToStop;
	engine::Ref<engine::UiElement> m_ObjectiveLeftTextRectTransform;
	engine::Ref<engine::UiElement> m_ObjectiveRightTextRectTransform;

	bool m_PlayerCameraActive = false;
	int m_TaskID = 0;          // current round start; older tasks end
	int m_ObjectiveTaskID = 0; // latest banner; only its task hides it

	// --- Not called yet ---
	engine::Task WaitForRound(float inSecondsLeft, int inTaskID);
	// The tutorial's hint is in `TutorialPopUpHUD`.
	engine::Task ShowTutorialMoveAimHint();
};
