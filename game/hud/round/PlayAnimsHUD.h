#pragma once

#include "game/hud/status/HUDBase.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <vector>

namespace engine
{
class UiElement;
}

class ScreenEffect;

// Decides when the display of a running round is on the screen: while the player looks through his own eyes, the level
// is complete, and the state of the match has something to show. It stands outside of all that it shows.
class PlayAnimsHUD final : public HUDBase
{
public:
	// The round's display and what the player has to do. The tutorial calls it when its time has come.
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
	void RegisterEvents(bool inListens);
	void CameraProfileManagerOnProfileActivated(CameraType inType, engine::Camera*);
	engine::Task WaitForAssetBundlesLoad();
	void ShowHUD();
	void HideHUD();
	void HandleGameState();
	engine::Task ShowHUDObjective();
	engine::Task WaitForRound(float inSecondsLeft, int inTaskID);
	engine::Task ShowTutorialMoveAimHint();

	engine::Ref<engine::SceneObject> m_CountdownGO;
	engine::Ref<engine::SceneObject> m_AvatarGO;
	engine::Ref<engine::SceneObject> m_PointsGO;
	engine::Ref<engine::SceneObject> m_AbilityGO;
	std::vector<engine::Ref<ScreenEffect>> m_ParticlesToStop;
	engine::Ref<engine::UiElement> m_ObjectiveLeftTextRectTransform;
	engine::Ref<engine::UiElement> m_ObjectiveRightTextRectTransform;

	bool m_PlayerCameraActive = false;
	int m_TaskID = 0;          // of the round whose display is awaited
	int m_ObjectiveTaskID = 0; // the latest banner alone closes it
};
