/*
 * Defines shared colours as compile-time constants, given in bytes and stored as fractions. Some
 * have a second form as hex text, which has to be kept equal by hand.
 */
#pragma once

#include "engine/maths/Shapes.h"

// The colours that stand for the same thing everywhere.
namespace ColorDefs
{

namespace details
{
// Expects values from 0 to 255 and doesn't clamp them. 255 becomes 1.0, and 150 about 0.59.
constexpr engine::Color FromBytes(int inRed, int inGreen, int inBlue, int inAlpha)
{
	return {static_cast<float>(inRed) / 255.0f, static_cast<float>(inGreen) / 255.0f,
	        static_cast<float>(inBlue) / 255.0f, static_cast<float>(inAlpha) / 255.0f};
}
} // namespace details

inline constexpr engine::Color SafeGold = details::FromBytes(255, 150, 0, 255);
inline constexpr engine::Color HeisterRed = details::FromBytes(200, 42, 58, 255);
inline constexpr engine::Color CopBlue = details::FromBytes(16, 160, 212, 255);
inline constexpr engine::Color HUDGreen = details::FromBytes(177, 254, 142, 255);
inline constexpr engine::Color HUDYellow = details::FromBytes(255, 200, 0, 255);
// An alpha of 128 is about 0.5, so this colour is half transparent.
inline constexpr engine::Color SettingsBlue = details::FromBytes(0, 191, 255, 128);
inline constexpr engine::Color SettingsRed = details::FromBytes(255, 119, 91, 128);
inline constexpr engine::Color SettingsGreen = details::FromBytes(196, 254, 152, 128);
inline constexpr engine::Color SettingsLightBlue = details::FromBytes(74, 223, 245, 255);

// The same for marks in texts.
inline constexpr const char* HeisterRedHex = "#c82a3a";
// The same bytes as CopBlue: 16, 160 and 212 are 10, a0 and d4. Change both together.
inline constexpr const char* CopBlueHex = "#10a0d4";
inline constexpr const char* HUDGreenHex = "#b1fe8e";

} // namespace ColorDefs
