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

// A text on a screen. Its marks: <color=#RRGGBBAA> or <color=red> to </color>, <b> to </b>, <size=30> to </size>, <br>,
// <sprite name=gold> for data/UI/Marks/gold, and <link=ID> to </link>. What looks like no mark is shown as it stands.
class Label : public Graphic
{
public:
	const std::string& Text() const { return m_Text; }
	void SetText(std::string inText);
	// A typeface of the package fonts-play.
	void SetFont(std::string inName);
	float FontSize() const { return m_FontSize; }
	void SetFontSize(float inSize);
	TextAlign Align() const { return m_Align; }
	// Whether lines end at the rectangle's edge.
	bool Wraps() const { return m_Wraps; }
	void SetWraps(bool inWraps);
	bool ReadsMarks() const { return m_ReadsMarks; }
	void SetReadsMarks(bool inReadsMarks);

	// At once, in canvas units: in one line, and as high as it gets with the rectangle's width.
	float PreferredWidth();
	float PreferredHeight();
	Vector2 PreferredSize() override { return {PreferredWidth(), PreferredHeight()}; }

	// The link under a point of the screen; empty when there is none.
	std::string FindLink(Vector2 inScreen);
	// The characters of a text that its typeface lacks.
	std::string FindMissing(std::string_view inText);

	void BuildMesh(UiMesh& outMesh) override;

	static void Describe(TypeDescription& outType);

protected:
	bool SnapsToPixels() const override { return true; }

private:
	void HandleTextChange();
	// In which its letters are drawn.
	float PixelsPerUnit() const;
	TextLayout MakeLayout(float inSize) const;
	// With its lines broken, and as small as it must be.
	TextLayout FitLayout();
	// The upper left corner of the text, 0..1 from the left, and 0..1 from the top.
	Vector2 Alignment() const;
	Vector2 CornerOf(const TextLayout& inLayout) const;

	std::string m_Text;
	std::string m_Font = "Play-Regular";
	float m_FontSize = 36.0f;
	float m_LeastSize = 0.0f; // a text that is too large for its rectangle shrinks down to this; 0 does not
	float m_LineSpacing = 1.0f;
	float m_LetterSpacing = 0.0f;
	TextAlign m_Align = TextAlign::Left;
	bool m_Wraps = true;
	bool m_ReadsMarks = true;
	bool m_IsUpperCase = false;
	UiColor m_ShadowColor;
	Vector2 m_ShadowOffset; // none at 0

	// Layout groups ask in each frame, and mostly nothing has changed.
	struct Measure
	{
		float PixelsPerUnit = 0.0f;
		float Room = 0.0f; // for which the height holds
		Vector2 Size{-1.0f, -1.0f};
	};
	Measure& Measured();
	Measure m_Measured;
};

} // namespace engine
