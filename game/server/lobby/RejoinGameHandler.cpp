#include "game/server/lobby/RejoinGameHandler.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiNotice.h"
#include "game/backend/services/ActionResults.h"
#include "game/backend/services/BackendService.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GameMode.h"
#include "game/fx/audio/MusicManager.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/lobby/LobbyManager.h"

using engine::Log;
using engine::Preferences;
using TextLocalization::TextBase;

namespace
{

const engine::Registration<RejoinGameHandler> REJOIN_GAME_HANDLER("RejoinGameHandler");

using ModeType = GameDefs::GameMode::GameModeType;

// Only the preferences know the game mode of that match.
ModeType ModeOfOldMatch()
{
	return engine::EnumFromName<ModeType>(Preferences::Text("lobbyMode")).value_or(ModeType::Regular);
}

} // namespace

// Hides the question, because the player can't answer it without the menu.
void RejoinGameHandler::HandleDestroyed()
{
	if (m_Question)
	{
		m_Question->Hide();
	}
}

engine::Task RejoinGameHandler::CheckForOldLobbyToRejoin()
{
	const std::string lobbyId = Preferences::Text("lobbyId");
	// The player has already declined.
	if (lobbyId.empty() || Preferences::Number("lobbyIdRejected") != 0)
	{
		co_return;
	}
	// A tutorial can't be rejoined: its bots and hints have lost their player, who would be unable to move. The menu
	// offers a new one instead.
	if (ModeOfOldMatch() == ModeType::Tutorial)
	{
		co_return;
	}
	Log::Information("Doing test matchmake request to try to connect to old lobby...");
	MatchmakeResult match = co_await RequestMatch(lobbyId);
	if (!match.ServerPort)
	{
		Log::Information("Player cannot connect to old lobby.");
		co_return;
	}
	Log::Information("Player can still connect to old lobby, showing UI to let user decide...");
	const auto isRejoining = std::make_shared<std::optional<bool>>();
	engine::NoticeRequest notice;
	notice.Template = "Rejoin_Info_Popup";
	notice.Buttons = {{.Name = "Abandon - Button",
	                   .Action =
	                       [isRejoining] {
		                       Preferences::SetNumber("lobbyIdRejected", 1);
		                       *isRejoining = false;
	                       }},
	                  {.Name = "Rejoin - Button", .Action = [isRejoining] { *isRejoining = true; }}};
	m_Question = engine::UiManager::ShowNotice(notice);
	engine::Until hasChosen([isRejoining] { return isRejoining->has_value(); });
	co_await hasChosen;
	if (!**isRejoining)
	{
		co_return;
	}
	// The server may have closed while the player was deciding.
	match = co_await RequestMatch(lobbyId);
	if (match.ServerPort)
	{
		Rejoin(match);
	}
	else
	{
		engine::UiManager::ShowNotice({.Template = "MainMenu_Notification",
		                               .Seconds = 5.0f,
		                               .Title = TextBase::GetRaw("Error_Disconnected_Match_Ended").value_or("")});
	}
}

engine::TaskOf<MatchmakeResult> RejoinGameHandler::RequestMatch(std::string inLobbyId)
{
	const auto result = std::make_shared<PlayFabMatchMakeResult>();
	const PendingAction<MatchmakeResult> action(result);
	BackendService::Current().Matchmake({inLobbyId, {}}, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	const MatchmakeResult match = result->m_IsSuccessful ? *result->m_ActionResult : MatchmakeResult();
	Log::Information("Result of trying to connect to old lobby: " + match.Status);
	co_return match;
}

void RejoinGameHandler::Rejoin(const MatchmakeResult& inMatch)
{
	LobbyManager* lobby = LobbyManager::Instance();
	if (lobby == nullptr)
	{
		return;
	}
	PlayFabLobby::StopSearching();
	GameDefs::GameMode::SetModeType(ModeOfOldMatch());
	MusicManager::ForcePlayBattleMusic(true);
	lobby->ConnectToGroupMatchmakingGame(inMatch.ServerIPV4Address, inMatch.ServerIPV6Address,
	                                     std::to_string(*inMatch.ServerPort), inMatch.LobbyID, inMatch.Ticket);
	// Each attempt to join clears it, so set it last. False if the player's friends have gone on to a new match.
	NextGameHandler::IsRejoinedMatch = inMatch.LobbyID == Preferences::Text("lobbyId");
}
