#pragma once

#include "engine/maths/Vector.h"

// What a body needs of its path agent.
class IAIPath
{
public:
	// Zero: the body stops.
	virtual const engine::Vector3& Target() const = 0;
	virtual void SetTarget(const engine::Vector3& inTarget) = 0;
	// Without it the body heads straight for its target.
	virtual bool UsePathFinding() const = 0;
	virtual void SetUsePathFinding(bool inUsePathFinding) = 0;
	virtual const engine::Vector3& AgentDirection() const = 0;
	virtual const engine::Vector3& AgentVelocity() const = 0;

protected:
	~IAIPath() = default;
};
