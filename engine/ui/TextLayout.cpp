/*
 * Turns marked-up text into glyphs and inline sprites, arranges them in lines, and answers how
 * large they are, how they are drawn and which link lies at a point. The constructor parses the
 * text into pieces once; BreakLines then groups these into lines as index ranges, so a new width
 * needs no new parsing. Drawing and link search both walk the lines through ForEachPlace, which
 * makes them agree on positions as long as they are given the same alignment.
 */
#include "engine/ui/TextLayout.h"

#include "engine/render/DrawDevice.h"
#include "engine/ui/RichTextParser.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiMesh.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace engine
{

namespace
{

// Stand-in where no font can be opened, as in headless processes: texts get the size that an average font would give
// them.
class PlaceholderFont final : public Font
{
public:
	// One glyph stands for all characters, so a text's width depends only on their number. At 36
	// pixels each advances by round(19.8) = 20.
	explicit PlaceholderFont(float inPixels) : m_Pixels(inPixels) { m_Letter.Advance = std::round(inPixels * 0.55f); }

	const Glyph& Find(char32_t) override { return m_Letter; }
	bool HasGlyph(char32_t) override { return true; }
	float Ascent() const override { return m_Pixels * 0.93f; }
	float Descent() const override { return m_Pixels * -0.23f; }
	float LineHeight() const override { return m_Pixels * 1.16f; }

private:
	float m_Pixels;
	Glyph m_Letter;
};

bool IsBlank(char32_t inCharacter)
{
	return inCharacter == U' ' || inCharacter == U'\n' || inCharacter == U'\r' || inCharacter == U'\t';
}

} // namespace

std::shared_ptr<Font> TextLayout::OpenFont(const std::string& inName, float inPixels)
{
	// Fonts are opened in whole pixels and never below 1: 0.3 becomes 1.
	const int pixels = std::max(static_cast<int>(std::lround(inPixels)), 1);
	if (DrawDevice* device = DrawDevice::Current())
	{
		if (std::shared_ptr<Font> font = device->OpenFont(inName, pixels))
		{
			return font;
		}
	}
	// Reached without a device or when it can't open the font. The name is not part of the key,
	// because placeholders differ only in size.
	static std::map<int, std::shared_ptr<Font>> unseen;
	std::shared_ptr<Font>& font = unseen[pixels];
	font = font != nullptr ? font : std::make_shared<PlaceholderFont>(static_cast<float>(pixels));
	return font;
}

TextLayout::TextLayout(std::string_view inText, const TextSettings& inSettings)
    : m_Settings(inSettings), m_Font(OpenFont(inSettings.Font, inSettings.Pixels))
{
	m_Pieces.reserve(inText.size());
	RichTextParser(*this).Read(inText);
	// No width limit yet, but the lines must exist for Size and drawing to work without another
	// call.
	BreakLines(0.0f);
}

void TextLayout::BreakLines(float inWidth)
{
	m_Lines.clear();
	m_CutsWord = false;
	std::size_t begin = 0;
	std::size_t blank = 0; // last position where this line could break
	float width = 0.0f;
	for (std::size_t i = 0; i < m_Pieces.size(); ++i)
	{
		const Piece& piece = m_Pieces[i];
		if (piece.Character == U'\n')
		{
			// The line break belongs to neither line. A text that ends with one gets an empty last
			// line.
			AddLine(begin, i);
			begin = i + 1;
			blank = begin;
			width = 0.0f;
			continue;
		}
		width += piece.Advance;
		if (IsBlank(piece.Character))
		{
			// Blanks never cause a break themselves, so they may hang over the end of a line;
			// AddLine leaves them out of its width.
			blank = i + 1;
		}
		else if (inWidth > 0.0f && width - m_Settings.LetterSpacing > inWidth + 0.5f && i > begin)
		{
			// A word that is longer than a line is split.
			const bool isCut = blank <= begin;
			// With advances of 10, no letter spacing and a width of 35, "ab cdef" first breaks at
			// c (40 > 35.5), back at the blank, which gives "ab ". Then f is too wide and no blank
			// follows the line's begin, so the word is cut into "cde" and "f". Since i > begin is
			// required, even a very narrow line keeps one piece and the loop ends.
			const std::size_t end = isCut ? i : blank;
			m_CutsWord = m_CutsWord || isCut;
			AddLine(begin, end);
			begin = end;
			blank = end;
			// Continues at `end` after the increment, so that the wrapped letters are measured
			// again for the new line.
			i = end - 1;
			width = 0.0f;
		}
	}
	AddLine(begin, m_Pieces.size());
}

void TextLayout::AddLine(std::size_t inBegin, std::size_t inEnd)
{
	Line line;
	line.Begin = inBegin;
	line.End = inEnd;
	// The base font sets the minimum: empty lines keep their height, and only larger fonts make a
	// line higher.
	line.Ascent = m_Font->Ascent();
	line.Height = m_Font->LineHeight();
	float width = 0.0f;
	for (std::size_t i = inBegin; i < inEnd; ++i)
	{
		const Piece& piece = m_Pieces[i];
		width += piece.Advance;
		// Grows only at visible pieces, which drops trailing blanks, and leaves out the spacing
		// after the last letter.
		line.Width = IsBlank(piece.Character) ? line.Width : width - m_Settings.LetterSpacing;
		line.Ascent = std::max(line.Ascent, piece.Letters->Ascent());
		line.Height = std::max(line.Height, piece.Letters->LineHeight());
	}
	m_Lines.push_back(line);
}

Vector2 TextLayout::Size() const
{
	Vector2 size;
	for (const Line& line : m_Lines)
	{
		size.X = std::max(size.X, line.Width);
		// Line spacing applies between lines, not below the last: two lines of 40 at 1.5 take 60 +
		// 40 = 100. Each step is rounded as in ForEachPlace.
		size.Y += std::round(line.Height * (&line != &m_Lines.back() ? m_Settings.LineSpacing : 1.0f));
	}
	return size;
}

template <class Visit>
void TextLayout::ForEachPlace(float inAlign, Visit inVisit) const
{
	// Lines are aligned within the widest line, not within the width given to BreakLines.
	const float width = Size().X;
	float top = 0.0f;
	for (const Line& line : m_Lines)
	{
		// Whole pixels keep the glyphs sharp.
		float pen = std::round((width - line.Width) * inAlign);
		// y points up, so the baselines get more negative from line to line.
		const float base = std::round(top - line.Ascent);
		for (std::size_t i = line.Begin; i < line.End; ++i)
		{
			inVisit(m_Pieces[i], Vector2{std::round(pen), base});
			pen += m_Pieces[i].Advance;
		}
		top -= std::round(line.Height * m_Settings.LineSpacing);
	}
}

void TextLayout::AddTo(UiMesh& outMesh, Vector2 inCorner, float inAlign, const Color& inColor, bool inIsShadow) const
{
	// Pieces are in pixels and the mesh in canvas units: at 2 pixels per unit, a glyph 10 pixels
	// wide takes 5 units.
	const float unit = 1.0f / m_Settings.PixelsPerUnit;
	ForEachPlace(inAlign, [&](const Piece& inPiece, Vector2 inPen) {
		const bool isPicture = inPiece.Picture != nullptr;
		if (!isPicture && (inPiece.Shape == nullptr || inPiece.Shape->Picture == nullptr))
		{
			return;
		}
		const Rect shape = isPicture ? inPiece.PicturePlace() : inPiece.Shape->Place;
		const Rect place{inCorner.X + (inPen.X + shape.X) * unit, inCorner.Y + (inPen.Y + shape.Y) * unit,
		                 shape.Width * unit, shape.Height * unit};
		Color color = inIsShadow ? inColor : inPiece.Color.value_or(isPicture ? Color() : inColor);
		// Fading the text also fades pieces that bring their own colour: an alpha of 0.8 becomes
		// 0.4 if that of inColor is 0.5.
		color.A *= inPiece.Color || isPicture ? inColor.A : 1.0f;
		outMesh.SetTexture(isPicture ? inPiece.Picture->Texture() : inPiece.Shape->Picture);
		outMesh.AddQuad(place, isPicture ? inPiece.Picture->OuterUv() : inPiece.Shape->Uv, color);
	});
}

std::string TextLayout::FindLink(Vector2 inPoint, float inAlign) const
{
	std::string link;
	ForEachPlace(inAlign, [&](const Piece& inPiece, Vector2 inPen) {
		// Covers the whole advance from descent to ascent, not just the glyph's shape, so blanks
		// inside a link react too.
		const Rect place{inPen.X, inPen.Y + inPiece.Letters->Descent(), inPiece.Advance,
		                 inPiece.Letters->Ascent() - inPiece.Letters->Descent()};
		if (inPiece.Link >= 0 && place.Contains(inPoint))
		{
			link = m_Links[static_cast<std::size_t>(inPiece.Link)];
		}
	});
	return link;
}

} // namespace engine
