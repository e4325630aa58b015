#pragma once

#include <functional>
#include <string>
#include <vector>

// Onboarding: a dialog that explains each menu on the player's first visit. Saves with the account which ones have been
// read.
class AdvisorManager
{
public:
	static constexpr const char* PrefabName = "AdvisorDialog";

	// inAdvisor is one of the lists in `GlobalStrings`. Returns false if the player has read it, or if another one is
	// open. It isn't queued then: the menu asks again on the next visit.
	static bool ShowAdvisor(const std::vector<std::string>& inAdvisor, std::function<void()> inOnClose = {});
	// Saves that the player has read the open dialog.
	static void OnCompleted();
	// Call it when the menu is destroyed, and the open dialog with it.
	static void Forget() { advisorName.clear(); }

private:
	static inline std::string advisorName; // ID of the open one, or empty
};
