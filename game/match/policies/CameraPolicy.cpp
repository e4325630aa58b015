#include "game/match/policies/CameraPolicy.h"

namespace
{

void Activate(CameraProfileManagerBase::CameraType inType)
{
	if (CameraProfileManagerBase* cameras = CameraProfileManagerBase::Instance())
	{
		cameras->ActivateCamera(inType);
	}
}

} // namespace

CameraPolicy::CameraPolicy(engine::Component& outOwner) : GameModePolicy(outOwner)
{
	if (CameraProfileManagerBase* cameras = CameraProfileManagerBase::Instance())
	{
		cameras->OnCameraRegistered.Add(this, &CameraPolicy::OnCameraRegistered);
	}
}

void CameraPolicy::OnCameraRegistered(CameraType inType, engine::Camera*)
{
	if (inType == CameraType::Player)
	{
		SetToPlayerCamera();
	}
}

void CameraPolicy::SetToSpectatorCamera()
{
	Activate(CameraType::Environment);
}

void CameraPolicy::SetToPlayerCamera()
{
	Activate(CameraType::Player);
}

void CameraPolicy::SetToObjectiveCamera()
{
	Activate(CameraType::CutScene);
}
