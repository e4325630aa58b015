#include "service/content/Content.h"

#include "engine/core/Unicode.h"
#include "game/backend/rules/LevelCosts.h"
#include "game/backend/rules/TitleValues.h"
#include "game/core/data/CsvParser.h"
#include "game/core/data/Hashing.h"
#include "game/core/text/TextValues.h"
#include "service/content/ConfigReader.h"
#include "service/content/HostChanges.h"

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
		throw std::runtime_error(inPath.string() +
		                         (std::filesystem::exists(inPath) ? " is unreadable" : " is missing"));
	}
	std::ostringstream text;
	text << file.rdbuf();
	return std::string(engine::StripBom(text.view()));
}

// Skips the comments of hosts, under keys such as "_why".
bool IsNoRemark(int, Document::parse_event_t inEvent, const Document& inKey)
{
	return inEvent != Document::parse_event_t::key || !inKey.get_ref<const std::string&>().starts_with('_');
}

template <class Read>
void ReadJsonFile(const std::filesystem::path& inFolder, const std::string& inName, Read inRead)
{
	const std::string text = ReadFile(inFolder / inName);
	ReadNamed("data/" + inName, [&] { inRead(Document::parse(text, IsNoRemark)); });
}

// Many values are sent as JSON in a string.
std::string AsText(const Document& inValue)
{
	return inValue.is_string() ? inValue.get<std::string>() : inValue.dump();
}

// Hash that serves as the version of news and texts: clients keep them until the title data contain another version.
// Seven hexadecimal digits fit into the clients' 32-bit numbers.
std::string MarkOf(std::string_view inContents)
{
	constexpr std::size_t DIGITS = 7;
	return Hashing::Sha256(inContents).substr(0, DIGITS);
}

Token ReadToken(const Document& inItem)
{
	Token token;
	token.Id = inItem.at("ItemId");
	ConfigReader(inItem.at("CustomData"))
	    .Read("ItemID", token.ItemID)
	    .Read("Category", token.Category)
	    .Read("Rarity", token.Rarity)
	    .Read("Group", token.Group)
	    .Optional("Primary", token.Primary)
	    .Optional("Secondary", token.Secondary)
	    .Optional("Ability", token.Ability)
	    .Optional("Mask", token.Mask);
	return token;
}

// Converts an ability from the game's file, which spells two members differently.
Document AbilityItem(const Document& inAbility)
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

// Adds the keys of a text table that have a text in at least one language.
void AddTextKeys(const std::string& inTable, std::unordered_set<std::string>& outKeys)
{
	const std::vector<DataParsing::CsvParser::Row> rows = DataParsing::CsvParser::ParseString(inTable);
	if (rows.empty() || rows.front().front() != "KEYID")
	{
		throw std::runtime_error("its first column is not called KEYID");
	}
	for (const DataParsing::CsvParser::Row& row : rows)
	{
		if (std::any_of(row.begin() + 1, row.end(), [](const std::string& inText) { return !inText.empty(); }))
		{
			outKeys.emplace(DataParsing::Trim(row.front()));
		}
	}
}

// Corrects an error message about a file of the game that the host has changed: the mistake is in the host's own file.
std::string NameHostsFile(const std::string& inMessage, const std::filesystem::path& inChanges)
{
	constexpr std::string_view GAME_FOLDER = "data/Backend/";
	if (inChanges.empty() || !inMessage.starts_with(GAME_FOLDER))
	{
		return inMessage;
	}
	const std::size_t end = inMessage.find(": ");
	const std::filesystem::path own = inChanges / inMessage.substr(GAME_FOLDER.size(), end - GAME_FOLDER.size());
	return std::filesystem::exists(own) ? own.string() + inMessage.substr(end)
	                                    : inMessage + " (with the changes in " + inChanges.string() + ")";
}

// Skips the backups and lock files of editors.
std::vector<std::filesystem::path> TablesIn(const std::filesystem::path& inFolder)
{
	std::vector<std::filesystem::path> tables;
	if (!std::filesystem::exists(inFolder))
	{
		return tables;
	}
	for (const auto& entry : std::filesystem::directory_iterator(inFolder))
	{
		if (entry.path().extension() == ".csv" && entry.is_regular_file())
		{
			tables.push_back(entry.path());
		}
	}
	return tables;
}

} // namespace

