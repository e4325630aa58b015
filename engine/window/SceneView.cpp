#include "engine/window/SceneView.h"

#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/OcclusionPortal.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/Projector.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Renderer.h"
#include "engine/render/TrailRenderer.h"
#include "engine/window/EnvironmentMaps.h"
#include "engine/window/Frustum.h"
#include "engine/window/PostProcessChain.h"
#include "engine/window/ShaderCache.h"
#include "engine/window/ShaderSource.h"
#include "engine/window/ShadowMap.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine
{

namespace
{

constexpr int SKY_QUEUE = 2500; // after all opaque objects, to avoid overdraw
constexpr int LAST_QUEUE = 4095;

// Whether another camera draws outlines over this camera's image.
bool HasOutlines(const Camera& inCamera)
{
	const std::vector<Camera*>& all = Camera::All();
	return inCamera.TargetTexture() == nullptr && std::any_of(all.begin(), all.end(), [](const Camera* inOther) {
		       return inOther->TargetTexture() == nullptr && inOther->ReplacementShader() == "Outline";
	       });
}

// Colour grading in the surface shaders, for when post-processing is disabled: a factor, an offset and the saturation.
Float4 FindGrade(const Camera& inCamera)
{
	const bool isLast = !RenderQuality::Current().HasEffects && inCamera.TargetTexture() == nullptr;
	const PostProcessingProfile* look = isLast ? PostProcessing::ProfileOfScreen() : nullptr;
	if (look == nullptr || !look->IsAlwaysGraded)
	{
		return {1.0f, 0.0f, 1.0f, 0.0f};
	}
	// On average, the vignette would darken the image by a third of its strength.
	const float light = 1.0f - look->Vignette / 3.0f;
	return {look->Exposure * look->Contrast * light, (0.5f - 0.5f * look->Contrast) * light, look->Saturation, 0.0f};
}

Float4 ToFloat4(const Vector3& inVector, float inLast)
{
	return {inVector.X, inVector.Y, inVector.Z, inLast};
}

} // namespace

void SceneView::FillBlock(const Camera& inCamera, const ShadowMap& inShadow)
{
	const RenderSettings& settings = RenderSettings::Of(inCamera);
	const Light* sun = FindSun(settings);
	m_Block.ViewProjection = inCamera.Projection() * inCamera.WorldToCamera();
	m_Block.WorldToShadow = inShadow.WorldToShadow();
	m_Block.Eye = ToFloat4(inCamera.Holder().Position(), static_cast<float>(std::fmod(Time::Now(), 3600.0)));
	m_Block.SunDirection = ToFloat4(sun != nullptr ? -sun->Holder().Forward() : Vector3::Up(), 0.0f);
	m_Block.SunColor = sun != nullptr ? ToLight(sun->Color(), sun->Intensity()) : Float4{};
	m_Block.AmbientTop = ToLight(settings.AmbientTop);
	m_Block.AmbientBottom = ToLight(settings.AmbientBottom);
	m_Block.FogColor = ToLight(settings.FogColor);
	m_Block.Fog = {settings.FogStart, 1.0f / std::max(settings.FogEnd - settings.FogStart, 0.01f), 4.0f, 0.0f};
	if (!settings.HasFog)
	{
		m_Block.Fog = {1e9f, 1.0f, 4.0f, 0.0f};
		m_Block.FogColor = ToLight(settings.SkyHorizon);
	}
	m_Block.SkyTop = ToLight(settings.SkyTop);
	m_Block.SkyBottom = ToLight(settings.SkyBottom);
	m_Block.RimColor = ToLight(settings.RimColor);
	m_Block.Grade = FindGrade(inCamera);
	const std::vector<ReflectionProbe> none;
	const std::vector<ReflectionProbe>& rooms = settings.Baked != nullptr ? settings.Baked->ReflectionProbes() : none;
	for (std::size_t i = 0; i < rooms.size(); ++i)
	{
		m_Block.ProbeMins[i] = ToFloat4(rooms[i].Min, 0.0f);
		m_Block.ProbeMaxs[i] = ToFloat4(rooms[i].Max, 0.0f);
		m_Block.ProbeOrigins[i] = ToFloat4(rooms[i].Eye, 0.0f);
	}
	m_Lights.Gather(inCamera.Holder().Position(), inCamera.FarPlane(), m_Block);
}

void SceneView::Gather(Camera& inCamera, const ShadowMap& inShadow)
{
	const DrawScope scope(inCamera);
	FillBlock(inCamera, inShadow);
	LodGroup::Apply(inCamera);
	FindVisible(inCamera);
	FindOccluders(inCamera);
	if (RaiseWillRender())
	{
		// Other cameras may have rendered, with their own levels of detail.
		LodGroup::Apply(inCamera);
		FindVisible(inCamera);
		FindOccluders(inCamera);
	}
	m_Meshes.Clear();
	m_Collector = MeshCollector(m_Meshes, inCamera, m_Lights, m_Block);
	const SceneObject& eye = inCamera.Holder();
	m_Billboards.Begin(eye.Position(), eye.Right(), eye.Up());
	for (const Seen& seen : m_Visible)
	{
		// A listener may have disabled it.
		if (seen.Renderer->IsRunning())
		{
			Add(*seen.Renderer, seen.Bounds, inCamera);
		}
	}
}

void SceneView::FindVisible(const Camera& inCamera)
{
	const Frustum frustum(m_Block.ViewProjection);
	m_Visible.clear();
	for (Renderer* renderer : Renderer::All())
	{
		if ((inCamera.LayerMask() >> renderer->Holder().Layer() & 1) == 0 || renderer->IsHiddenByLevel ||
		    renderer->IsTooNear || renderer->IsOnlyShadow())
		{
			continue;
		}
		const Bounds bounds = renderer->Bounds();
		if (frustum.Sees(bounds))
		{
			m_Visible.push_back({renderer, bounds});
		}
	}
}

// Raises OnWillRender. Returns whether that has enabled or disabled renderers: a door that comes into view opens the
// room behind it.
bool SceneView::RaiseWillRender()
{
	const std::size_t count = Renderer::All().size();
	for (const Seen& seen : m_Visible)
	{
		if (!seen.Renderer->OnWillRender.IsEmpty() && !m_OcclusionCuller.Hide(seen.Bounds))
		{
			seen.Renderer->OnWillRender();
		}
	}
	return Renderer::All().size() != count;
}

void SceneView::FindOccluders(const Camera& inCamera)
{
	m_OcclusionCuller.Begin(inCamera.Holder().Position());
	// Replacement shaders may show what is behind walls, and the culler assumes a perspective view.
	if (!inCamera.ReplacementShader().empty() || inCamera.IsOrthographic() || !inCamera.UsesOcclusionCulling())
	{
		return;
	}
	for (const Seen& seen : m_Visible)
	{
		const auto* mesh = dynamic_cast<const MeshRenderer*>(seen.Renderer);
		if (mesh != nullptr && mesh->IsRunning())
		{
			m_OcclusionCuller.AddCandidate(*mesh, seen.Bounds);
		}
	}
	m_OcclusionCuller.Finish();
	for (const OcclusionPortal* portal : OcclusionPortal::All())
	{
		if (!portal->IsOpen)
		{
			m_OcclusionCuller.AddBox(portal->Holder());
		}
	}
}

void SceneView::Add(Renderer& inRenderer, const Bounds& inBounds, const Camera& inCamera)
{
	if (auto* mesh = dynamic_cast<MeshRenderer*>(&inRenderer))
	{
		if (!m_OcclusionCuller.Hide(inBounds))
		{
			m_Collector.Add(*mesh, inBounds);
		}
	}
	else if (!inCamera.ReplacementShader().empty())
	{
		return;
	}
	else if (auto* particles = dynamic_cast<ParticleSystem*>(&inRenderer))
	{
		m_Billboards.AddParticles(*particles);
	}
	else if (auto* line = dynamic_cast<LineRenderer*>(&inRenderer))
	{
		m_Billboards.AddLine(*line);
	}
	else if (auto* trail = dynamic_cast<TrailRenderer*>(&inRenderer))
	{
		m_Billboards.AddTrail(*trail);
	}
}

void SceneView::Draw(const Camera& inCamera, const ShadowMap& inShadow, PostProcessChain* inOcclusion,
                     DrawStatistics& ioStatistics)
{
	m_ViewBuffer.Fill(GL_UNIFORM_BUFFER, &m_Block, sizeof(m_Block));
	glBindBufferBase(GL_UNIFORM_BUFFER, VIEW_BLOCK, m_ViewBuffer.Name());
	Clear(inCamera);
	std::uint32_t features = FOG;
	if (inShadow.IsReady())
	{
		inShadow.Bind();
		using ShadowQuality = RenderQuality::ShadowQuality;
		const ShadowQuality quality = RenderQuality::Current().Shadows;
		features |= SHADOWS | (quality == ShadowQuality::Soft ? SOFT_SHADOWS : VERTEX_SHADOWS);
	}
	// With a graphics card, lights are always enabled in the shaders, so that the first light that comes into view
	// needs no new ones.
	const bool isCard = !UsesSoftwareRenderer();
	if (isCard || !m_Lights.IsEmpty())
	{
		features |= RenderQuality::Current().PixelLights > 0 ? LIGHTS : VERTEX_LIGHTS;
		features |= isCard || m_Lights.HasSpots() ? SPOTS : 0u;
	}
	const std::shared_ptr<BakedLight>& baked = RenderSettings::Of(inCamera).Baked;
	if (baked != nullptr && EnvironmentMaps::Bind(*baked))
	{
		features |= RenderQuality::Current().HasMirrors ? MIRRORS : VERTEX_MIRRORS;
	}
	glEnable(GL_DEPTH_TEST);
	glDepthFunc(GL_LEQUAL);
	m_Meshes.Finish();
	if (!inCamera.ReplacementShader().empty() && ShaderTable::Find(inCamera.ReplacementShader()).Name == "Outline")
	{
		DrawOutlines(ioStatistics);
		return;
	}
	const bool marksFigures = HasOutlines(inCamera);
	if (marksFigures)
	{
		glEnable(GL_STENCIL_TEST);
		glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
	}
	m_Meshes.Draw(0, SKY_QUEUE, features, ioStatistics, marksFigures);
	glDisable(GL_STENCIL_TEST);
	glStencilMask(0xff);
	const Vector2 toNearness =
	    inOcclusion != nullptr ? inOcclusion->Occlude(inCamera.Projection(), ioStatistics) : Vector2();
	if (inCamera.Clear() == Camera::ClearMode::Sky)
	{
		DrawSky(inCamera, ioStatistics);
	}
	if (inCamera.ReplacementShader().empty())
	{
		DrawProjectors(inCamera, ioStatistics);
	}
	m_Meshes.Draw(SKY_QUEUE, LAST_QUEUE, features, ioStatistics);
	m_Billboards.Draw(toNearness, ioStatistics);
}

void SceneView::Clear(const Camera& inCamera) const
{
	const Camera::ClearMode mode = inCamera.Clear();
	glDisable(GL_BLEND);
	glDepthMask(GL_TRUE);
	const Color& color = inCamera.BackgroundColor();
	glClearColor(color.R, color.G, color.B, 0.0f);
	// Depth and stencil share a buffer; clearing only one of them is slow.
	const GLbitfield depth = mode == Camera::ClearMode::Nothing ? 0u : GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
	glClear(depth | (mode == Camera::ClearMode::Color ? GL_COLOR_BUFFER_BIT : 0u));
}

// Characters are visible through walls: their hidden parts are filled, and an outline surrounds them. Neither covers
// the characters themselves or the player's weapon, which the first camera has marked in the stencil buffer.
void SceneView::DrawOutlines(DrawStatistics& ioStatistics) const
{
	glEnable(GL_STENCIL_TEST);
	glStencilMask(0xff);
	glStencilFunc(GL_EQUAL, 0, 0xff);
	// Fills each pixel once. Otherwise an arm in front of the chest would be visible.
	glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
	glDepthFunc(GL_GREATER);
	m_Meshes.Draw(0, LAST_QUEUE, FILL, ioStatistics);
	glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
	glDepthFunc(GL_ALWAYS);
	m_Meshes.Draw(0, LAST_QUEUE, 0, ioStatistics);
	glDisable(GL_STENCIL_TEST);
	glDepthFunc(GL_LEQUAL);
}

void SceneView::DrawSky(const Camera&, DrawStatistics& ioStatistics)
{
	if (m_Sky == nullptr)
	{
		m_Sky = std::make_unique<GlProgram>(ShaderSource::SKY_VERTEX, ShaderSource::SKY_FRAGMENT,
		                                    "#define SKY_COLUMNS 32\n#define SKY_ROWS 18\n");
	}
	m_Sky->Use();
	const Matrix4 toWorld = m_Block.ViewProjection.Inverse();
	glUniformMatrix4fv(m_Sky->Uniform("u_ScreenToWorld"), 1, GL_FALSE, toWorld.M.data());
	glDisable(GL_BLEND);
	glDisable(GL_CULL_FACE);
	glDepthMask(GL_FALSE);
	glBindVertexArray(m_NoVertices.Name());
	glDrawArrays(GL_TRIANGLES, 0, 32 * 18 * 6);
	++ioStatistics.DrawCalls;
}

void SceneView::DrawProjectors(const Camera& inCamera, DrawStatistics& ioStatistics)
{
	const Frustum view(m_Block.ViewProjection);
	for (const Projector* projector : Projector::All())
	{
		const Matrix4 toPicture = projector->WorldToPicture();
		const Frustum beam(toPicture);
		if (projector->Material() == nullptr || (inCamera.LayerMask() >> projector->Holder().Layer() & 1) == 0)
		{
			continue;
		}
		m_ProjectorTargets.Clear();
		const MeshCollector collector(m_ProjectorTargets);
		for (const Seen& seen : m_Visible)
		{
			auto* mesh = dynamic_cast<MeshRenderer*>(seen.Renderer);
			const int layer = seen.Renderer->Holder().Layer();
			// Characters cast blob shadows, but do not receive them.
			const bool isStiff = mesh != nullptr && dynamic_cast<SkinnedRenderer*>(mesh) == nullptr;
			if (isStiff && (projector->IgnoredLayers() >> layer & 1) == 0 && beam.Sees(seen.Bounds))
			{
				collector.Add(*mesh, seen.Bounds);
			}
		}
		if (!m_ProjectorTargets.IsEmpty())
		{
			m_ProjectorTargets.Finish();
			m_ProjectorTargets.DrawAs(GpuMaterial::Find(*projector->Material()).Surface, toPicture, ioStatistics);
		}
	}
}

} // namespace engine
