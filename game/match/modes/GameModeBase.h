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

// Leads a match from its first countdown to the end. The server runs it, state by state; clients follow its state and
// its clock and react to every change. What belongs to one matter each stands in its policies. Other kinds of match
// derive from it.
class GameModeBase : public engine::Component
{
public:
	enum class GameModeState : int
	{
		Unknown = 0,
		Init = 1, // players load and choose their characters
		WaitingForRound = 2,
		RoundOne = 3,
		Stats = 4,
		WaitingForRoundTwo = 5, // the sides have been swapped
		RoundTwo = 6,
		End = 7,
		Quit = 8
	};

	static constexpr int NumberOfLoadouts = 4; // of each side
	static constexpr int SecondsBeforeFinalResultScreen = 12;
	static int SecondsOfCharacterSelection();

	GameModeBase();
	~GameModeBase() override;

	// "GameState", "SecondsLeft" or "IsExtraTime".
	engine::Event<const std::string&> PropertyChanged;
	// On a client, while its player chooses a character: what it may take, whether the server took the choice, and
	// what the others of its side play.
	engine::Event<MultiplayerDefs::Side, const std::vector<PlayerDefs::PlayerCharacter>&> CHSShowSelectionReceived;
	engine::Event<bool> CHSConfirmationReceived;
	engine::Event<const ChosenBuildToken&> CHSChosenBuildReceived;

	// --- The state of the match ---
	GameModeState GameState() const { return m_GameState; }
	void SetGameState(GameModeState inState);
	// A round is being played.
	bool IsRound() const { return m_GameState == GameModeState::RoundOne || m_GameState == GameModeState::RoundTwo; }
	// In the present countdown.
	int SecondsLeft() const { return m_SecondsLeft; }
	void SetSecondsLeft(int inSeconds);
	int SecondsOfGame() const { return m_SecondsOfGame; } // how long a round is
	// The round's time is up, but drills are still at work.
	bool IsExtraTime() const;
	// For clients, which hear it from the server.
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

	// On a client: of the player at this machine.
	MultiplayerDefs::Team Team() const { return m_Team; }
	void SetTeam(MultiplayerDefs::Team inTeam) { m_Team = inTeam; }

	// Bots see nothing while their side is jammed. The latest call decides when that ends.
	void SetIsSideJammed(MultiplayerDefs::Side inSide, float inSeconds);
	bool IsRedJammed() const { return m_IsRedJammed; }
	void SetIsRedJammed(bool inIsJammed) { m_IsRedJammed = inIsJammed; }
	bool IsBlueJammed() const { return m_IsBlueJammed; }
	void SetIsBlueJammed(bool inIsJammed) { m_IsBlueJammed = inIsJammed; }

	void SendRewardsAndStats();
	// Takes a client out of the match, back to the menu.
	engine::Task ShutDownClient();

	// --- The choice of characters, on the server. Both throw for a connection that the roster does not know. ---
	// The client has loaded the level.
	void OnCHSClientReadyReceived(engine::Connection& inConnection);
	// Index 0 to 3, among the characters of the client's side. Heard only while that client chooses.
	void OnCHSRequestReceived(int inCharacterIndex, engine::Connection& inConnection);

	// --- The same, on a client ---
	void OnCHSShowSelectionReceived(MultiplayerDefs::Side inSide,
	                                const std::vector<PlayerDefs::PlayerCharacter>& inCharacters);
	virtual void OnCHSConfirmationReceived(bool inResult);
	void OnCHSChosenBuildReceived(const ChosenBuildToken& inToken);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

protected:
	// --- The course of the match; only where this process decides ---
	virtual engine::Task RunMatch();
	// Up to the moment when all players who will come have chosen; without a network, the whole match.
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
	// From ten seconds into each round on, players return elsewhere.
	virtual engine::Task ChangeRespawner();
	void ActivateSecondRespawners() const;

	MusicPolicy& Music() { return *m_MusicPolicy; }
	CameraPolicy& Cameras() { return *m_CameraPolicy; }
	SafesPolicy& Safes() { return *m_SafesPolicy; }
	// In place of the ordinary ones, before anything else happens.
	void ReplaceSafesPolicy(std::unique_ptr<SafesPolicy> inPolicy);
	static void TurnSceneBlockersOn(bool inAreOn);

	virtual void OnPropertyChanged(const std::string& inName);
	void OnGameStateChanged();

	// --- What clients do when the state changes ---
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
	// For a player who comes back when the others have theirs: his last screen waits for them.
	void SendResultsToLateClient(ClientHolder& outClient) const;
	static void LogStep(const char* inStep, const engine::Connection* inConnection);
	// False for those who have not loaded the level, or left.
	bool IsReady(const engine::Ref<ClientHolder>& inClient) const;
	void ChooseCharacter(int inCharacterIndex, ClientHolder& outClient);
	void CreateSynchronizationObject(bool inResult, ClientHolder& outClient);

	// Only the latest of these decides what the player may do.
	engine::Task BlockActions(int inTaskId);
	engine::Task BlockAll(bool inBlock, int inTaskId);
	int m_BlockTaskID = 0;

private:
	using ClientList = std::vector<engine::Ref<ClientHolder>>;

	void FindRespawners();
	void CreatePolicies();
	bool HaveAllClientsLoaded(double inDeadline) const;
	engine::Task CountRoundTime();
	engine::Task JamSide(MultiplayerDefs::Side inSide, float inSeconds, int inTaskId);
	engine::Task RewardWhenEmpty();

	engine::Task SwitchToObjectiveCamera();
	void PrepareChosenObjects();

	engine::Task CreateJoinedClient(engine::Ref<ClientHolder> inClient);
	engine::Task CreateRejoinedClient(engine::Ref<ClientHolder> inClient);
	static bool ClientEligible(const ClientHolder* inClient);
	void OnPlayerDied(engine::SceneObject& inBody, const HitInfo* inHit, engine::Connection* inConnection,
	                  std::vector<engine::Ref<BasicBrain>>& outAttackers);
	engine::Task HandleRespawn(engine::Ref<engine::SceneObject> inBody);

	// --- From the level; seconds ---
	int m_SecondsAtStartRoundOne = 15;
	int m_SecondsAtStartRoundTwo = 5;
	int m_SecondsOfGame = 180;
	int m_SecondsOfPause = 10;
	int m_SecondsOfRespawn = 5;
	// After a round everybody may still move for a while.
	float m_RoundEndPoseTime = 4.0f;
	engine::Ref<PlayerRespawnTrigger> m_Gropu1;
	engine::Ref<PlayerRespawnTrigger> m_Gropu2;

	// --- While playing ---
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
	std::unique_ptr<MatchLog> m_MatchLog;

	GameModeState m_GameState = GameModeState::Unknown;
	int m_SecondsLeft = 0;
	bool m_IsWon = false;
	int m_RoundTime = 0;
	bool m_TimerRunning = false;
	bool m_IsClientCreated = false; // at least one player's body
	ClientList m_ReadyClients;
	ClientList m_SelectingClients;
	ClientList m_ConfirmedClients; // in this round
	int m_BlueJammerTaskID = 0;
	int m_RedJammerTaskID = 0;
	bool m_IsRedJammed = false;
	bool m_IsBlueJammed = false;
	MultiplayerDefs::Team m_Team{};
};
