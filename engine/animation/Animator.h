#pragma once

#include "engine/animation/AnimationId.h"
#include "engine/animation/BodyBone.h"
#include "engine/animation/StateBehaviour.h"
#include "engine/core/Component.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{

class AnimatorController;
class AnimationStateMachine;
class AnimatorPose;

struct AnimatorParameter
{
	enum class Kind
	{
		Float,
		Integer,
		Bool,
		Trigger
	};

	std::string Name;
	int Hash = 0;
	Kind Type = Kind::Float;
	double Default = 0.0;
};

// Plays a controller's layered state machine, on the server as well. It steps after the frame's updates and tasks;
// these see the states of the last step. The bones below its object follow the poses, but are worked out only when
// somebody looks at them.
//
// While the component alone is switched off the machine stands still; when its object was switched off, it starts
// over at the entry states with the parameters' own values.
class Animator final : public Component
{
public:
	enum class CullingMode
	{
		AlwaysAnimate,
		CullPose,
		CullAll
	};

	Animator();
	~Animator() override;

	const std::shared_ptr<AnimatorController>& Controller() const { return m_Controller; }
	// Another controller starts at its entry states with its parameters' own values; the present one again, or none,
	// is fine.
	void SetController(std::shared_ptr<AnimatorController> inController);
	// It has a controller and has been switched on with its object.
	bool IsInitialized() const;

	// --- Parameters: writing one that the controller lacks does nothing, reading it gives 0 ---
	const std::vector<AnimatorParameter>& Parameters() const;
	bool HasParameter(AnimationId inId) const;
	void SetFloat(AnimationId inId, float inValue);
	void SetInteger(AnimationId inId, int inValue);
	void SetBool(AnimationId inId, bool inValue);
	// Stays set until a transition uses it.
	void SetTrigger(AnimationId inId);
	float GetFloat(AnimationId inId) const;
	int GetInteger(AnimationId inId) const;
	bool GetBool(AnimationId inId) const;

	// --- States ---
	int LayerCount() const;
	AnimatorStateInfo CurrentState(int inLayer) const;
	// The target of the running transition, from its first frame on; hash 0 without one.
	AnimatorStateInfo NextState(int inLayer) const;
	float LayerWeight(int inLayer) const;
	// Goes there at once. The state may be named by its full path, without its layer, or by its own name alone; one
	// that does not exist changes nothing.
	void Play(AnimationId inState, float inNormalizedTime = 0.0f);

	float Speed() const { return m_Speed; }
	void SetSpeed(float inSpeed) { m_Speed = inSpeed; }
	// Its object follows the clips' own way; otherwise it stays where scripts put it.
	bool AppliesRootMotion() const { return m_AppliesRootMotion; }
	void SetAppliesRootMotion(bool inApplies) { m_AppliesRootMotion = inApplies; }
	// Kept for those who ask; the layer leaves out no step.
	CullingMode Culling() const { return m_Culling; }
	void SetCulling(CullingMode inMode) { m_Culling = inMode; }

	// The object below this one that carries the bone's name, or none.
	SceneObject* Bone(BodyBone inBone) const;

	// The scripts on the states that are a T.
	template <class T>
	std::vector<T*> Behaviours() const
	{
		std::vector<T*> found;
		for (StateBehaviour* behaviour : AllBehaviours())
		{
			if (T* typed = dynamic_cast<T*>(behaviour))
			{
				found.push_back(typed);
			}
		}
		return found;
	}

	void HandleEnabled() override;
	void HandleAnimation() override;
	void HandleDisabled() override;

	static void Describe(TypeDescription& outType);

private:
	std::vector<StateBehaviour*> AllBehaviours() const;
	void SetValue(AnimationId inId, double inValue);
	void Start();
	void ApplyRootMotion();
	void RunCallbacks();

	std::shared_ptr<AnimatorController> m_Controller;
	float m_Speed = 1.0f;
	bool m_AppliesRootMotion = false;
	CullingMode m_Culling = CullingMode::CullPose;

	std::shared_ptr<AnimationStateMachine> m_Machine; // none without a controller
	std::unique_ptr<AnimatorPose> m_Pose;
	bool m_IsInitialized = false;
	int m_Restarts = 0;
};

} // namespace engine
