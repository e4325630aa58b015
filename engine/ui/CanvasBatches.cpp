#include "engine/ui/CanvasBatches.h"

#include <algorithm>

namespace engine
{

namespace
{

// Limits the overlap tests, which would take quadratic time.
constexpr std::size_t MAX_OVERLAP_TESTS = 200;

bool IsAlike(const CanvasGeometry::Batch& inA, const CanvasGeometry::Batch& inB)
{
	return inA.Texture == inB.Texture && inA.Material == inB.Material && inA.Clip == inB.Clip;
}

} // namespace

void CanvasBatches::Clear()
{
	m_Pieces.clear();
	m_Indices.clear();
	m_Batches.clear();
}

void CanvasBatches::Add(const CanvasGeometry& inMesh, std::uint32_t inFirstVertex, const Rect& inExtent,
                        const std::shared_ptr<Material>& inMaterial, const Rect& inClip)
{
	for (const CanvasGeometry::Batch& batch : inMesh.Batches)
	{
		const std::uint32_t place = FindBatch({batch.Texture, inMaterial, inClip, 0, 0}, inExtent);
		m_Pieces.push_back({inExtent, place, static_cast<std::uint32_t>(m_Batches.size() - 1),
		                    static_cast<std::uint32_t>(m_Indices.size()), batch.IndexCount});
		m_Batches[place].IndexCount += batch.IndexCount;
		for (std::uint32_t i = 0; i < batch.IndexCount; ++i)
		{
			m_Indices.push_back(inFirstVertex + inMesh.Indices[batch.FirstIndex + i]);
		}
	}
}

std::uint32_t CanvasBatches::FindBatch(const CanvasGeometry::Batch& inLike, const Rect& inExtent)
{
	const auto end = static_cast<std::uint32_t>(m_Batches.size());
	if (end > 0 && IsAlike(m_Batches.back(), inLike))
	{
		return end - 1;
	}
	for (std::uint32_t i = end > 0 ? FindEarliest(inExtent) : end; i < end; ++i)
	{
		if (IsAlike(m_Batches[i], inLike))
		{
			return i;
		}
	}
	m_Batches.push_back(inLike);
	return end;
}

std::uint32_t CanvasBatches::FindEarliest(const Rect& inExtent) const
{
	std::uint32_t earliest = 0;
	const std::size_t count = std::min(m_Pieces.size(), MAX_OVERLAP_TESTS);
	for (std::size_t i = 1; i <= count; ++i)
	{
		const Piece& piece = m_Pieces[m_Pieces.size() - i];
		if (piece.Extent.Overlaps(inExtent))
		{
			earliest = std::max(earliest, piece.Batch);
		}
	}
	// Older pieces are not tested, so assume that they overlap.
	return m_Pieces.size() > count ? std::max(earliest, m_Pieces[m_Pieces.size() - count - 1].Latest) : earliest;
}

void CanvasBatches::WriteTo(CanvasGeometry& outGeometry)
{
	m_Next.clear();
	std::uint32_t first = 0;
	for (CanvasGeometry::Batch& batch : m_Batches)
	{
		batch.FirstIndex = first;
		m_Next.push_back(first);
		first += batch.IndexCount;
	}
	outGeometry.Indices.resize(m_Indices.size());
	for (const Piece& piece : m_Pieces)
	{
		std::copy_n(m_Indices.begin() + piece.FirstIndex, piece.IndexCount,
		            outGeometry.Indices.begin() + m_Next[piece.Batch]);
		m_Next[piece.Batch] += piece.IndexCount;
	}
	outGeometry.Batches.assign(m_Batches.begin(), m_Batches.end());
}

} // namespace engine
