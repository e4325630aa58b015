#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Connection;
} // namespace engine

namespace MultiplayerDefs
{
enum class Side : int;
enum class Team : int;
} // namespace MultiplayerDefs

class BasicBrain;
class CameraPolicy;
class CharacterSelection;
class CharacterSwitchPolicy;
class CreationPolicy;
class Drill;
class GameModeClients;
class InvulnerabilityPolicy;
class MatchLog;
class MusicPolicy;
class PlayerRespawnTrigger;
class RestartPolicy;
class SafesPolicy;
class ScorePolicy;
class SpawningPolicy;
class Van;
class VansPolicy;
struct ChosenBuildToken;
struct ClientHolder;
struct HitInfo;

// State machine of a match, from the first countdown to the end. The server runs it; clients receive its state and
// clock and react to changes. Policies implement the separate rules. Other game modes derive from this class.
class GameModeBase : public engine::Component
{
public:
	enum class GameModeState : int
	{
		Unknown = 0,
		Init = 1, // players load and select their characters
		WaitingForRound = 2,
		RoundOne = 3,
		Stats = 4,
		WaitingForRoundTwo = 5, // the sides have been swapped
		RoundTwo = 6,
		End = 7,
		Quit = 8
	};

	static constexpr int NumberOfLoadouts = 4; // per side
	static constexpr int SecondsBeforeFinalResultScreen = 12;
	static int SecondsOfCharacterSelection();

	GameModeBase();
	~GameModeBase() override;

	// The name of the property: "GameState", "SecondsLeft" or "IsExtraTime".
	engine::Event<const std::string&> PropertyChanged;
	// Character selection (CHS), on a client: the available characters, whether the server accepted the choice, and
	// what teammates have selected.
	engine::Event<MultiplayerDefs::Side, const std::vector<PlayerDefs::PlayerCharacter>&> CHSShowSelectionReceived;
	engine::Event<bool> CHSConfirmationReceived;
	engine::Event<const ChosenBuildToken&> CHSChosenBuildReceived;

	// --- State ---
	GameModeState GameState() const { return m_GameState; }
	void SetGameState(GameModeState inState);
	bool IsRound() const { return m_GameState == GameModeState::RoundOne || m_GameState == GameModeState::RoundTwo; }
	// From the end of a round until the next one is prepared, or the match closes.
	bool IsShowingResults() const { return m_GameState == GameModeState::Stats || m_GameState == GameModeState::End; }
	// Also true while the match closes.
	bool IsRoundOver() const { return IsShowingResults() || m_GameState == GameModeState::Quit; }
	// Whether shots and abilities are allowed: not while the results of a round are shown. True if there is no match.
	static bool AllowsShooting();
	// Remaining seconds of the current countdown.
	int SecondsLeft() const { return m_SecondsLeft; }
	void SetSecondsLeft(int inSeconds);
	int SecondsOfGame() const { return m_SecondsOfGame; } // duration of a round
	// The round's time is up, but drills are still working.
	bool IsExtraTime() const;
	// For clients, which receive the value from the server.
	void SetIsExtraTime(bool inIsExtraTime);
	// The heisters have opened every safe.
	bool IsWon() const { return m_IsWon; }
	void SetIsWon(bool inIsWon) { m_IsWon = inIsWon; }
	// Seconds played in this round.
	int RoundTime() const { return m_RoundTime; }
	float RoundEndPoseTime() const { return m_RoundEndPoseTime; }
	int SecondsOfRespawn() const { return m_SecondsOfRespawn; }
	int SecondsAtStartRoundOne() const { return m_SecondsAtStartRoundOne; }
	int SecondsAtStartRoundTwo() const { return m_SecondsAtStartRoundTwo; }
	int SecondsOfPause() const { return m_SecondsOfPause; }
	PlayerRespawnTrigger* FirstRespawners() const { return m_Gropu1.Get(); }

	const std::vector<engine::Ref<Drill>>& ChosenDrills() const;
	const std::vector<engine::Ref<Van>>& ChosenVans() const;

	// On a client: the local player's team.
	MultiplayerDefs::Team Team() const { return m_Team; }
	void SetTeam(MultiplayerDefs::Team inTeam) { m_Team = inTeam; }

	// While a side is jammed, its bots throw nothing and use no abilities. The latest call determines the end.
	void SetIsSideJammed(MultiplayerDefs::Side inSide, float inSeconds);
	bool IsRedJammed() const { return m_IsRedJammed; }
	bool IsBlueJammed() const { return m_IsBlueJammed; }

	void SendRewardsAndStats();
	// Disconnects the client and returns it to the menu.
	engine::Task ShutDownClient();

	// --- Character selection, on the server. Both functions throw if the connection isn't in the roster. ---
	// The client has loaded the level.
	void OnCHSClientReadyReceived(engine::Connection& inConnection);
	// The index is 0 to 3, among the characters of the client's side. Ignored unless the client is selecting.
	void OnCHSRequestReceived(int inCharacterIndex, engine::Connection& inConnection);

