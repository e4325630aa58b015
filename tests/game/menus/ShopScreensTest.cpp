#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/menus/infamy/InfamyTrack.h"
#include "game/menus/infamy/UiInfamyDailyPath.h"
#include "game/menus/lobby/CasualReward.h"
#include "game/menus/shop/DailyOffers.h"
#include "game/menus/shop/ShopManager.h"
#include "service/Clock.h"
#include "tests/support/MenuScreens.h"

#include <gtest/gtest.h>

#include <map>

using engine::SceneObject;

// The shop and the infamy track, with the sample account. What the screens show immediately is compared with what the
// backend has afterwards.
class ShopScreensTest : public testing::Test, protected MenuScreens
{
protected:
	struct Goods
	{
		std::int64_t Cash = 0;
		std::int64_t Gold = 0;
		std::map<std::string, int> Cards;

		bool operator==(const Goods&) const = default;
	};

	void SetUp() override { ASSERT_TRUE(Open()); }

	static Goods CurrentGoods()
	{
		Goods goods{*PfPlayerData::VirtualCurrency.Find("CA"), *PfPlayerData::VirtualCurrency.Find("GO"), {}};
		for (const auto& [id, item] : PfPlayerData::TokensInventory)
		{
			goods.Cards[id] = item.NumTokens;
		}
		return goods;
	}

	// Expects the backend to have what the menu shows.
	void ExpectBackendToAgree()
	{
		const Goods shown = CurrentGoods();
		PfPlayerData::ReloadGoods();
		Play();
		EXPECT_EQ(shown.Cash, CurrentGoods().Cash);
		EXPECT_EQ(shown.Gold, CurrentGoods().Gold);
		EXPECT_EQ(shown.Cards, CurrentGoods().Cards);
	}
};

TEST_F(ShopScreensTest, DoubleClickBuysCashOnlyOnce)
{
	const Goods before = CurrentGoods();
	Click("MainMenuWealth/Cash");
	ASSERT_TRUE(Find("ShopMain/Cash")->IsActive());
	ClickTwice("ShopMain/Cash/Grid/PackCard");
	ASSERT_TRUE(engine::UiManager::IsVisible("PopUpPurchaseCash"));
	EXPECT_EQ(CurrentGoods(), before);
	ClickTwice("PopUpPurchaseCash/Panel/Buy");
	EXPECT_EQ(CurrentGoods().Cash, before.Cash + 1000);
	EXPECT_EQ(CurrentGoods().Gold, before.Gold - 60);
	EXPECT_TRUE(Find("ShopMain/Cash")->IsActive());
	ExpectBackendToAgree();
}

TEST_F(ShopScreensTest, RefusalForLackOfGoldLeavesTheBuyButtonUsable)
{
	WritableAccount::Player.VirtualCurrency.Set("GO", 1);
	Click("MainMenuWealth/Cash");
	Click("ShopMain/Cash/Grid/PackCard");
	for (int i = 0; i < 2; ++i)
	{
		Click("PopUpPurchaseCash/Panel/Buy");
		Click("No Gold Notification/Panel/Buttons/Cancel - Button");
	}
}

TEST_F(ShopScreensTest, SlowDoubleClickKeepsTheDialogOpen)
{
	Click("MainMenuWealth/Cash");
	ClickTwice("ShopMain/Cash/Grid/PackCard", 0.25);
	EXPECT_TRUE(engine::UiManager::IsVisible("PopUpPurchaseCash"));
}

TEST_F(ShopScreensTest, DoubleClickOpensAPartyWithoutSearching)
{
	ClickTwice("MainMenu/Ranked Button", 0.2);
	EXPECT_TRUE(engine::UiManager::IsVisible("PreLobbyRanked"));
	ClickTwice("PreLobbyRanked/Heading/Back", 0.2);
	EXPECT_TRUE(engine::UiManager::IsVisible("MainMenu"));
}

