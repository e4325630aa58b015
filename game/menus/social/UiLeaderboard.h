#pragma once

#include "game/backend/social/PlayerLeaderboards.h"
#include "game/menus/social/RowPortrait.h"
#include "game/menus/social/VirtualizedRows.h"

#include <string>
#include <vector>

namespace engine
{
class Image;
class Label;
} // namespace engine

// Player's row on the elite leaderboard.
class UiLeaderboardItem final : public engine::Component
{
public:
	void SetData(const LeaderboardItemInfo& inData);
	// Shows the local player without a rank.
	void SetUserUnranked();

	void HandleDestroyed() override { m_Portrait.Release(); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> Name;
	engine::Ref<engine::Label> Position;
	engine::Ref<engine::Label> Points;
	engine::Ref<engine::Label> Wins;
	engine::Ref<engine::Label> Country;
	engine::Ref<engine::Image> ProfileImage;
	engine::Ref<engine::Image> Background;
	engine::Ref<engine::Image> PositionIcon; // medal of the first three
	RowPortrait m_Portrait;
};

class UiLeaderboardList final : public VirtualizedRows<LeaderboardItemInfo, UiLeaderboardItem>
{
};

// Elite leaderboard: the season's top hundred, the top three of the previous season, and the player's own rank.
class UiEliteLeaderboardController final : public engine::Component
{
public:
	// Shows the data that is already loaded, and requests the rest.
	void LoadLeadeboard();
	void FillLeaderboard();
	void FillLastSeasonTop3();
	void FillUser();

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void OnLeaderboardDataReceived(std::string inType);
	void OnLeaderboardDataFailed();

	engine::Ref<UiLeaderboardItem> UserItem;
	engine::Ref<UiLeaderboardList> List;
	std::vector<engine::Ref<engine::Label>> CurrentTopPositions;
	std::vector<engine::Ref<engine::Label>> PreviousPositions;
	engine::Ref<engine::SceneObject> LoadingSceneobject;
	engine::Ref<engine::SceneObject> FailedSceneObject;
	engine::Ref<engine::SceneObject> Unranked;
	engine::Ref<engine::SceneObject> Header;
	engine::Ref<engine::SceneObject> UserSceneobject;
};
