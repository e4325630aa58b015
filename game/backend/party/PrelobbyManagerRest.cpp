#include "game/backend/party/PrelobbyManagerRest.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiManager.h"
#include "engine/web/WebRequest.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/backend/matchmaking/RestRequest.h"
#include "game/backend/party/PartyGroup.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/Json.h"
#include "game/core/messages/Messenger.h"
#include "game/core/scene/AppPauseWatcher.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/fx/audio/MusicManager.h"
#include "game/menus/format/MenuUtils.h"
#include "game/menus/lobby/PrelobbyController.h"
#include "game/menus/lobby/UiLobbyController.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/tooltips/TooltipManager.h"
#include "game/server/lobby/LobbyManager.h"

#include <algorithm>

using engine::UiManager;
using GameDefs::GameMode;
using NewMenus::Utils::GetText;
using NewMenus::Utils::ShowNotification;

namespace
{

const engine::Registration<PrelobbyManagerRest> PRELOBBY_MANAGER_REST("PrelobbyManagerRest");

constexpr const char* BLOCK_SCREEN = "BlockScreen";
constexpr float SECONDS_BETWEEN_READS = 2.5f;
constexpr float SECONDS_BETWEEN_INVITATIONS = 2.0f;
constexpr std::int64_t LONGEST_SEARCH = 75'000; // milliseconds
constexpr int JOINED = 1;                       // the answer to a new member

// As the analytics call it.
const char* AnalyticsNameOf(bool inIsCasual)
{
	return inIsCasual ? "Casual" : "Regular";
}

std::string ModeText(bool inIsCasual)
{
	return GetText(inIsCasual ? GlobalStrings::StrMainQuick : GlobalStrings::StrMainRanked);
}

// What everybody does who goes to a match.
void PrepareMatch(bool inIsCasual)
{
	MusicManager::ForcePlayBattleMusic(true);
	GameMode::SetIsCasual(inIsCasual);
	LobbyManager::OverrideGameMode = MainMenuManager::ChooseMatchMode();
}

} // namespace

void PrelobbyManagerRest::Describe(engine::TypeDescription& outType)
{
	outType.Field("Ranked", &PrelobbyManagerRest::Ranked);
	outType.Field("Casual", &PrelobbyManagerRest::Casual);
	outType.Field("Lobby", &PrelobbyManagerRest::Lobby);
	outType.Field("InputText", &PrelobbyManagerRest::InputText);
	outType.Operation("JoinEnteredId", &PrelobbyManagerRest::JoinEnteredId);
}

void PrelobbyManagerRest::HandleEnabled()
{
	Messenger<std::string>::AddListener(Messages::PrelobbyRemovePlayer,
	                                    {this, &PrelobbyManagerRest::RemovePlayerPressed});
	Messenger<>::AddListener(Messages::MatchmakerFailedExit, {this, &PrelobbyManagerRest::HandleMatchMissed});
	InputText->OnSubmitted.Add(this, &PrelobbyManagerRest::LobbyIdNumberEntered);
	for (const engine::Ref<PrelobbyController>& screen : {Casual, Ranked})
	{
		screen->OnClosePressed.Add(this, &PrelobbyManagerRest::ClosePrelobbyPressed);
	}
}

void PrelobbyManagerRest::HandleDisabled()
{
	Messenger<std::string>::RemoveListener(Messages::PrelobbyRemovePlayer,
	                                       {this, &PrelobbyManagerRest::RemovePlayerPressed});
	Messenger<>::RemoveListener(Messages::MatchmakerFailedExit, {this, &PrelobbyManagerRest::HandleMatchMissed});
	if (InputText)
	{
		InputText->OnSubmitted.Remove(this, &PrelobbyManagerRest::LobbyIdNumberEntered);
	}
}

void PrelobbyManagerRest::HandleUpdate()
{
	if (_state == State::WaitName && !_readId.empty())
	{
		_prelobbyName = _readId;
		_toInviteTimer = SECONDS_BETWEEN_INVITATIONS;
		ConnectMaster();
	}
	else if (_state == State::Connected)
	{
		SendInvitations();
		CheckSetWaitTimer();
	}
	else if (!m_JoinedId.empty())
	{
		CheckSetWaitTimer();
	}
	if (_matchmakerStarted && _state != State::GoingToGame &&
	    ServerTime::LocalTimeMs() - _matchmakerTime > LONGEST_SEARCH)
	{
		_matchmakerStarted = false;
		PlayFabLobby::StopSearching();
		ExitManager();
	}
}

