#include "engine/core/Storage.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/matchmaking/PlayFabClientOperations.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/social/PlayerFriends.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/JsonRecord.h"

#include "tests/game/backend/RealServiceTest.h"
#include "tests/support/TestBackend.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <iterator>

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(RealServiceTest, EveryLinkedDeviceLogsInToTheAccount)
{
	struct Device
	{
		RealServiceTest::LogIn Enter;
		RealServiceTest::Link Link;
		std::string DeviceLoginRequest::*LoginId;
		std::string LinkDeviceRequest::*LinkId;
	};
	const Device devices[] = {
	    {&BackendService::LoginWithCustomID, &BackendService::LinkCustomID, &DeviceLoginRequest::CustomId,
	     &LinkDeviceRequest::CustomId},
	    {&BackendService::LoginWithAndroidDeviceID, &BackendService::LinkAndroidDeviceID,
	     &DeviceLoginRequest::AndroidDeviceId, &LinkDeviceRequest::AndroidDeviceId},
	    {&BackendService::LoginWithIOSDeviceID, &BackendService::LinkIOSDeviceID, &DeviceLoginRequest::DeviceId,
	     &LinkDeviceRequest::DeviceId},
	};
	for (const Device& device : devices)
	{
		DeviceLoginRequest login;
		login.*device.LoginId = "phone" + LONG_SECRET;
		LinkDeviceRequest link;
		link.*device.LinkId = login.*device.LoginId;

		Ask(device.Enter, login);
		EXPECT_EQ(m_Error, BackendError::NotFound) << "the client didn't ask for a new account";
		const std::string anna = Enter("Anna");
		Ask(device.Link, link);
		EXPECT_EQ(m_Error, 0);
		EXPECT_EQ(Ask(device.Enter, login).PlayFabId, anna);

		const std::string boris = Enter("Boris");
		Ask(device.Link, link);
		EXPECT_EQ(m_Error, BackendError::LinkedAccountAlreadyClaimed);
		link.ForceLink = true;
		Ask(device.Link, link);
		EXPECT_EQ(Ask(device.Enter, login).PlayFabId, boris);
	}
}

TEST_F(RealServiceTest, AccountCanBeUsedOnOneDeviceAtATime)
{
	const auto enter = [](const char* inDevice) {
		engine::Preferences::SetText("DeviceId", inDevice);
		PfAuthentication::LoginWithDeviceId(true);
		return !PfAuthentication::AnotherDeviceConnected;
	};
	EXPECT_TRUE(enter("phone"));
	EXPECT_TRUE(enter("phone"));
	m_Service.Pass(service::MINUTE);
	EXPECT_FALSE(enter("tablet"));
	EXPECT_FALSE(enter("tablet")) << "the phone is still playing";
	m_Service.Pass(6 * service::MINUTE);
	EXPECT_TRUE(enter("tablet"));
	EXPECT_FALSE(enter("phone"));
}

TEST_F(RealServiceTest, PurchaseCostsAndGrantsWhatTheShopShows)
{
	Enter("Anna");
	const auto catalog = Ask(&BackendService::GetCatalogItems, {"Shop"}).Catalog;
	const auto store = Ask(&BackendService::GetStoreItems, {"Shop", "CashShop"}).Store;
	ASSERT_FALSE(store.empty());
	const StoreItem& offer = store.front();
	const auto item = std::find_if(catalog.begin(), catalog.end(),
	                               [&](const CatalogItem& inItem) { return inItem.ItemId == offer.ItemId; });
	ASSERT_NE(item, catalog.end());
	EXPECT_FALSE(item->ItemImageUrl.empty());

	const auto before = Money();
	const std::int64_t price = *offer.VirtualCurrencyPrices.Find("GO");
	Ask(&BackendService::PurchaseItem, {"Shop", "CashShop", offer.ItemId, "GO", price - 1});
	EXPECT_EQ(m_Error, BackendError::BadRequest);
	EXPECT_EQ(Money(), before);
	Ask(&BackendService::PurchaseItem, {"Shop", "CashShop", offer.ItemId, "GO", price});
	EXPECT_EQ(m_Error, 0);
	const auto after = Money();
	EXPECT_EQ(after.at("GO"), before.at("GO") - price);
	EXPECT_EQ(after.at("CA"), before.at("CA") + *item->Bundle.BundledVirtualCurrencies.Find("CA"));
}

