#include "game/backend/party/PlayerParty.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"

#include <algorithm>

namespace
{

const engine::Registration<PlayerParty> PLAYER_PARTY("PlayerParty");

constexpr float SECONDS_BETWEEN_READS = 2.5f;
constexpr float SECONDS_BETWEEN_INVITATIONS = 2.0f;
constexpr std::int64_t MAX_SEARCH = 75'000; // milliseconds

const char* AnalyticsName(bool inIsCasual)
{
	return inIsCasual ? "Casual" : "Regular";
}

} // namespace

template <class Function>
auto PlayerParty::DuringMembership(Function inFunction) const
{
	return [stay = std::weak_ptr<Membership>(m_Membership), inFunction](const auto&... inAnswer) {
		if (!stay.expired())
		{
			inFunction(inAnswer...);
		}
	};
}

PrelobbyUser PlayerParty::OwnUser()
{
	return {PfPlayerData::PlayerId, PfPlayerData::AccountInfo.TitleInfo.DisplayName, PfPlayerData::PlayerIconIndex,
	        PfPlayerData::RankPoints.CurrentRankId, PfPlayerData::ElitePosition};
}

void PlayerParty::HandleEnabled()
{
	Listen(PlayFabLobby::OnMatchFound, &PlayerParty::HandleMatchFound);
	Listen(PlayFabLobby::OnSearchFailed, &PlayerParty::HandleMatchMissed);
	Messenger<>::Listen(this, Messages::MatchmakerFailedExit, &PlayerParty::HandleMatchMissed);
}

void PlayerParty::HandleUpdate()
{
	const bool isReading = m_Membership->IsLetIn || m_Membership->Stage == State::Connected;
	if (isReading && m_Membership->SecondsToRead >= 0.0f)
	{
		m_Membership->SecondsToRead -= engine::Time::Delta();
		if (m_Membership->SecondsToRead < 0.0f)
		{
			Read();
		}
	}
	if (m_Membership->Stage == State::Connected)
	{
		SendInvitations();
	}
	if (m_Membership->SearchBegan && m_Membership->Stage != State::GoingToGame &&
	    ServerTime::LocalTimeMs() - *m_Membership->SearchBegan > MAX_SEARCH)
	{
		OnSearchTimedOut();
	}
}

// --- Coming and going ---

void PlayerParty::Lead(bool inIsCasual)
{
	Leave();
	m_Membership->Stage = State::Offline;
	m_Membership->IsCasual = inIsCasual;
	m_Membership->IsLeader = true;
	m_Membership->Players = {OwnUser()};
}

void PlayerParty::Leave()
{
	const std::shared_ptr<Membership> old = std::exchange(m_Membership, std::make_shared<Membership>());
	old->Asking.Stop();
	const bool isMember = !old->IsLeader && !old->Id.empty();
	if (isMember && !old->SearchBegan)
	{
		PlayFabLobby::ComeAlong(); // the leader may have started the search since the last poll
	}
	if (old->SearchBegan || isMember)
	{
		PlayFabLobby::StopSearching();
	}
	if (!old->Id.empty())
	{
		PartyRequests::Leave(old->Id, old->IsLeader);
	}
	if (old->IsLetIn)
	{
		PartyRequests::Leave(old->Wanted, false);
	}
}

bool PlayerParty::Join(const std::string& inId)
{
	if (inId.empty() || inId == m_Membership->Id || !m_Membership->Wanted.empty() ||
	    m_Membership->Stage == State::GoingToGame)
	{
		return false;
	}
	m_Membership->Wanted = inId;
	PartyRequests::Join(
	    inId, OwnUser(), PfPlayerData::IsRankedUnlocked(),
	    [this, stay = std::weak_ptr<Membership>(m_Membership), inId](int inResult) {
		    if (!stay.expired() && m_Membership->Wanted == inId)
		    {
			    HandleJoinAnswer(inResult);
		    }
		    else if (inResult == JOINED)
		    {
			    // The player has cancelled the request, or has found a match.
			    PartyRequests::Leave(inId, false);
		    }
	    },
	    DuringMembership([this] {
		    m_Membership->Wanted.clear();
		    OnJoinAnswered(NO_ANSWER);
	    }));
	return true;
}

