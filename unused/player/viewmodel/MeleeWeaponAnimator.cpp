/*
 * Turns attack and aim input into a swing parameter for the animator, and the animator's states
 * back into events that name the kind of big swing. An ordinary attack goes left or right, while
 * holding the aim button selects a swing from above and shuts out ordinary attacks. The weapon's
 * swing type decides which kind is reported for each direction.
 */
#include "unused/player/viewmodel/MeleeWeaponAnimator.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "game/input/actions/InputManager.h"

#include <iterator>
#include <stdexcept>

using InputSystem::InputManager;
using Settings::ActionControlType;
namespace ParametersID = PlayerAnimationDefs::ParametersID;
namespace StatesID = PlayerAnimationDefs::StatesID;

namespace
{

const engine::Registration<MeleeWeaponAnimator> MELEE_ANIMATOR_REGISTRATION("MeleeWeaponAnimator");

} // namespace

void MeleeWeaponAnimator::Describe(engine::TypeDescription& outType)
{
	WeaponAnimatorBase::Describe(outType);
	outType.Field("m_SwingType", &MeleeWeaponAnimator::m_SwingType);
	outType.Operation("OnAttackBegan", &MeleeWeaponAnimator::OnAttackBegan);
	outType.Operation("OnAttackEnded", &MeleeWeaponAnimator::OnAttackEnded);
	outType.Operation("OnAttackA1Began", &MeleeWeaponAnimator::OnAttackA1Began);
	outType.Operation("OnAttackA1Ended", &MeleeWeaponAnimator::OnAttackA1Ended);
	outType.Operation("OnAttackA2Began", &MeleeWeaponAnimator::OnAttackA2Began);
	outType.Operation("OnAttackA2Ended", &MeleeWeaponAnimator::OnAttackA2Ended);
}

void MeleeWeaponAnimator::HandleEnabled()
{
	WeaponAnimatorBase::HandleEnabled();
	// Left over from an earlier use, true would block HandleWantAttack until the next release of
	// the aim button.
	m_IsChoppingFromUp = false;
	InputManager::ListenToButton(this, ActionControlType::Aim, &MeleeWeaponAnimator::HandleAimButton);
}

AnimatorCallbacks MeleeWeaponAnimator::GetAnimatorCallbackConfiguration()
{
	AnimatorCallbacks callbacks = WeaponAnimatorBase::GetAnimatorCallbackConfiguration();
	const auto addSide = [&](int inState, Direction inDirection) {
		// Captures the direction by value, as the callback outlives this method.
		callbacks.Add(inState, [this, inDirection](Progress inProgress) {
			FireOnBigMeleeStateChangedEvent(inProgress, TypeOf(inDirection));
		});
	};
	addSide(StatesID::ID_MELEE_BIG_LEFT, Direction::Left);
	addSide(StatesID::ID_MELEE_BIG_RIGHT, Direction::Right);
	// A swing from above has one state for its beginning and one for its end.
	const auto addFromUp = [&](int inState, Progress inReported) {
		callbacks.Add(inState, [this, inReported](Progress inProgress) {
			// Just the entry into a state counts; entering the second one is reported as the end
			// of the swing.
			if (inProgress == Progress::Began)
			{
				FireOnBigMeleeStateChangedEvent(inReported, TypeOf(Direction::Up));
			}
		});
	};
	addFromUp(StatesID::ID_MELEE_BIG_UP_STARTED, Progress::Began);
	addFromUp(StatesID::ID_MELEE_BIG_UP_ENDED, Progress::Ended);
	return callbacks;
}

WeaponAnimatorBase::MeleeBigType MeleeWeaponAnimator::TypeOf(Direction inDirection) const
{
	static constexpr MeleeBigType FROM_UP[] = {MeleeBigType::UpKatana, MeleeBigType::UpPickaxe, MeleeBigType::UpKnife,
	                                           MeleeBigType::UpBoxer};
	const int swing = static_cast<int>(m_SwingType);
	// Swing types count from 1 to 4: 2 gives UpPickaxe from above, while 0 or 5 throws.
	if (swing < 1 || swing > static_cast<int>(std::size(FROM_UP)))
	{
		throw std::out_of_range("Invalid Swing Type: " + std::to_string(swing));
	}
	switch (inDirection)
	{
	case Direction::Up:
		return FROM_UP[swing - 1];
	case Direction::Right:
		// The values of MeleeBigType have to match these products: swing type 3 to the right is
		// three times the value of MeleeSwing::Right.
		return static_cast<MeleeBigType>(swing * static_cast<int>(MeleeSwing::Right));
	case Direction::Left:
		break;
	}
	return static_cast<MeleeBigType>(swing * static_cast<int>(MeleeSwing::Left));
}

void MeleeWeaponAnimator::SetSwing(MeleeSwing inSwing)
{
	SetParameter(ParametersID::ID_MELEE_ATTACK_BIG_WEAPON, static_cast<int>(inSwing));
}

void MeleeWeaponAnimator::HandleWantAttack(bool inWants)
{
	// An attack press or release would overwrite the centre swing that the aim button has set.
	if (m_IsChoppingFromUp)
	{
		return;
	}
	InputManager* input = InputManager::Instance();
	const float side = input != nullptr ? input->GetMoveAxisInfo().m_AxisHorizontal.m_ActualValue : 0.0f;
	// A sideways input of -0.3 swings left and 0.3 right; at 0, or with no input manager, chance
	// decides evenly.
	const bool isLeft = side < 0.0f || (side == 0.0f && engine::Random::Value() < 0.5f);
	const MeleeSwing swing = isLeft ? MeleeSwing::Left : MeleeSwing::Right;
	SetSwing(inWants ? swing : MeleeSwing::None);
}

void MeleeWeaponAnimator::HandleWeaponHandling(float inSpeed)
{
	SetParameter(ParametersID::ID_MELEE_HANDLING, inSpeed);
}

void MeleeWeaponAnimator::HandleAimButton(const InputSystem::InputDefs::ButtonStateInfo& inState)
{
	m_IsChoppingFromUp = inState.m_Phase != engine::TouchPhase::Ended;
	SetSwing(m_IsChoppingFromUp ? MeleeSwing::Center : MeleeSwing::None);
}
