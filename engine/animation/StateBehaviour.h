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

// What a layer of an animator plays.
struct AnimatorStateInfo
{
	int FullPathHash = 0;        // of "Layer.SubTree.State"; 0 for none
	int NameHash = 0;            // of "State"
	float NormalizedTime = 0.0f; // passes since the state began: 1.5 is the middle of the second
	float Length = 0.0f;         // seconds of one pass, at the state's own speed
	bool IsLooping = false;
};

// A script on a state of an animator's machine; every animator has copies of its own. A class registers itself in its
// source file and lists what controller files may fill in, as records do:
//
//     const engine::StateBehaviourRegistration<ReloadTreeEvents> REGISTRATION("ReloadTreeEvents");
//     static void Describe(engine::RecordDescription<ReloadTreeEvents>& outRecord);
class StateBehaviour : public Trackable
{
public:
	// The first frame in which the state plays, be it as the target of a transition.
	virtual void HandleStateEntered(Animator&, const AnimatorStateInfo&, int /*inLayer*/) {}
	// Every further frame.
	virtual void HandleStateUpdated(Animator&, const AnimatorStateInfo&, int /*inLayer*/) {}
	// When the transition away from it has ended.
	virtual void HandleStateLeft(Animator&, const AnimatorStateInfo&, int /*inLayer*/) {}
};

namespace details
{
// A behaviour as a controller file describes it.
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
