#pragma once

#include "game/match/policies/GameModePolicy.h"
#include "game/presentation/cameras/CameraProfileManager.h"

// On a client: selects the active camera. Switches to the player's camera as soon as there is one.
class CameraPolicy final : public GameModePolicy
{
public:
	explicit CameraPolicy(engine::Component& outOwner);

	void SetToSpectatorCamera();
	void SetToPlayerCamera();
	void SetToObjectiveCamera();

private:
	using CameraType = CameraProfileManagerBase::CameraType;

	void OnCameraRegistered(CameraType inType, engine::Camera* inCamera);
};
