/*
 * Gives the scene's cameras the post-processing profile that belongs to the active scene.
 * HandleCreated loads the profile by scene name, then subscribes to camera events, then covers the
 * cameras that exist already. Later cameras arrive through HandleCamera, which passes them to
 * SetProfile.
 */
#include "game/presentation/cameras/PostprocessingProfileManager.h"

#include "engine/core/ComponentSearch.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "game/core/scene/NetworkingUtilities.h"

namespace
{
const engine::Registration<PostprocessingProfileManager>
    POSTPROCESSING_PROFILE_MANAGER_REGISTRATION("PostprocessingProfileManager");
} // namespace

void PostprocessingProfileManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	if (NetworkingUtilities::IsServer())
	{
		// The return keeps a server from loading a profile or subscribing on an object that is
		// being destroyed.
		Holder().Destroy();
		return;
	}
	// For a scene named Harbor this loads Postprocess/Post-ProcessingProfile-Harbor.
	m_LoadedProfile = engine::Resources::Load<engine::PostProcessingProfile>("Postprocess/Post-ProcessingProfile-" +
	                                                                         engine::Scenes::Active().Name());
	if (CameraProfileManagerBase* cameras = CameraProfileManagerBase::Instance())
	{
		cameras->OnCameraRegistered.Add(this, &PostprocessingProfileManager::HandleCamera);
		cameras->OnActiveCameraChanged.Add(this, &PostprocessingProfileManager::HandleCamera);
	}
	SetPostProcessCamerasInScene();
}

void PostprocessingProfileManager::SetPostProcessCamerasInScene()
{
	for (engine::PostProcessing* effects : engine::FindComponents<engine::PostProcessing>())
	{
		effects->SetProfile(m_LoadedProfile);
	}
}

void PostprocessingProfileManager::SetProfile(const engine::Camera* inCamera)
{
	// A null camera, or one without a PostProcessing component, is skipped.
	auto* effects = inCamera != nullptr ? inCamera->GetComponent<engine::PostProcessing>() : nullptr;
	if (effects != nullptr && m_LoadedProfile != nullptr)
	{
		effects->SetProfile(m_LoadedProfile);
	}
}
