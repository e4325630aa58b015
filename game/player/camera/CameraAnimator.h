#pragma once

#include "game/player/viewmodel/WeaponAnimatorBase.h"

namespace engine
{
class Camera;
class CharacterController;
} // namespace engine

// Animates the first-person camera, and takes its field of view (FOV) from the animation: it narrows as the player
// aims.
class CameraAnimator final : public AnimatorBase
{
public:
	using Progress = ReactionDefs::AnimatorStateProgress;
	using FiledOfView = WeaponAnimatorBase::FiledOfView;

	// Began when the player starts to aim, Ended when the player stops. Each is raised twice.
	engine::Event<Progress> OnAimStateChanged;

	void SetWantAim(bool inWants) { SetParameter(PlayerAnimationDefs::ParametersID::ID_AIM, inWants); }
	void SetWantRun(bool inWants) { SetParameter(PlayerAnimationDefs::ParametersID::ID_RUN, inWants); }
	void SetWantShoot(bool inWants) { SetParameter(PlayerAnimationDefs::ParametersID::ID_SHOOT, inWants); }
	void SetWantCrouch(bool inWants) { SetParameter(PlayerAnimationDefs::ParametersID::ID_CROUCH, inWants); }
	void SetIsDeath(bool inIsDead) { SetParameter(PlayerAnimationDefs::ParametersID::ID_DEATH, inIsDead); }
	void SetMeleeSmall(int inType)
	{
		SetParameter(PlayerAnimationDefs::ParametersID::ID_MELEE_ATTACK_SMALL_WEAPON, inType);
	}
	void SetMeleeBig(int inType)
	{
		SetParameter(PlayerAnimationDefs::ParametersID::ID_MELEE_ATTACK_BIG_WEAPON, inType);
	}

	// While another animator controller is in use, the value is only stored.
	void SetShootHandling(float inValue);
	void SetAimHandling(float inValue);
	void SetSteadyAim(float inValue);
	void SetWeaponID(WeaponDefs::WeaponID inWeapon);

	const FiledOfView& FieldOfViewScene() const { return m_FieldOfViewScene; }
	void SetFieldOfViewScene(const FiledOfView& inFieldOfView) { m_FieldOfViewScene = inFieldOfView; }
	void SetCurrentWeaponAnimator(WeaponAnimatorBase* inAnimator) { m_CurrentWeaponAnimator = inAnimator; }
	void SetGlobalCameraFOVMultiplier(float inMultiplier) { m_GlobalCameraFOVMultiplier = inMultiplier; }

	void ResetAnimator();
	void RestoreAnimatorValues() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleLateUpdate() override;

	// --- Not called yet ---
	WeaponAnimatorBase* CurrentWeaponAnimator() const { return m_CurrentWeaponAnimator.Get(); }
	void SetSceneCameraFOVMultiplier(float inMultiplier) { m_SceneCameraFOVMultiplier = inMultiplier; }
	void FireEventAim(Progress inProgress, bool inToAim);

protected:
	AnimatorCallbacks GetAnimatorCallbackConfiguration() override;

private:
	struct AnimatorStateSave
	{
		float m_ShootHandling = 1.0f;
		float m_AimHandling = 1.0f;
		float m_SteadyAim = 1.0f;
		int m_AimCategory = 0;
	};

	void UpdateFieldOfView();
	void UpdateNearPlane();
	void UpdateMovement();

	FiledOfView m_FieldOfViewScene; // of the rig until something is in the hands
	engine::Ref<WeaponAnimatorBase> m_CurrentWeaponAnimator;
	AnimatorStateSave m_AnimatorStateSave;
	engine::Ref<engine::CharacterController> m_CharacterController;
	engine::Ref<engine::Camera> m_CameraScene;
	float m_NearPlane = 0.0f; // metres, in open space
	float m_SceneCameraFOVMultiplier = 1.0f;
	float m_GlobalCameraFOVMultiplier = 1.0f;
};
