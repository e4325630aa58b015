/*
 * Answers questions about the device by searching the texts that it reports for known names. Each
 * text is trimmed and put into upper case first, so the words searched for must be in upper case,
 * too. The high-end checks for Adreno and Mali then take the model number out of the name through
 * `GetFirstNumber`. Nothing is cached: each call reads the facts from the engine and searches
 * again.
 */
#include "game/core/scene/SystemInformation.h"

#include "game/core/text/TextValues.h"

#include "engine/core/Device.h"

#include <algorithm>

namespace
{

bool Contains(const std::string& inText, std::string_view inPart)
{
	return inText.find(inPart) != std::string::npos;
}

std::string GraphicsName()
{
	return SystemInformation::TrimAndToUpperString(engine::Device::Facts().GraphicsName);
}

} // namespace

std::string SystemInformation::TrimAndToUpperString(std::string_view inText)
{
	std::string text(DataParsing::Trim(inText));
	// Changes only the letters a to z, whatever the locale, so the bytes of other UTF-8 characters
	// stay as they are.
	std::transform(text.begin(), text.end(), text.begin(), [](char inCharacter) {
		return inCharacter >= 'a' && inCharacter <= 'z' ? static_cast<char>(inCharacter - 'a' + 'A') : inCharacter;
	});
	return text;
}

bool SystemInformation::IsHighQualityBuild()
{
	switch (engine::Device::Facts().Platform)
	{
	case engine::Platform::Linux:
	case engine::Platform::Windows:
	case engine::Platform::MacOs:
	case engine::Platform::PlayStation4:
	case engine::Platform::XboxOne:
		return true;
	default:
		// On other platforms, the model name decides.
		return IsNVIDIAShieldConsole();
	}
}

bool SystemInformation::IsNVIDIAShieldConsole()
{
	const std::string model = TrimAndToUpperString(engine::Device::Facts().Model);
	return Contains(model, "NVIDIA SHIELD CONSOLE") || Contains(model, "NVIDIA SHIELD ANDROID TV");
}

bool SystemInformation::IsNVIDIADevice()
{
	return Contains(TrimAndToUpperString(engine::Device::Facts().GraphicsVendor), "NVIDIA") ||
	       Contains(GraphicsName(), "TEGRA");
}

bool SystemInformation::IsHighEndNVIDIADevice()
{
	return engine::Device::Facts().ProcessorCores >= 4 && IsNVIDIADevice();
}

bool SystemInformation::IsGLES30()
{
	const std::string version = TrimAndToUpperString(engine::Device::Facts().GraphicsVersion);
	return (Contains(version, "OPENGL") || Contains(version, "GLES")) && Contains(version, "ES 3.");
}

bool SystemInformation::IsAndreno()
{
	return Contains(GraphicsName(), ADRENO_TM_KEY);
}

bool SystemInformation::IsHighEndAndreno()
{
	// "Adreno (TM) 530" gives 530, which is above 329. A name without a number gives -1 and fails
	// the comparison.
	return IsAndreno() && GetFirstNumber(GraphicsName(), ADRENO_TM_KEY) > 329;
}

bool SystemInformation::IsMali()
{
	return Contains(GraphicsName(), MALI_TM_KEY);
}

bool SystemInformation::IsHighEndMali()
{
	return IsMali() && GetFirstNumber(GraphicsName(), MALI_TM_KEY) > 627;
}

bool SystemInformation::HasLowVideoMemory()
{
	const int size = engine::Device::Facts().GraphicsMegabytes;
	return size >= 1 && size <= 99;
}

int SystemInformation::GetFirstNumber(std::string_view inText, std::string_view inStartAfter)
{
	const std::string text = TrimAndToUpperString(inText);
	const std::string start = TrimAndToUpperString(inStartAfter);
	const std::size_t found = text.find(start);
	if (found == std::string::npos)
	{
		return -1;
	}
	std::string_view rest = std::string_view(text).substr(found + start.size());
	constexpr std::string_view AROUND_NUMBERS = " ,.-ABCDEFGHIJKLMNOPQRSTUVWXYZ";
	// For "Mali-T880 MP12", "T880 MP12" is left after the key and becomes "880 MP12" here. If only
	// letters and separators are left, the search returns npos, and `min` turns that into removing
	// everything.
	rest.remove_prefix(std::min(rest.find_first_not_of(AROUND_NUMBERS), rest.size()));
	rest = rest.substr(0, rest.find_last_not_of(AROUND_NUMBERS) + 1);
	while (!rest.empty())
	{
		// Words that don't parse as a number are skipped. The last word has no space after it, so
		// `min` makes it end with the text.
		const std::size_t end = std::min(rest.find(' '), rest.size());
		int number = 0;
		if (DataParsing::ParseInt(rest.substr(0, end), number))
		{
			return number;
		}
		rest.remove_prefix(std::min(end + 1, rest.size()));
	}
	return -1;
}
