// Cost of the backend, in CPU time relative to an almost empty response of the same server in the same run. Targets: 3
// empty responses for a poll, 20 for a safe, 100 for all that a client loads at its start. One disk sync per write, and
// 8 for 64 simultaneous writes. At most twice the cost per request with 100,000 accounts or 5,000 polling TLS clients
// instead of a hundred, in 300 MB. Half a second to start.

#include "bench/ServiceData.h"
#include "bench/ServiceProcess.h"
#include "engine/core/Storage.h"
#include "service/Server.h"
#include "tests/support/HttpClient.h"
#include "tests/support/TestBackend.h"

#include <benchmark/benchmark.h>
#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

namespace
{

// Counts from whichever thread makes the call, while ServiceSyncs reads it on the benchmark
// thread, hence atomic. It is never reset, so a reader takes the difference of two values.
std::atomic<int> g_Syncs = 0;

} // namespace

// Replaces the function of the C library, to count SQLite's calls.
extern "C" int fdatasync(int inFile)
{
	++g_Syncs;
	// Goes straight to the kernel, since a call of fdatasync here would call this function again.
	// As with the library function, failure gives -1 and sets errno.
	return static_cast<int>(syscall(SYS_fdatasync, inFile));
}

// Shares the counter with fdatasync, so a sync counts once whichever of the two is called.
extern "C" int fsync(int inFile)
{
	++g_Syncs;
	return static_cast<int>(syscall(SYS_fsync, inFile));
}

