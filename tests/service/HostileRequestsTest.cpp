/*
 * Drives the backend with seeded random requests and checks that it reports no internal error,
 * logs no error and leaves an uninvolved account as it was. Three logged-in players supply the
 * tickets, and scalar members of JSON responses go into a pool by name, from which later requests
 * are built, so that ids the backend has just made up come back to it. Requests come in stretches;
 * after each one the clock moves on and the players log in again. The choices come from one seeded
 * source.
 */
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Storage.h"
#include "game/defs/match/TicketProof.h"
#include "service/Dispatcher.h"
#include "service/calls/Call.h"
#include "service/functions/Function.h"
#include "tests/support/FuzzIterations.h"
#include "tests/support/TestBackend.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <map>

// Fuzz test of the backend's API: random requests by players, servers and unauthenticated clients, with members that
// fit, that belong to another account, or that make no sense. Values from the responses are used in later requests.

using service::Document;

namespace
{

constexpr int OUR_FAULT = 500;
constexpr int REQUESTS_OF_A_ROUND = 1000;
// A round of 1000 requests has 8 stretches of this length, which alternate between players only
// and players mixed with servers.
constexpr int REQUESTS_BETWEEN_LOOKS = 125;

// All members that any request reads, each with the name of the response member whose values fit.
constexpr std::pair<const char*, const char*> MEMBERS[] = {
    {"PlayFabId", "PlayFabId"},
    {"PlayerId", "PlayFabId"},
    {"PlayfabId", "PlayFabId"},
    {"FriendId", "PlayFabId"},
    {"ToDeleteUser", "PlayFabId"},
    {"ToDeleteKey", "PlayFabId"},
    {"FriendName", "DisplayName"},
    {"UserName", "DisplayName"},
    {"Name", "DisplayName"},
    {"DisplayName", "DisplayName"},
    {"LobbyId", "LobbyId"},
    {"Ticket", "Ticket"},
    {"PrelobbyId", "Party"},
    {"GameId", "Party"},
    {"SharedGroupId", "Party"},
    {"ItemId", "ItemId"},
    {"StoreId", "StoreId"},
    {"VirtualCurrency", "VirtualCurrency"},
    {"Price", "Price"},
    {"SlotID", "Index"},
    {"Index", "Index"},
    {"SafeId", "Index"},
    {"SafeType", "SafeType"},
    {"SafeLeague", "SafeType"},
    {"reward", "Index"},
    {"Category", "Category"},
    {"GameMode", "GameMode"},
    {"Map", "Map"},
    {"MapRepeatIndex", "Index"},
    {"IsNextInLine", "Index"},
    {"Build", "Build"},
    {"BuildVersion", "Build"},
    {"Region", "Region"},
    {"Team", "Team"},
    {"ServerIPv4", "ServerIPv4"},
    {"ServerIPv6", "ServerIPv4"},
    {"ServerPort", "Port"},
    {"StatisticName", "StatisticName"},
    {"Version", "Version"},
    {"StartPosition", "Index"},
    {"MaxResultsCount", "Version"},
    {"Count", "Version"},
    {"CatalogVersion", "CatalogVersion"},
    {"Key", "Key"},
    {"ImageUrl", "Version"},
    {"EventName", "StatisticName"},
    {"CustomId", "CustomId"},
    {"AndroidDeviceId", "CustomId"},
    {"DeviceId", "CustomId"},
    {"Won", "Flag"},
    {"SpendGold", "Flag"},
    {"HasRanked", "Flag"},
    {"CreateAccount", "Flag"},
    {"ForceLink", "Flag"},
    {"GetUserInventory", "Flag"},
    {"GetUserReadOnlyData", "Flag"},
    {"GetPlayerStatistics", "Flag"},
    {"GetPlayerProfile", "Flag"},
    {"GetTitleData", "Flag"},
    // Objects and lists, made of the members above.
    {"Slots", "[]"},
    {"Keys", "[]"},
    {"UserReadOnlyDataKeys", "[]"},
    {"Extra", "{}"},
    {"Data", "{}"},
    {"Body", "{}"},
    {"Stats", "{}"},
    {"PlayerData", "{}"},
    {"InfoRequestParameters", "{}"},
};

// Rest is the part after the common prefix in the table of DrawPath, but the whole path in what
// DrawPath returns.
struct Path
{
	const char* Method;
	std::string Rest;
};

// Some drawn texts are not valid UTF-8, for which dump throws by default. The replace handler
// writes a substitute character instead, so the request can still be sent.
std::string AsText(const Document& inValue)
{
	return inValue.dump(-1, ' ', false, Document::error_handler_t::replace);
}

// Ask draws a path, then a body that suits it, sends both and passes the response to Learn.
// DrawMember reads what Learn stored, so the requests get further into the backend as a round goes
// on. Pass has to be called between stretches, as it commits the data and renews the tickets.
class RequestFuzzer
{
public:
	// Seeds the pool with values that fit, since the first requests have no responses to draw
	// from. LobbyId and Ticket are not seeded: they are nonsense until a response contains one.
	RequestFuzzer(TestBackend& outBackend, std::uint64_t inSeed) : m_Backend(outBackend), m_Random(inSeed)
	{
		for (const char* device : {"anna", "boris", "carla"})
		{
			m_Players.push_back(m_Backend.Login(device));
			Learn({{"PlayFabId", m_Players.back().Id}, {"CustomId", device + std::string(32, '.')}});
			m_Backend.Call(m_Players.back(), "UpdateUserTitleDisplayName", {{"DisplayName", device}});
			Learn({{"DisplayName", device}});
			m_Backend.Change(m_Players.back(), [](service::Account& outAccount) { outAccount.Earn(100000, 100000); });
		}
		Learn({{"StoreId", "CashShop"}, {"VirtualCurrency", "GO"}, {"Price", 60}, {"SafeType", "1"}});
		Learn({{"ItemId", "Cash1000"}, {"Category", "Casual"}, {"GameMode", "CASUAL_RANDOM"}, {"Map", "HarborBank"}});
		Learn({{"GameMode", "Random"}, {"GameMode", "EasyQuickMatch"}, {"Build", "104"}, {"Region", "EUWest"}});
		Learn(
		    {{"Team", "A"}, {"ServerIPv4", "127.0.0.1"}, {"Port", 7777}, {"Version", 3}, {"CatalogVersion", "Tokens"}});
		Learn({{"Key", "News-4.csv"}, {"StoreId", "NormalSafes"}, {"Category", "Ranked"}, {"SafeType", "0"}});
		for (int i = 0; i < 5; ++i)
		{
			// Party alternates between two forms of seven digits: i = 0 gives "0123450", i = 1
			// gives "1000001", i = 2 gives "0123452".
			Learn({{"Index", i},
			       {"Flag", i % 2 == 0},
			       {"Party", std::to_string(i % 2 * 1000000 + i).insert(0, i % 2 == 0 ? "012345" : "")}});
		}
	}

