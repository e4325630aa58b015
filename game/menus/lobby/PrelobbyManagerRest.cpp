#include "game/menus/lobby/PrelobbyManagerRest.h"

#include "engine/core/Fields.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiManager.h"
#include "game/backend/services/Metrics.h"
#include "game/core/messages/Messenger.h"
#include "game/core/scene/AppPauseWatcher.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/fx/audio/MusicManager.h"
#include "game/menus/format/MenuNotices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/lobby/PrelobbyController.h"
#include "game/menus/lobby/UiLobbyController.h"
#include "game/menus/lobby/UiPrelobbyScreens.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/tooltips/TooltipManager.h"
#include "game/server/lobby/LobbyManager.h"

#include <iterator>

using engine::UiManager;
using GameDefs::GameMode;
using NewMenus::Utils::GetText;
using NewMenus::Utils::ShowNotification;

namespace
{

const engine::Registration<PrelobbyManagerRest> PRELOBBY_MANAGER_REST("PrelobbyManagerRest");

constexpr const char* BLOCK_SCREEN = "BlockScreen";

// Common to all ways into a match.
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

void PrelobbyManagerRest::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	m_Party = GetComponent<PlayerParty>();
	m_Party->OnNumberChanged.Add(this, &PrelobbyManagerRest::HandleNumberChanged);
	m_Party->OnPlayersChanged.Add(this, &PrelobbyManagerRest::HandlePlayersChanged);
	m_Party->OnSearchStarted.Add(this, &PrelobbyManagerRest::HandleSearchStarted);
	m_Party->OnSearchTimedOut.Add(this, &PrelobbyManagerRest::HandleSearchTimedOut);
	m_Party->OnServerFound.Add(this, &PrelobbyManagerRest::HandleServerFound);
	m_Party->OnJoinAnswered.Add(this, &PrelobbyManagerRest::HandleJoinAnswered);
	m_Party->OnJoined.Add(this, &PrelobbyManagerRest::HandleJoined);
	m_Party->OnRemoved.Add(this, &PrelobbyManagerRest::HandleRemovedFromParty);
}

void PrelobbyManagerRest::HandleEnabled()
{
	Messenger<std::string>::Listen(this, Messages::PrelobbyRemovePlayer, &PrelobbyManagerRest::RemovePlayerPressed);
	Listen(InputText->OnSubmitted, &PrelobbyManagerRest::LobbyIdNumberEntered);
	for (const engine::Ref<PrelobbyController>& screen : {Casual, Ranked})
	{
		screen->OnClosePressed.Add(this, &PrelobbyManagerRest::ClosePrelobbyPressed);
	}
}

// --- The party ---

PrelobbyController& PrelobbyManagerRest::Screen() const
{
	return m_Party->IsCasual() ? *Casual : *Ranked;
}

void PrelobbyManagerRest::StartPrelobby(bool inIsCasual)
{
	m_Party->Lead(inIsCasual);
	OpenParty();
}

void PrelobbyManagerRest::OpenParty()
{
	UiManager::SendGameEvent(m_Party->IsCasual() ? "OpenCasualPrelobby" : "OpenRankedPrelobby");
	Screen().SetData(m_Party->IsLeader(), m_Party->Id(), m_Party->IsCasual());
}

void PrelobbyManagerRest::SearchLobbyIdPressed()
{
	if (m_Party->IsSearching() || GetState() == State::None)
	{
		return;
	}
	if (Screen().LobbyIdIsAssigned)
	{
		Screen().CopyIdToClipboard();
		return;
	}
	Screen().StartPwf();
	m_Party->AskForNumber();
}

void PrelobbyManagerRest::HandleNumberChanged()
{
	Screen().SetLobbyId(m_Party->Id());
	if (m_Party->Id().empty())
	{
		ShowNotification(GlobalStrings::ErrorSyncTitle);
	}
}

void PrelobbyManagerRest::HandlePlayersChanged()
{
	Screen().FillPlayers(m_Party->IsLeader(), m_Party->Players());
	if (m_Party->IsSearching())
	{
		ShowLobby();
	}
}

void PrelobbyManagerRest::SendPlayInvitation(const std::string& inFriendName)
{
	if (GetState() == State::None)
	{
		// Invited from the friends' screen, before there is a party.
		StartCasualPrelobby();
	}
	if (GetState() == State::Offline)
	{
		SearchLobbyIdPressed();
	}
	m_Party->Invite(inFriendName);
}

