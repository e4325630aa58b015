#pragma once

#include "game/backend/rules/TokenKinds.h"
#include "game/defs/items/Rarity.h"
#include "service/Clock.h"
#include "service/Document.h"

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

// Card that players collect, and the item that it stands for.
struct Token
{
	std::string Id;
	std::string ItemID; // in the game's own catalogues
	::Category Category = ::Category::Primary;
	::Rarity Rarity = ::Rarity::Standard;
	::Group Group = ::Group::Both;
	// For characters: IDs of other cards.
	std::vector<std::string> Primary;
	std::vector<std::string> Secondary;
	std::string Ability;
	std::string Mask;

	// Returns the cards that a player gets together with this character.
	std::vector<std::string> Kit() const;
};

struct SafeKind
{
	Milliseconds DrillTime = 0;
	int Cash = 0; // per card
	int RareEvery = 0;
	int EpicEvery = 0;
	int RankStart = 0;
	int RankExtra = 0;
};

struct ShopItem
{
	// A safe, whose price rises with the player's rank.
	std::optional<int> SafeId;
	int Start = 0;
	int Extra = 0;
	int Cash = 0; // or a pack of cash
};

struct RankRow
{
	int Points = 0; // needed for the rank
	int Category = 0;
};

struct DailyReward
{
	int Id = 0; // number of daily victories required
	std::optional<int> SafeId;
	std::string Currency;
	int Amount = 0;
};

enum class MatchKind
{
	Casual,
	Ranked,
	Tutorial,
	Trial // without rewards
};

struct MatchMode
{
	MatchKind Kind = MatchKind::Casual;
	int SeatsPerSide = 4;
	bool IsEasy = false;
	std::string Next;                // mode after a player's last easy match
	std::vector<std::string> Titles; // that have this mode; empty means all
};

enum class TitleState
{
	Open,
	Closed, // temporarily; players are told the game has moved
	Deleted
};

// Configuration that hosts can change without a new build: data/Backend, and the catalogues of the game. Loaded and
// validated once at the start. What clients receive is serialized once.
class Content
{
public:
	// inChanges is a folder with the host's own values. Throws an error with file and key if the data are inconsistent.
	explicit Content(const std::string& inDataFolder, const std::string& inChanges = {});

	using Text = std::shared_ptr<const std::string>;

	// --- For clients, in their format ---
	// These return nullptr for unknown names.
	Text Catalog(const std::string& inVersion) const { return Find(m_Catalogs, inVersion); }
	Text Store(const std::string& inId) const { return Find(m_Stores, inId); }
	Text Table(const std::string& inKey) const { return Find(m_Texts, inKey); }
	// Returns a JSON object with the given keys, or with all keys if none is given.
	std::string TitleData(const std::vector<std::string>& inKeys) const;
	const std::vector<std::string>& News() const { return m_News; } // newest first
	// Read-only player data that is the same for all players, as pairs of key and text.
	const std::vector<std::pair<std::string, std::string>>& CommonPlayerData() const { return m_CommonPlayerData; }

	// --- For the game rules ---
	const std::vector<Token>& Tokens() const { return m_Tokens; }
	bool IsLocked(std::string_view inToken) const;
	bool IsOnInfamyTrack(std::string_view inToken) const;
	const Token* FindToken(std::string_view inId) const;
	std::optional<int> CardsForLevel(Rarity inRarity, int inLevel) const;
	std::optional<int> CashForLevel(Rarity inRarity, int inLevel) const;
	// Clamps the ID to the last entry, because accounts may refer to safes and ranks that the host has removed.
	const SafeKind& Safe(int inId) const { return EntryOf(m_Safes, inId); }
	int SafeCount() const { return static_cast<int>(m_Safes.size()); }
	const ShopItem* FindShopItem(const std::string& inStore, const std::string& inItem) const;
	const ShopItem* FindSafeInStore(const std::string& inStore, int inSafeId) const;
	std::optional<int> StorePrice(const std::string& inStore, const std::string& inItem) const; // gold
	int RankCount() const { return static_cast<int>(m_Ranks.size()); }
	const RankRow& Rank(int inId) const { return EntryOf(m_Ranks, inId); }
	const MatchMode* FindMode(const std::string& inName) const;
	// Returns nullptr if players of that title can't choose the mode.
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
	std::vector<std::string> LockedTokens; // cards that are hidden for now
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
	std::map<std::string, std::string> Builds; // title by build
	std::vector<std::string> BarredNames;
	std::vector<std::string> BarredWords; // not allowed anywhere in a name

private:
	using Texts = std::unordered_map<std::string, Text>;
	static Text Find(const Texts& inTexts, const std::string& inKey);
	template <class Entry>
	static const Entry& EntryOf(const std::vector<Entry>& inTable, int inId)
	{
		return inTable[static_cast<std::size_t>(std::clamp(inId, 0, static_cast<int>(inTable.size()) - 1))];
	}

	void ReadTokens(const Document& inFile);
	void ReadShop(const Document& inFile);
	void ReadTitleData(const Document& inFile);
	void ReadRules(const Document& inFile);
	void ReadModes(const Document& inModes);
	void ReadOffers(const Document& inOffers);
	void ReadDrops(const Document& inFile);
	void ReadNews(const Document& inFile);
	void ReadTexts(const std::string& inDataFolder, const std::string& inChanges);
	void ReadGameCatalogs(const std::string& inDataFolder);
	void AddCatalog(const std::string& inVersion, const Document& inItems);
	void AddTitleValue(const std::string& inKey, const Document& inValue);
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
		std::string Member; // serialized key and value
	};
	std::vector<TitleValue> m_TitleData;
	std::string m_TextTable; // key of the clients' text table
	std::unordered_set<std::string> m_TextKeys;
	std::vector<std::pair<std::string, std::string>> m_CommonPlayerData;
	std::vector<std::string> m_News;
	std::vector<Token> m_Tokens;
	std::unordered_map<std::string, std::vector<std::string>> m_GameItems; // IDs by catalogue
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
