#pragma once

#include "game/presentation/cameras/CameraProfileManager.h"

#include <memory>

namespace engine
{
struct PostProcessingProfile;
}

// Gives every camera of a scene the look that was made for it, Postprocess/Post-ProcessingProfile-SCENE. Stands on an
// object of its own, which a server does without.
class PostprocessingProfileManager final : public Singletons::ComponentSingleton<PostprocessingProfileManager>
{
public:
	void HandleCreated() override;
	void HandleDestroyed() override;

	void SetPostProcessCamerasInScene();
	void SetProfile(const engine::Camera* inCamera);

private:
	void HandleCamera(CameraProfileManagerBase::CameraType, engine::Camera* inCamera) { SetProfile(inCamera); }

	std::shared_ptr<engine::PostProcessingProfile> m_LoadedProfile;
};

// Marks an object whose baked light may be made smaller.
class LightmapOptimizer final : public engine::Component
{
};
