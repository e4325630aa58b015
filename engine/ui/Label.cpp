#include "engine/ui/Label.h"

#include "engine/core/Fields.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/TextLayout.h"
#include "engine/ui/UiMesh.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{
const Registration<Label> LABEL_REGISTRATION("Label");
} // namespace

void Label::SetText(std::string inText)
{
	if (m_Text != inText)
	{
		m_Text = std::move(inText);
		HandleTextChange();
	}
}

void Label::SetFont(std::string inName)
{
	m_Font = std::move(inName);
	HandleTextChange();
}

void Label::SetFontSize(float inSize)
{
	m_FontSize = inSize;
	HandleTextChange();
}

void Label::SetWraps(bool inWraps)
{
	m_Wraps = inWraps;
	HandleTextChange();
}

void Label::SetReadsMarks(bool inReadsMarks)
{
	m_ReadsMarks = inReadsMarks;
	HandleTextChange();
}

void Label::HandleTextChange()
{
	m_Measured = {};
	MarkChanged();
}

float Label::PixelsPerUnit() const
{
	const engine::Canvas* canvas = Canvas();
	return canvas != nullptr ? canvas->ScaleFactor() : 1.0f;
}

TextLayout Label::MakeLayout(float inSize) const
{
	TextSettings settings;
	settings.Font = m_Font;
	settings.PixelsPerUnit = PixelsPerUnit();
	settings.Pixels = std::max(std::round(inSize * settings.PixelsPerUnit), 1.0f);
	settings.LineSpacing = m_LineSpacing;
	settings.LetterSpacing = std::round(m_LetterSpacing * settings.PixelsPerUnit);
	settings.ReadsMarks = m_ReadsMarks;
	settings.IsUpperCase = m_IsUpperCase;
	return TextLayout(m_Text, settings);
}

TextLayout Label::FitLayout()
{
	const Vector2 room = Area().Size() * PixelsPerUnit();
	float size = m_FontSize;
	while (true)
	{
		TextLayout layout = MakeLayout(size);
		layout.BreakLines(m_Wraps ? room.X : 0.0f);
		const Vector2 needed = layout.Size();
		const bool fits = needed.X <= room.X + 0.5f && needed.Y <= room.Y + 0.5f && !layout.CutsWord();
		if (m_MinFontSize <= 0.0f || size <= m_MinFontSize || fits)
		{
			return layout;
		}
		// A single line shrinks proportionally. Wrapped text loses both width and height, so the square root is enough.
		// The room is negative if the parent is smaller than the margins.
		const float part = std::max(0.0f, std::min(room.X / needed.X, room.Y / needed.Y));
		const float next = size * (m_Wraps ? std::sqrt(part) : part);
		size = std::max(std::min(next, size - 1.0f), m_MinFontSize);
	}
}

Label::Measure& Label::Measured()
{
	const float pixels = PixelsPerUnit();
	if (m_Measured.PixelsPerUnit != pixels)
	{
		m_Measured = {};
		m_Measured.PixelsPerUnit = pixels;
	}
	return m_Measured;
}

float Label::PreferredWidth()
{
	Measure& measured = Measured();
	if (measured.Size.X < 0.0f)
	{
		measured.Size.X = std::ceil(MakeLayout(m_FontSize).Size().X) / measured.PixelsPerUnit;
	}
	return measured.Size.X;
}

float Label::PreferredHeight()
{
	Measure& measured = Measured();
	const float room = m_Wraps ? Area().Size().X * measured.PixelsPerUnit : 0.0f;
	if (measured.Size.Y < 0.0f || measured.Room != room)
	{
		TextLayout layout = MakeLayout(m_FontSize);
		layout.BreakLines(room);
		measured.Size.Y = layout.Size().Y / measured.PixelsPerUnit;
		measured.Room = room;
	}
	return measured.Size.Y;
}

Vector2 Label::Alignment() const
{
	const int place = static_cast<int>(m_Align);
	return {static_cast<float>(place % 3) * 0.5f, static_cast<float>(place / 3) * 0.5f};
}

Vector2 Label::CornerOf(const TextLayout& inLayout) const
{
	const Rect area = Area().Local();
	const float pixels = PixelsPerUnit();
	const Vector2 size = inLayout.Size() / pixels;
	const Vector2 align = Alignment();
	const Vector2 corner{area.X + (area.Width - size.X) * align.X, area.Top() - (area.Height - size.Y) * align.Y};
	return {std::round(corner.X * pixels) / pixels, std::round(corner.Y * pixels) / pixels};
}

void Label::BuildMesh(UiMesh& outMesh)
{
	const TextLayout layout = FitLayout();
	const Vector2 corner = CornerOf(layout);
	if (!(m_ShadowOffset == Vector2()))
	{
		engine::Color shadow = m_ShadowColor;
		shadow.A *= Alpha();
		layout.AddTo(outMesh, corner + m_ShadowOffset, Alignment().X, shadow, true);
	}
	layout.AddTo(outMesh, corner, Alignment().X, Color());
}

std::string Label::FindLink(Vector2 inScreen)
{
	const engine::Canvas* canvas = Canvas();
	Vector3 world;
	if (canvas == nullptr || !canvas->ScreenToWorld(inScreen, world))
	{
		return {};
	}
	const Vector3 local = Holder().InverseTransformPoint(world);
	const TextLayout layout = FitLayout();
	const Vector2 point = (Vector2{local.X, local.Y} - CornerOf(layout)) * PixelsPerUnit();
	return layout.FindLink(point, Alignment().X);
}

std::string Label::FindMissing(std::string_view inText)
{
	const std::shared_ptr<Font> font = TextLayout::OpenFont(m_Font, m_FontSize);
	std::string missing;
	while (!inText.empty())
	{
		const char32_t character = DecodeUtf8(inText);
		if (!font->HasGlyph(character))
		{
			AppendUtf8(missing, character);
		}
	}
	return missing;
}

void Label::Describe(TypeDescription& outType)
{
	Graphic::Describe(outType);
	outType.Field("Text", &Label::m_Text);
	outType.Field("Font", &Label::m_Font);
	outType.Field("FontSize", &Label::m_FontSize);
	outType.Field("LeastSize", &Label::m_MinFontSize);
	outType.Field("LineSpacing", &Label::m_LineSpacing);
	outType.Field("LetterSpacing", &Label::m_LetterSpacing);
	outType.Field("Align", &Label::m_Align);
	outType.Field("Wraps", &Label::m_Wraps);
	outType.Field("ReadsMarks", &Label::m_ReadsMarks);
	outType.Field("IsUpperCase", &Label::m_IsUpperCase);
	outType.Field("ShadowColor", &Label::m_ShadowColor);
	outType.Field("ShadowOffset", &Label::m_ShadowOffset);
}

} // namespace engine
