#include "game/backend/party/PrelobbyManagerRest.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiManager.h"
#include "engine/web/WebRequest.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/backend/matchmaking/RestRequest.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/services/BackendService.h"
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
#include "game/stats/analytics/Metrics.h"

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

// Of the group's values; all others are members.
constexpr const char* STATUS = "Status";
constexpr const char* CATEGORY = "Category";
constexpr const char* SERVER = "Server";
constexpr const char* WAITING = "Wait";

// The answer's number; -1 when the function came to grief or said none.
void RunScript(const char* inName, Json::Object inParameter, std::function<void(int)> inOnResult = {},
               const std::function<void()>& inOnError = {})
{
	CloudScriptRequest request;
	request.FunctionName = inName;
	request.FunctionParameter = std::move(inParameter);
	request.GeneratePlayStreamEvent = true;
	BackendService::Current().ExecuteCloudScript(
	    request,
	    [onResult = std::move(inOnResult)](const CloudScriptResult& inResult) {
		    if (onResult)
		    {
			    const Json* number = inResult.FunctionResult.Find("Result");
			    onResult(number != nullptr ? static_cast<int>(number->Number().value_or(-1.0)) : -1);
		    }
	    },
	    [inOnError](const BackendError& inError) {
		    if (inOnError)
		    {
			    inOnError();
		    }
		    PfBridge::PlayFabErrorCallback(inError);
	    });
}

const char* CategoryName(bool inIsCasual)
{
	return inIsCasual ? "Casual" : "Ranked";
}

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
}

void PrelobbyManagerRest::HandleEnabled()
{
	Messenger<std::string>::AddListener(Messages::PrelobbyRemovePlayer,
	                                    {this, &PrelobbyManagerRest::RemovePlayerPressed});
	InputText->OnEndEdit.Add(this, &PrelobbyManagerRest::LobbyIdNumberEntered);
	for (const engine::Ref<PrelobbyController>& screen : {Casual, Ranked})
	{
		screen->OnClosePressed.Add(this, &PrelobbyManagerRest::ClosePrelobbyPressed);
	}
}

