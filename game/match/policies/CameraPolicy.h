#pragma once

#include "game/match/policies/GameModePolicy.h"
#include "game/presentation/cameras/CameraProfileManager.h"

// On a client: through which camera the match is seen. As soon as the player has eyes, through these.
class CameraPolicy final : public GameModePolicy
{
public:
	explicit CameraPolicy(engine::Component& outOwner);
	void Release() override;

	void SetToSpectatorCamera();
	void SetToPlayerCamera();
	void SetToObjectiveCamera();

private:
	using CameraType = CameraProfileManagerBase::CameraType;

	void OnCameraRegistered(CameraType inType, engine::Camera* inCamera);
};
