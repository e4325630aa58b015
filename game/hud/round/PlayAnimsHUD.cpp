#include "game/hud/round/PlayAnimsHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"
#include "game/assets/bundles/AssetBundlesSceneDataManager.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"
#include "game/hud/selection/MapBGLoaderHUD.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/hud/status/ScreenEffect.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

using engine::UiManager;
using GameDefs::GameMode;

namespace
{

const engine::Registration<PlayAnimsHUD> PLAY_ANIMS_REGISTRATION("PlayAnimsHUD");

constexpr float OBJECTIVE_SECONDS = 9.0f;
constexpr float OBJECTIVE_LOOP_SECONDS = 1.2f;
constexpr float MOVE_HINT_SECONDS = 10.0f;

} // namespace

void PlayAnimsHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CountdownGO", &PlayAnimsHUD::m_CountdownGO);
	outType.Field("m_AvatarGO", &PlayAnimsHUD::m_AvatarGO);
	outType.Field("m_PointsGO", &PlayAnimsHUD::m_PointsGO);
	outType.Field("m_AbilityGO", &PlayAnimsHUD::m_AbilityGO);
	outType.Field("m_ParticlesToStop", &PlayAnimsHUD::m_ParticlesToStop);
	outType.Field("m_ObjectiveLeftTextRectTransform", &PlayAnimsHUD::m_ObjectiveLeftTextRectTransform);
	outType.Field("m_ObjectiveRightTextRectTransform", &PlayAnimsHUD::m_ObjectiveRightTextRectTransform);
}

void PlayAnimsHUD::HandleCreated()
{
	m_CountdownGO->SetActive(false);
	m_AvatarGO->SetActive(false);
}

void PlayAnimsHUD::HandleEnabled()
{
	HUDBase::HandleEnabled();
	StartTask(WaitForManagers());
}

void PlayAnimsHUD::HandleDisabled()
{
	HUDBase::HandleDisabled();
	// Disabling this component has ended the task that would have hidden the objective.
	UiManager::Hide(ElementNamesHUD::HUDObjective, true);
}

// --- Active camera ---

engine::Task PlayAnimsHUD::WaitForManagers()
{
	while (GameManager::Instance() == nullptr || CameraProfileManagerBase::Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
	RegisterEvents();
	// The player's camera may have been active before this component.
	if (CameraProfileManagerBase::IsPlayersView())
	{
		CameraProfileManagerOnProfileActivated(CameraType::Player, nullptr);
	}
}

void PlayAnimsHUD::RegisterEvents()
{
	Listen(CameraProfileManagerBase::Instance()->OnActiveCameraChanged,
	       &PlayAnimsHUD::CameraProfileManagerOnProfileActivated);
}

void PlayAnimsHUD::CameraProfileManagerOnProfileActivated(CameraType inType, engine::Camera*)
{
	m_PlayerCameraActive = inType == CameraType::Player;
	if (m_PlayerCameraActive)
	{
		StartTask(WaitForAssetBundlesLoad());
	}
	else
	{
		HideHUD();
	}
}

engine::Task PlayAnimsHUD::WaitForAssetBundlesLoad()
{
	while (AssetBundlesSceneDataManager::Instance() != nullptr && !AssetBundlesSceneDataManager::Instance()->m_IsLoaded)
	{
		co_await engine::NextFrame();
	}
	if (!m_PlayerCameraActive)
	{
		co_return; // another camera is active again
	}
	ShowHUD();
	UiManager::Hide(ElementNamesHUD::SelectCharacter);
	UiManager::Hide(ElementNamesHUD::SelectCharacter2);
	UiManager::Hide(ElementNamesHUD::MapBackground);
	// Clients that reconnect in `End` already see the last screen with its button.
	if (!GameMode::IsTutorial() && !UiManager::IsVisible(ElementNamesHUD::EndScreen))
	{
		LockCurosr();
	}
	if (MapBGLoaderHUD* map = MapBGLoaderHUD::Instance())
	{
		map->ClearMapBackgroundDelayed();
	}
}

// --- Match state ---

void PlayAnimsHUD::OnGameStateChange()
{
	HUDBase::OnGameStateChange();
	HandleGameState();
}

void PlayAnimsHUD::ShowHUD()
{
	if (NetworkingUtilities::HasAuthority())
	{
		ShowHUDElements();
	}
	else
	{
		HandleGameState();
	}
}

void PlayAnimsHUD::HandleGameState()
{
	using State = GameModeBase::GameModeState;
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (!m_PlayerCameraActive || mode == nullptr)
	{
		return;
	}
	const bool isTutorial = GameMode::IsTutorial();
	switch (mode->GameState())
	{
	case State::Init:
	case State::WaitingForRound:
	case State::WaitingForRoundTwo:
		if (!isTutorial && (mode->GameState() == State::Init || mode->SecondsLeft() != 0))
		{
			m_CountdownGO->SetActive(true);
			m_AvatarGO->SetActive(true);
		}
		break;
	case State::RoundOne:
	case State::RoundTwo:
		m_CountdownGO->SetActive(false);
		if (!isTutorial)
		{
			m_AvatarGO->SetActive(true);
			ShowHUDElements();
		}
		break;
	default:
		++m_TaskID;
		HideHUD();
		break;
	}
}

void PlayAnimsHUD::ShowHUDElements()
{
	UiManager::Show(ElementNamesHUD::HUD);
	if (GameMode::IsTutorial())
	{
		m_AvatarGO->SetActive(false);
		m_PointsGO->SetActive(false);
		m_AbilityGO->SetActive(false); // locked in the tutorial
	}
	StartTask(ShowHUDObjective());
}

void PlayAnimsHUD::HideHUD()
{
	for (const char* name :
	     {ElementNamesHUD::HUD, ElementNamesHUD::HUDObjective, ElementNamesHUD::Log, ElementNamesHUD::Notification,
	      ElementNamesHUD::Jammer, ElementNamesHUD::ExtraAmmo, ElementNamesHUD::Respawn})
	{
		UiManager::Hide(name);
	}
	m_CountdownGO->SetActive(false);
	m_AvatarGO->SetActive(false);
	for (const engine::Ref<ScreenEffect>& effect : m_ParticlesToStop)
	{
		effect->Stop();
	}
}

engine::Task PlayAnimsHUD::ShowHUDObjective()
{
	const int taskID = ++m_ObjectiveTaskID;
	UiManager::Show(ElementNamesHUD::HUDObjective);
	co_await ReadingSeconds(OBJECTIVE_SECONDS);
	if (taskID != m_ObjectiveTaskID)
	{
		co_return;
	}
	m_ObjectiveLeftTextRectTransform->StartLoop();
	m_ObjectiveRightTextRectTransform->StartLoop();
	co_await ReadingSeconds(OBJECTIVE_LOOP_SECONDS);
	if (taskID == m_ObjectiveTaskID)
	{
		UiManager::Hide(ElementNamesHUD::HUDObjective);
	}
}

engine::Task PlayAnimsHUD::WaitForRound(float inSecondsLeft, int inTaskID)
{
	co_await engine::Seconds(inSecondsLeft + 1.0f);
	if (inTaskID == m_TaskID)
	{
		m_CountdownGO->SetActive(false);
		ShowHUDElements();
	}
}

engine::Task PlayAnimsHUD::ShowTutorialMoveAimHint()
{
	UiManager::Show(ElementNamesHUD::TutorialMoveAim);
	co_await ReadingSeconds(MOVE_HINT_SECONDS);
	UiManager::Hide(ElementNamesHUD::TutorialMoveAim);
}