TEST_F(ShopScreensTest, ShopSafeIsPaidOnceAndOpens)
{
	const Goods before = CurrentGoods();
	Click("MainMenuBar/Places/Shop");
	ClickTwice("ShopMain/Safes/Card1");
	ASSERT_TRUE(engine::UiManager::IsVisible("OpenSafeSlot"));
	ClickTwice("OpenSafeSlot/Panel/Buy");
	Play(400); // until it has been blown open
	EXPECT_TRUE(engine::UiManager::IsVisible("SafeReward"));
	constexpr int PRICE = 56;
	EXPECT_GE(CurrentGoods().Gold, before.Gold - PRICE); // the safe contained some gold
	EXPECT_LT(CurrentGoods().Gold, before.Gold);
	EXPECT_GT(CurrentGoods().Cash, before.Cash);
	ExpectBackendToAgree();
}

TEST_F(ShopScreensTest, RefusedPurchaseIsReportedAndRolledBack)
{
	const Goods before = CurrentGoods();
	WritableAccount::Player.VirtualCurrency.Set("GO", 5000);
	PfPlayerData::UpdateCurrencies();
	Click("MainMenuWealth/Cash");
	Find("ShopMain/Cash/Grid")->Children().back()->SetName("The case");
	Click("ShopMain/Cash/Grid/The case");
	Click("PopUpPurchaseCash/Panel/Buy");
	EXPECT_EQ(CurrentGoods(), before);
	EXPECT_TRUE(engine::FindObject("Error Notification")->IsActive());
	Click("Error Notification/Panel/Buttons/Close - Button");
	EXPECT_TRUE(Find("ShopMain/Cash")->IsActive()); // the same screen is still open
	ExpectBackendToAgree();
}

TEST_F(ShopScreensTest, PricesShowWhetherThePlayerCanPay)
{
	Click("MainMenuBar/Places/Shop");
	const struct
	{
		const char* Tab;
		const char* Price;
	} prices[] = {{"Safes", "ShopMain/Safes/Card1/Price"},
	              {"Cash", "ShopMain/Cash/Grid/PackCard/Price"},
	              {"Offers", "ShopMain/Offers/Grid/Offer3/Take/Text"}};
	const OrderedMap<std::int64_t> rich = PfPlayerData::VirtualCurrency;
	for (const auto& [tab, price] : prices)
	{
		Click(std::string("ShopMain/Tabs/") + tab);
		const std::string payable = TextAt(price);
		WritableAccount::Player.VirtualCurrency = {{"GO", 0}, {"CA", 0}};
		PfPlayerData::UpdateCurrencies();
		EXPECT_NE(TextAt(price), payable) << price;
		WritableAccount::Player.VirtualCurrency = rich;
		PfPlayerData::UpdateCurrencies();
		EXPECT_EQ(TextAt(price), payable) << price;
	}
}

TEST_F(ShopScreensTest, CardsOfANewItemCountTowardsItsSecondLevel)
{
	Click("MainMenuBar/Places/Shop");
	Click("ShopMain/Tabs/Offers");
	WritableAccount::Player.TokensInventory.Clear();
	ClickTwice("ShopMain/Offers/Grid/Offer3/Take");
	EXPECT_EQ(TextAt("PopupOfferPurchase/Panel/Cards/Number"), "0/1");
	ClickTwice("PopupOfferPurchase/Panel/Buy");
	RunSeconds(1.0);
	EXPECT_FALSE(TextAt("PopupOfferPurchase/Panel/Cards/Number").ends_with("/1"));
}

