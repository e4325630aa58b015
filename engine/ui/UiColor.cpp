#include "engine/ui/UiColor.h"

#include "engine/core/DataFile.h"

#include <cctype>
#include <cstdlib>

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

void ReadValue(const ValueSource& inSource, UiColor& outValue)
{
	const std::string text = inSource.Text();
	if (text.empty() || std::isalpha(static_cast<unsigned char>(text.front())) == 0)
	{
		ReadValue(inSource, static_cast<Color&>(outValue));
		return;
	}
	const std::size_t end = std::min(text.find(' '), text.size());
	const std::optional<UiColor> color = UiColor::Find(std::string_view(text).substr(0, end));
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
