#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/backend/party/PartyGroup.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The player's party, from the menu to the match: its members, the state of its search, and the party that the player
// has asked to join. A single player leads a party of one. No other class stores this state.
//
// The backend stores a party as shared data that all members poll. Events notify the screens of changes.
class PlayerParty final : public engine::Component
{
public:
	enum class State : int
	{
		None = 0,
		Offline = 1,    // alone, without a party ID
		WaitName = 2,   // requesting a party number
		Connecting = 3, // the backend is creating the group
		WaitForConfirmation = 4,
		Connected = 5,
		TryToJoinMasterConnect = 6,
		GoingToGame = 7
	};
	static constexpr int JOINED = 1;     // result for a new member
	static constexpr int NO_ANSWER = -1; // request failed; the error is shown elsewhere

	engine::Event<> OnPlayersChanged;
	// The party number was received, or the request for it failed.
	engine::Event<> OnNumberChanged;
	engine::Event<> OnSearchStarted;
	engine::Event<> OnSearchTimedOut;
	// For members: the server that the leader has found.
	engine::Event<const PartyServer&> OnServerFound;
	// The result of a request to join another party.
	engine::Event<int> OnJoinAnswered;
	engine::Event<> OnJoined;
	engine::Event<> OnRemoved;

	// These leave the current party.
	void Lead(bool inIsCasual);
	void Leave();
	// Leaves the current party only once the other one has accepted the player. Returns false if the player can't join
	// it now.
	bool Join(const std::string& inId);

	// --- As the leader ---
	void AskForNumber();
	void Invite(const std::string& inFriendName);
	void Remove(const std::string& inName);
	void Search();

	State GetState() const
	{
		return !m_Membership->Wanted.empty() ? State::TryToJoinMasterConnect : m_Membership->Stage;
	}
	const std::string& Id() const { return m_Membership->Id; } // empty without a party number
	bool IsLeader() const { return m_Membership->IsLeader; }
	bool IsCasual() const { return m_Membership->IsCasual; }
	bool IsSearching() const { return m_Membership->SearchBegan.has_value(); }
	const std::vector<PrelobbyUser>& Players() const { return m_Membership->Players; }
	const std::vector<std::string>& Invited() const { return m_Membership->Invited; }

	void HandleEnabled() override;
	void HandleUpdate() override;

private:
	// One membership in a party. Responses to requests of an earlier one are ignored.
	struct Membership
	{
		State Stage = State::None;
		bool IsCasual = false;
		bool IsLeader = false;
		std::string Id;
		std::vector<PrelobbyUser> Players;
		std::vector<std::string> Invited;
		std::vector<std::string> ToInvite;
		std::optional<std::int64_t> SearchBegan; // milliseconds
		std::string Wanted;                      // ID of the party to join
		bool IsLetIn = false;                    // accepted there, data not read yet
		float SecondsToRead = 0.0f;              // until the next poll; below 0 while polling
		float SecondsSinceInvitation = 0.0f;
		engine::TaskHandle Asking; // request for a party number
	};

	static PrelobbyUser OwnUser();
	template <class Function>
	auto DuringMembership(Function inFunction) const;

	engine::Task ReadNumber();
	void Create();
	engine::Task CreateLater();
	void SendInvitations();
	void Read();
	void Look(const PartyGroup& inGroup);
	void FollowLeader(const std::string& inServer);
	void HandleJoinAnswer(int inResult);
	void Enter(const PartyGroup& inGroup);
	void BeginSearch();
	void GoToMatch();
	void HandleMatchFound(const PartyServer& inServer);
	void HandleMatchMissed();

	std::shared_ptr<Membership> m_Membership = std::make_shared<Membership>(); // never null
};