std::function<bool()> PrelobbyManagerRest::IsStillHere() const
{
	return [self = engine::Ref<const PrelobbyManagerRest>(this), party = m_Party] {
		return self && self->m_Party == party;
	};
}

// --- As the leader ---

void PrelobbyManagerRest::Select(bool inIsCasual)
{
	_isCasual = inIsCasual;
	_selectedLobby = inIsCasual ? Casual : Ranked;
}

PrelobbyUser PrelobbyManagerRest::OwnUser()
{
	return {PfPlayerData::PlayerId, PfPlayerData::AccountInfo.TitleInfo.DisplayName, PfPlayerData::PlayerIconIndex,
	        PfPlayerData::RankPoints.CurrentRankId, PfPlayerData::ElitePosition};
}

void PrelobbyManagerRest::StartPrelobby(bool inIsCasual)
{
	LeaveGroup();
	Select(inIsCasual);
	_readId.clear();
	_matchmakerStarted = false;
	_isOwner = true;
	_state = State::Offline;
	UiManager::SendGameEvent(inIsCasual ? "OpenCasualPrelobby" : "OpenRankedPrelobby");
	_selectedLobby->SetData(true, {}, inIsCasual);
	_playersList = {OwnUser()};
}

void PrelobbyManagerRest::SearchLobbyIdPressed()
{
	if (_matchmakerStarted || !_selectedLobby)
	{
		return;
	}
	if (_selectedLobby->LobbyIdIsAssigned)
	{
		_selectedLobby->CopyIdToClipboard();
		return;
	}
	_selectedLobby->StartPwf();
	_state = State::WaitName;
	_webRequest.Stop();
	_readId.clear();
	_webRequest = StartTask(AskForId());
}

engine::Task PrelobbyManagerRest::AskForId()
{
	const std::function<bool()> isStillHere = IsStillHere();
	engine::WebOrder order;
	order.Url = NMMNewMatchmakingSettings::BaseUrl() + BackendService::Current().TitleId() + "/prelobby";
	order.Method = "POST";
	order.Headers = {{"Content-Type", NMMRequestHelper::ContentType}, {"X-Authentication-Client", SessionTicket}};
	engine::WebRequest request(order);
	co_await request;
	const engine::WebAnswer& answer = request.Answer();
	if (!isStillHere())
	{
		co_return;
	}
	const std::optional<Json> record = answer.Status / 100 == 2 ? Json::Parse(answer.Text) : std::nullopt;
	const Json* id = record ? record->Find("Id") : nullptr;
	if (id == nullptr || id->ToText().empty())
	{
		// He may ask again.
		_state = State::Offline;
		_selectedLobby->SetLobbyId({});
		co_return;
	}
	const auto rank = static_cast<std::size_t>(PfPlayerData::RankPoints.CurrentRankId);
	_readId = std::to_string(_isCasual ? 0 : PfGameData::RankStars.at(rank).RankCat + 1) + id->ToText();
	AppsFlyerManager::TrackEvent("lobby_id_generated");
}

void PrelobbyManagerRest::ConnectMaster()
{
	_state = State::Connecting;
	PartyRequests::Create(_prelobbyName, OwnUser(), _isCasual, [this, isStillHere = IsStillHere()](int inResult) {
		if (!isStillHere())
		{
			return;
		}
		if (inResult != 1)
		{
			StartTask(ConnectMasterLater());
			return;
		}
		_playersList = {OwnUser()};
		if (_state == State::Connecting)
		{
			_state = State::Connected;
		}
		_waitTimer = SECONDS_BETWEEN_READS;
		_selectedLobby->SetLobbyId(_prelobbyName);
	});
}

