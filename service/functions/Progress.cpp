#include "service/functions/Progress.h"

#include "game/backend/rules/AccountRules.h"
#include "game/backend/rules/CasualPrize.h"
#include "game/backend/rules/Prices.h"
#include "service/accounts/Calendar.h"
#include "service/calls/Errors.h"
#include "service/content/Content.h"
#include "service/functions/Friends.h"
#include "service/functions/Function.h"
#include "service/functions/Loadouts.h"
#include "service/functions/Offers.h"
#include "service/functions/Safes.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <array>
#include <span>

namespace service
{

namespace
{

constexpr int NO_REWARD = -1;

int SeasonGoldAt(const Content& inGoods, std::int64_t inRank)
{
	return inGoods.SeasonGold[static_cast<std::size_t>(inGoods.Rank(static_cast<int>(inRank)).Category)];
}

} // namespace

void CatchUpWithSeason(const RequestContext& inContext, Account& inAccount)
{
	const bool isClockLost = inContext.Now < inContext.GameContent.FirstSeason; // as with an empty battery
	if (isClockLost || !EnterPeriod(inAccount, "_Season", inContext.Periods.Season(inContext.Now)) ||
	    inAccount.Number("RankGames") == 0)
	{
		return;
	}
	// Pays the unclaimed reward of an earlier season, so that a long absence costs nothing.
	const std::int64_t due = inAccount.Number("SeasonReward", NO_REWARD);
	inAccount.Earn(0, due != NO_REWARD ? SeasonGoldAt(inContext.GameContent, due) : 0);
	inAccount.SetNumber("SeasonReward", inAccount.Number("RankID"));
	for (const char* key : {"RankPoints", "RankID", "RankMaxID", "RankWins", "RankGames", "WinStreak"})
	{
		inAccount.SetNumber(key, 0);
	}
	inAccount.SetStatistic("RankPoints", 0);
}

void GiveCharacter(const RequestContext& inContext, Account& inAccount, const std::string& inCharacter)
{
	const Token& character = *inContext.GameContent.FindToken(inCharacter);
	for (const std::string& item : character.Kit())
	{
		if (!inAccount.Owns(item))
		{
			inAccount.AddCards(item, 1);
		}
	}
	AddBuild(inContext, inAccount, character);
}

std::vector<std::string> InfamyTrackOf(const RequestContext& inContext, Account& inAccount)
{
	std::vector<std::string> track = inContext.GameContent.InfamyTrack;
	std::stable_partition(track.begin(), track.end(),
	                      [&](const std::string& inItem) { return inAccount.Owns(inItem); });
	return track;
}

namespace
{

// Counts the points as spent that the player's items on the current track cost. Unspent points remain, however often
// the host changes the track.
void RecalculateInfamyPoints(const RequestContext& inContext, Account& inAccount)
{
	const std::vector<std::string>& track = inContext.GameContent.InfamyTrack;
	const std::int64_t spent =
	    AccountRules::INFAMY_POINTS_OF_ITEM *
	    std::count_if(track.begin(), track.end(), [&](const std::string& inItem) { return inAccount.Owns(inItem); });
	const std::int64_t before = inAccount.Number("NumLockedPointsSpend");
	const std::int64_t left = inAccount.Number("NumLockedPoints") - before;
	if (spent != before || left < 0)
	{
		inAccount.SetNumber("NumLockedPointsSpend", spent);
		inAccount.SetNumber("NumLockedPoints", spent + std::max<std::int64_t>(left, 0));
	}
}

} // namespace

void ReconcileWithContent(const RequestContext& inContext, Account& inAccount)
{
	for (const Token& token : inContext.GameContent.Tokens())
	{
		if (token.Category == Category::Character && inAccount.Owns(token.Id))
		{
			GiveCharacter(inContext, inAccount, token.Id);
		}
	}
	RepairBuilds(inContext, inAccount);
	RecalculateInfamyPoints(inContext, inAccount);
	const std::int64_t last = inContext.GameContent.RankCount() - 1;
	for (const char* rank : {"RankID", "RankMaxID", "SeasonReward"})
	{
		if (inAccount.Number(rank) > last)
		{
			inAccount.SetNumber(rank, last);
		}
	}
}

namespace
{

Document CreateBasicData(FunctionCall& inCall)
{
	const Content& goods = inCall.Context.GameContent;
	Account& player = inCall.Player;
	for (const std::string& item : goods.StartItems)
	{
		if (!player.Owns(item))
		{
			player.AddCards(item, 1);
		}
	}
	for (const std::string& character : goods.StartCharacters)
	{
		GiveCharacter(inCall.Context, player, character);
	}
	if (!player.HasValue("Safes"))
	{
		SafeSlots(inCall.Context, player).Store();
	}
	if (!player.HasValue("FreeSafeTime"))
	{
		// The first one is ready.
		player.SetNumber("FreeSafeTime", inCall.Context.Now - goods.Safe(0).DrillTime - SECOND);
	}
	player.SetNumber("BasicData", goods.BasicData);
	return {};
}

Document RandomTables(const Content& inGoods)
{
	return {{"LockedTokens", inGoods.LockedTokens}};
}

Document GetLoginData(FunctionCall& inCall)
{
	Account& player = inCall.Player;
	return {{"GetServerTimeMS", {{"Time", inCall.Context.Now}}},
	        {"CheckSeason", {{"SeasonReward", player.Number("SeasonReward", NO_REWARD)}}},
	        {"GetRandomTables", RandomTables(inCall.Context.GameContent)},
	        {"GetPlayerLoadoutsClient", Builds(player)},
	        {"GetDailyOffers", OffersOfToday(inCall.Context, player)},
	        {"LowUserName", LowName(player)}};
}

Document GetRandomTables(FunctionCall& inCall)
{
	return RandomTables(inCall.Context.GameContent);
}

Document GetAppMigrationStatus(FunctionCall& inCall)
{
	return {{"Status", inCall.Context.GameContent.MigrationStatus}, {"Date", inCall.Context.GameContent.MigrationDate}};
}

Document UpgradeToken(FunctionCall& inCall)
{
	Account& player = inCall.Player;
	const Token* token = inCall.Context.GameContent.FindToken(inCall.Params.Text("ItemId"));
	const bool canSpendGold = inCall.Params.Flag("SpendGold");
	Account::Card* card = token != nullptr ? player.FindCard(token->Id) : nullptr;
	Enforce(card != nullptr && token->Category != Category::Mask);
	const std::optional<int> cards = inCall.Context.GameContent.CardsForLevel(token->Rarity, card->Level + 1);
	const std::optional<int> cash = inCall.Context.GameContent.CashForLevel(token->Rarity, card->Level + 1);
	Enforce(cards && cash && card->Free() >= *cards);

	const std::int64_t missing = std::max<std::int64_t>(*cash - player.Cash(), 0);
	Enforce(missing == 0 || canSpendGold);
	Enforce(player.Pay(*cash - missing, missing > 0 ? Prices::InstantGoldForCash(missing) : 0));
	card->Spent += *cards;
	card->Level += 1;
	card->IsChanged = true;
	return {};
}

Document UnlockNextInfamyItem(FunctionCall& inCall)
{
	Account& player = inCall.Player;
	const std::vector<std::string>& track = inCall.Context.GameContent.InfamyTrack;
	const auto next =
	    std::find_if(track.begin(), track.end(), [&](const std::string& inItem) { return !player.Owns(inItem); });
	const std::int64_t spent = player.Number("NumLockedPointsSpend") + AccountRules::INFAMY_POINTS_OF_ITEM;
	Enforce(next != track.end() && player.Number("NumLockedPoints") >= spent);
	player.SetNumber("NumLockedPointsSpend", spent);
	player.AddCards(*next, 1);
	// Gives a character their equipment, except what the host has locked.
	ReconcileWithContent(inCall.Context, player);
	return {};
}

Document ClaimInfamyPrize(FunctionCall& inCall)
{
	Account& player = inCall.Player;
	const int claimed = player.Statistic("DailyVictoriesSpend");
	const std::vector<DailyReward>& rewards = inCall.Context.GameContent.DailyRewards;
	const auto next = std::find_if(rewards.begin(), rewards.end(),
	                               [&](const DailyReward& inReward) { return inReward.Id > claimed; });
	Enforce(next != rewards.end() && next->Id == inCall.Params.Number("reward") &&
	        player.Statistic("DailyVictories") >= next->Id);
	player.SetStatistic("DailyVictoriesSpend", next->Id);
	if (next->SafeId)
	{
		return OpenSafe(inCall.Context, player, *next->SafeId, static_cast<int>(player.Number("RankID")));
	}
	player.Earn(next->Currency, next->Amount);
	return {};
}

Document ClaimCasualPrize(FunctionCall& inCall)
{
	Account& player = inCall.Player;
	const int week = Calendar::Week(inCall.Context.Now);
	Enforce(player.Statistic("WeekCasualVictories") >= CasualPrize::VICTORIES &&
	        !CasualPrize::IsTaken(player.Number("CasualRewardVersion", -1), week));
	player.SetNumber("CasualRewardVersion", week);
	return OpenSafe(inCall.Context, player, CasualPrize::SAFE_ID, static_cast<int>(player.Number("RankID")));
}

Document GetSeasonReward(FunctionCall& inCall)
{
	const std::int64_t rank = inCall.Player.Number("SeasonReward", NO_REWARD);
	Enforce(rank != NO_REWARD);
	inCall.Player.Earn(0, SeasonGoldAt(inCall.Context.GameContent, rank));
	inCall.Player.SetNumber("SeasonReward", NO_REWARD);
	return {};
}

// --- Two slots that pay out cash in turn ---

constexpr std::size_t DAILY_SLOTS = 2;
constexpr Milliseconds DAILY_SLOT_TIME = 12 * HOUR;
constexpr int DAILY_SLOT_CASH = 100;
constexpr Milliseconds IDLE = -1;
using DailySlots = std::array<Milliseconds, DAILY_SLOTS>; // when each is ready

DailySlots ReadDailySlots(const FunctionCall& inCall)
{
	const Document stored = inCall.Player.Value("_DailySlots");
	DailySlots slots = stored.is_null() ? DailySlots{IDLE, IDLE} : stored.get<DailySlots>();
	for (Milliseconds& end : slots)
	{
		end = std::min(end, inCall.Context.Now + DAILY_SLOT_TIME); // the server's clock may have been ahead
	}
	return slots;
}

Document CheckDailyRewardsAndEventuallyStartOne(FunctionCall& inCall)
{
	DailySlots slots = ReadDailySlots(inCall);
	const Milliseconds now = inCall.Context.Now;
	const bool isOneRunning = std::any_of(slots.begin(), slots.end(), [&](Milliseconds inEnd) { return inEnd > now; });
	const auto idle = std::find(slots.begin(), slots.end(), IDLE);
	if (!isOneRunning && idle != slots.end())
	{
		*idle = now + DAILY_SLOT_TIME;
		inCall.Player.SetValue("_DailySlots", slots);
	}
	const auto left = [&](Milliseconds inEnd) { return inEnd == IDLE ? IDLE : std::max<Milliseconds>(inEnd - now, 0); };
	return {{"First", left(slots[0])}, {"Second", left(slots[1])}};
}

Document OpenDailyRewardSlot(FunctionCall& inCall)
{
	DailySlots slots = ReadDailySlots(inCall);
	const int index = inCall.Params.Number("Index");
	Enforce(index >= 0 && index < static_cast<int>(DAILY_SLOTS));
	Milliseconds& end = slots[static_cast<std::size_t>(index)];
	Enforce(end != IDLE && end <= inCall.Context.Now + SafeSlots::TOLERANCE);
	end = IDLE;
	inCall.Player.SetValue("_DailySlots", slots);
	inCall.Player.Earn(DAILY_SLOT_CASH, 0);
	return DAILY_SLOT_CASH;
}

constexpr Function PROGRESS_FUNCTIONS[] = {
    {"CreateBasicData", FunctionCaller::Player, CreateBasicData},
    {"GetLoginData", FunctionCaller::Player, GetLoginData},
    {"GetRandomTables", FunctionCaller::Both, GetRandomTables},
    {"GetAppMigrationStatus", FunctionCaller::Player, GetAppMigrationStatus},
    {"UpgradeToken", FunctionCaller::Player, UpgradeToken},
    {"UnlockNextInfamyItem", FunctionCaller::Player, UnlockNextInfamyItem},
    {"ClaimInfamyPrize", FunctionCaller::Player, ClaimInfamyPrize},
    {"ClaimCasualPrize", FunctionCaller::Player, ClaimCasualPrize},
    {"GetSeasonReward", FunctionCaller::Player, GetSeasonReward},
    {"PurchaseDailyOffer", FunctionCaller::Player, PurchaseDailyOffer},
    {"CheckDailyRewardsAndEventuallyStartOne", FunctionCaller::Server, CheckDailyRewardsAndEventuallyStartOne,
     "PlayFabId"},
    {"OpenDailyRewardSlot", FunctionCaller::Server, OpenDailyRewardSlot, "PlayFabId"},
};

} // namespace

std::span<const Function> ProgressFunctions()
{
	return PROGRESS_FUNCTIONS;
}

} // namespace service
