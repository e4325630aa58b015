#include "tests/support/BackendProcess.h"
#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "game/net/schema/Digest.h"
#include "service/Server.h"
#include "service/http/HttpServer.h"
#include "service/storage/Schema.h"
#include "tests/support/ChangedContent.h"
#include "tests/support/FullDisk.h"
#include "tests/support/HttpClient.h"
#include "tests/support/TestBackend.h"

#include <gtest/gtest.h>

#include <sqlite3.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

using service::Account;
using service::Document;

namespace
{

constexpr const char* PATH = "/v1/ostrane/call/";
constexpr int PRICE = 60;
constexpr int PACK = 1000;

std::string AsPlayer(const TestBackend::Player& inPlayer)
{
	return "X-Authentication-Client: " + inPlayer.Ticket + "\r\n";
}

std::string NewFolder(const char* inName)
{
	return (std::filesystem::path(engine::Storage::Folder()) / inName).string();
}

// Returns the status of the response, or 0. Retries are idempotent: the same number is the same purchase.
int Buy(int inPort, const TestBackend::Player& inPlayer, int inNumber)
{
	const Document pack = {
	    {"StoreId", "CashShop"}, {"ItemId", "Cash1000"}, {"VirtualCurrency", "GO"}, {"Price", PRICE}};
	const std::string headers = AsPlayer(inPlayer) + "X-Request-Id: purchase-" + std::to_string(inNumber) + "\r\n";
	return HttpClient(inPort).Ask("POST", PATH + std::string("PurchaseItem"), headers, pack.dump()).Status;
}

// Every confirmed purchase must survive, and none may happen partly or twice.
void BuyWhileKilled(int inBuyers, int inKills)
{
	constexpr int GOLD = 600'000;
	const std::string folder = NewFolder("killed");
	std::vector<TestBackend::Player> players;
	{
		TestBackend backend(folder);
		for (int i = 0; i < inBuyers; ++i)
		{
			players.push_back(backend.Login("buyer" + std::to_string(i)));
			backend.Change(players.back(), [](Account& inAccount) { inAccount.Earn(0, GOLD - inAccount.Gold()); });
		}
	}
	std::atomic<int> port = 0;
	std::atomic<int> bought = 0;
	std::atomic<bool> isOver = false;
	std::vector<int> counts(players.size());
	std::vector<std::thread> buyers;
	for (std::size_t i = 0; i < players.size(); ++i)
	{
		buyers.emplace_back([&, i] {
			while (!isOver)
			{
				// Retries until some backend process responds.
				int status = 0;
				while (status == 0)
				{
					std::this_thread::sleep_for(std::chrono::milliseconds(10));
					status = Buy(port, players[i], counts[i]);
				}
				EXPECT_EQ(status, 200);
				++counts[i];
				++bought;
			}
		});
	}
	for (int i = 0; i <= inKills; ++i)
	{
		BackendProcess backend(folder);
		port = backend.Port();
		const int enough = bought + inBuyers;
		while (bought < enough && backend.IsRunning())
		{
			std::this_thread::sleep_for(std::chrono::milliseconds(5));
		}
		ASSERT_TRUE(backend.IsRunning());
		if (i == inKills)
		{
			isOver = true;
			for (std::thread& buyer : buyers)
			{
				buyer.join();
			}
		}
	}
	TestBackend backend(folder);
	for (std::size_t i = 0; i < players.size(); ++i)
	{
		EXPECT_EQ(backend.Money(players[i], "GO"), GOLD - PRICE * counts[i]);
		EXPECT_EQ(backend.Money(players[i], "CA"), 100 + PACK * counts[i]);
	}
}

} // namespace

TEST(BackendProcessTest, ConfirmedPurchasesSurviveAKilledBackend)
{
	BuyWhileKilled(20, 3);
}

// The long version, for changes of the storage: --gtest_also_run_disabled_tests.
TEST(BackendProcessTest, DISABLED_FiftyBuyersSurviveTwentyKills)
{
	BuyWhileKilled(50, 20);
}

