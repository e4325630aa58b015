#pragma once

#include "game/match/policies/GameModePolicy.h"

class GameModeBase;

// On a client: no music until the last minute of a round, then music depending on the player's side.
class MusicPolicy final : public GameModePolicy
{
public:
	static constexpr int START_MUSIC_BEFORE_END = 60; // seconds

	explicit MusicPolicy(GameModeBase& outMode);
	void Release() override;

	// Starts the music in the last minute of the round.
	void MonitorTime();
	void Stop();
	void PlayFinalResultMusic();

private:
	engine::Task StopAmbientMusic();
	engine::Task Monitor(int inTaskId);
	engine::Task PlayResultLater();
	void Play();

	engine::Ref<GameModeBase> m_GamoModeBase;
	int m_TaskID = 0;
	bool m_IsPlaying = false;
	bool m_IsMonitoring = false;
};
