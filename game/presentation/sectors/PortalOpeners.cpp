#include "game/presentation/sectors/PortalOpeners.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/presentation/sectors/Portal.h"
#include "game/presentation/sectors/SectorGraph.h"

namespace
{

const engine::Registration<PortalOpenCloseBasedOnOCC_Wrapper>
    PORTAL_OPENER_REGISTRATION("PortalOpenCloseBasedOnOCC_Wrapper");
const engine::Registration<OcclusionCullingSwitcher> OCCLUSION_SWITCHER_REGISTRATION("OcclusionCullingSwitcher");

// Maximum movement of the camera in a frame, in metres. Anything more is a jump, after which it isn't known yet what is
// visible.
constexpr float MAX_STEP = 2.0f;

} // namespace

// --- Portal opener ---

void PortalOpenCloseBasedOnOCC::HandleCreated()
{
	m_Portal = GetComponent<Portal>();
	m_Marker = GetComponent<engine::Renderer>();
}

void PortalOpenCloseBasedOnOCC::HandleEnabled()
{
	if (m_Portal)
	{
		Listen(m_Portal->OnTriggerEnteredEvent, &PortalOpenCloseBasedOnOCC::HandleVisitorEntered);
		Listen(m_Portal->OnTriggerLeavedEvent, &PortalOpenCloseBasedOnOCC::HandleVisitorLeft);
	}
	if (m_Marker)
	{
		Listen(m_Marker->OnWillRender, &PortalOpenCloseBasedOnOCC::HandleWillRender);
	}
}

void PortalOpenCloseBasedOnOCC::HandleDisabled()
{
	Close();
}

void PortalOpenCloseBasedOnOCC::HandleWillRender()
{
	if (m_ValidCamera && engine::Camera::Current() == m_ValidCamera.Get())
	{
		m_WantToRender = true;
		Open(); // the objects behind it belong to the same frame
	}
}

void PortalOpenCloseBasedOnOCC::HandleUpdate()
{
	SetWantToRenderGlobal();
	m_WantToRender || m_IsInsidePortal > 0 || m_WantToRenderGlobal ? Open() : Close();
	m_WantToRender = false;
	if (m_ValidCamera)
	{
		m_PreviousPosition = m_ValidCamera->Holder().Position();
	}
}

void PortalOpenCloseBasedOnOCC::SetWantToRenderGlobal() const
{
	if (m_ValidCamera && m_TimeGlobal != engine::Time::Now())
	{
		const float step = engine::Distance(m_ValidCamera->Holder().Position(), m_PreviousPosition);
		m_WantToRenderGlobal = step > MAX_STEP;
		m_TimeGlobal = engine::Time::Now();
	}
}

void PortalOpenCloseBasedOnOCC::Open()
{
	if (!m_IsOpened)
	{
		m_IsOpened = true;
		OpenPortal();
	}
}

void PortalOpenCloseBasedOnOCC::Close()
{
	if (m_IsOpened)
	{
		m_IsOpened = false;
		ClosePortal();
	}
}

void PortalOpenCloseBasedOnOCC::OpenPortal()
{
	if (m_Portal)
	{
		m_Portal->Open();
	}
}

void PortalOpenCloseBasedOnOCC::ClosePortal()
{
	if (m_Portal)
	{
		m_Portal->Close();
	}
}

void PortalOpenCloseBasedOnOCC_Wrapper::HandleEnabled()
{
	PortalOpenCloseBasedOnOCC::HandleEnabled();
	if (CameraProfileManagerBase* cameras = CameraProfileManagerBase::Instance())
	{
		Listen(cameras->OnActiveCameraChanged, &PortalOpenCloseBasedOnOCC_Wrapper::ChangeCamera);
		// The camera may have changed before the listener was added.
		m_ValidCamera = CameraProfileManagerBase::ActiveCamera();
	}
}

void PortalOpenCloseBasedOnOCC_Wrapper::HandleUpdate()
{
	// A camera can be replaced by another one of its type without an event.
	m_ValidCamera = CameraProfileManagerBase::ActiveCamera();
	PortalOpenCloseBasedOnOCC::HandleUpdate();
}

void PortalOpenCloseBasedOnOCC_Wrapper::ChangeCamera(CameraProfileManagerBase::CameraType, engine::Camera* inCamera)
{
	m_ValidCamera = inCamera;
}

// --- Occlusion culling ---

void OcclusionCullingSwitcher::HandleCreated()
{
	m_Camera = GetComponent<engine::Camera>();
}

void OcclusionCullingSwitcher::HandleEnabled()
{
	WantUseOcclusionCullingOnValueChanged(SectorGraph::WantUseOcclusionCulling.Value());
	Listen(SectorGraph::WantUseOcclusionCulling.OnValueChanged,
	       &OcclusionCullingSwitcher::WantUseOcclusionCullingOnValueChanged);
}

void OcclusionCullingSwitcher::WantUseOcclusionCullingOnValueChanged(bool inWants)
{
	if (m_Camera)
	{
		m_Camera->SetUsesOcclusionCulling(inWants);
	}
}
