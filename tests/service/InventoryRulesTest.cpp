#include "engine/core/Resources.h"
#include "service/functions/Drops.h"
#include "tests/support/ChangedContent.h"
#include "tests/support/TestBackend.h"
#include "tests/support/TestClock.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

// What players own, and what the rules let them do with it.

using service::Account;
using service::Document;

namespace
{

Document CardOf(TestBackend& inBackend, const TestBackend::Player& inPlayer, const std::string& inItem)
{
	const Document load = inBackend.Load(inPlayer);
	for (const Document& card : load.at("UserInventory"))
	{
		if (card.at("ItemId") == inItem)
		{
			return card;
		}
	}
	return {};
}

int SlotId(TestBackend& inBackend, const TestBackend::Player& inPlayer, int inSlot)
{
	return inBackend.ReadOnly(inPlayer, "Safes").at(static_cast<std::size_t>(inSlot)).at("Id");
}

void GiveSafe(TestBackend& inBackend, const TestBackend::Player& inPlayer, int inSafe)
{
	const Document given = inBackend.RunAsServer(
	    "GiveSafeToFirstAvailableSlot",
	    {{"PlayFabId", inPlayer.Id}, {"SafeType", std::to_string(inSafe)}, {"SafeLeague", "0"}, {"Index", 0}});
	ASSERT_EQ(given, "SafeName" + std::to_string(inSafe));
}

} // namespace

TEST(InventoryRulesTest, NewPlayerOwnsACompleteBuildForEachSide)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const Document start = backend.Load(player);
	EXPECT_EQ(start.at("UserVirtualCurrency"), Document({{"CA", 100}, {"GO", 100}}));
	const Document builds = backend.Run(player, "GetPlayerLoadoutsClient", {});
	ASSERT_EQ(builds.size(), 2u);
	std::set<std::string> owned;
	for (const Document& card : start.at("UserInventory"))
	{
		owned.insert(card.at("ItemId"));
	}
	for (const Document& build : builds)
	{
		for (const char* slot : {"Character", "Primary", "Secondary", "Throw", "Ability", "Armor", "Mask"})
		{
			EXPECT_TRUE(owned.contains(build.at(slot))) << build.dump();
		}
	}
	// Builds that a client sends back unchanged are accepted, and creating the basic data again adds nothing.
	EXPECT_EQ(backend.Run(player, "SaveLoadouts", builds.dump()), Document());
	Document skinned = builds;
	skinned[0].update({{"ArmorSkin", 12}, {"PrimarySkin", 4}});
	EXPECT_EQ(backend.Run(player, "SaveLoadouts", skinned.dump()), Document());
	backend.Run(player, "CreateBasicData", {});
	EXPECT_EQ(backend.Load(player).at("UserInventory"), start.at("UserInventory"));
	// The host has removed a character and a gun. The player doesn't own the other character.
	backend.Change(player, [&](Account& inAccount) {
		Document others = builds;
		others[0]["Character"] = "Removed";
		others[1]["Character"] = "Penrose";
		others.insert(others.end(), builds.begin(), builds.end());
		others[3]["Primary"] = "Removed";
		inAccount.SetValue("_Loadouts", others);
	});
	backend.Load(player); // as the client does after the login
	const Document login = backend.Run(player, "GetLoginData", Document::object());
	EXPECT_EQ(login.at("GetPlayerLoadoutsClient"), builds);
	EXPECT_EQ(login.at("CheckSeason").at("SeasonReward"), -1);
	EXPECT_EQ(login.at("GetDailyOffers").size(), 5u);
	EXPECT_EQ(backend.Run(player, "GetAppMigrationStatus", {}).at("Status"), 2);
}

