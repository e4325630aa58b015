#include "engine/render/TrailRenderer.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"

#include <algorithm>

namespace engine
{

namespace
{
const Registration<TrailRenderer> TRAIL_RENDERER_REGISTRATION("TrailRenderer");
} // namespace

void TrailRenderer::HandleEnabled()
{
	Renderer::HandleEnabled();
	// Movement while disabled leaves no trail.
	Clear();
}

engine::Bounds TrailRenderer::Bounds() const
{
	engine::Bounds bounds{Holder().Position(), {}};
	for (const Point& point : m_Points)
	{
		bounds.Encapsulate(point.Position);
	}
	const float width = std::max(m_StartWidth, m_EndWidth) * 0.5f;
	bounds.HalfExtents += {width, width, width};
	return bounds;
}

void TrailRenderer::SetColor(const Color& inStart, const Color& inEnd)
{
	m_StartColor = inStart;
	m_EndColor = inEnd;
}

const std::deque<TrailRenderer::Point>& TrailRenderer::Follow()
{
	const double now = Time::Now();
	while (!m_Points.empty() && m_Points.front().Time < now - m_Length)
	{
		m_Points.pop_front();
	}
	const Vector3 position = Holder().Position();
	// The newest point follows the object until it is far enough from the previous one.
	if (m_Points.size() >= 2 && Distance(m_Points[m_Points.size() - 2].Position, position) < m_SmallestStep)
	{
		m_Points.back() = {position, now};
	}
	else
	{
		m_Points.push_back({position, now});
	}
	return m_Points;
}

void TrailRenderer::Describe(TypeDescription& outType)
{
	DescribeRenderer(outType);
	outType.Field("Length", &TrailRenderer::m_Length);
	outType.Field("StartWidth", &TrailRenderer::m_StartWidth);
	outType.Field("EndWidth", &TrailRenderer::m_EndWidth);
	outType.Field("SmallestStep", &TrailRenderer::m_SmallestStep);
	outType.Field("StartColor", &TrailRenderer::m_StartColor);
	outType.Field("EndColor", &TrailRenderer::m_EndColor);
}

} // namespace engine
