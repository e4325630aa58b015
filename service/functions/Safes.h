#pragma once

#include "service/accounts/Account.h"

#include <array>
#include <optional>

namespace service
{

// A player's four places for safes, of which one at a time is drilled.
class SafeSlots
{
public:
	static constexpr int COUNT = 4;
	static constexpr int NONE = -1;
	// A player's clock may run a little ahead of ours.
	static constexpr Milliseconds TOLERANCE = 5 * SECOND;

	struct Slot
	{
		int SafeId = NONE;
		int Rank = 0; // at which it was won
		bool IsDrilled = false;
	};

	// Finishes the drilling when its time is over.
	SafeSlots(const RequestContext& inContext, Account& inAccount);

	// The rules refuse a number that is no slot, and an empty one.
	Slot& Filled(int inSlot);
	bool IsDrilling(int inSlot) const { return m_Drilling == inSlot; }
	// Until it opens for nothing, in the player's favour.
	Milliseconds TimeLeft(int inSlot);

	void StartDrill(int inSlot);
	void FinishDrill();
	// Takes the safe out.
	Slot Empty(int inSlot);
	// None when no slot is free.
	std::optional<int> Give(int inSafeId, int inRank);
	void GiveInto(int inSlot, int inSafeId, int inRank);

	// Back into the account.
	void Store();

private:
	const RequestContext& m_Context;
	Account& m_Account;
	std::array<Slot, COUNT> m_Slots;
	int m_Drilling = NONE;
	Milliseconds m_DrillStart = NONE;
};

// Draws what lies in a safe, and gives it to the player. The result is what he is shown.
Json OpenSafe(const RequestContext& inContext, Account& inAccount, int inSafeId, int inRank);

} // namespace service