TEST(InventoryRulesTest, UpgradeCostsCardsAndCashOrGoldForMissingCash)
{
	struct Case
	{
		int Cards;
		int Cash;
		int Gold;
		bool CanSpendGold;
		bool IsAllowed;
		int CashLeft;
		int GoldLeft;
	};
	// The second level of a standard item costs two cards and forty in cash.
	constexpr Case CASES[] = {
	    {2, 40, 0, false, true, 0, 0},       {2, 100, 7, true, true, 60, 7}, {1, 100, 7, true, false, 100, 7},
	    {2, 39, 100, false, false, 39, 100}, {2, 10, 5, true, true, 0, 4},   {2, 10, 0, true, false, 10, 0},
	};
	TestBackend backend;
	for (const Case& row : CASES)
	{
		const auto player = backend.Login("upgrade" + std::to_string(&row - CASES));
		backend.Change(player, [&](Account& inAccount) {
			inAccount.Pay(inAccount.Cash(), inAccount.Gold());
			inAccount.Earn(row.Cash, row.Gold);
			inAccount.AddCards("Selenko", row.Cards - 1);
		});
		const Document result =
		    backend.Run(player, "UpgradeToken", {{"ItemId", "Selenko"}, {"SpendGold", row.CanSpendGold}});
		EXPECT_EQ(result, row.IsAllowed ? Document() : TestBackend::REFUSED);
		const Document card = CardOf(backend, player, "Selenko").at("CustomData");
		EXPECT_EQ(card.at("Level"), row.IsAllowed ? "2" : "1");
		EXPECT_EQ(card.at("Spend"), row.IsAllowed ? "2" : "0");
		EXPECT_EQ(backend.Money(player, "CA"), row.CashLeft);
		EXPECT_EQ(backend.Money(player, "GO"), row.GoldLeft);
	}
}

TEST(InventoryRulesTest, CurrenciesAreCappedAtInt32Max)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	for (int i = 0; i < 2; ++i)
	{
		backend.Change(player, [](Account& inAccount) { inAccount.Earn(INT32_MAX, INT32_MAX); });
	}
	const Document money = backend.Load(player).at("UserVirtualCurrency");
	EXPECT_EQ(money, Document({{"CA", INT32_MAX}, {"GO", INT32_MAX}}));
}

TEST(InventoryRulesTest, UpgradesEndAtTheLastLevel)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	backend.Change(player, [](Account& inAccount) {
		inAccount.Earn(1'000'000, 0);
		inAccount.AddCards("Selenko", 100'000);
	});
	int upgrades = 0;
	while (backend.Run(player, "UpgradeToken", {{"ItemId", "Selenko"}, {"SpendGold", false}}).is_null())
	{
		++upgrades;
	}
	EXPECT_EQ(upgrades, 18);
}

TEST(InventoryRulesTest, SafeIsDrilledInItsTimeAndGrantsWhatItShows)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	GiveSafe(backend, player, 2); // three hours
	GiveSafe(backend, player, 1);
	EXPECT_TRUE(backend.Run(player, "StartDrill2", {{"SlotID", 0}}).is_null());
	EXPECT_EQ(backend.Run(player, "StartDrill2", {{"SlotID", 1}}), TestBackend::REFUSED);
	backend.Pass(2 * service::HOUR);
	EXPECT_TRUE(backend.Run(player, "StartDrill2", {{"SlotID", 0}}).is_null()); // doesn't restart
	EXPECT_EQ(backend.Run(player, "FinishDrill", {}), TestBackend::REFUSED);
	EXPECT_EQ(backend.Run(player, "GetSafeSlotInfo", {{"PlayFabId", ""}, {"Index", 0}}).at("GoldSkip"), 6);
	backend.Pass(service::HOUR);
	EXPECT_TRUE(backend.Run(player, "FinishDrill", {}).is_null());
	EXPECT_EQ(backend.ReadOnly(player, "Drilling").at("Slot0"), true);

	const Document before = backend.Load(player);
	const Document safe = backend.Run(player, "PurchaseSafeSlotTest", {{"SlotID", 0}});
	int cards = 0;
	for (const Document& stack : safe.at("ReceivedCards"))
	{
		cards += stack.at("Cards").get<int>();
	}
	EXPECT_EQ(safe.at("NumCards"), 16);
	EXPECT_EQ(cards, 16);
	EXPECT_EQ(backend.Money(player, "CA"), 100 + safe.at("NumCash").get<int>());
	EXPECT_EQ(backend.Money(player, "GO"), 100 + safe.at("NumGold").get<int>());
	EXPECT_EQ(SlotId(backend, player, 0), -1);
	EXPECT_EQ(backend.Run(player, "PurchaseSafeSlotTest", {{"SlotID", 0}}), TestBackend::REFUSED);

	// The other safe opens at once, for the price of an hour.
	const Document early = backend.Run(player, "PurchaseSafeSlotTest", {{"SlotID", 1}});
	EXPECT_EQ(backend.Money(player, "GO"), 100 + safe.at("NumGold").get<int>() - 6 + early.at("NumGold").get<int>());
}

