#pragma once

#include "engine/core/Template.h"
#include "engine/net/NetBehaviour.h"
#include "game/defs/match/HostLimits.h"
#include "game/net/schema/LobbyStates.h"

class LobbyGUIUpdater;

namespace MultiplayerDefs
{
enum class Side : int;
}

// The lobby before a match, as one entity that all peers share. The server waits there for players, fills the free
// places with bots and takes everybody to the level; the clients see it on the lobby screen.
class LobbyState final : public engine::NetBehaviourOf<IBL_LobbyState>, public LobbyLimits
{
public:
	enum class LobbyStates
	{
		Initializing = 0,
		Authorized = 1, // the place is taken
		Empty = 2
	};

	static constexpr const char* DefaultLevel = "HarborBank";

	// Seconds that the lobby waits for players.
	// The match is settled: all peers are going to its level, or have been there.
	static bool HasChosenLevel() { return s_HasChosenLevel; }
	// Seconds that the last lobby was there.
	static double Lifetime();

	void HandleCreated() override;
	void HandleDestroyed() override;
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;

	static void Describe(engine::TypeDescription& outType);

private:
	// --- On the server ---
	void ServerStart();
	engine::Task QuitSoon();
	engine::Task WaitForPlayers();
	engine::Task WaitForOtherPlayers();
	bool IsEverythingReady(int inClientCount) const;
	engine::Task LoadLevel();
	void GatherData();
	void FillWithBots(int inFirstPlace, int inBlueCount, int inRedCount, int inAverageRank);
	static void FillBotInfo(BO_LobbyObject& outPlace, int inCountOfSide, MultiplayerDefs::Side inSide);
	void LogPlaces(int inPlayerCount);

	// --- On a client ---
	void ClientStart();
	engine::Task ShowLobby();
	engine::Task JoinRematch();
	static engine::Task ActivateCamera();
	void OnDataChanged();
	void ShowNextBot(float inRemainingTime);
	engine::Task StopMusic();

	static inline double s_Beg = 0.0; // game time
	static inline double s_End = 0.0; // 0 while it lives
	static inline bool s_HasChosenLevel = false;
	static inline bool s_DoNotStartAgain = false;

	engine::Template m_AudioTemplate; // for a lobby that comes right after a match; may be none

	// On the server.
	bool m_ClientsReady = false; // the places have been filled once
	float m_RemainingTime = 0.0f;
	std::string m_PlayersInLog;

	// On a client.
	engine::Ref<LobbyGUIUpdater> m_LobbyGUIUpdater;
	bool m_MusicStopped = false;
	// The bots appear one after the other, as if they came in.
	int m_VisibleBotsCount = 0;
	float m_VisibleBotsThreshold = 5.0f;
};