TEST_F(RealServiceTest, UserDataPersistAndTitleDataAreReadable)
{
	const std::string anna = Enter("Anna");
	Ask(&BackendService::UpdateUserData, {{{"TutorialPlayed", "yes"}}, "Private"});
	EXPECT_EQ(Ask(&BackendService::GetUserData, {{"TutorialPlayed"}}).Data.Find("TutorialPlayed")->Value, "yes");
	Ask(&BackendService::UpdateUserData, {{{"Rank", "30"}}, "Private"});
	EXPECT_NE(m_Error, 0);
	Ask(&BackendService::UpdateAvatarUrl, {"7"});
	const PlayerProfile profile = Ask(&BackendService::GetPlayerProfile, {anna}).PlayerProfile;
	EXPECT_EQ(profile.DisplayName, "Anna");
	EXPECT_EQ(profile.AvatarUrl, "7");
	Ask(&BackendService::WritePlayerEvent, {"tutorial_done", Json::Object{{"Seconds", 90}}});
	EXPECT_EQ(m_Error, 0);

	const auto news = Ask(&BackendService::GetTitleNews, {2}).News;
	ASSERT_EQ(news.size(), 2u);
	EXPECT_FALSE(JsonRecord::Parse<NewsContent>(news[0].Body).Description.empty());
	const auto title = Ask(&BackendService::GetTitleData, {{"CashRarity", "Nowhere"}}).Data;
	ASSERT_EQ(title.Size(), 1u);
	EXPECT_GT(JsonRecord::Parse<CashRarity>(*title.Find("CashRarity")).Legendary, 1);
	Ask(&BackendService::GetContentDownloadUrl, {"../TitleData.json", false});
	EXPECT_NE(m_Error, 0);
}

TEST_F(RealServiceTest, FriendsAppearInListsLeaderboardsAndInvitations)
{
	const TestBackend::Player boris = m_Service.Login("Boris");
	const TestBackend::Player clara = m_Service.Login("Clara");
	const std::string anna = Enter("Anna");
	for (const auto& [player, name] : {std::pair(boris, "Boris"), {clara, "Clara"}})
	{
		m_Service.Call(player, "UpdateUserTitleDisplayName", {{"DisplayName", name}});
		m_Service.Run(player, "AddFriendRequest", {{"UserName", name}, {"FriendName", "Anna"}});
		m_Service.Change(player, [](service::Account& inAccount) { inAccount.SetStatistic("ElitePoints", 4); });
	}
	PfGameData::GetLoginData(false); // loads the server time, by which invitations expire
	ASSERT_TRUE(PfGameData::ServerTime);
	PlayerFriends::GetFriendRequests();
	ASSERT_EQ(PfPlayerData::FriendRequestList.size(), 2u);
	PlayerFriends::AcceptFriendRequest({"Boris", boris.Id});
	ASSERT_EQ(PfPlayerData::FriendsList.size(), 1u);
	EXPECT_EQ(PfPlayerData::FriendsList[0].PlayFabId, boris.Id);

	std::vector<std::string> invitations;
	PlayerFriends::OnInvitation.Add(
	    [&](const InvitationRequest& inRequest) { invitations.push_back(inRequest.UserName + inRequest.GameId); });
	m_Service.Run(boris, "CreatePrelobbyB", {{"PrelobbyId", "0123456"}, {"PlayerData", ""}, {"Category", "Casual"}});
	m_Service.Run(boris, "SendPlayInvitation", {{"UserName", "Anna"}, {"GameId", "0123456"}});
	PlayerFriends::GetFriendRequests();
	PlayerFriends::GetFriendRequests();
	EXPECT_THAT(invitations, ElementsAre("Boris0123456"));
	ASSERT_EQ(PfPlayerData::FriendRequestList.size(), 1u);
	EXPECT_EQ(PfPlayerData::FriendRequestList[0].PlayerName, "Clara");

	const LeaderboardRequest ladder{"ElitePoints", 0, 10, {}};
	const LeaderboardResult all = Ask(&BackendService::GetLeaderboard, ladder);
	EXPECT_EQ(all.Leaderboard.size(), 2u);
	EXPECT_TRUE(all.NextReset);
	const LeaderboardResult friends = Ask(&BackendService::GetFriendLeaderboard, ladder);
	ASSERT_EQ(friends.Leaderboard.size(), 1u);
	EXPECT_EQ(friends.Leaderboard[0].DisplayName, "Boris");
	EXPECT_EQ(friends.Leaderboard[0].StatValue, 4);
	const auto versions = Ask(&BackendService::GetPlayerStatisticVersions, {"ElitePoints"}).StatisticVersions;
	ASSERT_FALSE(versions.empty());
	EXPECT_EQ(versions.back().Version, all.Version);
	EXPECT_THAT(Ask(&BackendService::GetLeaderboardAroundPlayer, ladder).Leaderboard, IsEmpty())
	    << "she isn't on the leaderboard";
}