TEST(BackendProcessTest, RequestsFailOnAFullDiskAndWorkAgainAfterwards)
{
	const std::string folder = NewFolder("full");
	const TestBackend::Player anna = TestBackend(folder).Login("anna"); // has gold for one purchase
	{
		BackendProcess backend(folder);
		const auto search = [&](const char* inMethod) {
			const Document match = {{"Build", "Test12"}, {"GameMode", "EasyQuickMatch"}, {"Region", "EUWest"}};
			return HttpClient(backend.Port())
			    .Ask(inMethod, "/v1/ostrane/matchmaking", AsPlayer(anna), match.dump())
			    .Status;
		};
		{
			const FullDisk disk(0, backend.Id());
			EXPECT_EQ(Buy(backend.Port(), anna, 1), 500);
			EXPECT_EQ(search("PUT"), 500);
		}
		EXPECT_EQ(search("GET"), 404) << "the request was refused, so she isn't in the queue";
		EXPECT_EQ(Buy(backend.Port(), anna, 1), 200);
	}
	TestBackend backend(folder);
	EXPECT_EQ(backend.Money(anna, "GO"), 100 - PRICE);
	EXPECT_EQ(backend.Money(anna, "CA"), 100 + PACK);
}

TEST(BackendProcessTest, MalformedAndHalfOpenRequestsDoNotAffectOtherClients)
{
	const std::string folder = NewFolder("rude");
	TestBackend::Player player;
	{
		player = TestBackend(folder).Login("anna");
	}
	BackendProcess backend(folder);
	HttpClient polite(backend.Port());
	const auto isServed = [&] {
		return polite.Ask("POST", PATH + std::string("GetTime"), AsPlayer(player), "").Status;
	};
	const std::string call = "POST " + std::string(PATH) + "GetTime HTTP/1.1\r\nHost: x\r\n" + AsPlayer(player);
	const std::string large(70'000, 'x');
	const std::string rude[] = {
	    "\x16\x03\x01\x02\x01\x01\xff\xff\r\n\r\n",
	    "GET / HTTP/9.9\r\n\r\n",
	    "GET /" + large + " HTTP/1.1\r\nHost: x\r\n\r\n",
	    "GET / HTTP/1.1\r\nHost: x\r\nX-Large: " + large + "\r\n\r\n",
	    call + "Content-Length: -1\r\n\r\n",
	    call + "Content-Length: 99999999999999999999999\r\n\r\n",
	    call + "Content-Length: 70000\r\n\r\n" + large,
	    call + "Transfer-Encoding: chunked\r\n\r\n11170\r\n" + large + "\r\n0\r\n\r\n",
	    call + "Content-Length: 5\r\n\r\n[[[[[",
	    call + "Content-Length: 2\r\nContent-Length: 4\r\n\r\n{}{}",
	    call + "Content-Length: 4\r\n\r\n{\"a\"",
	    call + "Content-Length: 9\r\n\r\n{\"a\":\"\xff\"}",
	    call + "Content-Length: 2000\r\n\r\n" + std::string(1000, '[') + std::string(1000, ']'),
	};
	for (const std::string& bytes : rude)
	{
		HttpClient client(backend.Port());
		client.Send(bytes);
		const int status = client.Receive().Status;
		EXPECT_TRUE(status == 0 || status >= 400) << status << " " << bytes.substr(0, 200);
		EXPECT_EQ(isServed(), 200);
	}
	// Hundreds of clients that begin a request and never finish it.
	std::vector<std::unique_ptr<HttpClient>> halves;
	for (int i = 0; i < 300; ++i)
	{
		halves.push_back(std::make_unique<HttpClient>(backend.Port()));
		halves.back()->Send(i % 2 == 0 ? "POST /v1/ostr" : call + "Content-Length: 50\r\n\r\n{\"a\":");
	}
	EXPECT_EQ(isServed(), 200);
	EXPECT_EQ(backend.Stop(), 0);
}

TEST(BackendProcessTest, SystemdIsToldThatTheBackendIsReadyAndAlive)
{
	const std::string path = NewFolder("notify");
	sockaddr_un address{AF_UNIX, {}};
	ASSERT_LT(path.copy(address.sun_path, sizeof(address.sun_path)), sizeof(address.sun_path));
	const int systemd = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
	ASSERT_EQ(bind(systemd, reinterpret_cast<const sockaddr*>(&address), sizeof(address)), 0);
	const timeval patience{60, 0};
	ASSERT_EQ(setsockopt(systemd, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience)), 0);
	setenv("NOTIFY_SOCKET", path.c_str(), 1);
	setenv("WATCHDOG_USEC", "1", 1);
	BackendProcess backend(NewFolder("managed"));
	for (const char* expected : {"READY=1", "WATCHDOG=1", "WATCHDOG=1"})
	{
		char message[32] = {};
		recv(systemd, message, sizeof(message) - 1, 0);
		EXPECT_STREQ(message, expected);
	}
	EXPECT_EQ(backend.Stop(), 0);
	close(systemd);
}

