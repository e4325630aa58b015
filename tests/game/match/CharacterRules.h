#pragma once

#include <map>
#include <set>
#include <string>
#include <utility>

namespace engine
{
class SceneObject;
}

class HumanStatus;

// Returns the body that the client shows for a character: its own, or that of a heavy unit. nullptr while it loads.
const engine::SceneObject* FindVisibleBody(const engine::SceneObject& inCharacter);

// Checks how a client shows the other characters of a match, players and bots: their masks, weapons, bodies, outlines
// and deaths.
class CharacterRules
{
public:
	// Call it once per frame.
	void Check();
	// Call it at the end of the match.
	void ExpectNoFaults() const;

private:
	void CheckDeath(const HumanStatus& inStatus);
	void CheckLife(const HumanStatus& inStatus);

	std::map<std::pair<int, std::string>, double> m_Since; // game time of a fault's first frame, by character and fault
	std::map<std::string, std::string> m_Faults;           // those that lasted too long, with their moment
	std::map<int, double> m_Lives;                         // last game time at which a character was alive
	int m_Ragdolls = 0;
	int m_HastyRagdolls = 0; // before the death animation was seen
	int m_Frames = 0;
};
