#include "engine/window/SunShadow.h"

#include "engine/render/Camera.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Light.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Renderer.h"
#include "engine/window/Frustum.h"
#include "engine/window/MeshCollector.h"
#include "engine/window/ProgramStore.h"
#include "engine/window/ViewBlock.h"

#include <cmath>

namespace engine
{

namespace
{

// How far around the middle of the view shadows reach, and how far above and below it something may cast them.
constexpr float REACH = 30.0f;
constexpr float DEPTH = 80.0f;

} // namespace

void SunShadow::Draw(const Camera& inCamera, const Light* inSun, DrawStatistics& ioStatistics)
{
	m_IsReady = inSun != nullptr && inSun->CastsShadow();
	if (!m_IsReady)
	{
		return;
	}
	const int size = RenderQuality::Current().Shadows == RenderQuality::ShadowQuality::Soft ? 2048 : 1024;
	Resize(size);
	PointAt(inCamera, *inSun, size);
	Gather();
	ViewBlock block;
	block.ViewProjection = m_WorldToShadow;
	glBindBuffer(GL_UNIFORM_BUFFER, m_ViewBuffer.Name());
	glBufferData(GL_UNIFORM_BUFFER, sizeof(block), &block, GL_STREAM_DRAW);
	glBindBufferBase(GL_UNIFORM_BUFFER, VIEW_BLOCK, m_ViewBuffer.Name());
	glBindFramebuffer(GL_FRAMEBUFFER, m_Framebuffer.Name());
	glViewport(0, 0, size, size);
	glDepthMask(GL_TRUE);
	glEnable(GL_DEPTH_TEST);
	glClear(GL_DEPTH_BUFFER_BIT);
	glEnable(GL_POLYGON_OFFSET_FILL);
	glPolygonOffset(1.5f, 2.0f);
	SurfaceLook look;
	look.Features = DEPTH_ONLY;
	m_List.Finish();
	m_List.DrawAs(look, Matrix4(), ioStatistics);
	glDisable(GL_POLYGON_OFFSET_FILL);
}

void SunShadow::Resize(int inSize)
{
	if (m_Size == inSize)
	{
		return;
	}
	m_Size = inSize;
	glActiveTexture(GL_TEXTURE0 + SHADOW_TEXTURE_UNIT);
	glBindTexture(GL_TEXTURE_2D, m_Depth.Name());
	glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, inSize, inSize, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
	             nullptr);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
	glBindFramebuffer(GL_FRAMEBUFFER, m_Framebuffer.Name());
	glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_Depth.Name(), 0);
}

void SunShadow::PointAt(const Camera& inCamera, const Light& inSun, int inSize)
{
	const Quaternion rotation = inSun.Holder().Rotation();
	const SceneObject& eye = inCamera.Holder();
	Vector3 middle = rotation.Inverse() * (eye.Position() + eye.Forward() * (REACH * 0.7f));
	// In whole pixels, or the edges of the shadows crawl when the player moves.
	const float pixel = 2.0f * REACH / static_cast<float>(inSize);
	middle.X = std::floor(middle.X / pixel) * pixel;
	middle.Y = std::floor(middle.Y / pixel) * pixel;
	const Matrix4 toSun = Matrix4::FromPose(rotation * middle, rotation, Vector3::One()).Inverse();
	m_WorldToShadow = Matrix4::Orthographic(REACH, 1.0f, -DEPTH, DEPTH) * toSun;
}

void SunShadow::Gather()
{
	const Frustum frustum(m_WorldToShadow);
	m_List.Clear();
	const MeshCollector collector(m_List);
	for (Renderer* renderer : Renderer::All())
	{
		auto* mesh = renderer->CastsShadow() ? dynamic_cast<MeshRenderer*>(renderer) : nullptr;
		const Bounds bounds = mesh != nullptr ? mesh->Bounds() : Bounds();
		if (mesh != nullptr && !renderer->IsHiddenByLevel && frustum.Sees(bounds))
		{
			collector.Add(*mesh, bounds);
		}
	}
}

void SunShadow::Bind() const
{
	glActiveTexture(GL_TEXTURE0 + SHADOW_TEXTURE_UNIT);
	glBindTexture(GL_TEXTURE_2D, m_Depth.Name());
}

} // namespace engine
