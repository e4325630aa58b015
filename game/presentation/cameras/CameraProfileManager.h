#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"

#include <array>

class PseudoObjectLinker;

namespace engine
{
class Camera;
}

// Registry of a scene's cameras by purpose. Enables exactly one of those that show the world, and falls back to another
// one if it is destroyed. A small trigger probe follows the active camera, so that the visibility sectors know where
// the viewer is.
class CameraProfileManagerBase : public Singletons::ComponentSingleton<CameraProfileManagerBase>
{
public:
	enum class CameraType
	{
		Player = 1,      // the local player's view
		CutScene = 2,    // the objective, and the character selection
		Environment = 3, // spectator view
		HUD = 4          // renders the HUD; never switched here
	};

	engine::Event<CameraType, engine::Camera*> OnCameraRegistered;
	// If the new type has no camera yet, the camera is the previous one.
	engine::Event<CameraType, engine::Camera*> OnActiveCameraChanged;

	// Distance of the HUD from its camera.
	static inline float HUDCameraZPlane = 0.0f;

	// Return nullptr if there is no manager or no such camera.
	static engine::Camera* PlayerCamera() { return Find(CameraType::Player); }
	static engine::Camera* CutSceneCamera() { return Find(CameraType::CutScene); }
	static engine::Camera* EnvironmentCamera() { return Find(CameraType::Environment); }
	static engine::Camera* HUDCamera() { return Find(CameraType::HUD); }
	static engine::Camera* ActiveCamera();
	// Whether the player's camera is active, not that of the character selection or an overview of the level.
	static bool IsPlayersView();

	void HandleCreated() override;
	void HandleLateUpdate() override;
	void HandleDestroyed() override;

	void RegisterCameraType(CameraType inType, engine::Camera& inCamera);
	// Does nothing if another camera of its type has replaced this one.
	void UnregisterCameraType(CameraType inType, engine::Camera& inCamera);
	// If there is no such camera yet, it is activated when it registers.
	void ActivateCamera(CameraType inType);

	// Renders in the window's own resolution again. The manager does so when it is destroyed.
	static void RestoreResolution();
	// Limits the render resolution. The HUD keeps the window's own.
	static void ScalingSetResolution(int inHeight);
	// Alternative to ScalingSetResolution: renders the player's camera to a smaller texture, which is scaled up behind
	// the HUD.
	static void ScalingRenderTexture(int inHeight);

	// --- Not called yet ---
	static bool IsSmallDisplay() { return true; }
	static bool IsLowMemoryDevice() { return false; }

protected:
	virtual void HandleCameraScaling(CameraType inType);

private:
	static engine::Camera* Find(CameraType inType);
	engine::Ref<engine::Camera>& Slot(CameraType inType) { return m_Cameras[static_cast<std::size_t>(inType) - 1]; }

	void HandleResized();
	void ActivateCameraInternal(engine::Camera* inCamera, bool inIsOn); // switches one camera on or off
	void ActivateCameraInternal(CameraType inType);
	void SetActivateCameras(CameraType inType);
	engine::Task ActivatePlayerCamera(engine::Ref<engine::Camera> inCamera);
	void HandleActivatedCamera(CameraType inLostType); // activates another camera instead

	std::array<engine::Ref<engine::Camera>, 4> m_Cameras;
	engine::Ref<engine::Camera> m_ActiveCamera; // last activated camera
	CameraType m_ActivatedCameraType = CameraType::Player;
	CameraType m_WantedCameraType = CameraType::Player;
	bool m_IsPictureLimited = false;
	int m_ViewChanges = 0; // cancels a pending activation of the player's camera
	engine::Ref<PseudoObjectLinker> m_Linker;
	engine::Vector3 m_LastCameraPosition; // active camera's position in the last frame
};

class CameraProfileManager final : public CameraProfileManagerBase
{
};