TEST_F(ShopScreensTest, OfferWarnsIfTheItemIsAtItsHighestLevel)
{
	Click("MainMenuBar/Places/Shop");
	Click("ShopMain/Tabs/Offers");
	ClickTwice("ShopMain/Offers/Grid/Offer3/Take");
	DailyOffer offer;
	offer.Reward = "M16";
	for (const auto& [level, hint] : {std::pair(1, "For its next level: you upgrade it in the inventory."),
	                                  {20, "More cards change nothing for it."}})
	{
		WritableAccount::Player.TokensInventory.Find(offer.Reward)->Level = level;
		engine::FindComponent<UiDailyOfferPurchase>()->SetInfo(offer);
		EXPECT_EQ(TextAt("PopupOfferPurchase/Panel/Hint"), hint);
	}
	EXPECT_EQ(TextAt("PopupOfferPurchase/Panel/Cards/Number"), "Highest level");
}

TEST_F(ShopScreensTest, WeaponOfferNamesTheCharactersThatCanCarryIt)
{
	Click("MainMenuBar/Places/Shop");
	Click("ShopMain/Tabs/Offers");
	ClickTwice("ShopMain/Offers/Grid/Offer3/Take");
	for (const auto& [item, names] : {std::pair("Kestrel77", "For Penrose, Nora Vance, Owen Trask"),
	                                  {"FragGrenade", ""},
	                                  {"Glock", ""}}) // all characters can carry these
	{
		DailyOffer offer;
		offer.Reward = item;
		offer.Token = PfGameData::FindToken(item);
		engine::FindComponent<UiDailyOfferPurchase>()->SetInfo(offer);
		EXPECT_EQ(TextAt("PopupOfferPurchase/Panel/Carriers"), names);
	}
}

TEST_F(ShopScreensTest, DailyOffersCanBeTakenOnce)
{
	const Goods before = CurrentGoods();
	Click("MainMenuBar/Places/Shop");
	Click("ShopMain/Tabs/Offers");
	ClickTwice("ShopMain/Offers/Grid/Offer1/Take"); // the first offer is gold
	EXPECT_EQ(CurrentGoods().Gold, before.Gold + 10);

	ClickTwice("ShopMain/Offers/Grid/Offer3/Take");
	ASSERT_TRUE(engine::UiManager::IsVisible("PopupOfferPurchase"));
	EXPECT_EQ(CurrentGoods().Cash, before.Cash);
	ClickTwice("PopupOfferPurchase/Panel/Buy");
	EXPECT_LT(CurrentGoods().Cash, before.Cash);
	ExpectBackendToAgree();

	// Taken offers are also disabled when the shop opens again.
	Click("PopupOfferPurchase/Panel/Back");
	EXPECT_TRUE(engine::UiManager::IsVisible("ShopMain"));
	for (const char* taken : {"Offer1", "Offer3"})
	{
		const SceneObject* button = Find(std::string("ShopMain/Offers/Grid/") + taken + "/Take");
		EXPECT_FALSE(button->GetComponent<engine::Button>()->IsInteractable()) << taken;
	}
}

TEST_F(ShopScreensTest, DailyOffersChangeAtMidnight)
{
	constexpr std::int64_t DAY = 24 * 60 * 60 * 1000;
	const auto firstDeal = [] { return PfPlayerData::DailyOffers.begin()->first; };
	Click("MainMenuBar/Places/Shop");
	Click("ShopMain/Tabs/Offers");
	const std::string yesterday = firstDeal();
	service::Clock::SetAhead(DAY);
	WritableAccount::Title.ServerTime->ClientTime -= DAY;
	Play();
	EXPECT_NE(firstDeal(), yesterday);
	const Goods before = CurrentGoods();
	Click("ShopMain/Offers/Grid/Offer1/Take");
	EXPECT_EQ(CurrentGoods().Gold, before.Gold + 10);
	ExpectBackendToAgree();
	EXPECT_TRUE(engine::FindComponents<engine::UiNotice>().empty()) << "nothing was refused";
	service::Clock::SetAhead(0);
}