TEST(InventoryRulesTest, DrillStartedByAClockThatWasAheadTakesNoLonger)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	GiveSafe(backend, player, 1); // an hour
	backend.Pass(service::DAY);
	EXPECT_TRUE(backend.Run(player, "StartDrill2", {{"SlotID", 0}}).is_null());
	backend.Pass(-service::DAY);
	const auto minutesLeft = [&] {
		return backend.Run(player, "GetRemainingTimeForSafe", {{"Index", 0}}).at("RemainingTime").get<int>() / 60;
	};
	EXPECT_LE(minutesLeft(), 60);
	backend.Pass(service::HOUR / 2);
	EXPECT_LE(minutesLeft(), 30);
	backend.Pass(service::HOUR / 2);
	EXPECT_TRUE(backend.Run(player, "FinishDrill", {}).is_null());
}

TEST(InventoryRulesTest, SafesHoldNoCardsOfFullyUpgradedItems)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const auto find = [&] {
		std::set<std::string> found;
		for (int i = 0; i < 20; ++i)
		{
			backend.Change(player, [](Account& inAccount) { inAccount.Earn(0, 190); });
			const Document safe = backend.Run(player, "PurchaseSafeShop", {{"SafeId", 4}});
			int cards = 0;
			for (const Document& stack : safe.at("ReceivedCards"))
			{
				found.insert(stack.at("ItemId"));
				cards += stack.at("Cards").get<int>();
			}
			EXPECT_EQ(cards, safe.at("NumCards"));
		}
		return found;
	};
	const auto finish = [&](const std::set<std::string>& inItems) {
		backend.Change(player, [&](Account& inAccount) {
			for (Account::Card& card : inAccount.Cards())
			{
				card.Level = inItems.contains(card.Item) ? 20 : card.Level;
				card.IsChanged = true;
			}
		});
	};
	std::set<std::string> found = find();
	const std::string left = *found.begin();
	found.erase(left);
	finish(found);
	const std::set<std::string> after = find();
	EXPECT_TRUE(after.contains(left));
	for (const std::string& item : after)
	{
		const service::Token* token = backend.Service().GameContent.FindToken(item);
		const bool isOnlyOne = token->Rarity != backend.Service().GameContent.FindToken(left)->Rarity;
		EXPECT_TRUE(!found.contains(item) || isOnlyOne) << item;
	}
	finish(after);
	EXPECT_FALSE(find().empty()) << "with everything upgraded, safes still contain cards";
}

TEST(InventoryRulesTest, OffersAreUsefulWhileAnyItemCanBeUpgraded)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const auto offeredOnceFinishedBut = [&](const std::string& inLeft) {
		backend.Change(player, [&](Account& inAccount) {
			for (const service::Token* token : service::DroppableCards(backend.Service().GameContent, inAccount))
			{
				inAccount.AddCards(token->Id, 1);
				inAccount.FindCard(token->Id)->Level = token->Id == inLeft ? 1 : 20;
			}
		});
		backend.Pass(service::DAY);
		const Document offers = backend.Run(player, "GetLoginData", Document::object()).at("GetDailyOffers");
		std::vector<std::string> cards;
		for (const Document& offer : offers)
		{
			const std::string reward = offer.at("Reward");
			if (backend.Service().GameContent.FindToken(reward) != nullptr)
			{
				cards.push_back(reward);
			}
		}
		return cards;
	};
	EXPECT_THAT(offeredOnceFinishedBut("M16"), testing::ElementsAre("M16"));
	EXPECT_EQ(offeredOnceFinishedBut("").size(), 3u);
}

// A backend without a certificate serves only this machine, so other clients use a proxy with TLS.
TEST(InventoryRulesTest, TextsHaveSecureAddressesExceptOnThisMachine)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const std::pair<const char*, const char*> cases[] = {{"play.example:8443", "https://play.example:8443/v1/"},
	                                                     {"localhost:8080", "http://localhost:8080/v1/"},
	                                                     {"[::1]:8080", "http://[::1]:8080/v1/"}};
	for (const auto& [host, address] : cases)
	{
		backend.SetHeader("Host", host);
		const Document answer =
		    backend.Call(player, "GetContentDownloadUrl", {{"Key", "News-4"}, {"ThruCDN", true}}).Body;
		EXPECT_THAT(answer.value("URL", ""), testing::StartsWith(address));
	}
}

