// Flow of the match. The clients' reactions are in GameModeReactions.cpp, joining players in GameModePlayers.cpp.

#include "game/match/modes/GameModeBase.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/SceneBlockersManager.h"
#include "game/match/modes/CharacterSelection.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeClients.h"
#include "game/match/modes/GameModeData.h"
#include "game/match/modes/GameModeMetrics.h"
#include "game/match/modes/MatchLog.h"
#include "game/match/policies/CameraPolicy.h"
#include "game/match/policies/CharacterPolicies.h"
#include "game/match/policies/CreationPolicy.h"
#include "game/match/policies/InvulnerabilityPolicy.h"
#include "game/match/policies/MusicPolicy.h"
#include "game/match/policies/RestartPolicy.h"
#include "game/match/policies/SafesPolicy.h"
#include "game/match/policies/ScorePolicy.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/match/policies/VansPolicy.h"
#include "game/match/respawn/PlayerRespawnPointManager.h"
#include "game/match/respawn/PlayerRespawnTrigger.h"
#include "game/net/schema/NetScenes.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/server/lobby/LobbyRegistration.h"
#include "game/server/lobby/NetClientOperations.h"
#include "game/server/roster/ClientManager.h"
#include "game/stats/analytics/ClientLeaveWatcher.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/results/GameReward.h"
#include "game/stats/results/MostValuablePlayerLoader.h"

#include <algorithm>

using MultiplayerDefs::Side;

namespace
{

const engine::Registration<GameModeBase> GAME_MODE_BASE_REGISTRATION("GameModeBase");

constexpr double SECONDS_UNTIL_SECOND_RESPAWNERS = 10.0;
constexpr int PAUSES_AT_END = 3;
constexpr int LAST_SECONDS = 5;
// If the last player leaves in the first minute of the second round, the first round is still rewarded.
constexpr int SECONDS_LEFT_WITHOUT_REWARD = 120;

void Activate(const engine::Ref<PlayerRespawnTrigger>& inGroup)
{
	if (inGroup)
	{
		PlayerRespawnPointManager::ActivateRespawner(*inGroup);
	}
}

} // namespace

GameModeBase::GameModeBase() = default;
GameModeBase::~GameModeBase() = default;

void GameModeBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SecondsAtStartRoundOne", &GameModeBase::m_SecondsAtStartRoundOne);
	outType.Field("m_SecondsAtStartRoundTwo", &GameModeBase::m_SecondsAtStartRoundTwo);
	outType.Field("m_SecondsOfGame", &GameModeBase::m_SecondsOfGame);
	outType.Field("m_SecondsOfPause", &GameModeBase::m_SecondsOfPause);
	outType.Field("m_SecondsOfRespawn", &GameModeBase::m_SecondsOfRespawn);
	outType.Field("m_RoundEndPoseTime", &GameModeBase::m_RoundEndPoseTime);
	outType.Field("m_Gropu1", &GameModeBase::m_Gropu1);
	outType.Field("m_Gropu2", &GameModeBase::m_Gropu2);
}

// --- Lifecycle ---

void GameModeBase::HandleCreated()
{
	m_CharacterSelection = std::make_unique<CharacterSelection>();
	m_GameModeClients =
	    std::make_unique<GameModeClients>(GameModeClients::OnPlayerDied(this, &GameModeBase::OnPlayerDied));
	GameModeData::SetIsPvpMultiplayer(true);
	FindRespawners();
	CreatePolicies();
	SetGameState(GameModeState::Unknown);
}

// Finds the two groups of respawn points in levels that don't set them.
void GameModeBase::FindRespawners()
{
	if (m_Gropu1 || m_Gropu2)
	{
		return;
	}
	for (PlayerRespawnTrigger* group : engine::FindComponents<PlayerRespawnTrigger>(true))
	{
		(group->IsPrimary() ? m_Gropu1 : m_Gropu2) = group;
	}
}

// The policies search the level for their objects on creation.
void GameModeBase::CreatePolicies()
{
	m_SpawningPolicy = std::make_unique<SpawningPolicy>(*this);
	m_InvulnerabilityPolicy = std::make_unique<InvulnerabilityPolicy>(*this);
	m_CreationPolicy = std::make_unique<CreationPolicy>(*this);
	m_CameraPolicy = std::make_unique<CameraPolicy>(*this);
	m_CharacterSwitchPolicy = std::make_unique<CharacterSwitchPolicy>(*this);
	m_SafesPolicy = std::make_unique<SafesPolicy>(*this);
	m_VansPolicy = std::make_unique<VansPolicy>(*this);
	m_RestartPolicy = std::make_unique<RestartPolicy>(*this, m_SafesPolicy->AllDrills());
	m_MusicPolicy = std::make_unique<MusicPolicy>(*this);
	m_ScorePolicy = std::make_unique<ScorePolicy>(*this);
	if (NetworkingUtilities::IsServer())
	{
		m_MatchLog = std::make_unique<MatchLog>(*this);
	}
}

