#include "game/characters/appearance/ShadowManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/OnWillRenderRedirectorWrapper.h"
#include "game/characters/appearance/VisibilityNotifier.h"
#include "game/core/pools/PooledSceneObject.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/presentation/lighting/ShadowRenderer.h"
#include "game/settings/options/VideoSettings.h"

#include <algorithm>

using Settings::VideoSettings;

namespace FX::Shadows
{

namespace
{

const engine::Registration<ShadowManager> SHADOW_MANAGER_REGISTRATION("ShadowManager");
const engine::Registration<ShadowTarget> SHADOW_TARGET_REGISTRATION("ShadowTarget");

constexpr int PREALLOCATED_PROJECTORS = 5;
// Within this distance, in metres, a shadow can be in view although its owner is behind the camera.
constexpr float CLOSE = 3.0f;

} // namespace

void ShadowManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ProjectorTemplate", &ShadowManager::m_ProjectorTemplate);
}

void ShadowManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	m_Pool =
	    SceneObjectPool<PooledSceneObject>::CreatePool(PREALLOCATED_PROJECTORS, {m_ProjectorTemplate}, &Holder(), this);
	VideoSettings::m_Shadows.OnValueChanged.Add(this, &ShadowManager::HandleShadowQuality);
}

void ShadowManager::AttachShadowProjector(engine::SceneObject& inTarget,
                                          const std::vector<engine::Ref<engine::Renderer>>& inRenderers,
                                          int inMaximumLODLevel, const Redirectors& inRedirectors)
{
	PooledSceneObject* const projector = Instance() != nullptr ? Instance()->m_Pool->Acquire() : nullptr;
	auto* const shadow = projector != nullptr ? projector->GetComponent<ShadowRenderer>() : nullptr;
	if (shadow == nullptr)
	{
		return;
	}
	shadow->TargetTransform = inTarget;
	shadow->TargetRenderers = inRenderers;
	shadow->MaximumLODLevel = inMaximumLODLevel;
	for (const engine::Ref<OnWillRenderRedirectorWrapper>& redirector : inRedirectors)
	{
		redirector->AddOnWillRender({shadow, &ShadowRenderer::RenderCamera});
	}
	shadow->SetShadowQuality(VideoSettings::m_Shadows.Value());
	Instance()->m_TargetMap.push_back({inTarget, projector, shadow});
	projector->Activate();
}

void ShadowManager::ReturnShadowProjector(engine::SceneObject* inTarget, const Redirectors& inRedirectors)
{
	if (Instance() == nullptr)
	{
		return;
	}
	std::vector<ShadowInfo>& infos = Instance()->m_TargetMap;
	const auto info = std::find_if(infos.begin(), infos.end(), [inTarget](const ShadowInfo& inInfo) {
		return inInfo.m_Transform.Get() == inTarget;
	});
	if (info == infos.end())
	{
		engine::Log::Error("Invalid Shadow Transform!");
		return;
	}
	for (const engine::Ref<OnWillRenderRedirectorWrapper>& redirector : inRedirectors)
	{
		if (redirector && info->m_ShadowRenderer)
		{
			redirector->RemoveOnWillRender({info->m_ShadowRenderer.Get(), &ShadowRenderer::RenderCamera});
		}
	}
	if (info->m_PooledSceneObject)
	{
		info->m_PooledSceneObject->Deactivate(true);
	}
	infos.erase(info);
}

void ShadowManager::EnableAllProjectors(bool inIsOn)
{
	if (Instance() != nullptr)
	{
		for (const ShadowInfo& info : Instance()->m_TargetMap)
		{
			info.m_ShadowRenderer->EnableProjector(info.m_IsInView && inIsOn);
		}
	}
}

bool ShadowManager::CanRenderShadow(const ShadowInfo& inInfo, const engine::SceneObject& inCamera)
{
	const engine::Vector3 way = inInfo.m_Transform->Position() - inCamera.Position();
	return way.SquaredLength() < CLOSE * CLOSE || Dot(inCamera.Forward(), way) > 0.0f;
}

void ShadowManager::HandleUpdate()
{
	const engine::Camera* const player = CameraProfileManagerBase::PlayerCamera();
	const engine::Camera* const camera =
	    player != nullptr && player->IsEnabled() ? player : CameraProfileManagerBase::CutSceneCamera();
	if (camera == nullptr)
	{
		return;
	}
	for (ShadowInfo& info : m_TargetMap)
	{
		if (!info.m_Transform || !info.m_ShadowRenderer)
		{
			continue;
		}
		info.m_IsInView = CanRenderShadow(info, camera->Holder());
		info.m_ShadowRenderer->EnableProjector(info.m_IsInView);
		if (info.m_IsInView)
		{
			info.m_ShadowRenderer->UpdateShadow();
		}
	}
}

void ShadowManager::HandleShadowQuality(Settings::ShadowQuality inQuality)
{
	for (const ShadowInfo& info : m_TargetMap)
	{
		if (info.m_ShadowRenderer)
		{
			info.m_ShadowRenderer->SetShadowQuality(inQuality);
		}
	}
}

// --- ShadowTarget ---

void ShadowTarget::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TargetTransform", &ShadowTarget::m_TargetTransform);
	outType.Field("m_TartgetRenderers", &ShadowTarget::m_TartgetRenderers);
	outType.Field("m_MaximumLODLevel", &ShadowTarget::m_MaximumLODLevel);
}

void ShadowTarget::HandleCreated()
{
	m_OnWillRenderRedirectors = GetComponent<VisibilityNotifier>()->m_OnWillRenderRedirectors;
}

void ShadowTarget::HandleEnabled()
{
	m_WantShadow = VideoSettings::m_Shadows.Value() == Settings::ShadowQuality::Low;
	HandleShadow(true);
	Listen(VideoSettings::m_Shadows.OnValueChanged, &ShadowTarget::HandleShadowQuality);
}

void ShadowTarget::HandleDisabled()
{
	HandleShadow(false);
}

void ShadowTarget::HandleShadowQuality(Settings::ShadowQuality inQuality)
{
	m_WantShadow = inQuality == Settings::ShadowQuality::Low;
	HandleShadow(true);
}

void ShadowTarget::HandleShadow(bool inIsEnabled)
{
	const bool isWanted = m_WantShadow && inIsEnabled;
	if (isWanted == m_HasShadow || !m_TargetTransform)
	{
		return;
	}
	m_HasShadow = isWanted;
	if (isWanted)
	{
		ShadowManager::AttachShadowProjector(*m_TargetTransform, m_TartgetRenderers, m_MaximumLODLevel,
		                                     m_OnWillRenderRedirectors);
	}
	else
	{
		ShadowManager::ReturnShadowProjector(m_TargetTransform.Get(), m_OnWillRenderRedirectors);
	}
}

} // namespace FX::Shadows
