#pragma once

#include "game/backend/party/PrelobbyUser.h"
#include "game/core/scene/ComponentSingleton.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class Json;
class PrelobbyController;
class UiLobbyController;
struct PartyGroup;

namespace engine
{
class InputField;
}

// The party that plays together: whoever starts a match from the menu leads one, be he alone. Friends join it by its
// id. The backend keeps it as a group of values that all members read again and again; the leader's match stands there
// as soon as it is found, and the others follow him.
class PrelobbyManagerRest final : public Singletons::ComponentSingleton<PrelobbyManagerRest>
{
public:
	enum class State : int
	{
		None = 0,
		Offline = 1,    // the player alone, without an id
		WaitName = 2,   // an id is being asked for
		Connecting = 3, // the backend makes the group
		WaitForConfirmation = 4,
		Connected = 5,
		TryToJoinMasterConnect = 6,
		GoingToGame = 7
	};

	static inline std::string SessionTicket; // never to be logged

	std::vector<std::string> InvitedFriends; // to the present party

	void StartCasualPrelobby() { StartPrelobby(true); }
	void StartRankedPrelobby() { StartPrelobby(false); }
	// Asks for the party's id, or copies the one that it has.
	void SearchLobbyIdPressed();
	void SendPlayInvitation(const std::string& inFriendName);
	// The old party is left once the new one has let him in.
	void JoinSelectedId(const std::string& inPrelobbyId);
	// With the Enter key, or the button beside the field. Whoever only leaves the field has not made up his mind.
	void LobbyIdNumberEntered(const std::string& inText);
	void JoinEnteredId() { LobbyIdNumberEntered({}); }
	void RemovePlayerPressed(std::string inName);
	void BattleButtonPressed();
	void ClosePrelobbyPressed();
	void CancelPrelobby() { ExitManager(); }

	// The search came to nothing.
	void MatchMakingCanceled() { ExitManager(); }
	// The leader's search has found a server; the others follow him there.
	void SetMatchResult(const std::string& inIPv4, const std::string& inIPv6, const std::string& inPort,
	                    const std::string& inLobbyId, const std::string& inTicket);

	State GetState() const { return _state; }
	const std::string& PrelobbyId() const { return _prelobbyName; }
	const std::vector<PrelobbyUser>& Players() const { return _playersList; }

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void StartPrelobby(bool inIsCasual);
	void Select(bool inIsCasual);
	static PrelobbyUser OwnUser();

	// Answers to a party that was left meanwhile do not count.
	std::function<bool()> IsStillHere() const;
	engine::Task AskForId();
	void ConnectMaster();
	engine::Task ConnectMasterLater();

	void SendInvitations();
	void CheckSetWaitTimer();
	void ReadGroup();
	void GetSharedData(const PartyGroup& inGroup);
	void CheckPlayerList(const PartyGroup& inGroup);
	void FollowLeader(const std::string& inServer);

	void HandleJoinAnswer(int inResult, const std::string& inPrelobbyId, State inStateBefore);
	void ReturnTo(State inState);
	void EnterJoined(const PartyGroup& inGroup);

	engine::Task SetMatchmakerStarted();
	void ShowLobby();
	void ExitManager();
	void HandleMatchMissed();
	static engine::Task ReturnToMainMenu();
	void LeaveGroup();

	engine::Ref<PrelobbyController> Ranked;
	engine::Ref<PrelobbyController> Casual;
	engine::Ref<UiLobbyController> Lobby;
	engine::Ref<engine::InputField> InputText;

	engine::Ref<PrelobbyController> _selectedLobby;
	State _state = State::None;
	std::vector<PrelobbyUser> _playersList;
	bool _isCasual = false;
	bool _isOwner = false;
	std::string _prelobbyName; // the id; empty without one
	std::string _readId;       // as it was answered
	std::string m_JoinedId;    // of a party that has let him in and isn't known yet
	bool _matchmakerStarted = false;
	float _waitTimer = 0.0f; // seconds to the next look at the group; below 0 while it is being read
	std::vector<std::string> ToInviteFriends;
	float _toInviteTimer = 0.0f;
	engine::TaskHandle _webRequest;
	int m_Party = 0; // counts the parties that this player was in

	static inline std::int64_t _matchmakerTime = 0; // milliseconds
};