void GameModeBase::ReplaceSafesPolicy(std::unique_ptr<SafesPolicy> inPolicy)
{
	m_RestartPolicy->Release();
	m_SafesPolicy->Release();
	m_SafesPolicy = std::move(inPolicy);
	m_RestartPolicy = std::make_unique<RestartPolicy>(*this, m_SafesPolicy->AllDrills());
}

void GameModeBase::TurnSceneBlockersOn(bool inAreOn)
{
	if (SceneBlockersManager* blockers = SceneBlockersManager::Instance())
	{
		blockers->TurnSceneBlockersOn(inAreOn);
	}
}

void GameModeBase::HandleStarted()
{
	StartTask(RunMatch());
}

void GameModeBase::HandleDestroyed()
{
	const std::initializer_list<GameModePolicy*> policies = {
	    m_SpawningPolicy.get(),        m_InvulnerabilityPolicy.get(),
	    m_CreationPolicy.get(),        m_CameraPolicy.get(),
	    m_CharacterSwitchPolicy.get(), m_RestartPolicy.get(),
	    m_SafesPolicy.get(),           m_VansPolicy.get(),
	    m_MusicPolicy.get(),           m_ScorePolicy.get()};
	for (GameModePolicy* policy : policies)
	{
		policy->Release();
	}
}

// --- State and clock ---

int GameModeBase::SecondsOfCharacterSelection()
{
	static const int SECONDS = PfGameData::GameSettings.CharacterSelectionSecs;
	return SECONDS;
}

void GameModeBase::SetGameState(GameModeState inState)
{
	if (inState == m_GameState)
	{
		return;
	}
	m_GameState = inState;
	OnGameStateChanged();
	OnPropertyChanged("GameState");
}

void GameModeBase::SetSecondsLeft(int inSeconds)
{
	if (inSeconds == m_SecondsLeft)
	{
		return;
	}
	m_SecondsLeft = std::max(inSeconds, 0);
	if (inSeconds >= 0)
	{
		OnPropertyChanged("SecondsLeft");
	}
}

bool GameModeBase::AllowsShooting()
{
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	return mode == nullptr || !mode->IsShowingResults();
}

bool GameModeBase::IsExtraTime() const
{
	return m_SafesPolicy != nullptr && m_SafesPolicy->IsExtraTime();
}

void GameModeBase::SetIsExtraTime(bool inIsExtraTime)
{
	if (inIsExtraTime != IsExtraTime() && m_SafesPolicy != nullptr)
	{
		m_SafesPolicy->SetIsExtraTime(inIsExtraTime);
		OnPropertyChanged("IsExtraTime");
	}
}

void GameModeBase::OnPropertyChanged(const std::string& inName)
{
	PropertyChanged(inName);
}

const std::vector<engine::Ref<Drill>>& GameModeBase::ChosenDrills() const
{
	static const std::vector<engine::Ref<Drill>> NONE;
	return m_SafesPolicy != nullptr ? m_SafesPolicy->ChosenDrills() : NONE;
}

const std::vector<engine::Ref<Van>>& GameModeBase::ChosenVans() const
{
	static const std::vector<engine::Ref<Van>> NONE;
	return m_VansPolicy != nullptr ? m_VansPolicy->ChosenVans() : NONE;
}

void GameModeBase::SetIsSideJammed(Side inSide, float inSeconds)
{
	int& id = inSide == Side::SideBlue ? m_BlueJammerTaskID : m_RedJammerTaskID;
	StartTask(JamSide(inSide, inSeconds, ++id));
}

engine::Task GameModeBase::JamSide(Side inSide, float inSeconds, int inTaskId)
{
	const bool isBlue = inSide == Side::SideBlue;
	bool& isJammed = isBlue ? m_IsBlueJammed : m_IsRedJammed;
	isJammed = true;
	co_await engine::Seconds(inSeconds);
	if (inTaskId == (isBlue ? m_BlueJammerTaskID : m_RedJammerTaskID))
	{
		isJammed = false;
	}
}

void GameModeBase::RoundTimer(bool inStop)
{
	m_TimerRunning = !inStop;
	if (m_TimerRunning)
	{
		m_RoundTime = 0;
		StartTask(CountRoundTime());
	}
}

