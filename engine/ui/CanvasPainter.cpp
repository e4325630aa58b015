#include "engine/ui/CanvasPainter.h"

#include "engine/render/DrawDevice.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasBatches.h"
#include "engine/ui/ElementState.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiMesh.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine
{

namespace
{

// Less than half of the finest step of a pixel.
constexpr float INVISIBLE = 0.002f;
// Canvases that stand in the world do not cover each other; for the batches each is in a place of its own.
constexpr float FAR_ASIDE = 1e5f;

bool IsDrawnAlone(const Canvas& inCanvas)
{
	return inCanvas.OverridesSorting() || inCanvas.IsRoot();
}

} // namespace

const std::vector<Canvas*>& CanvasPainter::Order()
{
	static std::vector<Canvas*> order;
	order.clear();
	for (Canvas* canvas : Canvas::All())
	{
		if (IsDrawnAlone(*canvas))
		{
			// Few, and nearly always in order already.
			const auto place =
			    std::upper_bound(order.begin(), order.end(), canvas, [](const Canvas* inA, const Canvas* inB) {
				    return inA->SortingOrder() < inB->SortingOrder();
			    });
			order.insert(place, canvas);
		}
	}
	return order;
}

void CanvasPainter::DrawAll(DrawDevice& inDevice)
{
	struct Picture
	{
		CanvasDrawing Drawing;
		CanvasBatches Batches;
	};
	// They keep their memory from frame to frame. The first one is the overlay, the others stand in the world, one for
	// each layer and one for what is in front there: there are many small canvases.
	static std::vector<std::unique_ptr<Picture>> pictures;
	for (const std::unique_ptr<Picture>& picture : pictures)
	{
		picture->Drawing.Clear();
		picture->Batches.Clear();
	}
	const auto find = [](bool inIsInWorld, int inLayer, bool inIsInFront) -> Picture& {
		for (const std::unique_ptr<Picture>& picture : pictures)
		{
			const CanvasDrawing& drawing = picture->Drawing;
			const bool isSameWorld = drawing.Layer == inLayer && drawing.IsInFront == inIsInFront;
			if (drawing.IsInWorld == inIsInWorld && (!inIsInWorld || isSameWorld))
			{
				return *picture;
			}
		}
		Picture& added = *pictures.emplace_back(std::make_unique<Picture>());
		added.Drawing.IsInWorld = inIsInWorld;
		added.Drawing.Layer = inLayer;
		added.Drawing.IsInFront = inIsInFront;
		return added;
	};
	float aside = 0.0f;
	for (Canvas* canvas : Order())
	{
		const Canvas& root = canvas->RootCanvas();
		const CanvasPlane plane(root);
		Picture& picture = find(plane.IsInWorld(), root.Holder().Layer(), root.IsInFront());
		CanvasPainter painter(*canvas, plane, picture.Drawing, picture.Batches);
		if (plane.IsInWorld())
		{
			painter.m_ToWorld = root.Holder().LocalToWorld();
			painter.m_Aside = root.Mode() == CanvasMode::World ? aside += FAR_ASIDE : 0.0f;
		}
		painter.Paint(canvas->Holder(), ElementState::Above(canvas->Holder()));
	}
	for (const std::unique_ptr<Picture>& picture : pictures)
	{
		picture->Batches.WriteTo(picture->Drawing);
		if (!picture->Drawing.Indices.empty())
		{
			inDevice.DrawCanvas(picture->Drawing);
		}
	}
}

CanvasPainter::CanvasPainter(const Canvas& inTop, const CanvasPlane& inPlane, CanvasDrawing& outDrawing,
                             CanvasBatches& outBatches)
    : m_Top(&inTop), m_Plane(inPlane), m_Drawing(outDrawing), m_Batches(outBatches), m_Scale(inTop.ScaleFactor())
{
}

void CanvasPainter::Paint(SceneObject& inObject, ElementState inState)
{
	if (!inObject.IsActive())
	{
		return;
	}
	if (UiRect* rect = UiRect::Find(inObject))
	{
		const UiRect::UiParts& parts = rect->Parts();
		if (parts.Canvas != nullptr && parts.Canvas != m_Top && parts.Canvas->OverridesSorting())
		{
			return;
		}
		inState.AddGroup(*rect);
		if (inState.Alpha < INVISIBLE)
		{
			return;
		}
		if (parts.Graphic != nullptr)
		{
			PaintGraphic(*parts.Graphic, m_Plane.PlaceOf(inObject), inState);
		}
		inState.AddMask(*rect, m_Plane);
	}
	for (SceneObject* child : inObject.Children())
	{
		Paint(*child, inState);
	}
}

void CanvasPainter::PaintGraphic(Graphic& inGraphic, const ElementPlace& inPlace, const ElementState& inState)
{
	Color tint = inGraphic.Tint();
	tint.A *= inState.Alpha;
	if (tint.A < INVISIBLE || inGraphic.Alpha() < INVISIBLE)
	{
		return;
	}
	const Rect area = inGraphic.Area().Local();
	if (inGraphic.m_IsChanged || !(area == inGraphic.m_MeshArea) || m_Scale != inGraphic.m_MeshScale)
	{
		inGraphic.m_IsChanged = false;
		inGraphic.m_MeshArea = area;
		inGraphic.m_MeshScale = m_Scale;
		inGraphic.m_Mesh->Clear();
		inGraphic.BuildMesh(*inGraphic.m_Mesh);
	}
	const Rect extent = inPlace.ToDrawing(inGraphic.m_Mesh->Extent());
	if (!extent.Overlaps(inState.Clip))
	{
		return;
	}
	ElementPlace place = inPlace;
	if (inGraphic.SnapsToPixels() && !m_Plane.IsInWorld())
	{
		place.Origin = {std::round(place.Origin.X), std::round(place.Origin.Y)};
	}
	const CanvasDrawing& mesh = inGraphic.m_Mesh->Drawing();
	const Rect apart{extent.X + m_Aside, extent.Y, extent.Width, extent.Height};
	m_Batches.Add(mesh, AppendVertices(mesh, place, tint), apart, inGraphic.Material(), inState.Clip);
}

std::uint32_t CanvasPainter::AppendVertices(const CanvasDrawing& inMesh, const ElementPlace& inPlace,
                                            const Color& inTint)
{
	const auto first = static_cast<std::uint32_t>(m_Drawing.Vertices.size());
	const std::array<float, 4> tint{inTint.R, inTint.G, inTint.B, inTint.A};
	for (const CanvasVertex& vertex : inMesh.Vertices)
	{
		CanvasVertex& added = m_Drawing.Vertices.emplace_back(vertex);
		added.Position = inPlace.ToDrawing(vertex.Position);
		if (m_Plane.IsInWorld())
		{
			m_Drawing.WorldPlaces.push_back(m_ToWorld.MultiplyPoint({added.Position.X, added.Position.Y, 0.0f}));
		}
		for (std::size_t i = 0; i < 4; ++i)
		{
			const float value = static_cast<float>(vertex.Color[i]) * tint[i] + 0.5f;
			added.Color[i] = static_cast<std::uint8_t>(std::clamp(value, 0.0f, 255.0f));
		}
	}
	return first;
}

} // namespace engine
