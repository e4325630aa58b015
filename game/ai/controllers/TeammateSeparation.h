#pragma once

#include "engine/core/SceneObject.h"

class AIAgentPath;
class HumanMemory;

// Separation steering: paths to a drill all end at the same point, and bodies don't collide. Of two teammates who would
// stand inside each other, one steps aside, and stays there until it gets another destination or the teammate has left.
// Of two who run inside each other, the one behind slows down.
class TeammateSeparation
{
public:
	TeammateSeparation(const HumanMemory& inMemory, const AIAgentPath& inPath) : m_Memory(inMemory), m_Path(inPath) {}

	// Returns the velocity to use in place of that of the path. Call it each frame.
	engine::Vector3 Adjust(const engine::Vector3& inPathVelocity);
	// Whether the body ignores its path.
	bool IsAside() const { return m_IsAside; }

private:
	void StepAside();
	bool IsInTeammateAhead(const engine::Vector3& inPathVelocity) const;
	// Only finds teammates who move at about this velocity. Returns nullptr if there are none.
	const HumanMemory* FindTeammateAt(const engine::Vector3& inPlace, float inRoom,
	                                  const engine::Vector3& inVelocity = {}) const;
	bool FindPlace(const engine::Vector3& inTeammate);

	const HumanMemory& m_Memory;
	const AIAgentPath& m_Path;
	bool m_IsInTeammate = false; // while running
	bool m_IsAside = false;
	engine::Vector3 m_Left;  // where the body stood
	engine::Vector3 m_Place; // where it steps to
	double m_NextLook = 0.0;
	double m_StepUntil = 0.0;
};