TEST(BackendProcessTest, FolderCanBeUsedByOneBackendOnly)
{
	const std::string folder = NewFolder("taken");
	BackendProcess first(folder);
	BackendProcess second(folder);
	EXPECT_NE(first.Port(), 0);
	EXPECT_EQ(second.Port(), 0);
	EXPECT_EQ(second.Stop(), 1);
}

TEST(BackendProcessTest, BackupIsMadeWhileRunningAndCanBeRestored)
{
	const std::string folder = NewFolder("original");
	const std::string copy = NewFolder("copy");
	std::filesystem::create_directories(copy);
	TestBackend backend(folder);
	const auto player = backend.Login("anna");
	service::BackUpBackend(folder, copy + "/backend.sqlite");
	EXPECT_EQ(TestBackend(copy).Login("anna").Id, player.Id);
	EXPECT_THROW(service::BackUpBackend(folder, copy + "/backend.sqlite"), std::exception); // never overwrites a file
}

TEST(BackendProcessTest, DataOfANewerVersionAreLeftAlone)
{
	const std::string folder = NewFolder("newer");
	{
		TestBackend(folder).Login("anna");
	}
	sqlite3* database = nullptr;
	ASSERT_EQ(sqlite3_open((folder + "/backend.sqlite").c_str(), &database), SQLITE_OK);
	sqlite3_exec(database, "PRAGMA user_version=999", nullptr, nullptr, nullptr);
	sqlite3_close(database);
	EXPECT_THROW(TestBackend{folder}, std::exception);
}

