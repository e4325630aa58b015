/*
 * Plays a short flinch when a human is shot and records the side for the fall at death. Damage
 * events lead through SideOf to the Flinch coroutine, while RecordHit only sets the parameter for
 * the fall.
 */
#include "game/characters/animation/HitAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

#include <cmath>

using DestructionDefs::DamageType;

namespace
{

const engine::Registration<HitAnimator> HIT_ANIMATOR_REGISTRATION("HitAnimator");

constexpr int LAST_HIT = engine::AnimationHash("Last_Hit"); // selects the direction of the fall
constexpr double FLINCH_SECONDS = 0.1;
// The cosine of 45 degrees, which splits the surroundings into quarters.
constexpr float MIN_SIDE_DOT = 0.70710677f;

} // namespace

void HitAnimator::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_HumanStatus", &HitAnimator::m_HumanStatus);
	outType.Field("m_Animator", &HitAnimator::m_Animator);
}

void HitAnimator::SetHumanStatus(engine::Ref<HumanStatus> inStatus)
{
	m_HumanStatus = std::move(inStatus);
}

void HitAnimator::HandleCreated()
{
	if (m_HumanStatus)
	{
		// Subscribes once, at creation, so a status that is set later would not be heard.
		m_HumanStatus->OnDamageReceived.Add(this, &HitAnimator::HandleDamageReceived);
	}
}

void HitAnimator::HandleDamageReceived(float, float, float, DamageType inType, const HitInfo* inHit, bool)
{
	const bool isShot =
	    inType == DamageType::ShotSmall || inType == DamageType::ShotMedium || inType == DamageType::ShotBig;
	if (isShot && inHit != nullptr && m_Animator && Holder().IsActive() &&
	    engine::Time::Now() >= m_timelock + HitAnimationDuration)
	{
		StartTask(Flinch(SideOf(inHit->m_Direction)));
	}
}

void HitAnimator::RecordHit(const engine::Vector3& inDirection)
{
	if (m_Animator)
	{
		m_Animator->SetInteger(LAST_HIT, static_cast<int>(SideOf(inDirection)));
	}
}

// Expects a direction of unit length. A bullet flying along the model's forward axis gives ahead =
// -1 and thus Back; a steep shot from above leaves both products small and counts as Front.
HitAnimator::Side HitAnimator::SideOf(const engine::Vector3& inDirection) const
{
	const engine::Vector3 toShooter = inDirection * -1.0f;
	const float ahead = engine::Dot(Holder().Forward(), toShooter);
	const float right = engine::Dot(Holder().Right(), toShooter);
	if (std::abs(right) > MIN_SIDE_DOT)
	{
		return right > 0.0f ? Side::Right : Side::Left;
	}
	return ahead < -MIN_SIDE_DOT ? Side::Back : Side::Front;
}

engine::Task HitAnimator::Flinch(Side inSide)
{
	const double now = engine::Time::Now();
	m_Animator->SetInteger(EnemyDefs::ParametersID::ID_TAKE_HIT, static_cast<int>(inSide));
	co_await engine::Seconds(FLINCH_SECONDS);
	// The animator may have gone during the wait.
	if (m_Animator)
	{
		m_Animator->SetInteger(EnemyDefs::ParametersID::ID_TAKE_HIT, static_cast<int>(Side::None));
	}
	// Stores the start of the flinch, not its end: one begun at 10.0 and over at 10.1 holds off
	// the next until 10.4.
	m_timelock = now;
}
