#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"
#include "game/presentation/cameras/CameraProfileManager.h"

class Portal;

namespace engine
{
class Renderer;
}

// Opens the portal on the same object while the camera would render the object's renderer, while the viewer stands in
// the portal, and for a moment after the camera has jumped.
class PortalOpenCloseBasedOnOCC : public engine::Component
{
public:
	// Add and remove this component's only opening of the portal.
	void Open();
	void Close();

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

protected:
	virtual void OpenPortal();
	virtual void ClosePortal();

	engine::Ref<engine::Camera> m_ValidCamera; // the only camera that counts

private:
	void SetWantToRenderGlobal() const;
	void HandleWillRender();
	void HandleVisitorEntered(engine::Collider&) { ++m_IsInsidePortal; }
	void HandleVisitorLeft(engine::Collider&) { --m_IsInsidePortal; }

	engine::Ref<Portal> m_Portal;
	engine::Ref<engine::Renderer> m_Marker;
	bool m_WantToRender = false;
	bool m_IsOpened = false;
	int m_IsInsidePortal = 0;
	engine::Vector3 m_PreviousPosition; // camera position in the last frame

	// Shared by all these components, and computed by the first one in each frame.
	static inline bool m_WantToRenderGlobal = false;
	static inline double m_TimeGlobal = -1.0;
};

// Uses the active camera.
class PortalOpenCloseBasedOnOCC_Wrapper final : public PortalOpenCloseBasedOnOCC
{
public:
	void HandleEnabled() override;
	void HandleUpdate() override;

private:
	void ChangeCamera(CameraProfileManagerBase::CameraType inType, engine::Camera* inCamera);
};

// On a camera: enables its occlusion culling only while the visible sectors need it.
class OcclusionCullingSwitcher final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;

private:
	void WantUseOcclusionCullingOnValueChanged(bool inWants);

	engine::Ref<engine::Camera> m_Camera;
};