void PrelobbyManagerRest::HandleDisabled()
{
	Messenger<std::string>::RemoveListener(Messages::PrelobbyRemovePlayer,
	                                       {this, &PrelobbyManagerRest::RemovePlayerPressed});
	if (InputText)
	{
		InputText->OnEndEdit.Remove(this, &PrelobbyManagerRest::LobbyIdNumberEntered);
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
	RunScript(
	    "CreatePrelobbyB",
	    {{"PrelobbyId", _prelobbyName}, {"PlayerData", OwnUser().ToString()}, {"Category", CategoryName(_isCasual)}},
	    [this, isStillHere = IsStillHere()](int inResult) {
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
		    _state = State::Connected;
		    _waitTimer = SECONDS_BETWEEN_READS;
		    _selectedLobby->SetLobbyId(_prelobbyName);
	    });
}

engine::Task PrelobbyManagerRest::ConnectMasterLater()
{
	const std::function<bool()> isStillHere = IsStillHere();
	co_await engine::Seconds(1.0);
	if (isStillHere())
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
	RunScript("RemoveUserPrelobby", {{"PrelobbyId", _prelobbyName},
	                                 {"ToDeleteUser", removed->UserId},
	                                 {"ToDeleteKey", static_cast<int>(removed - _playersList.begin())}});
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

void PrelobbyManagerRest::ReadGroup()
{
	const std::function<bool()> isStillHere = IsStillHere();
	BackendService::Current().GetSharedGroupData(
	    {.SharedGroupId = _prelobbyName, .GetMembers = true},
	    [this, isStillHere](const SharedGroupResult& inGroup) {
		    if (isStillHere() && _state == State::Connected)
		    {
			    GetSharedData(inGroup);
		    }
	    },
	    [this, isStillHere](const BackendError&) {
		    if (isStillHere())
		    {
			    _waitTimer = SECONDS_BETWEEN_READS;
		    }
	    });
}

void PrelobbyManagerRest::GetSharedData(const SharedGroupResult& inGroup)
{
	_waitTimer = SECONDS_BETWEEN_READS;
	CheckPlayerList(inGroup);
	if (_isOwner)
	{
		return;
	}
	const UserDataRecord* status = inGroup.Data.Find(STATUS);
	if (!_matchmakerStarted && status != nullptr && status->Value != WAITING)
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
	if (const UserDataRecord* server = inGroup.Data.Find(SERVER))
	{
		FollowLeader(server->Value);
	}
}

void PrelobbyManagerRest::CheckPlayerList(const SharedGroupResult& inGroup)
{
	const std::vector<std::string>& ids = inGroup.MemberIds;
	const auto isMember = [&ids](const PrelobbyUser& inUser) {
		return std::find(ids.begin(), ids.end(), inUser.UserId) != ids.end();
	};
	if (ids.size() == _playersList.size() && std::all_of(_playersList.begin(), _playersList.end(), isMember))
	{
		return;
	}
	_playersList.clear();
	for (const auto& [key, record] : inGroup.Data)
	{
		if (key == STATUS || key == CATEGORY || key == SERVER)
		{
			continue;
		}
		const std::optional<PrelobbyUser> user = PrelobbyUser::Parse(record.Value);
		if (user && isMember(*user))
		{
			_playersList.push_back(*user);
		}
	}
	_selectedLobby->FillPlayers(_isOwner, _playersList);
	if (_matchmakerStarted)
	{
		ShowLobby();
	}
}

void PrelobbyManagerRest::FollowLeader(const std::string& inServer)
{
	std::vector<std::string> fields(1);
	for (const char letter : inServer)
	{
		if (letter == '|')
		{
			fields.emplace_back();
		}
		else
		{
			fields.back() += letter;
		}
	}
	if (fields.size() != 5)
	{
		engine::Log::Warning("The party's server makes no sense");
		return;
	}
	PrepareMatch(_isCasual);
	LobbyManager::Instance()->ConnectToGroupMatchmakingGame(fields[0], fields[1], fields[2], fields[3], fields[4]);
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
	const engine::Ref<PrelobbyManagerRest> self(this);
	RunScript(
	    "JoinPrelobby",
	    {{"PrelobbyId", inPrelobbyId},
	     {"PlayerData", OwnUser().ToString()},
	     {"HasRanked", PfPlayerData::IsRankedUnlocked() ? "1" : "0"}},
	    [self, inPrelobbyId, before](int inResult) {
		    if (self)
		    {
			    self->HandleJoinAnswer(inResult, inPrelobbyId, before);
		    }
	    },
	    [self, before] {
		    if (self)
		    {
			    UiManager::Hide(BLOCK_SCREEN);
			    self->_state = before;
		    }
	    });
	Tipvane::TooltipManager::HideAll();
}

void PrelobbyManagerRest::HandleJoinAnswer(int inResult, const std::string& inPrelobbyId, State inStateBefore)
{
	constexpr int JOINED = 1;
	constexpr const char* REFUSALS[] = {
	    GlobalStrings::StrNotificationNoPrelobby, nullptr, GlobalStrings::StrNotificationMatchmakingStarted,
	    GlobalStrings::StrNotificationFullPrelobby, GlobalStrings::StrNotificationRankedUnlocked};
	UiManager::Hide(BLOCK_SCREEN);
	if (inResult == JOINED)
	{
		BackendService::Current().GetSharedGroupData(
		    {.SharedGroupId = inPrelobbyId, .GetMembers = true},
		    [self = engine::Ref<PrelobbyManagerRest>(this), inPrelobbyId](const SharedGroupResult& inGroup) {
			    if (self)
			    {
				    self->EnterJoined(inGroup, inPrelobbyId);
			    }
		    },
		    PfBridge::PlayFabErrorCallback);
	}
	else
	{
		_state = inStateBefore;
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

void PrelobbyManagerRest::EnterJoined(const SharedGroupResult& inGroup, const std::string& inPrelobbyId)
{
	LeaveGroup();
	const UserDataRecord* category = inGroup.Data.Find(CATEGORY);
	Select(category != nullptr && category->Value == CategoryName(true));
	_isOwner = false;
	_matchmakerStarted = false;
	_prelobbyName = inPrelobbyId;
	_state = State::Connected;
	_selectedLobby->SetData(false, inPrelobbyId, _isCasual);
	UiManager::SendGameEvent(_isCasual ? "OpenCasualPrelobby" : "OpenRankedPrelobby");
	GetSharedData(inGroup);
}

// --- Into the match ---

void PrelobbyManagerRest::BattleButtonPressed()
{
	if (!_isOwner || _matchmakerStarted || _playersList.empty())
	{
		return;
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
		BackendService::Current().UpdateSharedGroupData(
		    {.SharedGroupId = _prelobbyName, .Data = {{STATUS, "MatchSearch"}}}, {}, {});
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
		const std::string server = inIPv4 + "|" + inIPv6 + "|" + inPort + "|" + inLobbyId + "|" + inTicket;
		BackendService::Current().UpdateSharedGroupData({.SharedGroupId = _prelobbyName, .Data = {{SERVER, server}}},
		                                                {}, {});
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

void PrelobbyManagerRest::LeaveGroup()
{
	if (!_prelobbyName.empty())
	{
		RunScript(_isOwner ? "ClosePrelobby" : "LeavePrelobby", {{"PrelobbyId", _prelobbyName}});
	}
	++m_Party;
	_matchmakerStarted = false;
	_prelobbyName.clear();
	_playersList.clear();
	_state = State::None;
	InvitedFriends.clear();
	ToInviteFriends.clear();
}
