#include "game/backend/matchmaking/PlayFabLobby.h"

#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/backend/matchmaking/NMMClientRequests.h"
#include "game/backend/matchmaking/NMMClientSettings.h"
#include "game/backend/matchmaking/PlayFabClientOperations.h"
#include "game/backend/party/PartyGroup.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/Metrics.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/server/lobby/NetClientOperations.h"
#include "game/server/lobby/ServerAddress.h"

using engine::Log;

namespace
{

const engine::Registration<PlayFabLobby> PLAYFAB_LOBBY("PlayFabLobby");

constexpr int MAX_POLLS = 30;
constexpr double SECONDS_BETWEEN_POLLS = 5.0; // real time; matchmaking times out after 20
// Consecutive 404 responses before giving up. The player's last server may be a moment late with its rematch request.
constexpr int MAX_DENIALS = 2;
constexpr int NOT_SEARCHING = 404;

bool HasFailed(const NMMResultHolder& inResult)
{
	return !inResult.m_Completed || inResult.m_Failed;
}

std::optional<int> ReadPort(const std::string& inText)
{
	int port = 0;
	return DataParsing::ParseInt(inText, port) && port > 0 && port <= 0xFFFF ? std::optional(port) : std::nullopt;
}

// Newcomers get an easy match, which counts as casual, whatever mode they chose. For players who rejoin, the mode may
// still be that of an earlier match.
void ApplyModeOf(const NMMLobbyInfoResponseData& inMatch)
{
	if (inMatch.GameMode == "EasyQuickMatch" || inMatch.GameMode == "CASUAL_RANDOM")
	{
		GameDefs::GameMode::SetIsCasual(true);
	}
	else if (inMatch.GameMode == "Random")
	{
		GameDefs::GameMode::SetIsCasual(false);
	}
}

} // namespace

// The current search, until the player is connected to a server.
struct PlayFabLobby::Search
{
	std::vector<std::string> Group;
	Result Outcome;
	engine::TaskHandle Task;
	bool HasPlace = false;
};
PlayFabLobby::Search PlayFabLobby::s_Search;

void PlayFabLobby::HandleCreated()
{
	Singleton::HandleCreated();
	m_IsTheOne = Instance() == this;
	if (m_IsTheOne)
	{
		m_Beg = engine::Time::Now();
	}
}

void PlayFabLobby::HandleDestroyed()
{
	// Destroying a duplicate must not remove the player from the lobby.
	if (m_IsTheOne && !engine::Application::IsQuitting())
	{
		QuickForceDisconnect();
	}
}

// --- Without a matchmaking service ---

void PlayFabLobby::SetDirectServer(std::string inAddress, int inPort)
{
	s_DirectAddress = std::move(inAddress);
	s_DirectPort = inPort;
}

void PlayFabLobby::JoinDirectServer(ConnectToGameResult& outResult)
{
	SetServerSettings(s_DirectAddress, {}, s_DirectPort, "direct", {});
	s_Search.Group.clear();
	outResult.m_IsSuccessful = true;
}

// --- Searching ---

void PlayFabLobby::SetGroupToMatchmake(std::vector<std::string> inPlayFabIds)
{
	s_Search.Group = std::move(inPlayFabIds);
}

void PlayFabLobby::SetServerSettings(std::string inIPv4, std::string inIPv6, std::optional<int> inPort,
                                     std::string inLobbyId, std::string inTicket)
{
	CurrentServerHostNameIPv4 = std::move(inIPv4);
	CurrentServerHostNameIPv6 = std::move(inIPv6);
	CurrentServerPort = inPort;
	CurrentLobbyID = std::move(inLobbyId);
	CurrentMatchTicket = std::move(inTicket);
}

bool PlayFabLobby::IsGroupToMatchmakeSet()
{
	return !s_Search.Group.empty();
}

void PlayFabLobby::ComeAlong()
{
	s_Withdrawal.Stop();
	s_Search.HasPlace = true;
}

engine::Task PlayFabLobby::QuickJoinMatch2(Result outResult, std::string inGameMode)
{
	co_await Follow(outResult, Instance()->QuickJoinCreate(outResult, inGameMode));
}

engine::Task PlayFabLobby::FollowRematch(Result outResult)
{
	engine::Task search = Follow(outResult, Instance()->QuickJoinCreateTheOtherPart({}, false, outResult));
	co_await std::move(search);
}

engine::Task PlayFabLobby::Follow(Result outResult, engine::Task inSearch)
{
	outResult->m_IsSuccessful = false;
	s_Search.Task.Stop();
	s_Withdrawal.Stop();
	s_Search.Outcome = outResult;
	s_Search.HasPlace = !HasDirectServer();
	s_Search.Task = Instance()->StartTask(std::move(inSearch));
	const engine::TaskHandle search = s_Search.Task;
	co_await search;
}

