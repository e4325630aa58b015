#include "game/characters/health/DissolvingUtilities.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/ParticleSystem.h"
#include "game/characters/health/HumanStatus.h"
#include "game/core/scene/Extensions.h"
#include "game/fx/weapons/MuzzleFlash.h"

namespace DissolvingUtilities
{

namespace
{

constexpr engine::Vector3 SKY{1000.0f, 1000.0f, 1000.0f};
constexpr int CUT_OUT_QUEUE = 2450;
constexpr const char* ALPHA_TEST = "_ALPHATEST_ON";
constexpr const char* RENDER_TYPE = "RenderType";

const engine::PropertyId CUTOFF_ID("_Cutoff");
const engine::PropertyId CUTOFF_EDGE_GLOW_ID("_CutoffEdgeGlow");
const engine::PropertyId CUTOFF_MAP_ID("_CutoffMap");
const engine::PropertyId CUTOFF_PLANE_ID("_CutoffPlane");

// In metres, from the hips to the soles, and from the head bone to the ears of the tallest mask.
constexpr float BELOW_HIPS = 1.05f;
constexpr float ABOVE_HEAD = 0.45f;

// Clipping plane up to which the body has vanished. It accelerates, because otherwise heads would be left lying around.
std::optional<engine::Color> FindEdge(const BodyLength& inLength, float inShare)
{
	const engine::Vector3 along = inLength.Head - inLength.Hips;
	if (along.Length() < 0.1f)
	{
		return {};
	}
	const engine::Vector3 way = along.Normalized();
	const float place = engine::Lerp(-BELOW_HIPS, along.Length() + ABOVE_HEAD, inShare * inShare);
	return engine::Color{way.X, way.Y, way.Z, -engine::Dot(way, inLength.Hips) - place};
}

} // namespace

engine::Task SendToSky(engine::Ref<engine::SceneObject> outObject, engine::Ref<HumanStatus> inStatus,
                       std::function<bool()> inIsOver)
{
	co_await engine::Seconds(SEND_TO_SKY_DELAY);
	co_await engine::NextPhysicsStep();
	if (inIsOver != nullptr && inIsOver())
	{
		co_return;
	}
	if (outObject && outObject->Parent() == nullptr)
	{
		outObject->SetLocalPosition(SKY);
	}
	if (inStatus)
	{
		inStatus->RestartRagdoll();
	}
}

engine::Task SendToSkyAndReturn(engine::Ref<engine::SceneObject> outObject, engine::Ref<engine::SceneObject> inParent,
                                engine::Ref<HumanStatus> inStatus, std::function<bool()> inIsDead)
{
	const std::int64_t end =
	    engine::Time::WallClockMilliseconds() + static_cast<std::int64_t>(SEND_TO_SKY_DELAY * 1000.0f);
	while (engine::Time::WallClockMilliseconds() < end)
	{
		co_await engine::NextFrame();
	}
	if (outObject)
	{
		outObject->SetLocalPosition(SKY);
	}
	if (inStatus && !inIsDead())
	{
		inStatus->StartTask(ReturnFromSky(outObject, inParent));
	}
}

engine::Task ReturnFromSky(engine::Ref<engine::SceneObject> outObject, engine::Ref<engine::SceneObject> inParent)
{
	co_await engine::NextFrame();
	co_await engine::NextFrame();
	if (outObject && inParent)
	{
		Extensions::LinkAndResetTransform(*outObject, inParent.Get());
	}
}

void SetupMaterial(engine::Material& outMaterial, bool inIsOpaque)
{
	if (inIsOpaque)
	{
		outMaterial.SetOverrideTag(RENDER_TYPE, "");
		outMaterial.DisableKeyword(ALPHA_TEST);
		outMaterial.SetRenderQueue(-1);
	}
	else
	{
		outMaterial.SetOverrideTag(RENDER_TYPE, "TransparentCutout");
		outMaterial.EnableKeyword(ALPHA_TEST);
		outMaterial.SetRenderQueue(CUT_OUT_QUEUE);
	}
	outMaterial.SetFloat(CUTOFF_ID, CUTOFF_MIN);
}

bool IsPBRShader(const engine::Material* inMaterial)
{
	return inMaterial != nullptr && inMaterial->Shader().find("UBER - ") != std::string::npos;
}

std::vector<MaterialHolder> SetupMaterials(const engine::SceneObject& inRoot)
{
	std::vector<MaterialHolder> holders;
	for (engine::Renderer* renderer : inRoot.GetComponentsInChildren<engine::Renderer>(true))
	{
		// Disabled renderers must stay off, and so must a muzzle flash that was visible at the moment of death.
		if (renderer->IsEnabled() && renderer->GetComponent<engine::ParticleSystem>() == nullptr &&
		    renderer->GetComponent<MuzzleFlash>() == nullptr)
		{
			holders.emplace_back().m_Renderer = renderer;
		}
	}
	return holders;
}

void StartDissolving(std::vector<MaterialHolder>& ioHolders, const std::shared_ptr<engine::Texture>& inNoise,
                     const engine::Color& inEdge)
{
	for (MaterialHolder& holder : ioHolders)
	{
		if (!holder.m_Renderer)
		{
			continue;
		}
		// Read now, because a character that was dead when it came into view got its equipment later.
		holder.m_Materials = holder.m_Renderer->SharedMaterials();
		std::vector<std::shared_ptr<engine::Material>> copies;
		for (const std::shared_ptr<engine::Material>& material : holder.m_Materials)
		{
			if (material != nullptr)
			{
				const auto& copy = copies.emplace_back(std::make_shared<engine::Material>(*material));
				SetupMaterial(*copy, false);
				copy->SetTexture(CUTOFF_MAP_ID, inNoise);
				copy->SetColor(CUTOFF_EDGE_GLOW_ID, inEdge);
			}
		}
		holder.m_Renderer->SetSharedMaterials(std::move(copies));
		holder.m_IsDissolving = true;
	}
}

void SetDissolved(const std::vector<MaterialHolder>& inHolders, float inShare,
                  const std::optional<BodyLength>& inLength)
{
	const std::optional<engine::Color> edge = inLength ? FindEdge(*inLength, inShare) : std::nullopt;
	for (const MaterialHolder& holder : inHolders)
	{
		if (holder.m_IsDissolving && holder.m_Renderer)
		{
			for (const std::shared_ptr<engine::Material>& material : holder.m_Renderer->SharedMaterials())
			{
				material->SetFloat(CUTOFF_ID, engine::Lerp(CUTOFF_MIN, CUTOFF_MAX, inShare));
				if (edge)
				{
					material->SetColor(CUTOFF_PLANE_ID, *edge);
				}
			}
		}
	}
}

void SwitchMaterialToOriginal(std::vector<MaterialHolder>& outHolders)
{
	for (MaterialHolder& holder : outHolders)
	{
		if (holder.m_IsDissolving && holder.m_Renderer)
		{
			holder.m_Renderer->SetSharedMaterials(holder.m_Materials);
		}
		holder.m_IsDissolving = false;
	}
}

} // namespace DissolvingUtilities