	// Sends one random request and checks the response.
	void Ask(bool inMayBeServer)
	{
		const auto [method, path] = DrawPath();
		std::string body = method == std::string("GET") ? "" : AsText(DrawBody(path));
		// One body in ten gets up to 7 random bytes, which mostly breaks the JSON itself rather
		// than its values. The check for an empty body comes first because Below(0) would have no
		// valid position to return.
		for (int damages = IsRare(10) ? Below(8) : 0; damages > 0 && !body.empty(); --damages)
		{
			body[static_cast<std::size_t>(Below(static_cast<int>(body.size())))] = static_cast<char>(Below(256));
		}
		// One request in ten carries a text that no login returned, which covers clients without a
		// valid ticket.
		const std::string ticket = IsRare(10) ? DrawText() : m_Players[static_cast<std::size_t>(Below(3))].Ticket;
		const bool isServer = inMayBeServer && IsRare(3);
		// There are just twenty different ids, so within a stretch the same id is likely to arrive
		// again with another path and body.
		const std::string id = IsRare(5) ? std::to_string(Below(20)) : "";
		const std::string host = IsRare(20) ? DrawText() : "127.0.0.1:8080";
		const bool isCall = path.find("/call/") != std::string::npos;
		// Both authentication headers are present, but one is empty. The lookup below returns an
		// empty view for a missing header too, so the backend can't tell the two apart. The views
		// point into this map, which therefore has to outlive HandleRequest.
		const std::map<std::string_view, std::string> headers = {
		    {"X-Authentication-Client", isServer ? "" : ticket},
		    {"X-Authentication-Server", !isServer ? ""
		                                : isCall  ? TestBackend::TITLE_KEY
		                                          : TestBackend::MATCHMAKING_KEY},
		    {"X-Request-Id", id},
		    {"Host", host}};
		const service::HttpResponse response = service::HandleRequest(
		    m_Backend.Service(), {method, path, body, [&](const char* inName) -> std::string_view {
			                          const auto header = headers.find(inName);
			                          return header != headers.end() ? header->second : std::string_view();
		                          }});
		// A response may have no body. The empty text then fails to parse, and nothing is learnt
		// from it.
		const std::string text = response.Body != nullptr ? *response.Body : "";
		// Refusals such as a 4xx status are fine here. The message holds the whole request, so
		// that a failure can be understood without running the round again.
		EXPECT_NE(response.Status, OUR_FAULT) << method << " " << path << " " << body << " -> " << text;
		m_Answered += response.Status == 200 ? 1 : 0;
		// With exceptions turned off, a body that isn't JSON gives a discarded value instead of
		// ending the test. Error responses that are JSON are learnt from as well.
		const Document learnt = Document::parse(text, nullptr, false);
		if (!learnt.is_discarded())
		{
			Learn(learnt);
		}
	}

