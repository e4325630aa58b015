#include "engine/core/ComponentType.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Storage.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiManager.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PlayerLoadouts.h"
#include "game/backend/services/CdnManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/core/text/Dates.h"
#include "game/core/text/LocalizationMessage.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/startup/LoginManager.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/FakeHttpServer.h"
#include "tests/support/LogLines.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <functional>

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

void ClickButton(const char* inScreen, const char* inPath)
{
	engine::FindObject(inScreen)->Find(inPath)->GetComponent<engine::Button>()->Click();
}

} // namespace

TEST(StartUpTest, FailedStartShowsOneNoticeThatRestarts)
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

// Otherwise the log would not say why the player finds no match: those of the same build may play another title.
TEST(StartUpTest, FailedLookUpOfTheTitleIsLogged)
{
	const FakeHttpServer service([](const FakeHttpServer::Request&) { return FakeHttpServer::Reply{.IsLost = true}; });
	FakeBackend::Install().SetAddress(service.Address());
	const LogLines log;
	Scenes::Load("AssetBundles");
	EXPECT_TRUE(RunFramesUntil(
	    [&] {
		    return std::any_of(log.Complaints().begin(), log.Complaints().end(), [](const std::string& inLine) {
			    return inLine.starts_with("The backend does not say which title serves this build");
		    });
	    },
	    20.0));
}

TEST(StartUpTest, UnansweredLoadTimesOut)
{
	FakeBackend::Install().SetHeld(true);
	Scenes::Load("FirstLoading");
	RunFrames(50.0, 1000.0);
	EXPECT_EQ(CountNotices(), 0);
	RunFrames(15.0, 1000.0);
	EXPECT_EQ(CountNotices(), 1);
}

TEST(StartUpTest, LoginRequiresAcceptingTheTerms)
{
	FakeBackend::Install().SetHeld(true);
	Scenes::Load("LoginMenu");
	RunFrames(0.5, 1000.0);
	auto& login = *engine::FindComponent<LoginManager>();
	const std::function<void()> ways[] = {
	    [] { UiManager::OnBackPressed(); },
	    [] { ClickButton("Notification_Policies", "Panel/Buttons/Close"); },
	};
	for (const auto& close : ways)
	{
		login.LoginAsGuest();
		Messenger<>::Broadcast(Messages::LoginSuccess);
		RunFrames(0.5, 1000.0);
		EXPECT_TRUE(UiManager::IsVisible("Notification_Policies"));
		EXPECT_TRUE(Scenes::IsLoaded("LoginMenu"));
		EXPECT_EQ(engine::Preferences::Number("AcceptedTerms"), 0);
		close();
		RunFrames(0.5, 1000.0);
		EXPECT_FALSE(UiManager::IsVisible("Notification_Policies"));
	}

	engine::FindComponent<engine::Toggle>()->SetOn(true);
	EXPECT_EQ(engine::FindObject("Continue")->GetComponent<engine::Label>()->Text(), "All set");
	login.LoginAsGuest();
	RunFrames(0.5, 1000.0);
	EXPECT_TRUE(Scenes::IsLoaded("IntroMovie"));
	EXPECT_TRUE(RunFramesUntil([] { return Scenes::IsLoaded("FirstLoading"); }, 10.0));
	EXPECT_EQ(engine::Preferences::Number("AcceptedTerms"), 1);
}

TEST(StartUpTest, TermsCanBeReadBeforeTheLogin)
{
	::setenv("PATH", "/", 1); // without a browser, a notice names the file
	FakeBackend::Install().SetHeld(true);
	Scenes::Load("LoginMenu");
	RunFrames(0.5, 1000.0);
	for (const auto& [button, page] :
	     {std::pair("Terms", "Legal/TermsOfService.html"), {"Privacy", "Legal/PrivacyPolicy.html"}})
	{
		ClickButton("Welcome", button);
		RunFrames(0.5, 1000.0);
		ASSERT_EQ(CountNotices(), 1);
		const std::string file = engine::Resources::DataFolder() + "/" + page;
		const engine::SceneObject& notice = engine::FindComponent<engine::UiNotice>()->Holder();
		EXPECT_THAT(notice.Find("Panel/Message")->GetComponent<engine::Label>()->Text(), testing::HasSubstr(file));
		EXPECT_TRUE(std::filesystem::exists(file));
		CloseNotice();
	}
}

