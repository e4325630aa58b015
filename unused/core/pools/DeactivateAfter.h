#pragma once

#include "engine/core/Component.h"

// Deactivates its object after some seconds, at the earliest in the next frame.
class DeactivateAfter final : public engine::Component
{
public:
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Run();

	float m_After = 1.0f;
};
