#include "game/match/bots/GameModeAIManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/BrainHolder.h"
#include "game/characters/records/BrainRegistry.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/text/RichText.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/Position.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/modes/GameModeRules.h"
#include "game/match/policies/InvulnerabilityPolicy.h"
#include "game/match/policies/RevivePolicy.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/server/builds/ClassBuildSender.h"
#include "game/server/builds/ClientInventory.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/feed/DeathHandling.h"

#include <algorithm>

using MultiplayerDefs::Side;
using State = GameModeBase::GameModeState;

namespace
{

const engine::Registration<GameModeAIManager> GAME_MODE_AI_MANAGER_REGISTRATION("GameModeAIManager");

constexpr engine::Vector3 PARKING_PLACE{900.0f, 900.0f, 900.0f};

void SetBotAimLatencyParameters()
{
	const TitleGameSettings& settings = PfGameData::GameSettings;
	Position::PredictabilityPenalization = settings.BotAimLatencyPenalization;
	Position::LatencyPermittedForBots = settings.UseBotAimLatency;
	engine::Log::Information(
	    "Position.PredictabilityPenalization: " + std::to_string(Position::PredictabilityPenalization) +
	    ", Position.LatencyPermittedForBots: " + std::to_string(Position::LatencyPermittedForBots));
}

} // namespace

GameModeAIManager::GameModeAIManager() = default;
GameModeAIManager::~GameModeAIManager() = default;

void GameModeAIManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	m_SpawningPolicy = std::make_unique<SpawningPolicy>(*this);
	m_InvulnerabilityPolicy = std::make_unique<InvulnerabilityPolicy>(*this);
	if (NetworkingUtilities::IsServer())
	{
		SetBotAimLatencyParameters();
	}
}

void GameModeAIManager::HandleStarted()
{
	if (NetworkingUtilities::IsServer())
	{
		StartTask(StartOnServer());
	}
}

engine::Task GameModeAIManager::StartOnServer()
{
	while (ClientManager::Instance() == nullptr || GameManager::CurrentGameMode() == nullptr)
	{
		co_await engine::NextFrame();
	}
	ClientManager& roster = *ClientManager::Instance();
	roster.OnClientLeaved.Add(this, &GameModeAIManager::OnClientLeaved);
	roster.OnClientJoined.Add(this, &GameModeAIManager::OnClientJoined);
	GameModeBase& mode = *GameManager::CurrentGameMode();
	mode.PropertyChanged.Add(this, &GameModeAIManager::GameModePropertyChanged);
	if (mode.GameState() == State::Init)
	{
		StartTask(CreateAIs());
	}
}

void GameModeAIManager::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	m_SpawningPolicy->Release();
	m_InvulnerabilityPolicy->Release();
}

void GameModeAIManager::GameModePropertyChanged(const std::string& inName)
{
	if (inName == "GameState")
	{
		OnGameStateChange();
	}
}

void GameModeAIManager::OnGameStateChange()
{
	switch (GameManager::CurrentGameMode()->GameState())
	{
	case State::Init:
		StartTask(CreateAIs());
		break;
	case State::RoundOne:
	case State::RoundTwo:
		BalanceSides();
		OnThinkingChanged(true);
		break;
	case State::Stats:
		StartTask(ResetBrainsOnce());
		break;
	case State::WaitingForRoundTwo:
		CleanUpAIs();
		StartTask(CreateAIs());
		break;
	case State::End:
		StartTask(ResetBrainsPeriodic());
		// Swaps the sides once more, so that the next match begins like this one.
		GameDefs::GameMode::SwitchSides();
		break;
	default:
		break;
	}
}

// --- Creating bots ---

engine::Task GameModeAIManager::WaitForPlayers()
{
	constexpr double WAIT_FOR_PLAYER_DATA = 5.0; // seconds per client
	while (ClientManager::ClientsCount() == 0)
	{
		co_await engine::NextFrame();
	}
	std::vector<engine::Ref<ClientHolder>> clients;
	for (ClientHolder* client : ClientManager::Clients())
	{
		clients.emplace_back(client);
	}
	for (const engine::Ref<ClientHolder>& client : clients)
	{
		const double timeout = engine::Time::Now() + WAIT_FOR_PLAYER_DATA;
		while (client && client->m_PlayerData == nullptr && engine::Time::Now() < timeout)
		{
			co_await engine::NextFrame();
		}
	}
}