engine::Task GameModeBase::CountRoundTime()
{
	while (m_TimerRunning)
	{
		++m_RoundTime;
		co_await engine::Seconds(1.0);
	}
}

engine::Task GameModeBase::CountDown()
{
	const GameModeState state = m_GameState;
	co_await engine::Seconds(1.0);
	while (m_SecondsLeft > 0 && !m_IsWon && m_GameState == state && ClientManager::ClientsCount() > 0)
	{
		SetSecondsLeft(m_SecondsLeft - 1);
		co_await engine::Seconds(1.0);
	}
}

engine::Task GameModeBase::WaitForClient()
{
	while (!NetworkingUtilities::IsServer() && PlayerGameData::CurrentClient() == nullptr)
	{
		co_await engine::NextFrame();
	}
}

// --- Match flow ---

engine::Task GameModeBase::BeginMatch()
{
	SetGameState(GameModeState::Init);
	if (!NetworkingUtilities::HasAuthority())
	{
		co_return;
	}
	Activate(m_Gropu1);
	if (!NetworkingUtilities::IsServer())
	{
		co_await StartWithoutNetwork();
		co_return;
	}
	co_await StartServer();
	TurnSceneBlockersOn(true);
}

engine::Task GameModeBase::RunMatch()
{
	co_await BeginMatch();
	if (!NetworkingUtilities::IsServer())
	{
		co_return;
	}
	co_await StartWaitingForRound(GameModeState::WaitingForRound, m_SecondsAtStartRoundOne);
	StartNewRound();
	co_await StartPlayingRound(GameModeState::RoundOne);
	co_await EndRound();

	SetGameState(GameModeState::Stats);
	co_await StartPause(m_SecondsOfPause);
	TurnSceneBlockersOn(true);
	SwapSides();
	m_IsWon = false;
	co_await StartWaitingForRound(GameModeState::WaitingForRoundTwo, m_SecondsAtStartRoundTwo);
	StartNewRound();
	m_IsWon = false;
	co_await StartPlayingRound(GameModeState::RoundTwo);
	co_await EndRound();

	SendRewardsAndStats();
	MostValuablePlayerLoader::SendMostValuablePlayerMessage();
	SetGameState(GameModeState::End);
	for (int i = 0; i < PAUSES_AT_END; ++i)
	{
		co_await StartPause(m_SecondsOfPause);
	}
	co_await StartPause(LAST_SECONDS);
	// Never the case here: clients have returned above, and leave the match through EndScreenHUD.
	if (!NetworkingUtilities::IsServer())
	{
		co_await ShutDownClient();
	}
	SetGameState(GameModeState::Quit);
}

engine::Task GameModeBase::StartServer()
{
	SetSecondsLeft(m_SecondsAtStartRoundOne);
	m_SpawningPolicy->BlockSpawning(false);
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->OnClientJoined.Add(this, &GameModeBase::OnClientJoined);
		roster->OnClientLeaved.Add(this, &GameModeBase::OnClientLeaved);
		roster->OnClientStartCreating.Add(this, &GameModeBase::OnClientStartCreating);
	}
	co_await m_CreationPolicy->CreateAllClientsData();
	m_GameModeClients->AddAllPlayers();
	m_SafesPolicy->PrepareForRound();
	m_VansPolicy->PrepareForRound();
	const double deadline = engine::Time::Now() + PfGameData::GameSettings.LoadingTimeout;
	while (!HaveAllClientsLoaded(deadline))
	{
		co_await engine::NextFrame();
	}
	engine::Log::Warning("--- m_GameModeClients.Count: " + std::to_string(m_GameModeClients->Count()) +
	                     ",   GetAllClients().Count: " + std::to_string(ClientManager::ClientsCount()));
	ClientManager::DisconnectNotLoadedClients();
}

bool GameModeBase::HaveAllClientsLoaded(double inDeadline) const
{
	// There is no client left to wait for.
	if (ClientManager::ClientsCount() == 0)
	{
		return true;
	}
	// Clients that have loaded in time can finish their character selection. Later ones don't delay the match.
	const std::vector<ClientHolder*> clients = ClientManager::Clients();
	const bool isAnySelecting =
	    m_CharacterSelection->IsRunning() ||
	    std::any_of(clients.begin(), clients.end(), [](const ClientHolder* inClient) {
		    return inClient->m_Player && !inClient->m_PlayerSceneObject; // the selected character is being created
	    });
	const double end = inDeadline + (isAnySelecting ? SecondsOfCharacterSelection() + 1.0 : 0.0);
	return m_IsClientCreated &&
	       (m_GameModeClients->Count() == ClientManager::ClientsCount() || engine::Time::Now() > end);
}

