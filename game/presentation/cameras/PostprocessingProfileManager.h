#pragma once

#include "game/presentation/cameras/CameraProfileManager.h"

#include <memory>

namespace engine
{
struct PostProcessingProfile;
}

// Applies the scene's post-processing profile, Postprocess/Post-ProcessingProfile-SCENE, to all its cameras. Needs an
// object of its own, because a server destroys it.
class PostprocessingProfileManager final : public Singletons::ComponentSingleton<PostprocessingProfileManager>
{
public:
	void HandleCreated() override;

	void SetPostProcessCamerasInScene();
	void SetProfile(const engine::Camera* inCamera);

private:
	void HandleCamera(CameraProfileManagerBase::CameraType, engine::Camera* inCamera) { SetProfile(inCamera); }

	std::shared_ptr<engine::PostProcessingProfile> m_LoadedProfile;
};