TEST_F(RealServiceTest, OnlyTheOwnMatchCanBeRejoined)
{
	Enter("Anna");
	const auto asServer = [&](const char* inPath, const char* inBody) {
		return m_Service.Request("POST", std::string("/v1/ostrane/") + inPath, inBody, "X-Authentication-Server",
		                         TestBackend::MATCHMAKING_KEY);
	};
	asServer("lobby", R"({"Build": "Test12", "GameMode": "", "Region": "EUWest", "ServerIPv4": "127.0.0.1",
	                      "ServerIPv6": "::1", "ServerPort": 7001})");
	m_Service.Request("PUT", "/v1/ostrane/matchmaking",
	                  R"({"Build": "Test12", "GameMode": "EasyQuickMatch", "Region": "EUWest"})",
	                  "X-Authentication-Client", m_Direct->SessionTicket());

	const auto find = [&](const std::string& inRegion) {
		const auto result = std::make_shared<PlayFabGetGamesResult>();
		Run(PlayFabClientOperations::GetCurrentGames(result, inRegion, "Test12", "EasyQuickMatch"));
		return *result;
	};
	const PlayFabGetGamesResult games = find("EUWest");
	ASSERT_TRUE(games.m_IsSuccessful);
	ASSERT_EQ(games.m_ActionResult->Games.size(), 1u);
	const GameInfo& game = games.m_ActionResult->Games[0];
	EXPECT_EQ(game.ServerPort, 7001);
	EXPECT_FALSE(find("Elsewhere").m_IsSuccessful);

	const auto way = std::make_shared<PlayFabMatchMakeResult>();
	Run(PlayFabClientOperations::FindServer(way, game));
	ASSERT_TRUE(way->m_IsSuccessful);
	EXPECT_EQ(way->m_ActionResult->ServerIPV4Address, "127.0.0.1");
	EXPECT_EQ(way->m_ActionResult->ServerPort, 7001);
	EXPECT_FALSE(way->m_ActionResult->Ticket.empty());

	Enter("Boris");
	EXPECT_FALSE(find("EUWest").m_IsSuccessful);
}

TEST_F(RealServiceTest, UnsupportedRequestsAreRefused)
{
	constexpr int NOT_CONFIGURED = 7;
	Enter("Anna");
	const std::string session = m_Direct->SessionTicket();
	const std::function<void()> requests[] = {
	    [&] {
		    Ask(&BackendService::LoginWithFacebook, {"token", true, {}});
	    },
	    [&] {
		    Ask(&BackendService::LinkFacebookAccount, {"token", true});
	    },
	    [&] { Ask(&BackendService::GetPlayFabIDsFromFacebookIDs, {{"1234"}}); },
	    [&] {
		    Ask(&BackendService::RegisterPlayFabUser, {"ostrane", "anna@example.com", "secret", false});
	    },
	    [&] {
		    Ask(&BackendService::SendAccountRecoveryEmail, {"ostrane", "anna@example.com"});
	    },
	};
	for (const std::function<void()>& request : requests)
	{
		request();
		EXPECT_EQ(m_Error, NOT_CONFIGURED);
	}
	EXPECT_EQ(m_Direct->SessionTicket(), session) << "she is still logged in";
}

TEST_F(RealServiceTest, DailyOfferIsBoughtOnlyOnce)
{
	Enter("Anna");
	m_Service.Change(m_Service.Login("Anna"), [](service::Account& inAccount) { inAccount.Earn(100'000, 0); });
	PfGameData::GetLoginData(false);
	ASSERT_FALSE(PfPlayerData::DailyOffers.IsEmpty());
	const DailyOfferData offer = std::prev(PfPlayerData::DailyOffers.end())->second; // cards
	const std::int64_t cash = Money().at("CA");
	bool isRefused = false;
	PlayerActions::OnRefused.Add([&] { isRefused = true; });
	PlayerActions::PurchaseDailyOffer(DailyOffer(offer), 1);
	const std::int64_t left = Money().at("CA");
	EXPECT_LT(left, cash);
	PlayerActions::PurchaseDailyOffer(DailyOffer(offer), 1);
	EXPECT_EQ(Money().at("CA"), left);
	EXPECT_FALSE(isRefused);
	PlayerActions::GetAppMigrationStatus();
	ASSERT_TRUE(PfPlayerData::MigrationStatus);
	EXPECT_EQ(PfPlayerData::MigrationStatus->Status, 2) << "there is no migration";
}
