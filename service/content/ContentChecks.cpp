#include "service/content/Content.h"

#include "engine/core/EnumNames.h"
#include "game/backend/protocol/DataRecords.h"
#include "game/backend/rules/CasualPrize.h"
#include "game/backend/rules/Prices.h"
#include "game/backend/rules/TitleValues.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/TextValues.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/match/GlobalStrings.h"
#include "service/content/ConfigReader.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cstdint>
#include <functional>
#include <stdexcept>

// Validates the references between the configuration files at the start. Otherwise a player would find a missing item
// only after paying for it.

namespace service
{

namespace
{

void Require(bool inHolds, const std::string& inFile, const std::string& inKey, const std::string& inProblem)
{
	if (!inHolds)
	{
		throw std::runtime_error("data/Backend/" + inFile + ": " + inKey + ": " + inProblem);
	}
}

// Parses with the clients' own records.
void RequireReadable(const std::string& inFile, const std::string& inKey, const std::function<void()>& inRead)
{
	ReadNamed("data/Backend/" + inFile + ": " + inKey, inRead);
}

// With a negative price, the player would be paid.
void RequireMoney(const std::string& inFile, const std::string& inKey, std::int64_t inAmount)
{
	Require(inAmount >= 0, inFile, inKey, std::to_string(inAmount) + " is negative");
}

const char* CatalogOf(Category inCategory)
{
	switch (inCategory)
	{
	case Category::Primary:
	case Category::Secondary:
	case Category::Throw:
		return "Weapons";
	case Category::Armor:
		return "Armors";
	case Category::Ability:
		return "Abilities";
	case Category::Character:
	case Category::Mask:
		return nullptr;
	}
	return nullptr;
}

} // namespace

void Content::CheckTokens() const
{
	const auto requireCard = [this](const Token& inOwner, const std::string& inId, Category inCategory) {
		const Token* card = FindToken(inId);
		Require(card != nullptr && card->Category == inCategory, "Tokens.json", inOwner.Id,
		        "there is no card '" + inId + "' of the category '" + std::string(engine::EnumName(inCategory)) + "'");
	};
	int heisters = 0;
	int cops = 0;
	for (const Token& token : m_Tokens)
	{
		const char* catalog = CatalogOf(token.Category);
		const std::vector<std::string>* items = catalog != nullptr ? &m_GameItems.at(catalog) : nullptr;
		const bool isKnown =
		    token.Category == Category::Character
		        ? engine::EnumFromName<PlayerDefs::PlayerCharacter>(token.ItemID).has_value()
		    : token.Category == Category::Mask
		        ? engine::EnumFromName<MaskDefs::MaskID>(token.ItemID).has_value()
		        : items != nullptr && std::find(items->begin(), items->end(), token.ItemID) != items->end();
		Require(isKnown, "Tokens.json", token.Id, "the game has no '" + token.ItemID + "'");
		Require(&token == FindToken(token.Id), "Tokens.json", token.Id, "duplicate ID");
		Require(CardsForLevel(token.Rarity, 1).has_value(), "Tokens.json", token.Id, "its rarity has no levels");
		if (token.Category == Category::Character)
		{
			(token.Group == Group::Heister ? heisters : cops) += 1;
			Require(!token.Primary.empty() && !token.Secondary.empty(), "Tokens.json", token.Id, "it has no weapons");
			for (const std::string& weapon : token.Primary)
			{
				requireCard(token, weapon, Category::Primary);
			}
			for (const std::string& weapon : token.Secondary)
			{
				requireCard(token, weapon, Category::Secondary);
			}
			requireCard(token, token.Ability, Category::Ability);
			requireCard(token, token.Mask, Category::Mask);
		}
	}
	Require(heisters == 4 && cops == 4, "Tokens.json", "Catalog", "each side must have exactly four characters");
}

void Content::CheckGoods() const
{
	const auto requireSafe = [this](const std::string& inFile, const std::string& inKey, int inSafe) {
		Require(inSafe >= 0 && inSafe < SafeCount(), inFile, inKey, "there is no safe " + std::to_string(inSafe));
	};
	for (const auto& [id, item] : m_ShopItems)
	{
		requireSafe("Shop.json", id, item.SafeId.value_or(0));
		RequireMoney("Shop.json", id, std::min(item.Start, Prices::ShopSafe(item.Start, item.Extra, RankCount() - 1)));
	}
	for (const auto& [store, prices] : m_StorePrices)
	{
		for (const auto& [item, price] : prices)
		{
			Require(m_ShopItems.contains(item), "Shop.json", store, "the catalogue has no '" + item + "'");
			Require(price > 0, "Shop.json", item, "its price must be above 0");
		}
	}
	for (const Won& safe : WonSafes)
	{
		requireSafe("Drops.json", "WonSafes", safe.SafeId);
		Require(safe.Weight > 0, "Drops.json", "WonSafes", "each weight must be above 0");
	}
	constexpr int MODELS = 5; // data/scenes/safe_tarrowin_0 to 4
	Require(SafeCount() > 0, "TitleData.json", "SafesData", "there are no safes");
	Require(SafeCount() <= MODELS, "TitleData.json", "SafesData",
	        "the game has models for only " + std::to_string(MODELS) + " kinds of safes");
	Require(!WonSafes.empty() && CardsPerGold > 0 && StandardStacks > 0, "Drops.json", "CardsPerGold",
	        "safes must not be empty");
	for (const DailyReward& reward : DailyRewards)
	{
		requireSafe("TitleData.json", "InfamyDailyReward", reward.SafeId.value_or(0));
		RequireMoney("TitleData.json", "InfamyDailyReward", reward.Amount);
		Require(reward.SafeId || reward.Currency == "CA" || reward.Currency == "GO", "TitleData.json",
		        "InfamyDailyReward", "'" + reward.Currency + "' is neither CA nor GO");
	}
	for (const SafeKind& safe : m_Safes)
	{
		RequireMoney("TitleData.json", "SafesData", safe.Cash);
	}
	for (const auto& [key, amounts] :
	     {std::pair{"SeasonGoldReward", &SeasonGold}, {"CardsCosts", &m_CardsCosts}, {"CashCosts", &m_CashCosts}})
	{
		for (const int amount : *amounts)
		{
			RequireMoney("TitleData.json", key, amount);
		}
	}
	for (const Currency& gift : OfferedCurrencies)
	{
		RequireMoney("Rules.json", "Offers", gift.Amount);
	}
	for (const int cards : OfferedByRarity)
	{
		RequireMoney("Rules.json", "Offers", cards);
	}
	RequireMoney("Rules.json", "Start", std::min(StartCash, StartGold));
	requireSafe("TitleData.json", "SafesData", CasualPrize::SAFE_ID);
}

// Most of these are read only by clients, which would all get stuck at the loading screen.
void Content::CheckTitleData() const
{
	for (const char* key : GlobalStrings::InitTitleKeys)
	{
		const bool isThere = std::any_of(m_TitleData.begin(), m_TitleData.end(),
		                                 [&](const TitleValue& inValue) { return inValue.Key == key; });
		Require(isThere, "TitleData.json", key, "it is missing");
	}
	for (const char* catalog : {"Tokens", "Shop"})
	{
		const Document items = Document::parse(*Catalog(catalog));
		for (const Document& item : items.at("Catalog"))
		{
			RequireReadable(std::string(catalog) + ".json", item.at("ItemId"), [&] {
				const auto read = JsonRecord::Parse<CatalogItem>(item.dump());
				if (std::string_view(catalog) == "Tokens")
				{
					TitleValues::Check("Token", read.CustomData);
				}
			});
		}
	}
	for (const std::string& text : m_News)
	{
		const std::string id = Document::parse(text).at("NewsId");
		Document body;
		RequireReadable("News.json", id, [&] {
			const auto read = JsonRecord::Parse<TitleNewsItem>(text);
			TitleValues::Check("News", read.Body);
			body = Document::parse(read.Body);
		});
		const std::string item = body.value("ItemId", "");
		Require(item.empty() || FindToken(item) != nullptr, "News.json", id, "there is no card '" + item + "'");
		for (const char* member : {"Intro", "Description"})
		{
			const std::string key = body.value(member, "");
			Require(key.empty() || m_TextKeys.contains(key), "News.json", id, "there is no text '" + key + "'");
		}
	}
}

void Content::Check() const
{
	CheckTitleData();
	CheckTokens();
	CheckGoods();
	const auto requireCards = [this](const std::string& inKey, const std::vector<std::string>& inIds) {
		for (const std::string& id : inIds)
		{
			Require(FindToken(id) != nullptr, "Rules.json", inKey, "there is no card '" + id + "'");
		}
	};
	requireCards("Start", StartCharacters);
	requireCards("Start", StartItems);
	const auto requireStart = [this](const std::string& inId, Category inCategory) {
		Require(FindToken(inId)->Category == inCategory, "Rules.json", "Start",
		        "'" + inId + "' is not a card of the category '" + std::string(engine::EnumName(inCategory)) + "'");
	};
	for (const std::string& id : StartCharacters)
	{
		requireStart(id, Category::Character);
	}
	requireStart(StartThrow, Category::Throw);
	requireStart(StartArmor, Category::Armor);
	requireCards("InfamyTrack", InfamyTrack);
	requireCards("LockedTokens", LockedTokens);
	for (const std::string& id : LockedTokens)
	{
		// Clients omit locked cards, but identify characters by their index before a match.
		Require(FindToken(id)->Category != Category::Character, "Rules.json", "LockedTokens",
		        "the character '" + id + "' can't be locked");
	}
	Require(FirstSeason >= 0 && SeasonLength > 0, "Rules.json", "Calendar",
	        "FirstSeason must be a date after 1970, and SeasonDays must be above 0");
	Require(OfferedByRarity.size() >= m_StartLevels.size(), "Rules.json", "Offers",
	        "each rarity needs a number of cards");
	const std::vector<std::string>& weapons = m_GameItems.at("Weapons");
	for (const auto& [item, skins] : Skins)
	{
		const bool isKnown = item == "Armor" || std::find(weapons.begin(), weapons.end(), item) != weapons.end();
		Require(isKnown, "Rules.json", "Skins", "the game has no '" + item + "'");
	}
	Require(!Poses.empty(), "Rules.json", "Poses", "there must be at least one pose");
	Require(std::none_of(BarredWords.begin(), BarredWords.end(),
	                     [](const std::string& inWord) { return DataParsing::Trim(inWord).empty(); }),
	        "Rules.json", "BarredWords", "an empty word would bar every name");
	for (const auto& [build, title] : Builds)
	{
		Require(m_Titles.contains(title), "Rules.json", "Builds", "there is no title '" + title + "'");
	}
	const auto requireMode = [this](const std::string& inName) {
		Require(m_Modes.contains(inName), "Rules.json", "Modes", "there is no mode '" + inName + "'");
	};
	for (const char* played : {"EasyQuickMatch", "CASUAL_RANDOM", "Random", "Tutorial"})
	{
		requireMode(played);
	}
	for (const auto& [name, mode] : m_Modes)
	{
		requireMode(mode.Next);
		for (const std::string& title : mode.Titles)
		{
			Require(m_Titles.contains(title), "Rules.json", "Modes", "there is no title '" + title + "'");
		}
	}
	const bool isEachRewarded = std::all_of(m_Ranks.begin(), m_Ranks.end(), [this](const auto& inRank) {
		return static_cast<std::size_t>(inRank.Category) < SeasonGold.size();
	});
	Require(m_Ranks.size() > 1 && isEachRewarded, "TitleData.json", "SeasonGoldReward",
	        "a category of ranks has no reward");
	for (std::size_t i = 1; i < m_Ranks.size(); ++i)
	{
		Require(m_Ranks[i].Points > m_Ranks[i - 1].Points, "TitleData.json", "RankStars",
		        "the points must rise from rank to rank");
	}
	Require(m_TextTable.empty() || Table(m_TextTable) != nullptr, "TitleData.json", "CDNLocalizationTextId",
	        "there is no text table '" + m_TextTable + "'");
}

} // namespace service
