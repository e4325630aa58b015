#pragma once

#include "engine/core/Trackable.h"

#include <functional>
#include <memory>
#include <string>

namespace engine
{

class Animator;
class ValueSource;
template <class Record>
class RecordDescription;

// State that a layer of an animator plays.
struct AnimatorStateInfo
{
	int FullPathHash = 0;        // hash of "Layer.SubTree.State"; 0 without a state
	int NameHash = 0;            // hash of "State"
	float NormalizedTime = 0.0f; // in cycles: 1.5 is halfway through the second
	float Length = 0.0f;         // seconds per cycle, at the state's speed
	bool IsLooping = false;
};

// Script attached to an animator state; every animator has its own instances. A class registers itself in its source
// file and describes the fields that controller files can set, as records do:
//
//     const engine::StateBehaviourRegistration<ReloadTreeEvents> REGISTRATION("ReloadTreeEvents");
//     static void Describe(engine::RecordDescription<ReloadTreeEvents>& outRecord);
class StateBehaviour : public Trackable
{
public:
	// The first frame of the state, even if it is still the target of a transition.
	virtual void HandleStateEntered(Animator&, const AnimatorStateInfo&, int /*inLayer*/) {}
	// Every further frame.
	virtual void HandleStateUpdated(Animator&, const AnimatorStateInfo&, int /*inLayer*/) {}
	// When the transition to the next state has ended, or when `Animator::Play` leaves the state.
	virtual void HandleStateLeft(Animator&, const AnimatorStateInfo&, int /*inLayer*/) {}
};

namespace details
{
// Factory for a state behaviour with the fields from its controller file.
struct BehaviourPlan
{
	std::function<std::unique_ptr<StateBehaviour>()> Make;
};
void ReadValue(const ValueSource& inSource, BehaviourPlan& outPlan);

void RegisterBehaviour(std::string inName, std::function<BehaviourPlan(const ValueSource&)> inRead);
} // namespace details

template <class T>
class StateBehaviourRegistration
{
public:
	explicit StateBehaviourRegistration(std::string inName)
	{
		details::RegisterBehaviour(std::move(inName), [](const ValueSource& inSource) {
			T filled;
			if constexpr (requires(RecordDescription<T> & outRecord) { T::Describe(outRecord); })
			{
				ReadValue(inSource, filled);
			}
			return details::BehaviourPlan{[filled] { return std::make_unique<T>(filled); }};
		});
	}
};

} // namespace engine
