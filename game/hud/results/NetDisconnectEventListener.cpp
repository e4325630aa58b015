#include "game/hud/results/NetDisconnectEventListener.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "engine/ui/UiManager.h"
#include "game/backend/account/PfBridge.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GameMode.h"
#include "game/hud/results/EndScreenHUD.h"
#include "game/hud/status/HUDBase.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/lobby/LobbyManager.h"

using engine::Log;
using TextLocalization::TextBase;

namespace
{

const engine::Registration<NetDisconnectEventListener>
    NET_DISCONNECT_EVENT_LISTENER_REGISTRATION("NetDisconnectEventListener");

// Returns whether the disconnect was expected: after the match, the server may end before the clients that stay on the
// last screen. But after a casual match it moves all clients to the next one. A player who loses the connection there
// is told so, and asked whether they want to rejoin.
bool LeaveFinishedMatch()
{
	using State = GameModeBase::GameModeState;
	const GameModeBase* mode = GameManager::CurrentGameMode();
	const State state = mode != nullptr ? mode->GameState() : State::Unknown;
	EndScreenHUD* screen =
	    state == State::End || state == State::Quit ? engine::FindComponent<EndScreenHUD>() : nullptr;
	if (screen == nullptr)
	{
		return false;
	}
	if (GameDefs::GameMode::IsCasual() && state == State::End && !screen->WasLeaveClicked())
	{
		screen->Stay();
		return false;
	}
	screen->OnLeaveGameClicked();
	return true;
}

} // namespace

void NetDisconnectEventListener::Disconnected(engine::Connection& inServer)
{
	if (engine::Network::IsClient())
	{
		HandleDisconnect(inServer.DisconnectToken(), inServer.Id());
	}
}

void NetDisconnectEventListener::ConnectRefused(const engine::EndPoint&, const engine::TokenHandle& inToken)
{
	HandleDisconnect(inToken, 0);
}

void NetDisconnectEventListener::HandleDisconnect(const engine::TokenHandle& inToken, std::uint32_t inConnectionId)
{
	try
	{
		for (const char* element : {"HUD", "SelectCharacter", "SelectCharacter2", "MostValuablePlayer"})
		{
			engine::UiManager::Hide(element);
		}
		HUDBase::UnlockCurosr();
		NextGameHandler::StartRandomGameModeFlag = false;
		// Otherwise the lobby would report the same failure again, and return to the menu a second time.
		if (LobbyManager* lobby = LobbyManager::Instance())
		{
			lobby->AbandonAttempt();
		}
		if (!LeaveFinishedMatch())
		{
			ShowReason(inToken, inConnectionId);
		}
	}
	catch (const std::exception& error)
	{
		Log::Error("HandleDisconnect Exception :\n" + std::string(error.what()));
	}
}

void NetDisconnectEventListener::ShowReason(const engine::TokenHandle& inToken, std::uint32_t inConnectionId)
{
	const std::string id = std::to_string(inConnectionId);
	const auto* reason = dynamic_cast<const NetDisconnectToken*>(inToken.get());
	if (reason == nullptr)
	{
		Log::Error("NetDisconnectEventListener.Disconnected. Null NetDisconnectToken. ConnectionId == " + id);
		PfBridge::PerformError();
		return;
	}
	const std::string& key = reason->ErrorMessage;
	if (key.empty())
	{
		Log::Error("NetDisconnectEventListener.Disconnected. Invalid custom ErrorMessage. ConnectionId == " + id);
		PfBridge::PerformError();
		return;
	}
	Log::Error("NetDisconnectEventListener.Disconnect. ConnectionId == " + id + ". ErrorMessage == " + key);
	const std::string message = TextBase::GetRaw(key).value_or("");
	if (key == "Error_Sync_Inactivity_Message")
	{
		PfBridge::PerformError(message, TextBase::GetRaw("Error_Sync_Inactivity_Title").value_or(""),
		                       InactivityTemplateName);
		return;
	}
	PfBridge::PerformError(message);
}
