#pragma once

#include "game/characters/animation/AnimatorBase.h"
#include "game/defs/characters/PlayerAnimationDefs.h"

#include <array>

namespace engine
{
class AnimatorController;
template <class Record>
class RecordDescription;
} // namespace engine

class PlayerGameData;

// Animates one first-person weapon and the hands that hold it, which share all parameters. Raises events when the
// weapon is fired, reloaded or put away; shots begin with its animation.
class WeaponAnimatorBase : public AnimatorBase
{
public:
	using Progress = ReactionDefs::AnimatorStateProgress;
	using MeleeBigType = PlayerAnimationDefs::MeleeBigType;
	using MeleeSmallType = PlayerAnimationDefs::MeleeSmallType;

	static constexpr float Z_COMPRESS_DEFAULT = 0.85f;

	enum class ShootType
	{
		Standart = 0,
		Alternative1 = 1,
		Alternative2 = 2
	};

	enum class HandAnimatorType
	{
		Regular = 0,
		Ability = 1
	};

	// Vertical, in degrees.
	struct FiledOfView
	{
		float m_CameraFOVNormal = 75.0f;
		float m_CameraFOVAim = 40.0f;

		static void Describe(engine::RecordDescription<FiledOfView>& outRecord);
	};

	engine::Event<Progress, ShootType> OnShootStateChanged;
	engine::Event<Progress> OnReloadStateChanged;
	engine::Event<Progress> OnHolsterStateChanged;
	engine::Event<Progress> OnAbilityusedStateChanged;
	engine::Event<Progress, MeleeBigType> OnBigMeleeStateChanged;
	engine::Event<Progress, MeleeSmallType> OnSmallMeleeStateChanged;

	// --- Requests: ignored while another animator controller is in use, and right after a hand animation ---
	bool CanAct() const; // whether they are accepted now
	void SetWantAttack(bool inWants);
	void SetWantAim(bool inWants);
	void SetWantRun(bool inWants);
	void SetHolsterWeapon(bool inIsPutAway);

	// --- Parameters: ignored only while another animator controller is in use ---
	void SetWeaponHandling(float inSpeed);
	void SetHolsterSpeed(float inSpeed)
	{
		SetOwnParameter(PlayerAnimationDefs::ParametersID::ID_HOLSTER_SPEED, inSpeed);
	}
	void SetWeaponTiltUD(float inTilt) { SetOwnParameter(PlayerAnimationDefs::ParametersID::ID_SPEED, inTilt); }
	void SetWeaponTiltLR(float inTilt) { SetOwnParameter(PlayerAnimationDefs::ParametersID::ID_DIRECTION, inTilt); }
	void SetLocomotion(bool inIsMoving)
	{
		SetOwnParameter(PlayerAnimationDefs::ParametersID::ID_LOCOMOTION, inIsMoving);
	}
	void SetDeath(bool inIsDead) { SetOwnParameter(PlayerAnimationDefs::ParametersID::ID_DEATH, inIsDead); }
	void SetTurn(int inDirection); // -1 to the left, 1 to the right

	// Cancels all other requests, and blocks new ones for a second.
	void SetHandAnimation(int inAnimation);

	// Factor of the weapon's scope for the field of view.
	float AimMultiplier() const { return m_AimMultiplier; }
	void SetAimMultiplier(float inMultiplier) { m_AimMultiplier = inMultiplier; }
	const FiledOfView& FieldOfViewScene() const { return m_FiledOfViewScene; }
	void ApplyValuesFromAnimatorToCamera(float inSceneFOV, float inWeaponFOVNormalized);

	// --- Hands ---
	void SetHandsAnimator(engine::Animator* inAnimator, HandAnimatorType inType);
	void EnableAnimator(HandAnimatorType inType);
	void DisableAllAnimators();
	void SetAnimatorsSpeed(float inSpeed);

	virtual void ResetAnimator();

	void SetParameter(int inId, float inValue) override;
	void SetParameter(int inId, int inValue) override;
	void SetParameter(int inId, bool inValue) override;

	// --- Called by clips ---
	void OnShootBegin() { FireOnShootStateChangedEvent(Progress::Began, ShootType::Standart); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	// --- Not called yet ---
	// Renders the weapon with the field of view of the scene.
	void SetUseSceneFOV(bool inUses);

protected:
	virtual void HandleWantAttack(bool inWants) = 0;
	virtual void HandleWantAim(bool inWants) = 0;
	virtual void HandleWeaponHandling(float inSpeed) = 0;

	AnimatorCallbacks GetAnimatorCallbackConfiguration() override;

	// Ignores a second beginning that follows shortly after the first.
	void FireOnShootStateChangedEvent(Progress inProgress, ShootType inType);
	void FireOnReloadStateChangedEvent(Progress inProgress);

	PlayerGameData* GetPlayerGameData() const { return m_PlayerGameData.Get(); }

	float m_ActualReloadSpeed = 1.0f;

	// --- Not called yet ---
	void FireOnBigMeleeStateChangedEvent(Progress inProgress, MeleeBigType inType);
	void FireOnSmallMeleeStateChangedEvent(Progress inProgress, MeleeSmallType inType);

private:
	template <class Value>
	void SetOwnParameter(int inId, Value inValue)
	{
		if (IsUsedOriginalAnimator())
		{
			SetParameter(inId, inValue);
		}
	}
	engine::Animator* CurrentHands() const;

	bool m_CanHolster = true;
	bool m_HasAbilityAnimationTrees = true;
	bool m_HasTwoAbilityAnimationTrees = false;
	std::shared_ptr<engine::AnimatorController> m_HandsRuntimeAnimatorController;
	FiledOfView m_FiledOfViewScene;
	FiledOfView m_FiledOfViewWeapon;
	bool m_UseSceneFOV = false;

	engine::Ref<PlayerGameData> m_PlayerGameData;
	std::array<engine::Ref<engine::Animator>, 2> m_HandsAnimators; // indexed by their type
	HandAnimatorType m_CurrentHandAnimator = HandAnimatorType::Regular;
	float m_AimMultiplier = 1.0f;
	double m_NextShootEventTimeStamp = 0.0;
	double m_BlockActionsTimeStamp = 0.0;
};