TEST(InventoryRulesTest, ChangedContentReachesExistingPlayers)
{
	TestBackend backend;
	const auto marks = [&](const ChangedContent& inContent) {
		backend.StartWith(inContent.Folder());
		const auto player = backend.Login("anna");
		const Document title = backend.Load(player);
		const std::string table = Document::parse(title.at("TitleData").at("CDNLocalizationTextId").get<std::string>());
		EXPECT_EQ(backend.Call(player, "GetContentDownloadUrl", {{"Key", table}, {"ThruCDN", true}}).Status, 200);
		return std::pair(title.at("TitleData").at("LatestPublishedNewsId").get<std::string>(), table);
	};
	const auto first = marks(ChangedContent());
	EXPECT_EQ(marks(ChangedContent()), first);
	const auto dated = marks(ChangedContent().Replace("News.json", "2026-01-05T08", "2026-01-06T08"));
	EXPECT_NE(dated.first, first.first);
	EXPECT_EQ(dated.second, first.second);
	const auto worded =
	    marks(ChangedContent().Replace("Texts/News-4.csv", "News_Opening_Title,", "News_Opening_Title,!"));
	EXPECT_EQ(worded.first, first.first);
	EXPECT_NE(worded.second, first.second);
}

TEST(InventoryRulesTest, SafesHoldOnlyCardsThatThePlayerCanUse)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const std::set<std::string> useless = {"Rigby", "Penrose", "TripMine", "SentryGun", "MaskRigby", "Valverde10"};
	for (int i = 0; i < 40; ++i)
	{
		backend.Change(player, [](Account& inAccount) { inAccount.Earn(0, 190); });
		const Document safe = backend.Run(player, "PurchaseSafeShop", {{"SafeId", 4}});
		ASSERT_EQ(safe.at("NumCards"), 80);
		std::set<std::string> seen;
		for (const Document& stack : safe.at("ReceivedCards"))
		{
			EXPECT_FALSE(useless.contains(stack.at("ItemId"))) << stack.dump();
			EXPECT_TRUE(seen.insert(stack.at("ItemId")).second);
		}
	}
}

TEST(InventoryRulesTest, SafesContainAllTheirCardsEvenIfARarityCannotBeFound)
{
	struct Case
	{
		const char* Old;
		std::string New;
		std::map<Rarity, int> Cards; // promised: 31 standard, 4 rare, 1 epic
	};
	using enum Rarity;
	TestBackend backend;
	std::string allRare;
	for (const service::Token& card : backend.Service().GameContent.Tokens())
	{
		if (card.Rarity == Rare && card.Category != Category::Character)
		{
			allRare += (allRare.empty() ? "\"" : ", \"") + card.Id + "\"";
		}
	}
	const Case cases[] = {
	    {"", "", {{Standard, 31}, {Rare, 4}, {Epic, 1}}},
	    {"\"InfamyTrack\": [", "\"InfamyTrack\": [\"AK5\", \"Rage\", ", {{Standard, 31}, {Rare, 5}}},
	    {"\"LockedTokens\": [", "\"LockedTokens\": [\"AK5\", \"Rage\"", {{Standard, 31}, {Rare, 5}}},
	    {"\"LockedTokens\": [", "\"LockedTokens\": [" + allRare, {{Standard, 35}, {Epic, 1}}},
	};
	for (const Case& row : cases)
	{
		const ChangedContent content = ChangedContent().Replace("Rules.json", row.Old, row.New);
		backend.StartWith(content.Folder());
		const auto player = backend.Login("player" + std::to_string(&row - cases)); // owns nothing found before
		const Document safe = backend.Run(player, "PurchaseSafeShop", {{"SafeId", 3}});
		std::map<Rarity, int> cards;
		for (const Document& stack : safe.at("ReceivedCards"))
		{
			const std::string item = stack.at("ItemId");
			cards[backend.Service().GameContent.FindToken(item)->Rarity] += stack.at("Cards").get<int>();
		}
		EXPECT_EQ(cards, row.Cards) << row.New;
	}
}

