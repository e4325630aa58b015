#include "engine/ui/UiMesh.h"

#include <algorithm>

namespace engine
{

void UiMesh::Clear()
{
	m_Geometry.Clear();
	m_Texture = nullptr;
	m_Min = {1e9f, 1e9f};
	m_Max = {-1e9f, -1e9f};
}

void UiMesh::SetTexture(const std::shared_ptr<Texture>& inTexture)
{
	m_Texture = inTexture;
}

std::uint32_t UiMesh::AddVertex(Vector2 inPosition, const Color& inColor, Vector2 inUv)
{
	m_Min = {std::min(m_Min.X, inPosition.X), std::min(m_Min.Y, inPosition.Y)};
	m_Max = {std::max(m_Max.X, inPosition.X), std::max(m_Max.Y, inPosition.Y)};
	m_Geometry.Vertices.push_back({inPosition, inUv, inColor.ToBytes()});
	return static_cast<std::uint32_t>(m_Geometry.Vertices.size() - 1);
}

void UiMesh::AddTriangle(std::uint32_t inA, std::uint32_t inB, std::uint32_t inC)
{
	std::vector<CanvasGeometry::Batch>& batches = m_Geometry.Batches;
	if (batches.empty() || batches.back().Texture != m_Texture)
	{
		batches.push_back({m_Texture, nullptr, {}, static_cast<std::uint32_t>(m_Geometry.Indices.size()), 0});
	}
	m_Geometry.Indices.insert(m_Geometry.Indices.end(), {inA, inB, inC});
	batches.back().IndexCount += 3;
}

void UiMesh::AddQuad(const Rect& inPlace, const Rect& inUv, const Color& inColor)
{
	const std::uint32_t first = AddVertex({inPlace.X, inPlace.Y}, inColor, {inUv.X, inUv.Y});
	AddVertex({inPlace.X, inPlace.Top()}, inColor, {inUv.X, inUv.Top()});
	AddVertex({inPlace.Right(), inPlace.Top()}, inColor, {inUv.Right(), inUv.Top()});
	AddVertex({inPlace.Right(), inPlace.Y}, inColor, {inUv.Right(), inUv.Y});
	AddTriangle(first, first + 1, first + 2);
	AddTriangle(first, first + 2, first + 3);
}

Rect UiMesh::Extent() const
{
	return {m_Min.X, m_Min.Y, m_Max.X - m_Min.X, m_Max.Y - m_Min.Y};
}

} // namespace engine
