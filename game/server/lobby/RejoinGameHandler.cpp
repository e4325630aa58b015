#include "game/server/lobby/RejoinGameHandler.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiNotice.h"
#include "game/backend/services/ActionResults.h"
#include "game/backend/services/BackendService.h"
#include "game/defs/match/GameMode.h"
#include "game/fx/audio/MusicManager.h"
#include "game/server/lobby/LobbyManager.h"

using engine::Log;
using engine::Preferences;

namespace
{

const engine::Registration<RejoinGameHandler> REJOIN_GAME_HANDLER("RejoinGameHandler");

} // namespace

// Nobody could answer it once the menu is gone.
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
	// Whoever has left it for good is not asked again.
	if (lobbyId.empty() || Preferences::Number("lobbyIdRejected") != 0)
	{
		co_return;
	}
	Log::Information("Doing test matchmake request to try to connect to old lobby...");
	const auto result = std::make_shared<PlayFabMatchMakeResult>();
	const PendingAction<MatchmakeResult> action(result);
	BackendService::Current().Matchmake({lobbyId, {}}, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	if (!result->m_IsSuccessful)
	{
		co_return;
	}
	Log::Information("Result of trying to connect to old lobby: " + result->m_ActionResult->Status);
	if (!result->m_ActionResult->ServerPort)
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
	LobbyManager* lobby = LobbyManager::Instance();
	if (**isRejoining && lobby != nullptr)
	{
		PlayFabLobby::StopSearching();
		const MatchmakeResult& match = *result->m_ActionResult;
		// Nobody else tells this process what kind of match it is.
		using Type = GameDefs::GameMode::GameModeType;
		GameDefs::GameMode::SetModeType(
		    engine::EnumFromName<Type>(Preferences::Text("lobbyMode")).value_or(Type::Regular));
		MusicManager::ForcePlayBattleMusic(true);
		lobby->ConnectToGroupMatchmakingGame(match.ServerIPV4Address, match.ServerIPV6Address,
		                                     std::to_string(*match.ServerPort), match.LobbyID, match.Ticket);
	}
}
