#include "engine/window/ShadowMap.h"

#include "engine/render/Camera.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Light.h"
#include "engine/render/LodGroup.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Renderer.h"
#include "engine/window/Frustum.h"
#include "engine/window/MeshCollector.h"
#include "engine/window/ShaderCache.h"
#include "engine/window/ViewUniforms.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

// How far shadows reach around the centre of the view, and from how far above and below it they can be cast, in metres.
constexpr float REACH = 30.0f;
constexpr float DEPTH = 80.0f;
// A camera with a short far plane looks at things from close by and needs finer shadows: their reach as a fraction of
// the far plane.
constexpr float REACH_IN_ROOMS = 0.25f;
// Number of frames over which slow shadows are rendered.
constexpr int SLICES = 6;
// While the view hardly moves, only doors change slow shadows, so they are reused for this number of frames. Not in
// rooms, where their edges are visible.
constexpr int REST = 24;
constexpr float SMALL_STEP = 2.0f;
// How steeply the sunlight must fall for the sheared projection: the sine of ten degrees.
constexpr float LOWEST_SUN = -0.17f;

void Allocate(const GlTexture& inTexture, int inSize, bool inIsSmooth)
{
	glActiveTexture(GL_TEXTURE0 + SHADOW_TEXTURE_UNIT);
	glBindTexture(GL_TEXTURE_2D, inTexture.Name());
	// Set before the size: otherwise drivers allocate memory for mipmaps.
	const GLint filter = inIsSmooth ? GL_LINEAR : GL_NEAREST;
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
	// 16 bits still resolve 3 mm, take half the memory, and are faster to read in software.
	glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, inSize, inSize, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
	             nullptr);
}

} // namespace

void ShadowMap::Draw(const Camera& inCamera, const Light* inSun, DrawStatistics& ioStatistics)
{
	const bool wasReady = m_IsReady;
	m_IsReady = inSun != nullptr && inSun->CastsShadow();
	if (!m_IsReady)
	{
		return;
	}
	const RenderQuality::ShadowQuality quality = RenderQuality::Current().Shadows;
	const int size = quality == RenderQuality::ShadowQuality::Soft ? 2048 : 1024;
	const float reach = std::min(REACH, inCamera.FarPlane() * REACH_IN_ROOMS);
	const SceneObject& eye = inCamera.Holder();
	const Vector3 middle = eye.Position() + eye.Forward() * (reach * 0.7f);
	// After a jump of the camera, the old shadow map is of no use.
	const Map& shown = m_Maps[m_Shown];
	const bool isSlow = quality == RenderQuality::ShadowQuality::Slow && wasReady && shown.Size == size &&
	                    shown.Reach == reach && Distance(shown.Middle, middle) < reach * 0.5f;
	const int slices = isSlow ? SLICES : 1;
	if (isSlow && m_NextSlice == 0 && m_Rest > 0 && Distance(shown.Middle, middle) < SMALL_STEP)
	{
		--m_Rest;
		return;
	}
	const bool needsBoth = quality == RenderQuality::ShadowQuality::Slow;
	const std::size_t place = needsBoth ? 1 - m_Shown : m_Shown;
	Map& next = m_Maps[place];
	if (!isSlow || m_NextSlice == 0)
	{
		m_NextSlice = 0;
		next.Resize(size, !needsBoth);
		next.PointAt(middle, reach, inSun->Holder().Rotation());
	}
	DrawSlice(next, m_NextSlice, slices, ioStatistics);
	if (++m_NextSlice >= slices)
	{
		m_NextSlice = 0;
		next.Finish();
		m_Rest = reach < REACH ? 0 : REST;
		m_Shown = place;
	}
}

void ShadowMap::DrawSlice(const Map& inMap, int inSlice, int inSlices, DrawStatistics& ioStatistics)
{
	Gather(inMap, inSlice, inSlices);
	ViewUniforms block;
	block.ViewProjection = inMap.WorldToShadow;
	m_ViewBuffer.Fill(GL_UNIFORM_BUFFER, &block, sizeof(block));
	glBindBufferBase(GL_UNIFORM_BUFFER, VIEW_BLOCK, m_ViewBuffer.Name());
	glBindFramebuffer(GL_FRAMEBUFFER, inMap.Framebuffer.Name());
	glViewport(0, 0, inMap.Size, inMap.Size);
	glDepthMask(GL_TRUE);
	glEnable(GL_DEPTH_TEST);
	if (inSlice == 0)
	{
		glClear(GL_DEPTH_BUFFER_BIT);
	}
	// The border texels stay empty, since they apply to everything beyond the map.
	glEnable(GL_SCISSOR_TEST);
	glScissor(1, 1, inMap.Size - 2, inMap.Size - 2);
	glEnable(GL_POLYGON_OFFSET_FILL);
	glPolygonOffset(1.5f, 2.0f);
	RenderState state;
	// The walls of rooms have no outer faces.
	state.Features = DEPTH_ONLY | TWO_SIDED;
	m_List.Finish();
	m_List.DrawAs(state, Matrix4(), ioStatistics);
	glDisable(GL_POLYGON_OFFSET_FILL);
	glDisable(GL_SCISSOR_TEST);
}

