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

// Who may ask for what beyond a player's own things. Never logged, and never empty.
struct ServerKeys
{
	std::string Matchmaking;
	std::string Title;
};

// What many ask for, as they get it for some seconds.
struct CachedLeaderboard
{
	Milliseconds Read = 0; // by the steady clock
	std::string Rows;
	std::vector<std::size_t> Begins; // of each row there; the last one is behind all
};

// All that the backend knows. Calls and functions work on it, one at a time.
struct Backend
{
	Backend(const std::string& inDataFolder, const std::string& inFolder, ServerKeys inKeys)
	    : GameContent(inDataFolder), Periods(GameContent), Data(inFolder + "/backend.sqlite"), ActiveSessions(Data),
	      Matches(Data, GameContent), OpenParties(Data), Events(inFolder), Keys(std::move(inKeys))
	{
	}

	// Undoes what has been changed since the last request.
	void Rollback()
	{
		const bool hasWritten = Data.HasRequestWritten();
		Data.EndRequest(false);
		if (hasWritten)
		{
			ReloadCaches();
		}
	}
	// What lies in memory follows what lies in the file.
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
	DailyQuota NewAccounts{1000};           // by the caller's address, behind which many players may sit
	DailyQuota NewDevices{20};              // by player
	DailyQuota JoinAttempts{100};           // by player: how many parties he may try to join
	DailyQuota JoinAttemptsByAddress{1000}; // the same by address
	ServerKeys Keys;
	bool IsSecure = false; // served over TLS
};

} // namespace service