	// One iteration of the backend's loop, and some time.
	void Pass()
	{
		EXPECT_TRUE(m_Backend.Service().Data.CommitTransaction());
		// Usually moves the clock by less than a minute, but one time in five by 0, 1 or 2 whole
		// days, so that things which expire or reset by day are reached within a round.
		m_Backend.Pass(IsRare(5) ? Below(3) * service::DAY : Below(60) * service::SECOND);
		m_Backend.Service().Matches.Tick();
		m_Backend.Service().Data.EndRequest(true);
		for (std::size_t i = 0; i < m_Players.size(); ++i)
		{
			// Players who were away for a week must log in again. Their device may belong to another account by now.
			const std::string device = i == 0 ? "anna" : i == 1 ? "boris" : "carla";
			// Replaces the whole player, not just the ticket, because the id may have changed
			// along with the account.
			m_Players[i] = m_Backend.Login(device);
		}
	}

	int Answered() const { return m_Answered; }

private:
	// The end is excluded: callers use the result as an index into inEnd elements, so Below(3)
	// must give 0, 1 or 2. For such use inEnd has to be at least 1.
	int Below(int inEnd) { return m_Random.Range(0, inEnd); }
	// True once in inOneIn draws on average, so IsRare(2) is an even chance and IsRare(20) is 5
	// percent.
	bool IsRare(int inOneIn) { return Below(inOneIn) == 0; }
	// Returns a copy, which matters because DrawNonsense passes a temporary list, and because the
	// pool may change later. The list must not be empty.
	template <class List>
	auto Any(const List& inList)
	{
		return inList[static_cast<std::size_t>(Below(static_cast<int>(std::size(inList))))];
	}

	// Walks nested objects and lists and stores each scalar under its own member name, whatever
	// surrounds it: {"Lobbies": [{"LobbyId": "x"}]} adds "x" to LobbyId. Scalars directly in a
	// list have no name and are dropped.
	void Learn(const Document& inAnswer)
	{
		constexpr std::size_t MOST = 24;
		for (const auto& [key, value] : inAnswer.items())
		{
			if (value.is_structured())
			{
				Learn(value);
			}
			else if (inAnswer.is_object() && key != "SessionTicket")
			{
				std::vector<Document>& known = m_Known[key];
				// A full list stays at 24 values and a random one is overwritten, so new values
				// get in while some old ones survive. The cast to void gives both branches the
				// same type, as push_back returns nothing.
				known.size() < MOST ? known.push_back(value)
				                    : void(known[static_cast<std::size_t>(Below(static_cast<int>(MOST)))] = value);
			}
		}
	}

	Path DrawPath()
	{
		const std::string lobby = AsText(DrawMember("LobbyId"));
		// A string is dumped with its quotes, which don't belong in a path: "abc" in quotes
		// becomes abc. Values of up to two characters, such as -1, stay as they are.
		const std::string id = lobby.size() > 2 ? lobby.substr(1, lobby.size() - 2) : lobby;
		// Built anew for each request, as the ids and texts in it are random.
		const std::vector<Path> paths = {{"GET", "matchmaking"},
		                                 {"PUT", "matchmaking"},
		                                 {"DELETE", "matchmaking"},
		                                 {"POST", "matchmaking/redeem_ticket"},
		                                 {"POST", "lobby"},
		                                 {"GET", "lobby/" + id},
		                                 {"DELETE", "lobby/" + id},
		                                 {"PUT", "rematch/" + id},
		                                 {"POST", "prelobby"},
		                                 {"GET", "region"},
		                                 {"GET", "content/" + DrawText()},
		                                 {"POST", DrawText()}};
		// Taken from the backend's own list, so a newly added call is covered without a change
		// here.
		static const std::vector<std::string> calls = [] {
			std::vector<std::string> names;
			for (const service::Call& call : service::AllCalls())
			{
				names.push_back(call.Name);
			}
			return names;
		}();
		// The cases set the weights: of 20 draws, one each goes to the first three, 4 to the table
		// above, 5 to a random call and the remaining 8 to ExecuteCloudScript, behind which the
		// functions are.
		switch (Below(20))
		{
		case 0:
			return {"POST", "/origin"};
		case 1:
			return {"GET", "/v1/build/" + DrawText()};
		case 2:
			return {"POST", DrawText()};
		case 3:
		case 4:
		case 5:
		case 6:
		{
			const Path path = Any(paths);
			return {path.Method, "/v1/ostrane/" + path.Rest};
		}
		case 7:
		case 8:
		case 9:
		case 10:
		case 11:
			return {"POST", "/v1/ostrane/call/" + Any(calls)};
		default:
			return {"POST", "/v1/ostrane/call/ExecuteCloudScript"};
		}
	}

