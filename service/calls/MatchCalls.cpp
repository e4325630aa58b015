#include "service/Backend.h"
#include "service/calls/Call.h"

#include <nlohmann/json.hpp>

namespace service
{

namespace
{

// Back into a match that the caller belongs to.
std::string Matchmake(const CallRequest& inRequest)
{
	const std::string id = inRequest.Text("LobbyId");
	for (const auto& [match, seat] : inRequest.Service.Matches.MatchesOf(inRequest.Player))
	{
		if (match->Id == id)
		{
			return Json{{"LobbyID", match->Id},
			            {"Ticket", seat->Ticket},
			            {"ServerIPV4Address", match->IPv4},
			            {"ServerIPV6Address", match->IPv6},
			            {"ServerPort", match->Port},
			            {"Status", "Complete"}}
			    .dump();
		}
	}
	return Json{{"LobbyID", id}, {"Status", "GameNotFound"}}.dump();
}

std::string GetCurrentGames(const CallRequest& inRequest)
{
	Json games = Json::array();
	std::size_t players = 0;
	const auto isWanted = [&](const char* inKey, const std::string& inValue) {
		const std::string wanted = inRequest.Text(inKey);
		return wanted.empty() || wanted == inValue;
	};
	for (const auto& [match, seat] : inRequest.Service.Matches.MatchesOf(inRequest.Player))
	{
		if (!isWanted("BuildVersion", match->Build) || !isWanted("GameMode", match->GameMode) ||
		    !isWanted("Region", match->Region))
		{
			continue;
		}
		players += match->Seats.size();
		games.push_back({{"LobbyID", match->Id},
		                 {"ServerIPV4Address", match->IPv4},
		                 {"ServerIPV6Address", match->IPv6},
		                 {"ServerPort", match->Port},
		                 {"GameMode", match->GameMode},
		                 {"Region", match->Region},
		                 {"BuildVersion", match->Build},
		                 {"RunTime", (inRequest.Now.Now - match->Registered) / SECOND},
		                 {"Tags", {{"Visible", "Yes"}}}});
	}
	return Json{{"GameCount", games.size()}, {"PlayerCount", players}, {"Games", games}}.dump();
}

constexpr Call MATCH_CALLS[] = {
    {"Matchmake", CallFor::Player, Matchmake},
    {"GetCurrentGames", CallFor::Player, GetCurrentGames},
};

} // namespace

std::span<const Call> MatchCalls()
{
	return MATCH_CALLS;
}

} // namespace service