void PlayerParty::HandleJoinAnswer(int inResult)
{
	if (inResult == JOINED)
	{
		m_Membership->IsLetIn = true;
		m_Membership->SecondsToRead = -1.0f;
		if (std::exchange(m_Membership->SearchBegan, std::nullopt))
		{
			PlayFabLobby::StopSearching(); // otherwise their own match would separate the friends
		}
		Read();
	}
	else
	{
		m_Membership->Wanted.clear();
	}
	OnJoinAnswered(inResult);
}

void PlayerParty::Enter(const PartyGroup& inGroup)
{
	const std::string id = std::exchange(m_Membership->Wanted, {});
	m_Membership->IsLetIn = false;
	Leave();
	m_Membership->Stage = State::Connected;
	m_Membership->IsCasual = inGroup.IsCasual;
	m_Membership->Id = id;
	Metrics::PrelobbyJoined(id, AnalyticsName(inGroup.IsCasual));
	OnJoined();
	Look(inGroup);
}

// --- As the leader ---

void PlayerParty::AskForNumber()
{
	m_Membership->Stage = State::WaitName;
	m_Membership->Asking.Stop();
	m_Membership->Asking = StartTask(ReadNumber());
}

engine::Task PlayerParty::ReadNumber()
{
	const std::string number = co_await PartyRequests::AskForNumber();
	if (number.empty())
	{
		// The player can try again.
		m_Membership->Stage = State::Offline;
		OnNumberChanged();
		co_return;
	}
	const auto rank = static_cast<std::size_t>(PfPlayerData::RankPoints.CurrentRankId);
	m_Membership->Id = std::to_string(m_Membership->IsCasual ? 0 : PfGameData::RankStars.at(rank).RankCat + 1) + number;
	m_Membership->SecondsSinceInvitation = SECONDS_BETWEEN_INVITATIONS;
	AppsFlyerManager::TrackEvent("lobby_id_generated");
	Create();
}

void PlayerParty::Create()
{
	m_Membership->Stage = State::Connecting;
	if (!m_Membership->Wanted.empty())
	{
		StartTask(CreateLater()); // the backend would take the player out of the party that they are joining
		return;
	}
	PartyRequests::Create(m_Membership->Id, OwnUser(), m_Membership->IsCasual, DuringMembership([this](int inResult) {
		                      if (inResult != 1)
		                      {
			                      StartTask(CreateLater());
			                      return;
		                      }
		                      m_Membership->Players = {OwnUser()};
		                      if (m_Membership->Stage == State::Connecting)
		                      {
			                      m_Membership->Stage = State::Connected;
		                      }
		                      m_Membership->SecondsToRead = SECONDS_BETWEEN_READS;
		                      OnNumberChanged();
		                      OnPlayersChanged(); // a party that is created again has lost its other members
	                      }));
}

engine::Task PlayerParty::CreateLater()
{
	const std::weak_ptr<Membership> stay = m_Membership;
	co_await engine::Seconds(1.0);
	if (!stay.expired() && m_Membership->Stage == State::Connecting)
	{
		Create();
	}
}

void PlayerParty::Remove(const std::string& inName)
{
	std::vector<PrelobbyUser>& players = m_Membership->Players;
	const auto removed = std::find_if(players.begin(), players.end(),
	                                  [&inName](const PrelobbyUser& inUser) { return inUser.Name == inName; });
	if (m_Membership->IsLeader && removed != players.end())
	{
		PartyRequests::Remove(m_Membership->Id, *removed, static_cast<int>(removed - players.begin()));
		players.erase(removed);
		OnPlayersChanged();
	}
}

void PlayerParty::Invite(const std::string& inFriendName)
{
	if (std::find(m_Membership->ToInvite.begin(), m_Membership->ToInvite.end(), inFriendName) !=
	    m_Membership->ToInvite.end())
	{
		return; // double click
	}
	m_Membership->ToInvite.push_back(inFriendName);
	m_Membership->Invited.push_back(inFriendName);
}

void PlayerParty::SendInvitations()
{
	std::vector<std::string>& names = m_Membership->ToInvite;
	if (names.empty())
	{
		return;
	}
	m_Membership->SecondsSinceInvitation += engine::Time::Delta();
	if (m_Membership->SecondsSinceInvitation >= SECONDS_BETWEEN_INVITATIONS)
	{
		PfPlayerData::SendPlayInvitation(names.front(), m_Membership->Id);
		names.erase(names.begin());
		m_Membership->SecondsSinceInvitation = 0.0f;
	}
}

