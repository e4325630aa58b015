/*
 * Creates extra cameras that draw over the picture of the main camera, and keeps them in step with
 * it. HandleCreated builds them once through CreateCamera, which copies the main camera's
 * settings; HandleLateUpdate then repeats the copy for those settings it keeps current. m_Camera
 * must be set before HandleCreated, as it is used without a check.
 */
#include "game/fx/bodies/OutlineCamera.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "game/settings/options/VideoSettings.h"

namespace
{

const engine::Registration<OutlineCamera> OUTLINE_CAMERA_REGISTRATION("OutlineCamera");

constexpr int THIRD_CAMERA_LAYER_MASK = 0; // renders nothing, only applies post-processing
constexpr float THIRD_CAMERA_DEPTH_ADD = 99.0f;

} // namespace

void OutlineCamera::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Camera", &OutlineCamera::m_Camera);
	outType.Field("m_OutlineShader", &OutlineCamera::m_OutlineShader);
	outType.Field("m_MaskOutline", &OutlineCamera::m_MaskOutline);
	outType.Field("m_MaskTransparent", &OutlineCamera::m_MaskTransparent);
}

void OutlineCamera::HandleCreated()
{
	m_OutllineCamera = CreateCamera("OutlineCamera", m_MaskOutline, 1.0f);
	m_OutllineCamera->SetReplacementShader(m_OutlineShader, "RenderType");
	m_TransparencyCamera = CreateCamera("TransparentCamera", m_MaskTransparent, 2.0f);
	// The quality is read just once, so a later change of the setting neither adds nor removes the
	// third camera.
	const Settings::BasicVideoQuality quality = Settings::VideoSettings::m_Graphics.Value();
	if (quality == Settings::BasicVideoQuality::High || quality == Settings::BasicVideoQuality::Ultra)
	{
		m_ThirdCamera = CreateCamera("ThirdCamera", THIRD_CAMERA_LAYER_MASK, THIRD_CAMERA_DEPTH_ADD);
		// The profile is chosen by scene name: a scene called "Harbor" loads
		// "Postprocess/Post-ProcessingProfile-Harbor".
		m_ThirdCamera->Holder().AddComponent<engine::PostProcessing>().SetProfile(
		    engine::Resources::Load<engine::PostProcessingProfile>("Postprocess/Post-ProcessingProfile-" +
		                                                           engine::Scenes::Active().Name()));
	}
}

engine::Camera& OutlineCamera::CreateCamera(const char* inName, int inLayerMask, float inDepthAdd) const
{
	engine::SceneObject& object = engine::SceneObject::Create(inName, &m_Camera->Holder());
	engine::Camera& camera = object.AddComponent<engine::Camera>();
	// The offset sets the drawing order: with the main camera at depth 0, the overlays get 1, 2
	// and 99.
	camera.SetDepth(m_Camera->Depth() + inDepthAdd);
	camera.SetNearPlane(m_Camera->NearPlane());
	// The far plane and, below, the target texture and depth are copied only here, so later
	// changes to them on the main camera do not reach the overlays.
	camera.SetFarPlane(m_Camera->FarPlane());
	camera.SetTargetTexture(m_Camera->TargetTexture());
	camera.SetLayerMask(inLayerMask);
	camera.SetPointerMask(0);
	// Clearing would erase what the cameras before this one have drawn.
	camera.SetClear(engine::Camera::ClearMode::Nothing);
	return camera;
}

// Follows the main camera, which is disabled while another one has the screen.
void OutlineCamera::HandleLateUpdate()
{
	for (const engine::Ref<engine::Camera>& camera : {m_OutllineCamera, m_TransparencyCamera, m_ThirdCamera})
	{
		if (camera)
		{
			camera->SetEnabled(m_Camera->IsEnabled());
			camera->SetFieldOfView(m_Camera->FieldOfView());
			camera->SetNearPlane(m_Camera->NearPlane()); // they share the depth buffer
		}
	}
}
