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

// Bot backfill, on the server: creates bots for all slots without a player, respawns them, and removes them for joining
// players. A player who leaves gets a stand-in bot, and takes its place on returning.
class GameModeAIManager : public Singletons::ComponentSingleton<GameModeAIManager>
{
public:
	using BotHolder = ::BotHolder;

	GameModeAIManager();
	~GameModeAIManager() override;

	// The bot's character exists.
	engine::Event<BotHolder&> OnAICreated;
	engine::Event<BotHolder&> OnAIDestroyed;
	// The bots begin to think, or stop. Static, because their brains' manager may be created first.
	static inline engine::Event<bool> OnThinkingChanged;

	// In order of creation.
	std::vector<BotHolder*> GetAllAIs() const;
	int CountAIs(MultiplayerDefs::Side inSide) const;
	// Returns nullptr if it isn't a bot.
	BotHolder* GetAI(const engine::NetEntity* inEntity) const;
	static BotHolder* GetBot(const engine::SceneObject* inBody);
	static BotHolder* GetBot(const BasicBrain* inBrain);
	MultiplayerDefs::Side GetAISide(const engine::SceneObject* inBody) const { return SideOf(GetBot(inBody)); }
	MultiplayerDefs::Side GetAISide(const engine::NetEntity* inEntity) const { return SideOf(GetAI(inEntity)); }
	// As coloured rich text, or plain.
	std::string GetAIName(const engine::SceneObject* inBody, bool inIsColoured) const;
	std::string GetAIName(const engine::NetEntity* inEntity, bool inIsColoured) const;

	// The bots of the side with fewer players are stronger by this factor, or weaker if it is below 1.
	MultiplayerDefs::Side BoostSide() const { return m_BoostSide; }
	float BoostMultiplier() const { return m_BoostMultiplier; }

	// Called by the bot's entity when its character has been created.
	void UpdateAISceneObject(const engine::NetEntity& inEntity, engine::SceneObject& inBody);
	struct SpawnPose
	{
		engine::Vector3 Position;
		engine::Quaternion Rotation;
	};
	// Removes a bot for a player about to spawn. Returns the pose of their living stand-in, if any.
	std::optional<SpawnPose> OnClientStartCreating(const ClientHolder& inClient);
	// Removes all bots when the sides are swapped.
	void CleanUpAIs();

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

	// inCharacter overrides the character of the build.
	void CreateAICharacter(MultiplayerDefs::Side inSide, PlayerDefs::PlayerCharacter inCharacter = {});
	// Creates bots for all slots that no player will take.
	void FillSides();
	void SpawnAIOnCreation(BotHolder& outBot);
	void Place(BotHolder& outBot);
	// Waits for the data of each client, with a timeout.
	engine::Task WaitForPlayers();
	void ClearTakeoverFlags();
	// Moves all bots, sentry guns and mines out of the level.
	void ParkBots();
	engine::Task ResetBrainsOnce();
	engine::Task ResetBrainsPeriodic();

private:
	static MultiplayerDefs::Side SideOf(const BotHolder* inBot);
	static std::string NameOf(const BotHolder* inBot, bool inIsColoured);

	engine::Task StartOnServer();
	void GameModePropertyChanged(const std::string& inName);
	void SetBoostSide(int inBlueCount, int inRedCount);

	// --- Lifecycle of a bot ---
	void CreateEntity(std::unique_ptr<BotHolder> inBot, PlayerDefs::PlayerCharacter inCharacter);
	engine::Task SendAIBuilds(engine::Ref<BotHolder> inBot);
	void DestroyAI(BotHolder& outBot);
	void RemoveAI(BotHolder& inBot);

	// --- Slots of a side ---
	// Counts bots, and players with a body except inLeaver.
	int CountBodies(MultiplayerDefs::Side inSide, const ClientHolder* inLeaver = nullptr) const;
	// Counts bots, and players without a stand-in bot.
	int CountReservedSlots(MultiplayerDefs::Side inSide) const;
	// Removes surplus bots, first the one that was marked for inSuccessor.
	void TrimSide(MultiplayerDefs::Side inSide, const ClientHolder* inSuccessor = nullptr);
	void FillSide(MultiplayerDefs::Side inSide, int inTaken);
	void BalanceSides();
	void OnClientLeaved(ClientHolder& inClient);
	void OnClientJoined(ClientHolder& inClient);
	void Replace(ClientHolder& inClient);
	void KeepBotOf(const ClientHolder& inLeaver);
	void CreateAICharacter(const std::shared_ptr<DissconnectInfo>& inInfo);
	static void SetSoldierStatus(const BotHolder& inBot);
	BotHolder* FindReplacementOf(const ClientHolder& inClient) const;
	// Prefers a bot with inSuccessor's character. If inIsToGo is set, prefers one that is already marked for removal,
	// above all for inSuccessor; otherwise skips those.
	BotHolder* FindBotToReplace(MultiplayerDefs::Side inSide, const ClientHolder* inSuccessor, bool inIsToGo) const;
	engine::Task SendBuildRemoval(engine::Ref<ClientHolder> inClient);
	static engine::TaskOf<int> CountClients(MultiplayerDefs::Side inSide);

	int FindLobbyIndex(MultiplayerDefs::Side inSide) const;

	BotIdentities m_Identities;
	std::unique_ptr<SpawningPolicy> m_SpawningPolicy;
	std::unique_ptr<InvulnerabilityPolicy> m_InvulnerabilityPolicy;
	std::vector<std::unique_ptr<BotHolder>> m_BotHolders;
	MultiplayerDefs::Side m_BoostSide{};
	float m_BoostMultiplier = 1.0f;
};
