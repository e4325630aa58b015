/*
 * Turns a list of points into a flat ribbon mesh that faces the camera, and offers two small
 * components that supply points. In LineRenderer2, SetVertexCount fixes how many points there are,
 * SetPosition stores them and marks the ribbon dirty, and the next update rebuilds the mesh with
 * two vertices for each point and two triangles for each segment. LineRenderer2Initializer hands
 * over its fixed points once, at creation. LineRendererUpdater doesn't touch the ribbon: it copies
 * the positions of objects to an engine::LineRenderer.
 */
#include "unused/fx/weapons/LineRenderer2.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <algorithm>
#include <limits>

using engine::Vector3;

namespace
{

const engine::Registration<LineRenderer2> LINE_RENDERER_2_REGISTRATION("LineRenderer2");
const engine::Registration<LineRenderer2Initializer> LINE_INITIALIZER_REGISTRATION("LineRenderer2Initializer");
const engine::Registration<LineRendererUpdater> LINE_UPDATER_REGISTRATION("LineRendererUpdater");

const engine::PropertyId MAIN_TEXTURE("_MainTex");
// Each point gets two vertices, so a ribbon has at most 65534 of them.
constexpr int MAX_POINTS = 32767;

} // namespace

void LineRenderer2::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_StartWidth", &LineRenderer2::m_StartWidth);
	outType.Field("m_EndWidth", &LineRenderer2::m_EndWidth);
	outType.Field("m_StartColor", &LineRenderer2::m_StartColor);
	outType.Field("m_EndColor", &LineRenderer2::m_EndColor);
	outType.Field("useWorldSpace", &LineRenderer2::useWorldSpace);
	outType.Field("m_ScrollSpeed", &LineRenderer2::m_ScrollSpeed);
	outType.Field("m_CameraOffset", &LineRenderer2::m_CameraOffset);
}

// Does its work once, guarded by the mesh. SetVertexCount calls it as well as HandleCreated, so
// LineRenderer2Initializer can set the count whichever of the two components is created first. The
// local position is read only here; later moves of the object don't change the offset that
// SetPosition adds.
void LineRenderer2::SetupLineRenderer()
{
	if (m_Mesh != nullptr)
	{
		return;
	}
	m_CachedLocalPosition = Holder().LocalPosition();
	m_Mesh = std::make_shared<engine::Mesh>();
	m_Renderer = GetComponent<engine::MeshRenderer>();
	if (m_Renderer)
	{
		m_Material = m_Renderer->MaterialInstance();
		m_Renderer->SetMesh(m_Mesh);
	}
}

void LineRenderer2::HandleEnabled()
{
	if (m_Renderer)
	{
		Listen(m_Renderer->OnWillRender, &LineRenderer2::ScrollTexture);
	}
}

void LineRenderer2::HandleStarted()
{
	UpdateMesh(engine::Camera::Main());
}

void LineRenderer2::HandleUpdate()
{
	// A camera that moves while the points stay put causes no rebuild.
	if (m_IsDirty)
	{
		UpdateMesh(CameraProfileManagerBase::CutSceneCamera());
	}
}

void LineRenderer2::SetVertexCount(int inCount)
{
	SetupLineRenderer();
	const int count = std::clamp(inCount, 0, MAX_POINTS);
	// An unchanged count resets nothing, so widths and colours of single points survive repeated
	// calls.
	if (count != VertexCount())
	{
		m_Points.resize(static_cast<std::size_t>(count));
		SetColor(m_StartColor, m_EndColor);
		SetWidth(m_StartWidth, m_EndWidth);
	}
}

void LineRenderer2::SetPosition(int inIndex, const Vector3& inPosition, float inMaxLength)
{
	if (!IsPoint(inIndex))
	{
		return;
	}
	// The limit is measured from the stored first point, so set point 0 before the others. With
	// that point at the origin, no cached offset and a limit of 4, (10, 0, 0) is pulled back to
	// (4, 0, 0).
	const Vector3& first = m_Points.front().m_Position;
	const Vector3 way = inPosition - first;
	const bool isTooFar = way.Length() > inMaxLength;
	m_Points[static_cast<std::size_t>(inIndex)].m_Position =
	    (isTooFar ? first + way.Normalized() * inMaxLength : inPosition) + m_CachedLocalPosition;
	m_IsDirty = true;
}

void LineRenderer2::SetWidth(float inStart, float inEnd)
{
	for (std::size_t i = 0; i < m_Points.size(); ++i)
	{
		// Of 5 points, point 1 lies at 0.25, so widths from 1 to 3 give it 1.5. The lower bound of
		// 1 prevents 0 / 0 for a single point, which gets the start value.
		const float along = static_cast<float>(i) / static_cast<float>(std::max<std::size_t>(m_Points.size() - 1, 1));
		m_Points[i].m_Width = engine::Lerp(inStart, inEnd, along);
	}
}

void LineRenderer2::SetColor(const engine::Color& inStart, const engine::Color& inEnd)
{
	for (std::size_t i = 0; i < m_Points.size(); ++i)
	{
		const float along = static_cast<float>(i) / static_cast<float>(std::max<std::size_t>(m_Points.size() - 1, 1));
		m_Points[i].m_Color = Lerp(inStart, inEnd, along);
	}
}

void LineRenderer2::SetWidth(int inIndex, float inWidth)
{
	if (IsPoint(inIndex))
	{
		m_Points[static_cast<std::size_t>(inIndex)].m_Width = inWidth;
	}
}

void LineRenderer2::SetColor(int inIndex, const engine::Color& inColor)
{
	if (IsPoint(inIndex))
	{
		m_Points[static_cast<std::size_t>(inIndex)].m_Color = inColor;
	}
}

