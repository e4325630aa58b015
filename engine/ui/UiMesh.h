#pragma once

#include "engine/render/CanvasGeometry.h"

#include <memory>
#include <vector>

namespace engine
{

// Triangles of one graphic, in the coordinates of its rectangle.
class UiMesh
{
public:
	void Clear();

	// Texture of the triangles that follow; nullptr for plain colour.
	void SetTexture(const std::shared_ptr<Texture>& inTexture);
	std::uint32_t AddVertex(Vector2 inPosition, const Color& inColor, Vector2 inUv = {});
	void AddTriangle(std::uint32_t inA, std::uint32_t inB, std::uint32_t inC);
	void AddQuad(const Rect& inPlace, const Rect& inUv, const Color& inColor);

	const CanvasGeometry& Drawing() const { return m_Geometry; }
	// Axis-aligned bounding box.
	Rect Extent() const;

private:
	CanvasGeometry m_Geometry;
	std::shared_ptr<Texture> m_Texture;
	Vector2 m_Min;
	Vector2 m_Max;
};

} // namespace engine
