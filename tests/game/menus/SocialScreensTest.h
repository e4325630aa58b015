#pragma once

#include "apps/scripted/SampleAccount.h"
#include "engine/core/Scene.h"
#include "engine/render/Screen.h"
#include "engine/ui/Label.h"
#include "game/ExecutionOrder.h"
#include "game/backend/account/WritableAccount.h"
#include "game/core/messages/Messenger.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/widgets/UiToggle.h"
#include "game/settings/options/SettingsManager.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

// The menu of a player with friends, on a mock backend.
class SocialScreensTest : public testing::Test
{
protected:
	void SetUp() override
	{
		SetUpExecutionOrder();
		Settings::SettingsManager::Init();
		engine::Screen::SetResolution(1920, 1080);
		ASSERT_TRUE(SampleAccount::Load());
		m_Backend = &FakeBackend::Install();
		m_Backend->On("LoginWithCustomID", R"({"SessionTicket": "session"})");
		m_Backend->LoginWithCustomID({}, {}, {});
		m_Backend->On("GetFriendLeaderboard", R"({"Leaderboard": []})");
		m_Backend->On("GetSharedGroupData", R"({"Data": {}, "Members": []})");
		m_Backend->On("GetLeaderboard", R"({"Leaderboard": []})");
		for (const char* function : {"SaveLastOnline", "AcceptFriendRequest", "CancelFriendRequest", "RemoveFriend"})
		{
			m_Backend->On(std::string("ExecuteCloudScript:") + function, "{}");
		}
		AnswerFriends({});
		engine::Scenes::Load("NewMainMenu");
		Play(0.5);
	}
	void TearDown() override
	{
		engine::Scenes::Clear();
		BackendService::SetCurrent(nullptr);
		WritableAccount::Reset();
	}

	static void Play(double inSeconds) { RunFrames(inSeconds, 1000.0); }
	static MainMenuManager& Menu() { return *MainMenuManager::Instance(); }
	static engine::SceneObject* Find(const std::string& inPath) { return engine::FindObject("Screen")->Find(inPath); }
	static std::string TextOf(const std::string& inPath) { return Find(inPath)->GetComponent<engine::Label>()->Text(); }
	static bool IsSeen(const std::string& inPath) { return Find(inPath)->IsActive(); }
	static void SelectTab(const std::string& inPath) { Find(inPath)->GetComponent<UiToggle>()->InternalToggle(); }

	void AnswerFriends(const std::vector<std::string>& inNames)
	{
		Json::List friends;
		for (const std::string& name : inNames)
		{
			friends.push_back(Json::Object{{"FriendPlayFabId", "id of " + name},
			                               {"Profile", Json::Object{{"DisplayName", name}, {"AvatarUrl", "3"}}}});
		}
		m_Backend->On("GetFriendsList", [friends](const Json&) { return Json(Json::Object{{"Friends", friends}}); });
	}

	FakeBackend* m_Backend = nullptr;
};

inline std::vector<FriendItemInfo> MakeFriends(int inCount)
{
	std::vector<FriendItemInfo> friends;
	for (int i = 0; i < inCount; ++i)
	{
		friends.push_back(
		    {.PlayerName = "Friend " + std::to_string(i), .AvatarIndex = 1, .PlayFabId = std::to_string(i)});
	}
	return friends;
}
