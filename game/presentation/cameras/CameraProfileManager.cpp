/*
 * Decides which of the registered world cameras is switched on, and limits the resolution they
 * render in. Requests and registrations meet in ActivateCameraInternal, which switches at once or,
 * for the player's camera, through a task that waits for the spawn. m_WantedCameraType holds the
 * request and m_ActivatedCameraType what was last switched to, so a camera may register before or
 * after it is asked for. A probe object is linked to the active camera and reports its place to
 * the sectors.
 */
#include "game/presentation/cameras/CameraProfileManager.h"

#include "engine/audio/AudioListener.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "game/core/scene/Physics.h"
#include "game/core/scene/PseudoObjectLinker.h"
#include "game/settings/options/VideoSettings.h"

#include <cmath>

namespace
{

const engine::Registration<CameraProfileManager> CAMERA_PROFILE_MANAGER_REGISTRATION("CameraProfileManager");

constexpr float PROBE_RADIUS = 0.3f;

// A player's character is created high above the origin, until the server has moved it to its spawn point. Its camera
// waits for that, however long it takes. No map has spawn points near the origin.
constexpr float ORIGIN_SIZE = 1.0f;

// Farther than a character moves in a frame: the server corrected or teleported it, or the camera has changed. A longer
// distance could lead across a portal without touching it.
constexpr float MIN_TELEPORT_DISTANCE = 1.0f;

constexpr int LOW_HEIGHT = 720;
constexpr int ORDINARY_HEIGHT = 1080;

// Keeps the window's proportions: at 16:9, a height of 720 gives a width of 1280, and 1080 gives
// 1920.
int WidthFor(int inHeight)
{
	return engine::RoundToInt(static_cast<float>(inHeight) * engine::Screen::Aspect());
}

} // namespace

engine::Camera* CameraProfileManagerBase::Find(CameraType inType)
{
	return Instance() != nullptr ? Instance()->Slot(inType).Get() : nullptr;
}

engine::Camera* CameraProfileManagerBase::ActiveCamera()
{
	return Instance() != nullptr ? Instance()->m_ActiveCamera.Get() : nullptr;
}

bool CameraProfileManagerBase::IsPlayersView()
{
	const engine::Camera* eyes = PlayerCamera();
	// Without a manager both pointers are nullptr and would compare equal, hence the first
	// condition.
	return eyes != nullptr && ActiveCamera() == eyes;
}

void CameraProfileManagerBase::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	engine::SceneObject& probe = engine::SceneObject::Create("SectorSystemCollision");
	probe.SetLayerRecursively(Physics::SectorSystem);
	m_Linker = probe.AddComponent<PseudoObjectLinker>();
	auto& body = probe.AddComponent<engine::RigidBody>();
	// The probe is placed by code and must not fall or be pushed; as a trigger it reports touches
	// without blocking anything.
	body.SetKinematic(true);
	body.SetUsesGravity(false);
	auto& sphere = probe.AddComponent<engine::SphereCollider>();
	sphere.SetTrigger(true);
	sphere.SetRadius(PROBE_RADIUS);
	engine::Screen::OnResized.Add(this, &CameraProfileManagerBase::HandleResized);
}

// The sectors receive the probe's trigger events with the next physics step. After a jump that is too late: the walls
// around the viewer would be missing for one frame.
void CameraProfileManagerBase::HandleLateUpdate()
{
	const engine::Camera* camera = m_ActiveCamera.Get();
	if (camera == nullptr || !m_Linker)
	{
		return;
	}
	const engine::Vector3 eye = camera->Holder().Position();
	// The exchange stores the new position and hands back the old one, so each frame is measured
	// against the one before. A jump from X = 0 to X = 5 gives 5 > 1 and moves the probe at once.
	if (Distance(eye, std::exchange(m_LastCameraPosition, eye)) > MIN_TELEPORT_DISTANCE)
	{
		m_Linker->Holder().SetPosition(eye);
		engine::PhysicsWorld::BeginTouches(*m_Linker->GetComponent<engine::Collider>());
	}
}