void PlayFabLobby::StopSearching()
{
	Search old = std::exchange(s_Search, {});
	if (old.Outcome != nullptr)
	{
		old.Outcome->m_IsGivenUp = true;
	}
	old.Task.Stop();
	if (old.HasPlace && Instance() != nullptr)
	{
		s_Withdrawal.Stop();
		s_Withdrawal = Instance()->StartTask(NMMClientRequestWrapper::DeleteMatchmake(
		    engine::Ref<engine::Component>(Instance()), BackendService::Current().TitleId(),
		    NMMClientSettings::SessionTicket, std::make_shared<NMMResultHolder>()));
	}
}

std::string PlayFabLobby::NoMatchText()
{
	std::string text = TextLocalization::TextBase::GetRaw("Error_Failed_Matchmaking").value_or("");
	DataParsing::Replace(text, GlobalStrings::Value0, std::to_string(MAX_POLLS));
	return text;
}

engine::Task PlayFabLobby::QuickJoinCreate(Result outResult, std::string inGameMode)
{
	const bool isPartyLeader = IsGroupToMatchmakeSet();
	if (HasDirectServer())
	{
		co_await engine::NextFrame();
		JoinDirectServer(*outResult);
		co_return;
	}
	const std::string titleId = BackendService::Current().TitleId();
	const std::string session = NMMClientSettings::SessionTicket;
	if (titleId.empty() || session.empty())
	{
		Log::Information(titleId.empty() ? "NMM: TitleId is empty, cannot continue!"
		                                 : "NMM: Session ticket is empty, cannot continue!");
		co_return;
	}
	const engine::Ref<engine::Component> self(this);
	const auto holder = std::make_shared<NMMResultHolder>();
	co_await NMMClientRequestWrapper::DeleteMatchmake(self, titleId, session, holder);
	if (HasFailed(*holder))
	{
		Log::Information("NMM: DeleteMatchmake failed!");
		co_return;
	}
	holder->Clear();
	co_await NMMClientRequestWrapper::RequestMatchmake(self, titleId, inGameMode, GameDefs::GameMode::Region(), session,
	                                                   s_Search.Group, holder);
	if (HasFailed(*holder))
	{
		Log::Information("NMM: RequestMatchmake failed!");
		co_return;
	}
	co_await QuickJoinCreateTheOtherPart(titleId, isPartyLeader, outResult);
}

engine::Task PlayFabLobby::QuickJoinCreateTheOtherPart(std::string inTitleId, bool inIsPartyLeader, Result outResult)
{
	if (HasDirectServer())
	{
		co_await engine::NextFrame();
		JoinDirectServer(*outResult);
		co_return;
	}
	const std::string titleId = !inTitleId.empty() ? inTitleId : BackendService::Current().TitleId();
	const auto status = std::make_shared<NMMGetMatchmakeStatusResult>();
	int denials = 0;
	for (int poll = 1; !status->ResponseData.NamesMatch(); ++poll)
	{
		if (poll > 1)
		{
			co_await engine::RealSeconds(SECONDS_BETWEEN_POLLS);
		}
		*status = {};
		co_await NMMClientRequestWrapper::CheckMatchmakeStatus(engine::Ref<engine::Component>(Instance()), titleId,
		                                                       NMMClientSettings::SessionTicket, status);
		const bool isDenied = status->ResultHolder.m_Status == NOT_SEARCHING;
		if (HasFailed(status->ResultHolder) && !isDenied)
		{
			Log::Information("NMM: CheckMatchmakeStatus: failed!");
			co_return;
		}
		denials = isDenied ? denials + 1 : 0;
		if (!status->ResponseData.NamesMatch() && (poll == MAX_POLLS || denials == MAX_DENIALS))
		{
			outResult->m_ErrorMessage = NoMatchText();
			Log::Warning("NMM: " + outResult->m_ErrorMessage);
			outResult->m_IsSuccessful = false;
			co_return;
		}
	}
	const NMMLobbyInfoResponseData& match = status->ResponseData;
	ApplyModeOf(match);
	SetServerSettings(match.GetIPv4(), match.ServerIPv6, ReadPort(match.ServerPort), match.LobbyId, match.Ticket);
	if (inIsPartyLeader)
	{
		OnMatchFound(PartyServer{CurrentServerHostNameIPv4, CurrentServerHostNameIPv6, match.ServerPort, CurrentLobbyID,
		                         CurrentMatchTicket});
		co_await engine::Seconds(WAIT_FOR_NEXT_MATCHMAKE);
	}
	s_Search.Group.clear();
	outResult->m_IsSuccessful = true;
}

