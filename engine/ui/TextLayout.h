#pragma once

#include "engine/maths/Shapes.h"
#include "engine/render/Font.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class Sprite;
class UiMesh;

struct TextSettings
{
	std::string Font;
	float Pixels = 36.0f;       // high
	float PixelsPerUnit = 1.0f; // for sizes that the text itself tells
	float LineSpacing = 1.0f;
	float LetterSpacing = 0.0f; // pixels
	bool ReadsMarks = true;
	bool IsUpperCase = false; // but for the marks
};

// The letters of a text in their lines, measured in pixels from the upper left corner of the text, y up.
class TextLayout
{
public:
	// Everything in one line but for the text's own breaks.
	TextLayout(std::string_view inText, const TextSettings& inSettings);

	// Breaks lines that are longer, between words where it goes; lines are as long as they like at 0.
	void BreakLines(float inWidth);
	// Whether a word was longer than a line.
	bool CutsWord() const { return m_CutsWord; }
	Vector2 Size() const;

	// In units. The corner is the upper left one; alignment is 0 for left, 1 for right. A shadow has one colour.
	void AddTo(UiMesh& outMesh, Vector2 inCorner, float inAlign, const Color& inColor, bool inIsShadow = false) const;
	// Empty when no link is at this point, in pixels from the upper left corner.
	std::string FindLink(Vector2 inPoint, float inAlign) const;

	static std::shared_ptr<Font> OpenFont(const std::string& inName, float inPixels);

private:
	struct Piece
	{
		char32_t Character = 0;
		const Glyph* Shape = nullptr;    // none for a sprite
		std::shared_ptr<Sprite> Picture; // in the line, as high as a letter
		float Advance = 0.0f;
		std::optional<engine::Color> Color;
		int Link = -1;
		Font* Letters = nullptr;

		// A picture keeps a little room before it, and sinks to the middle of the digits.
		float PictureHeight() const { return Letters->Ascent(); }
		float PictureGap() const { return PictureHeight() * 0.12f; }
		Rect PicturePlace() const
		{
			return {PictureGap(), PictureHeight() * -0.1f, Advance - PictureGap(), PictureHeight()};
		}
	};

	struct Line
	{
		std::size_t Begin = 0;
		std::size_t End = 0;
		float Width = 0.0f; // without the blanks at its end
		float Ascent = 0.0f;
		float Height = 0.0f;
	};

	friend class RichTextParser;

	void AddLine(std::size_t inBegin, std::size_t inEnd);
	template <class Visit>
	void ForEachPlace(float inAlign, Visit inVisit) const;

	TextSettings m_Settings;
	std::shared_ptr<Font> m_Font;
	std::vector<std::shared_ptr<Font>> m_OtherFonts;
	std::vector<Piece> m_Pieces;
	std::vector<Line> m_Lines;
	bool m_CutsWord = false;
	std::vector<std::string> m_Links;
};

} // namespace engine
