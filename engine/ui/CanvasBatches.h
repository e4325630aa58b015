#pragma once

#include "engine/render/CanvasGeometry.h"

#include <cstdint>
#include <vector>

namespace engine
{

// Draw call batching for canvases. An element joins an earlier batch with the same texture if it overlaps nothing in
// between, so that a screen of many panels with texts takes two draw calls, not two per panel.
class CanvasBatches
{
public:
	void Clear();
	// `inFirstVertex` is the index of the mesh's first vertex in the drawing. `inExtent` is a bounding box of the mesh.
	void Add(const CanvasGeometry& inMesh, std::uint32_t inFirstVertex, const Rect& inExtent,
	         const std::shared_ptr<Material>& inMaterial, const Rect& inClip);
	// Fills in the drawing's indices and batches.
	void WriteTo(CanvasGeometry& outGeometry);

private:
	struct Piece
	{
		Rect Extent;
		std::uint32_t Batch = 0;
		std::uint32_t Latest = 0; // last existing batch when the piece was added
		std::uint32_t FirstIndex = 0;
		std::uint32_t IndexCount = 0;
	};

	std::uint32_t FindBatch(const CanvasGeometry::Batch& inLike, const Rect& inExtent);
	// Returns the first batch that it can join and still be drawn over everything that it overlaps.
	std::uint32_t FindEarliest(const Rect& inExtent) const;

	std::vector<Piece> m_Pieces;
	std::vector<std::uint32_t> m_Indices; // in the order of `Add`
	std::vector<CanvasGeometry::Batch> m_Batches;
	std::vector<std::uint32_t> m_Next;
};

} // namespace engine
