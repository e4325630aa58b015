#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/render/CanvasDrawing.h"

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
struct ElementPlace;
struct ElementState;

// Puts everything that the canvases show into drawings, anew in each frame.
class CanvasPainter
{
public:
	// Those that are drawn by themselves, the lowest first.
	static const std::vector<Canvas*>& Order();

	static void DrawAll(DrawDevice& inDevice);

private:
	CanvasPainter(const Canvas& inTop, const CanvasPlane& inPlane, CanvasDrawing& outDrawing,
	              CanvasBatches& outBatches);

	void Paint(SceneObject& inObject, ElementState inState);
	void PaintGraphic(Graphic& inGraphic, const ElementPlace& inPlace, const ElementState& inState);
	// Gives the place of the first one.
	std::uint32_t AppendVertices(const CanvasDrawing& inMesh, const ElementPlace& inPlace, const Color& inTint);

	const Canvas* m_Top;
	const CanvasPlane& m_Plane;
	CanvasDrawing& m_Drawing;
	CanvasBatches& m_Batches;
	float m_Scale;
	Matrix4 m_ToWorld; // for a canvas in the world, as the next one
	float m_Aside = 0.0f;
};

} // namespace engine
