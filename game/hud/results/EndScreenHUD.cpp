#include "game/hud/results/EndScreenHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/ui/Label.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/GameMode.h"
#include "game/fx/audio/MusicManager.h"
#include "game/hud/status/HUDBase.h"
#include "game/hud/status/ScreenEffect.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/NetScenes.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/lobby/NetClientOperations.h"

using GameDefs::GameMode;

namespace
{

const engine::Registration<EndScreenHUD> END_SCREEN_HUD_REGISTRATION("EndScreenHUD");

constexpr int SECONDS_TO_NEXT_GAME = 15;

} // namespace

void EndScreenHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_NextGameTimeText", &EndScreenHUD::m_NextGameTimeText);
	outType.Field("m_NextGameText", &EndScreenHUD::m_NextGameText);
	outType.Field("m_LeaveButton", &EndScreenHUD::m_LeaveButton);
	outType.Field("m_ParticlesToStop", &EndScreenHUD::m_ParticlesToStop);
	outType.Operation("OnLeaveGameClicked", &EndScreenHUD::OnLeaveGameClicked);
}

void EndScreenHUD::StartNextGame()
{
	HUDBase::UnlockCurosr();
	m_HasMatchEnded = true;
	m_LoadingScreen = LoadingScreen::Instance();
	if (GameMode::ModeType() == GameMode::GameModeType::Regular)
	{
		m_NextGameText->Holder().Parent()->SetActive(false);
		m_LeaveButton->SetActive(true);
		return;
	}
	m_Countdown = StartTask(CountDown());
}

engine::Task EndScreenHUD::CountDown()
{
	for (int second = SECONDS_TO_NEXT_GAME; second >= 0; --second)
	{
		m_NextGameTimeText->SetText(std::to_string(second));
		co_await engine::Seconds(1.0);
	}
	Leave();
}

// The server may move its clients on before the countdown has ended here, for example at a low frame rate.
void EndScreenHUD::HandleDisabled()
{
	if (m_HasMatchEnded)
	{
		PfPlayerData::EndFirstMatch();
	}
}

void EndScreenHUD::OnLeaveGameClicked()
{
	m_WasLeaveClicked = true;
	Leave();
}

void EndScreenHUD::Stay()
{
	m_Countdown.Stop();
}

void EndScreenHUD::Leave()
{
	if (!m_IsLeaving)
	{
		m_IsLeaving = true;
		StartTask(LoadMenu());
	}
}

engine::Task EndScreenHUD::LoadMenu()
{
	if (m_LoadingScreen)
	{
		m_LoadingScreen->SceneLoadLocalBegin(NetScenes::SecondLoading);
		if (m_WasLeaveClicked)
		{
			m_LoadingScreen->ShowMenuProgress();
		}
	}
	if (CameraProfileManagerBase* cameras = CameraProfileManagerBase::Instance())
	{
		cameras->RestoreResolution();
		co_await engine::NextFrame();
	}
	for (const engine::Ref<ScreenEffect>& effect : m_ParticlesToStop)
	{
		effect->Stop();
	}
	PfPlayerData::EndFirstMatch();
	MusicManager::StopBattleMusic();
	if (GameMode::IsCasual())
	{
		// The server moves all clients on to the next map, unless the match ends here.
		engine::Until isLeaving([this] {
			const GameModeBase* mode = GameManager::CurrentGameMode();
			return m_WasLeaveClicked || (mode != nullptr && mode->GameState() == GameModeBase::GameModeState::Quit);
		});
		co_await isLeaving;
	}
	// Not earlier: a client that loses its connection until now needs it to rejoin the match.
	engine::Preferences::SetText("lobbyId", "");
	co_await NetClientOperations::Shutdown();
	if (m_WasLeaveClicked)
	{
		NextGameHandler::StartRandomGameModeFlag = false;
	}
	engine::Scenes::Load(NetScenes::SecondLoading);
}