namespace
{

using service::Account;
using service::Document;
using Player = TestBackend::Player;

constexpr const char* TITLE = "/v1/ostrane/";
constexpr const char* SEARCH = R"({"Build":"Test12","GameMode":"EasyQuickMatch","Region":"EUWest"})";

std::string TicketHeader(const Player& inPlayer)
{
	// Ends with its own line break, so ServiceSyncs can paste it between other header lines of a
	// raw request.
	return "X-Authentication-Client: " + inPlayer.Ticket + "\r\n";
}

// Returns the backend's CPU time per call of inAsk, in microseconds.
template <class Ask>
double Cost(const BackendProcess& inBackend, int inTimes, Ask inAsk)
{
	// Reads the backend process's clock, so the work of the client in this process is not
	// included. Half a second over 20,000 calls gives 0.5 * 1e6 / 20,000 = 25 microseconds.
	// inTimes must not be zero.
	const double start = ProcessorSeconds(inBackend);
	for (int i = 0; i < inTimes; ++i)
	{
		inAsk();
	}
	return (ProcessorSeconds(inBackend) - start) * 1e6 / inTimes;
}

// The unit for the other results. The benchmarks measure it on the same backend and connection
// right before their own requests, so that the speed of the machine largely cancels out.
double EmptyAnswerCost(const BackendProcess& inBackend, HttpClient& inClient)
{
	const std::string path = std::string(TITLE) + "region";
	return Cost(inBackend, 20'000, [&] { inClient.Ask("GET", path, "", ""); });
}

struct OneClient
{
	explicit OneClient(const std::string& inFolder) : Backend(inFolder), Line(Backend.Port()) {}

	int Call(const Player& inPlayer, const std::string& inOperation, const Document& inRequest)
	{
		// The parentheses build a std::string first, because TITLE and a literal are both pointers
		// and cannot be added. GetTime, for example, goes to /v1/ostrane/call/GetTime.
		return Line.Ask("POST", TITLE + ("call/" + inOperation), TicketHeader(inPlayer), inRequest.dump()).Status;
	}
	int Run(const Player& inPlayer, const std::string& inFunction, const Document& inParameter)
	{
		return Call(inPlayer, "ExecuteCloudScript", {{"FunctionName", inFunction}, {"FunctionParameter", inParameter}});
	}

	// Must stay declared before Line. Members are constructed in this order and Line needs the
	// port of the running backend; in reverse order, the connection closes before the process
	// object is destroyed.
	BackendProcess Backend;
	HttpClient Line;
};

// All requests of a client between its start and the menu.
void LoadAll(OneClient& inClient, const Player& inPlayer, const Document& inLogin)
{
	const Document all = {{"GetUserAccountInfo", true},  {"GetUserInventory", true}, {"GetUserVirtualCurrency", true},
	                      {"GetUserData", true},         {"GetPlayerProfile", true}, {"GetUserReadOnlyData", true},
	                      {"GetPlayerStatistics", true}, {"GetTitleData", true}};
	inClient.Call(inPlayer, "LoginWithCustomID", inLogin);
	// A random value, so that repeated loads do not just write the same data again.
	inClient.Call(inPlayer, "UpdateUserData", {{"Data", {{"LastloginData", std::to_string(std::rand())}}}});
	inClient.Call(inPlayer, "GetPlayerCombinedInfo", {{"InfoRequestParameters", all}});
	for (const char* catalog : {"Tokens", "Weapons", "Armors", "Shop", "Abilities"})
	{
		inClient.Call(inPlayer, "GetCatalogItems", {{"CatalogVersion", catalog}});
	}
	for (const char* store : {"NormalSafes", "GoldShop", "CashShop"})
	{
		inClient.Call(inPlayer, "GetStoreItems", {{"CatalogVersion", "Shop"}, {"StoreId", store}});
	}
	inClient.Call(inPlayer, "GetTime", Document::object());
	inClient.Run(inPlayer, "GetLoginData", Document::object());
	inClient.Call(inPlayer, "GetPlayerStatisticVersions", {{"StatisticName", "ElitePoints"}});
	for (const int version : {11, 12})
	{
		inClient.Call(inPlayer, "GetLeaderboardAroundPlayer",
		              {{"StatisticName", "ElitePoints"}, {"MaxResultsCount", 1}, {"Version", version}});
	}
	inClient.Call(inPlayer, "GetLeaderboard", {{"StatisticName", "WeekCasualVictories"}, {"MaxResultsCount", 1}});
	inClient.Call(inPlayer, "GetFriendsList", Document::object());
	inClient.Run(inPlayer, "GetAppMigrationStatus", {});
	inClient.Call(inPlayer, "GetTitleNews", {{"Count", 25}});
}

Document LoginRequest(const std::string& inDevice)
{
	// Adds 32 dots to the name, so "anna" becomes an id of 36 characters.
	return {{"CustomId", inDevice + std::string(32, '.')}, {"CreateAccount", true}};
}

void ServicePoll(benchmark::State& inState)
{
	const std::string folder = NewServiceFolder();
	// The temporary backend is gone at the end of this statement, before OneClient starts a
	// process on the same folder. The account passes from one to the other through that folder.
	const Player player = TestBackend(folder).Login("anna");
	OneClient client(folder);
	const std::string header = TicketHeader(player);
	const std::string path = std::string(TITLE) + "matchmaking";
	for (auto _ : inState)
	{
		const double empty = EmptyAnswerCost(client.Backend, client.Line);
		// Puts the player in the queue first, as the polls below need a search to ask about.
		client.Line.Ask("PUT", path, header, SEARCH);
		const double poll = Cost(client.Backend, 20'000, [&] { client.Line.Ask("GET", path, header, ""); });
		inState.counters["empty_us"] = empty;
		// With 20 microseconds for an empty answer and 50 for a poll, this reports 2.5.
		inState.counters["poll_in_empty_answers"] = poll / empty;
	}
}

void ServiceSafe(benchmark::State& inState)
{
	const std::string folder = NewServiceFolder();
	Player player;
	{
		TestBackend backend(folder);
		player = backend.Login("anna");
		// Earned before the measurement, so it costs the measured process nothing. Spread over the
		// 2,000 purchases below, it is 500,000 for each.
		backend.Change(player, [](Account& inAccount) { inAccount.Earn(0, 1'000'000'000); });
	}
	OneClient client(folder);
	for (auto _ : inState)
	{
		const double empty = EmptyAnswerCost(client.Backend, client.Line);
		const double safe = Cost(client.Backend, 2'000, [&] {
			client.Run(player, "PurchaseSafeShop", {{"SafeId", 4}});
		});
		inState.counters["safe_in_empty_answers"] = safe / empty;
	}
}

void ServiceLoad(benchmark::State& inState)
{
	const std::string folder = NewServiceFolder();
	Player player;
	{
		TestBackend backend(folder);
		player = backend.Login("anna");
		// Gives the player values in the two statistics whose leaderboards LoadAll asks for.
		backend.Change(player, [](Account& inAccount) {
			inAccount.SetStatistic("ElitePoints", 50);
			inAccount.SetStatistic("WeekCasualVictories", 5);
			inAccount.SetStatistic("VictoriesGlobalCounter", 5);
		});
	}
	// Runs between the two backends, when the first has closed the folder and the second has not
	// opened it. The number comes from the benchmark's argument, so the two registered sizes show
	// whether a load gets dearer with more accounts.
	AddAccounts(folder, service::PlayerIdFromText(player.Id), 1, static_cast<int>(inState.range(0)));
	OneClient client(folder);
	for (auto _ : inState)
	{
		const double empty = EmptyAnswerCost(client.Backend, client.Line);
		// One call of LoadAll sends 20 requests, so load_us is the cost of 20 requests together
		// and the 500 rounds send 10,000.
		const double load = Cost(client.Backend, 500, [&] { LoadAll(client, player, LoginRequest("anna")); });
		inState.counters["load_us"] = load;
		inState.counters["load_in_empty_answers"] = load / empty;
	}
}

void ServiceStart(benchmark::State& inState)
{
	const std::string folder = NewServiceFolder();
	TestBackend(folder).Login("anna");
	for (auto _ : inState)
	{
		const BackendProcess backend(folder);
		// Nothing is subtracted, because a new process starts with no CPU time used. Each
		// iteration needs its own process for that reason.
		inState.counters["start_ms"] = ProcessorSeconds(backend) * 1e3;
	}
}

// Runs the backend in this process, where its syncs can be counted.
void ServiceSyncs(benchmark::State& inState)
{
	const auto writers = static_cast<std::size_t>(inState.range(0));
	const std::string folder = NewServiceFolder();
	std::vector<Player> players;
	{
		TestBackend backend(folder);
		for (std::size_t i = 0; i < writers; ++i)
		{
			players.push_back(backend.Login("player" + std::to_string(i)));
		}
	}
	std::atomic<bool> isOver = false;
	// Zero means that the server is not ready. The callback stores the real port from the server
	// thread.
	std::atomic<int> port = 0;
	service::ServerSettings settings;
	settings.DataFolder = "data";
	settings.Folder = folder;
	settings.MatchmakingKey = TestBackend::MATCHMAKING_KEY;
	settings.TitleKey = TestBackend::TITLE_KEY;
	// The lambdas hold references to settings, isOver and port, so this thread must be joined
	// before those locals go away.
	std::thread server([&] {
		service::RunBackend(
		    settings, [&] { return isOver.load(); }, [&](int inPort) { port = inPort; });
	});
	while (port == 0)
	{
		std::this_thread::yield();
	}
	for (auto _ : inState)
	{
		std::vector<std::unique_ptr<HttpClient>> lines;
		for (const Player& player : players)
		{
			// One connection per player. Ask waits for the answer, so these first writes are
			// finished before the counting starts.
			lines.push_back(std::make_unique<HttpClient>(port));
			// The very first write also creates the write-ahead log.
			lines.back()->Ask("POST", std::string(TITLE) + "call/UpdateAvatarUrl", TicketHeader(player),
			                  R"({"ImageUrl":"100"})");
		}
		// Read after the preparing writes were answered, so their syncs are left out.
		const int before = g_Syncs;
		for (std::size_t i = 0; i < writers; ++i)
		{
			// The body has 16 or 17 characters, as the number has one or two digits, so
			// Content-Length is computed for each request.
			const std::string body = R"({"ImageUrl":")" + std::to_string(std::rand() % 100) + R"("})";
			// Sends without waiting for an answer, so that all writes are under way together and
			// can share a sync. With Ask they would run one after the other, and each would need
			// its own.
			lines[i]->Send("POST " + std::string(TITLE) + "call/UpdateAvatarUrl HTTP/1.1\r\nHost: x\r\n" +
			               TicketHeader(players[i]) + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
			               body);
		}
		for (const auto& line : lines)
		{
			line->Receive();
		}
		// Taken once every writer has its answer, so the difference covers the whole batch.
		inState.counters["syncs"] = g_Syncs - before;
	}
	// The server sees this through its first callback and returns. Without the join, the
	// destructor of a running std::thread would end the program.
	isOver = true;
	server.join();
}

// Registers a match server while thousands of players wait. All other requests are blocked for that time.
void ServiceWithoutServers(benchmark::State& inState)
{
	constexpr int MATCHES = 8'750; // of the last half hour
	TestBackend backend(NewServiceFolder());
	service::Matchmaker& matches = backend.Service().Matches;
	service::Lobby server;
	server.Title = "ostrane";
	server.Build = "104";
	server.Region = "EUWest";
	service::PlayerId player = 0;
	// Queues a party of inSize players. The ids count upwards across all calls, so no player is in
	// two parties. Title, build and region are copied from the server, so that the parties ask for
	// just what it offers.
	const auto search = [&](int inSize) {
		service::SearchParty party{{}, server.Title, server.Build, server.Region, "EasyQuickMatch"};
		while (static_cast<int>(party.Players.size()) < inSize)
		{
			party.Players.push_back(++player);
		}
		matches.Search(party);
	};
	const auto open = [&] {
		// A new port for every registration, so that each one stands for a different server.
		++server.Port;
		return matches.Register(server).Id;
	};
	// Builds up the history before the timing: each round opens a match, sends two parties of four
	// and closes the match again. That uses 8 * 8,750 = 70,000 player ids.
	for (int i = 0; i < MATCHES; ++i)
	{
		const std::string match = open();
		search(4);
		search(4);
		matches.Close(*matches.Find(match));
	}
	// Party sizes repeat as 1, 2, 3, 4. An argument of 10 queues 23 players, and 2,500 queues
	// 6,250. They come after the last match was closed.
	for (int i = 0; i < inState.range(0); ++i)
	{
		search(1 + i % 4);
	}
	for (auto _ : inState)
	{
		// No match is closed here, so each iteration works on the state that the earlier ones
		// left.
		open();
	}
}

// --- Many clients over TLS ---

// Clients with one persistent connection each. They poll one after the other.
class PollingClients
{
public:
	PollingClients(int inPort, const std::string& inCertificate, const Player& inPlayer, int inCount)
	    : m_Headers(curl_slist_append(nullptr, ("X-Authentication-Client: " + inPlayer.Ticket).c_str()))
	{
		const std::string url = "https://localhost:" + std::to_string(inPort) + TITLE + "matchmaking";
		for (int i = 0; i < inCount; ++i)
		{
			CURL* client = curl_easy_init();
			curl_easy_setopt(client, CURLOPT_URL, url.c_str());
			curl_easy_setopt(client, CURLOPT_PROXY, ""); // https_proxy would look for localhost on its own machine
			// Certificate checks stay on, so libcurl needs the authority that is to vouch for the
			// backend.
			curl_easy_setopt(client, CURLOPT_CAINFO, inCertificate.c_str());
			curl_easy_setopt(client, CURLOPT_HTTPHEADER, m_Headers);
			curl_easy_setopt(client, CURLOPT_TIMEOUT, 60L);
			// The name localhost can also stand for an IPv6 address, and this keeps libcurl to
			// IPv4.
			curl_easy_setopt(client, CURLOPT_IPRESOLVE, CURL_IPRESOLVE_V4);
			m_Clients.push_back(client);
		}
	}
	~PollingClients()
	{
		// The handles go first because they still point to the header list.
		for (CURL* client : m_Clients)
		{
			curl_easy_cleanup(client);
		}
		curl_slist_free_all(m_Headers);
	}
	// A copy would hold the same handles and list, and both destructors would free them.
	PollingClients(const PollingClients&) = delete;
	PollingClients& operator=(const PollingClients&) = delete;

	// Returns the number of failed requests and of new connections.
	std::pair<int, int> Poll()
	{
		int failures = 0;
		int opened = 0;
		for (CURL* client : m_Clients)
		{
			long status = 0;
			long connects = 0;
			// Reuses the handle's open connection if there is one. In that case
			// CURLINFO_NUM_CONNECTS is 0, otherwise it counts the new ones.
			const CURLcode result = curl_easy_perform(client);
			curl_easy_getinfo(client, CURLINFO_RESPONSE_CODE, &status);
			curl_easy_getinfo(client, CURLINFO_NUM_CONNECTS, &connects);
			// The conditional applies to the whole "or" expression, so a request adds at most 1
			// even if both tests hit. Without a response the status stays 0 and counts as failed.
			failures += result != CURLE_OK || status != 200 ? 1 : 0;
			opened += static_cast<int>(connects);
		}
		return {failures, opened};
	}

private:
	curl_slist* m_Headers = nullptr;
	std::vector<CURL*> m_Clients;
};

// Returns a player in the matchmaking queue. The backend refuses polls of others.
Player LogInAndSearch(const std::string& inFolder)
{
	// Ends with this function, before ServiceTlsClients starts its process on the same folder.
	TestBackend backend(inFolder);
	const Player player = backend.Login("anna");
	backend.Request("PUT", std::string(TITLE) + "matchmaking", SEARCH, "X-Authentication-Client", player.Ticket);
	return player;
}

void ServiceTlsClients(benchmark::State& inState)
{
	const auto count = static_cast<int>(inState.range(0));
	const std::string folder = NewServiceFolder();
	const Player player = LogInAndSearch(folder);
	const BackendProcess backend(folder, SecureOptions(folder));
	PollingClients clients(backend.Port(), folder + "/ca.pem", player, count);
	// Only failed requests count here, since every client has to open its connection in this
	// round. It also keeps the handshakes out of the CPU time measured below.
	int failures = clients.Poll().first; // includes the TLS handshakes
	for (auto _ : inState)
	{
		// Keeps the number of polls equal: 50 clients make 200 rounds and 5,000 make 2, both
		// 10,000 polls. Above 5,000 clients, the minimum of 2 rounds applies.
		const int rounds = std::max(10'000 / count, 2);
		const double start = ProcessorSeconds(backend);
		for (int i = 0; i < rounds; ++i)
		{
			const auto [failed, opened] = clients.Poll();
			// From now on a new connection counts as a failure too, because it means that a
			// persistent one was lost.
			failures += failed + opened;
		}
		inState.counters["poll_us"] = (ProcessorSeconds(backend) - start) * 1e6 / (rounds * count);
		inState.counters["failures"] = failures;
		// Read while all clients still hold their connections, so the memory for these is
		// included.
		inState.counters["MB"] = ResidentMegabytes(backend);
	}
}

// The bodies repeat their requests themselves and report through counters, so one iteration is
// enough. Without a fixed number, the library would choose how often to repeat them.
BENCHMARK(ServicePoll)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(ServiceSafe)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(ServiceLoad)->Arg(100)->Arg(100'000)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(ServiceStart)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(ServiceSyncs)->Arg(1)->Arg(64)->Iterations(1)->Unit(benchmark::kMillisecond);
// The timed step is a single registration, hence several iterations. The number is fixed because
// each one adds another server to the state.
BENCHMARK(ServiceWithoutServers)->Arg(10)->Arg(2'500)->Iterations(20)->Unit(benchmark::kMillisecond);
BENCHMARK(ServiceTlsClients)->Arg(50)->Arg(5'000)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
