#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"

#include <array>

class PseudoObjectLinker;

namespace engine
{
class Camera;
}

// Keeps a scene's cameras by what they are for, switches exactly one of those that show the world on, and falls back
// to another one when that goes away. A small probe follows the active one, so that the sectors know where the viewer
// is.
class CameraProfileManagerBase : public Singletons::ComponentSingleton<CameraProfileManagerBase>
{
public:
	enum class CameraType
	{
		Player = 1,      // the local player's eyes
		CutScene = 2,    // the objective, and the choice of a character
		Environment = 3, // what a spectator sees
		HUD = 4          // draws the HUD; never switched from here
	};

	engine::Event<CameraType, engine::Camera*> OnCameraRegistered;
	// The camera is the one that was on before when the new kind has none yet.
	engine::Event<CameraType, engine::Camera*> OnActiveCameraChanged;

	// How far in front of its camera the HUD stands.
	static inline float HUDCameraZPlane = 0.0f;

	// None without a manager.
	static engine::Camera* PlayerCamera() { return Find(CameraType::Player); }
	static engine::Camera* CutSceneCamera() { return Find(CameraType::CutScene); }
	static engine::Camera* EnvironmentCamera() { return Find(CameraType::Environment); }
	static engine::Camera* HUDCamera() { return Find(CameraType::HUD); }
	static engine::Camera* ActiveCamera();
	// Not during the choice of a character, nor while the whole place is shown.
	static bool IsPlayersView();

	void HandleCreated() override;
	void HandleLateUpdate() override;
	void HandleDestroyed() override;

	void RegisterCameraType(CameraType inType, engine::Camera& inCamera);
	// A camera that another one of its kind has replaced changes nothing.
	void UnregisterCameraType(CameraType inType, engine::Camera& inCamera);
	// Also before there is such a camera: it is then switched on when it registers.
	void ActivateCamera(CameraType inType);

	// The window's own. The manager does it as it goes.
	static void RestoreResolution();
	static void ScalingSetResolution(int inHeight);
	// The same by drawing the player's picture smaller and spreading it under the HUD.
	static void ScalingRenderTexture(int inHeight);
	static bool IsSmallDisplay() { return true; }
	static bool IsLowMemoryDevice() { return false; }

protected:
	virtual void HandleCameraScaling(CameraType inType);

private:
	static engine::Camera* Find(CameraType inType);
	engine::Ref<engine::Camera>& Slot(CameraType inType) { return m_Cameras[static_cast<std::size_t>(inType) - 1]; }

	void HandleResized();
	void ActivateCameraInternal(engine::Camera* inCamera, bool inIsOn);
	void ActivateCameraInternal(CameraType inType);
	void SetActivateCameras(CameraType inType);
	engine::Task ActivatePlayerCamera(engine::Ref<engine::Camera> inCamera);
	void HandleActivatedCamera(CameraType inLostType);

	std::array<engine::Ref<engine::Camera>, 4> m_Cameras;
	engine::Ref<engine::Camera> m_ActiveCamera; // the one that was switched on last
	CameraType m_ActivatedCameraType = CameraType::Player;
	CameraType m_WantedCameraType = CameraType::Player;
	bool m_IsPictureLimited = false;
	int m_ViewChanges = 0; // a camera that is waited for comes too late after the next one
	engine::Ref<PseudoObjectLinker> m_Linker;
	engine::Vector3 m_LastEye; // where the active camera was in the last frame
};

class CameraProfileManager final : public CameraProfileManagerBase
{
};
