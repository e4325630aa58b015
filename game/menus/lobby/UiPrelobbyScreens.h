#pragma once

#include "engine/core/Component.h"

#include <string>

class UiFriendsList;
class UiToggleGroup;

namespace engine
{
class Label;
}

// Base class of both party screens: their tabs, and the friends who can be invited.
class UiPrelobbyScreen : public engine::Component
{
public:
	static constexpr float RefreshTime = 10.0f; // seconds

	// Call it when the screen opens.
	virtual void OpenLobby();
	virtual void TabSelected(int inTabId);
	void FriendsListRefreshed();

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

protected:
	static void DescribeBase(engine::TypeDescription& outType);

	engine::Ref<UiToggleGroup> ToggleGroup;
	engine::Ref<engine::SceneObject> PrelobbyScreen;
	engine::Ref<engine::SceneObject> InfoScreen;
	engine::Ref<UiFriendsList> FriendsList;
	engine::Ref<engine::Label> NumOnlinePlayers;

private:
	void LoadFriendsList();

	float _timePassed = 0.0f;
};

// Party screen for casual matches.
class UiPrelobbyCasual final : public UiPrelobbyScreen
{
public:
	void OpenLobby() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> EstimatedWaitingTime;
};

// Party screen for ranked matches, with the leaderboard.
class UiPrelobbyRanked final : public UiPrelobbyScreen
{
public:
	void TabSelected(int inTabId) override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> LeaderboardScreen;
};
