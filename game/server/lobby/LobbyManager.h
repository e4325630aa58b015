#pragma once

#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/core/scene/ComponentSingleton.h"

#include <string>

class LobbyGUIUpdater;

// Brings a client from "play" into a match: through matchmaking, along with a party, or straight on after the match
// before. Whatever goes wrong on the way leads back to the menu.
class LobbyManager final : public Singletons::ComponentSingleton<LobbyManager>
{
public:
	// What the next search asks for; empty for the usual.
	static inline std::string OverrideGameMode;

	// Each of these gives up what was under way before.
	void HandleConnectToServer();
	void HandleConnectToServerRematch();
	// To the server that the party's leader has found.
	void ConnectToGroupMatchmakingGame(std::string inIPv4, std::string inIPv6, std::string inPort,
	                                   std::string inLobbyId, std::string inTicket);
	// The player has found something better, or somebody else has told him why it came to nothing.
	void AbandonAttempt() { BeginAttempt(); }

	// The message is for the log.
	void HandleError(const std::string& inErrorMessage);
	// No fault of his line: he may try again.
	void TellNoMatch();
	void OnPopUpResult();
	void Disconnected() { StartTask(SwitchToMainMenu()); }
	engine::Task SwitchToMainMenu();

	void StartShowingHints() { StartTask(ShowHints()); }
	void ClearData();
	void ActivateEventSystem();
	engine::Task ActivateEventSystemDelayed();
	void ResetConnectionErrorCount() { m_ConnectionErrorCount = 0; }
	void EnableAutomaticRetry() {}

	LobbyGUIUpdater* LobbyGuiUpdater() const { return m_LobbyGUIUpdater.Get(); }

	void HandleCreated() override;
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	using Result = PlayFabLobby::Result;

	engine::Task HideScreens();
	// What was due before no longer is.
	int BeginAttempt();
	engine::Task FindMatch(int inAttempt);
	engine::Task JoinParty(int inAttempt, std::string inIPv4, std::string inIPv6, std::string inPort,
	                       std::string inLobbyId, std::string inTicket);
	engine::Task JoinRematch(int inAttempt);
	engine::Task CountElapsedTime(int inAttempt);
	engine::Task ShowLoading(int inAttempt);
	// Connects to the server that was found, and reports.
	engine::Task Connect(int inAttempt, Result inResult);
	void HandleLeave();
	void ReportFailure(const ConnectToGameResult& inResult);
	void ReportSearchFailure(const ConnectToGameResult& inResult);
	void LeadBack(const std::string& inTitle, const std::string& inMessage);
	engine::Task ReturnAfterError(int inTask);
	engine::Task ShowHints();

	engine::Ref<engine::SceneObject> m_Menu;
	engine::Ref<LobbyGUIUpdater> m_LobbyGUIUpdater;

	int m_ConnectTaskID = 0; // the present attempt; older ones end at their next look at it
	int m_ConnectionErrorCount = 0;
	int m_TaskID = 0; // the return to the menu that is due
};
