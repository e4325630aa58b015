#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"
#include "game/presentation/cameras/CameraProfileManager.h"

class Portal;

namespace engine
{
class Renderer;
}

// Beside a portal with something to draw: holds the portal open while the camera would draw that, while the viewer
// stands in the portal, and for a moment after he has jumped to another place.
class PortalOpenCloseBasedOnOCC : public engine::Component
{
public:
	// This opener's own one opening.
	void Open();
	void Close();

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

protected:
	virtual void OpenPortal();
	virtual void ClosePortal();

	engine::Ref<engine::Camera> m_ValidCamera; // the only one that counts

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
	engine::Vector3 m_PreviousPosition; // of the camera

	// For all of them, worked out by the first one in each frame.
	static inline bool m_WantToRenderGlobal = false;
	static inline double m_TimeGlobal = -1.0;
};

// Goes by the camera that the player looks through.
class PortalOpenCloseBasedOnOCC_Wrapper final : public PortalOpenCloseBasedOnOCC
{
public:
	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

private:
	void ChangeCamera(CameraProfileManagerBase::CameraType inType, engine::Camera* inCamera);
};

// On a camera: lets it look for what hides what only where the sectors ask for it.
class OcclusionCullingSwitcher final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void WantUseOcclusionCullingOnValueChanged(bool inWants);

	engine::Ref<engine::Camera> m_Camera;
};

// A body for the physics that leaves its parent and follows it. When the parent has gone it first moves far away, so
// that whatever it stood in hears of its leaving.
class EnginePhysicsSolver final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleUpdate() override;

private:
	engine::Task SelfDestruct();

	engine::Ref<engine::SceneObject> m_LinkedTransform;
};
