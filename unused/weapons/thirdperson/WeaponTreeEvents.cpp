/*
 * Turns animator states into reload and shoot events. Entering and leaving are handled by the base
 * class, and the shoot variant also watches the playback time, to report a new entry when a
 * looping state starts over.
 */
#include "unused/weapons/thirdperson/WeaponTreeEvents.h"

#include "engine/core/Fields.h"

#include <cmath>

namespace
{
const engine::StateBehaviourRegistration<ReloadTreeEvents> RELOAD_TREE_EVENTS_REGISTRATION("ReloadTreeEvents");
const engine::StateBehaviourRegistration<ShootTreeEvents> SHOOT_TREE_EVENTS_REGISTRATION("ShootTreeEvents");
} // namespace

void ReloadTreeEvents::Describe(engine::RecordDescription<ReloadTreeEvents>& outRecord)
{
	outRecord.Field("m_EventType", &ReloadTreeEvents::m_EventType);
}

void ShootTreeEvents::HandleStateEntered(engine::Animator& inAnimator, const engine::AnimatorStateInfo& inState,
                                         int inLayer)
{
	m_LastTime = 0.0f;
	AnimatorEventsHandler::HandleStateEntered(inAnimator, inState, inLayer);
}

void ShootTreeEvents::HandleStateUpdated(engine::Animator& inAnimator, const engine::AnimatorStateInfo& inState,
                                         int inLayer)
{
	if (m_EventType != EventType::ShootBegin)
	{
		return;
	}
	// The whole part counts finished loops, so the fraction is the position within the current
	// one.
	const float time = std::fmod(inState.NormalizedTime, 1.0f);
	// The position falls when a loop restarts: 0.95 followed by 1.02 compares 0.02 with 0.95 and
	// reports an entry. Calling the base method leaves m_LastTime alone.
	if (time < m_LastTime)
	{
		AnimatorEventsHandler::HandleStateEntered(inAnimator, inState, inLayer);
	}
	m_LastTime = time;
}

void ShootTreeEvents::HandleStateLeft(engine::Animator& inAnimator, const engine::AnimatorStateInfo& inState,
                                      int inLayer)
{
	m_LastTime = std::numeric_limits<float>::max();
	AnimatorEventsHandler::HandleStateLeft(inAnimator, inState, inLayer);
}

void ShootTreeEvents::Describe(engine::RecordDescription<ShootTreeEvents>& outRecord)
{
	outRecord.Field("m_EventType", &ShootTreeEvents::m_EventType);
}
