#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/net/schema/EventListeners.h"
#include "game/stats/records/ClientGameRoundStatsHolder.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"
#include "game/stats/results/MostValuablePlayerToken.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Connection;
}

namespace MultiplayerDefs
{
enum class Side : int;
}

class MenuModels;
class MostValuablePlayerItem;

// MVP award: the server determines the best players of the match and sends them to all clients. On a client, this is
// the podium that shows the first four of them.
class MostValuablePlayerLoader final : public engine::Component
{
public:
	using AchievementType = MostValuablePlayerToken::Player::AchievementType;
	using Player = MostValuablePlayerToken::Player;

	static constexpr int SafeMultiplier = 2;

	struct BestPlayerData
	{
		std::string m_ID; // backend ID, or the bot's ID
		std::string m_Name;
		int m_SpriteIndex = 0;
		ClassBuild m_Build;
		int m_Score = 0;
		ClientIndividualStatsHolder m_ClientStats;
		// In ascending order of value. Only the last one is shown.
		std::vector<AchievementType> m_AchievementList;
	};

	// --- On the server ---
	// Players and bots of that side, or of both for `NoSide`, best first.
	static std::vector<BestPlayerData> CompileBestPlayerDataList(MultiplayerDefs::Side inSide);
	// Sends the players of the winning team, or of both teams after a draw.
	static void SendMostValuablePlayerMessage();
	// Sends the same award to a client that rejoins when the others already have it.
	static void SendAwardToLateClient(engine::Connection& inClient);
	// Makes each player be shown for a different achievement. Players without one get an unused one.
	static void AssignFakeAchievements(std::vector<BestPlayerData>& outList);

	// --- The podium ---
	engine::Task LoadCharacters(std::vector<Player> inPlayers);
	// Sets the pose of a menu model: the one with that ID, or for -1 a random one, which is removed from the pool.
	static engine::Task SetPose(engine::Ref<engine::SceneObject> inModel, std::shared_ptr<std::vector<int>> outPosePool,
	                            int inPoseId);
	// Poses the model's hands for that weapon.
	static engine::Task SetWeaponPose(std::string inWeapon, engine::Ref<engine::SceneObject> inModel);
	static void SetTint(const engine::SceneObject& inModel, int inPosition);

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;

	// --- Not called yet ---
	// Takes the last big and the last small weapon of the list.
	static ClassBuild CreateBuildForAI(PlayerDefs::PlayerCharacter inCharacter, MaskDefs::MaskID inMask,
	                                   const std::vector<WeaponDefs::WeaponID>& inWeapons, ArmorDefs::ArmorID inArmor);
	// For viewing the podium without a match.
	static std::vector<Player> GetFakeData();

private:
	using TeamStats = std::vector<ClientGameRoundStatsHolder>;

	engine::Task ShowPlayers();
	void OnClientMatchStatsChanged(const TeamStats& inTeams, const ClientIndividualStatsHolder& inPlayer,
	                               float inRoundTime);
	engine::Task LoadItems(Player inPlayer, int inPosition, std::shared_ptr<std::vector<int>> outPosePool);

	static inline std::shared_ptr<MostValuablePlayerToken> s_SentAward; // nullptr before the first one

	engine::Ref<engine::SceneObject> m_RootTransform;
	std::vector<engine::Ref<engine::SceneObject>> m_Transforms; // positions on the podium, best first
	std::vector<engine::Ref<MostValuablePlayerItem>> m_AchievementItems;

	bool m_HasTeamStats = false;
	engine::Ref<engine::SceneObject> m_CharacterGO; // the character loaded last
};

// Stores the last award received until the next match begins, even after the match's scene is unloaded.
class MostValuablePlayerEventListenner final : public GlobalEventListener
{
public:
	using Players = std::vector<MostValuablePlayerToken::Player>;

	// nullptr before the first award.
	static const std::shared_ptr<const Players>& LastReceivedBuilds() { return s_LastReceivedBuilds; }
	static void PrepareMostValuablePlayers(const MostValuablePlayerToken& inToken);

	void HandleCreated() override { s_LastReceivedBuilds = nullptr; }
	void OnEvent(G_MostValuablePlayers& inEvent) override;

private:
	static inline std::shared_ptr<const Players> s_LastReceivedBuilds;
};
