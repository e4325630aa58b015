#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/render/CanvasGeometry.h"

#include <memory>
#include <vector>

namespace engine
{

class Canvas;
class CanvasBatches;
class CanvasPlane;
class DrawDevice;
class Graphic;
class SceneObject;
struct ElementTransform;
struct InheritedState;

// Builds the geometry of all canvases, anew in each frame.
class CanvasBuilder
{
public:
	// Canvases that are drawn separately, in drawing order.
	static const std::vector<Canvas*>& Order();

	static void DrawAll(DrawDevice& inDevice);

private:
	CanvasBuilder(const Canvas& inTop, const CanvasPlane& inPlane, CanvasGeometry& outGeometry,
	              CanvasBatches& outBatches);

	void Paint(SceneObject& inObject, InheritedState inState);
	void PaintGraphic(Graphic& inGraphic, const ElementTransform& inTransform, const InheritedState& inState);
	// Returns the index of the first one.
	std::uint32_t AppendVertices(const CanvasGeometry& inMesh, const ElementTransform& inTransform,
	                             const Color& inTint);

	const Canvas* m_Top;
	const CanvasPlane& m_Plane;
	CanvasGeometry& m_Geometry;
	CanvasBatches& m_Batches;
	float m_Scale;
	Matrix4 m_ToWorld; // for canvases in the world, like m_Aside
	float m_Aside = 0.0f;
};

} // namespace engine
