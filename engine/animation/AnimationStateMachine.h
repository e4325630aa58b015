#pragma once

#include "engine/animation/AnimatorController.h"

#include <array>
#include <optional>
#include <unordered_map>
#include <utility>

namespace engine
{

// Layered animation state machine: the current states, transitions (cross-fades) and parameters of one animator. It
// knows no scene object; events and state callbacks of a step are queued in `Notices` for the animator.
class AnimationStateMachine
{
public:
	enum class CallbackKind
	{
		Event,
		Entered,
		Updated,
		Left
	};
	struct PendingCallback
	{
		CallbackKind Kind = CallbackKind::Event;
		const ClipEvent* Event = nullptr;
		int Behaviour = 0;
		int Layer = 0;
		AnimatorStateInfo State;
	};

	// A state that plays.
	struct Playing
	{
		int State = -1;
		double Time = 0.0; // in cycles of the state
		double PreviousTime = 0.0;
		bool IsNew = false; // not updated by any step yet
	};
	struct Layer
	{
		Playing Current;
		Playing Next; // target of a running transition
		const AnimatorTransition* Transition = nullptr;
		float TransitionTime = 0.0f;
		float Weight = 1.0f;
		// After an `Ahead` transition: seconds since the next state was due; negative until then.
		std::optional<double> Late;

		// Progress of the running transition, 0 to 1.
		float Progress() const;
	};

	explicit AnimationStateMachine(std::shared_ptr<AnimatorController> inController);

	// Returns to the entry states and to the parameters' default values.
	void Restart();
	void Step(float inSeconds);
	void Play(int inState, float inNormalizedTime);

	const AnimatorController& Controller() const { return *m_Controller; }
	double Parameter(int inHash) const;
	void SetParameter(int inHash, double inValue);
	std::vector<Layer>& Layers() { return m_Layers; }
	const std::vector<Layer>& Layers() const { return m_Layers; }
	AnimatorStateInfo Describe(int inLayer, const Playing& inPlaying) const;

	// Blend weights of the state's clips; they add up to 1.
	using Weights = std::array<float, AnimatorState::MAX_MOTIONS>;
	const Weights& BlendWeights(const AnimatorState& inState) const;
	// Root motion of the lowest layer in the last step.
	BonePose RootMotion() const;

	std::vector<PendingCallback> Notices;
	std::vector<std::unique_ptr<StateBehaviour>> Behaviours;

private:
	// Cached blend weights of a state. They are read several times a frame, and the blend parameters rarely change.
	struct Blend
	{
		std::pair<float, float> Place;
		Weights Shares{};
	};

	const AnimatorState& StateOf(int inLayer, const Playing& inPlaying) const;
	float CycleDuration(const AnimatorState& inState) const;
	const AnimatorMotion& MainMotion(const AnimatorState& inState) const;

	void StepLayer(int inLayer, float inSeconds);
	void Advance(int inLayer, Playing& outPlaying, float inSeconds);
	void Notify(int inLayer, const Playing& inPlaying, CallbackKind inKind);
	void EndTransition(int inLayer);
	bool TryTransitions(int inLayer, const Playing& inFrom, float inSeconds, double inLead);
	bool IsDue(const AnimatorTransition& inTransition, const AnimatorState& inState, const Playing& inPlaying,
	           float inSeconds) const;
	void DriveParameters();
	void AddRootMotion(const Playing& inPlaying, float inWeight, BonePose& ioMotion) const;

	std::shared_ptr<AnimatorController> m_Controller;
	std::vector<double> m_Values;
	mutable std::unordered_map<const AnimatorState*, Blend> m_Blends;
	std::vector<Layer> m_Layers;
	std::vector<const ClipEvent*> m_PassedEvents;
};

} // namespace engine