void GameModeAIManager::ClearTakeoverFlags()
{
	for (const std::unique_ptr<BotHolder>& bot : m_BotHolders)
	{
		bot->m_IsFromPlayer = false;
	}
}

engine::Task GameModeAIManager::CreateAIs()
{
	co_await WaitForPlayers();
	ClearTakeoverFlags();
	CreateStandardSetOfBots();
}

void GameModeAIManager::CreateStandardSetOfBots()
{
	SetBoostSide(ClientManager::CountClients(Side::SideBlue), ClientManager::CountClients(Side::SideRed));
	FillSides();
}

int GameModeAIManager::SlotsOf(Side) const
{
	return GameModeRules::SlotsPerSide;
}

// Scales the smaller team's bots by the opponents' wins. Weaker bots only if that team has no players.
void GameModeAIManager::SetBoostSide(int inBlueCount, int inRedCount)
{
	m_BoostSide = Side::NoSide;
	if (inBlueCount != inRedCount)
	{
		m_BoostSide = inRedCount < inBlueCount ? Side::SideRed : Side::SideBlue;
		const int victories = ClientManager::GetAccumulatedVictories(MultiplayerDefs::GetOppositeSide(m_BoostSide));
		const float boost = PfGameData::GetBoostMultiplier(victories);
		m_BoostMultiplier = 1.0f + (std::min(inBlueCount, inRedCount) > 0 ? std::max(boost, 0.0f) : boost);
	}
}

void GameModeAIManager::CreateAICharacter(Side inSide, PlayerDefs::PlayerCharacter inCharacter)
{
	auto bot = std::make_unique<BotHolder>();
	bot->m_LobbyIndex = FindLobbyIndex(inSide);
	bot->m_Name = GetRandomName(inSide);
	bot->m_AIIconID = BotIdentities::GetRandomIcon(bot->m_LobbyIndex);
	bot->m_ClassBuild = ClientInventory::GetRandomClassBuild(inSide);
	bot->m_Team = MultiplayerDefs::GetTeam(inSide);
	engine::Log::Information("Creating AI Character name == " + bot->m_Name +
	                         " icon == " + std::to_string(bot->m_AIIconID) +
	                         " side == " + std::string(engine::EnumName(inSide)) + "\n" + bot->m_ClassBuild.ToString());
	const PlayerDefs::PlayerCharacter character =
	    inCharacter != PlayerDefs::PlayerCharacter{} ? inCharacter : bot->m_ClassBuild.PlayerCharacter;
	CreateEntity(std::move(bot), character);
}

std::string GameModeAIManager::GetRandomName(Side inSide)
{
	return m_Identities.GetRandomName(FindLobbyIndex(inSide));
}

// The lobby has shown the bots of a side after its players.
int GameModeAIManager::FindLobbyIndex(Side inSide) const
{
	const int first = CountReservedSlots(inSide);
	for (int i = 0; i < GameModeRules::SlotsPerSide; ++i)
	{
		const int index = BotIdentities::GetSideIndex((first + i) % GameModeRules::SlotsPerSide, inSide,
		                                              GameDefs::GameMode::IsSidesSwitched());
		const bool isTaken = std::any_of(m_BotHolders.begin(), m_BotHolders.end(),
		                                 [&](const auto& inBot) { return inBot->m_LobbyIndex == index; });
		if (!isTaken)
		{
			return index;
		}
	}
	return -1;
}

void GameModeAIManager::CreateEntity(std::unique_ptr<BotHolder> inBot, PlayerDefs::PlayerCharacter inCharacter)
{
	const ClassBuild& build = inBot->m_ClassBuild;
	const auto weapon = [](WeaponDefs::WeaponID inWeapon) { return WeaponDataHolder(inWeapon, 1, {}, 0, 0, 0.0f); };
	inBot->m_CharacterID = build.PlayerCharacter;
	inBot->m_Side = MultiplayerDefs::GetSideFromCharacter(build.PlayerCharacter);
	inBot->m_Weapons = {weapon(build.PrimaryID), weapon(build.SecondaryID), weapon(WeaponDefs::WeaponID::Error),
	                    weapon(build.ThrowableID)};
	inBot->m_NetEntity = engine::Network::Instantiate(
	    NetTemplates::NetSoldierState,
	    std::make_shared<PlayerToken>(inCharacter, inBot->m_Team, inBot->m_Weapons, build.ArmorID, build.MaskID,
	                                  build.AbilityType, inBot->m_Name, inBot->Portrait(), build.Levels,
	                                  build.SkinIDs));
	m_BotHolders.push_back(std::move(inBot));
}

