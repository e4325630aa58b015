#include "service/matchmaking/Routes.h"

#include "game/defs/match/NetHashLoader.h"
#include "game/defs/match/TicketProof.h"
#include "service/Backend.h"
#include "service/Secrets.h"
#include "service/calls/Errors.h"

#include <nlohmann/json.hpp>

#include <arpa/inet.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <map>

namespace service
{

struct RouteRequest
{
	Backend& Service;
	std::string_view Title;
	std::string_view Rest; // argument behind the route's name
	const HttpRequest& Http;

	PlayerId Player() const
	{
		const PlayerId player = Service.ActiveSessions.Find(Http.Header("X-Authentication-Client"), Clock::Now());
		if (player == 0)
		{
			throw ApiError(ErrorCode::NotLoggedIn, "the caller is not logged in");
		}
		return player;
	}

	void RequireServer() const
	{
		if (!Secrets::ConstantTimeEquals(Http.Header("X-Authentication-Server"), Service.Keys.Matchmaking))
		{
			throw ApiError(ErrorCode::Forbidden, "the caller is not a registered match server");
		}
	}

	Document Body() const
	{
		Document body = ParseUntrusted(Http.Body);
		if (!body.is_object())
		{
			throw ApiError(ErrorCode::BadRequest, "the request is not a JSON object");
		}
		return body;
	}
};

namespace
{

HttpResponse WithText(const std::string& inText, const char* inType)
{
	return {200, std::make_shared<const std::string>(inText), inType};
}

HttpResponse WithJson(const Document& inBody)
{
	return WithText(inBody.dump(), "application/json");
}

HttpResponse Plain(int inStatus)
{
	return {inStatus, nullptr};
}

std::string TextIn(const Document& inBody, const char* inKey)
{
	const auto found = inBody.find(inKey);
	return found != inBody.end() && found->is_string() ? found->get<std::string>() : "";
}

int NumberIn(const Document& inBody, const char* inKey)
{
	const auto found = inBody.find(inKey);
	return found != inBody.end() && found->is_number_integer() ? found->get<int>() : 0;
}

// --- For match servers ---

HttpResponse RegisterLobby(const RouteRequest& inRequest)
{
	inRequest.RequireServer();
	const Document body = inRequest.Body();
	Lobby lobby;
	lobby.Title = inRequest.Title;
	lobby.Build = TextIn(body, "Build");
	lobby.Region = TextIn(body, "Region");
	lobby.NetHash = inRequest.Http.Header(NetHashLoader::Header);
	lobby.OwnMode = TextIn(body, "GameMode");
	lobby.IPv4 = TextIn(body, "ServerIPv4");
	lobby.IPv6 = TextIn(body, "ServerIPv6");
	lobby.Port = NumberIn(body, "ServerPort");
	in_addr address{};
	const bool isValid =
	    inet_pton(AF_INET, lobby.IPv4.c_str(), &address) == 1 && lobby.Port > 0 && lobby.Port <= 0xFFFF;
	if (!isValid)
	{
		throw ApiError(ErrorCode::BadRequest, "a server needs an IPv4 address and a port");
	}
	return WithJson({{"LobbyId", inRequest.Service.Matches.Register(std::move(lobby)).Id}});
}

HttpResponse GetLobby(const RouteRequest& inRequest)
{
	inRequest.RequireServer();
	const Lobby* lobby = inRequest.Service.Matches.Heartbeat(std::string(inRequest.Rest));
	if (lobby == nullptr || lobby->Title != inRequest.Title)
	{
		throw ApiError(ErrorCode::NotFound, "unknown or closed lobby");
	}
	Document players = Document::array();
	for (const Seat& seat : lobby->Seats)
	{
		players.push_back(PlayerIdText(seat.Player));
	}
	return WithJson({{"LobbyId", lobby->Id}, {"GameMode", lobby->GameMode}, {"Players", players}, {"IsOpen", true}});
}

HttpResponse CloseLobby(const RouteRequest& inRequest)
{
	inRequest.RequireServer();
	Lobby* lobby = inRequest.Service.Matches.Find(std::string(inRequest.Rest));
	if (lobby == nullptr)
	{
		throw ApiError(ErrorCode::NotFound, "unknown lobby");
	}
	inRequest.Service.Matches.Close(*lobby);
	return Plain(204);
}

Document ExtraOf(const Lobby& inLobby)
{
	return inLobby.Extra ? Document{{"IsNextInLine", inLobby.Extra->IsNextInLine},
	                                {"Map", inLobby.Extra->Map},
	                                {"MapRepeatIndex", inLobby.Extra->MapRepeatIndex}}
	                     : Document();
}

HttpResponse RedeemTicket(const RouteRequest& inRequest)
{
	inRequest.RequireServer();
	const Document body = inRequest.Body();
	Lobby* lobby = inRequest.Service.Matches.Find(TextIn(body, "LobbyId"));
	const PlayerId player = PlayerIdFromText(TextIn(body, "PlayerId"));
	Seat* seat = lobby != nullptr ? lobby->FindSeat(player) : nullptr;
	if (seat == nullptr || !TicketProof::Verify(seat->Ticket, TextIn(body, "Ticket")) ||
	    !inRequest.Service.Matches.Redeem(*lobby, *seat))
	{
		return WithJson({{"TicketIsValid", false}});
	}
	return WithJson({{"TicketIsValid", true},
	                 {"Player", {{"PlayerId", PlayerIdText(player)}, {"Team", std::string(1, seat->Team)}}},
	                 {"Lobby", {{"Extra", ExtraOf(*lobby)}, {"GameMode", lobby->GameMode}}}});
}

// Replaces an easy mode by the next one if all these players have had their easy matches, which their clients may not
// know yet.
std::string ModeFor(const RequestContext& inContext, const std::string& inMode, const std::vector<PlayerId>& inChoosing)
{
	const MatchMode* mode = inContext.GameContent.FindMode(inMode);
	const bool areAllDone = std::all_of(inChoosing.begin(), inChoosing.end(), [&](PlayerId inPlayer) {
		return Account(inContext, inPlayer).Number("EasyQuickMatchesCount") >= inContext.GameContent.EasyMatches;
	});
	return mode != nullptr && mode->IsEasy && areAllDone ? mode->Next : inMode;
}

HttpResponse PutRematch(const RouteRequest& inRequest)
{
	inRequest.RequireServer();
	const Document body = inRequest.Body();
	Lobby* lobby = inRequest.Service.Matches.Find(std::string(inRequest.Rest));
	const auto slots = body.find("Slots");
	if (lobby == nullptr || slots == body.end() || !slots->is_array())
	{
		throw ApiError(ErrorCode::NotFound, "unknown lobby, or no list of slots");
	}
	const std::string mode = TextIn(body, "GameMode");
	const RequestContext context = inRequest.Service.CreateContext();
	if (context.GameContent.FindMode(mode) == nullptr)
	{
		throw ApiError(ErrorCode::BadRequest, "unknown mode");
	}
	std::map<PlayerId, char> teams;
	std::vector<PlayerId> players;
	for (const Document& slot : *slots)
	{
		const Seat* seat = slot.is_object() ? lobby->FindSeat(PlayerIdFromText(TextIn(slot, "PlayerId"))) : nullptr;
		if (seat != nullptr)
		{
			const std::string team = TextIn(slot, "Team");
			teams[seat->Player] = team == "A" || team == "B" ? team.front() : seat->Team;
			players.push_back(seat->Player);
		}
	}
	std::optional<MapRotation> extra;
	if (const auto given = body.find("Extra"); given != body.end() && given->is_object())
	{
		extra =
		    MapRotation{TextIn(*given, "Map"), NumberIn(*given, "MapRepeatIndex"), NumberIn(*given, "IsNextInLine")};
	}
	inRequest.Service.Matches.Rematch(*lobby, teams, ModeFor(context, mode, players), extra);
	return WithJson({{"Status", "Waiting"}});
}

// --- For players ---

// Returns the caller, and the listed players who are still in the party that the caller leads. During a search, the
// other members follow. Returns an empty list if the caller names others without leading a party.
std::vector<PlayerId> PlayersOf(const RouteRequest& inRequest, const Document& inBody, PlayerId inCaller)
{
	std::vector<PlayerId> players = {inCaller};
	const auto slots = inBody.find("Slots");
	if (slots == inBody.end() || !slots->is_array())
	{
		return players;
	}
	const Party* party = inRequest.Service.OpenParties.Of(inCaller);
	const bool isLeader = party != nullptr && party->Leader() == inCaller;
	const auto add = [&players](PlayerId inPlayer) {
		if (std::find(players.begin(), players.end(), inPlayer) == players.end())
		{
			players.push_back(inPlayer);
		}
	};
	for (const Document& slot : *slots)
	{
		const PlayerId player = slot.is_object() ? PlayerIdFromText(TextIn(slot, "PlayerId")) : 0;
		if (player != inCaller && !isLeader)
		{
			return {};
		}
		if (party != nullptr && party->Has(player))
		{
			add(player);
		}
	}
	// Friends may have joined since the leader's client last read the party. During the search, no one else can.
	if (isLeader && party->IsSearching && party->Match.empty())
	{
		for (const Party::Member& member : party->Members)
		{
			add(member.Player);
		}
	}
	return players;
}

// Returns the network protocol of the caller's server. If any member of the party has updated the game, this is the
// current one, so that the server tells the others to update.
std::string NetHashFor(const RouteRequest& inRequest, PlayerId inCaller)
{
	const std::string current = NetHashLoader::LoadHashFromResource();
	const Party* party = inRequest.Service.OpenParties.Of(inCaller);
	const bool isAnyCurrent =
	    party != nullptr && std::ranges::find(party->Members, current, &Party::Member::NetHash) != party->Members.end();
	return isAnyCurrent ? current : std::string(inRequest.Http.Header(NetHashLoader::Header));
}

bool IsUnlocked(const RequestContext& inContext, const MatchMode& inMode, PlayerId inPlayer)
{
	return inMode.Kind != MatchKind::Ranked || Account(inContext, inPlayer).Statistic("VictoriesGlobalCounter") >=
	                                               inContext.GameContent.RankedUnlockVictories;
}

HttpResponse PutMatchmaking(const RouteRequest& inRequest)
{
	const PlayerId caller = inRequest.Player();
	const Document body = inRequest.Body();
	const RequestContext context = inRequest.Service.CreateContext();
	// Experienced players can join the easy matches of their friends, but not choose them.
	const std::string modeName = ModeFor(context, TextIn(body, "GameMode"), {caller});
	const MatchMode* mode = context.GameContent.FindMode(modeName, inRequest.Title);
	const std::vector<PlayerId> players = PlayersOf(inRequest, body, caller);
	const std::string build = TextIn(body, "Build");
	const std::string region = TextIn(body, "Region");
	const std::string netHash = NetHashFor(inRequest, caller);
	// Limited, because they are stored while the player waits, and one person can have thousands of accounts.
	constexpr std::size_t MAX_NAME_LENGTH = 256;
	// Unlike the body, headers can contain bytes that aren't UTF-8. These can't be stored as JSON.
	const bool isNetHash = netHash.size() <= MAX_NAME_LENGTH && std::all_of(netHash.begin(), netHash.end(), isascii);
	const bool isAllowed = mode != nullptr && !players.empty() && build.size() <= MAX_NAME_LENGTH &&
	                       region.size() <= MAX_NAME_LENGTH && isNetHash &&
	                       static_cast<int>(players.size()) <= mode->SeatsPerSide &&
	                       std::all_of(players.begin(), players.end(),
	                                   [&](PlayerId inPlayer) { return IsUnlocked(context, *mode, inPlayer); });
	if (!isAllowed)
	{
		return Plain(409);
	}
	const bool isAnyNew = std::any_of(players.begin(), players.end(), [&](PlayerId inPlayer) {
		return Account(context, inPlayer).Number("EasyQuickMatchesCount") == 0;
	});
	inRequest.Service.Matches.Search({players, std::string(inRequest.Title), build, region, modeName,
	                                  isAnyNew ? inRequest.Http.ClientAddress : "", netHash});
	return WithJson({{"Status", "Waiting"}});
}

HttpResponse GetMatchmaking(const RouteRequest& inRequest)
{
	const PlayerId player = inRequest.Player();
	Matchmaker& matches = inRequest.Service.Matches;
	const auto [match, seat] = matches.Poll(player);
	if (match == nullptr)
	{
		// With a 200, clients without a request would wait for ever.
		return Plain(matches.IsWaiting(player) ? 200 : 404);
	}
	Document players = Document::array();
	for (const Seat& other : match->Seats)
	{
		players.push_back(PlayerIdText(other.Player));
	}
	return WithJson({{"LobbyId", match->Id},
	                 {"Build", match->Build},
	                 {"GameMode", match->GameMode},
	                 {"Region", match->Region},
	                 {"ServerHost", match->IPv4},
	                 {"ServerIPv4", match->IPv4},
	                 {"ServerIPv6", match->IPv6},
	                 {"ServerPort", std::to_string(match->Port)},
	                 {"Players", players},
	                 {"Ticket", seat->Ticket},
	                 {"RunTime", (Clock::Now() - match->Registered) / SECOND}});
}

HttpResponse DeleteMatchmaking(const RouteRequest& inRequest)
{
	inRequest.Service.Matches.Cancel(inRequest.Player());
	return Plain(204);
}

HttpResponse PostPrelobby(const RouteRequest& inRequest)
{
	return WithJson({{"Id", inRequest.Service.OpenParties.GiveCode(inRequest.Player())}});
}

HttpResponse GetRegion(const RouteRequest& inRequest)
{
	return WithText(inRequest.Service.GameContent.Region, "text/plain");
}

HttpResponse GetContent(const RouteRequest& inRequest)
{
	const Content::Text text = inRequest.Service.GameContent.Table(std::string(inRequest.Rest));
	if (text == nullptr)
	{
		throw ApiError(ErrorCode::NotFound, "unknown content table");
	}
	return {200, text, "text/csv; charset=utf-8"};
}

constexpr HttpRoute ROUTES[] = {
    {"GET", "matchmaking", false, GetMatchmaking},
    {"PUT", "matchmaking", false, PutMatchmaking},
    {"DELETE", "matchmaking", false, DeleteMatchmaking},
    {"POST", "matchmaking/redeem_ticket", false, RedeemTicket},
    {"POST", "lobby", false, RegisterLobby},
    {"GET", "lobby/", true, GetLobby},
    {"DELETE", "lobby/", true, CloseLobby},
    {"PUT", "rematch/", true, PutRematch},
    {"POST", "prelobby", false, PostPrelobby},
    {"GET", "region", false, GetRegion},
    {"GET", "content/", true, GetContent},
};

constexpr const char* BUILD_TOKEN = "HEIST_BUILDS_TOKEN";

} // namespace

std::span<const HttpRoute> AllRoutes()
{
	return ROUTES;
}

HttpResponse HandleRoute(Backend& inBackend, std::string_view inTitle, std::string_view inPath,
                         const HttpRequest& inRequest)
{
	for (const HttpRoute& row : ROUTES)
	{
		const std::string_view name = row.Name;
		if (inRequest.Method == row.Method && (row.HasRest ? inPath.starts_with(name) : inPath == name))
		{
			return row.Run({inBackend, inTitle, inPath.substr(name.size()), inRequest});
		}
	}
	throw ApiError(ErrorCode::NotFound, "not found");
}

HttpResponse HandleBuild(Backend& inBackend, std::string_view inBuild, const HttpRequest& inRequest)
{
	const char* token = std::getenv(BUILD_TOKEN);
	if (token != nullptr && !Secrets::ConstantTimeEquals(token, inRequest.Header("X-Authentication-Builds")))
	{
		throw ApiError(ErrorCode::Forbidden, "missing or wrong builds token");
	}
	const auto title = inBackend.GameContent.Builds.find(std::string(inBuild));
	if (title == inBackend.GameContent.Builds.end() || inRequest.Method != "GET")
	{
		throw ApiError(ErrorCode::NotFound, "unknown build ID");
	}
	return WithJson({{"Build", title->first}, {"PlayfabTitle", title->second}});
}

HttpResponse HandleOrigin(Backend& inBackend, const HttpRequest& inRequest)
{
	const RouteRequest request{inBackend, "", "", inRequest};
	const PlayerId player = request.Player();
	const Document body = request.Body();
	if (inRequest.Method != "POST" || TextIn(body, "PlayfabId") != PlayerIdText(player))
	{
		throw ApiError(ErrorCode::BadRequest, "players can only write their own record");
	}
	// Limited, because it is stored for good, and one person can have thousands of accounts.
	constexpr std::size_t MAX_RECORD_SIZE = 2048;
	const std::string record = body.dump();
	if (record.size() > MAX_RECORD_SIZE)
	{
		throw ApiError(ErrorCode::BadRequest, "the record is too long");
	}
	if (!inBackend.Events.HasDiskSpace())
	{
		throw ApiError(ErrorCode::StorageFailed, "the disk is nearly full"); // the client tries again another day
	}
	inBackend.Data.ExecuteUpdate("INSERT OR REPLACE INTO migrations (player, content) VALUES (?,?)", player, record);
	return WithJson(Document::object());
}

} // namespace service
