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

// The lobby before a match, as a replicated entity. The server waits for players, fills the free slots with bots and
// loads the level for all peers. Clients show it on the lobby screen.
class LobbyState final : public engine::NetBehaviourOf<IBL_LobbyState>, public LobbyLimits
{
public:
	enum class LobbyStates
	{
		Initializing = 0,
		Authorized = 1, // the slot is taken
		Empty = 2
	};

	static constexpr const char* DefaultLevel = "HarborBank";

	// Whether the level is chosen: all peers are loading it, or have already played there.
	static bool HasChosenLevel() { return s_HasChosenLevel; }
	// The lifetime of the last lobby in seconds.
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
	static inline double s_End = 0.0; // 0 while the lobby exists
	static inline bool s_HasChosenLevel = false;
	static inline bool s_DoNotStartAgain = false;

	engine::Template m_AudioTemplate; // for a lobby right after a match; optional

	// On the server.
	bool m_ClientsReady = false; // the slots have been filled once
	float m_RemainingTime = 0.0f;
	std::string m_PlayersInLog;

	// On a client.
	engine::Ref<LobbyGUIUpdater> m_LobbyGUIUpdater;
	bool m_MusicStopped = false;
	// Bots appear one by one, as if they were joining.
	int m_VisibleBotsCount = 0;
	float m_VisibleBotsThreshold = 5.0f;
};
