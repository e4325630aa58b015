/*
 * Turns sprites and textures into coloured, textured triangles that fill a UI rectangle. The
 * setters store a value and mark the mesh as changed; `BuildMesh` later reads the state and
 * chooses one way to draw: whole, in nine slices, in tiles or partly filled. Apart from the radial
 * fill, these ways end in `AddPart`, which adds one rectangle with its shading. The raw image is
 * simpler: one quad with a chosen part of a texture.
 */
#include "engine/ui/Image.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiMesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace engine
{

namespace
{

const Registration<Image> IMAGE("Image");
const Registration<RawImage> RAW_IMAGE("RawImage");

constexpr Rect WHOLE{0.0f, 0.0f, 1.0f, 1.0f};

// Returns a part of a rectangle; the part is given in fractions of its size.
Rect Cut(const Rect& inRect, const Rect& inPart)
{
	// For example, the part {0.25, 0, 0.5, 1} of a rectangle with X 100 and width 200 begins at
	// 150 and is 100 wide.
	return {inRect.X + inRect.Width * inPart.X, inRect.Y + inRect.Height * inPart.Y, inRect.Width * inPart.Width,
	        inRect.Height * inPart.Height};
}

} // namespace

void Image::SetSprite(std::shared_ptr<engine::Sprite> inSprite)
{
	m_Sprite = std::move(inSprite);
	MarkChanged();
}

void Image::AwaitSprite()
{
	// From now on, a missing sprite means that nothing is drawn, instead of a plain rectangle in
	// the image's colour.
	m_NeedsSprite = true;
	MarkChanged();
}

void Image::SetKind(ImageKind inKind)
{
	m_Kind = inKind;
	MarkChanged();
}

void Image::SetFill(ImageFill inFill, bool inIsReversed)
{
	m_Fill = inFill;
	m_IsFillReversed = inIsReversed;
	MarkChanged();
}

void Image::SetFillAmount(float inAmount)
{
	// Clamped before the comparison, so that setting 1.5 on a full image doesn't rebuild the mesh.
	const float amount = Clamp01(inAmount);
	if (m_FillAmount != amount)
	{
		m_FillAmount = amount;
		MarkChanged();
	}
}

void Image::SetNativeSize()
{
	if (m_Sprite != nullptr)
	{
		Area().SetSize(m_Sprite->Size());
	}
}

Vector2 Image::PreferredSize()
{
	return m_Sprite != nullptr ? m_Sprite->Size() : Vector2();
}

Rect Image::DrawnArea() const
{
	Rect area = Area().Local();
	const Vector2 size = m_Sprite != nullptr ? m_Sprite->Size() : Vector2();
	// The size checks prevent divisions by zero. A sprite of 100 x 50 in an area of 200 x 200 gets
	// the scale min(2, 4) = 2 and covers 200 x 100. The pivot divides the 100 left over: with a
	// pivot of 0.5, 50 stay free below and 50 above.
	if (m_PreservesAspect && size.X > 0.0f && size.Y > 0.0f && area.Width > 0.0f && area.Height > 0.0f)
	{
		const Vector2 pivot = Area().Pivot();
		const float scale = std::min(area.Width / size.X, area.Height / size.Y);
		area.X += (area.Width - size.X * scale) * pivot.X;
		area.Y += (area.Height - size.Y * scale) * pivot.Y;
		area.Width = size.X * scale;
		area.Height = size.Y * scale;
	}
	return area;
}

Color Image::ColorAt(float inY, const Rect& inArea) const
{
	// The depth is 0 at the top edge and 1 at the bottom, so `m_Shade` has its full effect at the
	// bottom.
	const float depth = inArea.Height > 0.0f ? Clamp01((inArea.Top() - inY) / inArea.Height) : 0.0f;
	return Color() * Lerp(engine::Color(), m_Shade, depth);
}

void Image::AddPart(UiMesh& outMesh, const Rect& inPlace, const Rect& inUv) const
{
	// Slices without a border on one side and fills of zero arrive here with no size.
	if (inPlace.Width <= 0.0f || inPlace.Height <= 0.0f)
	{
		return;
	}
	// The shade is measured over the element's whole rectangle, not over this part, so that
	// neighbouring slices and tiles have the same colour where they meet.
	const Rect area = Area().Local();
	const engine::Color below = ColorAt(inPlace.Y, area);
	const engine::Color above = ColorAt(inPlace.Top(), area);
	// Clockwise from the bottom left. The triangles rely on the four vertices having consecutive
	// indices.
	const std::uint32_t first = outMesh.AddVertex({inPlace.X, inPlace.Y}, below, {inUv.X, inUv.Y});
	outMesh.AddVertex({inPlace.X, inPlace.Top()}, above, {inUv.X, inUv.Top()});
	outMesh.AddVertex({inPlace.Right(), inPlace.Top()}, above, {inUv.Right(), inUv.Top()});
	outMesh.AddVertex({inPlace.Right(), inPlace.Y}, below, {inUv.Right(), inUv.Y});
	outMesh.AddTriangle(first, first + 1, first + 2);
	outMesh.AddTriangle(first, first + 2, first + 3);
}

void Image::BuildMesh(UiMesh& outMesh)
{
	if (m_Sprite == nullptr && m_NeedsSprite)
	{
		return;
	}
	outMesh.SetTexture(m_Sprite != nullptr ? m_Sprite->Texture() : nullptr);
	// A fill also works without a sprite. Tiles and slices need one, and slices a border, too;
	// otherwise the image is drawn as a single rectangle.
	if (m_Kind == ImageKind::Filled)
	{
		AddFilled(outMesh);
	}
	else if (m_Kind == ImageKind::Tiled && m_Sprite != nullptr)
	{
		AddTiles(outMesh);
	}
	else if (m_Kind == ImageKind::Sliced && m_Sprite != nullptr && m_Sprite->HasBorder())
	{
		AddSlices(outMesh);
	}
	else
	{
		AddPart(outMesh, DrawnArea(), m_Sprite != nullptr ? m_Sprite->OuterUv() : WHOLE);
	}
}

void Image::AddSlices(UiMesh& outMesh) const
{
	const Rect area = Area().Local();
	const Rect uv = m_Sprite->OuterUv();
	const UiMargins& border = m_Sprite->Border();
	const Vector2 size = m_Sprite->Size();
	// A border that does not fit into the rectangle is scaled down uniformly, so that corners stay round.
	const float scale = std::min({m_BorderScale, area.Width / std::max(border.Left + border.Right, 1e-3f),
	                              area.Height / std::max(border.Bottom + border.Top, 1e-3f)});
	// Four edges make three columns. With borders of 20 on both sides and a width of 30, the scale
	// is at most 0.75: the borders shrink to 15 each, and the middle column has no width left, so
	// `AddPart` skips it.
	const std::array<float, 4> x{area.X, area.X + border.Left * scale, area.Right() - border.Right * scale,
	                             area.Right()};
	const std::array<float, 4> y{area.Y, area.Y + border.Bottom * scale, area.Top() - border.Top * scale, area.Top()};
	// The texture is cut at the unscaled border: 16 of a sprite's 64 pixels are a quarter of its
	// UV width, however large the corner is drawn.
	const std::array<float, 4> u{uv.X, uv.X + uv.Width * border.Left / size.X,
	                             uv.Right() - uv.Width * border.Right / size.X, uv.Right()};
	const std::array<float, 4> v{uv.Y, uv.Y + uv.Height * border.Bottom / size.Y,
	                             uv.Top() - uv.Height * border.Top / size.Y, uv.Top()};
	for (std::size_t row = 0; row < 3; ++row)
	{
		for (std::size_t column = 0; column < 3; ++column)
		{
			if (m_IsHollow && row == 1 && column == 1)
			{
				continue;
			}
			AddPart(outMesh, {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
			        {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]});
		}
	}
}

void Image::AddTiles(UiMesh& outMesh) const
{
	const Rect area = Area().Local();
	const Rect uv = m_Sprite->OuterUv();
	const Vector2 tile = m_Sprite->Size() * m_BorderScale;
	// The loops advance by the tile's size: with zero they would never end, and with tiny tiles
	// they would add a huge number of vertices.
	if (tile.X < 1.0f || tile.Y < 1.0f)
	{
		return;
	}
	for (float y = area.Y; y < area.Top(); y += tile.Y)
	{
		for (float x = area.X; x < area.Right(); x += tile.X)
		{
			// The last tile of a row or column is cut off, not squeezed, because place and UV lose
			// the same fraction. With a width of 250 and tiles of 100, the third begins at 200 and
			// keeps 0.5 of its width.
			const Rect part{0.0f, 0.0f, std::min((area.Right() - x) / tile.X, 1.0f),
			                std::min((area.Top() - y) / tile.Y, 1.0f)};
			AddPart(outMesh, Cut({x, y, tile.X, tile.Y}, part), Cut(uv, part));
		}
	}
}

void Image::AddFilled(UiMesh& outMesh) const
{
	const Rect area = DrawnArea();
	const Rect uv = m_Sprite != nullptr ? m_Sprite->OuterUv() : WHOLE;
	// A reversed fill ends at the far edge: an amount of 0.3 covers 0.7 to 1. Otherwise it grows
	// from the left, or from the bottom.
	const float start = m_IsFillReversed ? 1.0f - m_FillAmount : 0.0f;
	if (m_Fill == ImageFill::Radial)
	{
		AddCircle(outMesh, area, uv);
		return;
	}
	const bool isVertical = m_Fill == ImageFill::Vertical;
	const Rect part{isVertical ? 0.0f : start, isVertical ? start : 0.0f, isVertical ? 1.0f : m_FillAmount,
	                isVertical ? m_FillAmount : 1.0f};
	AddPart(outMesh, Cut(area, part), Cut(uv, part));
}

// Builds a fan of triangles around the centre. Its outline follows the rectangle's edge, so a full
// amount shows the entire sprite, not a disc.
void Image::AddCircle(UiMesh& outMesh, const Rect& inArea, const Rect& inUv) const
{
	// Fractions of a turn, clockwise from the top, at which the edge of the square has a corner.
	constexpr float STOPS[] = {0.125f, 0.375f, 0.625f, 0.875f, 1.0f};
	const auto add = [&](Vector2 inPart) {
		return outMesh.AddVertex({inArea.X + inArea.Width * inPart.X, inArea.Y + inArea.Height * inPart.Y},
		                         ColorAt(inArea.Y + inArea.Height * inPart.Y, inArea),
		                         {inUv.X + inUv.Width * inPart.X, inUv.Y + inUv.Height * inPart.Y});
	};
	const auto edgeAt = [this](float inTurn) {
		const float angle = inTurn * 2.0f * std::numbers::pi_v<float>;
		// Dividing by the larger component stretches the direction to the edge of the unit square.
		// An eighth of a turn gives (0.71, 0.71), which becomes (0.5, 0.5) and thus the top right
		// corner (1, 1). Negating the sine mirrors the path, so it runs anticlockwise.
		const Vector2 way{std::sin(m_IsFillReversed ? -angle : angle), std::cos(angle)};
		return Vector2{0.5f, 0.5f} + way * (0.5f / std::max(std::abs(way.X), std::abs(way.Y)));
	};
	if (m_FillAmount <= 0.0f)
	{
		return;
	}
	const std::uint32_t center = add({0.5f, 0.5f});
	std::uint32_t previous = add(edgeAt(0.0f));
	for (const float stop : STOPS)
	{
		// An amount of 0.5 ends the triangles at 0.125, 0.375 and 0.5. Without the stops at the
		// corners, a triangle would cut straight across them.
		const std::uint32_t next = add(edgeAt(std::min(stop, m_FillAmount)));
		outMesh.AddTriangle(center, previous, next);
		previous = next;
		if (stop >= m_FillAmount)
		{
			return;
		}
	}
}

void Image::Describe(TypeDescription& outType)
{
	Graphic::Describe(outType);
	outType.Field("Sprite", &Image::m_Sprite);
	outType.Field("Kind", &Image::m_Kind);
	outType.Field("Fill", &Image::m_Fill);
	outType.Field("IsFillReversed", &Image::m_IsFillReversed);
	outType.Field("FillAmount", &Image::m_FillAmount);
	outType.Field("PreservesAspect", &Image::m_PreservesAspect);
	outType.Field("BorderScale", &Image::m_BorderScale);
	outType.Field("IsHollow", &Image::m_IsHollow);
	outType.Field("Shade", &Image::m_Shade);
}

void RawImage::SetTexture(std::shared_ptr<engine::Texture> inTexture)
{
	m_Texture = std::move(inTexture);
	MarkChanged();
}

void RawImage::SetNativeSize()
{
	if (m_Texture != nullptr)
	{
		// The size is in texture pixels; without a texture, the rectangle keeps its size.
		Area().SetSize(PreferredSize());
	}
}

Vector2 RawImage::PreferredSize()
{
	return m_Texture != nullptr
	           ? Vector2{static_cast<float>(m_Texture->Width()), static_cast<float>(m_Texture->Height())}
	           : Vector2();
}

void RawImage::BuildMesh(UiMesh& outMesh)
{
	// Nothing is drawn while the texture is loading, instead of a white rectangle.
	if (m_Texture != nullptr)
	{
		m_Texture->SetIsPicture();
		outMesh.SetTexture(m_Texture);
		// The picture is stretched over the whole rectangle, whatever its proportions, in one
		// colour without shading.
		outMesh.AddQuad(Area().Local(), m_UvRect, Color());
	}
}

void RawImage::Describe(TypeDescription& outType)
{
	Graphic::Describe(outType);
	outType.Field("Texture", &RawImage::m_Texture);
	outType.Field("UvRect", &RawImage::m_UvRect);
}

} // namespace engine