void CameraProfileManagerBase::HandleDestroyed()
{
	RestoreResolution();
	ComponentSingleton::HandleDestroyed();
}

// Switching off leaves m_ActiveCamera and the probe as they are. They change only when another
// camera is switched on.
void CameraProfileManagerBase::ActivateCameraInternal(engine::Camera* inCamera, bool inIsOn)
{
	if (inCamera == nullptr || !m_Linker)
	{
		return;
	}
	inCamera->SetEnabled(inIsOn);
	if (auto* listener = inCamera->GetComponent<engine::AudioListener>())
	{
		listener->SetEnabled(inIsOn);
	}
	if (inIsOn)
	{
		m_Linker->Holder().SetPosition(inCamera->Holder().Position());
		m_Linker->LinkToObject(&inCamera->Holder());
		m_ActiveCamera = inCamera;
	}
}

void CameraProfileManagerBase::SetActivateCameras(CameraType inType)
{
	// Makes a waiting ActivatePlayerCamera give up, since it compares this count with the one it
	// started with.
	++m_ViewChanges;
	const CameraType previous = m_ActivatedCameraType;
	for (const CameraType type : {CameraType::Player, CameraType::CutScene, CameraType::Environment})
	{
		ActivateCameraInternal(Slot(type).Get(), type == inType);
	}
	// Stored before the event is raised, so that a listener which calls ActivateCamera is compared
	// with the new type. Switching to another camera of the same type raises no event.
	m_ActivatedCameraType = inType;
	if (inType != previous)
	{
		OnActiveCameraChanged(inType, m_ActiveCamera.Get());
	}
}

void CameraProfileManagerBase::ActivateCameraInternal(CameraType inType)
{
	if (inType == CameraType::Player)
	{
		StartTask(ActivatePlayerCamera(Slot(inType)));
	}
	else
	{
		SetActivateCameras(inType);
	}
}

engine::Task CameraProfileManagerBase::ActivatePlayerCamera(engine::Ref<engine::Camera> inCamera)
{
	const int viewChanges = m_ViewChanges;
	while (inCamera)
	{
		const engine::Vector3 position = inCamera->Holder().Position();
		// Height is left out, because the character waits high above the origin: (0.3, 500, 0)
		// keeps waiting, while (0, 2, 1.5) ends the loop. It also ends if the camera is destroyed.
		if (std::abs(position.X) >= ORIGIN_SIZE || std::abs(position.Z) >= ORIGIN_SIZE)
		{
			break;
		}
		co_await engine::NextFrame();
	}
	// Another camera may have been requested meanwhile.
	if (inCamera && viewChanges == m_ViewChanges)
	{
		SetActivateCameras(CameraType::Player);
	}
}

void CameraProfileManagerBase::ActivateCamera(CameraType inType)
{
	// Counts even if no switch follows. While the cutscene camera is active, a request for the
	// player's camera starts the wait; asking for the cutscene again switches nothing, but the
	// changed count cancels that wait.
	m_ViewChanges += inType != m_WantedCameraType ? 1 : 0;
	m_WantedCameraType = inType;
	if (inType != m_ActivatedCameraType)
	{
		ActivateCameraInternal(inType);
	}
}

void CameraProfileManagerBase::RegisterCameraType(CameraType inType, engine::Camera& inCamera)
{
	if (inType != CameraType::HUD)
	{
		// A new camera starts switched off, so that it doesn't render beside the active one. It is
		// switched on below if its type is wanted.
		ActivateCameraInternal(&inCamera, false);
	}
	// The slot must be filled before the activation below, which looks the camera up by type.
	Slot(inType) = inCamera;
	HandleCameraScaling(inType);
	OnCameraRegistered(inType, &inCamera);
	if (inType == m_WantedCameraType)
	{
		ActivateCameraInternal(inType);
	}
}