engine::Task PrelobbyManagerRest::ConnectMasterLater()
{
	const std::function<bool()> isStillHere = IsStillHere();
	do
	{
		co_await engine::Seconds(1.0);
	} while (isStillHere() && _state == State::TryToJoinMasterConnect);
	if (isStillHere() && _state == State::Connecting)
	{
		ConnectMaster();
	}
}

void PrelobbyManagerRest::RemovePlayerPressed(std::string inName)
{
	const auto removed = std::find_if(_playersList.begin(), _playersList.end(),
	                                  [&inName](const PrelobbyUser& inUser) { return inUser.Name == inName; });
	if (!_isOwner || removed == _playersList.end())
	{
		return;
	}
	PartyRequests::Remove(_prelobbyName, *removed, static_cast<int>(removed - _playersList.begin()));
	_playersList.erase(removed);
	_selectedLobby->FillPlayers(_isOwner, _playersList);
}

// --- Friends ---

void PrelobbyManagerRest::SendPlayInvitation(const std::string& inFriendName)
{
	if (_state == State::None)
	{
		// From the friends' screen: there is no party yet that he could come to.
		StartCasualPrelobby();
	}
	if (!_selectedLobby->LobbyIdIsAssigned && _state != State::WaitName && _state != State::Connecting)
	{
		SearchLobbyIdPressed();
	}
	ToInviteFriends.push_back(inFriendName);
	InvitedFriends.push_back(inFriendName);
}

void PrelobbyManagerRest::SendInvitations()
{
	if (ToInviteFriends.empty())
	{
		return;
	}
	_toInviteTimer += engine::Time::Delta();
	if (_toInviteTimer >= SECONDS_BETWEEN_INVITATIONS)
	{
		PfPlayerData::SendPlayInvitation(ToInviteFriends.front(), _prelobbyName);
		ToInviteFriends.erase(ToInviteFriends.begin());
		_toInviteTimer = 0.0f;
	}
}

// --- What the group says ---

void PrelobbyManagerRest::CheckSetWaitTimer()
{
	if (_waitTimer >= 0.0f)
	{
		_waitTimer -= engine::Time::Delta();
		if (_waitTimer < 0.0f)
		{
			ReadGroup();
		}
	}
}

// A read that fails is tried again.
void PrelobbyManagerRest::ReadGroup()
{
	const std::function<bool()> isStillHere = IsStillHere();
	PartyRequests::Read(
	    m_JoinedId.empty() ? _prelobbyName : m_JoinedId,
	    [this, isStillHere](const PartyGroup& inGroup) {
		    if (!isStillHere())
		    {
			    return;
		    }
		    if (!m_JoinedId.empty())
		    {
			    EnterJoined(inGroup);
		    }
		    else if (_state == State::Connected)
		    {
			    GetSharedData(inGroup);
		    }
	    },
	    [this, isStillHere] {
		    if (isStillHere())
		    {
			    _waitTimer = SECONDS_BETWEEN_READS;
		    }
	    });
}

void PrelobbyManagerRest::GetSharedData(const PartyGroup& inGroup)
{
	_waitTimer = SECONDS_BETWEEN_READS;
	if (_isOwner && !inGroup.Has(PfPlayerData::PlayerId))
	{
		// The backend gives up a party whose leader was silent for long.
		ConnectMaster();
		return;
	}
	CheckPlayerList(inGroup);
	if (_isOwner)
	{
		return;
	}
	if (!_matchmakerStarted && inGroup.IsSearching)
	{
		StartTask(SetMatchmakerStarted());
	}
	const auto isSelf = [](const PrelobbyUser& inUser) { return inUser.UserId == PfPlayerData::PlayerId; };
	if (std::none_of(_playersList.begin(), _playersList.end(), isSelf))
	{
		ExitManager();
		ShowNotification(GlobalStrings::StrNotificationRemovedPrelobby);
		return;
	}
	if (!inGroup.Server.empty())
	{
		FollowLeader(inGroup.Server);
	}
}

