#pragma once

#include "engine/ui/TextLayout.h"

#include <functional>

namespace engine
{

// Parses rich text markup: known tags between < and >.
class RichTextParser
{
public:
	explicit RichTextParser(TextLayout& outLayout);

	void Read(std::string_view inText);

private:
	struct Style
	{
		std::string_view Mark; // name of the tag that began it
		std::optional<engine::Color> Color;
		int Link = -1;
		bool IsBold = false;
		float Pixels = 0.0f;
		Font* Letters = nullptr;
	};

	// Returns false if the tag is unknown; then it is shown as text.
	bool ReadTag(std::string_view inMark);
	bool Begin(std::string_view inName, std::string_view inValue);
	bool End(std::string_view inName);
	void AddLetter(char32_t inCharacter);
	void AddPicture(std::string_view inName);
	void FindLetters(Style& outStyle);

	TextLayout& m_Layout;
	std::vector<Style> m_Styles;
};

} // namespace engine
