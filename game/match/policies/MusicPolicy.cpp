#include "game/match/policies/MusicPolicy.h"

#include "game/characters/records/PlayerGameData.h"
#include "game/fx/audio/MusicManager.h"
#include "game/match/modes/GameModeBase.h"

namespace
{

constexpr double SECONDS_BETWEEN_CHECKS = 2.0;
constexpr double SECONDS_BEFORE_RESULT = 15.0;

} // namespace

MusicPolicy::MusicPolicy(GameModeBase& outMode) : GameModePolicy(outMode), m_GamoModeBase(outMode)
{
	outMode.StartTask(StopAmbientMusic());
}

void MusicPolicy::Release()
{
	Stop();
	GameModePolicy::Release();
}

engine::Task MusicPolicy::StopAmbientMusic()
{
	co_await engine::NextFrame();
	MusicManager::StopAmbientMusic();
}

void MusicPolicy::MonitorTime()
{
	if (!m_IsMonitoring && !m_IsPlaying)
	{
		m_Component->StartTask(Monitor(++m_TaskID));
	}
}

engine::Task MusicPolicy::Monitor(int inTaskId)
{
	m_IsMonitoring = true;
	co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
	while (inTaskId == m_TaskID)
	{
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
		// The task may have been stopped meanwhile. The pause after a round that was won early also has less than a
		// minute left.
		if (inTaskId == m_TaskID && m_GamoModeBase->IsRound() && m_GamoModeBase->SecondsLeft() < START_MUSIC_BEFORE_END)
		{
			Play();
			break;
		}
	}
	m_IsMonitoring = false;
}

void MusicPolicy::Play()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player == nullptr)
	{
		return;
	}
	if (player->MultiplayerSide() == MultiplayerDefs::Side::SideRed)
	{
		MusicManager::ForcePlayBattleMusic(true);
	}
	else
	{
		MusicManager::PlayAmbientMusic(MusicManager::MusicType::Ambient);
	}
	m_IsPlaying = true;
}

void MusicPolicy::Stop()
{
	++m_TaskID;
	MusicManager::StopAmbientMusicLazy();
	MusicManager::StopBattleMusic();
	m_IsPlaying = false;
}

void MusicPolicy::PlayFinalResultMusic()
{
	m_Component->StartTask(PlayResultLater());
}

engine::Task MusicPolicy::PlayResultLater()
{
	co_await engine::Seconds(SECONDS_BEFORE_RESULT);
	Stop();
	MusicManager::ForcePlayBattleMusic(false);
}