void PrelobbyManagerRest::CheckPlayerList(const PartyGroup& inGroup)
{
	const auto isMember = [&inGroup](const PrelobbyUser& inUser) { return inGroup.Has(inUser.UserId); };
	if (inGroup.MemberIds.size() == _playersList.size() &&
	    std::all_of(_playersList.begin(), _playersList.end(), isMember))
	{
		return;
	}
	_playersList = inGroup.Players;
	_selectedLobby->FillPlayers(_isOwner, _playersList);
	if (_matchmakerStarted)
	{
		ShowLobby();
	}
}

void PrelobbyManagerRest::FollowLeader(const std::string& inServer)
{
	const std::optional<PartyServer> server = PartyServer::Parse(inServer);
	if (!server)
	{
		engine::Log::Warning("The party's server makes no sense");
		return;
	}
	PrepareMatch(_isCasual);
	LobbyManager::Instance()->ConnectToGroupMatchmakingGame(server->IPv4, server->IPv6, server->Port, server->LobbyId,
	                                                        server->Ticket);
	_state = State::GoingToGame;
	if (_playersList.size() >= 2)
	{
		AppsFlyerManager::TrackEvent("lobby_id_played");
	}
}

// --- Joining another one ---

void PrelobbyManagerRest::LobbyIdNumberEntered(const std::string&)
{
	const std::string id = InputText->Text();
	InputText->SetText({});
	JoinSelectedId(id);
}

void PrelobbyManagerRest::JoinSelectedId(const std::string& inPrelobbyId)
{
	// His own party he is in already.
	if (inPrelobbyId.empty() || inPrelobbyId == _prelobbyName || _state == State::TryToJoinMasterConnect ||
	    _state == State::GoingToGame)
	{
		return;
	}
	const State before = std::exchange(_state, State::TryToJoinMasterConnect);
	UiManager::Show(BLOCK_SCREEN);
	const std::function<bool()> isStillHere = IsStillHere();
	PartyRequests::Join(
	    inPrelobbyId, OwnUser(), PfPlayerData::IsRankedUnlocked(),
	    [this, isStillHere, inPrelobbyId, before](int inResult) {
		    if (isStillHere())
		    {
			    HandleJoinAnswer(inResult, inPrelobbyId, before);
		    }
		    else if (inResult == JOINED)
		    {
			    // He has thought better of it.
			    PartyRequests::Leave(inPrelobbyId, false);
		    }
	    },
	    [this, isStillHere, before] {
		    if (isStillHere())
		    {
			    UiManager::Hide(BLOCK_SCREEN);
			    ReturnTo(before);
		    }
	    });
	Tipvane::TooltipManager::HideAll();
}

void PrelobbyManagerRest::HandleJoinAnswer(int inResult, const std::string& inPrelobbyId, State inStateBefore)
{
	constexpr const char* REFUSALS[] = {
	    GlobalStrings::StrNotificationNoPrelobby, nullptr, GlobalStrings::StrNotificationMatchmakingStarted,
	    GlobalStrings::StrNotificationFullPrelobby, GlobalStrings::StrNotificationRankedUnlocked};
	UiManager::Hide(BLOCK_SCREEN);
	if (inResult == JOINED)
	{
		m_JoinedId = inPrelobbyId;
		_waitTimer = -1.0f;
		ReadGroup();
	}
	else
	{
		ReturnTo(inStateBefore);
		if (inResult >= 0 && inResult < static_cast<int>(std::size(REFUSALS)))
		{
			ShowNotification(REFUSALS[inResult]);
		}
	}
	if (MainMenuManager* menu = MainMenuManager::Instance())
	{
		menu->OnLobbyInvitationAccepted();
	}
}

// His own party may have come about while he asked for another one.
void PrelobbyManagerRest::ReturnTo(State inState)
{
	const bool hasParty = inState == State::Connecting && _selectedLobby->LobbyIdIsAssigned;
	_state = hasParty ? State::Connected : inState;
}

void PrelobbyManagerRest::EnterJoined(const PartyGroup& inGroup)
{
	const std::string id = std::exchange(m_JoinedId, {});
	LeaveGroup();
	Select(inGroup.IsCasual);
	_isOwner = false;
	_prelobbyName = id;
	_state = State::Connected;
	_selectedLobby->SetData(false, id, _isCasual);
	UiManager::SendGameEvent(_isCasual ? "OpenCasualPrelobby" : "OpenRankedPrelobby");
	GetSharedData(inGroup);
}

