#pragma once

#include "engine/maths/Vector.h"

// Strategy for moving a body. Each frame it gets the velocity and direction that the path agent wants.
class IMoveHandler
{
public:
	virtual ~IMoveHandler() = default;

	virtual void Update(const engine::Vector3& inVelocity, const engine::Vector3& inDirection) = 0;
	virtual void Activate() = 0;
	virtual void Deactivate() = 0;
};
