#pragma once

#include "game/backend/party/PlayerParty.h"
#include "game/core/scene/ComponentSingleton.h"

#include <string>
#include <vector>

class PrelobbyController;
class UiLobbyController;

namespace engine
{
class InputField;
}

// Party management in the menu: a player who starts a match leads a party, even alone, and friends join it by its ID.
// The party's state is in PlayerParty, on the same object.
class PrelobbyManagerRest final : public Singletons::ComponentSingleton<PrelobbyManagerRest>
{
public:
	using State = PlayerParty::State;

	void StartCasualPrelobby() { StartPrelobby(true); }
	void StartRankedPrelobby() { StartPrelobby(false); }
	// Requests the party's ID, or copies it if there is one.
	void SearchLobbyIdPressed();
	void SendPlayInvitation(const std::string& inFriendName);
	// Leaves the old party only once the new one has admitted the player.
	void JoinSelectedId(const std::string& inPrelobbyId);
	// Called by the Enter key and by the button beside the field, but not when the player only leaves the field.
	void LobbyIdNumberEntered(const std::string& inText);
	void JoinEnteredId() { LobbyIdNumberEntered({}); }
	void RemovePlayerPressed(std::string inName) { m_Party->Remove(inName); }
	void BattleButtonPressed();
	void ClosePrelobbyPressed();
	// A member only leaves the party, which goes on searching.
	void LeaveSearch();
	void CancelPrelobby() { ExitManager(); }

	State GetState() const { return m_Party->GetState(); }
	const std::string& PrelobbyId() const { return m_Party->Id(); }
	const std::vector<PrelobbyUser>& Players() const { return m_Party->Players(); }
	const std::vector<std::string>& InvitedFriends() const { return m_Party->Invited(); }

	void HandleCreated() override;
	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void StartPrelobby(bool inIsCasual);
	void OpenParty();
	PrelobbyController& Screen() const;

	void HandleNumberChanged();
	void HandlePlayersChanged();
	void HandleSearchStarted() { StartTask(ShowSearch()); }
	void HandleSearchTimedOut();
	void HandleServerFound(const PartyServer& inServer);
	void HandleJoinAnswered(int inResult);
	void HandleJoined();
	void HandleRemovedFromParty();

	engine::Task ShowSearch();
	void ShowLobby();
	void ExitManager();
	static engine::Task ReturnToMainMenu();

	engine::Ref<PrelobbyController> Ranked;
	engine::Ref<PrelobbyController> Casual;
	engine::Ref<UiLobbyController> Lobby;
	engine::Ref<engine::InputField> InputText;

	engine::Ref<PlayerParty> m_Party;
};