// --- Into the match ---

void PrelobbyManagerRest::BattleButtonPressed()
{
	if (!_isOwner || _matchmakerStarted || _playersList.empty() || _state == State::TryToJoinMasterConnect)
	{
		return;
	}
	if (_state == State::WaitName)
	{
		// Friends who came to a party now would wait for its leader in vain.
		_webRequest.Stop();
		_state = State::Offline;
	}
	std::vector<std::string> ids;
	for (const PrelobbyUser& user : _playersList)
	{
		ids.push_back(user.UserId);
	}
	PlayFabLobby::SetGroupToMatchmake(std::move(ids));
	AppPauseWatcher::PassedTime = 0;
	PrepareMatch(_isCasual);
	LobbyManager::Instance()->HandleConnectToServer();
	StartTask(SetMatchmakerStarted());
	if (!_prelobbyName.empty())
	{
		PartyRequests::WriteSearching(_prelobbyName);
	}
	Metrics::StartButtonPressed(AnalyticsNameOf(_isCasual), _playersList.size() > 1);
}

engine::Task PrelobbyManagerRest::SetMatchmakerStarted()
{
	_matchmakerStarted = true;
	_matchmakerTime = ServerTime::LocalTimeMs();
	const std::function<bool()> isStillHere = IsStillHere();
	while (UiManager::AreClicksDisabled())
	{
		co_await engine::Seconds(0.6);
	}
	if (isStillHere())
	{
		_selectedLobby->SearchingStarted();
		ShowLobby();
		UiManager::SendGameEvent("OpenMatchLobbyPWF");
	}
}

void PrelobbyManagerRest::ShowLobby()
{
	Lobby->SetData(_isOwner, _playersList, ModeText(_isCasual));
}

void PrelobbyManagerRest::SetMatchResult(const std::string& inIPv4, const std::string& inIPv6,
                                         const std::string& inPort, const std::string& inLobbyId,
                                         const std::string& inTicket)
{
	if (!_prelobbyName.empty())
	{
		PartyRequests::WriteServer(_prelobbyName, {inIPv4, inIPv6, inPort, inLobbyId, inTicket});
	}
	Metrics::PrelobbySent(_prelobbyName, AnalyticsNameOf(_isCasual), static_cast<int>(_playersList.size()));
	_state = State::GoingToGame;
	if (_playersList.size() >= 2)
	{
		AppsFlyerManager::TrackEvent("lobby_id_played");
	}
}

// --- The end ---

void PrelobbyManagerRest::ClosePrelobbyPressed()
{
	if (!UiManager::AreClicksDisabled())
	{
		MainMenuManager::PlayBackSound();
		ExitManager();
	}
}

void PrelobbyManagerRest::ExitManager()
{
	const MainMenuManager* menu = MainMenuManager::Instance();
	if (menu != nullptr && menu->IsScreenOpen("MainMenu"))
	{
		UiManager::Hide(BLOCK_SCREEN);
	}
	else
	{
		StartTask(ReturnToMainMenu());
	}
	LeaveGroup();
}

engine::Task PrelobbyManagerRest::ReturnToMainMenu()
{
	engine::Until canClick([] { return !UiManager::AreClicksDisabled(); });
	co_await canClick;
	UiManager::SendGameEvent("OpenMainMenu");
}

// A member whose leader's match could not be reached stands in the menu again, free to join another party.
void PrelobbyManagerRest::HandleMatchMissed()
{
	if (_state == State::GoingToGame && !_isOwner)
	{
		LeaveGroup();
	}
}

void PrelobbyManagerRest::LeaveGroup()
{
	if (!_prelobbyName.empty())
	{
		PartyRequests::Leave(_prelobbyName, _isOwner);
	}
	if (!m_JoinedId.empty())
	{
		PartyRequests::Leave(m_JoinedId, false);
	}
	++m_Party;
	_matchmakerStarted = false;
	_prelobbyName.clear();
	m_JoinedId.clear();
	_playersList.clear();
	_state = State::None;
	InvitedFriends.clear();
	ToInviteFriends.clear();
}
