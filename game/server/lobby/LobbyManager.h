#pragma once

#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/core/scene/ComponentSingleton.h"

#include <string>

class LobbyGUIUpdater;

// Brings a client into a match: through matchmaking, with a party, or in a rematch directly after the last match.
// Errors lead back to the menu.
class LobbyManager final : public Singletons::ComponentSingleton<LobbyManager>
{
public:
	// Game mode of the next search; empty for the default.
	static inline std::string OverrideGameMode;

	// These cancel the current attempt.
	void HandleConnectToServer();
	void HandleConnectToServerRematch();
	// Connects to the server that the party's leader has found.
	void ConnectToGroupMatchmakingGame(std::string inIPv4, std::string inIPv6, std::string inPort,
	                                   std::string inLobbyId, std::string inTicket);
	// Cancels the attempt without a message: the player has found another match, or has been told about the failure
	// elsewhere.
	void AbandonAttempt() { BeginAttempt(); }

	// The player sees a general message; inErrorMessage is only logged.
	void HandleError(const std::string& inErrorMessage);
	// Shows that no match was found, instead of a connection error.
	void TellNoMatch();
	void OnPopUpResult();
	void Disconnected() { StartTask(SwitchToMainMenu()); }
	engine::Task SwitchToMainMenu();

	void StartShowingHints() { StartTask(ShowHints()); }
	void ClearData();
	void ActivateEventSystem();
	engine::Task ActivateEventSystemDelayed();

	LobbyGUIUpdater* LobbyGuiUpdater() const { return m_LobbyGUIUpdater.Get(); }

	void HandleCreated() override;
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void ResetConnectionErrorCount() { m_ConnectionErrorCount = 0; }
	void EnableAutomaticRetry() {}

private:
	using Result = PlayFabLobby::Result;

	engine::Task HideScreens();
	// Cancels earlier attempts and returns the number of the new one.
	int BeginAttempt();
	engine::Task FindMatch(int inAttempt);
	engine::Task JoinParty(int inAttempt, std::string inIPv4, std::string inIPv6, std::string inPort,
	                       std::string inLobbyId, std::string inTicket);
	engine::Task JoinRematch(int inAttempt);
	engine::Task CountElapsedTime(int inAttempt);
	engine::Task ShowLoading(int inAttempt);
	// Connects to the server that was found and reports the result.
	engine::Task Connect(int inAttempt, Result inResult);
	void HandleLeave();
	void ReportFailure(const ConnectToGameResult& inResult);
	void ReportSearchFailure(const ConnectToGameResult& inResult);
	void ReturnToMenu(const std::string& inTitle, const std::string& inMessage);
	engine::Task ReturnAfterError(int inTask);
	engine::Task ShowHints();

	engine::Ref<engine::SceneObject> m_Menu;
	engine::Ref<LobbyGUIUpdater> m_LobbyGUIUpdater;

	int m_ConnectTaskID = 0; // current attempt; tasks of older ones end
	int m_ConnectionErrorCount = 0;
	int m_TaskID = 0; // pending return to the menu
};
