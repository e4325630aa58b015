#pragma once

namespace engine
{
class CanvasScaler;
}

// How the screens adapt to wide phones. The sizes are in the pixels of the picture that the screens were made for, and
// are worked out once: a later change of the window leaves them.
namespace ScreenResolutionUtils
{

inline constexpr float SideMargin = 132.0f;
inline constexpr float BottomMargin = 63.0f;
inline constexpr float ReferenceHeight = 1536.0f; // changes nothing: a canvas has its own

float GetReferenceWidth();
// Of models that stand in menus.
float GetModelScaleFactor();

// For a canvas on wide phones: it keeps the width rather than the height.
void SetCanvasScaleToWide(engine::CanvasScaler& outScaler);

bool IsSuperWide(); // wider than 16.9 : 9
bool IsWide();      // about 16 : 9
bool IsiPhoneX();
inline bool IsIphoneX()
{
	return IsiPhoneX();
}

} // namespace ScreenResolutionUtils