// Starts with the tables of the very first version. Today's would hide a column that only new files get.
TEST(BackendProcessTest, DataOfAnOlderVersionAreUpgraded)
{
	const std::string folder = NewFolder("older");
	std::filesystem::create_directories(folder);
	sqlite3* database = nullptr;
	ASSERT_EQ(sqlite3_open((folder + "/backend.sqlite").c_str(), &database), SQLITE_OK);
	for (const char* text :
	     {service::SchemaUpgrades().front(), "INSERT INTO players (id, created, name, name_key, cash, gold)"
	                                         "VALUES (7, 0, 'Anna', 'anna', 3, 4); PRAGMA user_version=1"})
	{
		EXPECT_EQ(sqlite3_exec(database, text, nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(database);
	}
	sqlite3_close(database);

	TestBackend backend(folder);
	const auto newcomer = backend.Login("boris");
	const Document request = {{"PlayFabId", "0000000000000007"}};
	EXPECT_EQ(backend.Call(newcomer, "GetPlayerProfile", request).Body["PlayerProfile"]["DisplayName"], "Anna");
}

TEST(BackendProcessTest, PublishedSchemaUpgradesNeverChange)
{
	const char* const sums[] = {"e790903e6ae294bc", "302a4d1552c7b7b1", "f09de634ca601fdb"};
	const std::span<const char* const> texts = service::SchemaUpgrades();
	ASSERT_GE(texts.size(), std::size(sums));
	for (std::size_t i = 0; i < std::size(sums); ++i)
	{
		Digest digest;
		digest.Add(std::string_view(texts[i]));
		EXPECT_EQ(digest.Text(), sums[i])
		    << "text " << i << " in service/storage/Schema.cpp: a change of the tables is a new text at the end";
	}
}

TEST(BackendProcessTest, DamagedFileCannotBeBackedUp)
{
	const std::string folder = NewFolder("damaged");
	{
		TestBackend backend(folder);
		for (int i = 0; i < 40; ++i)
		{
			backend.Login("player" + std::to_string(i));
		}
	}
	const std::string file = folder + "/backend.sqlite";
	service::BackUpBackend(folder, folder + "/good.sqlite");
	constexpr int PAGE = 4096;
	const auto pages = static_cast<int>(std::filesystem::file_size(file) / PAGE);
	ASSERT_GT(pages, 20);
	std::fstream data(file, std::ios::binary | std::ios::in | std::ios::out);
	for (int page = 2; page < pages; page += 2)
	{
		data.seekp(page * PAGE);
		data << std::string(200, '\xFF');
	}
	data.close();
	EXPECT_THROW(service::BackUpBackend(folder, folder + "/bad.sqlite"), std::exception);
	EXPECT_FALSE(std::filesystem::exists(folder + "/bad.sqlite"));
}

TEST(BackendProcessTest, ConnectionsFromOneAddressLeaveRoomForOthers)
{
	constexpr unsigned CONNECTIONS = 30;
	constexpr std::uint32_t NEIGHBOUR = 0x7F000002;
	service::HttpServer server(
	    {.Port = 0, .Certificate = {}, .Key = {}, .MaxConnections = CONNECTIONS},
	    [](const service::HttpRequest&) { return service::HttpResponse{.Status = 204, .Body = nullptr}; },
	    [] { return false; });
	std::atomic<bool> isOver = false;
	std::thread serving([&] {
		while (!isOver)
		{
			server.Turn(20);
		}
	});
	std::vector<std::unique_ptr<HttpClient>> idle;
	for (unsigned i = 0; i < CONNECTIONS; ++i)
	{
		idle.push_back(std::make_unique<HttpClient>(server.Port()));
		idle.back()->Send("GET / HTTP/1.1\r\n");
	}
	HttpClient neighbour(server.Port(), NEIGHBOUR);
	EXPECT_EQ(neighbour.Ask("GET", "/", "", "").Status, 204);
	idle.clear();
	isOver = true;
	serving.join();
}

TEST(BackendProcessTest, InvalidContentIsReportedAtTheStart)
{
	struct Case
	{
		const char* File;
		const char* Old;
		const char* New;
		const char* Complaint;
	};
	constexpr Case CASES[] = {
	    {"Rules.json", "\"Kessel\"", "\"Kassel\"", "InfamyTrack: there is no card 'Kassel'"},
	    {"Rules.json", "\"LockedTokens\": []", "\"LockedTokens\": [\"Penrose\"]",
	     "LockedTokens: the character 'Penrose' can't be locked"},
	    {"Rules.json", "BarredWords", "BaredWords", "unknown key 'BaredWords'"},
	    {"Rules.json", "\"Characters\"", "\"Charakters\"", "Start: unknown key 'Charakters'"},
	    {"Rules.json", "\"Region\"", "\"_Region\"", "Region: it is missing"},
	    {"Rules.json", "[\"Marlow\",", "[\"M16\",", "Start: 'M16' is not a card of the category 'Character'"},
	    {"Rules.json", "\"FragGrenade\"", "\"M16\"", "Start: 'M16' is not a card of the category 'Throw'"},
	    {"Rules.json", "\"Cash\": 100", "\"Cash\": -100", "Start: -100 is negative"},
	    {"Rules.json", "\"Cash\": 100", "\"Cash\": \"100\"", "Start: Cash: Not a whole number: \"100\""},
	    {"Rules.json", "\"Amount\": 10", "\"Amount\": -10", "Offers: -10 is negative"},
	    {"Rules.json", "\"Kind\": \"Casual\"", "\"Kind\": \"Quick\"",
	     "Modes: EasyQuickMatch: Kind: Not a MatchKind: \"Quick\""},
	    {"Rules.json", "\"Random\"", "\"Ramdom\"", "Modes: there is no mode 'Random'"},
	    {"Rules.json", "\"M16\": [", "\"M166\": [", "Skins: the game has no 'M166'"},
	    {"Rules.json", "\" shit\"", "\" \"", "BarredWords: an empty word would bar every name"},
	    {"Shop.json", "\"GO\": 60", "\"GO\": \"60\"", "CashShop: Cash1000: GO: Not a whole number: \"60\""},
	    {"Shop.json", "\"Start\": 25", "\"Start\": -25", "Safe2: -25 is negative"},
	    {"Drops.json", "\"Weight\": 70", "\"Weight\": \"70 %\"", "WonSafes: Weight: Not a whole number: \"70 %\""},
	    {"TitleData.json", "\"SafesData\": [",
	     "\"SafesData\": [{\"DrillTime\": 1, \"Cash\": 10, \"UniquePrizes\": 3, \"Kl\": 0, \"Kr\": 8, \"Ke\": 35, "
	     "\"RankStart\": 8, \"RankExtra\": 80},",
	     "SafesData: the game has models for only 5 kinds of safes"},
	    {"TitleData.json", "\"HP\": 200", "\"HP\": \"200 points\"", "BaseCharData: Not a number: \"200 points\""},
	    {"TitleData.json", "\"PreferredWeapon\"", "\"PreferedWeapon\"",
	     "PreferredCharWeaponsAndPassiveAbilities: unknown key 'PreferedWeapon'"},
	    {"TitleData.json", "\"ReviveTime\"", "\"Revival\"",
	     "PreferredCharWeaponsAndPassiveAbilities: Marlow: there is no ability 'Revival'"},
	    {"TitleData.json", "[6, 10, 0]", "[6, 10]", "BotsBoost: each row must have 3 numbers"},
	    {"TitleData.json", "\"GameScore\"", "\"Score\"", "Score: unknown key 'Score'"},
	    {"TitleData.json", "\"GameScore\"", "\"_Score\"", "GameScore: it is missing"},
	    {"TitleData.json", "\"CUR\": \"GO\", \"Amount\": 10", "\"CUR\": \"GO\", \"Amount\": -50",
	     "InfamyDailyReward: -50 is negative"},
	    {"TitleData.json", "\"CUR\": \"GO\"", "\"CUR\": \"Gold\"", "InfamyDailyReward: 'Gold' is neither CA nor GO"},
	    {"TitleData.json", "\"Standard\": 1", "\"Standard\": 0",
	     "CashRarity: each rarity must start at level 1 or above"},
	    {"TitleData.json", "\"RankCat\": 0", "\"RankCat\": \"low\"", "RankStars: Not a whole number: \"low\""},
	    {"TitleData.json", "\"RankCat\": 2", "\"RankCat\": 9", "SeasonGoldReward: a category of ranks has no reward"},
	    {"TitleData.json", "\"ServerIsOnMaintenance\": 0", "\"ServerIsOnMaintenance\": true",
	     "ServerIsOnMaintenance: Not a whole number: true"},
	    {"TitleData.json", "[60, 45]", "[10, 3]",
	     "InactivitySettings: expected the seconds until inactive players are disconnected, and fewer until the "
	     "warning, at least 4"},
	    {"News.json", "\"Title\": \"News_Opening_Title\"", "\"Title\": 5", "1: Not a text: 5"},
	    {"News.json", "\"NewsId\": \"1\"", "\"NewsId\": \"one\"", "NewsId: 'one' is not a number"},
	    {"News.json", "\"ItemId\": \"LuciaMarr\"", "\"ItemId\": \"LucyMarr\"", "3: there is no card 'LucyMarr'"},
	    {"News.json", "\"Intro\"", "\"Intros\"", "1: unknown key 'Intros'"},
	    {"News.json", "News_Opening_Text", "News_Opening", "1: there is no text 'News_Opening'"},
	    {"Texts/News-4.csv", "KEYID", "Key", "its first column is not called KEYID"},
	    {"Tokens.json", "\"IsFemale\": false", "\"IsFemale\": \"no\"", "Marlow: Not a truth value: \"no\""},
	    {"Tokens.json", "\"Rarity\": 0", "\"Rarity\": \"grey\"", "Marlow: Rarity: Not a Rarity: \"grey\""},
	    {"Tokens.json", "\"SubCategory\": 3", "\"SubCategory\": 33", "Marlow: unknown SubCategory"},
	};
	for (const Case& row : CASES)
	{
		ChangedContent content;
		content.Replace(row.File, row.Old, row.New);
		try
		{
			service::Content{content.Folder()};
			ADD_FAILURE() << row.Complaint;
		}
		catch (const std::exception& error)
		{
			EXPECT_EQ(std::string(error.what()), std::string("data/Backend/") + row.File + ": " + row.Complaint);
		}
	}
}

TEST(BackendProcessTest, PlausibleContentIsAccepted)
{
	struct Case
	{
		const char* File;
		const char* Old;
		const char* New;
	};
	constexpr Case CASES[] = {
	    {"Rules.json", "\"Region\"", "\"Region\""}, // no change
	    {"Rules.json", "\"Region\"", "\"_why\": \"for our friends\", \"Region\""},
	    {"Rules.json", "\"Random\"", "\"_why\": \"for our friends\", \"Random\""},
	    {"Rules.json", "\"LockedTokens\": []", "\"LockedTokens\": [\"Rage\"]"},
	    {"Rules.json", "\"LockedTokens\": [],", ""},
	    {"Rules.json", "\"Kessel\"", "\"Rage\""}, // victories may also earn a gun
	    {"Rules.json", "\"Amount\": 10}, ", "\"Amount\": 0}, "},
	    {"Rules.json", "\"Cash\": 100", "\"Cash\": 0"},
	    {"Rules.json", "\"Cards\": 3", "\"Cards\": 0"},
	    {"Rules.json", "\"fuck\", ", ""},
	    {"Rules.json", "[0, 1, 2, 3],", "[1],"},
	    {"TitleData.json", "\"Kill\": 10", "\"Kill\": 25"},
	    {"TitleData.json", "\"RoundTimeSecs\": 180, ", ""},
	    {"TitleData.json", "\"ServerIsOnMaintenance\": 0", "\"ServerIsOnMaintenance\": 1"},
	    {"Shop.json", "\"GO\": 60", "\"GO\": 55"},
	    {"Shop.json", "{\"ItemId\": \"Safe2\", \"VirtualCurrencyPrices\": {\"GO\": 25}},", ""}, // no longer sold
	    {"Drops.json", "\"Weight\": 70", "\"Weight\": 7"},
	    {"News.json", "News_Opening_Text", "Main_Quick"},   // a text of the game's own
	    {"Texts/News-4.csv", "The vault is open", ""},      // only in Russian
	    {"Texts/News-4.csv", "KEYID", "\xEF\xBB\xBFKEYID"}, // byte order mark, as spreadsheets write it
	};
	for (const Case& row : CASES)
	{
		ChangedContent content;
		content.Replace(row.File, row.Old, row.New);
		EXPECT_NO_THROW(service::Content{content.Folder()}) << row.File << ": " << row.New;
	}
}

// Folder with a host's own values, such as /etc/heist.
class HostsFolder
{
public:
	explicit HostsFolder(const char* inName) : m_Path(NewFolder(inName))
	{
		std::filesystem::create_directories(m_Path + "/Texts");
	}
	const std::string& Path() const { return m_Path; }
	void Write(const std::string& inFile, const std::string& inText) const
	{
		std::ofstream(m_Path + "/" + inFile) << inText;
	}

private:
	std::string m_Path;
};

TEST(BackendProcessTest, HostsChangeSingleValuesAndKeepAllOthersOfTheGame)
{
	const service::Content game(engine::Resources::DataFolder());
	const HostsFolder host("changes");
	host.Write("Rules.json", R"({"_why": "for our friends", "Start": {"Cash": 777}, "InfamyTrack": ["Rage"]})");
	host.Write("Shop.json", R"({"Stores": {"CashShop": [{"ItemId": "Cash1000", "VirtualCurrencyPrices": {"GO": 7}}],
	                                       "NormalSafes": [{"ItemId": "Safe2", "VirtualCurrencyPrices": null}]}})");
	host.Write("Tokens.json", R"({"Catalog": [{"ItemId": "Rage", "CustomData": {"Rarity": 2}}]})");
	const service::Content content(engine::Resources::DataFolder(), host.Path());

	EXPECT_EQ(content.StartCash, 777);
	EXPECT_EQ(content.StartGold, game.StartGold);
	EXPECT_EQ(content.InfamyTrack, std::vector<std::string>{"Rage"}) << "lists without items are replaced";
	EXPECT_EQ(content.StorePrice("CashShop", "Cash1000"), 7);
	EXPECT_EQ(content.StorePrice("CashShop", "Cash10000"), game.StorePrice("CashShop", "Cash10000"));
	EXPECT_EQ(content.StorePrice("NormalSafes", "Safe2"), std::nullopt) << "no longer sold";
	EXPECT_EQ(content.StorePrice("NormalSafes", "Safe3"), game.StorePrice("NormalSafes", "Safe3"));
	EXPECT_EQ(content.Tokens().size(), game.Tokens().size());
	EXPECT_EQ(content.FindToken("Rage")->Rarity, Rarity::Epic);
	EXPECT_EQ(content.FindToken("Rage")->ItemID, game.FindToken("Rage")->ItemID);
}

