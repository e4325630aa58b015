#pragma once

#include "engine/render/Renderer.h"

namespace engine
{

// Draws a line through points as a strip that faces the camera.
class LineRenderer final : public Renderer
{
public:
	engine::Bounds Bounds() const override;

	int PositionCount() const { return static_cast<int>(m_Positions.size()); }
	void SetPositionCount(int inCount) { m_Positions.resize(static_cast<std::size_t>(inCount)); }
	// Ignores an index out of range.
	void SetPosition(int inIndex, const Vector3& inPosition);
	const std::vector<Vector3>& Positions() const { return m_Positions; }
	void SetPositions(std::vector<Vector3> inPositions) { m_Positions = std::move(inPositions); }

	// Otherwise the points are in object space.
	bool IsInWorldSpace() const { return m_IsInWorldSpace; }
	void SetInWorldSpace(bool inIsInWorldSpace) { m_IsInWorldSpace = inIsInWorldSpace; }
	float StartWidth() const { return m_StartWidth; }
	float EndWidth() const { return m_EndWidth; }
	void SetWidth(float inStart, float inEnd);
	const Color& StartColor() const { return m_StartColor; }
	const Color& EndColor() const { return m_EndColor; }
	void SetColor(const Color& inStart, const Color& inEnd);

	static void Describe(TypeDescription& outType);

private:
	std::vector<Vector3> m_Positions;
	bool m_IsInWorldSpace = true;
	float m_StartWidth = 0.1f;
	float m_EndWidth = 0.1f;
	Color m_StartColor;
	Color m_EndColor;
};

} // namespace engine
