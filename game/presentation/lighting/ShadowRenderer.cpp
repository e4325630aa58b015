/*
 * Draws a character's silhouette into a small texture and projects it away from the light onto the
 * ground. Enabling creates the texture, RenderCamera fills it and switches the projector on after
 * the first picture, and UpdateShadow then moves projector and camera every frame. UpdateShadow
 * does nothing while the projector is off, so a picture has to come first. m_IsShadowReady links
 * these steps: it is reset with each texture and keeps an unfilled one from being shown.
 */
#include "game/presentation/lighting/ShadowRenderer.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Material.h"
#include "engine/render/Projector.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "game/presentation/lighting/LightProbes.h"

#include <algorithm>

using engine::Vector3;

namespace FX::Shadows
{

namespace
{

const engine::Registration<ShadowRenderer> SHADOW_RENDERER_REGISTRATION("ShadowRenderer");
const engine::Registration<ShadowRenderer_Wrapper> SHADOW_RENDERER_WRAPPER_REGISTRATION("ShadowRenderer_Wrapper");

const engine::PropertyId SHADOW_STRENGTH("_ShadowStrength");
const engine::PropertyId SHADOW_COLOR("_ShadowColor");

constexpr float STRENGTH = 0.8f;
constexpr float MIN_HEIGHT = 0.999f;    // fraction of m_Offset, however low the light is
constexpr float FOLLOWING_SPEED = 3.0f; // fraction of the distance per second
// At this distance, the projector jumps instead of following. Otherwise a respawning character would cast a shadow from
// where they died.
constexpr float MAX_FOLLOW_DISTANCE = 4.0f;  // in metres
constexpr float NEAR_PLANE_FRACTION = 0.75f; // of the distance; keeps the character itself unshadowed
constexpr Vector3 CAMERA_OFFSET{0.0f, 0.06f, 0.0f};

// The texture's red channel casts the shadow.
constexpr engine::Color SILHOUETTE_COLOR{1.0f, 1.0f, 1.0f, 1.0f};
constexpr engine::Color DEFAULT_SHADOW_COLOR{0.0f, 0.0f, 1.0f, 1.0f};

} // namespace

ShadowRenderer::ShadowRenderer() = default;
ShadowRenderer::~ShadowRenderer() = default;

void ShadowRenderer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Offset", &ShadowRenderer::m_Offset);
	outType.Field("m_Camera", &ShadowRenderer::m_Camera);
	outType.Field("m_DepthGeneratorShader", &ShadowRenderer::m_DepthGeneratorShader);
	outType.Field("m_Projector", &ShadowRenderer::m_Projector);
	outType.Field("m_RenderTextureSize", &ShadowRenderer::m_RenderTextureSize);
}

void ShadowRenderer::HandleCreated()
{
	m_Camera->SetReplacementShader(m_DepthGeneratorShader, "");
	// Camera and projector need the same field of view, or the projected silhouette would have the
	// wrong size. The aspect of 1 matches the square texture.
	m_Camera->SetFieldOfView(m_Projector->FieldOfView());
	m_Camera->SetAspect(1.0f);
	// The camera only renders when RenderCamera asks for it.
	m_Camera->SetEnabled(false);
	// Each character needs a material of its own, as it holds their texture. With a shared one,
	// all would cast the silhouette that was set last.
	m_ProjectorMaterial = std::make_shared<engine::Material>(*m_Projector->Material());
	m_Projector->SetMaterial(m_ProjectorMaterial);
	m_Projector->SetEnabled(false);
}

void ShadowRenderer::HandleEnabled()
{
	if (!TargetRenderers.empty() && TargetRenderers.front())
	{
		// Starts straight above the character, so that the shadow doesn't have to glide in from an
		// old position.
		Holder().SetPosition(GetProjectorPosition(TargetRenderers.front()->Holder().Position(), Vector3::Up()));
	}
	CreateAndSetupRenderTexture();
	m_Projector->SetEnabled(false);
}

void ShadowRenderer::HandleDisabled()
{
	m_Projector->SetEnabled(false);
	ReleaseRenderTexture();
}

// The texture has the same size at every quality, but is created anew.
void ShadowRenderer::SetShadowQuality(ShadowQuality)
{
	// If the component isn't running, HandleEnabled will create the texture later.
	if (IsRunning())
	{
		CreateAndSetupRenderTexture();
	}
}

void ShadowRenderer::ReleaseRenderTexture()
{
	m_IsShadowReady = false;
	m_Camera->SetTargetTexture(nullptr);
	m_RenderTexture = nullptr;
}

