#pragma once

#include "game/backend/rules/TokenKinds.h"
#include "game/defs/items/Rarity.h"
#include "service/Clock.h"
#include "service/Json.h"

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace service
{

// A card that players collect, and what it stands for.
struct Token
{
	std::string Id;
	std::string ItemID; // of the thing in the game's own lists
	::Category Category = ::Category::Primary;
	::Rarity Rarity = ::Rarity::Standard;
	::Group Group = ::Group::Both;
	// Of characters: ids of other cards.
	std::vector<std::string> Primary;
	std::vector<std::string> Secondary;
	std::string Ability;
	std::string Mask;

	// Whoever gets this character gets these cards.
	std::vector<std::string> Kit() const;
};

struct SafeKind
{
	Milliseconds DrillTime = 0;
	int Cash = 0; // a card
	int RareEvery = 0;
	int EpicEvery = 0;
	int RankStart = 0;
	int RankExtra = 0;
};

struct ShopItem
{
	// A safe, whose price rises with the rank.
	std::optional<int> SafeId;
	int Start = 0;
	int Extra = 0;
	int Cash = 0; // or a pack of cash
};

struct RankRow
{
	int Points = 0; // where the rank begins
	int Category = 0;
};

struct DailyReward
{
	int Id = 0; // the victories of the day that it takes
	std::optional<int> SafeId;
	std::string Currency;
	int Amount = 0;
};

enum class MatchKind
{
	Casual,
	Ranked,
	Tutorial,
	Trial // nobody wins anything
};

struct MatchMode
{
	MatchKind Kind = MatchKind::Casual;
	int SeatsPerSide = 4;
	bool IsEasy = false;
	std::string Next;                // what its players go on to when they have had their easy matches
	std::vector<std::string> Titles; // the only ones that have it; all when there is none
};

enum class TitleState
{
	Open,
	Closed, // for now; its players are told that it has moved
	Deleted
};

// What a host may change without building anew: data/Backend, and the catalogues that the game itself uses. Read and
// checked once at the start; what players are sent of it is made into text once.
class Content
{
public:
	// Throws with file and key when something in it does not fit together.
	explicit Content(const std::string& inDataFolder);

	using Text = std::shared_ptr<const std::string>;

	// --- For players, as they get it ---
	// None for unknown names.
	Text Catalog(const std::string& inVersion) const { return Find(m_Catalogs, inVersion); }
	Text Store(const std::string& inId) const { return Find(m_Stores, inId); }
	Text Table(const std::string& inKey) const { return Find(m_Texts, inKey); }
	// An object of the wanted keys, of all when none is named.
	std::string TitleData(const std::vector<std::string>& inKeys) const;
	const std::vector<std::string>& News() const { return m_News; } // newest first
	// The read-only data that all players have in common: a key, and its text.
	const std::vector<std::pair<std::string, std::string>>& CommonPlayerData() const { return m_CommonPlayerData; }

	// --- For the rules ---
	const std::vector<Token>& Tokens() const { return m_Tokens; }
	bool IsLocked(std::string_view inToken) const;
	bool IsOnInfamyTrack(std::string_view inToken) const;
	const Token* FindToken(std::string_view inId) const;
	std::optional<int> CardsForLevel(Rarity inRarity, int inLevel) const;
	std::optional<int> CashForLevel(Rarity inRarity, int inLevel) const;
	// Accounts may name safes and ranks that the host has taken away since: they are the last ones now.
	const SafeKind& Safe(int inId) const { return EntryOf(m_Safes, inId); }
	int SafeCount() const { return static_cast<int>(m_Safes.size()); }
	const ShopItem* FindShopItem(const std::string& inStore, const std::string& inItem) const;
	const ShopItem* FindSafeInStore(const std::string& inStore, int inSafeId) const;
	std::optional<int> StorePrice(const std::string& inStore, const std::string& inItem) const; // gold
	int RankCount() const { return static_cast<int>(m_Ranks.size()); }
	const RankRow& Rank(int inId) const { return EntryOf(m_Ranks, inId); }
	const MatchMode* FindMode(const std::string& inName) const;
	// As the players of that title may choose it.
	const MatchMode* FindMode(const std::string& inName, std::string_view inTitle) const;
	std::optional<TitleState> FindTitle(std::string_view inTitle) const;

	struct Won
	{
		int SafeId = 0;
		int Weight = 0;
	};
	struct Currency
	{
		std::string Reward;
		int Amount = 0;
	};

	std::vector<Won> WonSafes;
	int CardsPerGold = 0;
	int StandardStacks = 0;
	std::vector<int> SeasonGold; // by the rank's category
	std::vector<DailyReward> DailyRewards;
	int EasyMatches = 0;
	int RankedUnlockVictories = 0;
	int BasicData = 0;
	int StartCash = 0;
	int StartGold = 0;
	std::vector<std::string> StartCharacters;
	std::vector<std::string> StartItems;
	std::string StartThrow; // of each new build
	std::string StartArmor;
	std::vector<std::string> InfamyTrack;
	std::vector<std::string> LockedTokens; // cards that nobody finds or sees for now
	std::map<std::string, std::vector<int>> Skins;
	std::vector<int> Poses;
	std::vector<Currency> OfferedCurrencies;
	int OfferedCards = 0;
	std::vector<int> OfferedByRarity;
	Milliseconds FirstSeason = 0;
	Milliseconds SeasonLength = 0;
	int MigrationStatus = 2;
	Milliseconds MigrationDate = 0;
	std::string Region;
	std::map<std::string, std::string> Builds; // to their titles
	std::vector<std::string> BarredNames;
	std::vector<std::string> BarredWords; // nor may a name hold one of these

private:
	using Texts = std::unordered_map<std::string, Text>;
	static Text Find(const Texts& inTexts, const std::string& inKey);
	template <class Entry>
	static const Entry& EntryOf(const std::vector<Entry>& inTable, int inId)
	{
		return inTable[static_cast<std::size_t>(std::clamp(inId, 0, static_cast<int>(inTable.size()) - 1))];
	}

	void ReadTokens(const Json& inFile);
	void ReadShop(const Json& inFile);
	void ReadTitleData(const Json& inFile);
	void ReadRules(const Json& inFile);
	void ReadModes(const Json& inModes);
	void ReadOffers(const Json& inOffers);
	void ReadDrops(const Json& inFile);
	void ReadNews(const Json& inFile);
	void ReadTexts(const std::string& inDataFolder);
	void ReadGameCatalogs(const std::string& inDataFolder);
	void AddCatalog(const std::string& inVersion, const Json& inItems);
	void AddTitleValue(const std::string& inKey, const Json& inValue);
	void Check() const;
	void CheckTokens() const;
	void CheckGoods() const;
	void CheckTitleData() const;

	Texts m_Catalogs;
	Texts m_Stores;
	Texts m_Texts;
	struct TitleValue
	{
		std::string Key;
		std::string Member; // as it is sent
	};
	std::vector<TitleValue> m_TitleData;
	std::string m_TextTable; // the one that clients are told of
	std::unordered_set<std::string> m_TextKeys;
	std::vector<std::pair<std::string, std::string>> m_CommonPlayerData;
	std::vector<std::string> m_News;
	std::vector<Token> m_Tokens;
	std::unordered_map<std::string, std::vector<std::string>> m_GameItems; // what tokens may stand for, by catalogue
	std::vector<int> m_CardsCosts;
	std::vector<int> m_CashCosts;
	std::vector<int> m_StartLevels; // by rarity
	std::vector<SafeKind> m_Safes;
	std::map<std::string, ShopItem> m_ShopItems;
	std::map<std::string, std::map<std::string, int>> m_StorePrices;
	std::vector<RankRow> m_Ranks;
	std::map<std::string, MatchMode> m_Modes;
	std::map<std::string, TitleState, std::less<>> m_Titles;
};

} // namespace service
