#pragma once

#include <functional>
#include <string>
#include <vector>

// Explains each place of the menu when the player comes there for the first time. What he has read is kept with his
// account.
class AdvisorManager
{
public:
	static constexpr const char* PrefabName = "AdvisorDialog";

	// One of the sets of `GlobalStrings`. False when it has been read, or another one is open; it is lost then, and
	// asked for again when its place is reached again.
	static bool ShowAdvisor(const std::vector<std::string>& inAdvisor, std::function<void()> inOnClose = {});
	// The open one has been read.
	static void OnCompleted();
	// The menu is gone with whatever was open.
	static void Forget() { advisorName.clear(); }

private:
	static inline std::string advisorName; // the open one's id; empty for none
};