TEST_F(ShopScreensTest, WeeklySafeIsOfferedOnlyWhileItCanBeClaimed)
{
	WritableAccount::Player.UserStatistics["WeekCasualVictories"] = {"WeekCasualVictories", 10, 3000};
	SceneObject* week = Find("MainMenu/Casual Button");
	// Depends on the week in which the player took the last one. The backend's clock may have been ahead then.
	for (const auto& [taken, isOffered] : {std::pair{3000, false}, {3001, false}, {3006, true}, {2999, true}})
	{
		PfPlayerData::SetCasualResetVersion(taken);
		week->SetActive(false);
		week->SetActive(true);
		ASSERT_EQ(week->Find("Week/Ready")->IsActive(), isOffered) << taken;
	}
	const std::int64_t left = *PfPlayerData::CasualResetDate - PfGameData::ServerTime->GetTimeMs() + 1000;
	service::Clock::SetAhead(left);
	WritableAccount::Title.ServerTime->ClientTime -= left;
	Play();
	EXPECT_FALSE(week->Find("Week/Ready")->IsActive());
	EXPECT_GE(CasualReward::HoursLeft(), 0) << "counts for the next week";
	service::Clock::SetAhead(0);
}

TEST_F(ShopScreensTest, WeeklySafeIsClaimedOnce)
{
	SampleAccount::WinWeeklySafe();
	PfPlayerData::ReloadAll();
	Play();
	const Goods before = CurrentGoods();
	ASSERT_TRUE(Find("MainMenu/Casual Button/Week/Ready")->IsActive());
	ClickTwice("MainMenu/Casual Button");
	Play(400); // until it has been blown open
	EXPECT_TRUE(engine::UiManager::IsVisible("SafeReward"));
	EXPECT_GT(CurrentGoods().Cash, before.Cash);
	ExpectBackendToAgree();
	engine::UiManager::SendGameEvent("OpenMainMenu");
	Play();
	EXPECT_FALSE(Find("MainMenu/Casual Button/Week/Ready")->IsActive());
	Click("MainMenu/Casual Button");
	EXPECT_TRUE(engine::UiManager::IsVisible("PreLobbyCasual")) << "it leads to the matches again";
}

TEST_F(ShopScreensTest, ClosingShopDoesNotReopenOnAnotherTab)
{
	Click("MainMenuBar/Places/Shop");
	ASSERT_TRUE(Find("ShopMain/Safes")->IsActive());
	engine::UiManager::SendGameEvent("OpenMainMenu");
	ShopManager::OpenShop_Gold();
	EXPECT_TRUE(engine::UiManager::IsVisible("MainMenu"));
	Play();
	ShopManager::OpenShop_Gold();
	EXPECT_TRUE(Find("ShopMain/Gold")->IsActive());

	// A player who returns while the shop closes can go on as before.
	engine::UiManager::SendGameEvent("OpenMainMenu");
	engine::UiManager::SendGameEvent("MenuBarShop");
	ShopManager::OpenShop_Cash();
	EXPECT_TRUE(Find("ShopMain/Cash")->IsActive());
	EXPECT_EQ(Find("ShopMain/Cash/Grid")->Children().size(), 2U);
}

TEST_F(ShopScreensTest, ThreeInfamyPointsUnlockTheNextCharacter)
{
	const std::string next = InfamyTrack::NextItem();
	const int place = PfPlayerData::NextLockedItem;
	ASSERT_FALSE(PfPlayerData::TokensInventory.Contains(next));
	ClickTwice("MainMenu/InfamyButton");
	EXPECT_TRUE(engine::UiManager::IsVisible("InfamyUnlock Popup"));
	EXPECT_EQ(PfPlayerData::NextLockedItem, place + 1);
	EXPECT_EQ(InfamyTrack::Progress(), 1);
	EXPECT_TRUE(PfPlayerData::LoadoutBuilds.Contains(next));
	EXPECT_TRUE(PfPlayerData::TokensInventory.Contains(next));
	ExpectBackendToAgree();

	// The remaining point isn't enough, so the button shows the whole track.
	Click("InfamyUnlock Popup/Close");
	Click("MainMenu/InfamyButton");
	EXPECT_TRUE(engine::UiManager::IsVisible("InfamyUnlockInfo"));
	EXPECT_EQ(Find("InfamyUnlockInfo/Track/Content")->Children().size(), PfPlayerData::LockedItems.size() * 2 - 1);
	Click("InfamyUnlockInfo/Heading/Back");
	EXPECT_TRUE(engine::UiManager::IsVisible("MainMenu"));
}

