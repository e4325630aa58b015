#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

// Turns its object evenly for as long as it is switched on.
class RotationAnimation final : public engine::Component
{
public:
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_RotationSpeed = 0.0f; // degrees a second
	engine::Vector3 m_RotationAxis = engine::Vector3::Up();
};
