#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiManager.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/account/PfBridge.h"
#include "game/core/messages/Messenger.h"
#include "game/menus/startup/LoginManager.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Scenes;
using engine::UiManager;

namespace
{

int CountNotices()
{
	return static_cast<int>(engine::FindComponents<engine::UiNotice>().size());
}

void CloseNotice()
{
	engine::FindComponent<engine::UiNotice>()->Hide();
	RunFrames(0.5, 1000.0);
}

} // namespace

TEST(StartUpTest, WhateverFailsShowsOneNoticeThatStartsAgain)
{
	for (const char* scene : {"AssetBundles", "FirstLoading"})
	{
		FakeBackend::Install();
		Scenes::Load(scene);
		RunFrames(8.0, 1000.0);
		EXPECT_EQ(CountNotices(), 1) << scene;
		EXPECT_TRUE(Scenes::IsLoaded(scene));
		CloseNotice();
		EXPECT_TRUE(Scenes::IsLoaded("Initializer")) << scene;
		EXPECT_EQ(CountNotices(), 0);
	}
}

TEST(StartUpTest, ALoadThatNobodyAnswersEnds)
{
	FakeBackend::Install().SetHeld(true);
	Scenes::Load("FirstLoading");
	RunFrames(50.0, 1000.0);
	EXPECT_EQ(CountNotices(), 0);
	RunFrames(15.0, 1000.0);
	EXPECT_EQ(CountNotices(), 1);
}

TEST(StartUpTest, OnlyWhoAcceptsTheTermsGoesOn)
{
	FakeBackend::Install().SetHeld(true);
	Scenes::Load("LoginMenu");
	RunFrames(0.5, 1000.0);
	auto& login = *engine::FindComponent<LoginManager>();
	login.LoginAsGuest();
	Messenger<>::Broadcast(Messages::LoginSuccess);
	RunFrames(0.5, 1000.0);
	EXPECT_TRUE(UiManager::IsVisible("Notification_Policies"));
	EXPECT_TRUE(Scenes::IsLoaded("LoginMenu"));
	EXPECT_EQ(engine::Preferences::Number("AcceptedTerms"), 0);

	engine::FindComponent<engine::Toggle>()->SetOn(true);
	login.LoginAsGuest();
	RunFrames(0.5, 1000.0);
	EXPECT_TRUE(Scenes::IsLoaded("FirstLoading"));
	EXPECT_EQ(engine::Preferences::Number("AcceptedTerms"), 1);
}

TEST(StartUpTest, ADeviceHasASecretOfItsOwn)
{
	FakeBackend& backend = FakeBackend::Install();
	backend.On("LoginWithCustomID", R"({"SessionTicket": "session", "PlayFabId": "1234", "NewlyCreated": true})");
	backend.On("ExecuteCloudScript:CreateBasicData", "null");
	int logins = 0;
	Messenger<>::AddListener(Messages::LoginSuccess, [&] { ++logins; });
	PfAuthentication::LoginWithDeviceId(true);
	RunFrames(1.0, 1000.0);
	EXPECT_EQ(logins, 1);
	ASSERT_FALSE(backend.Requests().empty());
	const std::string secret = backend.Requests()[0].second.Find("CustomId")->ToText();
	EXPECT_GE(secret.size(), 32u);
	EXPECT_EQ(secret.find(PfAuthentication::GetRealDeviceId()), std::string::npos) << "events show the device's id";
	for (const auto& [name, request] : backend.Requests())
	{
		if (name != "LoginWithCustomID")
		{
			EXPECT_EQ(request.Write().find(secret), std::string::npos) << name;
		}
	}
}