std::vector<std::string> Token::Kit() const
{
	std::vector<std::string> kit{Id, Mask, Ability};
	for (const std::vector<std::string>* weapons : {&Primary, &Secondary})
	{
		// Missing weapons are reported later, with a better message.
		kit.push_back(weapons->empty() ? "" : weapons->front());
	}
	return kit;
}

Content::Content(const std::string& inDataFolder, const std::string& inChanges)
try
{
	ReadGameCatalogs(inDataFolder);
	const auto read = [&](const std::string& inName, void (Content::*inRead)(const Document&)) {
		const std::filesystem::path own = std::filesystem::path(inChanges) / inName;
		const std::string changes = !inChanges.empty() && std::filesystem::exists(own) ? ReadFile(own) : "{}";
		ReadJsonFile(inDataFolder, "Backend/" + inName, [&](Document inFile) {
			MergeChanges(inFile, Document::parse(changes, IsNoRemark));
			(this->*inRead)(inFile);
		});
	};
	read("Tokens.json", &Content::ReadTokens);
	read("Shop.json", &Content::ReadShop);
	read("Drops.json", &Content::ReadDrops);
	read("News.json", &Content::ReadNews);
	read("TitleData.json", &Content::ReadTitleData);
	read("Rules.json", &Content::ReadRules);
	ReadTexts(inDataFolder, inChanges);
	// Players can't have the name of a bot.
	std::istringstream bots(ReadFile(std::filesystem::path(inDataFolder) / "BotNames.txt"));
	for (std::string name; std::getline(bots, name, ';');)
	{
		BarredNames.emplace_back(DataParsing::Trim(name));
	}
	Check();
}
catch (const std::exception& error)
{
	throw std::runtime_error(NameHostsFile(error.what(), inChanges));
}

void Content::AddCatalog(const std::string& inVersion, const Document& inItems)
{
	Document items = Document::array();
	std::vector<std::string>& ids = m_GameItems[inVersion];
	for (Document item : inItems)
	{
		if (item.contains("CustomData"))
		{
			item["CustomData"] = AsText(item["CustomData"]);
		}
		ids.push_back(item.at("ItemId"));
		items.push_back(std::move(item));
	}
	m_Catalogs[inVersion] = std::make_shared<const std::string>(Document{{"Catalog", std::move(items)}}.dump());
}

void Content::ReadGameCatalogs(const std::string& inDataFolder)
{
	for (const auto& [version, itemClass] :
	     {std::pair{"Weapons", "Weapon"}, {"WeaponUpgrades", "WeaponUpgrade"}, {"Armors", "Armor"}})
	{
		ReadJsonFile(inDataFolder, "Inventory/" + std::string(version) + ".json",
		             [this, version = version, itemClass = itemClass](const Document& inFile) {
			             Document items = inFile.at("Catalog");
			             for (Document& item : items)
			             {
				             item["ItemClass"] = itemClass;
			             }
			             AddCatalog(version, items);
		             });
	}
	ReadJsonFile(inDataFolder, "Abilities/Abilities.json", [this](const Document& inFile) {
		Document items = Document::array();
		for (const Document& ability : inFile)
		{
			items.push_back(AbilityItem(ability));
		}
		AddCatalog("Abilities", items);
	});
}

void Content::ReadTokens(const Document& inFile)
{
	AddCatalog("Tokens", inFile.at("Catalog"));
	for (const Document& item : inFile.at("Catalog"))
	{
		ReadNamed(item.at("ItemId"), [&] { m_Tokens.push_back(ReadToken(item)); });
	}
}

