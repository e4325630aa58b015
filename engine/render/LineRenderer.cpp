#include "engine/render/LineRenderer.h"

#include "engine/core/Fields.h"

#include <algorithm>

namespace engine
{

namespace
{
const Registration<LineRenderer> LINE_RENDERER_REGISTRATION("LineRenderer");
} // namespace

engine::Bounds LineRenderer::Bounds() const
{
	if (m_Positions.empty())
	{
		return {Holder().Position(), {}};
	}
	const auto toWorld = [this](const Vector3& inPoint) {
		return m_IsInWorldSpace ? inPoint : Holder().TransformPoint(inPoint);
	};
	engine::Bounds bounds{toWorld(m_Positions.front()), {}};
	for (const Vector3& position : m_Positions)
	{
		bounds.Encapsulate(toWorld(position));
	}
	const float width = std::max(m_StartWidth, m_EndWidth) * 0.5f;
	bounds.HalfExtents += {width, width, width};
	return bounds;
}

void LineRenderer::SetPosition(int inIndex, const Vector3& inPosition)
{
	if (inIndex >= 0 && inIndex < PositionCount())
	{
		m_Positions[static_cast<std::size_t>(inIndex)] = inPosition;
	}
}

void LineRenderer::SetWidth(float inStart, float inEnd)
{
	m_StartWidth = inStart;
	m_EndWidth = inEnd;
}

void LineRenderer::SetColor(const Color& inStart, const Color& inEnd)
{
	m_StartColor = inStart;
	m_EndColor = inEnd;
}

void LineRenderer::Describe(TypeDescription& outType)
{
	DescribeRenderer(outType);
	outType.Field("Positions", &LineRenderer::m_Positions);
	outType.Field("IsInWorldSpace", &LineRenderer::m_IsInWorldSpace);
	outType.Field("StartWidth", &LineRenderer::m_StartWidth);
	outType.Field("EndWidth", &LineRenderer::m_EndWidth);
	outType.Field("StartColor", &LineRenderer::m_StartColor);
	outType.Field("EndColor", &LineRenderer::m_EndColor);
}

} // namespace engine
