#include "engine/render/TrailRenderer.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/render/RunningList.h"

#include <algorithm>

namespace engine
{

namespace
{
const Registration<TrailRenderer> TRAIL_RENDERER_REGISTRATION("TrailRenderer");
RunningList<TrailRenderer> g_RunningTrails;
} // namespace

void TrailRenderer::HandleEnabled()
{
	Renderer::HandleEnabled();
	g_RunningTrails.Add(*this);
	// Movement while disabled leaves no trail.
	Clear();
}

void TrailRenderer::HandleDisabled()
{
	g_RunningTrails.Remove(*this);
	Renderer::HandleDisabled();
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

void TrailRenderer::BeginAt(const Vector3& inPoint)
{
	m_Points = {{inPoint, Time::Now()}};
}

void TrailRenderer::FollowAll()
{
	for (TrailRenderer* trail : g_RunningTrails.All())
	{
		trail->Follow();
	}
}

void TrailRenderer::Follow()
{
	const double now = Time::Now();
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
	const double end = now - m_Length;
	while (m_Points.size() >= 2 && m_Points[1].Time <= end)
	{
		m_Points.pop_front();
	}
	// Shortens the oldest segment instead of removing it. At low frame rates, a tracer has no other.
	if (m_Points.size() >= 2 && m_Points[0].Time < end)
	{
		const double part = (end - m_Points[0].Time) / (m_Points[1].Time - m_Points[0].Time);
		m_Points[0] = {Lerp(m_Points[0].Position, m_Points[1].Position, static_cast<float>(part)), end};
	}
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