void Content::ReadShop(const Document& inFile)
{
	AddCatalog("Shop", inFile.at("Catalog"));
	for (const Document& item : inFile.at("Catalog"))
	{
		const std::string id = item.at("ItemId");
		ShopItem& made = m_ShopItems[id];
		ReadNamed(id, [&] {
			if (item.contains("CustomData"))
			{
				ConfigReader(item["CustomData"])
				    .Read("SafeID", made.SafeId)
				    .Read("Start", made.Start)
				    .Read("Extra", made.Extra);
			}
			else
			{
				ConfigReader(item.at("Bundle").at("BundledVirtualCurrencies")).Read("CA", made.Cash);
			}
		});
	}
	for (const auto& [store, items] : inFile.at("Stores").items())
	{
		m_Stores[store] = std::make_shared<const std::string>(Document{{"StoreId", store}, {"Store", items}}.dump());
		for (const Document& item : items)
		{
			const std::string id = item.at("ItemId");
			int& price = m_StorePrices[store][id];
			ReadNamed(store + ": " + id, [&] { ConfigReader(item.at("VirtualCurrencyPrices")).Read("GO", price); });
		}
	}
}

void Content::ReadDrops(const Document& inFile)
{
	ConfigReader drops(inFile);
	drops.Read("CardsPerGold", CardsPerGold).Read("StandardStacks", StandardStacks);
	drops.Read("WonSafes", [this](const Document& inSafes) {
		for (const Document& safe : inSafes)
		{
			Won& won = WonSafes.emplace_back();
			ConfigReader(safe).Read("SafeId", won.SafeId).Read("Weight", won.Weight).RejectUnknownKeys();
		}
	});
	drops.RejectUnknownKeys();
}

void Content::ReadNews(const Document& inFile)
{
	std::string all;
	for (Document item : inFile.at("News"))
	{
		item["Body"] = AsText(item.at("Body"));
		const std::string id = item.at("NewsId");
		if (int number = 0; !DataParsing::ParseInt(id, number))
		{
			throw std::runtime_error("NewsId: '" + id + "' is not a number");
		}
		all += item.dump();
		m_News.insert(m_News.begin(), item.dump());
	}
	AddTitleValue("LatestPublishedNewsId", std::stoi(MarkOf(all), nullptr, 16));
}

void Content::AddTitleValue(const std::string& inKey, const Document& inValue)
{
	// Clients expect each value as JSON in a string.
	const std::string text = inValue.dump();
	ReadNamed(inKey, [&] { TitleValues::Check(inKey, text); });
	m_TitleData.push_back({inKey, Document(inKey).dump() + ":" + Document(text).dump()});
}

std::string Content::TitleData(const std::vector<std::string>& inKeys) const
{
	std::string data = "{";
	for (const auto& [key, member] : m_TitleData)
	{
		if (inKeys.empty() || std::find(inKeys.begin(), inKeys.end(), key) != inKeys.end())
		{
			data += data.size() > 1 ? "," : "";
			data += member;
		}
	}
	return data + "}";
}

