#pragma once

#include "engine/core/Component.h"

// Shows as much of a menu's stage from side to side on a high screen as on a wide one: whoever stands at the edge, and
// the barrel in his hand, are not cut off. Beside a camera.
class FixedHorizontalFov final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription&) {}

private:
	void Fit();

	float m_FieldOfView = 0.0f; // on a wide screen
};
