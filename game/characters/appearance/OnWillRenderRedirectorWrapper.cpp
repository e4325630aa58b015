#include "game/characters/appearance/OnWillRenderRedirectorWrapper.h"

#include "engine/core/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/BrainHolder.h"
#include "game/presentation/cameras/CameraProfileManager.h"

namespace
{
const engine::Registration<OnWillRenderRedirectorWrapper>
    WILL_RENDER_REDIRECTOR_REGISTRATION("OnWillRenderRedirectorWrapper");
} // namespace

void OnWillRenderRedirector::HandleCreated()
{
	m_Renderer = GetComponent<engine::Renderer>();
}

void OnWillRenderRedirector::HandleEnabled()
{
	if (m_Renderer)
	{
		Listen(m_Renderer->OnWillRender, &OnWillRenderRedirector::HandleWillRender);
	}
}

void OnWillRenderRedirector::HandleWillRender()
{
	if (IsCurrentCameraValid())
	{
		FireEvent(m_Renderer->Bounds());
	}
}

OnWillRenderRedirectorWrapper::OnWillRenderRedirectorWrapper() = default;
OnWillRenderRedirectorWrapper::~OnWillRenderRedirectorWrapper() = default;

void OnWillRenderRedirectorWrapper::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_BrainComponent", &OnWillRenderRedirectorWrapper::m_BrainComponent);
}

void OnWillRenderRedirectorWrapper::HandleCreated()
{
	OnWillRenderRedirector::HandleCreated();
	if (!m_BrainComponent)
	{
		m_BrainComponent = GetComponentInParents<BrainHolder>();
	}
}

void OnWillRenderRedirectorWrapper::AddOnWillRender(Listener inListener)
{
	m_OnWillRender.Add(std::move(inListener));
	SetEnabled(true);
}

void OnWillRenderRedirectorWrapper::RemoveOnWillRender(const Listener& inListener)
{
	m_OnWillRender.Remove(inListener);
	SetEnabled(!m_OnWillRender.IsEmpty());
}

bool OnWillRenderRedirectorWrapper::IsCurrentCameraValid() const
{
	const engine::Camera* camera = engine::Camera::Current();
	return camera != nullptr &&
	       (camera == CameraProfileManagerBase::PlayerCamera() || camera == CameraProfileManagerBase::CutSceneCamera());
}

void OnWillRenderRedirectorWrapper::FireEvent(const engine::Bounds& inBounds)
{
	if (!m_Brain && m_BrainComponent)
	{
		m_Brain = m_BrainComponent->GetBrain();
	}
	if (m_Brain)
	{
		m_OnWillRender(inBounds, m_Brain.Get());
	}
}
