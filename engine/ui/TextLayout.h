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
	float Pixels = 36.0f;       // font size
	float PixelsPerUnit = 1.0f; // for sizes in the text's markup
	float LineSpacing = 1.0f;
	float LetterSpacing = 0.0f; // in pixels
	bool ReadsMarks = true;
	bool IsUpperCase = false; // converts the text, but not its tags
};

// Text layout: the positions of the glyphs in their lines, in pixels from the text's upper left corner, y up.
class TextLayout
{
public:
	// Breaks lines only where the text does.
	TextLayout(std::string_view inText, const TextSettings& inSettings);

	// Word wrap: breaks longer lines, between words if possible. 0 does not limit the width.
	void BreakLines(float inWidth);
	// Whether a word was longer than a line and had to be split.
	bool CutsWord() const { return m_CutsWord; }
	Vector2 Size() const;

	// In canvas units. `inCorner` is the upper left one; `inAlign` is 0 for left, 1 for right. A shadow has one colour.
	void AddTo(UiMesh& outMesh, Vector2 inCorner, float inAlign, const Color& inColor, bool inIsShadow = false) const;
	// Returns an empty string if there is no link at this point, in pixels from the upper left corner.
	std::string FindLink(Vector2 inPoint, float inAlign) const;

	static std::shared_ptr<Font> OpenFont(const std::string& inName, float inPixels);

private:
	struct Piece
	{
		char32_t Character = 0;
		const Glyph* Shape = nullptr;    // nullptr for sprites and line breaks
		std::shared_ptr<Sprite> Picture; // inline sprite, as high as a letter
		float Advance = 0.0f;
		std::optional<engine::Color> Color;
		int Link = -1;
		Font* Letters = nullptr;

		// An inline sprite has a small gap before it, and is lowered to the middle of the digits.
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
		float Width = 0.0f; // without trailing blanks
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