void PrelobbyManagerRest::HandleRemovedFromParty()
{
	ExitManager();
	ShowNotification(GlobalStrings::StrNotificationRemovedPrelobby);
}

// --- Joining another party ---

void PrelobbyManagerRest::LobbyIdNumberEntered(const std::string&)
{
	const std::string id = InputText->Text();
	InputText->SetText({});
	JoinSelectedId(id);
}

void PrelobbyManagerRest::JoinSelectedId(const std::string& inPrelobbyId)
{
	if (m_Party->Join(inPrelobbyId))
	{
		UiManager::Show(BLOCK_SCREEN);
		Tipvane::TooltipManager::HideAll();
	}
}

void PrelobbyManagerRest::HandleJoinAnswered(int inResult)
{
	constexpr const char* REFUSALS[] = {
	    GlobalStrings::StrNotificationNoPrelobby, nullptr, GlobalStrings::StrNotificationMatchmakingStarted,
	    GlobalStrings::StrNotificationFullPrelobby, GlobalStrings::StrNotificationRankedUnlocked};
	UiManager::Hide(BLOCK_SCREEN);
	if (inResult == PlayerParty::NO_ANSWER)
	{
		return;
	}
	if (inResult != PlayerParty::JOINED && inResult >= 0 && inResult < static_cast<int>(std::size(REFUSALS)))
	{
		ShowNotification(REFUSALS[inResult]);
	}
	if (MainMenuManager* menu = MainMenuManager::Instance())
	{
		menu->OnLobbyInvitationAccepted();
	}
}

void PrelobbyManagerRest::HandleJoined()
{
	if (LobbyManager* lobby = LobbyManager::Instance())
	{
		lobby->AbandonAttempt();
	}
	MusicManager::StopBattleMusic(); // from the player's own search
	OpenParty();
	// An invitation can be accepted on another page of the same screen.
	Screen().GetComponent<UiPrelobbyScreen>()->TabSelected(0);
}

// --- Into the match ---

void PrelobbyManagerRest::BattleButtonPressed()
{
	if (!m_Party->IsLeader() || m_Party->IsSearching() || GetState() == State::TryToJoinMasterConnect)
	{
		return;
	}
	AppPauseWatcher::PassedTime = 0;
	PrepareMatch(m_Party->IsCasual());
	m_Party->Search();
	LobbyManager::Instance()->HandleConnectToServer();
	Metrics::StartButtonPressed(m_Party->IsCasual() ? "Casual" : "Regular", Players().size() > 1);
}

void PrelobbyManagerRest::HandleServerFound(const PartyServer& inServer)
{
	PrepareMatch(m_Party->IsCasual());
	LobbyManager::Instance()->ConnectToGroupMatchmakingGame(inServer.IPv4, inServer.IPv6, inServer.Port,
	                                                        inServer.LobbyId, inServer.Ticket);
}

engine::Task PrelobbyManagerRest::ShowSearch()
{
	while (UiManager::AreClicksDisabled())
	{
		co_await engine::Seconds(0.6);
	}
	// The search may have been cancelled meanwhile.
	if (m_Party->IsSearching())
	{
		Screen().SearchingStarted();
		ShowLobby();
		UiManager::SendGameEvent("OpenMatchLobbyPWF");
	}
}

void PrelobbyManagerRest::ShowLobby()
{
	Lobby->SetData(m_Party->IsLeader(), Players(),
	               GetText(m_Party->IsCasual() ? GlobalStrings::StrMainQuick : GlobalStrings::StrMainRanked));
}

void PrelobbyManagerRest::HandleSearchTimedOut()
{
	ExitManager();
	LobbyManager::Instance()->TellNoMatch();
}

// --- Leaving ---

void PrelobbyManagerRest::LeaveSearch()
{
	// After the first click of a double click, the player is already leaving.
	if (m_Party->IsSearching())
	{
		LobbyManager::Instance()->Disconnected();
	}
}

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
	m_Party->Leave();
}

engine::Task PrelobbyManagerRest::ReturnToMainMenu()
{
	engine::Until canClick([] { return !UiManager::AreClicksDisabled(); });
	co_await canClick;
	UiManager::SendGameEvent("OpenMainMenu");
}
