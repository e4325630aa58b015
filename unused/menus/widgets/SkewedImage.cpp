#include "unused/menus/widgets/SkewedImage.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/ui/UiMesh.h"
#include "engine/ui/UiRect.h"

namespace Ui::Common
{

namespace
{
const engine::Registration<SkewedImage> SKEWED_IMAGE_REGISTRATION("SkewedImage");
} // namespace

std::array<float, 4> SkewedImage::GetDrawingDimensions(bool inPreservesAspect) const
{
	engine::Rect area = Area().Local();
	const engine::Vector2 size = Sprite() != nullptr ? Sprite()->Size() : engine::Vector2();
	if (size.X <= 0.0f || size.Y <= 0.0f)
	{
		return {area.X, area.Y, area.Right(), area.Top()};
	}
	if (inPreservesAspect && area.Height > 0.0f)
	{
		const engine::Vector2 pivot = Area().Pivot();
		const float aspect = size.X / size.Y;
		const engine::Rect whole = area;
		if (aspect > area.Width / area.Height)
		{
			area.Height = area.Width / aspect;
			area.Y += (whole.Height - area.Height) * pivot.Y;
		}
		else
		{
			area.Width = aspect * area.Height;
			area.X += (whole.Width - area.Width) * pivot.X;
		}
	}
	const engine::UiMargins& margins = Sprite()->Padding();
	const auto width = static_cast<float>(engine::RoundToInt(size.X));
	const auto height = static_cast<float>(engine::RoundToInt(size.Y));
	return {area.X + area.Width * margins.Left / width, area.Y + area.Height * margins.Bottom / height,
	        area.X + area.Width * (width - margins.Right) / width,
	        area.Y + area.Height * (height - margins.Top) / height};
}

void SkewedImage::BuildMesh(engine::UiMesh& outMesh)
{
	const auto [left, bottom, right, top] = GetDrawingDimensions(PreservesAspect());
	const engine::Rect uv = Sprite() != nullptr ? Sprite()->OuterUv() : engine::Rect();
	outMesh.SetTexture(Sprite() != nullptr ? Sprite()->Texture() : nullptr);
	const std::uint32_t first = outMesh.AddVertex({left + m_SkewPixels, bottom}, Color(), {uv.X, uv.Y});
	outMesh.AddVertex({left, top}, Color(), {uv.X, uv.Top()});
	outMesh.AddVertex({right, top}, Color(), {uv.Right(), uv.Top()});
	outMesh.AddVertex({right + m_SkewPixels, bottom}, Color(), {uv.Right(), uv.Y});
	outMesh.AddTriangle(first, first + 1, first + 2);
	outMesh.AddTriangle(first + 2, first + 3, first);
}

void SkewedImage::Describe(engine::TypeDescription& outType)
{
	Image::Describe(outType);
	outType.Field("m_SkewPixels", &SkewedImage::m_SkewPixels);
}

} // namespace Ui::Common
