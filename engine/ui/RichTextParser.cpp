/*
 * Turns text with markup into the pieces of a TextLayout. Read consumes the text from the front:
 * tags push or pop styles on a stack, and each letter or picture becomes a piece with values from
 * the top style. The layout's settings and its main font must be set before the parser is
 * constructed. Pieces refer to fonts by plain pointers, so the layout keeps every font opened
 * here.
 */
#include "engine/ui/RichTextParser.h"

#include "engine/core/Resources.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiColor.h"

#include <algorithm>
#include <charconv>

namespace engine
{

namespace
{

std::string_view WithoutQuotes(std::string_view inText)
{
	// The length check keeps a single quote from counting as both the opening and the closing one.
	const bool isQuoted = inText.size() >= 2 && inText.front() == '"' && inText.back() == '"';
	return isQuoted ? inText.substr(1, inText.size() - 2) : inText;
}

} // namespace

RichTextParser::RichTextParser(TextLayout& outLayout) : m_Layout(outLayout)
{
	// The plain style at the bottom is never removed, so there is always a top style to read.
	Style& plain = m_Styles.emplace_back();
	plain.Pixels = outLayout.m_Settings.Pixels;
	plain.Letters = outLayout.m_Font.get();
}

void RichTextParser::Read(std::string_view inText)
{
	while (!inText.empty())
	{
		const std::size_t end =
		    m_Layout.m_Settings.ReadsMarks && inText.front() == '<' ? inText.find('>') : std::string_view::npos;
		// If the mark is not a known tag, the bracket is added as an ordinary letter and reading
		// goes on right behind it.
		if (end != std::string_view::npos && ReadTag(inText.substr(1, end - 1)))
		{
			inText.remove_prefix(end + 1);
			continue;
		}
		const std::string_view rest = inText;
		const char32_t letter = DecodeUtf8(inText);
		if (!m_Layout.m_Settings.IsUpperCase)
		{
			AddLetter(letter);
			continue;
		}
		// Decoding has shortened the text, so the difference in length is the bytes of this one
		// character. The loop below allows for capitals that consist of several characters.
		const std::string capitals = ToUpper(rest.substr(0, rest.size() - inText.size()));
		for (std::string_view left = capitals; !left.empty();)
		{
			AddLetter(DecodeUtf8(left));
		}
	}
}

bool RichTextParser::ReadTag(std::string_view inMark)
{
	if (inMark == "br" || inMark == "br/")
	{
		AddLetter(U'\n');
		return true;
	}
	if (inMark.starts_with('/'))
	{
		return End(inMark.substr(1));
	}
	if (inMark.starts_with("sprite name="))
	{
		AddPicture(WithoutQuotes(inMark.substr(12)));
		// Counts as read even if there is no such sprite, so the tag never shows up as text.
		return true;
	}
	const std::size_t equals = std::min(inMark.find('='), inMark.size());
	// Without an equals sign, the whole mark is the name and the value is empty. The bound keeps
	// substr from starting beyond the end, which would throw.
	return Begin(inMark.substr(0, equals), WithoutQuotes(inMark.substr(std::min(equals + 1, inMark.size()))));
}

bool RichTextParser::Begin(std::string_view inName, std::string_view inValue)
{
	// Starts as a copy of the enclosing style, so nested tags add up.
	Style style = m_Styles.back();
	style.Mark = inName;
	if (inName == "color")
	{
		const std::optional<Color> color = UiColor::Read(inValue);
		// An unreadable colour keeps the enclosing one, but the tag is still opened so that its
		// end finds a match.
		style.Color = color ? color : style.Color;
	}
	else if (inName == "b")
	{
		style.IsBold = true;
	}
	else if (inName == "size")
	{
		float size = 0.0f;
		std::from_chars(inValue.data(), inValue.data() + inValue.size(), size);
		const bool isPart = inValue.ends_with('%');
		// The size stays 0 if no number could be read, which keeps the enclosing size. Percentages
		// refer to that size as well: 150% within 20 pixels gives 30. Plain numbers are canvas
		// units: 30 at 2 pixels per unit gives 60.
		style.Pixels = size <= 0.0f ? style.Pixels
		               : isPart     ? style.Pixels * size * 0.01f
		                            : size * m_Layout.m_Settings.PixelsPerUnit;
	}
	else if (inName == "link")
	{
		// The index that the new entry gets in the next line.
		style.Link = static_cast<int>(m_Layout.m_Links.size());
		m_Layout.m_Links.emplace_back(inValue);
	}
	else
	{
		return false;
	}
	// Comes after the changes above, because the font depends on both weight and size.
	FindLetters(style);
	m_Styles.push_back(style);
	return true;
}

bool RichTextParser::End(std::string_view inName)
{
	// Ends the innermost tag of that name, and tags left open inside it.
	for (std::size_t i = m_Styles.size() - 1; i > 0; --i)
	{
		if (m_Styles[i].Mark == inName)
		{
			// In <b><color=red>x</b>, ending the bold text therefore ends the colour too.
			m_Styles.resize(i);
			return true;
		}
	}
	// A known end tag without a beginning is swallowed; unknown ones are shown as text.
	return inName == "color" || inName == "b" || inName == "size" || inName == "link";
}

void RichTextParser::FindLetters(Style& outStyle)
{
	if (!outStyle.IsBold && outStyle.Pixels == m_Layout.m_Settings.Pixels)
	{
		outStyle.Letters = m_Layout.m_Font.get();
		return;
	}
	std::string name = m_Layout.m_Settings.Font;
	const std::size_t regular = name.rfind("-Regular");
	if (outStyle.IsBold && regular != std::string::npos)
	{
		// Play-Regular becomes Play-Bold. A font without that suffix keeps its name, so bold text
		// looks like the rest.
		name.replace(regular, std::string::npos, "-Bold");
	}
	m_Layout.m_OtherFonts.push_back(TextLayout::OpenFont(name, outStyle.Pixels));
	outStyle.Letters = m_Layout.m_OtherFonts.back().get();
}

void RichTextParser::AddLetter(char32_t inCharacter)
{
	const Style& style = m_Styles.back();
	TextLayout::Piece piece;
	piece.Character = inCharacter;
	piece.Color = style.Color;
	piece.Link = style.Link;
	piece.Letters = style.Letters;
	// Line breaks get neither a glyph nor a width.
	if (inCharacter != U'\n' && inCharacter != U'\r')
	{
		piece.Shape = &style.Letters->Find(inCharacter);
		piece.Advance = piece.Shape->Advance + m_Layout.m_Settings.LetterSpacing;
	}
	m_Layout.m_Pieces.push_back(std::move(piece));
}

void RichTextParser::AddPicture(std::string_view inName)
{
	const Style& style = m_Styles.back();
	TextLayout::Piece piece;
	piece.Picture = Resources::Load<Sprite>("UI/Marks/" + std::string(inName));
	piece.Letters = style.Letters;
	piece.Link = style.Link;
	const Vector2 size = piece.Picture != nullptr ? piece.Picture->Size() : Vector2{1.0f, 1.0f};
	// Scales the width with the height: a sprite of 64 x 32 at a height of 20 is 40 wide, plus the
	// gap. A missing sprite counts as square and leaves an empty space. The lower bound prevents a
	// division by zero.
	piece.Advance = piece.PictureHeight() * size.X / std::max(size.Y, 1.0f) + piece.PictureGap();
	m_Layout.m_Pieces.push_back(std::move(piece));
}

} // namespace engine
