#pragma once

// One of the player's four safes in the menu.
// STAND-IN: only the state; there is nothing to be seen of it yet.
class UiSafe
{
public:
	enum class SafeState : int
	{
		Empty = 0,
		OnCountDown = 1, // its drill is running
		Ready = 2,
		Locked = 3, // another one is drilled
		TapToDrill = 4,
		ReadyDirty = 5, // it is drilled, and the backend does not know it yet
		PurchaseSafe = 6
	};

	static SafeState CalculateState(int inSlotId);
};