// Mesh vertices are relative to the object, so points in world space have to be converted first.
Vector3 LineRenderer2::LocalPosition(const CustomLineVertex& inPoint) const
{
	return useWorldSpace ? Holder().InverseTransformPoint(inPoint.m_Position) : inPoint.m_Position;
}

// Appends the edge at minus half the width, then the one at plus half; a width of 0.2 puts them
// 0.1 from the middle. The indices in UpdateMesh rely on this order. Needs at least two points, as
// the texture coordinate divides by their number minus one.
void LineRenderer2::AddEdges(std::size_t inPoint, const Vector3& inSide, const Vector3& inNormal)
{
	const CustomLineVertex& point = m_Points[inPoint];
	const Vector3 middle = LocalPosition(point);
	const Vector3 offset = inSide * (point.m_Width * 0.5f);
	engine::MeshVertex vertex;
	vertex.Normal = inNormal;
	vertex.Color = point.m_Color.ToBytes();
	for (const float edge : {0.0f, 1.0f})
	{
		vertex.Position = edge > 0.0f ? middle + offset : middle - offset;
		vertex.Uv = {static_cast<float>(inPoint) / static_cast<float>(m_Points.size() - 1), edge};
		m_Vertices.push_back(vertex);
	}
}

void LineRenderer2::UpdateMesh(const engine::Camera* inCamera)
{
	m_IsDirty = false;
	m_Vertices.clear();
	m_Indices.clear();
	const Vector3 eye =
	    (inCamera != nullptr ? Holder().InverseTransformPoint(inCamera->Holder().Position()) : Vector3()) +
	    m_CameraOffset;
	Vector3 previous;
	// With fewer than two points this doesn't run, and the mesh becomes empty.
	for (std::size_t i = 0; i + 1 < m_Points.size(); ++i)
	{
		const Vector3 here = LocalPosition(m_Points[i]);
		const Vector3 view = (eye - here).Normalized();
		// Perpendicular to both the segment and the view, which turns the flat of the ribbon
		// towards the eye.
		const Vector3 side = Cross(LocalPosition(m_Points[i + 1]) - here, view).Normalized();
		// Neighbouring segments share the vertices of their joint, so it takes the direction
		// midway between their sides: (1, 0, 0) and (0, 1, 0) give about (0.71, 0.71, 0). At the
		// first point previous is still zero and side counts alone.
		AddEdges(i, (previous + side).Normalized(), view);
		previous = side;
		// The last point starts no segment, so the final pass adds it too.
		if (i + 2 == m_Points.size())
		{
			AddEdges(i + 1, side, view);
		}
		// Segment 1, for example, gives the triangles 2, 3, 4 and 4, 3, 5, both wound the same
		// way.
		const auto first = static_cast<std::uint32_t>(2 * i);
		for (const std::uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u})
		{
			m_Indices.push_back(first + corner);
		}
	}
	m_Mesh->SetGeometry(m_Vertices, m_Indices);
}

void LineRenderer2::ScrollTexture()
{
	if (m_Material == nullptr || m_ScrollSpeed == 0.0f)
	{
		return;
	}
	engine::Vector2 offset = m_Material->TextureOffset(MAIN_TEXTURE);
	offset.X += engine::Time::Delta() * m_ScrollSpeed;
	// Going back by one whole length, as from 1.02 to 0.02, doesn't show on a repeating texture
	// and keeps the offset small.
	offset.X += offset.X < -1.0f ? 1.0f : offset.X > 1.0f ? -1.0f : 0.0f;
	m_Material->SetTextureOffset(MAIN_TEXTURE, offset);
}

// --- Sources of the points ---

void LineRenderer2Initializer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Positions", &LineRenderer2Initializer::m_Positions);
}

void LineRenderer2Initializer::HandleCreated()
{
	const engine::Ref<LineRenderer2> line = GetComponent<LineRenderer2>();
	// The count must come first, because SetPosition ignores an index outside it. The largest
	// float below switches the length limit off.
	line->SetVertexCount(static_cast<int>(m_Positions.size()));
	for (std::size_t i = 0; i < m_Positions.size(); ++i)
	{
		line->SetPosition(static_cast<int>(i), m_Positions[i], std::numeric_limits<float>::max());
	}
}

void LineRendererUpdater::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_PointList", &LineRendererUpdater::m_PointList);
	outType.Field("m_ConstantUpdate", &LineRendererUpdater::m_ConstantUpdate);
	outType.Field("m_Renderer", &LineRendererUpdater::m_Renderer);
}

void LineRendererUpdater::HandleEnabled()
{
	m_Renderer = m_Renderer ? m_Renderer.Get() : GetComponent<engine::LineRenderer>();
	if (!m_Renderer)
	{
		engine::Log::Error("No line renderer or " + Holder().Name());
		SetEnabled(false);
	}
}

void LineRendererUpdater::HandleUpdate()
{
	UpdatePoints();
	// Without constant updates the points are copied once; enabling the component again copies
	// them once more.
	if (!m_ConstantUpdate)
	{
		SetEnabled(false);
	}
}

void LineRendererUpdater::UpdatePoints()
{
	if (m_PointList.empty())
	{
		SetEnabled(false);
		return;
	}
	m_Renderer->SetPositionCount(static_cast<int>(m_PointList.size()));
	for (std::size_t i = 0; i < m_PointList.size(); ++i)
	{
		// An unset entry still counts, so the points after it keep their index.
		if (m_PointList[i])
		{
			m_Renderer->SetPosition(static_cast<int>(i), m_PointList[i]->Position());
		}
	}
}
