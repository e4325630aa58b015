#pragma once

#include "engine/ui/TextLayout.h"

#include <functional>

namespace engine
{

// Reads the marks of a text: what stands between < and >, if it is one that exists.
class RichTextParser
{
public:
	explicit RichTextParser(TextLayout& outLayout);

	void Read(std::string_view inText);

private:
	struct Style
	{
		std::string_view Mark; // that began it
		std::optional<engine::Color> Color;
		int Link = -1;
		bool IsBold = false;
		float Pixels = 0.0f;
		Font* Letters = nullptr;
	};

	// False when it is no mark, and stands there to be read.
	bool ReadMark(std::string_view inMark);
	bool Begin(std::string_view inName, std::string_view inValue);
	bool End(std::string_view inName);
	void AddLetter(char32_t inCharacter);
	void AddPicture(std::string_view inName);
	void FindLetters(Style& outStyle);

	TextLayout& m_Layout;
	std::vector<Style> m_Styles;
};

} // namespace engine
