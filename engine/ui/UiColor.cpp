/*
 * Reads colours from the notations that data files may use. ReadValue looks at the first character
 * to tell plain numbers from the rest; Read decodes hexadecimal digits itself and hands other
 * texts to Find, which searches the shared palette.
 */
#include "engine/ui/UiColor.h"

#include "engine/core/DataFile.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <system_error>

namespace engine
{

namespace
{

struct NamedColor
{
	std::string Name;
	Color Value;

	static void Describe(RecordDescription<NamedColor>& outRecord)
	{
		outRecord.Field("Name", &NamedColor::Name);
		outRecord.Field("Value", &NamedColor::Value);
	}
};

struct Palette
{
	std::vector<NamedColor> Colors;

	static std::shared_ptr<Palette> LoadResource(const std::string& inPath)
	{
		return DataFile::Load<Palette>(inPath, ".colors");
	}
	static void Describe(RecordDescription<Palette>& outRecord) { outRecord.Entries("Color", &Palette::Colors); }
};

} // namespace

std::optional<UiColor> UiColor::Find(std::string_view inName)
{
	// A palette that is null counts as empty. If a name occurs twice, the first entry wins.
	const std::shared_ptr<Palette> palette = Resources::Load<Palette>("UI/Screens");
	for (std::size_t i = 0; palette != nullptr && i < palette->Colors.size(); ++i)
	{
		if (palette->Colors[i].Name == inName)
		{
			return UiColor(palette->Colors[i].Value);
		}
	}
	return std::nullopt;
}

std::optional<Color> UiColor::Read(std::string_view inText)
{
	if (!inText.starts_with('#'))
	{
		return Find(inText);
	}
	// Six digits get a full alpha: "#ff8000" is read as "ff8000ff".
	const std::string digits = std::string(inText.substr(1)) + (inText.size() == 7 ? "ff" : "");
	std::uint32_t packed = 0;
	const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), packed, 16);
	// Parsing stops at the first character that is no hexadecimal digit, so `end` must be checked
	// as well. Eight digits just fill the 32 bits.
	if (digits.size() != 8 || error != std::errc() || end != digits.data() + digits.size())
	{
		return std::nullopt;
	}
	// Red is in the highest byte. For ff8000ff, green is 0x80 = 128, or about 0.5.
	const auto channel = [packed](int inShift) { return static_cast<float>((packed >> inShift) & 0xffu) / 255.0f; };
	return Color{channel(24), channel(16), channel(8), channel(0)};
}

void ReadValue(const ValueSource& inSource, UiColor& outValue)
{
	const std::string text = inSource.Text();
	if (!text.empty() && (text.front() == '.' || (text.front() >= '0' && text.front() <= '9')))
	{
		// The cast selects the overload for Color; without it this function would call itself
		// forever.
		ReadValue(inSource, static_cast<Color&>(outValue));
		return;
	}
	// "Police 0.5" is split at 6: the name goes to Read, and the rest, whose leading space strtof
	// skips, scales the alpha.
	const std::size_t end = std::min(text.find(' '), text.size());
	const std::optional<Color> color = UiColor::Read(std::string_view(text).substr(0, end));
	if (!color)
	{
		inSource.Fail("there is no colour '" + text + "'");
	}
	outValue = *color;
	if (end < text.size())
	{
		outValue.A *= std::strtof(text.c_str() + end, nullptr);
	}
}

} // namespace engine
