#pragma once

#include "engine/render/CanvasGeometry.h"

#include <cstdint>
#include <vector>

namespace engine
{

// Puts what canvases show into few draw calls. Something joins an earlier call with the same texture when it touches
// nothing that came in between, so that a screen of many plates with texts on them is two calls, not two for each
// plate.
class CanvasBatches
{
public:
	void Clear();
	// The mesh's triangles, whose vertices stand in the drawing from that one on. The extent holds all of them.
	void Add(const CanvasGeometry& inMesh, std::uint32_t inFirstVertex, const Rect& inExtent,
	         const std::shared_ptr<Material>& inMaterial, const Rect& inClip);
	// Fills in the drawing's indices and batches.
	void WriteTo(CanvasGeometry& outGeometry);

private:
	struct Piece
	{
		Rect Extent;
		std::uint32_t Batch = 0;
		std::uint32_t Latest = 0; // batch when it was added
		std::uint32_t FirstIndex = 0;
		std::uint32_t IndexCount = 0;
	};

	std::uint32_t FindBatch(const CanvasGeometry::Batch& inLike, const Rect& inExtent);
	// The first batch that may come before whatever else is there.
	std::uint32_t FindEarliest(const Rect& inExtent) const;

	std::vector<Piece> m_Pieces;
	std::vector<std::uint32_t> m_Indices; // as they came
	std::vector<CanvasGeometry::Batch> m_Batches;
	std::vector<std::uint32_t> m_Next;
};

} // namespace engine
