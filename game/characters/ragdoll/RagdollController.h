#pragma once

#include "engine/animation/BodyBone.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/core/scene/Physics.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{
class Animator;
class SkinnedRenderer;
} // namespace engine

class RagdollPart;

// Switches a human's model between animation and ragdoll, and finds its bones. `RagdollSwitcher` decides when to
// switch.
class RagdollController : public engine::Component
{
public:
	enum class RagdollState
	{
		Animated,
		Ragdolled,
		Blended
	};

	static constexpr float RagdollTimeBeforeSleep = 1.0f; // seconds
	static constexpr float VelocitySleepSquared = 0.1f;
	static constexpr float AngularSleepSquared = 0.5f;

	// The new state. Always `Animated` if the controller is disabled.
	engine::Event<RagdollState> OnRagdollActiveChanged;

	// Whether the character was alive when it became a ragdoll. Determines the physics layer of the bones.
	bool m_IsAlive = false;

	bool RagdollActive() const;
	void SetRagdollActive(bool inValue);
	void SetToRagdoll();
	// Switches to animation immediately, without blending. inIsForced has no effect.
	void StandUp(bool inIsForced);

	void ForceUnfreeze();
	void ForceSetLayerToDead();
	engine::SceneObject* GetBoneTransform(engine::BodyBone inBone);
	// Returns the first part with that bone, or nullptr.
	RagdollPart* GetPart(engine::BodyBone inBone) const;
	const std::vector<engine::Ref<RagdollPart>>& AllParts() const { return m_AllParts; }

	// Whether that part can come off.
	virtual bool PartHasGore(engine::BodyBone inBone) const;
	virtual void HidePart(engine::BodyBone inBone, bool inHide, bool inWithGore);
	virtual void RestoreAllParts();
	void HideAllGoreParticles();

	void OptimizeAnimator();

	void HandleCreated() override;
	void HandlePhysicsStep() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void ResetToAnimated() { StandUp(false); }
	bool IsPartHidden(engine::BodyBone inBone) const;
	// Enables the animator in the next frame, with or without root motion.
	engine::Task DelayedAnimatorSet(bool inAppliesRootMotion);
	float AutomaticHeadSizeModifier() const;
	float AutomaticHeadMoveDown() const;

private:
	void RaiseStateChanged();
	void PutToSleepWhenSettled();

	// Set in the template.
	bool m_RememberSpeedFromAnimation = true;
	bool m_ForceSleeping = true;
	int m_PhysicLayerDead = Physics::Ragdoll;
	int m_PhysicLayerAlive = Physics::HitColliderRagdoll;
	int m_KinematicLayer = Physics::Default;
	bool m_KinematicTrigger = true; // whether colliders are triggers while animated
	std::vector<engine::Ref<RagdollPart>> m_AllParts;
	// For modelling tools; not used by the game.
	std::string m_BodyMaterial;
	float m_TotalWeight = 100.0f; // kilograms
	float m_StandingBlendTime = 0.5f;
	std::vector<engine::Ref<engine::SkinnedRenderer>> m_SkinnedMeshes;
	int m_StandingRaycastMask = 0; // 0: static objects
	float m_HipsDepthModifier = 1.2f;
	float m_ChestDepthModifier = 1.0f;

	double m_TimeInRagdoll = 0.0;
	engine::Ref<engine::Animator> m_Animator;
	RagdollState m_State = RagdollState::Ragdolled;
};
