#include "game/player/viewmodel/WeaponAnimatorBase.h"

#include "engine/animation/AnimatorController.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "game/characters/records/PlayerGameData.h"

namespace ParametersID = PlayerAnimationDefs::ParametersID;
namespace StatesID = PlayerAnimationDefs::StatesID;

namespace
{

constexpr double SECONDS_BETWEEN_SHOTS = 0.1;
constexpr double HAND_ANIMATION_SECONDS = 1.0;

constexpr int ABILITY_STATES[] = {StatesID::ID_HAND_ANIMATION1, StatesID::ID_HAND_ANIMATION2,
                                  StatesID::ID_HAND_ANIMATION3, StatesID::ID_HAND_ANIMATION4,
                                  StatesID::ID_HAND_ANIMATION5, StatesID::ID_HAND_ANIMATION6};
constexpr int SECOND_ABILITY_STATES[] = {StatesID::ID_HAND_ANIMATION1_0, StatesID::ID_HAND_ANIMATION2_0,
                                         StatesID::ID_HAND_ANIMATION3_0, StatesID::ID_HAND_ANIMATION4_0,
                                         StatesID::ID_HAND_ANIMATION5_0, StatesID::ID_HAND_ANIMATION6_0};

} // namespace

void WeaponAnimatorBase::FiledOfView::Describe(engine::RecordDescription<FiledOfView>& outRecord)
{
	outRecord.Field("m_CameraFOVNormal", &FiledOfView::m_CameraFOVNormal);
	outRecord.Field("m_CameraFOVAim", &FiledOfView::m_CameraFOVAim);
}

void WeaponAnimatorBase::Describe(engine::TypeDescription& outType)
{
	AnimatorBase::Describe(outType);
	outType.Field("m_CanHolster", &WeaponAnimatorBase::m_CanHolster);
	outType.Field("m_HasAbilityAnimationTrees", &WeaponAnimatorBase::m_HasAbilityAnimationTrees);
	outType.Field("m_HasTwoAbilityAnimationTrees", &WeaponAnimatorBase::m_HasTwoAbilityAnimationTrees);
	outType.Field("m_HandsRuntimeAnimatorController", &WeaponAnimatorBase::m_HandsRuntimeAnimatorController);
	outType.Field("m_FiledOfViewScene", &WeaponAnimatorBase::m_FiledOfViewScene);
	outType.Field("m_FiledOfViewWeapon", &WeaponAnimatorBase::m_FiledOfViewWeapon);
	outType.Field("m_UseSceneFOV", &WeaponAnimatorBase::m_UseSceneFOV);
	outType.Operation("OnShootBegin", &WeaponAnimatorBase::OnShootBegin);
}

// --- Creation and destruction ---

void WeaponAnimatorBase::HandleCreated()
{
	AnimatorBase::HandleCreated();
	m_PlayerGameData = GetComponentInParents<PlayerGameData>();
	if (m_PlayerGameData)
	{
		m_PlayerGameData->SetWeaponCameraZCompress(Z_COMPRESS_DEFAULT);
	}
}

void WeaponAnimatorBase::HandleEnabled()
{
	AnimatorBase::HandleEnabled();
	EnableAnimator(m_CurrentHandAnimator);
	ResetAnimator();
}

void WeaponAnimatorBase::HandleDisabled()
{
	if (m_PlayerGameData)
	{
		m_PlayerGameData->SetWeaponCameraZCompress(Z_COMPRESS_DEFAULT);
	}
	DisableAllAnimators();
}

void WeaponAnimatorBase::ResetAnimator()
{
	SetWantAim(false);
	SetWantRun(false);
	SetWantAttack(false);
	SetDeath(false);
}

// --- Requests ---

bool WeaponAnimatorBase::CanAct() const
{
	return IsUsedOriginalAnimator() && engine::Time::Now() >= m_BlockActionsTimeStamp;
}

void WeaponAnimatorBase::SetWantAttack(bool inWants)
{
	if (CanAct())
	{
		HandleWantAttack(inWants);
	}
}

void WeaponAnimatorBase::SetWantAim(bool inWants)
{
	if (CanAct())
	{
		HandleWantAim(inWants);
	}
}

void WeaponAnimatorBase::SetWantRun(bool inWants)
{
	if (CanAct())
	{
		SetParameter(ParametersID::ID_RUN, inWants);
	}
}

void WeaponAnimatorBase::SetHolsterWeapon(bool inIsPutAway)
{
	// Even during a hand animation. Otherwise the weapon would vanish in a frame when the player selects another one.
	if (IsUsedOriginalAnimator())
	{
		SetParameter(ParametersID::ID_HOLSTER, inIsPutAway);
	}
}

void WeaponAnimatorBase::SetWeaponHandling(float inSpeed)
{
	if (IsUsedOriginalAnimator())
	{
		HandleWeaponHandling(inSpeed);
	}
}

void WeaponAnimatorBase::SetTurn(int inDirection)
{
	SetOwnParameter(engine::AnimationHash("Turn"), inDirection);
}

void WeaponAnimatorBase::SetHandAnimation(int inAnimation)
{
	SetParameter(ParametersID::ID_HAND_ANIMATION, inAnimation);
	SetWantAttack(false);
	SetWantAim(false);
	SetWantRun(false);
	m_BlockActionsTimeStamp = engine::Time::Now() + HAND_ANIMATION_SECONDS;
}