void Content::ReadTitleData(const Document& inFile)
{
	for (const auto& [key, value] : inFile.items())
	{
		if (key != TEXT_TABLE)
		{
			AddTitleValue(key, value);
		}
	}
	// Clients use both names for the same table.
	AddTitleValue("RankPoints", inFile.at("RankStars"));

	for (const Document& row : inFile.at("RankStars"))
	{
		m_Ranks.push_back({row.at("Points"), row.at("RankCat")});
	}
	for (const Document& safe : inFile.at("SafesData"))
	{
		m_Safes.push_back({safe.at("DrillTime").get<int>() * HOUR, safe.at("Cash"), safe.at("Kr"), safe.at("Ke"),
		                   safe.at("RankStart"), safe.at("RankExtra")});
	}
	for (const char* rarity : {"Standard", "Rare", "Epic", "Legendary"})
	{
		m_StartLevels.push_back(inFile.at("CashRarity").at(rarity));
	}
	for (const Document& reward : inFile.at("InfamyDailyReward"))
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

void Content::ReadModes(const Document& inModes)
{
	for (const auto& [name, value] : inModes.items())
	{
		ReadNamed(name, [this, &name = name, &value = value] {
			MatchMode& mode = m_Modes[name];
			mode.Next = name;
			ConfigReader members(value);
			members.Read("Kind", mode.Kind).Read("SeatsPerSide", mode.SeatsPerSide);
			members.Optional("IsEasy", mode.IsEasy).Optional("Next", mode.Next).Optional("Titles", mode.Titles);
			members.RejectUnknownKeys();
		});
	}
}

void Content::ReadOffers(const Document& inOffers)
{
	ConfigReader offers(inOffers);
	offers.Read("Cards", OfferedCards).Read("CardsByRarity", OfferedByRarity);
	offers.Read("Currencies", [this](const Document& inCurrencies) {
		for (const Document& currency : inCurrencies)
		{
			Currency& offered = OfferedCurrencies.emplace_back();
			ConfigReader(currency).Read("Reward", offered.Reward).Read("Amount", offered.Amount).RejectUnknownKeys();
		}
	});
	offers.RejectUnknownKeys();
}

void Content::ReadRules(const Document& inFile)
{
	ConfigReader rules(inFile);
	rules.Read("Titles", [this](const Document& inTitles) {
		ConfigReader titles(inTitles);
		for (const auto& [title, state] : inTitles.items())
		{
			titles.Read(title, m_Titles[title]);
		}
	});
	rules.Read("Modes", [this](const Document& inModes) { ReadModes(inModes); });
	rules.Read("Builds", [this](const Document& inBuilds) { Builds = inBuilds; });
	rules.Read("Region", Region);
	rules.Read("Start", [this](const Document& inStart) {
		ConfigReader start(inStart);
		start.Read("Cash", StartCash).Read("Gold", StartGold).Read("Throw", StartThrow).Read("Armor", StartArmor);
		start.Optional("Characters", StartCharacters).Optional("Items", StartItems).RejectUnknownKeys();
	});
	StartItems.push_back(StartThrow);
	StartItems.push_back(StartArmor);
	rules.Read("Skins", [this](const Document& inSkins) { Skins = inSkins; });
	rules.Read("Poses", Poses);
	rules.Read("Offers", [this](const Document& inOffers) { ReadOffers(inOffers); });
	rules.Read("Calendar", [this](const Document& inCalendar) {
		std::string first;
		int days = 0;
		ConfigReader(inCalendar).Read("FirstSeason", first).Read("SeasonDays", days).RejectUnknownKeys();
		FirstSeason = TimeOfDay(first);
		SeasonLength = days * DAY;
	});
	rules.Read("Migration", [this](const Document& inMigration) {
		ConfigReader(inMigration).Read("Status", MigrationStatus).Read("Date", MigrationDate).RejectUnknownKeys();
	});
	rules.Optional("InfamyTrack", InfamyTrack).Optional("LockedTokens", LockedTokens);
	rules.Optional("BarredNames", BarredNames).Optional("BarredWords", BarredWords);
	rules.RejectUnknownKeys();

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
	    {"MaxNumLockedPoints", std::to_string(InfamyTrack.size() * 3)},
	    {"Skins", Document(Skins).dump()},
	    {"CharacterPoses", Document(Poses).dump()},
	};
}

void Content::ReadTexts(const std::string& inDataFolder, const std::string& inChanges)
{
	const std::filesystem::path folder = inDataFolder;
	for (const std::filesystem::path& table : TablesIn(folder / "Backend/Texts"))
	{
		m_Texts[table.stem().string()] = std::make_shared<const std::string>(ReadFile(table));
	}
	for (const std::filesystem::path& table : TablesIn(inChanges.empty() ? inChanges : inChanges + "/Texts"))
	{
		ReadNamed(table, [&] {
			Text& text = m_Texts[table.stem().string()];
			const std::string own = ReadFile(table);
			text = std::make_shared<const std::string>(text != nullptr ? MergeTexts(*text, own) : own);
		});
	}
	std::string key = m_TextTable;
	if (const Text table = Table(m_TextTable))
	{
		key += "-" + MarkOf(*table);
		m_Texts[key] = table;
		ReadNamed("data/Backend/Texts/" + m_TextTable + ".csv", [&] { AddTextKeys(*table, m_TextKeys); });
	}
	AddTitleValue(TEXT_TABLE, key);
	// News can also use the game's own texts.
	for (const std::filesystem::path& table : TablesIn(folder / "Localization"))
	{
		ReadNamed(table, [&] { AddTextKeys(ReadFile(table), m_TextKeys); });
	}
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

bool Content::IsOnInfamyTrack(std::string_view inToken) const
{
	return std::find(InfamyTrack.begin(), InfamyTrack.end(), inToken) != InfamyTrack.end();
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