TEST(StartUpTest, DeviceLoginUsesASecretThatAppearsNowhereElse)
{
	FakeBackend& backend = FakeBackend::Install();
	backend.On("LoginWithCustomID", R"({"SessionTicket": "session", "PlayFabId": "1234", "NewlyCreated": true})");
	backend.On("ExecuteCloudScript:CreateBasicData", "null");
	int logins = 0;
	Messenger<>::AddListener(Messages::LoginSuccess, [&] { ++logins; });
	PfBridge::PerformError();
	const engine::Ref<engine::UiNotice> oldError(engine::FindComponent<engine::UiNotice>());
	PfAuthentication::LoginWithDeviceId(true);
	RunFrames(1.0, 1000.0);
	EXPECT_EQ(logins, 1);
	EXPECT_FALSE(oldError) << "the old error is cleared";
	EXPECT_FALSE(Scenes::IsLoaded("Initializer"));
	ASSERT_FALSE(backend.Requests().empty());
	const std::string secret = backend.Requests()[0].second.Find("CustomId")->ToText();
	EXPECT_GE(secret.size(), 32u);
	EXPECT_EQ(secret.find(PfAuthentication::GetRealDeviceId()), std::string::npos) << "the device ID appears in events";
	for (const auto& [name, request] : backend.Requests())
	{
		if (name != "LoginWithCustomID")
		{
			EXPECT_EQ(request.Write().find(secret), std::string::npos) << name;
		}
	}
}

TEST(StartUpTest, LoginIsRefusedDuringMaintenance)
{
	FakeBackend& backend = FakeBackend::Install();
	int logins = 0;
	Messenger<>::AddListener(Messages::LoginSuccess, [&] { ++logins; });
	for (const auto& [state, notices] : {std::pair("1", 1), {"0", 0}})
	{
		backend.On(
		    "LoginWithCustomID",
		    std::string(
		        R"({"SessionTicket": "s", "PlayFabId": "1", "NewlyCreated": true, "InfoResultPayload": {"TitleData": )") +
		        R"({"ServerIsOnMaintenance": ")" + state + R"("}}})");
		backend.On("ExecuteCloudScript:CreateBasicData", "null");
		backend.On("UpdateUserData", "{}");
		PfAuthentication::LoginWithDeviceId(true);
		RunFrames(1.0, 1000.0);
		EXPECT_EQ(CountNotices(), notices);
		EXPECT_EQ(logins, 1 - notices);
		if (const auto* notice = engine::FindComponent<engine::UiNotice>())
		{
			EXPECT_EQ(notice->Holder().Find("Panel/Title")->GetComponent<engine::Label>()->Text(), "Maintenance");
		}
	}
}

TEST(StartUpTest, NewsAreFetchedOnlyIfThereAreNewOnes)
{
	FakeBackend& backend = FakeBackend::Install();
	backend.On("GetTitleNews", R"({"News": [{"NewsId": "n1", "Title": "Hello", "Body": "{}", "Timestamp": ""}]})");
	struct Case
	{
		int Latest; // according to the title data
		int Requests;
	};
	for (const auto& [latest, requests] : {Case{3, 1}, Case{3, 1}, Case{4, 2}, Case{4, 2}})
	{
		WritableAccount::Title = {};
		WritableAccount::Title.LatestPublishedNewsId = latest;
		PfGameData::GetTitleNews();
		RunFrames(0.5, 1000.0);
		EXPECT_EQ(backend.CountOf("GetTitleNews"), requests) << latest;
		ASSERT_EQ(PfGameData::TitleNews.size(), 1u);
		EXPECT_EQ(PfGameData::TitleNews[0].Title, "Hello");
	}
	engine::Preferences::SetText(GlobalStrings::LocalNews, "[{");
	PfGameData::GetTitleNews();
	RunFrames(0.5, 1000.0);
	EXPECT_EQ(backend.CountOf("GetTitleNews"), 3) << "the stored news are damaged";
}

TEST(StartUpTest, LoginRecordWithoutResponseShowsNoErrorInTheMenu)
{
	struct Case
	{
		bool IsInMenu;
		int Error;
		bool HasRaisedBegin;
	};
	constexpr int STORAGE_FAILED = 8;
	constexpr Case CASES[] = {
	    {true, BackendError::NoResponse, false}, {true, STORAGE_FAILED, true}, {false, BackendError::NoResponse, true}};
	FakeBackend& backend = FakeBackend::Install();
	for (const Case& row : CASES)
	{
		backend.Refuse("UpdateUserData", row.Error);
		PfAuthentication::SaveNewLoginData(row.IsInMenu);
		RunFrames(1.0, 1000.0);
		EXPECT_EQ(engine::FindComponent<engine::UiNotice>() != nullptr, row.HasRaisedBegin)
		    << row.IsInMenu << row.Error;
		PfBridge::HideNotification();
		RunFrames(0.1, 1000.0);
	}
}