TEST(InventoryRulesTest, ShopSafesCostMoreAtHigherRanks)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const auto costAt = [&](int inRank) {
		backend.Change(player, [&](Account& inAccount) {
			inAccount.SetNumber("RankID", inRank);
			inAccount.Earn(0, 10'000);
		});
		const int before = backend.Money(player, "GO");
		const Document safe = backend.Run(player, "PurchaseSafeShop", {{"SafeId", 4}});
		return before + safe.at("NumGold").get<int>() - backend.Money(player, "GO");
	};
	const int first = costAt(0);
	EXPECT_GT(first, 0);
	EXPECT_GT(costAt(10), first);
}

TEST(InventoryRulesTest, FreeSafesAccumulateWhileThePlayerIsAway)
{
	TestBackend backend;
	auto player = backend.Login("anna");
	const auto countFree = [&] {
		int count = 0;
		while (backend.Run(player, "GetFreeChest2", {}).contains("NumCards"))
		{
			++count;
		}
		return count;
	};
	EXPECT_EQ(countFree(), 1);
	backend.Pass(service::HOUR);
	EXPECT_EQ(countFree(), 0);
	backend.Pass(4 * service::HOUR);
	EXPECT_EQ(countFree(), 1);
	backend.Pass(service::WEEK);
	player = backend.Login("anna");
	EXPECT_EQ(countFree(), 3);
}