std::shared_ptr<engine::RenderTexture> ShadowRenderer::CreateRenderTexture(int inSize)
{
	return inSize > 0 ? std::make_shared<engine::RenderTexture>(inSize, inSize,
	                                                            engine::RenderTexture::Format::SingleChannel, false)
	                  : nullptr;
}

void ShadowRenderer::CreateAndSetupRenderTexture()
{
	ReleaseRenderTexture();
	m_RenderTexture = CreateRenderTexture(m_RenderTextureSize);
	// A texture size of 0 or less turns the shadow off altogether, including this component.
	if (m_RenderTexture == nullptr)
	{
		m_Projector->SetEnabled(false);
		SetEnabled(false);
		return;
	}
	m_Camera->SetTargetTexture(m_RenderTexture);
	m_ProjectorMaterial->SetMainTexture(m_RenderTexture);
}

void ShadowRenderer::EnableProjector(bool inIsOn)
{
	// A request that comes too early isn't remembered. RenderCamera switches the projector on
	// itself once the first silhouette is ready.
	m_Projector->SetEnabled(inIsOn && m_RenderTexture != nullptr && m_IsShadowReady);
}

void ShadowRenderer::SetShadowColor(const engine::Color& inColor) const
{
	for (const engine::Ref<engine::Renderer>& renderer : TargetRenderers)
	{
		if (renderer)
		{
			for (const std::shared_ptr<engine::Material>& material : renderer->SharedMaterials())
			{
				// Changes shared materials, so everything that uses them is affected until the
				// default colour is set again.
				material->SetColor(SHADOW_COLOR, inColor);
			}
		}
	}
}

void ShadowRenderer::RenderCamera(const engine::Bounds&, BasicBrain*)
{
	if (m_RenderTexture == nullptr)
	{
		return;
	}
	// The LOD limit is global. It has to be restored after the silhouette, or the whole scene
	// would be drawn with this character's limit.
	const int level = engine::LodGroup::MaximumLevel();
	engine::LodGroup::SetMaximumLevel(MaximumLODLevel);
	SetShadowColor(SILHOUETTE_COLOR);
	m_Camera->Render();
	SetShadowColor(DEFAULT_SHADOW_COLOR);
	engine::LodGroup::SetMaximumLevel(level);
	// Only the first picture in a texture switches the projector on. Later ones respect what
	// EnableProjector has set.
	if (!m_IsShadowReady)
	{
		m_IsShadowReady = true;
		m_Projector->SetEnabled(true);
	}
}

Vector3 ShadowRenderer::GetProjectorPosition(const Vector3& inTarget, const Vector3& inLight) const
{
	Vector3 place = inTarget + inLight * m_Offset;
	// Limits the slant of the shadow to about 45 degrees. With an offset of 3, a horizontal light
	// along x gives (3, 0, 0) from the character, which is raised to (3, 2.997, 0).
	place.Y = std::max(place.Y, inTarget.Y + MIN_HEIGHT * m_Offset);
	return place;
}

void ShadowRenderer::UpdateShadow()
{
	if (m_RenderTexture == nullptr || !m_Projector->IsEnabled() || !TargetTransform)
	{
		return;
	}
	const Vector3 target = TargetTransform->Position();
	const engine::Renderer* const renderer = TargetRenderers.empty() ? nullptr : TargetRenderers.front().Get();
	const Vector3 light = Lumora::LightProbesMath::GetLightDirection(target, renderer);
	m_ProjectorMaterial->SetFloat(SHADOW_STRENGTH, STRENGTH);
	// Without a light direction, the shadow falls straight down. A zero vector has no direction to
	// normalise.
	const Vector3 goal = GetProjectorPosition(target, light == Vector3::Zero() ? Vector3::Up() : light.Normalized());
	const Vector3 before = Holder().Position();
	// At 0.02 s per frame, the projector covers 3 * 0.02 = 6% of the remaining distance, so it
	// slows down as it gets closer.
	const Vector3 place = Distance(before, goal) > MAX_FOLLOW_DISTANCE
	                          ? goal
	                          : Lerp(before, goal, FOLLOWING_SPEED * engine::Time::Delta());
	// Uses the actual place, not the goal, since the distance varies while the projector lags
	// behind. At 3 m, the near plane is at 2.25 m.
	m_Projector->SetNearPlane(NEAR_PLANE_FRACTION * Distance(place, target));
	Holder().SetPose(place, engine::Quaternion::LookRotation(target - place));
	m_Camera->Holder().SetPosition(place + CAMERA_OFFSET);
}

} // namespace FX::Shadows
