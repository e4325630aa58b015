// Reactions to a change of the match's state, on a client or offline.

#include "engine/core/Scene.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/modes/GameModeMetrics.h"
#include "game/match/policies/CameraPolicy.h"
#include "game/match/policies/MusicPolicy.h"
#include "game/match/policies/RestartPolicy.h"
#include "game/match/policies/SafesPolicy.h"
#include "game/match/policies/VansPolicy.h"
#include "game/net/schema/NetScenes.h"

using GameDefs::GameMode;

void GameModeBase::OnGameStateChanged()
{
	if (NetworkingUtilities::IsServer())
	{
		GameModeMetrics::UpdateMetrics(*this);
		return;
	}
	DoNonAuthorityCameraStuff();
	DoNonAuthorityMusicStuff(m_GameState);
	DoNonAuthorityChatterStuff();
	if (!NetworkingUtilities::HasAuthority())
	{
		PrepareClient();
		HandleBlocActions();
	}
}

void GameModeBase::DoNonAuthorityCameraStuff()
{
	switch (m_GameState)
	{
	case GameModeState::Unknown:
	case GameModeState::Init:
		m_CameraPolicy->SetToSpectatorCamera();
		break;
	case GameModeState::Stats:
	case GameModeState::End:
	case GameModeState::Quit:
		StartTask(SwitchToObjectiveCamera());
		break;
	default:
		break;
	}
}

engine::Task GameModeBase::SwitchToObjectiveCamera()
{
	co_await engine::Seconds(m_RoundEndPoseTime);
	if (IsRoundOver())
	{
		m_CameraPolicy->SetToObjectiveCamera();
	}
}

void GameModeBase::DoNonAuthorityMusicStuff(GameModeState inState)
{
	switch (inState)
	{
	case GameModeState::RoundOne:
	case GameModeState::RoundTwo:
		m_MusicPolicy->MonitorTime();
		break;
	case GameModeState::Stats:
		break;
	case GameModeState::End:
		m_MusicPolicy->PlayFinalResultMusic();
		break;
	default:
		m_MusicPolicy->Stop();
		break;
	}
}

void GameModeBase::DoNonAuthorityChatterStuff()
{
	PlayerChatterManager* chatter = PlayerChatterManager::Instance();
	// Late joiners have no character yet.
	if (IsRound() && chatter != nullptr && PlayerGameData::CurrentClient() != nullptr)
	{
		chatter->PlayOnSelf(ChatterType::StartGame, false, PlayerDefs::PlayerCharacter::Unknown);
	}
}

void GameModeBase::PrepareClient()
{
	switch (m_GameState)
	{
	case GameModeState::WaitingForRound:
		GameMode::SetThreadPriority(GameMode::LoadingPriority::Normal);
		PrepareChosenObjects();
		break;
	case GameModeState::WaitingForRoundTwo:
		GameMode::SetThreadPriority(GameMode::LoadingPriority::Normal);
		m_RestartPolicy->RestartClient();
		PrepareChosenObjects();
		break;
	case GameModeState::RoundOne:
	case GameModeState::RoundTwo:
		m_RestartPolicy->RestartClient();
		PrepareChosenObjects();
		break;
	case GameModeState::End:
		GameMode::SetThreadPriority(GameMode::LoadingPriority::High);
		if (engine::Scenes::HasFile(NetScenes::MostValuablePlayer))
		{
			engine::Scenes::Load(NetScenes::MostValuablePlayer, engine::SceneLoad::Additive);
		}
		break;
	case GameModeState::Unknown:
	case GameModeState::Init:
	case GameModeState::Stats:
		GameMode::SetThreadPriority(GameMode::LoadingPriority::High);
		break;
	case GameModeState::Quit:
		break;
	}
}

void GameModeBase::PrepareChosenObjects()
{
	m_SafesPolicy->PrepareChosenDrillsClient();
	m_VansPolicy->PrepareChosenVansClient();
}

// --- Blocked input: combat before a round, nothing during it, everything after it ---

void GameModeBase::HandleBlocActions()
{
	const int id = ++m_BlockTaskID;
	switch (m_GameState)
	{
	case GameModeState::RoundOne:
	case GameModeState::RoundTwo:
		StartTask(BlockAll(false, id));
		break;
	case GameModeState::Stats:
	case GameModeState::End:
	case GameModeState::Quit:
		StartTask(BlockAll(true, id));
		break;
	default:
		StartTask(BlockActions(id));
		break;
	}
}

engine::Task GameModeBase::BlockActions(int inTaskId)
{
	co_await WaitForClient();
	co_await BlockAll(false, inTaskId);
	if (inTaskId == m_BlockTaskID && PlayerGameData::CurrentClient() != nullptr)
	{
		PlayerGameData::BlockActions(true, *this);
	}
}

engine::Task GameModeBase::BlockAll(bool inBlock, int inTaskId)
{
	co_await WaitForClient();
	if (IsShowingResults())
	{
		PlayerGameData::BlockActions(true, *this);
		co_await engine::Seconds(m_RoundEndPoseTime);
	}
	if (inTaskId == m_BlockTaskID && PlayerGameData::CurrentClient() != nullptr)
	{
		PlayerGameData::BlockAll(inBlock, *this);
	}
}
