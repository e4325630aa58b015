#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/BotIdentities.h"

#include <memory>

class InvulnerabilityPolicy;
class SpawningPolicy;
struct ClientHolder;
struct PlayerDataHolder;

// Fills the places that no player takes, on the server: makes the bots, brings them back when they die, and gives way
// to players. Whoever leaves is followed by a bot that goes on as he, and gets his place back when he returns.
class GameModeAIManager : public Singletons::ComponentSingleton<GameModeAIManager>
{
public:
	using BotHolder = ::BotHolder;

	static constexpr int PlacesOfSide = 4;

	GameModeAIManager();
	~GameModeAIManager() override;

	// Its character stands there.
	engine::Event<BotHolder&> OnAICreated;
	engine::Event<BotHolder&> OnAIDestroyed;

	// In the order of their creation.
	std::vector<BotHolder*> GetAllAIs() const;
	int CountAIs(MultiplayerDefs::Side inSide) const;
	// None when it is no bot.
	BotHolder* GetAI(const engine::NetEntity* inEntity) const;
	static BotHolder* GetBot(const engine::SceneObject* inBody);
	static BotHolder* GetBot(const BasicBrain* inBrain);
	MultiplayerDefs::Side GetAISide(const engine::SceneObject* inBody) const { return SideOf(GetBot(inBody)); }
	MultiplayerDefs::Side GetAISide(const engine::NetEntity* inEntity) const { return SideOf(GetAI(inEntity)); }
	// Coloured for texts with marks, or plain.
	std::string GetAIName(const engine::SceneObject* inBody, bool inIsColoured) const;
	std::string GetAIName(const engine::NetEntity* inEntity, bool inIsColoured) const;

	// The bots of the side with fewer players are that much stronger.
	MultiplayerDefs::Side BoostSide() const { return m_BoostSide; }
	float BoostMultiplier() const { return m_BoostMultiplier; }

	// From the bot's entity: its character has been built.
	void UpdateAISceneObject(const engine::NetEntity& inEntity, engine::SceneObject& inBody);
	// None of them stays; the sides are being swapped.
	void CleanUpAIs();

	// Which of the lobby's eight bots is a side's next one, after so many. Teams keep theirs when they change sides. -1
	// when there is none.
	static int GetSideIndex(int inCountOfSide, MultiplayerDefs::Side inSide, bool inIsSidesSwitched);

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

protected:
	virtual void OnGameStateChange();
	virtual engine::Task CreateAIs();
	virtual void CreateStandardSetOfBots();
	virtual std::string GetRandomName(MultiplayerDefs::Side inSide) { return m_Identities.GetRandomName(inSide); }
	virtual void OnAISceneObjectCreated(BotHolder& outBot);
	virtual void PlaceOnCreation(BotHolder& outBot) { SpawnAIOnCreation(outBot); }
	virtual void OnAIDied(BotHolder& outBot, const HitInfo* inHit);
	virtual engine::Task HandleRespawn(engine::Ref<BotHolder> inBot);

	// The character of the build, unless another one is given.
	void CreateAICharacter(MultiplayerDefs::Side inSide, PlayerDefs::PlayerCharacter inCharacter = {});
	void SpawnAIOnCreation(BotHolder& outBot);
	void Place(BotHolder& outBot);
	// Until each has his data, or is late.
	engine::Task WaitForPlayers();
	void ForgetPlayersPlaces();
	static void StartBrains();
	engine::Task ResetBrainsOnce();
	engine::Task ResetBrainsPeriodic();

private:
	using DissconnectInfos = std::vector<std::shared_ptr<DissconnectInfo>>;

	static MultiplayerDefs::Side SideOf(const BotHolder* inBot);
	static std::string NameOf(const BotHolder* inBot, bool inIsColoured);

	engine::Task StartOnServer();
	void GameModePropertyChanged(const std::string& inName);
	void SetBoostSide(int inBlueCount, int inRedCount);

	// --- A bot's life ---
	void CreateEntity(std::unique_ptr<BotHolder> inBot, PlayerDefs::PlayerCharacter inCharacter);
	engine::Task SendAIBuilds(engine::Ref<BotHolder> inBot);
	void DestroyAI(BotHolder& outBot);
	void RemoveAI(BotHolder& inBot);
	void ForgetGoneAttackers();

	// --- Players who come and go ---
	void OnClientLeaved(ClientHolder& inClient);
	void OnClientStartCreating(ClientHolder& inClient);
	void OnClientJoined(ClientHolder& inClient);
	void CreateAICharacter(const std::shared_ptr<DissconnectInfo>& inInfo);
	static void SetSoldierStatus(const BotHolder& inBot);
	BotHolder* FindReplacementOf(const ClientHolder& inClient) const;
	// Whose place the client takes: one with his character, or else any of his side.
	BotHolder* FindSuperfluous(const ClientHolder& inClient) const;
	engine::Task SendBuildRemoval(engine::Ref<ClientHolder> inClient);
	static engine::Task CountClients(MultiplayerDefs::Side inSide, std::shared_ptr<int> outCount);

	BotIdentities m_Identities;
	std::unique_ptr<SpawningPolicy> m_SpawningPolicy;
	std::unique_ptr<InvulnerabilityPolicy> m_InvulnerabilityPolicy;
	std::vector<std::unique_ptr<BotHolder>> m_BotHolders;
	DissconnectInfos m_DissconnectInfos; // of those who left in this round
	MultiplayerDefs::Side m_BoostSide{};
	float m_BoostMultiplier = 1.0f;
};
