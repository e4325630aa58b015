#pragma once

#include "engine/core/Component.h"

// Switches its object off after a while, and at least a frame.
class DeactivateAfter final : public engine::Component
{
public:
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Run();

	float m_After = 1.0f;
};