engine::Task GameModeBase::StartWithoutNetwork()
{
	while (CameraProfileManagerBase::PlayerCamera() == nullptr)
	{
		co_await engine::NextFrame();
	}
	m_SafesPolicy->PrepareForRound();
	m_VansPolicy->PrepareForRound();
	SetGameState(GameModeState::WaitingForRound);
	m_SafesPolicy->SetWaiting();
}

engine::Task GameModeBase::StartWaitingForRound(GameModeState inState, int inSeconds)
{
	SetGameState(inState);
	co_await StartPause(inSeconds);
}

engine::Task GameModeBase::StartPause(int inSeconds)
{
	co_await WaitForClient();
	SetSecondsLeft(inSeconds);
	co_await CountDown();
}

void GameModeBase::StartNewRound()
{
	if (MatchStatsHolder* stats = MatchStatsHolder::Instance())
	{
		stats->StartNewRound();
	}
	ClientManager::SetIsMatchLocked(true);
	m_SafesPolicy->SetWaiting();
	StartTask(ChangeRespawner());
	TurnSceneBlockersOn(false);
}

engine::Task GameModeBase::ChangeRespawner()
{
	co_await engine::Seconds(SECONDS_UNTIL_SECOND_RESPAWNERS);
	ActivateSecondRespawners();
}

void GameModeBase::ActivateSecondRespawners() const
{
	Activate(m_Gropu2);
}

engine::Task GameModeBase::StartPlayingRound(GameModeState inState)
{
	SetGameState(inState);
	co_await WaitForClient();
	SetSecondsLeft(m_SecondsOfGame);
	RoundTimer(false);
	co_await CountDown();
}

engine::Task GameModeBase::EndRound()
{
	co_await m_SafesPolicy->StartExtraTime();
	m_SafesPolicy->SetJammed();
	m_ScorePolicy->RoundEndBonus();
	m_IsWon = false;
	RoundTimer(true);
	if (MatchStatsHolder* stats = MatchStatsHolder::Instance())
	{
		for (const ClientHolder* client : ClientManager::Clients())
		{
			stats->UpdatePlayerCounters(client->m_PlayFabID, ScoreDefs::EventType::RoundEnded);
		}
		stats->SendStatisticToClients(static_cast<float>(m_RoundTime));
	}
}

void GameModeBase::SwapSides()
{
	// A player who leaves before the next round begins hasn't played any of it.
	m_RoundTime = 0;
	m_RestartPolicy->Restart();
	m_SafesPolicy->PrepareDrills();
	m_VansPolicy->PrepareForRound();
	SwitchClients();
	m_CharacterSelection->StartNewRound();
	for (ClientHolder* client : ClientManager::Clients())
	{
		StartTask(RespondClient(client));
	}
}

void GameModeBase::SwitchClients()
{
	GameDefs::GameMode::SwitchSides();
	m_GameModeClients->RemoveAllPlayers();
	if (GameModeAIManager* bots = GameModeAIManager::Instance())
	{
		bots->CleanUpAIs();
	}
	m_CreationPolicy->RemoveAllClients();
	m_CharacterSwitchPolicy->SwicthCharacters();
}

// --- End of the match ---

void GameModeBase::SendRewardsAndStats()
{
	if (GameReward* reward = GameReward::Instance())
	{
		reward->SendRewardsToClients();
	}
	if (ClientLeaveWatcher* watcher = ClientLeaveWatcher::Instance())
	{
		watcher->SetIsMatchFinished(true);
	}
}

engine::Task GameModeBase::EndWhenEmpty()
{
	// The leaving client is still in the roster.
	co_await engine::NextFrame();
	if (ClientManager::ClientsCount() > 0)
	{
		co_return;
	}
	switch (m_GameState)
	{
	case GameModeState::Unknown:
	case GameModeState::End:
	case GameModeState::Quit:
		co_return;
	case GameModeState::RoundTwo:
		if (m_SecondsLeft > SECONDS_LEFT_WITHOUT_REWARD)
		{
			SendRewardsAndStats();
		}
		break;
	default:
		SendRewardsAndStats();
		break;
	}
	// Without players the match ends at once, so the menu must not offer to rejoin it.
	LobbyRegistration::Leave();
}

engine::Task GameModeBase::ShutDownClient()
{
	// Otherwise the menu would offer to rejoin a finished match.
	engine::Preferences::SetText("lobbyId", "");
	co_await engine::Seconds(1.0);
	co_await NetClientOperations::Shutdown();
	engine::Scenes::Load(NetScenes::SecondLoading);
}
