// Protection against denial of service: what each request of a client costs on a busy evening with many accounts. Each
// operation, function and route is called with the most expensive values. The backend has one thread, so a request that
// costs more than a login is a fault, unless REASONS explains it. `tools/request-costs` prints the table.

#include "bench/ServiceData.h"
#include "service/Dispatcher.h"
#include "service/calls/Call.h"
#include "service/functions/Function.h"
#include "service/functions/Safes.h"
#include "service/matchmaking/Routes.h"
#include "tests/support/BackendProcess.h"
#include "tests/support/HttpClient.h"
#include "tests/support/TestBackend.h"

#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <memory>
#include <span>

namespace
{

using service::Document;
using service::PlayerId;

constexpr PlayerId FIRST_COPY = 1LL << 40;
constexpr int TIMES = 10;     // each by another player, whose data isn't cached
constexpr int CALLERS = 2000; // friends in groups of a hundred
constexpr int MATCHES = 8750; // of the last half hour, with 10,000 players
constexpr int WAITING = 2500; // players who wait for a match
constexpr int DREAMERS = 999; // of these, each in a made-up region
constexpr int IN_A_FLOOD = 1000;

// --- Measuring ---

sqlite3* g_Database = nullptr; // the database that was opened last

int KeepDatabase(sqlite3* inDatabase, const char**, const sqlite3_api_routines*)
{
	g_Database = inDatabase;
	return SQLITE_OK;
}

// Returns and resets the steps of SQLite's virtual machine, which grow with the number of rows that queries read.
std::int64_t TakeSteps()
{
	std::int64_t steps = 0;
	sqlite3_stmt* statement = nullptr;
	while ((statement = sqlite3_next_stmt(g_Database, statement)) != nullptr)
	{
		steps += sqlite3_stmt_status(statement, SQLITE_STMTSTATUS_VM_STEP, 1);
	}
	return steps;
}

double ProcessorMilliseconds()
{
	timespec time{};
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
	return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// --- Callers ---

struct Caller
{
	int Place = 0;
	std::string Ticket;
	std::string Lobby;  // in which the player has a slot
	std::string Server; // the same lobby, as sent to the party

	PlayerId Id() const { return FIRST_COPY + Place; }
	PlayerId Friend() const { return FIRST_COPY + (Place ^ 1); }
	PlayerId Stranger() const { return FIRST_COPY + (Place + 100) % CALLERS; }
	PlayerId Admirer() const { return FIRST_COPY + CALLERS + Place % 100; }
	PlayerId Companion(int inNumber) const { return FIRST_COPY + CALLERS * (inNumber + 1) + Place; }
	std::string Party() const { return std::to_string(1'000'000 + Place); }
	std::string OtherParty() const { return std::to_string(2'000'000 + Place); }
	std::string NewDevice() const { return std::to_string(Id()) + std::string(32, '.'); }
};

PlayerId WaitingPlayer(int inNumber)
{
	return FIRST_COPY + CALLERS * 6 + inNumber;
}

std::string NameOf(PlayerId inPlayer)
{
	return "P" + std::to_string(inPlayer);
}

// --- Requests ---

// Parameters of all operations. Each request reads those that it knows.
Document OperationValues(const Caller& inCaller)
{
	static const Document all = {{"GetUserAccountInfo", true},  {"GetUserInventory", true},
	                             {"GetUserData", true},         {"GetUserVirtualCurrency", true},
	                             {"GetTitleData", true},        {"GetPlayerProfile", true},
	                             {"GetUserReadOnlyData", true}, {"GetPlayerStatistics", true}};
	return {{"InfoRequestParameters", all},
	        {"CreateAccount", true},
	        {"CustomId", inCaller.NewDevice()},
	        {"AndroidDeviceId", inCaller.NewDevice()},
	        {"DeviceId", inCaller.NewDevice()},
	        {"DisplayName", "ABEHOPTX aeopcyx " + std::to_string(inCaller.Place)}, // has homoglyphs in all alphabets
	        {"ImageUrl", "17"},
	        {"CatalogVersion", "Tokens"},
	        {"StoreId", "CashShop"},
	        {"ItemId", "Cash1000"},
	        {"VirtualCurrency", "GO"},
	        {"Price", 60},
	        {"Count", INT32_MAX},
	        {"MaxResultsCount", INT32_MAX},
	        {"StatisticName", "ElitePoints"},
	        {"Key", "News-4"},
	        {"EventName", "Event"},
	        {"PlayFabId", service::PlayerIdText(inCaller.Friend())},
	        {"SharedGroupId", inCaller.Party()},
	        {"LobbyId", inCaller.Lobby}};
}

Document FunctionValues(const Caller& inCaller)
{
	return {{"PrelobbyId", inCaller.Party()},
	        {"Category", "Casual"},
	        {"ToDeleteUser", service::PlayerIdText(inCaller.Companion(1))},
	        {"SlotID", 1},
	        {"Index", 1},
	        {"SafeId", 4},
	        {"ItemId", "M16"},
	        {"SpendGold", true},
	        {"reward", 1},
	        {"FriendId", service::PlayerIdText(inCaller.Admirer())},
	        {"FriendName", NameOf(inCaller.Stranger())},
	        {"UserName", NameOf(inCaller.Friend())},
	        {"GameId", inCaller.Party()},
	        {"LobbyId", inCaller.Lobby}};
}

Document NoValues(const Caller&)
{
	return Document::object();
}

// A request whose most expensive values aren't the common ones, or which takes no object. Some are called in several
// ways.
struct ExpensiveRequest
{
	const char* Name;
	const char* Way;
	Document (*Values)(const Caller& inCaller);
};

const ExpensiveRequest EXPENSIVE_REQUESTS[] = {
    {"LoginWithCustomID", ", known",
     [](const Caller&) {
	     return Document{{"CustomId", "rich" + std::string(32, '.')}};
     }},
    {"UpdateUserData", ", 4 KB each",
     [](const Caller&) {
	     Document data;
	     for (const char* key : {"LastloginData", "LinkedAccount", "OldRankID", "TutorialPlayed", "AdvisorCompletion",
	                             "Builds", "Country"})
	     {
		     data[key] = std::string(4096, 'x');
	     }
	     return Document{{"Data", data}};
     }},
    {"GetLeaderboard", ", first", NoValues},
    {"GetLeaderboard", ", last",
     [](const Caller&) {
	     return Document{{"StatisticName", "VictoriesGlobalCounter"}, {"StartPosition", INT32_MAX}};
     }},
    {"GetLeaderboardAroundPlayer", ", elite", NoValues},
    {"GetLeaderboardAroundPlayer", ", victories",
     [](const Caller&) {
	     return Document{{"StatisticName", "VictoriesGlobalCounter"}};
     }},
    {"GetFriendLeaderboard", ", presence",
     [](const Caller&) {
	     return Document{{"StatisticName", "LastOnlineMMDDHHSS"}};
     }},
    {"GetFriendLeaderboard", ", victories",
     [](const Caller&) {
	     return Document{{"StatisticName", "VictoriesGlobalCounter"}};
     }},
    {"WritePlayerEvent", "",
     [](const Caller&) {
	     return Document{{"Body", {{"Text", std::string(60'000, 'x')}}}};
     }},
    {"GetTime", ", 64 KB of brackets",
     [](const Caller&) {
	     return Document{{"Rest", Document(20'000, Document::array())}};
     }},
    {"GetPlayerStatisticVersions", ", days",
     [](const Caller&) {
	     return Document{{"StatisticName", "DailyVictories"}};
     }},
    {"GetSharedGroupData", ", party", NoValues},
    {"GetSharedGroupData", ", requests",
     [](const Caller&) {
	     return Document{{"SharedGroupId", "FriendRequests"}};
     }},
    {"UpdateSharedGroupData", "",
     [](const Caller& inCaller) {
	     return Document{{"Data", {{"Status", "MatchSearch"}, {"Server", inCaller.Server}}}};
     }},
    {"SaveLoadouts", "", [](const Caller&) { return Document("[]"); }},
    {"PurchaseDailyOffer", "",
     [](const Caller&) { return Document(std::to_string(service::Calendar::Day(service::Clock::Now())) + "-4"); }},
    {"OpenDrilledSafe", "",
     [](const Caller&) {
	     return Document{{"Index", 2}};
     }},
    {"RemoveFriend", "",
     [](const Caller& inCaller) {
	     return Document{{"FriendId", service::PlayerIdText(inCaller.Friend())}};
     }},
    {"CreatePrelobbyB", "",
     [](const Caller& inCaller) {
	     return Document{{"PrelobbyId", "3" + inCaller.Party().substr(1)}};
     }},
    {"JoinPrelobby", "",
     [](const Caller& inCaller) {
	     return Document{{"PrelobbyId", inCaller.OtherParty()}};
     }},
};

struct Question
{
	std::string Name;
	std::string Method;
	std::string Path;
	std::function<Document(const Caller&)> Body;
	void (*Prepare)(service::Matchmaker& outMatches, const Caller& inCaller) = nullptr;
};

void SearchWith(service::Matchmaker& outMatches, const std::vector<PlayerId>& inPlayers,
                const std::string& inRegion = "EUWest")
{
	outMatches.Search({inPlayers, "ostrane", "104", inRegion, "CASUAL_RANDOM"});
}

// These make the matchmaker go through all waiting players.
const Question OF_WAITING_PLAYERS[] = {
    {"GET matchmaking, after a silence", "GET", "/v1/ostrane/matchmaking", NoValues,
     [](service::Matchmaker& outMatches, const Caller& inCaller) {
	     service::Clock::SetAhead(-21 * service::SECOND);
	     SearchWith(outMatches, {inCaller.Id()});
	     service::Clock::SetAhead(0);
     }},
    {"DELETE matchmaking, leaving friends", "DELETE", "/v1/ostrane/matchmaking", NoValues,
     [](service::Matchmaker& outMatches, const Caller& inCaller) {
	     SearchWith(outMatches, {inCaller.Companion(1), inCaller.Id()});
     }},
};

std::vector<Question> AllQuestions()
{
	std::vector<Question> questions;
	using Wrap = std::function<Document(const Document&)>;
	const auto add = [&questions](const std::string& inName, const std::string& inOperation,
	                              Document (*inValues)(const Caller&), const Wrap& inWrap) {
		const auto ask = [&](const std::string& inWay, Document (*inDearest)(const Caller&)) {
			const auto body = [=](const Caller& inCaller) {
				const Document more = inDearest(inCaller);
				Document values = more.is_object() ? inValues(inCaller) : more;
				more.is_object() ? values.update(more) : void();
				return inWrap(values);
			};
			questions.push_back({inName + inWay, "POST", "/v1/ostrane/call/" + inOperation, body});
		};
		const std::size_t before = questions.size();
		for (const ExpensiveRequest& row : EXPENSIVE_REQUESTS)
		{
			if (row.Name == inName)
			{
				ask(row.Way, row.Values);
			}
		}
		if (questions.size() == before)
		{
			ask("", NoValues);
		}
	};
	for (const service::Call& call : service::AllCalls())
	{
		if (call.Name != std::string("ExecuteCloudScript"))
		{
			add(call.Name, call.Name, OperationValues, [](const Document& inValues) { return inValues; });
		}
	}
	for (const service::Function& function : service::AllFunctions())
	{
		if (function.Caller != service::FunctionCaller::Server)
		{
			add(function.Name, "ExecuteCloudScript", FunctionValues, [name = function.Name](const Document& inValues) {
				return Document{{"FunctionName", name}, {"FunctionParameter", inValues}};
			});
		}
	}
	const auto search = [](const Caller& inCaller) {
		Document slots;
		for (const PlayerId player :
		     {inCaller.Id(), inCaller.Companion(1), inCaller.Companion(2), inCaller.Companion(3)})
		{
			slots.push_back({{"PlayerId", service::PlayerIdText(player)}});
		}
		return Document{{"Build", "104"}, {"Region", "EUWest"}, {"GameMode", "CASUAL_RANDOM"}, {"Slots", slots}};
	};
	for (const service::HttpRoute& path : service::AllRoutes())
	{
		questions.push_back({std::string(path.Method) + " " + path.Name, path.Method,
		                     std::string("/v1/ostrane/") + path.Name + (path.HasRest ? "News-4" : ""), search});
	}
	questions.insert(questions.end(), std::begin(OF_WAITING_PLAYERS), std::end(OF_WAITING_PLAYERS));
	questions.push_back({"GET build", "GET", "/v1/build/104", search});
	questions.push_back(
	    {"POST origin", "POST", "/origin", [](const Caller& inCaller) {
		     return Document{{"PlayfabId", service::PlayerIdText(inCaller.Id())}, {"Text", std::string(1900, 'x')}};
	     }});
	return questions;
}

// --- Set-up ---

std::string OpenLobby(service::Matchmaker& outMatches, const char* inBuild, int inPort)
{
	service::Lobby lobby;
	lobby.Title = "ostrane";
	lobby.Build = inBuild;
	lobby.Region = "EUWest";
	lobby.IPv4 = "127.0.0.1";
	lobby.Port = inPort;
	return outMatches.Register(std::move(lobby)).Id;
}

// Creates an account that has played a match. A rich one owns everything that a player can have.
PlayerId Play(TestBackend& outBackend, bool inIsRich)
{
	const TestBackend::Player player = outBackend.Login(inIsRich ? "rich" : "usual");
	const PlayerId id = service::PlayerIdFromText(player.Id);
	service::Matchmaker& matches = outBackend.Service().Matches;
	const std::string lobby = OpenLobby(matches, "0", 0);
	matches.Search({{id}, "ostrane", "0", "EUWest", "CASUAL_RANDOM"});
	matches.Redeem(*matches.Find(lobby), *matches.Find(lobby)->FindSeat(id));
	outBackend.RunAsServer("FinishServerGameCasual", {{"PlayerId", player.Id}, {"LobbyId", lobby}, {"Won", true}});
	outBackend.Change(player, [&](service::Account& outAccount) {
		outAccount.SetStatistic("ElitePoints", 1);
		if (!inIsRich)
		{
			return;
		}
		const service::Content& goods = outBackend.Service().GameContent;
		for (const service::Token& token : goods.Tokens())
		{
			if (token.Id != goods.InfamyTrack.back()) // left for UnlockNextInfamyItem
			{
				outAccount.AddCards(token.Id, 1000);
			}
		}
		outAccount.Earn(1'000'000, 1'000'000);
		outAccount.SetNumber("NumLockedPoints", 12);
		outAccount.SetNumber("SeasonReward", 12);
		outAccount.SetStatistic("WeekCasualVictories", 10);
		const service::RequestContext context = outBackend.Service().CreateContext();
		service::SafeSlots slots(context, outAccount);
		for (int slot = 1; slot < service::SafeSlots::COUNT; ++slot)
		{
			slots.GiveInto(slot, 4, 0);
		}
		slots.StartDrill(2);
		slots.FinishDrill();
		slots.Store();
	});
	outBackend.Run(player, "GetLoginData", {});
	outBackend.Load(player);
	return id;
}

std::vector<Caller> MeetFriends(service::Backend& outBackend)
{
	std::vector<Caller> callers;
	const service::RequestContext context = outBackend.CreateContext();
	const int season = context.Periods.Season(context.Now);
	for (int place = 0; place < CALLERS; ++place)
	{
		Caller caller;
		caller.Place = place;
		caller.Ticket = outBackend.ActiveSessions.Begin(caller.Id(), context.Now);
		for (int i = 0; i < 100; ++i)
		{
			const PlayerId other = FIRST_COPY + place / 100 * 100 + i;
			context.Data.ExecuteUpdate("INSERT INTO friends (player, friend) SELECT ?1, ?2 WHERE ?1<>?2", caller.Id(),
			                           other);
			context.Data.ExecuteUpdate("INSERT INTO requests (player, sender, sent) VALUES (?,?,?)", caller.Id(),
			                           FIRST_COPY + CALLERS + i, context.Now);
		}
		// The last player on the elite leaderboard has the most rows before them.
		context.Data.ExecuteUpdate(
		    "INSERT OR REPLACE INTO statistics (player, name, version, value) VALUES (?,'ElitePoints',?,0)",
		    caller.Id(), season);
		outBackend.Online.Save(caller.Id(), context.Now);
		callers.push_back(caller);
	}
	return callers;
}

void StartEvening(service::Backend& outBackend, std::vector<Caller>& outCallers)
{
	service::Matchmaker& matches = outBackend.Matches;
	int port = 0;
	for (Caller& caller : outCallers)
	{
		const auto member = [&](int inNumber) {
			const PlayerId player = inNumber == 0 ? caller.Id() : caller.Companion(inNumber);
			return service::Party::Member{player, service::PlayerIdText(player) + "," + NameOf(player) + ",17,0,0"};
		};
		service::Party& party = outBackend.OpenParties.Create(caller.Party(), false, member(0));
		std::vector<PlayerId> players = {caller.Id()};
		for (int number = 1; number < 4; ++number)
		{
			outBackend.OpenParties.Join(party, member(number));
			players.push_back(caller.Companion(number));
		}
		outBackend.OpenParties.Create(caller.OtherParty(), false, member(4));
		caller.Lobby = OpenLobby(matches, "104", ++port);
		SearchWith(matches, players);
		caller.Server = "127.0.0.1||" + std::to_string(port) + "|" + caller.Lobby + "|" +
		                matches.Find(caller.Lobby)->FindSeat(caller.Id())->Ticket;
		matches.Redeem(*matches.Find(caller.Lobby), *matches.Find(caller.Lobby)->FindSeat(caller.Companion(1)));
		matches.Close(*matches.Find(caller.Lobby));
		party.Match = caller.Lobby;
		outBackend.OpenParties.Store(party);
	}
	while (port < MATCHES)
	{
		matches.Close(*matches.Find(OpenLobby(matches, "104", ++port)));
	}
	for (int i = 0; i < WAITING; ++i)
	{
		SearchWith(matches, {WaitingPlayer(i)}, i < DREAMERS ? "Region" + std::to_string(i) : "EUWest");
	}
	OpenLobby(matches, "another", ++port); // has free slots, but for another build
	outBackend.Data.EndRequest(true);
	outBackend.Data.CommitTransaction();
}

// --- Results ---

struct Row
{
	std::string Name;
	double Milliseconds;
	std::int64_t Steps;
	std::string Problem;
};

Row Measure(service::Backend& outBackend, const Question& inQuestion, std::span<const Caller> inCallers)
{
	Row row{.Name = inQuestion.Name, .Milliseconds = 0.0, .Steps = 0, .Problem = {}};
	std::vector<double> times;
	for (const Caller& caller : inCallers)
	{
		for (int i = 0; i < WAITING; ++i)
		{
			outBackend.Matches.Poll(WaitingPlayer(i)); // otherwise the matchmaker would skip them
		}
		if (inQuestion.Prepare != nullptr)
		{
			inQuestion.Prepare(outBackend.Matches, caller);
		}
		const std::string body = inQuestion.Body(caller).dump();
		const auto header = [&](const char* inName) -> std::string_view {
			const std::string_view name = inName;
			return name == "X-Authentication-Client" ? std::string_view(caller.Ticket)
			       : name == "X-Request-Id"          ? "1"
			                                         : "";
		};
		// Waiting players may take the slot that the caller gives up. No other lobby is open, or all of them would get
		// a slot.
		service::Lobby& match = *outBackend.Matches.Find(caller.Lobby);
		match.IsOpen = true;
		TakeSteps();
		const double start = ProcessorMilliseconds();
		const service::HttpResponse response =
		    service::HandleRequest(outBackend, {inQuestion.Method, inQuestion.Path, body, header, "203.0.113.7"});
		outBackend.Data.CommitTransaction();
		times.push_back(ProcessorMilliseconds() - start);
		match.IsOpen = false;
		row.Steps = std::max(row.Steps, TakeSteps());
		const std::string text = response.Body != nullptr ? *response.Body : "";
		const bool isRefused = response.Status / 100 != 2 || text.find("ScriptError") != text.npos ||
		                       text.find("\"FunctionResult\":{\"Error\":true}") != text.npos;
		const bool isForNobody =
		    text.find("not a registered match server") != text.npos || text.find("NotConfigured") != text.npos;
		row.Problem = isRefused && !isForNobody ? text.substr(0, 200) : "";
	}
	std::sort(times.begin(), times.end());
	row.Milliseconds = times[times.size() / 4]; // other load makes runs slower, never faster
	return row;
}

// Requests that may cost more than a login.
constexpr std::pair<std::string_view, const char*> REASONS[] = {
    {"WritePlayerEvent", "60 KB of text, of which a player may write a megabyte a day"},
    {"UpdateUserData, 4 KB each", "the disk gets 28 KB"},
    {"PUT matchmaking", "others are looked for who wait for his seat, and he has only one"},
    {"DELETE matchmaking", "the same"},
    {"UnregisterPlayerFromLobby", "the same"},
};

const char* ReasonOf(const Row& inRow)
{
	const auto reason = std::find_if(std::begin(REASONS), std::end(REASONS),
	                                 [&](const auto& inReason) { return inReason.first == inRow.Name; });
	return reason != std::end(REASONS) ? reason->second : nullptr;
}

std::string Judge(const Row& inRow, double inLogin)
{
	constexpr double TOLERANCE = 1.5; // other programs share the CPU's caches
	const char* reason = ReasonOf(inRow);
	return !inRow.Problem.empty()                      ? "FAULT: " + inRow.Problem
	       : inRow.Milliseconds <= inLogin * TOLERANCE ? ""
	       : reason != nullptr                         ? reason
	                                                   : "FAULT: more than a login";
}

// Returns how many seconds a login takes while another address sends all these requests at once.
double LoginBeside(const std::string& inFolder, const Question& inQuestion, std::span<const Caller> inCallers)
{
	const BackendProcess backend(inFolder);
	std::vector<std::unique_ptr<HttpClient>> lines;
	for (const Caller& caller : inCallers)
	{
		const std::string body = inQuestion.Body(caller).dump();
		lines.push_back(std::make_unique<HttpClient>(backend.Port()));
		lines.back()->Send(inQuestion.Method + " " + inQuestion.Path + " HTTP/1.1\r\nHost: localhost\r\n" +
		                   "X-Authentication-Client: " + caller.Ticket +
		                   "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
	}
	const auto start = std::chrono::steady_clock::now();
	HttpClient client(backend.Port());
	const std::string login = Document{{"CustomId", "usual" + std::string(32, '.')}}.dump();
	while (client.Ask("POST", "/v1/ostrane/call/LoginWithCustomID", "", login).Status != 200)
	{
	}
	return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void RequestCosts(benchmark::State& inState)
{
	sqlite3_auto_extension(reinterpret_cast<void (*)()>(KeepDatabase));
	const std::string folder = NewServiceFolder();
	PlayerId rich = 0;
	PlayerId usual = 0;
	{
		TestBackend backend(folder);
		rich = Play(backend, true);
		usual = Play(backend, false);
	}
	AddAccounts(folder, rich, FIRST_COPY, CALLERS);
	AddAccounts(folder, usual, FIRST_COPY + CALLERS, static_cast<int>(inState.range(0)) - CALLERS);
	const std::vector<Question> questions = AllQuestions();
	std::vector<Caller> callers;
	std::vector<Row> rows;
	{
		TestBackend backend(folder);
		callers = MeetFriends(backend.Service());
		StartEvening(backend.Service(), callers);
		for (std::size_t i = 0; i < questions.size(); ++i)
		{
			rows.push_back(Measure(backend.Service(), questions[i], std::span(callers).subspan(i * TIMES, TIMES)));
		}
	}
	const double login = rows.front().Milliseconds;
	const auto isCheaper = [](const Row& inA, const Row& inB) { return inA.Milliseconds < inB.Milliseconds; };
	// Requests with a reason can't be sent as often, so they rank last.
	const auto isLess = [&](const Row& inA, const Row& inB) {
		return ReasonOf(inB) == nullptr && (ReasonOf(inA) != nullptr || isCheaper(inA, inB));
	};
	const auto dearest = std::max_element(rows.begin(), rows.end(), isLess) - rows.begin();
	const Question& worst = questions[static_cast<std::size_t>(dearest)];
	std::sort(rows.rbegin(), rows.rend(), isCheaper);
	bool isWell = true;
	for (const Row& row : rows)
	{
		const std::string verdict = Judge(row, login);
		isWell = isWell && !verdict.starts_with("FAULT");
		std::printf("%-40s %9.3f ms %9ld steps  %s\n", row.Name.c_str(), row.Milliseconds, row.Steps, verdict.c_str());
	}
	std::printf("A login takes %.2f s beside %d times %s\n",
	            LoginBeside(folder, worst, std::span(callers).last(IN_A_FLOOD)), IN_A_FLOOD, worst.Name.c_str());
	if (!isWell)
	{
		std::exit(1);
	}
	for (auto _ : inState)
	{
	}
}

BENCHMARK(RequestCosts)->Arg(500'000)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