	// The shape depends on the path. ExecuteCloudScript gets a function name and a parameter,
	// while other paths get the drawn members at the top level.
	Document DrawBody(const std::string& inPath)
	{
		static const std::vector<std::string> functions = [] {
			std::vector<std::string> names;
			for (const service::Function& function : service::AllFunctions())
			{
				names.push_back(function.Name);
			}
			return names;
		}();
		Document body = DrawObject(2);
		// Only a string can be turned into a proof, as get would throw for another type. Nonsense
		// of other types is sent unchanged.
		if (const auto ticket = body.find("Ticket"); inPath.ends_with("redeem_ticket") && ticket != body.end())
		{
			// A valid proof can't be guessed.
			*ticket = ticket->is_string()
			              ? Document(TicketProof::WithChannel(TicketProof::Make(ticket->get<std::string>(), "1"), "1"))
			              : *ticket;
		}
		if (!inPath.ends_with("ExecuteCloudScript"))
		{
			return body;
		}
		const std::string function = Any(functions);
		// Random members would hardly ever form a valid set of loadouts. Three times in four this
		// takes a player's real ones and spoils a single value, so that the checks deep inside are
		// reached. It relies on the backend returning a non-empty list of non-empty objects. The
		// player is drawn separately from the ticket in Ask, so the loadouts may be someone
		// else's.
		if (function == "SaveLoadouts" && !IsRare(4))
		{
			const auto player = Any(m_Players);
			Document builds = m_Backend.Run(player, "GetPlayerLoadoutsClient", {});
			Document& build = builds.at(static_cast<std::size_t>(Below(static_cast<int>(builds.size()))));
			std::next(build.begin(), Below(static_cast<int>(build.size()))).value() = DrawNonsense();
			body = AsText(builds);
		}
		else if (function == "PurchaseDailyOffer")
		{
			// The parameter is a text of two numbers, from "0-0" to "2-5".
			body = std::to_string(Below(3)) + "-" + std::to_string(Below(6));
		}
		return {{"FunctionName", function}, {"FunctionParameter", IsRare(20) ? DrawNonsense() : body}};
	}

	// Contains most of the members that any request reads.
	Document DrawObject(int inDepth)
	{
		Document object = Document::object();
		for (const auto& [name, source] : MEMBERS)
		{
			// Each member is missing from one object in eight, so handlers also meet requests
			// without a member they read.
			if (!IsRare(8))
			{
				// A source that starts with a bracket or brace isn't a name in the pool but marks
				// a member that holds a list or an object.
				object[name] = source[0] == '[' || source[0] == '{' ? DrawContainer(source[0] == '[', inDepth)
				                                                    : DrawMember(source);
			}
		}
		return object;
	}

	Document DrawContainer(bool inIsList, int inDepth)
	{
		// Ends the recursion. A body starts at depth 2, its containers hold objects of depth 1,
		// those hold objects of depth 0, and in these each container is nonsense.
		if (inDepth == 0 || IsRare(10))
		{
			return DrawNonsense();
		}
		if (!inIsList)
		{
			// Half of the objects have just one member, with a value that is unlikely to fit.
			return IsRare(2) ? DrawObject(inDepth - 1) : Document{{Any(MEMBERS).first, DrawNonsense()}};
		}
		Document list = Document::array();
		for (int i = Below(4); i > 0; --i)
		{
			// Objects in lists get depth 0 whatever the current depth is, which keeps bodies from
			// growing too large. A list has 0 to 3 elements.
			list.push_back(IsRare(2) ? DrawObject(0) : DrawNonsense());
		}
		return list;
	}

