#pragma once

#include "engine/maths/Shapes.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

class Material;
class Texture;

struct CanvasVertex
{
	Vector2 Position;
	Vector2 Uv; // (0, 0) is the texture's lower left
	std::array<std::uint8_t, 4> Color = {255, 255, 255, 255};
};

// 2D triangles of a user interface, drawn in their order. The caller keeps them from frame to frame and passes them to
// the device in each frame.
struct CanvasGeometry
{
	// Triangles that share a texture and a clip rectangle.
	struct Batch
	{
		std::shared_ptr<engine::Texture> Texture;   // nullptr: plain colour
		std::shared_ptr<engine::Material> Material; // usually nullptr
		Rect Clip{-1e6f, -1e6f, 2e6f, 2e6f};        // in units of the canvas
		std::uint32_t FirstIndex = 0;
		std::uint32_t IndexCount = 0;
	};

	std::vector<CanvasVertex> Vertices;
	std::vector<std::uint32_t> Indices;
	std::vector<Batch> Batches;

	// On the screen, units are pixels from the lower left. In the world, each vertex has a position in WorldPositions,
	// and cameras that render the layer draw the canvas.
	bool IsInWorld = false;
	std::vector<Vector3> WorldPositions;
	int Layer = 5;
	bool IsInFront = false; // ignores depth: nothing hides it

	void Clear()
	{
		Vertices.clear();
		Indices.clear();
		Batches.clear();
		WorldPositions.clear();
	}
	// Adds to the last batch if that has the same texture and clip rectangle; otherwise begins a new one.
	void AddQuad(const Rect& inPlace, const Rect& inUv, const Color& inColor,
	             const std::shared_ptr<engine::Texture>& inTexture, const Rect& inClip);
};

} // namespace engine
