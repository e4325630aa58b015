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

// Flat triangles, as screens are made of them: drawn in their order without depth. Their maker keeps the drawing from
// frame to frame and hands it to the device anew each frame.
struct CanvasGeometry
{
	// Triangles that share a texture and a clip rectangle.
	struct Batch
	{
		std::shared_ptr<engine::Texture> Texture;   // none is plain colour
		std::shared_ptr<engine::Material> Material; // none for nearly everything
		Rect Clip{-1e6f, -1e6f, 2e6f, 2e6f};        // in the drawing's own units
		std::uint32_t FirstIndex = 0;
		std::uint32_t IndexCount = 0;
	};

	std::vector<CanvasVertex> Vertices;
	std::vector<std::uint32_t> Indices;
	std::vector<Batch> Batches;

	// On the screen one unit is a pixel, counted from the lower left. Otherwise the drawing stands in the world, with a
	// place for each vertex, and cameras that show its layer draw it.
	bool IsInWorld = false;
	std::vector<Vector3> WorldPlaces;
	int Layer = 5;
	bool IsInFront = false; // of whatever stands there

	void Clear()
	{
		Vertices.clear();
		Indices.clear();
		Batches.clear();
		WorldPlaces.clear();
	}
	// Adds to the last batch when that has the same texture and clip rectangle, or begins a new one.
	void AddQuad(const Rect& inPlace, const Rect& inUv, const Color& inColor,
	             const std::shared_ptr<engine::Texture>& inTexture, const Rect& inClip);
};

} // namespace engine
