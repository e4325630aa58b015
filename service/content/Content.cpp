#include "service/content/Content.h"

#include "game/backend/rules/LevelCosts.h"
#include "game/core/data/Hashing.h"
#include "game/core/text/TextValues.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <sstream>
#include <stdexcept>

namespace service
{

namespace
{

constexpr const char* TEXT_TABLE = "CDNLocalizationTextId";

std::string ReadFile(const std::filesystem::path& inPath)
{
	std::ifstream file(inPath, std::ios::binary);
	if (!file)
	{
		throw std::runtime_error(inPath.string() + " is missing");
	}
	std::ostringstream text;
	text << file.rdbuf();
	return text.str();
}

// Whatever the reader finds wrong is told with the file's name.
template <class Read>
void ReadJsonFile(const std::filesystem::path& inPath, Read inRead)
{
	try
	{
		inRead(Json::parse(ReadFile(inPath)));
	}
	catch (const Json::exception& error)
	{
		throw std::runtime_error(inPath.string() + ": " + error.what());
	}
}

// Many values travel as texts that are JSON again.
std::string AsText(const Json& inValue)
{
	return inValue.is_string() ? inValue.get<std::string>() : inValue.dump();
}

// Players keep news and their texts until the title names other marks. Made from the contents, they change with each
// word, and differ from those of another backend. Seven digits fit into the 32 bits that clients have for one.
std::string MarkOf(std::string_view inContents)
{
	constexpr std::size_t DIGITS = 7;
	return Hashing::Sha256(inContents).substr(0, DIGITS);
}

std::vector<std::string> Strings(const Json& inObject, const char* inKey)
{
	return inObject.value(inKey, std::vector<std::string>());
}

Token ReadToken(const Json& inItem)
{
	const Json& data = inItem.at("CustomData");
	Token token;
	token.Id = inItem.at("ItemId");
	token.ItemID = data.at("ItemID");
	token.Category = static_cast<Category>(data.at("Category").get<int>());
	token.Rarity = static_cast<Rarity>(data.at("Rarity").get<int>());
	token.Group = static_cast<Group>(data.at("Group").get<int>());
	token.Primary = Strings(data, "Primary");
	token.Secondary = Strings(data, "Secondary");
	token.Ability = data.value("Ability", "");
	token.Mask = data.value("Mask", "");
	return token;
}

// The backend's form of an ability, whose file spells two of the members in its own way.
Json AbilityItem(const Json& inAbility)
{
	return {{"ItemId", inAbility.at("ID")},
	        {"ItemClass", "Ability"},
	        {"CustomData",
	         {{"Duration", inAbility.at("Duration")},
	          {"Cooldown", inAbility.at("Cooldown")},
	          {"Range", inAbility.at("Range")},
	          {"Damage", inAbility.at("Damage")},
	          {"PowerCost", inAbility.at("Powercost")},
	          {"Amount", inAbility.at("Amount")},
	          {"LevelUpgradeMultiplier", inAbility.value("LevelUpgradeMultiplier", 1.05)}}}};
}

} // namespace

std::vector<std::string> Token::Kit() const
{
	std::vector<std::string> kit{Id, Mask, Ability};
	for (const std::vector<std::string>* weapons : {&Primary, &Secondary})
	{
		// A file that lacks them is refused later, with a better word.
		kit.push_back(weapons->empty() ? "" : weapons->front());
	}
	return kit;
}

Content::Content(const std::string& inDataFolder)
{
	const std::filesystem::path folder = std::filesystem::path(inDataFolder) / "Backend";
	ReadGameCatalogs(inDataFolder);
	ReadJsonFile(folder / "Tokens.json", [this](const Json& inFile) { ReadTokens(inFile); });
	ReadJsonFile(folder / "Shop.json", [this](const Json& inFile) { ReadShop(inFile); });
	ReadJsonFile(folder / "Drops.json", [this](const Json& inFile) { ReadDrops(inFile); });
	ReadJsonFile(folder / "News.json", [this](const Json& inFile) { ReadNews(inFile); });
	ReadJsonFile(folder / "TitleData.json", [this](const Json& inFile) { ReadTitleData(inFile); });
	ReadJsonFile(folder / "Rules.json", [this](const Json& inFile) { ReadRules(inFile); });
	ReadTexts((folder / "Texts").string());
	// Nobody plays under the name of a bot.
	std::istringstream bots(ReadFile(std::filesystem::path(inDataFolder) / "BotNames.txt"));
	for (std::string name; std::getline(bots, name, ';');)
	{
		BarredNames.emplace_back(DataParsing::Trim(name));
	}
	Check();
}

void Content::AddCatalog(const std::string& inVersion, const Json& inItems)
{
	Json items = Json::array();
	for (Json item : inItems)
	{
		if (item.contains("CustomData"))
		{
			item["CustomData"] = AsText(item["CustomData"]);
		}
		m_GameItems[inVersion].push_back(item.at("ItemId"));
		items.push_back(std::move(item));
	}
	m_Catalogs[inVersion] = std::make_shared<const std::string>(Json{{"Catalog", std::move(items)}}.dump());
}

void Content::ReadGameCatalogs(const std::string& inDataFolder)
{
	const std::filesystem::path folder = inDataFolder;
	for (const auto& [version, itemClass] :
	     {std::pair{"Weapons", "Weapon"}, {"WeaponUpgrades", "WeaponUpgrade"}, {"Armors", "Armor"}})
	{
		ReadJsonFile(folder / "Inventory" / (std::string(version) + ".json"), [&](const Json& inFile) {
			Json items = inFile.at("Catalog");
			for (Json& item : items)
			{
				item["ItemClass"] = itemClass;
			}
			AddCatalog(version, items);
		});
	}
	ReadJsonFile(folder / "Abilities" / "Abilities.json", [this](const Json& inFile) {
		Json items = Json::array();
		for (const Json& ability : inFile)
		{
			items.push_back(AbilityItem(ability));
		}
		AddCatalog("Abilities", items);
	});
}

void Content::ReadTokens(const Json& inFile)
{
	AddCatalog("Tokens", inFile.at("Catalog"));
	for (const Json& item : inFile.at("Catalog"))
	{
		m_Tokens.push_back(ReadToken(item));
	}
}

void Content::ReadShop(const Json& inFile)
{
	AddCatalog("Shop", inFile.at("Catalog"));
	for (const Json& item : inFile.at("Catalog"))
	{
		ShopItem& made = m_ShopItems[item.at("ItemId")];
		if (item.contains("CustomData"))
		{
			made.SafeId = item["CustomData"].at("SafeID").get<int>();
			made.Start = item["CustomData"].at("Start");
			made.Extra = item["CustomData"].at("Extra");
		}
		else
		{
			made.Cash = item.at("Bundle").at("BundledVirtualCurrencies").at("CA");
		}
	}
	for (const auto& [id, items] : inFile.at("Stores").items())
	{
		m_Stores[id] = std::make_shared<const std::string>(Json{{"StoreId", id}, {"Store", items}}.dump());
		for (const Json& item : items)
		{
			m_StorePrices[id][item.at("ItemId")] = item.at("VirtualCurrencyPrices").at("GO");
		}
	}
}

void Content::ReadDrops(const Json& inFile)
{
	for (const Json& safe : inFile.at("WonSafes"))
	{
		WonSafes.push_back({safe.at("SafeId"), safe.at("Weight")});
	}
	CardsPerGold = inFile.at("CardsPerGold");
	StandardStacks = inFile.at("StandardStacks");
}

void Content::ReadNews(const Json& inFile)
{
	std::string all;
	for (Json item : inFile.at("News"))
	{
		item["Body"] = AsText(item.at("Body"));
		const std::string id = item.at("NewsId");
		if (int number = 0; !DataParsing::ParseInt(id, number))
		{
			throw std::runtime_error("data/Backend/News.json: NewsId: '" + id + "' is no number");
		}
		all += item.dump();
		m_News.insert(m_News.begin(), item.dump());
	}
	AddTitleValue("LatestPublishedNewsId", std::stoi(MarkOf(all), nullptr, 16));
}

void Content::AddTitleValue(const std::string& inKey, const Json& inValue)
{
	// A JSON text in a text, whatever it is.
	const std::string text = inValue.dump();
	m_TitleData.push_back({inKey, text, Json(inKey).dump() + ":" + Json(text).dump()});
}

std::string Content::TitleData(const std::vector<std::string>& inKeys) const
{
	std::string data = "{";
	for (const auto& [key, text, member] : m_TitleData)
	{
		if (inKeys.empty() || std::find(inKeys.begin(), inKeys.end(), key) != inKeys.end())
		{
			data += data.size() > 1 ? "," : "";
			data += member;
		}
	}
	return data + "}";
}

void Content::ReadTitleData(const Json& inFile)
{
	for (const auto& [key, value] : inFile.items())
	{
		if (key != TEXT_TABLE)
		{
			AddTitleValue(key, value);
		}
	}
	// Both names ask for the same table.
	AddTitleValue("RankPoints", inFile.at("RankStars"));

	for (const Json& row : inFile.at("RankStars"))
	{
		m_Ranks.push_back({row.at("Points"), row.at("RankCat")});
	}
	for (const Json& safe : inFile.at("SafesData"))
	{
		m_Safes.push_back({safe.at("DrillTime").get<int>() * HOUR, safe.at("Cash"), safe.at("Kr"), safe.at("Ke"),
		                   safe.at("RankStart"), safe.at("RankExtra")});
	}
	for (const char* rarity : {"Standard", "Rare", "Epic", "Legendary"})
	{
		m_StartLevels.push_back(inFile.at("CashRarity").at(rarity));
	}
	for (const Json& reward : inFile.at("InfamyDailyReward"))
	{
		const bool isSafe = reward.at("Type") == "Safe";
		DailyRewards.push_back({reward.at("Id"), isSafe ? std::optional<int>(reward.at("SafeId")) : std::nullopt,
		                        reward.at("CUR"), reward.at("Amount")});
	}
	m_CardsCosts = inFile.at("CardsCosts").get<std::vector<int>>();
	m_CashCosts = inFile.at("CashCosts").get<std::vector<int>>();
	SeasonGold = inFile.at("SeasonGoldReward").get<std::vector<int>>();
	EasyMatches = inFile.at("GameSettings").at("EasyQuickMatchesCount");
	RankedUnlockVictories = inFile.at("RankedUnlockVictories");
	BasicData = inFile.at("BasicData");
	m_TextTable = inFile.at(TEXT_TABLE);
}

void Content::ReadRules(const Json& inFile)
{
	const std::map<std::string, TitleState> states = {
	    {"Open", TitleState::Open}, {"Closed", TitleState::Closed}, {"Deleted", TitleState::Deleted}};
	for (const auto& [title, state] : inFile.at("Titles").items())
	{
		const auto found = states.find(state);
		if (found == states.end())
		{
			throw std::runtime_error("Rules.json: Titles: " + title + " is neither Open, Closed nor Deleted");
		}
		m_Titles[title] = found->second;
	}
	const std::map<std::string, MatchKind> kinds = {{"Casual", MatchKind::Casual},
	                                                {"Ranked", MatchKind::Ranked},
	                                                {"Tutorial", MatchKind::Tutorial},
	                                                {"Trial", MatchKind::Trial}};
	for (const auto& [name, mode] : inFile.at("Modes").items())
	{
		const auto found = kinds.find(mode.at("Kind"));
		if (found == kinds.end())
		{
			throw std::runtime_error("Rules.json: Modes: " + name + " has no known Kind");
		}
		m_Modes[name] = {found->second, mode.at("SeatsPerSide"), mode.value("IsEasy", false), mode.value("Next", name),
		                 Strings(mode, "Titles")};
	}
	for (const auto& [build, title] : inFile.at("Builds").items())
	{
		Builds[build] = title;
	}
	Region = inFile.at("Region");

	const Json& start = inFile.at("Start");
	StartCash = start.at("Cash");
	StartGold = start.at("Gold");
	StartCharacters = Strings(start, "Characters");
	StartThrow = start.at("Throw");
	StartArmor = start.at("Armor");
	StartItems = Strings(start, "Items");
	StartItems.push_back(StartThrow);
	StartItems.push_back(StartArmor);
	InfamyTrack = Strings(inFile, "InfamyTrack");
	LockedTokens = Strings(inFile, "LockedTokens");
	Skins = inFile.at("Skins").get<std::map<std::string, std::vector<int>>>();
	Poses = inFile.at("Poses").get<std::vector<int>>();

	const Json& offers = inFile.at("Offers");
	for (const Json& currency : offers.at("Currencies"))
	{
		OfferedCurrencies.push_back({currency.at("Reward"), currency.at("Amount")});
	}
	OfferedCards = offers.at("Cards");
	OfferedByRarity = offers.at("CardsByRarity").get<std::vector<int>>();
	FirstSeason = TimeOfDay(inFile.at("Calendar").at("FirstSeason"));
	SeasonLength = inFile.at("Calendar").at("SeasonDays").get<int>() * DAY;
	MigrationStatus = inFile.at("Migration").at("Status");
	MigrationDate = inFile.at("Migration").at("Date");
	BarredNames = Strings(inFile, "BarredNames");
	BarredWords = Strings(inFile, "BarredWords");

	std::vector<std::string> welcome;
	for (const std::string& name : StartCharacters)
	{
		const Token* character = FindToken(name);
		const std::vector<std::string> kit = character != nullptr ? character->Kit() : std::vector<std::string>();
		std::copy_if(kit.begin(), kit.end(), std::back_inserter(welcome), [&welcome](const std::string& inItem) {
			return std::find(welcome.begin(), welcome.end(), inItem) == welcome.end();
		});
	}
	welcome.insert(welcome.end(), StartItems.begin(), StartItems.end());
	AddTitleValue("InitialData", {{"Initial", welcome}});
	m_CommonPlayerData = {
	    {"LockedItems", Json(InfamyTrack).dump()},
	    {"MaxNumLockedPoints", std::to_string(InfamyTrack.size() * 3)},
	    {"Skins", Json(Skins).dump()},
	    {"CharacterPoses", Json(Poses).dump()},
	};
}

void Content::ReadTexts(const std::string& inFolder)
{
	for (const auto& entry : std::filesystem::directory_iterator(inFolder))
	{
		m_Texts[entry.path().stem().string()] = std::make_shared<const std::string>(ReadFile(entry.path()));
	}
	std::string key = m_TextTable;
	if (const Text table = Table(m_TextTable))
	{
		key += "-" + MarkOf(*table);
		m_Texts[key] = table;
	}
	AddTitleValue(TEXT_TABLE, key);
}

Content::Text Content::Find(const Texts& inTexts, const std::string& inKey)
{
	const auto found = inTexts.find(inKey);
	return found != inTexts.end() ? found->second : nullptr;
}

const Token* Content::FindToken(std::string_view inId) const
{
	const auto found =
	    std::find_if(m_Tokens.begin(), m_Tokens.end(), [&](const Token& inToken) { return inToken.Id == inId; });
	return found != m_Tokens.end() ? &*found : nullptr;
}

bool Content::IsLocked(std::string_view inToken) const
{
	return std::find(LockedTokens.begin(), LockedTokens.end(), inToken) != LockedTokens.end();
}

std::optional<int> Content::CardsForLevel(Rarity inRarity, int inLevel) const
{
	const auto rarity = static_cast<std::size_t>(inRarity);
	return rarity < m_StartLevels.size() ? LevelCosts::Cards(m_CardsCosts, m_StartLevels[rarity], inLevel)
	                                     : std::nullopt;
}

std::optional<int> Content::CashForLevel(Rarity inRarity, int inLevel) const
{
	const auto rarity = static_cast<std::size_t>(inRarity);
	return rarity < m_StartLevels.size() ? LevelCosts::Cash(m_CashCosts, m_StartLevels[rarity], inLevel) : std::nullopt;
}

const ShopItem* Content::FindShopItem(const std::string& inStore, const std::string& inItem) const
{
	return StorePrice(inStore, inItem) ? &m_ShopItems.at(inItem) : nullptr;
}

const ShopItem* Content::FindSafeInStore(const std::string& inStore, int inSafeId) const
{
	const auto found = std::find_if(m_ShopItems.begin(), m_ShopItems.end(), [&](const auto& inItem) {
		return inItem.second.SafeId == inSafeId && StorePrice(inStore, inItem.first).has_value();
	});
	return found != m_ShopItems.end() ? &found->second : nullptr;
}

std::optional<int> Content::StorePrice(const std::string& inStore, const std::string& inItem) const
{
	const auto store = m_StorePrices.find(inStore);
	if (store == m_StorePrices.end())
	{
		return std::nullopt;
	}
	const auto price = store->second.find(inItem);
	return price != store->second.end() ? std::optional(price->second) : std::nullopt;
}

const MatchMode* Content::FindMode(const std::string& inName) const
{
	const auto found = m_Modes.find(inName);
	return found != m_Modes.end() ? &found->second : nullptr;
}

const MatchMode* Content::FindMode(const std::string& inName, std::string_view inTitle) const
{
	const MatchMode* mode = FindMode(inName);
	const bool isThere = mode != nullptr && (mode->Titles.empty() || std::find(mode->Titles.begin(), mode->Titles.end(),
	                                                                           inTitle) != mode->Titles.end());
	return isThere ? mode : nullptr;
}

std::optional<TitleState> Content::FindTitle(std::string_view inTitle) const
{
	const auto found = m_Titles.find(inTitle);
	return found != m_Titles.end() ? std::optional(found->second) : std::nullopt;
}

} // namespace service
