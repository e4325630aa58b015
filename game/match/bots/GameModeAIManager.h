#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/BotIdentities.h"

#include <memory>
#include <optional>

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

	// The bots of the side with fewer players are that much stronger, or weaker when it is below 1.
	MultiplayerDefs::Side BoostSide() const { return m_BoostSide; }
	float BoostMultiplier() const { return m_BoostMultiplier; }

	// From the bot's entity: its character has been built.
	void UpdateAISceneObject(const engine::NetEntity& inEntity, engine::SceneObject& inBody);
	struct SpawnPose
	{
		engine::Vector3 Position;
		engine::Quaternion Rotation;
	};
	// A player gets his body: a bot makes room for him. Whoever returns goes on where his own bot stands.
	std::optional<SpawnPose> OnClientStartCreating(const ClientHolder& inClient);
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
	virtual std::string GetRandomName(MultiplayerDefs::Side inSide);
	virtual int SlotsOf(MultiplayerDefs::Side inSide) const;
	virtual void OnAISceneObjectCreated(BotHolder& outBot);
	virtual void PlaceOnCreation(BotHolder& outBot) { SpawnAIOnCreation(outBot); }
	virtual void OnAIDied(BotHolder& outBot, const HitInfo* inHit);
	virtual engine::Task HandleRespawn(engine::Ref<BotHolder> inBot);

	// The character of the build, unless another one is given.
	void CreateAICharacter(MultiplayerDefs::Side inSide, PlayerDefs::PlayerCharacter inCharacter = {});
	// With bots, for all places that no player will take.
	void FillSides();
	void SpawnAIOnCreation(BotHolder& outBot);
	void Place(BotHolder& outBot);
	// Until each has his data, or is late.
	engine::Task WaitForPlayers();
	void ClearTakeoverFlags();
	static void StartBrains();
	engine::Task ResetBrainsOnce();
	engine::Task ResetBrainsPeriodic();

private:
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

	// --- Who holds the places of a side ---
	// Bots, and players with a body but for one who is leaving.
	int CountBodies(MultiplayerDefs::Side inSide, const ClientHolder* inLeaver = nullptr) const;
	// Bots, and players for whom none of them stands.
	int CountReservedSlots(MultiplayerDefs::Side inSide) const;
	// Bots that are too many go, first those with that character.
	void TrimSide(MultiplayerDefs::Side inSide, PlayerDefs::PlayerCharacter inCharacter = {});
	void FillSide(MultiplayerDefs::Side inSide, int inTaken);
	void BalanceSides();
	void OnClientLeaved(ClientHolder& inClient);
	void OnClientJoined(ClientHolder& inClient);
	void Replace(ClientHolder& inClient);
	void CreateAICharacter(const std::shared_ptr<DissconnectInfo>& inInfo);
	static void SetSoldierStatus(const BotHolder& inBot);
	BotHolder* FindReplacementOf(const ClientHolder& inClient) const;
	// One with that character, or else any of the side. When it is to go, one whose place has been given away already.
	BotHolder* FindBotToReplace(MultiplayerDefs::Side inSide, PlayerDefs::PlayerCharacter inCharacter,
	                            bool inIsToGo) const;
	engine::Task SendBuildRemoval(engine::Ref<ClientHolder> inClient);
	static engine::Task CountClients(MultiplayerDefs::Side inSide, std::shared_ptr<int> outCount);

	int FindLobbyIndex(MultiplayerDefs::Side inSide) const;

	BotIdentities m_Identities;
	std::unique_ptr<SpawningPolicy> m_SpawningPolicy;
	std::unique_ptr<InvulnerabilityPolicy> m_InvulnerabilityPolicy;
	std::vector<std::unique_ptr<BotHolder>> m_BotHolders;
	MultiplayerDefs::Side m_BoostSide{};
	float m_BoostMultiplier = 1.0f;
};