// Otherwise the new character would stand in the party's screen, and then in the main menu.
TEST_F(ShopScreensTest, AcceptingAnInvitationHidesTheUnlockedCharacter)
{
	Click("MainMenu/InfamyButton");
	ASSERT_TRUE(engine::UiManager::IsVisible("InfamyUnlock Popup"));
	ASSERT_TRUE(engine::FindObject("/Stages/Item")->IsActive());
	engine::UiManager::SendGameEvent("OpenCasualPrelobby");
	Play(80);
	EXPECT_FALSE(engine::FindObject("/Stages/Item")->IsActive());
}

TEST_F(ShopScreensTest, InfamyTrackStandsStillWhenItAppears)
{
	WritableAccount::Player.NextLockedItem = static_cast<int>(PfPlayerData::LockedItems.size()) - 1;
	engine::UiManager::SendGameEvent("OpenInfamyUnlockInfo");
	engine::UiRect& track = engine::UiRect::Get(*Find("InfamyUnlockInfo/Track/Content"));
	const auto* group = track.GetComponent<engine::CanvasGroup>();
	for (int i = 0; i < 60 && (i < 5 || group->Alpha() == 0.0f); ++i)
	{
		RunFrame();
	}
	const float place = track.AnchoredPosition().X;
	Play();
	EXPECT_NEAR(track.AnchoredPosition().X, place, 0.1f);
}

TEST_F(ShopScreensTest, WithAnEmptyInfamyTrackTheButtonShowsTheDailyRewards)
{
	ASSERT_FALSE(Find("MainMenu/InfamyButton/Daily")->IsActive());
	WritableAccount::Player.LockedItems.clear();
	PfPlayerData::CalculateInfamyUnlock();
	PfPlayerData::OnAllReloaded();
	EXPECT_TRUE(Find("MainMenu/InfamyButton/Daily")->IsActive());
	Click("MainMenu/InfamyButton");
	EXPECT_TRUE(engine::UiManager::IsVisible("InfamyDailyInfo"));
}

TEST_F(ShopScreensTest, DailyWinRewardsAreClaimedOnce)
{
	const Goods before = CurrentGoods();
	engine::UiManager::SendGameEvent("OpenInfamyDailyInfo");
	Play();
	ClickTwice("InfamyDailyInfo/Next/Claim");
	EXPECT_EQ(CurrentGoods().Cash, before.Cash + 100);
	EXPECT_EQ(CurrentGoods().Gold, before.Gold);
	Play(100); // until the money has been counted up
	Click("InfamyDailyInfo/Next/Claim");
	EXPECT_EQ(CurrentGoods().Gold, before.Gold + 10);
	Play(100);
	EXPECT_FALSE(Find("InfamyDailyInfo/Next/Claim")->IsActive()); // the third win is still to come
	ExpectBackendToAgree();

	// The next day, all wins are open again.
	WritableAccount::Player.DailyVictories = 0;
	WritableAccount::Player.DailyVictoriesSpend = 0;
	const SceneObject& days = *Find("InfamyDailyInfo/Table/Days");
	days.GetComponent<UiInfamyDailyPath>()->SetupPath();
	const auto ring = [&](const char* inDay) {
		return days.Find(inDay)->Find("Circle")->GetComponent<engine::Image>();
	};
	EXPECT_EQ(ring("Win1")->Color(), ring("Win4")->Color());
}
