#pragma once

#include <string>
#include <string_view>

// Tells kinds of devices apart by what they report of themselves, to choose a quality that they can draw.
class SystemInformation
{
public:
	static constexpr std::string_view ADRENO_TM_KEY = "ADRENO (TM)";
	static constexpr std::string_view MALI_TM_KEY = "MALI-";

	// Desktops and consoles.
	static bool IsHighQualityBuild();
	static bool IsNVIDIAShieldConsole();
	static bool IsNVIDIADevice();
	static bool IsHighEndNVIDIADevice();
	static bool IsGLES30();
	static bool IsAndreno();
	static bool IsHighEndAndreno();
	static bool IsMali();
	static bool IsHighEndMali();
	// An unknown size doesn't count as low.
	static bool HasLowVideoMemory();

	// The model number behind the text: 880 for "Mali-T880 MP12"; -1 when there is none.
	static int GetFirstNumber(std::string_view inText, std::string_view inStartAfter);
	static std::string TrimAndToUpperString(std::string_view inText);
};
