#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/backend/party/PartyGroup.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// Where a player stands between the menu and a match: with whom, whether they search, whether they have found one, and
// whom else he asks to be let in by. Whoever plays alone leads a party of one. Nobody else keeps any of that.
//
// The backend has the party as a group of values that all members read again and again. Screens hear what has changed.
class PlayerParty final : public engine::Component
{
public:
	enum class State : int
	{
		None = 0,
		Offline = 1,    // the player alone, without a number
		WaitName = 2,   // a number is being asked for
		Connecting = 3, // the backend makes the group
		WaitForConfirmation = 4,
		Connected = 5,
		TryToJoinMasterConnect = 6,
		GoingToGame = 7
	};
	static constexpr int JOINED = 1;     // the answer to a new member
	static constexpr int NO_ANSWER = -1; // the player hears of it otherwise

	engine::Event<> OnPlayersChanged;
	// It has one now, or did not get any.
	engine::Event<> OnNumberChanged;
	engine::Event<> OnSearchStarted;
	engine::Event<> OnSearchTimedOut;
	// To a member: where the leader goes.
	engine::Event<const PartyServer&> OnServerFound;
	// What another party has said.
	engine::Event<int> OnJoinAnswered;
	engine::Event<> OnJoined;
	engine::Event<> OnSentAway;

	// Each of these leaves the party before.
	void Lead(bool inIsCasual);
	void Leave();
	// Only once the other one has let him in. False for one to which nobody can go now.
	bool Join(const std::string& inId);

	// --- As the leader ---
	void AskForNumber();
	void Invite(const std::string& inFriendName);
	void Remove(const std::string& inName);
	void Search();

	State GetState() const { return !m_Stay->Wanted.empty() ? State::TryToJoinMasterConnect : m_Stay->Stage; }
	const std::string& Id() const { return m_Stay->Id; } // empty without a number
	bool IsLeader() const { return m_Stay->IsLeader; }
	bool IsCasual() const { return m_Stay->IsCasual; }
	bool IsSearching() const { return m_Stay->SearchBegan.has_value(); }
	const std::vector<PrelobbyUser>& Players() const { return m_Stay->Players; }
	const std::vector<std::string>& Invited() const { return m_Stay->Invited; }

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

private:
	// From the player's coming to his leaving. Answers that were asked for in one that is over find it gone.
	struct Stay
	{
		State Stage = State::None;
		bool IsCasual = false;
		bool IsLeader = false;
		std::string Id;
		std::vector<PrelobbyUser> Players;
		std::vector<std::string> Invited;
		std::vector<std::string> ToInvite;
		std::optional<std::int64_t> SearchBegan; // milliseconds
		std::string Wanted;                      // the other party that he asks to be let into
		bool IsLetIn = false;                    // there, though he does not know it yet
		float SecondsToRead = 0.0f;              // below 0 while the group is being read
		float SecondsSinceInvitation = 0.0f;
		engine::TaskHandle Asking; // for a number
	};

	static PrelobbyUser OwnUser();
	template <class Function>
	auto InThisStay(Function inFunction) const;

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

	std::shared_ptr<Stay> m_Stay = std::make_shared<Stay>(); // never none
};
