#pragma once

#include "service/accounts/Account.h"

#include <array>
#include <optional>

namespace service
{

// A player's four slots for safes. Only one safe is drilled at a time.
class SafeSlots
{
public:
	static constexpr int COUNT = 4;
	static constexpr int NONE = -1;
	// The clock of a player's machine may be slightly ahead of the server's.
	static constexpr Milliseconds TOLERANCE = 5 * SECOND;

	struct Slot
	{
		int SafeId = NONE;
		int Rank = 0; // of the player when it was won
		bool IsDrilled = false;
	};

	// Finishes the drill if its time is over.
	SafeSlots(const RequestContext& inContext, Account& inAccount);

	// Returns the slot. Throws a RuleViolation if there is no such slot or it is empty.
	Slot& Filled(int inSlot);
	bool IsDrilling(int inSlot) const { return m_Drilling == inSlot; }
	// Returns the time until the safe opens for free, minus the tolerance for a running drill.
	Milliseconds TimeLeft(int inSlot);

	void StartDrill(int inSlot);
	void FinishDrill();
	// Removes and returns the safe.
	Slot Empty(int inSlot);
	// Returns the slot, or std::nullopt if all are full.
	std::optional<int> Give(int inSafeId, int inRank);
	void GiveInto(int inSlot, int inSafeId, int inRank);

	// Writes the slots back to the account.
	void Store();

private:
	const RequestContext& m_Context;
	Account& m_Account;
	std::array<Slot, COUNT> m_Slots;
	int m_Drilling = NONE;
	Milliseconds m_DrillStart = NONE;
};

// Draws the contents of a safe and gives them to the player. Returns them for display.
Document OpenSafe(const RequestContext& inContext, Account& inAccount, int inSafeId, int inRank);

} // namespace service
