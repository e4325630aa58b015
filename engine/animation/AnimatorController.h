#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"

namespace engine
{

// Condition of a transition: compares a parameter with a value.
struct AnimatorCondition
{
	enum class Test
	{
		Is,
		IsNot,
		IsAbove,
		IsBelow
	};

	int Parameter = 0; // index in the controller's parameters
	Test Comparison = Test::Is;
	double Value = 0.0;
};

struct AnimatorTransition
{
	int Target = 0; // index in the layer's states
	std::vector<AnimatorCondition> Conditions;
	float ExitTime = -1.0f; // in cycles of the source state; negative: any time
	float Duration = 0.0f;  // seconds
	float Offset = 0.0f;    // normalized start time of the target
	bool CanReenter = false;
	bool IsInterruptible = false;
	bool IsAhead = false; // begins one step before the exit time
};

// Clip of a state, with its position in the blend space.
struct AnimatorMotion
{
	const AnimationClip* Clip = nullptr;
	Vector2 At;
	bool Rests = false; // ignored when blending the cycle length
	// The clip's curves with the indices of the parameters that they drive.
	std::vector<std::pair<int, const Curve*>> Curves;
};

struct AnimatorState
{
	static constexpr std::size_t MAX_MOTIONS = 28;

	int FullPathHash = 0;
	int PathHash = 0; // without the layer
	int NameHash = 0;
	std::vector<AnimatorMotion> Motions; // at least one
	bool IsLooping = false;
	float Speed = 1.0f;
	int SpeedParameter = -1;  // index of a parameter that scales the speed
	int LengthParameter = -1; // index of a parameter that replaces the length
	int BlendX = -1;
	int BlendY = -1;
	// Transitions from any state of the layer first, then those of its trees from the outermost to the innermost, then
	// its own.
	std::vector<const std::vector<AnimatorTransition>*> Transitions;
	std::vector<int> Behaviours; // indices in the controller's behaviours
};

struct AnimatorLayer
{
	std::string Name;
	float Weight = 1.0f;
	bool IsAdditive = false; // additive animation: added to the layers below it
	int Start = 0;
	std::vector<AnimatorState> States;
};

// Animation state machines with blend trees and animation layers, as animators run them. Immutable and shared between
// animators. Stored as DATA/PATH.animator:
//
//     <Controller>
//         <Bool Name="Shoot"/> <Float Name="Speed" Value="1"/> <Integer .../> <Trigger .../>
//         <Clips File="animations/Rifles"/>
//         <Clip Name="Idle" Length="2" Loop="true"/>
//         <Layer Name="Actions">
//             <State Name="Idle" Clip="Idle"><To State="Shoot Tree" When="Shoot, Speed > 0.1" Duration="0.1"/></State>
//             <Tree Name="Shoot Tree">
//                 <State Name="Shoot" Length="0.2"><To State="Idle" Exit="1"/><Event .../></State>
//             </Tree>
//             <To State="Death" When="Death"/>
//         </Layer>
//     </Controller>
//
// A tree is a sub-state machine. Layers and trees begin with their first state, unless `Start` names another. A state
// names a clip, contains a clip's content itself, or blends several clips by one or two parameters: `BlendBy="Speed
// Direction"` with <Blend Clip="Run" At="1 0"/>. A blended clip that `Rests` doesn't count for the cycle length, so
// that feet do not slide between standing and walking. `SpeedBy` names a parameter that scales the state's speed,
// `LengthBy` one that is its cycle length in seconds. State behaviours are listed in <Behaviours>.
//
// A transition (`To`) on a state leaves that state, one on a tree any state inside it, and one on a layer any state of
// the layer; the outer ones are checked first. Its target is a state or tree on the same level or on one further out.
// All conditions must hold: `Shoot`, `!Aim`, `Weapon_ID = 5`, `Speed > 0.1`. `Exit` is the normalized time at which it
// begins. With `Ahead` it begins one step earlier: for states that are only passed through, so that the time step
// doesn't delay what follows. An `Interruptible` transition can be replaced before it ends. A transition from a tree or
// layer restarts the current state only with `Reenter`.
class AnimatorController
{
public:
	static std::shared_ptr<AnimatorController> LoadResource(const std::string& inPath);

	const std::vector<AnimatorParameter>& Parameters() const { return m_Parameters; }
	int FindParameter(int inHash) const; // -1 if not found
	const std::vector<AnimatorLayer>& Layers() const { return m_Layers; }
	const std::vector<details::BehaviourPlan>& Behaviours() const { return m_Behaviours; }
	// Every clip that a state plays.
	const std::vector<const AnimationClip*>& Clips() const { return m_Clips; }
	// Indices of the parameters that clip curves drive.
	const std::vector<int>& DrivenParameters() const { return m_DrivenParameters; }

private:
	friend class ControllerBuilder;

	std::vector<AnimatorParameter> m_Parameters;
	std::vector<std::pair<int, int>> m_ParameterPlaces; // hash and index, sorted by hash
	std::vector<AnimatorLayer> m_Layers;
	std::vector<details::BehaviourPlan> m_Behaviours;
	std::vector<const AnimationClip*> m_Clips;
	std::vector<int> m_DrivenParameters;

	// Owners of what the pointers above refer to.
	std::vector<std::shared_ptr<const void>> m_Owned;
};

} // namespace engine
