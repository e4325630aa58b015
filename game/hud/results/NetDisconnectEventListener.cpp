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

// After the match the server ends before those who stay on the last screen, and nothing is wrong. But from a quick
// match it takes everybody on to the next one: who loses his line there hears of it, and is asked whether he wants to
// go back.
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
		// Or it would report the same failure in its own way, and lead back a second time.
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