TEST(BackendProcessTest, UpdatesWithAdditionsAcceptTheOldFilesOfHosts)
{
	ChangedContent update;
	const HostsFolder host("old-files");
	for (const char* file : {"Shop.json", "Tokens.json"})
	{
		std::filesystem::copy_file(update.Folder() + "/Backend/" + file, host.Path() + "/" + file);
	}
	update.Replace("Shop.json", "{\"ItemId\": \"Cash1000\",",
	               "{\"ItemId\": \"Cash50\", \"Bundle\": {\"BundledVirtualCurrencies\": {\"CA\": 50}}},"
	               "{\"ItemId\": \"Cash1000\",");
	update.Replace("Shop.json", "\"GoldShop\": []",
	               "\"GoldShop\": [{\"ItemId\": \"Cash50\", \"VirtualCurrencyPrices\": {\"GO\": 5}}]");
	// Other files refer to all five safes, five categories of ranks, and the texts.
	host.Write("TitleData.json", R"({"SeasonGoldReward": [7], "SafesData": [
	    {"DrillTime": 9, "Cash": 10, "UniquePrizes": 3, "Kl": 0, "Kr": 8, "Ke": 35, "RankStart": 6, "RankExtra": 60}]})");
	host.Write("Texts/News-4.csv", "KEYID;German;English\nNews_Opening_Title;Unsere Bank;Our bank\n");
	const service::Content content(update.Folder(), host.Path());
	EXPECT_EQ(content.SeasonGold, (std::vector{7, 50, 120, 250, 500}));
	EXPECT_EQ(content.Safe(0).DrillTime, 9 * service::HOUR);
	EXPECT_EQ(content.SafeCount(), 5);
	EXPECT_TRUE(content.Table("News-4")->starts_with(
	    "KEYID,German,English,Russian\nNews_Opening_Title,Unsere Bank,Our bank\n"));
	EXPECT_NE(content.Table("News-4")->find("\nNews_Marr_Title,,Lucia Marr,Лусия Марр\n"), std::string::npos);
}

