#include "engine/ui/CanvasPainter.h"

#include "engine/render/DrawDevice.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ElementState.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiMesh.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

// Less than half of the finest step of a pixel.
constexpr float INVISIBLE = 0.002f;

bool Overlap(const Rect& inA, const Rect& inB)
{
	return inA.X < inB.Right() && inB.X < inA.Right() && inA.Y < inB.Top() && inB.Y < inA.Top();
}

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
	// They keep their memory from frame to frame.
	static CanvasDrawing overlay;
	static std::vector<std::unique_ptr<CanvasDrawing>> inWorld;
	overlay.Clear();
	std::size_t used = 0;
	for (Canvas* canvas : Order())
	{
		const Canvas& root = canvas->RootCanvas();
		const CanvasPlane plane(root);
		CanvasDrawing* drawing = &overlay;
		if (plane.IsInWorld())
		{
			if (used == inWorld.size())
			{
				inWorld.push_back(std::make_unique<CanvasDrawing>());
			}
			drawing = inWorld[used++].get();
			drawing->Clear();
			drawing->IsInWorld = true;
			drawing->ToWorld = root.Holder().LocalToWorld();
			drawing->Layer = root.Holder().Layer();
		}
		CanvasPainter painter(*canvas, plane, *drawing);
		painter.Paint(canvas->Holder(), ElementState::Above(canvas->Holder()));
	}
	for (std::size_t i = 0; i < used; ++i)
	{
		inDevice.DrawCanvas(*inWorld[i]);
	}
	if (!overlay.Indices.empty())
	{
		inDevice.DrawCanvas(overlay);
	}
}

CanvasPainter::CanvasPainter(const Canvas& inTop, const CanvasPlane& inPlane, CanvasDrawing& outDrawing)
    : m_Top(&inTop), m_Plane(inPlane), m_Drawing(outDrawing), m_Scale(inTop.ScaleFactor())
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
	if (!Overlap(inPlace.ToDrawing(inGraphic.m_Mesh->Extent()), inState.Clip))
	{
		return;
	}
	ElementPlace place = inPlace;
	if (inGraphic.SnapsToPixels() && !m_Plane.IsInWorld())
	{
		place.Origin = {std::round(place.Origin.X), std::round(place.Origin.Y)};
	}
	Append(inGraphic.m_Mesh->Drawing(), place, tint, inGraphic.Material(), inState.Clip);
}

void CanvasPainter::Append(const CanvasDrawing& inMesh, const ElementPlace& inPlace, const Color& inTint,
                           const std::shared_ptr<Material>& inMaterial, const Rect& inClip)
{
	const auto first = static_cast<std::uint32_t>(m_Drawing.Vertices.size());
	const std::array<float, 4> tint{inTint.R, inTint.G, inTint.B, inTint.A};
	for (const CanvasVertex& vertex : inMesh.Vertices)
	{
		CanvasVertex& added = m_Drawing.Vertices.emplace_back(vertex);
		added.Position = inPlace.ToDrawing(vertex.Position);
		for (std::size_t i = 0; i < 4; ++i)
		{
			const float value = static_cast<float>(vertex.Color[i]) * tint[i] + 0.5f;
			added.Color[i] = static_cast<std::uint8_t>(std::clamp(value, 0.0f, 255.0f));
		}
	}
	for (const CanvasDrawing::Batch& batch : inMesh.Batches)
	{
		const bool joins = !m_Drawing.Batches.empty() && m_Drawing.Batches.back().Texture == batch.Texture &&
		                   m_Drawing.Batches.back().Material == inMaterial && m_Drawing.Batches.back().Clip == inClip;
		if (!joins)
		{
			m_Drawing.Batches.push_back(
			    {batch.Texture, inMaterial, inClip, static_cast<std::uint32_t>(m_Drawing.Indices.size()), 0});
		}
		for (std::uint32_t i = 0; i < batch.IndexCount; ++i)
		{
			m_Drawing.Indices.push_back(first + inMesh.Indices[batch.FirstIndex + i]);
		}
		m_Drawing.Batches.back().IndexCount += batch.IndexCount;
	}
}

} // namespace engine