	Document DrawMember(const std::string& inSource)
	{
		const std::vector<Document>& known = m_Known[inSource];
		// Even with known values, one draw in 15 is nonsense, so a request that otherwise fits can
		// have a single wrong member.
		return known.empty() || IsRare(15) ? DrawNonsense() : Any(known);
	}

	// Draws values of each JSON type, many at the edge of what a number type holds. Three draws in
	// twelve are texts.
	Document DrawNonsense()
	{
		switch (Below(12))
		{
		case 0:
			return {};
		case 1:
			return IsRare(2);
		case 2:
			return -1;
		case 3:
			// The last value needs more than 32 bits: cut down to 32, it would turn into 0 and
			// look valid.
			return Any(std::vector<std::int64_t>{INT32_MAX, INT32_MIN, INT64_MAX, INT64_MIN, 1LL << 32});
		case 4:
			// The largest unsigned 64-bit number, which doesn't fit a signed one.
			return std::uint64_t(-1);
		case 5:
			return 1e300;
		case 6:
			return 0.5;
		case 7:
			return Document::array({Document::object(), 1});
		case 8:
			return Document::object();
		default:
			return DrawText();
		}
	}

	// Also used for paths, tickets and the host, where the bytes are sent raw instead of being
	// replaced by AsText. Half of the texts are plain numbers from 0 to 999, which may pass as an
	// index or a price.
	std::string DrawText()
	{
		// The zero byte and the long text need explicit lengths. A literal with just a zero byte
		// would become an empty string.
		static const std::vector<std::string> texts = {"",
		                                               "'; DROP TABLE players; --",
		                                               "../../etc/passwd",
		                                               "%n%s",
		                                               std::string(1, '\0'),
		                                               "\xff\xfe",
		                                               "\xd0\x91\xd0\xbe\xd1\x80\xd1\x8f",
		                                               "-1",
		                                               "99999999999999999999",
		                                               "FFFFFFFFFFFFFFFF",
		                                               "[[[[",
		                                               "{\"a\":",
		                                               std::string(5000, 'x'),
		                                               "\n\r\t"};
		return IsRare(2) ? Any(texts) : std::to_string(Below(1000));
	}

	// Not owned: the backend must outlive the fuzzer.
	TestBackend& m_Backend;
	engine::RandomSource m_Random;
	// In the order anna, boris, carla, which Pass relies on when it logs them in by index.
	std::vector<TestBackend::Player> m_Players;
	// Up to 24 values for each member name seen in a response or seeded by the constructor.
	std::map<std::string, std::vector<Document>> m_Known;
	int m_Answered = 0;
};

} // namespace

TEST(HostileRequestsTest, RandomRequestsHarmNeitherTheBackendNorOtherAccounts)
{
	std::string errors;
	// The sink refers to the local variable above, so it has to be removed before the test ends.
	engine::Log::SetSink([&](engine::LogLevel inLevel, std::string_view inText) {
		errors += inLevel == engine::LogLevel::Error ? std::string(inText) + "\n" : "";
	});
	for (FuzzIterations iterations; iterations.Next() && !HasFailure();)
	{
		const std::string folder = engine::Storage::Folder() + "/hostile";
		// Each round starts with an empty folder, so its outcome doesn't depend on accounts left
		// by the round before.
		std::filesystem::remove_all(folder);
		TestBackend backend(folder);
		RequestFuzzer fuzzer(backend, iterations.Seed());
		for (int i = 0; i < REQUESTS_OF_A_ROUND && !HasFailure(); i += REQUESTS_BETWEEN_LOOKS)
		{
			// Servers may give the bystander something, but players must not affect them.
			const bool isAmongPlayers = i / REQUESTS_BETWEEN_LOOKS % 2 == 0;
			const TestBackend::Player bystander = backend.Login("bystander");
			// Loaded after the login, so that changes made by the login itself don't count as a
			// difference.
			const Document before = backend.Load(bystander);
			for (int j = 0; j < REQUESTS_BETWEEN_LOOKS; ++j)
			{
				fuzzer.Ask(!isAmongPlayers);
			}
			if (isAmongPlayers)
			{
				EXPECT_EQ(backend.Load(bystander), before);
			}
			fuzzer.Pass();
			// An error in the log fails the test even if each response looked fine. Checked after
			// Pass, so that errors from the commit and the matchmaking tick are included.
			EXPECT_EQ(errors, "");
		}
		// Otherwise the random requests no longer reach the actual functions.
		EXPECT_GT(fuzzer.Answered(), REQUESTS_OF_A_ROUND / 4);
	}
	engine::Log::SetSink({});
}
