#include "engine/ui/CanvasBuilder.h"

#include "engine/render/DrawDevice.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasBatches.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/InheritedState.h"
#include "engine/ui/UiMesh.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine
{

namespace
{

// Alpha of about half a step in 8 bits.
constexpr float INVISIBLE = 0.002f;
// Canvases in the world do not cover each other. This offset keeps them apart in the overlap tests of the batches.
constexpr float WORLD_CANVAS_OFFSET = 1e5f;

bool IsDrawnAlone(const Canvas& inCanvas)
{
	return inCanvas.OverridesSorting() || inCanvas.IsRoot();
}

} // namespace

const std::vector<Canvas*>& CanvasBuilder::Order()
{
	static std::vector<Canvas*> order;
	order.clear();
	for (Canvas* canvas : Canvas::All())
	{
		if (IsDrawnAlone(*canvas))
		{
			// Insertion sort: they are few, and nearly always sorted already.
			const auto transform =
			    std::upper_bound(order.begin(), order.end(), canvas, [](const Canvas* inA, const Canvas* inB) {
				    return inA->SortingOrder() < inB->SortingOrder();
			    });
			order.insert(transform, canvas);
		}
	}
	return order;
}

void CanvasBuilder::DrawAll(DrawDevice& inDevice)
{
	struct Picture
	{
		CanvasGeometry Drawing;
		CanvasBatches Batches;
	};
	// Reused in each frame to keep their memory. One is for all overlays. Canvases in the world share one per layer,
	// and another per layer for those in front, because there are many small ones.
	static std::vector<std::unique_ptr<Picture>> pictures;
	for (const std::unique_ptr<Picture>& picture : pictures)
	{
		picture->Drawing.Clear();
		picture->Batches.Clear();
	}
	const auto find = [](bool inIsInWorld, int inLayer, bool inIsInFront) -> Picture& {
		for (const std::unique_ptr<Picture>& picture : pictures)
		{
			const CanvasGeometry& geometry = picture->Drawing;
			const bool isSameWorld = geometry.Layer == inLayer && geometry.IsInFront == inIsInFront;
			if (geometry.IsInWorld == inIsInWorld && (!inIsInWorld || isSameWorld))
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
		CanvasBuilder builder(*canvas, plane, picture.Drawing, picture.Batches);
		if (plane.IsInWorld())
		{
			builder.m_ToWorld = root.Holder().LocalToWorld();
			builder.m_Aside = root.Mode() == CanvasMode::World ? aside += WORLD_CANVAS_OFFSET : 0.0f;
		}
		builder.Paint(canvas->Holder(), InheritedState::Above(canvas->Holder()));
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

CanvasBuilder::CanvasBuilder(const Canvas& inTop, const CanvasPlane& inPlane, CanvasGeometry& outGeometry,
                             CanvasBatches& outBatches)
    : m_Top(&inTop), m_Plane(inPlane), m_Geometry(outGeometry), m_Batches(outBatches), m_Scale(inTop.ScaleFactor())
{
}

void CanvasBuilder::Paint(SceneObject& inObject, InheritedState inState)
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

void CanvasBuilder::PaintGraphic(Graphic& inGraphic, const ElementTransform& inTransform, const InheritedState& inState)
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
	const Rect extent = inTransform.ToDrawing(inGraphic.m_Mesh->Extent());
	if (!extent.Overlaps(inState.Clip))
	{
		return;
	}
	ElementTransform transform = inTransform;
	if (inGraphic.SnapsToPixels() && !m_Plane.IsInWorld())
	{
		transform.Origin = {std::round(transform.Origin.X), std::round(transform.Origin.Y)};
	}
	const CanvasGeometry& mesh = inGraphic.m_Mesh->Drawing();
	const Rect apart{extent.X + m_Aside, extent.Y, extent.Width, extent.Height};
	m_Batches.Add(mesh, AppendVertices(mesh, transform, tint), apart, inGraphic.Material(), inState.Clip);
}

std::uint32_t CanvasBuilder::AppendVertices(const CanvasGeometry& inMesh, const ElementTransform& inTransform,
                                            const Color& inTint)
{
	const auto first = static_cast<std::uint32_t>(m_Geometry.Vertices.size());
	const std::array<float, 4> tint{inTint.R, inTint.G, inTint.B, inTint.A};
	for (const CanvasVertex& vertex : inMesh.Vertices)
	{
		CanvasVertex& added = m_Geometry.Vertices.emplace_back(vertex);
		added.Position = inTransform.ToDrawing(vertex.Position);
		if (m_Plane.IsInWorld())
		{
			m_Geometry.WorldPositions.push_back(m_ToWorld.MultiplyPoint({added.Position.X, added.Position.Y, 0.0f}));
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
