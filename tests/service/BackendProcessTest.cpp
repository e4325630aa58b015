#include "tests/support/BackendProcess.h"
#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "service/Server.h"
#include "tests/support/HttpClient.h"
#include "tests/support/TestBackend.h"

#include <gtest/gtest.h>

#include <sqlite3.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

using service::Account;
using service::Json;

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

// Every purchase that was answered is there afterwards, and none happened by halves or twice.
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
			const Json pack = {
			    {"StoreId", "CashShop"}, {"ItemId", "Cash1000"}, {"VirtualCurrency", "GO"}, {"Price", PRICE}};
			while (!isOver)
			{
				// Until it is answered, whoever answers; the same purchase never happens twice.
				const std::string headers =
				    AsPlayer(players[i]) + "X-Request-Id: purchase-" + std::to_string(counts[i]) + "\r\n";
				int status = 0;
				while (status == 0)
				{
					std::this_thread::sleep_for(std::chrono::milliseconds(10));
					HttpClient client(port);
					status = client.Ask("POST", PATH + std::string("PurchaseItem"), headers, pack.dump()).Status;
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

TEST(BackendProcessTest, EveryAnsweredPurchaseOutlivesAKilledBackend)
{
	BuyWhileKilled(20, 3);
}

// The long form, for whoever changes how things are stored: --gtest_also_run_disabled_tests.
TEST(BackendProcessTest, DISABLED_FiftyBuyersOutliveTwentyKills)
{
	BuyWhileKilled(50, 20);
}

TEST(BackendProcessTest, RudeClientsDisturbNobody)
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
	// Hundreds who begin and do not go on.
	std::vector<std::unique_ptr<HttpClient>> halves;
	for (int i = 0; i < 300; ++i)
	{
		halves.push_back(std::make_unique<HttpClient>(backend.Port()));
		halves.back()->Send(i % 2 == 0 ? "POST /v1/ostr" : call + "Content-Length: 50\r\n\r\n{\"a\":");
	}
	EXPECT_EQ(isServed(), 200);
	EXPECT_EQ(backend.Stop(), 0);
}

TEST(BackendProcessTest, AFolderBelongsToOneBackend)
{
	const std::string folder = NewFolder("taken");
	BackendProcess first(folder);
	BackendProcess second(folder);
	EXPECT_NE(first.Port(), 0);
	EXPECT_EQ(second.Port(), 0);
	EXPECT_EQ(second.Stop(), 1);
}

TEST(BackendProcessTest, ACopyIsMadeWhileItRunsAndCanBePutBack)
{
	const std::string folder = NewFolder("original");
	const std::string copy = NewFolder("copy");
	std::filesystem::create_directories(copy);
	TestBackend backend(folder);
	const auto player = backend.Login("anna");
	service::BackUpBackend(folder, copy + "/backend.sqlite");
	EXPECT_EQ(TestBackend(copy).Login("anna").Id, player.Id);
	EXPECT_THROW(service::BackUpBackend(folder, copy + "/backend.sqlite"), std::exception); // never over something
}

TEST(BackendProcessTest, DataOfANewerProgramAreLeftAlone)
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

TEST(BackendProcessTest, ContentThatNamesWhatIsNotThereStopsTheStart)
{
	const std::string folder = NewFolder("content");
	std::filesystem::create_directories(folder);
	std::filesystem::copy(engine::Resources::DataFolder() + "/Backend", folder + "/Backend",
	                      std::filesystem::copy_options::recursive);
	for (const char* part : {"Inventory", "Abilities", "BotNames.txt"})
	{
		std::filesystem::create_symlink(std::filesystem::absolute(engine::Resources::DataFolder()) / part,
		                                std::filesystem::path(folder) / part);
	}
	EXPECT_NO_THROW(service::Content{folder});
	const std::string file = folder + "/Backend/Rules.json";
	std::ifstream in(file);
	std::string rules(std::istreambuf_iterator<char>(in), {});
	rules.replace(rules.find("\"Kessel\""), 8, "\"Kassel\"");
	std::ofstream(file) << rules;
	try
	{
		service::Content content(folder);
		FAIL();
	}
	catch (const std::exception& error)
	{
		EXPECT_EQ(std::string(error.what()), "data/Backend/Rules.json: InfamyTrack: there is no card 'Kassel'");
	}
}