void WeaponAnimatorBase::SetUseSceneFOV(bool inUses)
{
	m_UseSceneFOV = inUses;
	m_PlayerGameData->SetWeaponCameraZCompress(inUses ? 1.0f : Z_COMPRESS_DEFAULT);
}

void WeaponAnimatorBase::ApplyValuesFromAnimatorToCamera(float inSceneFOV, float inWeaponFOVNormalized)
{
	if (m_UseSceneFOV)
	{
		m_PlayerGameData->SetWeaponCameraFOVMultiplier(1.0f);
		return;
	}
	const float weaponFOV =
	    engine::Lerp(m_FiledOfViewWeapon.m_CameraFOVNormal, m_FiledOfViewWeapon.m_CameraFOVAim, inWeaponFOVNormalized);
	m_PlayerGameData->SetWeaponCameraFOV(weaponFOV);
	m_PlayerGameData->SetWeaponCameraFOVMultiplier(inSceneFOV / weaponFOV);
}

// --- Hands ---

engine::Animator* WeaponAnimatorBase::CurrentHands() const
{
	return m_HandsAnimators[static_cast<std::size_t>(m_CurrentHandAnimator)].Get();
}

void WeaponAnimatorBase::SetHandsAnimator(engine::Animator* inAnimator, HandAnimatorType inType)
{
	m_HandsAnimators[static_cast<std::size_t>(inType)] = inAnimator;
}

void WeaponAnimatorBase::EnableAnimator(HandAnimatorType inType)
{
	for (std::size_t i = 0; i < m_HandsAnimators.size(); ++i)
	{
		if (engine::Animator* hands = m_HandsAnimators[i].Get())
		{
			if (Holder().IsActive())
			{
				hands->SetController(m_HandsRuntimeAnimatorController);
			}
			hands->SetEnabled(i == static_cast<std::size_t>(inType));
		}
	}
	m_CurrentHandAnimator = inType;
}

void WeaponAnimatorBase::DisableAllAnimators()
{
	for (const engine::Ref<engine::Animator>& hands : m_HandsAnimators)
	{
		if (hands)
		{
			hands->SetController(nullptr);
			hands->SetEnabled(false);
		}
	}
	m_CurrentHandAnimator = HandAnimatorType::Regular;
}

void WeaponAnimatorBase::SetAnimatorsSpeed(float inSpeed)
{
	if (engine::Animator* own = Animator())
	{
		own->SetSpeed(inSpeed);
	}
	for (const engine::Ref<engine::Animator>& hands : m_HandsAnimators)
	{
		if (hands)
		{
			hands->SetSpeed(inSpeed);
		}
	}
}

void WeaponAnimatorBase::SetParameter(int inId, float inValue)
{
	AnimatorBase::SetParameter(inId, inValue);
	if (engine::Animator* hands = CurrentHands())
	{
		hands->SetFloat(inId, inValue);
	}
}

void WeaponAnimatorBase::SetParameter(int inId, int inValue)
{
	AnimatorBase::SetParameter(inId, inValue);
	if (engine::Animator* hands = CurrentHands())
	{
		hands->SetInteger(inId, inValue);
	}
}

void WeaponAnimatorBase::SetParameter(int inId, bool inValue)
{
	AnimatorBase::SetParameter(inId, inValue);
	if (engine::Animator* hands = CurrentHands())
	{
		hands->SetBool(inId, inValue);
	}
}

// --- States ---

AnimatorCallbacks WeaponAnimatorBase::GetAnimatorCallbackConfiguration()
{
	AnimatorCallbacks callbacks;
	if (m_CanHolster)
	{
		callbacks.Add(StatesID::ID_HOLSTER, [this](Progress inProgress) { OnHolsterStateChanged(inProgress); });
	}
	const auto addAbilities = [&](const auto& inStates) {
		for (const int state : inStates)
		{
			callbacks.Add(state, [this](Progress inProgress) { OnAbilityusedStateChanged(inProgress); });
		}
	};
	if (m_HasAbilityAnimationTrees)
	{
		addAbilities(ABILITY_STATES);
	}
	if (m_HasTwoAbilityAnimationTrees)
	{
		addAbilities(SECOND_ABILITY_STATES);
	}
	return callbacks;
}

void WeaponAnimatorBase::FireOnShootStateChangedEvent(Progress inProgress, ShootType inType)
{
	if (inProgress == Progress::Began)
	{
		if (engine::Time::Now() < m_NextShootEventTimeStamp)
		{
			return;
		}
		m_NextShootEventTimeStamp = engine::Time::Now() + SECONDS_BETWEEN_SHOTS;
	}
	else if (inProgress == Progress::Interrupted)
	{
		// The player has released the button. Otherwise an automatic gun would ignore a quick second press.
		m_NextShootEventTimeStamp = 0.0;
	}
	OnShootStateChanged(inProgress, inType);
}

void WeaponAnimatorBase::FireOnReloadStateChangedEvent(Progress inProgress)
{
	OnReloadStateChanged(inProgress);
	SetAnimatorsSpeed(inProgress == Progress::Began ? m_ActualReloadSpeed : 1.0f);
}

void WeaponAnimatorBase::FireOnBigMeleeStateChangedEvent(Progress inProgress, MeleeBigType inType)
{
	OnBigMeleeStateChanged(inProgress, inType);
}

void WeaponAnimatorBase::FireOnSmallMeleeStateChangedEvent(Progress inProgress, MeleeSmallType inType)
{
	OnSmallMeleeStateChanged(inProgress, inType);
}