void CameraProfileManagerBase::UnregisterCameraType(CameraType inType, engine::Camera& inCamera)
{
	if (!(Slot(inType) == &inCamera))
	{
		return;
	}
	// Emptied first, so that the lost camera can't be found any more while a substitute is chosen.
	Slot(inType) = nullptr;
	if (inType == m_ActivatedCameraType)
	{
		HandleActivatedCamera(inType);
		// The next camera of its type becomes active again.
		m_WantedCameraType = inType;
	}
}

void CameraProfileManagerBase::HandleActivatedCamera(CameraType inLostType)
{
	// One row for each lost type, in order of preference. The row is the type's value minus 1:
	// losing CutScene (2) reads row 1 and tries Player, then Environment. HUD (4) would lie beyond
	// the table, so it returns earlier.
	constexpr CameraType CHOICES[][2] = {
	    {CameraType::CutScene, CameraType::Environment},
	    {CameraType::Player, CameraType::Environment},
	    {CameraType::Player, CameraType::CutScene},
	};
	if (inLostType == CameraType::HUD)
	{
		return;
	}
	for (const CameraType type : CHOICES[static_cast<int>(inLostType) - 1])
	{
		if (Slot(type))
		{
			ActivateCameraInternal(type);
			return;
		}
	}
}

void CameraProfileManagerBase::HandleCameraScaling(CameraType)
{
	const bool isLow = Settings::VideoSettings::m_Shaders.Value() == Settings::ShaderQuality::Low;
	ScalingSetResolution(isLow ? LOW_HEIGHT : ORDINARY_HEIGHT);
	// Set even if the window is lower than the limit and nothing was changed, so that a later
	// enlargement applies the limit.
	m_IsPictureLimited = true;
}

// Resizing the window resets the render resolution to its full size.
void CameraProfileManagerBase::HandleResized()
{
	if (m_IsPictureLimited)
	{
		HandleCameraScaling(m_ActivatedCameraType);
	}
}

void CameraProfileManagerBase::RestoreResolution()
{
	if (CameraProfileManagerBase* manager = Instance())
	{
		// Otherwise the next resize would limit the resolution again.
		manager->m_IsPictureLimited = false;
	}
	engine::Screen::SetRenderResolution(engine::Screen::Width(), engine::Screen::Height());
}

void CameraProfileManagerBase::ScalingSetResolution(int inHeight)
{
	engine::Log::Warning("--- ScalingSetResolution: " + std::to_string(inHeight));
	// The limit only reduces: a window 600 high keeps its resolution when 720 is asked for.
	if (engine::Screen::Height() < inHeight)
	{
		return;
	}
	engine::Log::Warning("--- ScalingSetResolution 2: " + std::to_string(inHeight));
	engine::Screen::SetRenderResolution(WidthFor(inHeight), inHeight);
}

void CameraProfileManagerBase::ScalingRenderTexture(int inHeight)
{
	engine::Log::Warning("--- ScalingRenderTexture: " + std::to_string(inHeight));
	engine::Camera* player = PlayerCamera();
	engine::Camera* hud = HUDCamera();
	if (engine::Screen::Height() < inHeight || player == nullptr || hud == nullptr)
	{
		return;
	}
	engine::Log::Warning("--- ScalingRenderTexture 2: " + std::to_string(inHeight));
	const auto texture = std::make_shared<engine::RenderTexture>(WidthFor(inHeight), inHeight);
	// Clamping keeps the opposite edge from bleeding into the border when the picture is scaled
	// up.
	texture->SetWrap(engine::Texture::WrapMode::Clamp);
	player->SetTargetTexture(texture);

	// Behind everything else that the HUD's camera shows.
	engine::SceneObject& object = engine::SceneObject::Create("Resolution Scaling", &hud->Holder());
	object.SetLayer(hud->Holder().Layer());
	auto& canvas = object.AddComponent<engine::Canvas>();
	canvas.SetMode(engine::CanvasMode::Camera);
	canvas.SetCamera(hud);
	// Just inside the far plane, beyond which the picture would be clipped: a far plane of 100
	// gives 99.
	canvas.SetPlaneDistance(hud->FarPlane() * 0.99f);
	canvas.SetSortingOrder(-1000);
	object.AddComponent<engine::RawImage>().SetTexture(texture);
}
