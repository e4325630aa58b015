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

// The server finds the best players of the match and tells everybody. On a client this is the podium on which the
// first four of them stand.
class MostValuablePlayerLoader final : public engine::Component
{
public:
	using AchievementType = MostValuablePlayerToken::Player::AchievementType;
	using Player = MostValuablePlayerToken::Player;

	static constexpr int SafeMultiplier = 2;

	struct BestPlayerData
	{
		std::string m_ID; // at the backend, or the bot's
		std::string m_Name;
		int m_SpriteIndex = 0;
		ClassBuild m_Build;
		int m_Score = 0;
		ClientIndividualStatsHolder m_ClientStats;
		// Others see the last one: the greatest.
		std::vector<AchievementType> m_AchievementList;
	};

	// --- On the server ---
	// Players and bots of that side, or everybody for `NoSide`, best first.
	static std::vector<BestPlayerData> CompileBestPlayerDataList(MultiplayerDefs::Side inSide);
	// Those of the winning team, or of both after a draw.
	static void SendMostValuablePlayerMessage();
	// The same award, for one who comes back when the others have it.
	static void SendAwardToLateClient(engine::Connection& inClient);
	// Each of them is shown for something else, and nobody for nothing.
	static void AssignFakeAchievements(std::vector<BestPlayerData>& outList);
	// The last big and the last small weapon of the list.
	static ClassBuild CreateBuildForAI(PlayerDefs::PlayerCharacter inCharacter, MaskDefs::MaskID inMask,
	                                   const std::vector<WeaponDefs::WeaponID>& inWeapons, ArmorDefs::ArmorID inArmor);
	// To look at the podium without a match.
	static std::vector<Player> GetFakeData();

	// --- The podium ---
	engine::Task LoadCharacters(std::vector<Player> inPlayers);
	// Of a menu model: the pose that goes with its id, or for -1 one of the pool, which loses it.
	static engine::Task SetPose(engine::Ref<engine::SceneObject> inModel, std::shared_ptr<std::vector<int>> outPosePool,
	                            int inPoseId);
	// Holds the model's hands as that weapon wants them.
	static engine::Task SetWeaponPose(std::string inWeapon, engine::Ref<engine::SceneObject> inModel);
	static void SetTint(const engine::SceneObject& inModel, int inPosition);

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	using TeamStats = std::vector<ClientGameRoundStatsHolder>;

	engine::Task ShowPlayers();
	void OnClientMatchStatsChanged(const TeamStats& inTeams, const ClientIndividualStatsHolder& inPlayer,
	                               float inRoundTime);
	engine::Task LoadItems(Player inPlayer, int inPosition, std::shared_ptr<std::vector<int>> outPosePool);

	static inline std::shared_ptr<MostValuablePlayerToken> s_SentAward; // by this server; none before the first

	engine::Ref<engine::SceneObject> m_RootTransform;
	std::vector<engine::Ref<engine::SceneObject>> m_Transforms; // where they stand, the best first
	std::vector<engine::Ref<MostValuablePlayerItem>> m_AchievementItems;

	bool m_HasTeamStats = false;
	engine::Ref<engine::SceneObject> m_CharacterGO; // the body loaded last
};

// Keeps the last award that came, also when the match's scene is gone, until the next match begins.
class MostValuablePlayerEventListenner final : public GlobalEventListener
{
public:
	using Players = std::vector<MostValuablePlayerToken::Player>;

	// None before the first award.
	static const std::shared_ptr<const Players>& LastReceivedBuilds() { return s_LastReceivedBuilds; }
	static void PrepareMostValuablePlayers(const MostValuablePlayerToken& inToken);

	void HandleCreated() override { s_LastReceivedBuilds = nullptr; }
	void OnEvent(G_MostValuablePlayers& inEvent) override;

private:
	static inline std::shared_ptr<const Players> s_LastReceivedBuilds;
};
