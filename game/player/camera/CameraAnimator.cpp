#include "game/player/camera/CameraAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"

#include <cmath>

namespace ParametersID = PlayerAnimationDefs::ParametersID;
namespace StatesID = PlayerAnimationDefs::StatesID;

namespace
{

const engine::Registration<CameraAnimator> CAMERA_ANIMATOR_REGISTRATION("CameraAnimator");

constexpr float STANDING_SPEED = 0.1f;

} // namespace

void CameraAnimator::Describe(engine::TypeDescription& outType)
{
	AnimatorBase::Describe(outType);
	outType.Field("m_FieldOfViewScene", &CameraAnimator::m_FieldOfViewScene);
}

AnimatorCallbacks CameraAnimator::GetAnimatorCallbackConfiguration()
{
	AnimatorCallbacks callbacks;
	callbacks.Add(StatesID::ID_TO_AIM_RIFLE, [this](Progress) { OnAimStateChanged(Progress::Began); });
	callbacks.Add(StatesID::ID_FROM_AIM_RIFLE, [this](Progress) { OnAimStateChanged(Progress::Ended); });
	return callbacks;
}

void CameraAnimator::HandleStarted()
{
	m_CharacterController = GetComponentInParents<engine::CharacterController>();
	const auto* player = GetComponentInParents<PlayerGameData>();
	m_CameraScene = player != nullptr ? player->SceneCamera() : nullptr;
	m_NearPlane = m_CameraScene ? m_CameraScene->NearPlane() : 0.0f;
}

void CameraAnimator::HandleEnabled()
{
	AnimatorBase::HandleEnabled();
	ResetAnimator();
}

void CameraAnimator::ResetAnimator()
{
	m_SceneCameraFOVMultiplier = 1.0f;
	SetWantAim(false);
	SetWantRun(false);
	SetWantShoot(false);
	SetMeleeBig(0);
	SetMeleeSmall(0);
	SetSteadyAim(1.0f);
}

void CameraAnimator::RestoreAnimatorValues()
{
	SetParameter(ParametersID::ID_SHOOT_HANDLING, m_AnimatorStateSave.m_ShootHandling);
	SetParameter(ParametersID::ID_AIM_HANDLING, m_AnimatorStateSave.m_AimHandling);
	SetParameter(ParametersID::ID_STEADY_AIM, m_AnimatorStateSave.m_SteadyAim);
	SetParameter(ParametersID::ID_WEAPON_TYPE, m_AnimatorStateSave.m_AimCategory);
}

void CameraAnimator::SetShootHandling(float inValue)
{
	m_AnimatorStateSave.m_ShootHandling = inValue;
	if (IsUsedOriginalAnimator())
	{
		SetParameter(ParametersID::ID_SHOOT_HANDLING, inValue);
	}
}

void CameraAnimator::SetAimHandling(float inValue)
{
	m_AnimatorStateSave.m_AimHandling = inValue;
	if (IsUsedOriginalAnimator())
	{
		SetParameter(ParametersID::ID_AIM_HANDLING, inValue);
	}
}

void CameraAnimator::SetSteadyAim(float inValue)
{
	m_AnimatorStateSave.m_SteadyAim = inValue;
	if (IsUsedOriginalAnimator())
	{
		SetParameter(ParametersID::ID_STEADY_AIM, inValue);
	}
}

void CameraAnimator::SetWeaponID(WeaponDefs::WeaponID inWeapon)
{
	m_AnimatorStateSave.m_AimCategory = static_cast<int>(PlayerAnimationDefs::GetAimCategory(inWeapon));
	if (IsUsedOriginalAnimator())
	{
		SetParameter(ParametersID::ID_WEAPON_TYPE, m_AnimatorStateSave.m_AimCategory);
	}
}

void CameraAnimator::FireEventAim(Progress, bool inToAim)
{
	OnAimStateChanged(inToAim ? Progress::Began : Progress::Ended);
}

void CameraAnimator::HandleLateUpdate()
{
	UpdateFieldOfView();
	if (m_CameraScene && !NetworkingUtilities::IsServer())
	{
		UpdateNearPlane();
	}
	if (IsUsedOriginalAnimator() && m_CharacterController)
	{
		UpdateMovement();
	}
}

void CameraAnimator::UpdateFieldOfView()
{
	const float aimed = Animator()->GetFloat(ParametersID::ID_CAMERA_SCENE_FOV);
	const float scope = m_CurrentWeaponAnimator ? m_CurrentWeaponAnimator->AimMultiplier() : 1.0f;
	const float fieldOfView =
	    ((1.0f - aimed) * m_FieldOfViewScene.m_CameraFOVNormal + scope * aimed * m_FieldOfViewScene.m_CameraFOVAim) *
	    m_SceneCameraFOVMultiplier * m_GlobalCameraFOVMultiplier;
	if (m_CameraScene)
	{
		m_CameraScene->SetFieldOfView(fieldOfView);
	}
	if (m_CurrentWeaponAnimator)
	{
		m_CurrentWeaponAnimator->ApplyValuesFromAnimatorToCamera(
		    fieldOfView, Animator()->GetFloat(ParametersID::ID_CAMERA_WEAPON_FOV));
	}
}

// A distant near plane keeps layered surfaces far away from flickering, but it would cut holes into pillars and beams
// that the player touches.
void CameraAnimator::UpdateNearPlane()
{
	constexpr float TOUCH_DISTANCE = 0.4f; // metres
	constexpr float CLOSE_NEAR_PLANE = 0.05f;
	constexpr int OBSTACLES = Physics::Obstacles | Physics::Bit(Physics::DynamicSmall) | Physics::Bit(Physics::Water);
	const bool isClose =
	    !engine::PhysicsWorld::OverlapSphere(m_CameraScene->Holder().Position(), TOUCH_DISTANCE, OBSTACLES).empty();
	m_CameraScene->SetNearPlane(isClose ? CLOSE_NEAR_PLANE : m_NearPlane);
}

void CameraAnimator::UpdateMovement()
{
	const engine::Vector3& velocity = m_CharacterController->Velocity();
	const float speed = Dot(velocity, m_CharacterController->Holder().Forward());
	const float direction = Dot(velocity, m_CharacterController->Holder().Right());
	SetParameter(ParametersID::ID_SPEED, speed);
	SetParameter(ParametersID::ID_DIRECTION, direction);
	SetParameter(ParametersID::ID_LOCOMOTION, std::abs(speed) > STANDING_SPEED || std::abs(direction) > STANDING_SPEED);
}
