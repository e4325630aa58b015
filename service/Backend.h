#pragma once

#include "service/EventLog.h"
#include "service/accounts/Account.h"
#include "service/accounts/Calendar.h"
#include "service/accounts/DailyQuota.h"
#include "service/accounts/Sessions.h"
#include "service/content/Content.h"
#include "service/matchmaking/Matchmaker.h"
#include "service/social/Parties.h"
#include "service/social/Presence.h"
#include "service/storage/Database.h"

#include <map>
#include <string>
#include <vector>

namespace service
{

// API keys of the servers, which may do more than players. Never logged, and never empty.
struct ServerKeys
{
	std::string Matchmaking;
	std::string Title;
};

// Leaderboard that is cached for some seconds, because many clients request it.
struct CachedLeaderboard
{
	Milliseconds Read = 0; // when it was read, by the steady clock
	std::string Rows;
	std::vector<std::size_t> Begins; // offset of each row, and the end
};

// All state of the backend. Requests work on it one at a time.
struct Backend
{
	Backend(const std::string& inDataFolder, const std::string& inFolder, ServerKeys inKeys,
	        const std::string& inChanges = {})
	    : GameContent(inDataFolder, inChanges), Periods(GameContent), Data(inFolder + "/backend.sqlite"),
	      ActiveSessions(Data), Matches(Data, GameContent), OpenParties(Data), Events(inFolder), Keys(std::move(inKeys))
	{
	}

	// Rolls back the changes of the current request.
	void Rollback()
	{
		const bool hasWritten = Data.HasRequestWritten();
		Data.EndRequest(false);
		if (hasWritten)
		{
			ReloadCaches();
		}
	}
	// Reloads the caches from the database.
	void ReloadCaches()
	{
		ActiveSessions.Forget();
		Matches.Load();
		OpenParties.Load();
	}
	RequestContext CreateContext() { return {Data, GameContent, Periods, Clock::Now()}; }

	Content GameContent;
	Calendar Periods;
	Database Data;
	Sessions ActiveSessions;
	Matchmaker Matches;
	Parties OpenParties;
	Presence Online;
	std::map<std::pair<std::string, int>, CachedLeaderboard> BestPlayers; // by statistic and version
	EventLog Events;
	DailyQuota NewAccounts{1000};           // by client address, which many players may share
	DailyQuota NewDevices{20};              // by player
	DailyQuota JoinAttempts{100};           // by player: attempts to join a party
	DailyQuota JoinAttemptsByAddress{1000}; // by client address: attempts to join a party
	ServerKeys Keys;
	bool IsSecure = false; // served over TLS
};

} // namespace service
