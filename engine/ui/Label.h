#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Graphic.h"

#include <string>
#include <string_view>

namespace engine
{

class TextLayout;

enum class TextAlign
{
	TopLeft,
	Top,
	TopRight,
	Left,
	Center,
	Right,
	BottomLeft,
	Bottom,
	BottomRight
};

// Text with optional rich text markup: <color=#RRGGBBAA> or <color=red> to </color>, <b> to </b>, <size=30> to </size>,
// <br>, <sprite name=gold> for data/UI/Marks/gold, and <link=ID> to </link>. Anything else is shown as it is.
class Label : public Graphic
{
public:
	const std::string& Text() const { return m_Text; }
	void SetText(std::string inText);
	// Name of a font from the package fonts-play.
	void SetFont(std::string inName);
	float FontSize() const { return m_FontSize; }
	void SetFontSize(float inSize);
	TextAlign Align() const { return m_Align; }
	// Whether lines wrap at the rectangle's edge.
	bool Wraps() const { return m_Wraps; }
	void SetWraps(bool inWraps);
	bool ReadsMarks() const { return m_ReadsMarks; }
	void SetReadsMarks(bool inReadsMarks);

	// Measured immediately, in canvas units: the width of the text in one line, and its height when wrapped to the
	// rectangle's width.
	float PreferredWidth();
	float PreferredHeight();
	Vector2 PreferredSize() override { return {PreferredWidth(), PreferredHeight()}; }

	// Returns the ID of the link at a point of the screen, or an empty string.
	std::string FindLink(Vector2 inScreen);
	// Returns the characters of a text for which the font has no glyph.
	std::string FindMissing(std::string_view inText);

	void BuildMesh(UiMesh& outMesh) override;

	static void Describe(TypeDescription& outType);

protected:
	bool SnapsToPixels() const override { return true; }

private:
	void HandleTextChange();
	// Resolution of the glyphs.
	float PixelsPerUnit() const;
	TextLayout MakeLayout(float inSize) const;
	// Wraps the lines, and shrinks the text down to its minimum size if it does not fit.
	TextLayout FitLayout();
	// The alignment, 0 to 1 from the left and from the top, and the upper left corner of the text that results from it.
	Vector2 Alignment() const;
	Vector2 CornerOf(const TextLayout& inLayout) const;

	std::string m_Text;
	std::string m_Font = "Play-Regular";
	float m_FontSize = 36.0f;
	float m_MinFontSize = 0.0f; // minimum size when shrinking to fit; 0: never
	float m_LineSpacing = 1.0f;
	float m_LetterSpacing = 0.0f;
	TextAlign m_Align = TextAlign::Left;
	bool m_Wraps = true;
	bool m_ReadsMarks = true;
	bool m_IsUpperCase = false;
	UiColor m_ShadowColor;
	Vector2 m_ShadowOffset; // 0: no shadow

	// Cached size: layout groups need it in each frame.
	struct Measure
	{
		float PixelsPerUnit = 0.0f;
		float Room = 0.0f; // width for which the height is valid
		Vector2 Size{-1.0f, -1.0f};
	};
	Measure& Measured();
	Measure m_Measured;
};

} // namespace engine
