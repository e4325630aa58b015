#include "game/menus/loadouts/turntable/FixedHorizontalFov.h"

#include "engine/core/ComponentType.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"

#include <algorithm>
#include <cmath>

namespace
{

const engine::Registration<FixedHorizontalFov> FIXED_HORIZONTAL_FOV("FixedHorizontalFov");

constexpr float WIDE = 16.0f / 9.0f;

} // namespace

void FixedHorizontalFov::HandleEnabled()
{
	m_FieldOfView = GetComponent<engine::Camera>()->FieldOfView();
	Listen(engine::Screen::OnResized, &FixedHorizontalFov::Fit);
	Fit();
}

void FixedHorizontalFov::HandleDisabled()
{
	GetComponent<engine::Camera>()->SetFieldOfView(m_FieldOfView);
}

void FixedHorizontalFov::Fit()
{
	const float half = std::tan(m_FieldOfView * 0.5f * engine::DEGREES_TO_RADIANS);
	const float height = half * std::max(WIDE / engine::Screen::Aspect(), 1.0f);
	GetComponent<engine::Camera>()->SetFieldOfView(2.0f * std::atan(height) / engine::DEGREES_TO_RADIANS);
}
