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

// Plays a controller's layered animation state machine, on the server as well. It steps after the frame's updates and
// tasks, which see the states of the last step. Bone poses are computed lazily, when one is read.
//
// Disabling only the component pauses the state machine. Disabling its object resets it to the entry states and default
// parameters.
class Animator final : public Component
{
public:
	// Has no effect: animation is never culled.
	enum class CullingMode
	{
		AlwaysAnimate,
		CullPose,
		CullAll
	};

	Animator();
	~Animator() override;

	const std::shared_ptr<AnimatorController>& Controller() const { return m_Controller; }
	// A different controller starts at its entry states with its default parameters. Setting the same one again changes
	// nothing; nullptr is allowed.
	void SetController(std::shared_ptr<AnimatorController> inController);
	// Whether it has a controller and has been enabled since its object became active.
	bool IsInitialized() const;

	// --- Parameters: setting an unknown one does nothing, reading it returns 0 ---
	const std::vector<AnimatorParameter>& Parameters() const;
	bool HasParameter(AnimationId inId) const;
	void SetFloat(AnimationId inId, float inValue);
	void SetInteger(AnimationId inId, int inValue);
	void SetBool(AnimationId inId, bool inValue);
	// Stays set until a transition consumes it.
	void SetTrigger(AnimationId inId);
	float GetFloat(AnimationId inId) const;
	int GetInteger(AnimationId inId) const;
	bool GetBool(AnimationId inId) const;

	// --- States ---
	int LayerCount() const;
	AnimatorStateInfo CurrentState(int inLayer) const;
	// Target of the running transition, from its first frame on. The hashes are 0 if there is none.
	AnimatorStateInfo NextState(int inLayer) const;
	float LayerWeight(int inLayer) const;
	// Switches to the state immediately, without a transition. Accepts its full path, the path without the layer, or
	// its name. Unknown states are ignored.
	void Play(AnimationId inState, float inNormalizedTime = 0.0f);

	float Speed() const { return m_Speed; }
	void SetSpeed(float inSpeed) { m_Speed = inSpeed; }
	// Whether the clips' root motion moves the object; otherwise only scripts move it.
	bool AppliesRootMotion() const { return m_AppliesRootMotion; }
	void SetAppliesRootMotion(bool inApplies) { m_AppliesRootMotion = inApplies; }
	// Only stored: animation is never culled.
	CullingMode Culling() const { return m_Culling; }
	void SetCulling(CullingMode inMode) { m_Culling = inMode; }

	// Returns the object below this one that has the bone's name, or nullptr.
	SceneObject* Bone(BodyBone inBone) const;

	// Returns the state behaviours of type T.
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

	std::shared_ptr<AnimationStateMachine> m_Machine; // nullptr without a controller
	std::unique_ptr<AnimatorPose> m_Pose;
	bool m_IsInitialized = false;
	int m_Restarts = 0;
};

} // namespace engine
