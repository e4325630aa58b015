#pragma once

#include "engine/core/Component.h"

// Keeps the camera's horizontal field of view on screens narrower than 16:9, so that characters at the edge aren't cut
// off. On the camera's object.
class FixedHorizontalFov final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription&) {}

private:
	void Fit();

	float m_FieldOfView = 0.0f; // vertical, on screens of 16:9 or wider
};
