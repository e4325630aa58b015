#include "service/functions/Offers.h"

#include "game/backend/rules/Prices.h"
#include "service/accounts/Calendar.h"
#include "service/calls/Errors.h"
#include "service/content/Content.h"
#include "service/functions/Drops.h"
#include "service/functions/Function.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace service
{

namespace
{

Document DrawOffers(const RequestContext& inContext, Account& inAccount, int inDay)
{
	const Content& goods = inContext.GameContent;
	Document offers = Document::array();
	const auto add = [&](const std::string& inReward, int inAmount) {
		// The ID contains the day, so that yesterday's offers can't be bought.
		offers.push_back({{"DealId", std::to_string(inDay) + "-" + std::to_string(offers.size())},
		                  {"Reward", inReward},
		                  {"Amount", inAmount},
		                  {"Purchased", false}});
	};
	for (const Content::Currency& currency : goods.OfferedCurrencies)
	{
		add(currency.Reward, currency.Amount);
	}
	DropPool candidates = DroppableCards(goods, inAccount);
	// Unlike safes, which must contain every rarity, offers cost cash. So they skip maxed-out cards as long as there
	// are others.
	const auto isFinished = [&](const Token* inToken) { return IsMaxedOut(goods, inAccount, *inToken); };
	if (!std::all_of(candidates.begin(), candidates.end(), isFinished))
	{
		std::erase_if(candidates, isFinished);
	}
	for (int i = 0; i < goods.OfferedCards; ++i)
	{
		if (const Token* token = DrawCard(candidates))
		{
			add(token->Id, goods.OfferedByRarity[static_cast<std::size_t>(token->Rarity)]);
		}
	}
	return offers;
}

Document DrawnOffers(const RequestContext& inContext, Account& inAccount)
{
	const int today = Calendar::Day(inContext.Now);
	if (EnterPeriod(inAccount, "_DailyOffersDay", today) || !inAccount.HasValue("_DailyOffers"))
	{
		inAccount.SetValue("_DailyOffers", DrawOffers(inContext, inAccount, today));
	}
	return inAccount.Value("_DailyOffers");
}

// The host may have locked or removed the card since the offer was drawn. Clients would show it without a price.
bool IsAvailable(const Content& inGoods, const Document& inOffer)
{
	const std::string reward = inOffer.at("Reward");
	const bool isCurrency = reward == "CA" || reward == "GO";
	return isCurrency || (inGoods.FindToken(reward) != nullptr && !inGoods.IsLocked(reward));
}

} // namespace

Document OffersOfToday(const RequestContext& inContext, Account& inAccount)
{
	Document offers = Document::array();
	for (const Document& offer : DrawnOffers(inContext, inAccount))
	{
		if (IsAvailable(inContext.GameContent, offer))
		{
			offers.push_back(offer);
		}
	}
	return offers;
}

Document PurchaseDailyOffer(FunctionCall& inCall)
{
	const Document& deal = inCall.Params.Whole();
	if (!deal.is_string())
	{
		throw ScriptError("the parameter must be the ID of the deal");
	}
	Document offers = DrawnOffers(inCall.Context, inCall.Player);
	const auto offer = std::find_if(offers.begin(), offers.end(),
	                                [&](const Document& inOffer) { return inOffer.at("DealId") == deal; });
	Enforce(offer != offers.end() && !offer->at("Purchased").get<bool>() &&
	        IsAvailable(inCall.Context.GameContent, *offer));
	const std::string reward = offer->at("Reward");
	const int amount = offer->at("Amount");
	int cost = 0;
	if (const Token* token = inCall.Context.GameContent.FindToken(reward))
	{
		cost = Prices::DailyOffer(token->Rarity, amount);
		Enforce(inCall.Player.Pay(cost, 0));
		inCall.Player.AddCards(reward, amount);
	}
	else
	{
		inCall.Player.Earn(reward, amount);
	}
	(*offer)["Purchased"] = true;
	inCall.Player.SetValue("_DailyOffers", offers);
	return {{"Error", false}, {"Cost", cost}, {"Amount", amount}, {"Reward", reward}};
}

} // namespace service