TEST(StartUpTest, LoginRecordUsesServerTimeInsteadOfTheLocalClock)
{
	FakeBackend& backend = FakeBackend::Install();
	const std::int64_t time = Dates::Parse("2001-09-09T01:46:40.000Z").value_or(0);
	WritableAccount::Title.ServerTime = ServerTime{.Time = time, .ClientTime = ServerTime::LocalTimeMs()};
	PfAuthentication::SaveNewLoginData(true);
	EXPECT_NE(backend.Requests().back().second.Write().find("2001-09-09T01:46:4"), std::string::npos)
	    << "the next login compares it with the backend's time";
}

TEST(StartUpTest, DamagedCachedTextsAreFetchedAgain)
{
	WritableAccount::Title.CdnLocalizationTextId = "Texts7";
	engine::Preferences::SetText(GlobalStrings::CdnLocTextIdKey, "Texts7");
	for (const auto& [kept, requests] : {std::pair("KEYID\tEnglish\nhi\tGood day", 0), {"KEYI", 1}, {"", 1}})
	{
		FakeBackend& backend = FakeBackend::Install();
		backend.On("GetContentDownloadUrl", R"({"URL": ""})");
		engine::Preferences::SetText(GlobalStrings::CdnCachedContentKey, kept);
		engine::SceneObject::Create("Texts").AddComponent<CdnManager>();
		RunFrames(0.5, 1000.0);
		EXPECT_EQ(backend.CountOf("GetContentDownloadUrl"), requests) << kept;
	}
}

TEST(StartUpTest, CachedTextsFollowTheLanguage)
{
	WritableAccount::Title.CdnLocalizationTextId = "Texts7";
	engine::Preferences::SetText(GlobalStrings::CdnLocTextIdKey, "Texts7");
	engine::Preferences::SetText(GlobalStrings::CdnCachedContentKey, "KEYID\tEnglish\tRussian\nhi\tGood day\tПривет");
	engine::SceneObject::Create("Texts").AddComponent<CdnManager>();
	RunFrames(0.1, 1000.0);
	TextLocalization::TextBase::SetCurrentLanguage("Russian");
	TextLocalization::SendOnLocalize();
	EXPECT_EQ(TextLocalization::TextBase::Get("hi"), "Привет");
	TextLocalization::TextBase::SetCurrentLanguage("English");
}

TEST(StartUpTest, UnreadableLoginFileIsKept)
{
	FakeBackend& backend = FakeBackend::Install();
	const std::string file = engine::Storage::Folder() + "/login";
	std::filesystem::create_directories(file); // can be opened, but not read
	PfAuthentication::LoginWithDeviceId(true);
	RunFrames(1.0, 1000.0);
	EXPECT_TRUE(backend.Requests().empty()) << "a new account would replace the old one";
	EXPECT_EQ(CountNotices(), 1);
	EXPECT_TRUE(std::filesystem::is_directory(file));
}

TEST(StartUpTest, RefusedRequestsShowAnError)
{
	FakeBackend& backend = FakeBackend::Install();
	for (const char* function : {"GetLoginData", "GetPlayerLoadoutsClient"})
	{
		backend.On(std::string("ExecuteCloudScript:") + function, R"({"Error": true})");
	}
	const std::function<void()> requests[] = {
	    [] { PfGameData::GetLoginData(false); },
	    [] { PlayerLoadouts::GetPlayerLoadouts(); },
	};
	for (const std::function<void()>& request : requests)
	{
		request();
		RunFrames(0.5, 1000.0);
		EXPECT_EQ(CountNotices(), 1) << backend.Requests().back().first;
		PfBridge::HideNotification();
		RunFrames(0.5, 1000.0);
	}
	EXPECT_FALSE(PfGameData::ServerTime);

	PfBridge::ShowRefusal();
	EXPECT_EQ(CountNotices(), 1);
	PfBridge::HideNotification(); // as at the beginning of a match
	RunFrames(0.5, 1000.0);
	EXPECT_EQ(CountNotices(), 0);
}