TEST(InventoryRulesTest, DailyOfferIsValidOnceAndOnItsDay)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const Document offers = backend.Run(player, "GetLoginData", Document::object()).at("GetDailyOffers");
	backend.Change(player, [](Account& inAccount) { inAccount.Pay(inAccount.Cash(), 0); });
	EXPECT_EQ(backend.Run(player, "PurchaseDailyOffer", offers.back().at("DealId")), TestBackend::REFUSED);
	backend.Change(player, [](Account& inAccount) { inAccount.Earn(100'000, 0); });
	for (const Document& offer : offers)
	{
		const int cash = backend.Money(player, "CA");
		const Document bought = backend.Run(player, "PurchaseDailyOffer", offer.at("DealId"));
		const bool isCash = offer.at("Reward") == "CA";
		ASSERT_EQ(bought.at("Error"), false);
		EXPECT_EQ(backend.Money(player, "CA"),
		          cash - bought.at("Cost").get<int>() + (isCash ? offer.at("Amount").get<int>() : 0));
		EXPECT_EQ(backend.Run(player, "PurchaseDailyOffer", offer.at("DealId")), TestBackend::REFUSED);
	}
	backend.Pass(service::DAY);
	EXPECT_EQ(backend.Run(player, "PurchaseDailyOffer", offers.at(0).at("DealId")), TestBackend::REFUSED);
	const Document next = backend.Run(player, "GetLoginData", Document::object()).at("GetDailyOffers").at(0);
	EXPECT_EQ(next.at("Purchased"), false);
	EXPECT_EQ(backend.Run(player, "PurchaseDailyOffer", next.at("DealId")).at("Error"), false);
	backend.Pass(-service::DAY); // the host has corrected the clock
	for (const int year : {0, -5, 0})
	{
		TestClock::SetWrong(year * 365 * service::DAY);
		EXPECT_EQ(backend.Run(player, "GetLoginData", Document::object()).at("GetDailyOffers").at(0).at("Purchased"),
		          true);
	}
}

TEST(InventoryRulesTest, OffersOfLockedCardsAreHiddenAndRefused)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	backend.Change(player, [](Account& inAccount) { inAccount.Earn(100'000, 0); });
	const auto offers = [&] { return backend.Run(player, "GetLoginData", Document::object()).at("GetDailyOffers"); };
	const Document all = offers();
	const auto isCharacter = [&](const Document& inOffer) {
		const std::string card = inOffer.at("Reward");
		return backend.Service().GameContent.FindToken(card)->Category == Category::Character;
	};
	// The first card after gold and cash that can be locked.
	const std::size_t locked = std::find_if_not(all.begin() + 2, all.end(), isCharacter) - all.begin();
	const std::string card = all.at(locked).at("Reward");
	const ChangedContent content =
	    ChangedContent().Replace("Rules.json", "\"LockedTokens\": [", "\"LockedTokens\": [\"" + card + "\"");
	backend.StartWith(content.Folder());
	Document others = all;
	others.erase(locked);
	EXPECT_EQ(offers(), others);
	// The player may have logged in before the card was locked.
	EXPECT_EQ(backend.Run(player, "PurchaseDailyOffer", all.at(locked).at("DealId")), TestBackend::REFUSED);
	const Document& next = others.back();
	EXPECT_EQ(backend.Run(player, "PurchaseDailyOffer", next.at("DealId")).at("Reward"), next.at("Reward"));

	backend.StartWith(engine::Resources::DataFolder());
	EXPECT_EQ(offers().at(locked), all.at(locked)) << "the card is no longer locked";
}

TEST(InventoryRulesTest, ClockThatWasAheadWithholdsNoRewards)
{
	TestBackend backend;
	backend.Pass(40 * service::DAY);
	const auto player = backend.Login("anna");
	const auto takesPrize = [&] {
		backend.Change(player, [](Account& inAccount) { inAccount.SetStatistic("WeekCasualVictories", 10); });
		return backend.Run(player, "ClaimCasualPrize", {{"reward", -1}}) != TestBackend::REFUSED;
	};
	const auto takesFreeSafe = [&] { return backend.Run(player, "GetFreeChest2", {}) != TestBackend::REFUSED; };
	EXPECT_TRUE(takesPrize());
	EXPECT_TRUE(takesFreeSafe());
	EXPECT_FALSE(takesFreeSafe());

	backend.Pass(-40 * service::DAY);
	const auto begin = backend.ReadOnly(player, "FreeSafeTime").get<service::Milliseconds>();
	EXPECT_FALSE(takesFreeSafe());
	EXPECT_TRUE(takesPrize());
	EXPECT_FALSE(takesPrize());
	backend.Pass(4 * service::HOUR + service::MINUTE);
	EXPECT_EQ(backend.ReadOnly(player, "FreeSafeTime"), begin); // the client's timer starts there
	EXPECT_TRUE(takesFreeSafe());
}

TEST(InventoryRulesTest, AccountFromOlderContentIsUpdatedAndOmitsLockedItems)
{
	TestBackend backend;
	// In the older content, Penrose had another ability, and there were more kinds of safes and more ranks.
	ChangedContent old;
	old.Replace("Tokens.json", "\"Ability\": \"AmmoDrop\"", "\"Ability\": \"HealSelf\"");
	backend.StartWith(old.Folder());
	const auto player = backend.Login("anna");
	backend.Change(player, [](Account& inAccount) {
		inAccount.AddCards("Penrose", 1);
		inAccount.SetNumber("RankID", 99);
	});
	GiveSafe(backend, player, 4);
	backend.Change(player, [](Account& inAccount) {
		Document safes = inAccount.Value("Safes");
		safes[0]["Rank"] = 99;
		inAccount.SetValue("Safes", safes);
	});
	backend.Load(player);
	const auto buildOf = [&](const std::string& inCharacter) {
		const Document builds = backend.Run(player, "GetPlayerLoadoutsClient", {});
		return *std::find_if(builds.begin(), builds.end(),
		                     [&](const Document& inBuild) { return inBuild.at("Character") == inCharacter; });
	};
	EXPECT_EQ(buildOf("Penrose").at("Ability"), "HealSelf");
	EXPECT_EQ(buildOf("Marlow").at("Primary"), "Selenko");

	ChangedContent present;
	present.Replace("Rules.json", "\"LockedTokens\": []", "\"LockedTokens\": [\"Selenko\", \"Drummond60\"]");
	backend.StartWith(present.Folder());
	const Document loadouts = backend.RunAsServer("GetPlayerLoadoutsServer", {{"PlayerId", player.Id}}).at("Loadouts");
	EXPECT_EQ(loadouts.dump().find("Selenko"), std::string::npos);
	backend.Load(player);
	EXPECT_EQ(buildOf("Penrose").at("Ability"), "AmmoDrop");
	EXPECT_FALSE(CardOf(backend, player, "AmmoDrop").is_null());
	EXPECT_LT(backend.ReadOnly(player, "RankID"), 99);
	EXPECT_LT(backend.ReadOnly(player, "Safes").at(0).at("Rank"), 99);
	EXPECT_TRUE(
	    backend.Run(player, "SaveLoadouts", backend.Run(player, "GetPlayerLoadoutsClient", {}).dump()).is_null());
	EXPECT_TRUE(backend.Run(player, "PurchaseSafeSlotTest", {{"SlotID", 0}}).contains("NumCards"));
	backend.Change(player, [](Account& inAccount) { inAccount.SetNumber("NumLockedPoints", 6); });
	EXPECT_TRUE(backend.Run(player, "UnlockNextInfamyItem", {}).is_null());
	EXPECT_NE(buildOf("Rigby").at("Primary"), "Drummond60");
}

TEST(InventoryRulesTest, ThreeInfamyPointsUnlockACharacterWithItsEquipment)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const Document track = backend.ReadOnly(player, "LockedItems");
	backend.Change(player, [](Account& inAccount) { inAccount.SetNumber("NumLockedPoints", 2); });
	EXPECT_EQ(backend.Run(player, "UnlockNextInfamyItem", {}), TestBackend::REFUSED);
	backend.Change(player, [](Account& inAccount) { inAccount.SetNumber("NumLockedPoints", 18); });
	for (std::size_t i = 0; i < track.size(); ++i)
	{
		EXPECT_TRUE(backend.Run(player, "UnlockNextInfamyItem", {}).is_null());
		EXPECT_FALSE(CardOf(backend, player, track[i]).is_null());
		const Document builds = backend.Run(player, "GetPlayerLoadoutsClient", {});
		EXPECT_EQ(builds.back().at("Character"), track[i]);
		EXPECT_TRUE(backend.Run(player, "SaveLoadouts", builds.dump()).is_null());
	}
	EXPECT_EQ(backend.Run(player, "UnlockNextInfamyItem", {}), TestBackend::REFUSED);
}

// Also if the track contains a gun, or a character whom players own from the start.
TEST(InventoryRulesTest, InfamyTrackGrantsAllItemsHoweverOftenItChanges)
{
	constexpr const char* TODAYS = R"("Rigby", "OwenTrask", "Kessel", "LuciaMarr", "Penrose", "VictorHale")";
	constexpr const char* TRACKS[] = {
	    TODAYS,
	    TODAYS,
	    R"("Penrose", "AK74", "VictorHale", "OwenTrask", "Rigby", "Marlow", "Kessel", "LuciaMarr")",
	    R"("Kessel")",
	    R"("VictorHale", "LuciaMarr", "AK74", "Kessel", "OwenTrask", "Rigby", "Penrose")",
	};
	TestBackend backend;
	const auto player = backend.Login("anna");
	std::set<std::string> earned;
	const auto earnNext = [&] {
		const auto next = static_cast<std::size_t>(backend.ReadOnly(player, "NumLockedPointsSpend")) / 3;
		const std::string item = backend.ReadOnly(player, "LockedItems").at(next); // as the menu shows it
		EXPECT_TRUE(CardOf(backend, player, item).is_null()) << item;
		EXPECT_EQ(backend.Run(player, "UnlockNextInfamyItem", {}), TestBackend::REFUSED) << "two points are not enough";
		backend.Change(player, [&](Account& inAccount) {
			std::set<std::string> found;
			for (const service::Token* token : service::DroppableCards(backend.Service().GameContent, inAccount))
			{
				found.insert(token->Id);
			}
			EXPECT_FALSE(found.contains(item)) << "safes can contain it before it is earned";
			EXPECT_THAT(found, testing::IsSupersetOf(earned)) << "safes can't contain an earned item";
			inAccount.SetNumber("NumLockedPoints", inAccount.Number("NumLockedPoints") + 3);
		});
		EXPECT_TRUE(backend.Run(player, "UnlockNextInfamyItem", {}).is_null());
		EXPECT_FALSE(CardOf(backend, player, item).is_null()) << item;
		earned.insert(item);
	};
	backend.Change(player, [](Account& inAccount) {
		inAccount.SetNumber("NumLockedPoints", 2);
		inAccount.SetNumber("NumLockedPointsSpend", 0);
	});
	for (const char* track : TRACKS)
	{
		ChangedContent content;
		content.Replace("Rules.json", TODAYS, track);
		backend.StartWith(content.Folder());
		earnNext();
	}
	earnNext();
	earnNext();
	EXPECT_THAT(earned,
	            testing::ElementsAre("AK74", "Kessel", "LuciaMarr", "OwenTrask", "Penrose", "Rigby", "VictorHale"));
	EXPECT_EQ(backend.ReadOnly(player, "NumLockedPointsSpend"), backend.ReadOnly(player, "MaxNumLockedPoints"));
}

TEST(InventoryRulesTest, DailyAndWeeklyPrizesAreClaimedOnce)
{
	TestBackend backend;
	auto player = backend.Login("anna");
	const auto claim = [&](int inReward) { return backend.Run(player, "ClaimInfamyPrize", {{"reward", inReward}}); };
	EXPECT_EQ(claim(1), TestBackend::REFUSED);
	backend.Change(player, [](Account& inAccount) {
		inAccount.SetStatistic("DailyVictories", 3);
		inAccount.SetStatistic("WeekCasualVictories", 10);
	});
	EXPECT_EQ(claim(2), TestBackend::REFUSED); // prizes must be claimed in order
	EXPECT_TRUE(claim(1).is_null());
	EXPECT_EQ(claim(1), TestBackend::REFUSED);
	EXPECT_TRUE(claim(2).is_null());
	EXPECT_EQ(backend.Money(player, "CA"), 200);
	EXPECT_EQ(backend.Money(player, "GO"), 110);
	EXPECT_TRUE(claim(3).contains("NumCards"));
	EXPECT_EQ(claim(4), TestBackend::REFUSED);

	EXPECT_TRUE(backend.Run(player, "ClaimCasualPrize", {{"reward", -1}}).contains("NumCards"));
	EXPECT_EQ(backend.Run(player, "ClaimCasualPrize", {{"reward", -1}}), TestBackend::REFUSED);
	backend.Pass(-service::WEEK); // the host has corrected the clock
	backend.Change(player, [](Account& inAccount) { inAccount.SetStatistic("WeekCasualVictories", 10); });
	EXPECT_EQ(backend.Run(player, "ClaimCasualPrize", {{"reward", -1}}), TestBackend::REFUSED);
	backend.Pass(2 * service::WEEK);
	player = backend.Login("anna");
	EXPECT_EQ(claim(4), TestBackend::REFUSED);
	EXPECT_EQ(backend.Run(player, "ClaimCasualPrize", {{"reward", -1}}), TestBackend::REFUSED);
	EXPECT_EQ(backend.Load(player).at("PlayerStatistics").dump().find("WeekCasualVictories"), std::string::npos);
}

TEST(InventoryRulesTest, SeasonPaysByRankAndResetsTheRank)
{
	TestBackend backend;
	auto player = backend.Login("anna");
	backend.Change(player, [](Account& inAccount) {
		inAccount.SetNumber("_Season", 0); // long ago
		inAccount.SetNumber("RankGames", 30);
		inAccount.SetNumber("RankID", 8);
		inAccount.SetNumber("RankPoints", 35);
	});
	EXPECT_EQ(backend.Run(player, "GetLoginData", Document::object()).at("CheckSeason").at("SeasonReward"), 8);
	EXPECT_EQ(backend.ReadOnly(player, "RankPoints"), 0);
	EXPECT_TRUE(backend.Run(player, "GetSeasonReward", {}).is_null());
	EXPECT_EQ(backend.Money(player, "GO"), 220);
	EXPECT_EQ(backend.Run(player, "GetSeasonReward", {}), TestBackend::REFUSED);
	// Players who didn't play get no reward for the next season.
	backend.Pass(28 * service::DAY);
	player = backend.Login("anna");
	EXPECT_EQ(backend.Run(player, "GetLoginData", Document::object()).at("CheckSeason").at("SeasonReward"), -1);
	// Players who did, and don't claim their reward before the following season is over, lose neither.
	backend.Change(player, [](Account& inAccount) {
		inAccount.SetNumber("_Season", 0);
		inAccount.SetNumber("SeasonReward", 8);
		inAccount.SetNumber("RankGames", 1);
	});
	EXPECT_EQ(backend.Run(player, "GetLoginData", Document::object()).at("CheckSeason").at("SeasonReward"), 0);
	EXPECT_EQ(backend.Money(player, "GO"), 220 + 120);
	// Nor is anything lost when the host corrects the clock.
	backend.Change(player, [](Account& inAccount) {
		inAccount.SetNumber("RankGames", 1);
		inAccount.SetNumber("RankPoints", 5);
	});
	backend.Pass(-28 * service::DAY);
	EXPECT_EQ(backend.ReadOnly(player, "RankPoints"), 5);
	// A clock that was years ahead must not prevent the end of the next season.
	backend.Change(player, [](Account& inAccount) { inAccount.SetNumber("_Season", 1000); });
	EXPECT_EQ(backend.ReadOnly(player, "RankPoints"), 5);
	backend.Pass(28 * service::DAY);
	EXPECT_EQ(backend.ReadOnly(player, "RankPoints"), 0);
}