// --- Lifecycle of a bot ---

void GameModeAIManager::UpdateAISceneObject(const engine::NetEntity& inEntity, engine::SceneObject& inBody)
{
	if (BotHolder* bot = GetAI(&inEntity))
	{
		bot->m_AICharacterSceneObject = inBody;
		OnAISceneObjectCreated(*bot);
	}
}

void GameModeAIManager::OnAISceneObjectCreated(BotHolder& outBot)
{
	engine::SceneObject& body = *outBot.m_AICharacterSceneObject;
	if (auto* status = body.GetComponent<HumanStatus>())
	{
		outBot.m_SoldierStatus = *status;
		outBot.Watch(*status, [this, &outBot](const HitInfo* inHit) { OnAIDied(outBot, inHit); });
	}
	SetSoldierStatus(outBot);
	if (const auto* brain = body.GetComponentInChildren<BrainHolder>(true))
	{
		outBot.m_AIID = std::to_string(brain->GetBrain()->GetID().ID);
	}
	PlaceOnCreation(outBot);
	outBot.m_IsFromPlayer = false;
	StartTask(SendAIBuilds(outBot));
	OnAICreated(outBot);
}

void GameModeAIManager::SpawnAIOnCreation(BotHolder& outBot)
{
	if (outBot.m_DissconnectInfo->IsDeath)
	{
		outBot.m_IsFromPlayer = false;
		StartTask(HandleRespawn(outBot));
	}
	else
	{
		Place(outBot);
	}
}

void GameModeAIManager::Place(BotHolder& outBot)
{
	const DissconnectInfo& info = *outBot.m_DissconnectInfo;
	StartTask(m_SpawningPolicy->SpawnAI(outBot.m_AICharacterSceneObject, outBot.m_Team, outBot.m_CharacterID,
	                                    outBot.m_IsFromPlayer, info.TransformPosition, info.TransformRotation));
}

void GameModeAIManager::OnAIDied(BotHolder& outBot, const HitInfo* inHit)
{
	engine::SceneObject& body = *outBot.m_AICharacterSceneObject;
	StartTask(HandleRespawn(outBot));
	DeathHandling::ShowAIKillMessage(body, inHit);
	DeathHandling::RecordDeath(body, inHit, outBot.m_AttackersBrains);
}

engine::Task GameModeAIManager::HandleRespawn(engine::Ref<BotHolder> inBot)
{
	co_await engine::Seconds(RevivePolicy::SecondsOfRespawn(inBot->m_Side));
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode != nullptr && !mode->IsRoundOver() && inBot && inBot->m_AICharacterSceneObject)
	{
		StartTask(m_InvulnerabilityPolicy->WatchInvulnerability(inBot->m_AICharacterSceneObject));
		Place(*inBot);
	}
}

engine::Task GameModeAIManager::SendAIBuilds(engine::Ref<BotHolder> inBot)
{
	ClassBuildSender::SendAIChosenBuildToOthers(*inBot);
	co_await engine::Seconds(engine::Random::Range(2.0f, 5.0f));
	if (inBot && !inBot->m_BuildRemoved)
	{
		inBot->m_Ready = true;
		ClassBuildSender::SendAIChosenBuildToOthers(*inBot);
	}
}

// After a round, bots stop thinking and are moved out of sight.
engine::Task GameModeAIManager::ResetBrainsOnce()
{
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	const float pause = mode != nullptr ? mode->RoundEndPoseTime() : 0.0f;
	co_await engine::Seconds(pause);
	OnThinkingChanged(false);
	ParkBots();
}