	// --- Character selection, on a client ---
	void OnCHSShowSelectionReceived(MultiplayerDefs::Side inSide,
	                                const std::vector<PlayerDefs::PlayerCharacter>& inCharacters);
	virtual void OnCHSConfirmationReceived(bool inResult);
	void OnCHSChosenBuildReceived(const ChosenBuildToken& inToken);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	void SetIsRedJammed(bool inIsJammed) { m_IsRedJammed = inIsJammed; }
	void SetIsBlueJammed(bool inIsJammed) { m_IsBlueJammed = inIsJammed; }

protected:
	// --- Match flow, with authority (on the server, or offline) ---
	virtual engine::Task RunMatch();
	// Runs until all players have selected their characters, or the loading timeout is over. Offline, this is the whole
	// match.
	engine::Task BeginMatch();
	engine::Task StartServer();
	engine::Task StartWithoutNetwork();
	engine::Task StartWaitingForRound(GameModeState inState, int inSeconds);
	void StartNewRound();
	engine::Task StartPlayingRound(GameModeState inState);
	engine::Task EndRound();
	engine::Task StartPause(int inSeconds);
	void SwapSides();
	void SwitchClients();
	engine::Task CountDown();
	engine::Task WaitForClient();
	void RoundTimer(bool inStop);
	// Activates the second group of respawn points, ten seconds into each round.
	virtual engine::Task ChangeRespawner();
	void ActivateSecondRespawners() const;

	MusicPolicy& Music() { return *m_MusicPolicy; }
	CameraPolicy& Cameras() { return *m_CameraPolicy; }
	CharacterSelection& Selection() { return *m_CharacterSelection; }
	SafesPolicy& Safes() { return *m_SafesPolicy; }
	// Replaces the default policy. Call it before anything else happens.
	void ReplaceSafesPolicy(std::unique_ptr<SafesPolicy> inPolicy);
	static void TurnSceneBlockersOn(bool inAreOn);

	virtual void OnPropertyChanged(const std::string& inName);
	void OnGameStateChanged();

	// --- Clients' reactions to state changes ---
	void DoNonAuthorityCameraStuff();
	virtual void DoNonAuthorityMusicStuff(GameModeState inState);
	void DoNonAuthorityChatterStuff();
	virtual void PrepareClient();
	virtual void HandleBlocActions();

	// --- Players, on the server ---
	void OnClientJoined(ClientHolder& inClient);
	void OnClientStartCreating(ClientHolder& inClient);
	virtual void OnClientLeaved(ClientHolder& inClient);
	virtual engine::Task RespondClient(engine::Ref<ClientHolder> inClient);
	// For a player who rejoins after the end: their result screen waits for this data.
	void SendResultsToLateClient(ClientHolder& outClient) const;
	// False for clients that haven't loaded the level, or have left.
	bool IsReady(const engine::Ref<ClientHolder>& inClient) const;
	void CreateSynchronizationObject(bool inResult, ClientHolder& outClient);

	// Only the task with the latest ID changes what the player may do.
	engine::Task BlockActions(int inTaskId);
	engine::Task BlockAll(bool inBlock, int inTaskId);
	int m_BlockTaskID = 0;

private:
	void FindRespawners();
	void CreatePolicies();
	bool HaveAllClientsLoaded(double inDeadline) const;
	engine::Task CountRoundTime();
	engine::Task JamSide(MultiplayerDefs::Side inSide, float inSeconds, int inTaskId);
	engine::Task EndWhenEmpty();

	engine::Task SwitchToObjectiveCamera();
	void PrepareChosenObjects();

	engine::Task CreateJoinedClient(engine::Ref<ClientHolder> inClient);
	engine::Task CreateRejoinedClient(engine::Ref<ClientHolder> inClient);
	static bool ClientEligible(const ClientHolder* inClient);
	void OnPlayerDied(engine::SceneObject& inBody, const HitInfo* inHit, engine::Connection* inConnection,
	                  std::vector<engine::Ref<BasicBrain>>& outAttackers);
	engine::Task HandleRespawn(engine::Ref<engine::SceneObject> inBody);

	// --- Set in the level; seconds ---
	int m_SecondsAtStartRoundOne = 15;
	int m_SecondsAtStartRoundTwo = 5;
	int m_SecondsOfGame = 180;
	int m_SecondsOfPause = 10;
	int m_SecondsOfRespawn = 5;
	// How long players can still move after a round.
	float m_RoundEndPoseTime = 4.0f;
	engine::Ref<PlayerRespawnTrigger> m_Gropu1;
	engine::Ref<PlayerRespawnTrigger> m_Gropu2;

	// --- Runtime state ---
	std::unique_ptr<SpawningPolicy> m_SpawningPolicy;
	std::unique_ptr<InvulnerabilityPolicy> m_InvulnerabilityPolicy;
	std::unique_ptr<CreationPolicy> m_CreationPolicy;
	std::unique_ptr<CameraPolicy> m_CameraPolicy;
	std::unique_ptr<CharacterSwitchPolicy> m_CharacterSwitchPolicy;
	std::unique_ptr<SafesPolicy> m_SafesPolicy;
	std::unique_ptr<VansPolicy> m_VansPolicy;
	std::unique_ptr<RestartPolicy> m_RestartPolicy;
	std::unique_ptr<MusicPolicy> m_MusicPolicy;
	std::unique_ptr<ScorePolicy> m_ScorePolicy;
	std::unique_ptr<GameModeClients> m_GameModeClients;
	std::unique_ptr<CharacterSelection> m_CharacterSelection;
	std::unique_ptr<MatchLog> m_MatchLog;

	GameModeState m_GameState = GameModeState::Unknown;
	int m_SecondsLeft = 0;
	bool m_IsWon = false;
	int m_RoundTime = 0;
	bool m_TimerRunning = false;
	bool m_IsClientCreated = false; // at least one player has a body
	int m_BlueJammerTaskID = 0;
	int m_RedJammerTaskID = 0;
	bool m_IsRedJammed = false;
	bool m_IsBlueJammed = false;
	MultiplayerDefs::Team m_Team{};
};
