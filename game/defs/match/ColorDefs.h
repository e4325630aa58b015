/*
 * Defines shared colours as compile-time constants, which FromBytes converts from bytes to the 0
 * to 1 floats of engine::Color. Some exist a second time as hex strings for text tags. Nothing
 * links the two forms, so a change to one must be repeated in the other.
 */
#pragma once

#include "engine/maths/Shapes.h"

// The colours that stand for the same thing everywhere.
namespace ColorDefs
{

constexpr engine::Color FromBytes(int inRed, int inGreen, int inBlue, int inAlpha = 255)
{
	// Values aren't clamped: 255 gives 1, and more than that gives a channel above 1.
	return {static_cast<float>(inRed) / 255.0f, static_cast<float>(inGreen) / 255.0f,
	        static_cast<float>(inBlue) / 255.0f, static_cast<float>(inAlpha) / 255.0f};
}

inline constexpr engine::Color SafeGold = FromBytes(255, 150, 0);
inline constexpr engine::Color HeisterRed = FromBytes(200, 42, 58);
inline constexpr engine::Color CopBlue = FromBytes(16, 160, 212);
// For texts on dark backgrounds.
inline constexpr engine::Color HeisterRedLight = FromBytes(255, 116, 128);
inline constexpr engine::Color CopBlueLight = FromBytes(95, 208, 245);
inline constexpr engine::Color HUDGreen = FromBytes(177, 254, 142);
inline constexpr engine::Color HUDYellow = FromBytes(255, 200, 0);
inline constexpr engine::Color SettingsBlue = FromBytes(0, 191, 255, 128);
inline constexpr engine::Color SettingsRed = FromBytes(255, 119, 91, 128);
inline constexpr engine::Color SettingsGreen = FromBytes(196, 254, 152, 128);
inline constexpr engine::Color SettingsLightBlue = FromBytes(74, 223, 245);

// For rich text tags.
inline constexpr const char* HeisterRedHex = "#c82a3a";
// The bytes of CopBlue in hex: 16, 160 and 212 are 10, a0 and d4.
inline constexpr const char* CopBlueHex = "#10a0d4";
inline constexpr const char* HeisterRedLightHex = "#ff7480";
inline constexpr const char* CopBlueLightHex = "#5fd0f5";
inline constexpr const char* HUDGreenHex = "#b1fe8e";

} // namespace ColorDefs