engine::Task PlayFabLobby::LearnModeOfMatch()
{
	if (HasDirectServer() || NMMClientSettings::SessionTicket.empty())
	{
		co_return;
	}
	const auto status = std::make_shared<NMMGetMatchmakeStatusResult>();
	co_await NMMClientRequestWrapper::CheckMatchmakeStatus(engine::Ref<engine::Component>(Instance()),
	                                                       BackendService::Current().TitleId(),
	                                                       NMMClientSettings::SessionTicket, status);
	if (status->ResponseData.LobbyId == CurrentLobbyID)
	{
		ApplyModeOf(status->ResponseData);
	}
}

// --- Connecting ---

engine::Task PlayFabLobby::ConnectToServer(Result outResult)
{
	outResult->m_IsSuccessful = false;
	if (CurrentLobbyID.empty() || (CurrentServerHostNameIPv4.empty() && CurrentServerHostNameIPv6.empty()) ||
	    !CurrentServerPort)
	{
		outResult->m_ErrorMessage = "Null lobby, server or port";
		co_return;
	}
	NetClientOperations::NetConnectionResult address;
	engine::EndPoint server = ServerAddress::GetUdpEndPoint(
	    address, CurrentServerHostNameIPv4, CurrentServerHostNameIPv6, static_cast<std::uint16_t>(*CurrentServerPort));
	server.Ipv6.reset();
	// Address 0 would mean this machine.
	if (server.Address == 0 || *CurrentServerPort <= 0 || *CurrentServerPort > 0xFFFF)
	{
		outResult->m_ErrorMessage = "No server can be reached at '" + CurrentServerHostNameIPv4 + ":" +
		                            std::to_string(*CurrentServerPort) + "'";
		co_return;
	}
	NetClientOperations::NetResult connection = co_await NetClientOperations::StartClient(server);
	if (engine::Network::IsRunning())
	{
		connection = co_await NetClientOperations::ConnectToServer(server, UserInfoHolder::CurrentClientPlayFabId,
		                                                           CurrentMatchTicket, CurrentLobbyID);
	}
	outResult->m_IsSuccessful = connection.m_Success;
	outResult->m_ErrorMessage = connection.m_Error;
	if (!outResult->m_IsSuccessful)
	{
		co_return;
	}
	s_Search = {};
	// For rejoining after the program has ended.
	engine::Preferences::SetText("lobbyId", CurrentLobbyID);
	engine::Preferences::SetNumber("lobbyIdRejected", 0);
	engine::Preferences::SetText("lobbyMode", std::string(engine::EnumName(GameDefs::GameMode::ModeType())));
	if (!CurrentMatchTicket.empty() || !HasDirectServer())
	{
		co_await PlayFabClientOperations::Authenticate(CurrentMatchTicket, UserInfoHolder::CurrentClientPlayFabId);
	}
}

void PlayFabLobby::UpdateMetrics(bool inIsSuccessful)
{
	m_End = engine::Time::Now();
	Metrics::MatchmakerEnd(std::string(engine::EnumName(GameDefs::GameMode::ModeType())),
	                       inIsSuccessful ? "Success" : "Fail", static_cast<int>(m_End - m_Beg));
}

double PlayFabLobby::Lifetime()
{
	return (m_End != 0.0 ? m_End : engine::Time::Now()) - m_Beg;
}

// --- The backend's list ---

void PlayFabLobby::QuickForceDisconnect()
{
	if (CurrentLobbyID.empty())
	{
		return;
	}
	const CloudScriptRequest request{
	    "UnregisterPlayerFromLobby",
	    Json::Object{{"PlayFabId", UserInfoHolder::CurrentClientPlayFabId}, {"LobbyId", CurrentLobbyID}}};
	BackendService::Current().ExecuteCloudScript(
	    request, [](const CloudScriptResult&) { Log::Information("Disconnected"); },
	    [](const BackendError&) { Log::Information("Error disconnecting"); });
	CurrentLobbyID.clear();
	CurrentServerHostNameIPv4.clear();
	CurrentServerHostNameIPv6.clear();
}

engine::Task PlayFabLobby::RegisterPlayerForLobbyTask(std::string inPlayFabId, std::string inLobbyId)
{
	if (inLobbyId.empty())
	{
		Log::Error("Null lobby specified for register!");
		co_return;
	}
	const std::string& name = UserInfoHolder::UserName;
	const CloudScriptRequest request{"RegisterPlayerForLobby",
	                                 Json::Object{{"PlayFabId", inPlayFabId},
	                                              {"LobbyId", inLobbyId},
	                                              {"Name", !name.empty() ? name : "?!NotSetName"}}};
	const auto result = std::make_shared<PlayFabActionResult<CloudScriptResult>>();
	const PendingAction<CloudScriptResult> action(result);
	BackendService::Current().ExecuteCloudScript(request, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	if (result->m_IsSuccessful)
	{
		CurrentLobbyID = inLobbyId;
	}
	else
	{
		Log::Warning("Error executing CS: " + result->m_Error->Message);
	}
}
