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
auto PlayerParty::InThisStay(Function inFunction) const
{
	return [stay = std::weak_ptr<Stay>(m_Stay), inFunction](const auto&... inAnswer) {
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
	PlayFabLobby::OnMatchFound.Add(this, &PlayerParty::HandleMatchFound);
	PlayFabLobby::OnSearchFailed.Add(this, &PlayerParty::HandleMatchMissed);
	Messenger<>::AddListener(Messages::MatchmakerFailedExit, {this, &PlayerParty::HandleMatchMissed});
}

void PlayerParty::HandleDisabled()
{
	PlayFabLobby::OnMatchFound.Remove(this, &PlayerParty::HandleMatchFound);
	PlayFabLobby::OnSearchFailed.Remove(this, &PlayerParty::HandleMatchMissed);
	Messenger<>::RemoveListener(Messages::MatchmakerFailedExit, {this, &PlayerParty::HandleMatchMissed});
}

void PlayerParty::HandleUpdate()
{
	const bool isReading = m_Stay->IsLetIn || m_Stay->Stage == State::Connected;
	if (isReading && m_Stay->SecondsToRead >= 0.0f)
	{
		m_Stay->SecondsToRead -= engine::Time::Delta();
		if (m_Stay->SecondsToRead < 0.0f)
		{
			Read();
		}
	}
	if (m_Stay->Stage == State::Connected)
	{
		SendInvitations();
	}
	if (m_Stay->SearchBegan && m_Stay->Stage != State::GoingToGame &&
	    ServerTime::LocalTimeMs() - *m_Stay->SearchBegan > MAX_SEARCH)
	{
		OnSearchTimedOut();
	}
}

// --- Coming and going ---

void PlayerParty::Lead(bool inIsCasual)
{
	Leave();
	m_Stay->Stage = State::Offline;
	m_Stay->IsCasual = inIsCasual;
	m_Stay->IsLeader = true;
	m_Stay->Players = {OwnUser()};
}

void PlayerParty::Leave()
{
	const std::shared_ptr<Stay> old = std::exchange(m_Stay, std::make_shared<Stay>());
	old->Asking.Stop();
	if (old->SearchBegan)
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
	if (inId.empty() || inId == m_Stay->Id || !m_Stay->Wanted.empty() || m_Stay->Stage == State::GoingToGame)
	{
		return false;
	}
	m_Stay->Wanted = inId;
	PartyRequests::Join(
	    inId, OwnUser(), PfPlayerData::IsRankedUnlocked(),
	    [this, stay = std::weak_ptr<Stay>(m_Stay), inId](int inResult) {
		    if (!stay.expired() && m_Stay->Wanted == inId)
		    {
			    HandleJoinAnswer(inResult);
		    }
		    else if (inResult == JOINED)
		    {
			    // The player has cancelled the request, or has found a match.
			    PartyRequests::Leave(inId, false);
		    }
	    },
	    InThisStay([this] {
		    m_Stay->Wanted.clear();
		    OnJoinAnswered(NO_ANSWER);
	    }));
	return true;
}

void PlayerParty::HandleJoinAnswer(int inResult)
{
	if (inResult == JOINED)
	{
		m_Stay->IsLetIn = true;
		m_Stay->SecondsToRead = -1.0f;
		if (std::exchange(m_Stay->SearchBegan, std::nullopt))
		{
			PlayFabLobby::StopSearching(); // otherwise their own match would separate the friends
		}
		Read();
	}
	else
	{
		m_Stay->Wanted.clear();
	}
	OnJoinAnswered(inResult);
}

void PlayerParty::Enter(const PartyGroup& inGroup)
{
	const std::string id = std::exchange(m_Stay->Wanted, {});
	m_Stay->IsLetIn = false;
	Leave();
	m_Stay->Stage = State::Connected;
	m_Stay->IsCasual = inGroup.IsCasual;
	m_Stay->Id = id;
	Metrics::PrelobbyJoined(id, AnalyticsName(inGroup.IsCasual));
	OnJoined();
	Look(inGroup);
}

// --- As the leader ---

void PlayerParty::AskForNumber()
{
	m_Stay->Stage = State::WaitName;
	m_Stay->Asking.Stop();
	m_Stay->Asking = StartTask(ReadNumber());
}

engine::Task PlayerParty::ReadNumber()
{
	const auto number = std::make_shared<std::string>();
	engine::Task asking = PartyRequests::AskForNumber(number);
	co_await std::move(asking);
	if (number->empty())
	{
		// The player can try again.
		m_Stay->Stage = State::Offline;
		OnNumberChanged();
		co_return;
	}
	const auto rank = static_cast<std::size_t>(PfPlayerData::RankPoints.CurrentRankId);
	m_Stay->Id = std::to_string(m_Stay->IsCasual ? 0 : PfGameData::RankStars.at(rank).RankCat + 1) + *number;
	m_Stay->SecondsSinceInvitation = SECONDS_BETWEEN_INVITATIONS;
	AppsFlyerManager::TrackEvent("lobby_id_generated");
	Create();
}

void PlayerParty::Create()
{
	m_Stay->Stage = State::Connecting;
	PartyRequests::Create(m_Stay->Id, OwnUser(), m_Stay->IsCasual, InThisStay([this](int inResult) {
		                      if (inResult != 1)
		                      {
			                      StartTask(CreateLater());
			                      return;
		                      }
		                      m_Stay->Players = {OwnUser()};
		                      if (m_Stay->Stage == State::Connecting)
		                      {
			                      m_Stay->Stage = State::Connected;
		                      }
		                      m_Stay->SecondsToRead = SECONDS_BETWEEN_READS;
		                      OnNumberChanged();
	                      }));
}

engine::Task PlayerParty::CreateLater()
{
	const std::weak_ptr<Stay> stay = m_Stay;
	co_await engine::Seconds(1.0);
	if (!stay.expired() && m_Stay->Stage == State::Connecting)
	{
		Create();
	}
}

void PlayerParty::Remove(const std::string& inName)
{
	std::vector<PrelobbyUser>& players = m_Stay->Players;
	const auto removed = std::find_if(players.begin(), players.end(),
	                                  [&inName](const PrelobbyUser& inUser) { return inUser.Name == inName; });
	if (m_Stay->IsLeader && removed != players.end())
	{
		PartyRequests::Remove(m_Stay->Id, *removed, static_cast<int>(removed - players.begin()));
		players.erase(removed);
		OnPlayersChanged();
	}
}

void PlayerParty::Invite(const std::string& inFriendName)
{
	if (std::find(m_Stay->ToInvite.begin(), m_Stay->ToInvite.end(), inFriendName) != m_Stay->ToInvite.end())
	{
		return; // double click
	}
	m_Stay->ToInvite.push_back(inFriendName);
	m_Stay->Invited.push_back(inFriendName);
}

void PlayerParty::SendInvitations()
{
	std::vector<std::string>& names = m_Stay->ToInvite;
	if (names.empty())
	{
		return;
	}
	m_Stay->SecondsSinceInvitation += engine::Time::Delta();
	if (m_Stay->SecondsSinceInvitation >= SECONDS_BETWEEN_INVITATIONS)
	{
		PfPlayerData::SendPlayInvitation(names.front(), m_Stay->Id);
		names.erase(names.begin());
		m_Stay->SecondsSinceInvitation = 0.0f;
	}
}

// --- Polling the group ---

// Failed reads are retried.
void PlayerParty::Read()
{
	const std::string id = m_Stay->IsLetIn ? m_Stay->Wanted : m_Stay->Id;
	PartyRequests::Read(id, InThisStay([this, id](const PartyGroup& inGroup) {
		                    if (m_Stay->IsLetIn && id == m_Stay->Wanted)
		                    {
			                    Enter(inGroup);
		                    }
		                    else if (!m_Stay->IsLetIn && m_Stay->Stage == State::Connected)
		                    {
			                    Look(inGroup);
		                    }
	                    }),
	                    InThisStay([this] { m_Stay->SecondsToRead = SECONDS_BETWEEN_READS; }));
}

void PlayerParty::Look(const PartyGroup& inGroup)
{
	m_Stay->SecondsToRead = SECONDS_BETWEEN_READS;
	if (m_Stay->IsLeader && !inGroup.Has(PfPlayerData::PlayerId))
	{
		// The backend deletes a party whose leader was silent for long.
		Create();
		return;
	}
	const auto isMember = [&inGroup](const PrelobbyUser& inUser) { return inGroup.Has(inUser.UserId); };
	std::vector<PrelobbyUser>& players = m_Stay->Players;
	if (inGroup.MemberIds.size() != players.size() || !std::all_of(players.begin(), players.end(), isMember))
	{
		players = inGroup.Players;
		OnPlayersChanged();
	}
	if (m_Stay->IsLeader)
	{
		return;
	}
	const auto isSelf = [](const PrelobbyUser& inUser) { return inUser.UserId == PfPlayerData::PlayerId; };
	if (std::none_of(players.begin(), players.end(), isSelf))
	{
		Leave();
		OnSentAway();
		return;
	}
	if (!m_Stay->SearchBegan && inGroup.IsSearching)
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
	if (m_Stay->Stage == State::WaitName)
	{
		// Friends who joined the party now would wait for its leader in vain.
		m_Stay->Asking.Stop();
		m_Stay->Stage = State::Offline;
	}
	std::vector<std::string> ids;
	for (const PrelobbyUser& user : m_Stay->Players)
	{
		ids.push_back(user.UserId);
	}
	PlayFabLobby::SetGroupToMatchmake(std::move(ids));
	if (!m_Stay->Id.empty())
	{
		PartyRequests::WriteSearching(m_Stay->Id);
	}
	BeginSearch();
}

void PlayerParty::BeginSearch()
{
	m_Stay->SearchBegan = ServerTime::LocalTimeMs();
	OnSearchStarted();
}

void PlayerParty::HandleMatchFound(const PartyServer& inServer)
{
	if (!m_Stay->IsLeader || !m_Stay->SearchBegan)
	{
		return;
	}
	if (!m_Stay->Id.empty())
	{
		PartyRequests::WriteServer(m_Stay->Id, inServer);
	}
	Metrics::PrelobbySent(m_Stay->Id, AnalyticsName(m_Stay->IsCasual), static_cast<int>(m_Stay->Players.size()));
	GoToMatch();
}

void PlayerParty::FollowLeader(const std::string& inServer)
{
	const std::optional<PartyServer> server = PartyServer::Parse(inServer);
	if (!server)
	{
		engine::Log::Warning("The party's server makes no sense");
		return;
	}
	GoToMatch();
	OnServerFound(*server);
}

void PlayerParty::GoToMatch()
{
	m_Stay->Stage = State::GoingToGame;
	m_Stay->Wanted.clear(); // the match came first
	if (m_Stay->Players.size() >= 2)
	{
		AppsFlyerManager::TrackEvent("lobby_id_played");
	}
}

// A player who could not reach the match, or left it before it began, returns to the menu and can join other parties.
void PlayerParty::HandleMatchMissed()
{
	if (m_Stay->SearchBegan || m_Stay->Stage == State::GoingToGame)
	{
		Leave();
	}
}
