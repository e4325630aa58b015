#pragma once

#include "unused/characters/animation/AnimatorEventsHandler.h"

#include <limits>

enum class ReloadTreeEventType
{
	Reload,
	ReloadIn,
	ReloadOut
};

// Reports the animator states in which a weapon is reloaded.
class ReloadTreeEvents final : public AnimatorEventsHandler<ReloadTreeEventType>
{
public:
	using EventType = ReloadTreeEventType;

	EventType GetEventType() const override { return m_EventType; }

	static void Describe(engine::RecordDescription<ReloadTreeEvents>& outRecord);
};

enum class ShootTreeEventType
{
	ShootBegin,
	ShootEnd,
	Shooting,
	ShootingPossible
};

// Reports the animator states in which a weapon fires. A looping state counts as entered again with each loop. Listen
// to the untyped events: the typed ones always report the beginning.
class ShootTreeEvents final : public AnimatorEventsHandler<ShootTreeEventType>
{
public:
	using EventType = ShootTreeEventType;

	void HandleStateEntered(engine::Animator& inAnimator, const engine::AnimatorStateInfo& inState,
	                        int inLayer) override;
	void HandleStateUpdated(engine::Animator& inAnimator, const engine::AnimatorStateInfo& inState,
	                        int inLayer) override;
	void HandleStateLeft(engine::Animator& inAnimator, const engine::AnimatorStateInfo& inState, int inLayer) override;

	static void Describe(engine::RecordDescription<ShootTreeEvents>& outRecord);

private:
	float m_LastTime = std::numeric_limits<float>::max();
};