TEST(BackendProcessTest, MistakesOfHostsNameTheirOwnFile)
{
	struct Case
	{
		const char* File;
		const char* Text;
		const char* Complaint;
	};
	constexpr Case CASES[] = {
	    {"Rules.json", R"({"Start": {"Csh": 777}})", "Start: unknown key 'Csh'"},
	    {"Rules.json", R"({"Start": {"Cash": 777})", "parse error at line 1"},
	    {"Rules.json", R"({"InfamyTrack": ["Rag"]})", "InfamyTrack: there is no card 'Rag'"},
	    {"Shop.json", R"({"Stores": {"CashShop": [{"ItemId": "Cash1", "VirtualCurrencyPrices": {"GO": 7}}]}})",
	     "CashShop: the catalogue has no 'Cash1'"},
	};
	for (const Case& row : CASES)
	{
		const HostsFolder host("mistakes");
		host.Write(row.File, row.Text);
		try
		{
			service::Content(engine::Resources::DataFolder(), host.Path());
			ADD_FAILURE() << row.Complaint;
		}
		catch (const std::exception& error)
		{
			EXPECT_TRUE(std::string(error.what()).starts_with(host.Path() + "/" + row.File + ": " + row.Complaint))
			    << error.what();
		}
	}
}

TEST(BackendProcessTest, EditorBackupFilesAreIgnored)
{
	const ChangedContent changed;
	const std::string table = changed.Folder() + "/Backend/Texts/News-4.csv";
	const service::Content before(changed.Folder());
	for (const std::string& left : {table + "~", table + ".bak", changed.Folder() + "/Backend/Texts/News-4.bak"})
	{
		std::ofstream(left) << "KEYID,English\nNews_Opening_Title,Old words\n";
	}
	std::filesystem::create_symlink("me@here.1234", changed.Folder() + "/Backend/Texts/.#News-4.csv");
	const service::Content after(changed.Folder());
	EXPECT_EQ(*after.Table("News-4"), *before.Table("News-4"));
}
