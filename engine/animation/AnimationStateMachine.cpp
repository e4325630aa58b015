/*
 * Plays an animator controller's states: each layer has a current state and, during a transition,
 * a next one that is blended in. A step advances the layers in order, ends or begins transitions,
 * and finally lets curves drive parameters. Enter, update, leave and clip events are queued in
 * `Notices` instead of being called here. State times are normalized, so 1.5 is the middle of the
 * second cycle. All layers share the parameter values, and a negative state index means that there
 * is no state.
 */
#include "engine/animation/AnimationStateMachine.h"

#include "engine/maths/Scalar.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine
{

namespace
{

// Frame times are rounded: times this close count as reached.
constexpr float MACHINE_TOLERANCE = 1e-4f;

bool Holds(const AnimatorCondition& inCondition, double inValue)
{
	switch (inCondition.Comparison)
	{
	case AnimatorCondition::Test::Is:
		return inValue == inCondition.Value;
	case AnimatorCondition::Test::IsNot:
		return inValue != inCondition.Value;
	case AnimatorCondition::Test::IsAbove:
		return inValue > inCondition.Value;
	case AnimatorCondition::Test::IsBelow:
		return inValue < inCondition.Value;
	}
	return false;
}

// Gradient band interpolation: linear between two clips; at a clip's own point, only that clip counts.
AnimationStateMachine::Weights ComputeBlendWeights(const std::vector<AnimatorMotion>& inMotions, Vector2 inPlace)
{
	// Entries beyond the motions stay 0.
	AnimationStateMachine::Weights weights{};
	float sum = 0.0f;
	for (std::size_t i = 0; i < inMotions.size(); ++i)
	{
		const Vector2 own = inMotions[i].At;
		weights[i] = 1.0f;
		for (std::size_t j = 0; j < inMotions.size() && weights[i] > 0.0f; ++j)
		{
			const Vector2 way = inMotions[j].At - own;
			if (way.SquaredLength() > 0.0f)
			{
				// With clips at 0 and 2 and the place at 0.5, the first gets 1 - 0.25 = 0.75 and
				// the second 1 - 0.75 = 0.25. Clips at the same point are skipped above, as the
				// divisor would be 0.
				weights[i] = std::min(weights[i], 1.0f - Dot(inPlace - own, way) / way.SquaredLength());
			}
		}
		weights[i] = std::max(weights[i], 0.0f);
		sum += weights[i];
	}
	if (sum <= 0.0f)
	{
		// Without any share, the first clip counts alone, which also avoids a division by 0.
		weights[0] = sum = 1.0f;
	}
	for (float& weight : weights)
	{
		weight /= sum;
	}
	return weights;
}

} // namespace

float AnimationStateMachine::Layer::Progress() const
{
	return Transition != nullptr && Transition->Duration > 0.0f ? Clamp01(TransitionTime / Transition->Duration) : 0.0f;
}

// The layers' initializer reads `m_Controller`, so that member must be initialized first. Weights
// and behaviours are set up only here; a restart keeps them.
AnimationStateMachine::AnimationStateMachine(std::shared_ptr<AnimatorController> inController)
    : m_Controller(std::move(inController)), m_Layers(m_Controller->Layers().size())
{
	for (std::size_t i = 0; i < m_Layers.size(); ++i)
	{
		m_Layers[i].Weight = m_Controller->Layers()[i].Weight;
	}
	for (const details::BehaviourPlan& plan : m_Controller->Behaviours())
	{
		Behaviours.push_back(plan.Make());
	}
	Restart();
}

// Puts parameters back to their defaults and layers to their start states. No leave notices are
// queued; the next step reports the start states as entered.
void AnimationStateMachine::Restart()
{
	m_Values.clear();
	for (const AnimatorParameter& parameter : m_Controller->Parameters())
	{
		m_Values.push_back(parameter.Default);
	}
	for (std::size_t i = 0; i < m_Layers.size(); ++i)
	{
		m_Layers[i].Current = {m_Controller->Layers()[i].Start, 0.0, 0.0, true};
		m_Layers[i].Next = {};
		m_Layers[i].Transition = nullptr;
	}
}

// Unknown parameters read as 0, and setting them has no effect.
double AnimationStateMachine::Parameter(int inHash) const
{
	const int place = m_Controller->FindParameter(inHash);
	return place >= 0 ? m_Values[static_cast<std::size_t>(place)] : 0.0;
}

void AnimationStateMachine::SetParameter(int inHash, double inValue)
{
	const int place = m_Controller->FindParameter(inHash);
	if (place >= 0)
	{
		m_Values[static_cast<std::size_t>(place)] = inValue;
	}
}

void AnimationStateMachine::Step(float inSeconds)
{
	for (int i = 0; i < static_cast<int>(m_Layers.size()); ++i)
	{
		// A trigger consumed by one layer is already reset when the following layers test it in
		// the same step.
		StepLayer(i, inSeconds);
	}
	if (!m_Controller->DrivenParameters().empty())
	{
		// Runs after all layers, so the transitions of this step have still used the earlier
		// values.
		DriveParameters();
	}
}

void AnimationStateMachine::StepLayer(int inLayer, float inSeconds)
{
	Layer& layer = m_Layers[inLayer];
	// Must be read before `Advance`, which clears the flag.
	const bool isNew = layer.Current.IsNew;
	const std::optional<double> late = std::exchange(layer.Late, std::nullopt);
	Advance(inLayer, layer.Current, inSeconds);
	if (layer.Next.State >= 0)
	{
		Advance(inLayer, layer.Next, inSeconds);
		layer.TransitionTime += inSeconds;
		if (layer.TransitionTime >= layer.Transition->Duration - MACHINE_TOLERANCE)
		{
			EndTransition(inLayer);
		}
	}
	// Every state stays current for at least one step, so that other code can notice it.
	if (isNew)
	{
		return;
	}
	if (layer.Next.State < 0)
	{
		// `Late` tells how far the previous step was past an exit time, negative if before it. At
		// -0.05 and a step of 0.1, the following state starts 0.05 seconds into its animation.
		const double lead = late ? *late + inSeconds : 0.0;
		if (!TryTransitions(inLayer, layer.Current, inSeconds, lead) && lead < 0.0)
		{
			layer.Late = lead; // the next state is not due yet
		}
	}
	else if (layer.Transition->IsInterruptible)
	{
		// An interruption follows the transitions of the state being entered, not those of the one
		// being left.
		TryTransitions(inLayer, layer.Next, inSeconds, 0.0);
	}
}

void AnimationStateMachine::Advance(int inLayer, Playing& outPlaying, float inSeconds)
{
	const AnimatorState& state = StateOf(inLayer, outPlaying);
	const bool isNew = std::exchange(outPlaying.IsNew, false);
	// A new state stays at its start time for this call and is reported as entered; time moves
	// from the next call on.
	if (!isNew)
	{
		outPlaying.PreviousTime = outPlaying.Time;
		outPlaying.Time += inSeconds / CycleDuration(state);
	}
	Notify(inLayer, outPlaying, isNew ? CallbackKind::Entered : CallbackKind::Updated);
	// Of blended clips, only the one with the greatest weight sends its events.
	const AnimationClip& clip = *MainMotion(state).Clip;
	if (!clip.Events.empty())
	{
		clip.CollectEvents(outPlaying.PreviousTime * clip.Length, outPlaying.Time * clip.Length, isNew, m_PassedEvents);
		for (const ClipEvent* event : m_PassedEvents)
		{
			Notices.push_back({CallbackKind::Event, event, 0, inLayer, {}});
		}
		// `CollectEvents` appends, so the shared list must be empty again before the next state
		// uses it.
		m_PassedEvents.clear();
	}
}

void AnimationStateMachine::Notify(int inLayer, const Playing& inPlaying, CallbackKind inKind)
{
	for (const int behaviour : StateOf(inLayer, inPlaying).Behaviours)
	{
		Notices.push_back({inKind, nullptr, behaviour, inLayer, Describe(inLayer, inPlaying)});
	}
}

void AnimationStateMachine::EndTransition(int inLayer)
{
	Layer& layer = m_Layers[inLayer];
	// The notice describes `Current`, so it must be queued before the next state replaces it.
	Notify(inLayer, layer.Current, CallbackKind::Left);
	layer.Current = std::exchange(layer.Next, {});
	layer.Transition = nullptr;
}

// Begins the first transition that is due. Its target starts `inLead` seconds into its animation; negative values delay
// it.
bool AnimationStateMachine::TryTransitions(int inLayer, const Playing& inFrom, float inSeconds, double inLead)
{
	Layer& layer = m_Layers[inLayer];
	const AnimatorState& state = StateOf(inLayer, inFrom);
	for (const std::vector<AnimatorTransition>* transitions : state.Transitions)
	{
		for (const AnimatorTransition& transition : *transitions)
		{
			// A transition into the same state needs `CanReenter`. The first transition that is
			// due wins, so the order of the lists is their priority.
			if ((transition.Target == inFrom.State && !transition.CanReenter) ||
			    !IsDue(transition, state, inFrom, inSeconds))
			{
				continue;
			}
			for (const AnimatorCondition& condition : transition.Conditions)
			{
				if (m_Controller->Parameters()[condition.Parameter].Type == AnimatorParameter::Kind::Trigger)
				{
					// Triggers are consumed only by a transition that is taken; the other
					// parameters keep their values.
					m_Values[condition.Parameter] = 0.0;
				}
			}
			if (transition.IsAhead)
			{
				// An ahead transition may begin up to one step before its exit time, which makes
				// this negative. `inFrom` refers into the layer, so it must be read before
				// `EndTransition` changes it.
				const double late = (inFrom.Time - transition.ExitTime) * CycleDuration(state);
				layer.Late = std::min<double>(late, inSeconds);
			}
			float passed = 0.0f;
			if (layer.Next.State >= 0)
			{
				// A transition back begins at the pose that the interrupted one has reached.
				passed = transition.Target == layer.Current.State ? 1.0f - layer.Progress() : 0.0f;
				EndTransition(inLayer);
			}
			const AnimatorState& target = m_Controller->Layers()[inLayer].States[transition.Target];
			const double start = transition.Offset + inLead / CycleDuration(target);
			// The previous time is at most the offset, so events that a positive lead skips are
			// still collected.
			layer.Next = {transition.Target, start, std::min<double>(start, transition.Offset), true};
			layer.Transition = &transition;
			layer.TransitionTime = passed * transition.Duration;
			// Reports the target as entered and sends the events at its start within this step,
			// without moving its time.
			Advance(inLayer, layer.Next, 0.0f);
			if (transition.Duration <= 0.0f)
			{
				// Without a duration the target becomes current at once. Its enter notice thus
				// precedes the leave notice of the old state.
				EndTransition(inLayer);
			}
			return true;
		}
	}
	return false;
}

// All conditions must hold. A negative exit time means that they alone decide.
bool AnimationStateMachine::IsDue(const AnimatorTransition& inTransition, const AnimatorState& inState,
                                  const Playing& inPlaying, float inSeconds) const
{
	for (const AnimatorCondition& condition : inTransition.Conditions)
	{
		if (!Holds(condition, m_Values[condition.Parameter]))
		{
			return false;
		}
	}
	if (inTransition.ExitTime < 0.0f)
	{
		return true;
	}
	// An ahead transition is due one step early: at a cycle of 1 second, a step of 0.1 and an exit
	// time of 0.95, from 0.85 on.
	const double exit = inTransition.ExitTime - (inTransition.IsAhead ? inSeconds / CycleDuration(inState) : 0.0);
	// With an exit time of 0.75, a step from 1.7 to 1.8 gives about 0.95 before and 1.05 since:
	// the whole part changes, so a looping state may leave.
	const double since = inPlaying.Time - exit + MACHINE_TOLERANCE;
	const double before = inPlaying.PreviousTime - exit + MACHINE_TOLERANCE;
	// A looping state is left only when it passes the exit time, once per cycle.
	return since >= 0.0 && (!inState.IsLooping || std::floor(since) != std::floor(before));
}

// The hash may be that of the full path, the path or the name. Only the first layer that knows the
// state changes; an unknown one changes nothing.
void AnimationStateMachine::Play(int inState, float inNormalizedTime)
{
	for (int i = 0; i < static_cast<int>(m_Layers.size()); ++i)
	{
		const std::vector<AnimatorState>& states = m_Controller->Layers()[i].States;
		const auto found = std::find_if(states.begin(), states.end(), [inState](const AnimatorState& inKnown) {
			return inKnown.FullPathHash == inState || inKnown.PathHash == inState || inKnown.NameHash == inState;
		});
		if (found != states.end())
		{
			if (m_Layers[i].Next.State >= 0)
			{
				// Ending the transition first makes its old state report that it is left. The
				// state that was being entered then follows below.
				EndTransition(i);
			}
			// A state that has not been reported as entered must not be reported as left.
			if (!m_Layers[i].Current.IsNew)
			{
				Notify(i, m_Layers[i].Current, CallbackKind::Left);
			}
			m_Layers[i].Current = {static_cast<int>(found - states.begin()), inNormalizedTime, inNormalizedTime, true};
			return;
		}
	}
}

const AnimatorState& AnimationStateMachine::StateOf(int inLayer, const Playing& inPlaying) const
{
	return m_Controller->Layers()[inLayer].States[inPlaying.State];
}

AnimatorStateInfo AnimationStateMachine::Describe(int inLayer, const Playing& inPlaying) const
{
	if (inPlaying.State < 0)
	{
		return {};
	}
	const AnimatorState& state = StateOf(inLayer, inPlaying);
	return {state.FullPathHash, state.NameHash, static_cast<float>(inPlaying.Time), CycleDuration(state),
	        state.IsLooping};
}

// Weights are cached per state and computed again only when the blend parameters change. A missing
// parameter counts as 0.
const AnimationStateMachine::Weights& AnimationStateMachine::BlendWeights(const AnimatorState& inState) const
{
	const auto value = [this](int inParameter) {
		return inParameter >= 0 ? static_cast<float>(m_Values[inParameter]) : 0.0f;
	};
	const std::pair place(value(inState.BlendX), value(inState.BlendY));
	const auto [found, isNew] = m_Blends.try_emplace(&inState);
	Blend& blend = found->second;
	// A fresh entry has no weights yet, even if its place happens to match.
	if (isNew || blend.Place != place)
	{
		blend = {place, ComputeBlendWeights(inState.Motions, {place.first, place.second})};
	}
	return blend.Shares;
}

// Only the first layer moves the object. During a transition, both states contribute by progress.
BonePose AnimationStateMachine::RootMotion() const
{
	BonePose motion;
	if (!m_Layers.empty())
	{
		const float progress = m_Layers.front().Progress();
		AddRootMotion(m_Layers.front().Current, 1.0f - progress, motion);
		AddRootMotion(m_Layers.front().Next, progress, motion);
	}
	return motion;
}

void AnimationStateMachine::AddRootMotion(const Playing& inPlaying, float inWeight, BonePose& ioMotion) const
{
	if (inPlaying.State < 0 || inWeight <= 0.0f)
	{
		return;
	}
	const AnimatorState& state = StateOf(0, inPlaying);
	const Weights& weights = BlendWeights(state);
	for (std::size_t i = 0; i < state.Motions.size(); ++i)
	{
		const AnimationClip& clip = *state.Motions[i].Clip;
		const BonePose own = clip.RootMotion(inPlaying.PreviousTime * clip.Length, inPlaying.Time * clip.Length);
		ioMotion.Position += own.Position * (weights[i] * inWeight);
		// Blending from the identity scales the rotation by its weight.
		ioMotion.Rotation = ioMotion.Rotation * Lerp(Quaternion(), own.Rotation, weights[i] * inWeight);
	}
}

const AnimatorMotion& AnimationStateMachine::MainMotion(const AnimatorState& inState) const
{
	if (inState.Motions.size() == 1)
	{
		return inState.Motions.front();
	}
	const Weights& weights = BlendWeights(inState);
	// With equal weights the earlier clip wins.
	return inState.Motions[std::max_element(weights.begin(), weights.end()) - weights.begin()];
}

// Returns the seconds that one cycle takes. A length parameter takes precedence over the clips.
float AnimationStateMachine::CycleDuration(const AnimatorState& inState) const
{
	float length = 0.0f;
	if (inState.LengthParameter >= 0)
	{
		length = static_cast<float>(m_Values[inState.LengthParameter]);
	}
	else if (inState.Motions.size() == 1)
	{
		length = inState.Motions.front().Clip->Length;
	}
	else
	{
		const Weights& weights = BlendWeights(inState);
		float moving = 0.0f;
		for (std::size_t i = 0; i < inState.Motions.size(); ++i)
		{
			// Resting clips don't affect the length: weights of 0.5 resting, 0.25 at 1 second and
			// 0.25 at 2 seconds give 0.75 / 0.5 = 1.5.
			const float weight = inState.Motions[i].Rests ? 0.0f : weights[i];
			length += weight * inState.Motions[i].Clip->Length;
			moving += weight;
		}
		length = moving > 0.0f ? length / moving : MainMotion(inState).Clip->Length;
	}
	const float speed =
	    inState.Speed * (inState.SpeedParameter >= 0 ? static_cast<float>(m_Values[inState.SpeedParameter]) : 1.0f);
	// Without a positive speed the cycle is infinite, so that the state's time stands still. The
	// minimum prevents a division by 0.
	return speed > 0.0f ? std::max(length / speed, 0.001f) : std::numeric_limits<float>::infinity();
}

// Starts from the default and lets each layer override it by its weight; layers without a matching
// curve leave the value alone.
void AnimationStateMachine::DriveParameters()
{
	for (const int parameter : m_Controller->DrivenParameters())
	{
		double value = m_Controller->Parameters()[parameter].Default;
		for (std::size_t i = 0; i < m_Layers.size(); ++i)
		{
			const Layer& layer = m_Layers[i];
			const float progress = layer.Progress();
			double sum = 0.0;
			float weight = 0.0f;
			const auto add = [&](const Playing& inPlaying, float inWeight) {
				const AnimatorMotion& motion = MainMotion(StateOf(static_cast<int>(i), inPlaying));
				for (const auto& [driven, curve] : motion.Curves)
				{
					if (driven == parameter)
					{
						sum += curve->At(motion.Clip->Wrap(inPlaying.Time * motion.Clip->Length)) * inWeight;
						weight += inWeight;
					}
				}
			};
			add(layer.Current, 1.0f - progress);
			if (layer.Next.State >= 0)
			{
				add(layer.Next, progress);
			}
			if (weight > 0.0f)
			{
				// If only the next state has the curve, with value 8 at progress 0.25, a layer of
				// weight 1 turns a default of 0 into 8 * 0.25 = 2.
				const double share = weight * layer.Weight;
				value = value * (1.0 - share) + sum / weight * share;
			}
		}
		m_Values[parameter] = value;
	}
}

} // namespace engine