void GameModeAIManager::ParkBots()
{
	for (const std::unique_ptr<BotHolder>& bot : m_BotHolders)
	{
		if (bot->m_AICharacterSceneObject)
		{
			bot->m_AICharacterSceneObject->SetPosition(PARKING_PLACE);
		}
	}
	const BrainRegistry* registry = BrainRegistry::Current();
	if (registry == nullptr)
	{
		return;
	}
	for (const TeamAIDefs::Side side : {TeamAIDefs::Side::Team1AI, TeamAIDefs::Side::Team2AI})
	{
		registry->IterateThroughBrainsFromSide(side, [](const BasicBrain& inGunOrMine) {
			if (const engine::Ref<engine::SceneObject>& root = inGunOrMine.Memory().RootTransform)
			{
				root->SetPosition(PARKING_PLACE);
			}
		});
	}
}

engine::Task GameModeAIManager::ResetBrainsPeriodic()
{
	constexpr float PERIOD = 10.0f;
	co_await ResetBrainsOnce();
	while (IsEnabled())
	{
		co_await engine::Seconds(PERIOD);
		ParkBots();
	}
}

void GameModeAIManager::DestroyAI(BotHolder& outBot)
{
	if (outBot.m_NetEntity)
	{
		engine::Network::Destroy(outBot.m_NetEntity->Holder());
	}
	OnAIDestroyed(outBot);
}

void GameModeAIManager::RemoveAI(BotHolder& inBot)
{
	DestroyAI(inBot);
	std::erase_if(m_BotHolders, [&](const std::unique_ptr<BotHolder>& inHolder) { return inHolder.get() == &inBot; });
}

void GameModeAIManager::CleanUpAIs()
{
	for (const std::unique_ptr<BotHolder>& bot : m_BotHolders)
	{
		DestroyAI(*bot);
	}
	m_BotHolders.clear();
	m_Identities = {};
}

// --- Lookup ---

std::vector<BotHolder*> GameModeAIManager::GetAllAIs() const
{
	std::vector<BotHolder*> bots;
	for (const std::unique_ptr<BotHolder>& bot : m_BotHolders)
	{
		bots.push_back(bot.get());
	}
	return bots;
}

int GameModeAIManager::CountAIs(Side inSide) const
{
	return static_cast<int>(std::count_if(m_BotHolders.begin(), m_BotHolders.end(),
	                                      [&](const auto& inBot) { return inBot->m_Side == inSide; }));
}

BotHolder* GameModeAIManager::GetAI(const engine::NetEntity* inEntity) const
{
	const auto found = std::find_if(m_BotHolders.begin(), m_BotHolders.end(), [&](const auto& inBot) {
		return inEntity != nullptr && inBot->m_NetEntity.Get() == inEntity;
	});
	return found != m_BotHolders.end() ? found->get() : nullptr;
}

BotHolder* GameModeAIManager::GetBot(const engine::SceneObject* inBody)
{
	for (BotHolder* bot : Instance() != nullptr ? Instance()->GetAllAIs() : std::vector<BotHolder*>())
	{
		if (inBody != nullptr && bot->m_AICharacterSceneObject.Get() == inBody)
		{
			return bot;
		}
	}
	return nullptr;
}

BotHolder* GameModeAIManager::GetBot(const BasicBrain* inBrain)
{
	for (BotHolder* bot : Instance() != nullptr ? Instance()->GetAllAIs() : std::vector<BotHolder*>())
	{
		if (inBrain != nullptr && bot->m_AIID == std::to_string(inBrain->GetID().ID))
		{
			return bot;
		}
	}
	return nullptr;
}

Side GameModeAIManager::SideOf(const BotHolder* inBot)
{
	return inBot != nullptr ? inBot->m_Side : Side::NoSide;
}

std::string GameModeAIManager::NameOf(const BotHolder* inBot, bool inIsColoured)
{
	if (inBot == nullptr)
	{
		return ClientManager::UnknownClient;
	}
	const char* const colour = inBot->m_Side == Side::SideBlue ? ColorDefs::CopBlueHex : ColorDefs::HeisterRedHex;
	return inIsColoured ? RichText::Coloured(colour, inBot->m_Name) : inBot->m_Name;
}

std::string GameModeAIManager::GetAIName(const engine::SceneObject* inBody, bool inIsColoured) const
{
	return NameOf(GetBot(inBody), inIsColoured);
}

std::string GameModeAIManager::GetAIName(const engine::NetEntity* inEntity, bool inIsColoured) const
{
	return NameOf(GetAI(inEntity), inIsColoured);
}
