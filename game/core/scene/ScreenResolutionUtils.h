#pragma once

namespace engine
{
class CanvasScaler;
}

// Adapts the UI to wide phones. Sizes are in pixels of the reference resolution. They are computed once, so that later
// changes of the window have no effect.
namespace ScreenResolutionUtils
{

inline constexpr float SideMargin = 132.0f;
inline constexpr float BottomMargin = 63.0f;
inline constexpr float ReferenceHeight = 1536.0f; // no effect: each canvas has its own

float GetReferenceWidth();
// Scale of models that are shown in menus.
float GetModelScaleFactor();

// For canvases on wide phones: keeps the reference width rather than the height.
void SetCanvasScaleToWide(engine::CanvasScaler& outScaler);

bool IsSuperWide(); // wider than 16.9 : 9
bool IsWide();      // about 16 : 9
bool IsiPhoneX();
inline bool IsIphoneX()
{
	return IsiPhoneX();
}

} // namespace ScreenResolutionUtils
