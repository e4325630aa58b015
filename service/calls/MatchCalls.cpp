#include "service/Backend.h"
#include "service/calls/Operations.h"

namespace service::calls
{

// Lets the player rejoin a match, or follow their friends into the next one.
Reply<MatchmakeResult> Matchmake(const CallContext& inCall, const MatchmakeRequest& inGiven)
{
	if (const auto [match, seat] = inCall.Service.Matches.FindRejoin(inCall.Player, inGiven.LobbyId); match != nullptr)
	{
		return MatchmakeResult{.LobbyID = match->Id,
		                       .Ticket = seat->Ticket,
		                       .ServerIPV4Address = match->IPv4,
		                       .ServerIPV6Address = match->IPv6,
		                       .ServerPort = match->Port,
		                       .Status = "Complete"};
	}
	MatchmakeResult none;
	none.LobbyID = inGiven.LobbyId;
	none.Status = "GameNotFound";
	return none;
}

Reply<CurrentGamesResult> GetCurrentGames(const CallContext& inCall, const CurrentGamesRequest& inGiven)
{
	const auto isWanted = [](const std::string& inWanted, const std::string& inValue) {
		return inWanted.empty() || inWanted == inValue;
	};
	CurrentGamesResult result;
	for (const auto& [match, seat] : inCall.Service.Matches.MatchesOf(inCall.Player))
	{
		if (!isWanted(inGiven.BuildVersion, match->Build) || !isWanted(inGiven.GameMode, match->GameMode) ||
		    !isWanted(inGiven.Region, match->Region))
		{
			continue;
		}
		result.PlayerCount += static_cast<int>(match->Seats.size());
		result.Games.push_back({.LobbyID = match->Id,
		                        .BuildVersion = match->Build,
		                        .GameMode = match->GameMode,
		                        .Region = match->Region,
		                        .ServerIPV4Address = match->IPv4,
		                        .ServerIPV6Address = match->IPv6,
		                        .ServerPort = match->Port,
		                        .Tags = {{"Visible", "Yes"}}});
	}
	result.GameCount = static_cast<int>(result.Games.size());
	return result;
}

} // namespace service::calls
