#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"

namespace engine
{

// One thing that must hold before a transition begins.
struct AnimatorCondition
{
	enum class Test
	{
		Is,
		IsNot,
		IsAbove,
		IsBelow
	};

	int Parameter = 0; // its place in the controller's list
	Test Comparison = Test::Is;
	double Value = 0.0;
};

struct AnimatorTransition
{
	int Target = 0; // its place in the layer's list of states
	std::vector<AnimatorCondition> Conditions;
	float ExitTime = -1.0f; // in passes of the state that it leaves; below 0: at any moment
	float Duration = 0.0f;  // seconds
	float Offset = 0.0f;    // normalised time at which the target begins
	bool CanReenter = false;
	bool IsInterruptible = false;
	bool IsAhead = false; // a step before its exit
};

// A clip with its place among those that a state blends.
struct AnimatorMotion
{
	const AnimationClip* Clip = nullptr;
	Vector2 At;
	bool Rests = false; // the others alone set the pace
	// The clip's curves with the places of their parameters.
	std::vector<std::pair<int, const Curve*>> Curves;
};

struct AnimatorState
{
	static constexpr std::size_t MAX_MOTIONS = 20;

	int FullPathHash = 0;
	int PathHash = 0; // without the layer
	int NameHash = 0;
	std::vector<AnimatorMotion> Motions; // at least one
	bool IsLooping = false;
	float Speed = 1.0f;
	int SpeedParameter = -1;  // a factor for the speed
	int LengthParameter = -1; // the seconds of one pass, in place of the clip's
	int BlendX = -1;
	int BlendY = -1;
	// Those from any state of the layer first, then from its trees, outer ones first, then its own.
	std::vector<const std::vector<AnimatorTransition>*> Transitions;
	std::vector<int> Behaviours; // places in the controller's list
};

struct AnimatorLayer
{
	std::string Name;
	float Weight = 1.0f;
	bool IsAdditive = false;
	int Start = 0;
	std::vector<AnimatorState> States;
};

// The state machines that animators run; shared by them and never changed. Stored as DATA/PATH.animator:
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
// A layer and a tree begin with their first state, unless `Start` names another. A state names a clip, or holds a
// clip's content itself, or blends several by one or two parameters: `BlendBy="Speed Direction"` with <Blend Clip="Run"
// At="1 0"/>; one that `Rests` leaves the pace to the others, so that feet do not slide between standing and walking.
// `SpeedBy` names a parameter that is a factor for its speed, `LengthBy` one that is the seconds of a pass.
// Scripts stand in <Behaviours>.
//
// A `To` on a state leads away from it, one on a tree from every state inside, one on a layer from everywhere, and
// these come first. It names a state or tree beside it, or beside one of the trees around it. All its conditions must
// hold: `Shoot`, `!Aim`, `Weapon_ID = 5`, `Speed > 0.1`. `Exit` is the point of a pass at which it leads away. An
// `Ahead` one does so a step before, for a state that is only passed through: whatever comes after that keeps the time,
// however long the steps are. An `Interruptible` one can be left before it ends; one from everywhere enters the playing
// state anew if it may `Reenter`.
class AnimatorController
{
public:
	static std::shared_ptr<AnimatorController> LoadResource(const std::string& inPath);

	const std::vector<AnimatorParameter>& Parameters() const { return m_Parameters; }
	int FindParameter(int inHash) const; // -1 for none
	const std::vector<AnimatorLayer>& Layers() const { return m_Layers; }
	const std::vector<details::BehaviourPlan>& Behaviours() const { return m_Behaviours; }
	// Every clip that a state plays.
	const std::vector<const AnimationClip*>& Clips() const { return m_Clips; }
	// Float parameters that follow the curves of the clips.
	const std::vector<int>& DrivenParameters() const { return m_DrivenParameters; }

private:
	friend class ControllerBuilder;

	std::vector<AnimatorParameter> m_Parameters;
	std::vector<std::pair<int, int>> m_ParameterPlaces; // by hash
	std::vector<AnimatorLayer> m_Layers;
	std::vector<details::BehaviourPlan> m_Behaviours;
	std::vector<const AnimationClip*> m_Clips;
	std::vector<int> m_DrivenParameters;

	// What the pointers above lead to.
	std::vector<std::shared_ptr<const void>> m_Owned;
};

} // namespace engine
