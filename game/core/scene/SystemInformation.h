#pragma once

#include <string>
#include <string_view>

// Detects classes of devices by what they report, to choose a suitable graphics quality.
class SystemInformation
{
public:
	static constexpr std::string_view ADRENO_TM_KEY = "ADRENO (TM)";
	static constexpr std::string_view MALI_TM_KEY = "MALI-";

	// Desktops and consoles.
	static bool IsHighQualityBuild();
	static bool IsNVIDIAShieldConsole();
	static bool IsNVIDIADevice();
	static bool IsAndreno();
	static bool IsMali();
	// An unknown size does not count as low.
	static bool HasLowVideoMemory();

	// Returns the first number after `inStartAfter`: 880 for "Mali-T880 MP12". Returns -1 if there is no number.
	static int GetFirstNumber(std::string_view inText, std::string_view inStartAfter);
	static std::string TrimAndToUpperString(std::string_view inText);

	// --- Not called yet ---
	static bool IsHighEndNVIDIADevice();
	static bool IsGLES30();
	static bool IsHighEndAndreno();
	static bool IsHighEndMali();
};