void ShadowMap::Map::Resize(int inSize, bool inIsSmooth)
{
	if (Size == inSize && IsSmooth == inIsSmooth)
	{
		return;
	}
	Size = inSize;
	IsSmooth = inIsSmooth;
	if (NeedsCopies())
	{
		Allocate(Copy, inSize, inIsSmooth);
	}
	Allocate(Depth, inSize, inIsSmooth);
	glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer.Name());
	glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, Depth.Name(), 0);
}

void ShadowMap::Map::Finish() const
{
	if (NeedsCopies())
	{
		CopyTexture(Depth, Copy, Size, Size);
	}
}

void ShadowMap::Map::PointAt(const Vector3& inMiddle, float inReach, const Quaternion& inRotation)
{
	Middle = inMiddle;
	Reach = inReach;
	const float depth = DEPTH * inReach / REACH;
	const Vector3 way = inRotation * Vector3(0.0f, 0.0f, 1.0f);
	// Sheared projection: on the ground, the map's rows and columns are parallel to the world's axes, and so to window
	// sills and roofs. Other edges would cast jagged shadows. A sun near the horizon would stretch the ground too far.
	const bool isHigh = way.Y < LOWEST_SUN;
	const Vector3 right = isHigh ? Vector3(1.0f, -way.X / way.Y, 0.0f) : inRotation * Vector3(1.0f, 0.0f, 0.0f);
	const Vector3 up = isHigh ? Vector3(0.0f, -way.Z / way.Y, 1.0f) : inRotation * Vector3(0.0f, 1.0f, 0.0f);
	// Texel snapping: otherwise shadows shimmer when the camera moves.
	const float pixel = 2.0f * inReach / static_cast<float>(Size);
	const float x = std::floor(Dot(right, inMiddle) / pixel) * pixel;
	const float y = std::floor(Dot(up, inMiddle) / pixel) * pixel;
	WorldToShadow.M = {right.X / inReach,
	                   up.X / inReach,
	                   way.X / depth,
	                   0.0f,
	                   right.Y / inReach,
	                   up.Y / inReach,
	                   way.Y / depth,
	                   0.0f,
	                   right.Z / inReach,
	                   up.Z / inReach,
	                   way.Z / depth,
	                   0.0f,
	                   -x / inReach,
	                   -y / inReach,
	                   -Dot(way, inMiddle) / depth,
	                   1.0f};
}

void ShadowMap::Gather(const Map& inMap, int inSlice, int inSlices)
{
	const Frustum frustum(inMap.WorldToShadow);
	const bool isSlow = RenderQuality::Current().Shadows == RenderQuality::ShadowQuality::Slow;
	m_List.Clear();
	LodGroup::ApplyCoarsest();
	const MeshCollector collector(m_List);
	for (Renderer* renderer : Renderer::All())
	{
		if (!renderer->CastsShadow() || renderer->IsHiddenByLevel || renderer->InstanceId() % inSlices != inSlice)
		{
			continue;
		}
		auto* mesh = dynamic_cast<MeshRenderer*>(renderer);
		// The slow shadow of a character would lag behind it.
		if (mesh == nullptr || (isSlow && dynamic_cast<SkinnedRenderer*>(renderer) != nullptr))
		{
			continue;
		}
		const Bounds bounds = mesh->Bounds();
		if (frustum.Sees(bounds))
		{
			collector.Add(*mesh, bounds);
		}
	}
}

void ShadowMap::Bind() const
{
	glActiveTexture(GL_TEXTURE0 + SHADOW_TEXTURE_UNIT);
	const Map& map = m_Maps[m_Shown];
	glBindTexture(GL_TEXTURE_2D, NeedsCopies() ? map.Copy.Name() : map.Depth.Name());
}

} // namespace engine
