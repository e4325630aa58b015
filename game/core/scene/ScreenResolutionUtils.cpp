/*
 * Derives interface sizes and screen classes from the aspect ratio.
 */
#include "game/core/scene/ScreenResolutionUtils.h"

#include "engine/core/Device.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>

namespace ScreenResolutionUtils
{

namespace
{

// Aspect ratio relative to 16 : 9; 1 for narrower screens.
float WidthResolutionFactor()
{
	// 0.0625 is 1/16: an 18 : 9 screen gives 18 / 16 = 1.125 and thus a reference width of 2304.
	// Being static, the factor keeps its first value even if the aspect changes later.
	static const float factor = std::max(engine::Screen::Aspect() * 9.0f, 16.0f) * 0.0625f;
	return factor;
}

} // namespace

float GetReferenceWidth()
{
	return 2048.0f * WidthResolutionFactor();
}

float GetModelScaleFactor()
{
	return 1.0f / WidthResolutionFactor();
}

void SetCanvasScaleToWide(engine::CanvasScaler& outScaler)
{
	outScaler.SetReferenceSize({2436.0f, outScaler.ReferenceSize().Y});
	outScaler.SetMatch(0.2f);
}

bool IsSuperWide()
{
	return engine::Screen::Aspect() > 16.9f / 9.0f;
}

bool IsWide()
{
	// Accepts ratios from about 1.678 to 1.878, where `IsSuperWide` begins.
	return std::abs(engine::Screen::Aspect() - 16.0f / 9.0f) < 0.1f;
}

bool IsiPhoneX()
{
	return engine::Device::Facts().Platform == engine::Platform::Ios && IsSuperWide();
}

} // namespace ScreenResolutionUtils