// --- Polling the group ---

// Failed reads are retried.
void PlayerParty::Read()
{
	const std::string id = m_Membership->IsLetIn ? m_Membership->Wanted : m_Membership->Id;
	PartyRequests::Read(id, DuringMembership([this, id](const PartyGroup& inGroup) {
		                    if (m_Membership->IsLetIn && id == m_Membership->Wanted)
		                    {
			                    Enter(inGroup);
		                    }
		                    else if (!m_Membership->IsLetIn && m_Membership->Stage == State::Connected)
		                    {
			                    Look(inGroup);
		                    }
	                    }),
	                    DuringMembership([this] { m_Membership->SecondsToRead = SECONDS_BETWEEN_READS; }));
}

void PlayerParty::Look(const PartyGroup& inGroup)
{
	m_Membership->SecondsToRead = SECONDS_BETWEEN_READS;
	if (m_Membership->IsLeader && !inGroup.Has(PfPlayerData::PlayerId))
	{
		// The backend deletes a party whose leader was silent for long.
		Create();
		return;
	}
	const auto isMember = [&inGroup](const PrelobbyUser& inUser) { return inGroup.Has(inUser.UserId); };
	std::vector<PrelobbyUser>& players = m_Membership->Players;
	if (inGroup.MemberIds.size() != players.size() || !std::all_of(players.begin(), players.end(), isMember))
	{
		players = inGroup.Players;
		// Members who have left can be invited again.
		for (const PrelobbyUser& user : players)
		{
			std::erase(m_Membership->Invited, user.Name);
		}
		OnPlayersChanged();
	}
	if (m_Membership->IsLeader)
	{
		return;
	}
	const auto isSelf = [](const PrelobbyUser& inUser) { return inUser.UserId == PfPlayerData::PlayerId; };
	if (std::none_of(players.begin(), players.end(), isSelf))
	{
		Leave();
		OnRemoved();
		return;
	}
	if (!m_Membership->SearchBegan && inGroup.IsSearching)
	{
		PlayFabLobby::ComeAlong();
		BeginSearch();
	}
	if (!inGroup.Server.empty())
	{
		FollowLeader(inGroup.Server);
	}
}

// --- Into the match ---

void PlayerParty::Search()
{
	if (m_Membership->Stage == State::WaitName)
	{
		// Friends who joined the party now would wait for its leader in vain.
		m_Membership->Asking.Stop();
		m_Membership->Stage = State::Offline;
	}
	std::vector<std::string> ids;
	for (const PrelobbyUser& user : m_Membership->Players)
	{
		ids.push_back(user.UserId);
	}
	PlayFabLobby::SetGroupToMatchmake(std::move(ids));
	if (!m_Membership->Id.empty())
	{
		PartyRequests::WriteSearching(m_Membership->Id);
	}
	BeginSearch();
}

void PlayerParty::BeginSearch()
{
	m_Membership->SearchBegan = ServerTime::LocalTimeMs();
	OnSearchStarted();
}

void PlayerParty::HandleMatchFound(const PartyServer& inServer)
{
	if (!m_Membership->IsLeader || !m_Membership->SearchBegan)
	{
		return;
	}
	if (!m_Membership->Id.empty())
	{
		PartyRequests::WriteServer(m_Membership->Id, inServer);
	}
	Metrics::PrelobbySent(m_Membership->Id, AnalyticsName(m_Membership->IsCasual),
	                      static_cast<int>(m_Membership->Players.size()));
	GoToMatch();
}

void PlayerParty::FollowLeader(const std::string& inServer)
{
	const std::optional<PartyServer> server = PartyServer::Parse(inServer);
	if (!server)
	{
		engine::Log::Warning("The party has an invalid server address");
		return;
	}
	GoToMatch();
	OnServerFound(*server);
}

void PlayerParty::GoToMatch()
{
	m_Membership->Stage = State::GoingToGame;
	m_Membership->Wanted.clear(); // the match came first
	if (m_Membership->Players.size() >= 2)
	{
		AppsFlyerManager::TrackEvent("lobby_id_played");
	}
}

// A player who could not reach the match, or left it before it began, returns to the menu and can join other parties.
void PlayerParty::HandleMatchMissed()
{
	if (m_Membership->SearchBegan || m_Membership->Stage == State::GoingToGame)
	{
		Leave();
	}
}
