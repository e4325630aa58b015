#include "service/functions/Safes.h"

#include "game/backend/rules/Equipment.h"
#include "game/backend/rules/SafeRules.h"
#include "service/Secrets.h"
#include "service/content/Content.h"
#include "service/functions/Drops.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <iterator>
#include <set>

namespace service
{

bool IsMaxedOut(const Content& inGoods, Account& inAccount, const Token& inToken)
{
	const Account::Card* card = inAccount.FindCard(inToken.Id);
	return card != nullptr && !inGoods.CardsForLevel(inToken.Rarity, card->Level + 1);
}

namespace
{

void LeaveOutFinished(const Content& inGoods, Account& inAccount, DropPool& inOutFound)
{
	std::set<Rarity> unfinished;
	const auto isFinished = [&](const Token* inToken) { return IsMaxedOut(inGoods, inAccount, *inToken); };
	for (const Token* token : inOutFound)
	{
		if (!isFinished(token))
		{
			unfinished.insert(token->Rarity);
		}
	}
	std::erase_if(inOutFound,
	              [&](const Token* inToken) { return isFinished(inToken) && unfinished.contains(inToken->Rarity); });
}

} // namespace

DropPool DroppableCards(const Content& inGoods, Account& inAccount)
{
	DropPool characters;
	for (const Token& token : inGoods.Tokens())
	{
		if (token.Category == Category::Character && inAccount.Owns(token.Id))
		{
			characters.push_back(&token);
		}
	}
	DropPool found = characters;
	for (const Token& token : inGoods.Tokens())
	{
		const bool isForAll = token.Category == Category::Armor || token.Category == Category::Throw;
		const bool isForSome = token.Category == Category::Primary || token.Category == Category::Secondary ||
		                       token.Category == Category::Ability;
		if (isForAll || (isForSome && std::any_of(characters.begin(), characters.end(), [&](const Token* inCharacter) {
			                 return Equipment::MayCarry(*inCharacter, token, token.Id);
		                 })))
		{
			found.push_back(&token);
		}
	}
	std::erase_if(found, [&](const Token* inToken) {
		return inGoods.IsLocked(inToken->Id) || (inGoods.IsOnInfamyTrack(inToken->Id) && !inAccount.Owns(inToken->Id));
	});
	LeaveOutFinished(inGoods, inAccount, found);
	return found;
}

const Token* DrawCard(DropPool& inOutCandidates)
{
	if (inOutCandidates.empty())
	{
		return nullptr;
	}
	const std::size_t place = Secrets::Random(static_cast<std::uint32_t>(inOutCandidates.size()));
	const Token* taken = inOutCandidates[place];
	inOutCandidates.erase(inOutCandidates.begin() + static_cast<std::ptrdiff_t>(place));
	return taken;
}

namespace
{

void GiveStack(Account& inAccount, const Token* inToken, int inCards, Document& outReceived)
{
	if (inToken == nullptr || inCards <= 0)
	{
		return;
	}
	// The first card unlocks the item and adds nothing to its upgrades.
	const int added = inAccount.Owns(inToken->Id) ? inCards : inCards - 1;
	inAccount.AddCards(inToken->Id, inCards);
	outReceived.push_back({{"ItemId", inToken->Id}, {"Cards", inCards}, {"CardsToAdd", added}});
}

// Splits the cards into stacks. The first one is the largest, and is for an item that the player already owns.
void GiveStandardCards(const RequestContext& inContext, Account& inAccount, DropPool inAll, int inCards,
                       Document& outReceived)
{
	DropPool owned;
	std::copy_if(inAll.begin(), inAll.end(), std::back_inserter(owned),
	             [&](const Token* inToken) { return inAccount.Owns(inToken->Id); });
	// The fewer cards can drop, the larger the stacks.
	const int stacks = std::min(inContext.GameContent.StandardStacks, static_cast<int>(inAll.size()));
	int left = inCards;
	for (int stack = 0; stack < stacks; ++stack)
	{
		const bool isLast = stack == stacks - 1;
		const int cards = isLast ? left : (left + 1) / 2;
		const Token* token = DrawCard(stack == 0 && !owned.empty() ? owned : inAll);
		std::erase(inAll, token);
		GiveStack(inAccount, token, cards, outReceived);
		left -= cards;
	}
}

} // namespace

Document OpenSafe(const RequestContext& inContext, Account& inAccount, int inSafeId, int inRank)
{
	const SafeKind& kind = inContext.GameContent.Safe(inSafeId);
	const SafeRules::Contents contents =
	    SafeRules::ContentsAtRank(kind.RankStart, kind.RankExtra, kind.RareEvery, kind.EpicEvery, inRank);
	const DropPool all = DroppableCards(inContext.GameContent, inAccount);
	const auto ofRarity = [&](Rarity inRarity) {
		DropPool some;
		std::copy_if(all.begin(), all.end(), std::back_inserter(some),
		             [&](const Token* inToken) { return inToken->Rarity == inRarity; });
		return some;
	};
	DropPool rare = ofRarity(Rarity::Rare);
	DropPool epic = ofRarity(Rarity::Epic);
	// If the player can't find any item of a rarity, cards of the next lower one replace its cards.
	const int epicCards = epic.empty() ? 0 : contents.Epic;
	const int rareCards = rare.empty() ? 0 : contents.Rare + contents.Epic - epicCards;
	Document received = Document::array();
	GiveStandardCards(inContext, inAccount, ofRarity(Rarity::Standard), contents.Cards - rareCards - epicCards,
	                  received);
	GiveStack(inAccount, DrawCard(rare), rareCards, received);
	GiveStack(inAccount, DrawCard(epic), epicCards, received);

	const int cash = contents.Cards * kind.Cash;
	const int gold = contents.Cards / inContext.GameContent.CardsPerGold;
	inAccount.Earn(cash, gold);
	return {{"NumCards", contents.Cards}, {"NumCash", cash}, {"NumGold", gold}, {"ReceivedCards", received}};
}

} // namespace service
