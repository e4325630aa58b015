#pragma once

#include "engine/animation/BodyBone.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"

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

// Switches a human's model between its animation and a limp body, and finds its bones. It decides nothing by itself.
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

	// What it is now; a controller that is switched off counts as animated.
	engine::Event<RagdollState> OnRagdollActiveChanged;

	// Whether the body was alive when it went limp; others' bodies and bullets treat the dead differently.
	bool m_IsAlive = false;

	bool RagdollActive() const;
	void SetRagdollActive(bool inValue);
	void SetToRagdoll();
	// At once: the next frame shows the animation.
	void StandUp(bool inIsForced);
	void ResetToAnimated() { StandUp(false); }

	void ForceUnfreeze();
	void ForceSetLayerToDead();
	engine::SceneObject* GetBoneTransform(engine::BodyBone inBone);
	// The first of that bone, or none.
	RagdollPart* GetPart(engine::BodyBone inBone) const;
	const std::vector<engine::Ref<RagdollPart>>& AllParts() const { return m_AllParts; }

	// Whether the model can lose that part.
	virtual bool PartHasGore(engine::BodyBone inBone) const;
	virtual void HidePart(engine::BodyBone inBone, bool inHide, bool inWithGore);
	bool IsPartHidden(engine::BodyBone inBone) const;
	virtual void RestoreAllParts();
	void HideAllGoreParticles();

	void OptimizeAnimator();
	// In the next frame, with or without the movement that its clips have.
	engine::Task DelayedAnimatorSet(bool inAppliesRootMotion);

	float AutomaticHeadSizeModifier() const;
	float AutomaticHeadMoveDown() const;

	void HandleCreated() override;
	void HandlePhysicsStep() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void RaiseStateChanged();
	void PutToSleepWhenSettled();

	// From the template.
	bool m_RememberSpeedFromAnimation = true;
	bool m_ForceSleeping = true;
	int m_PhysicLayerDead = 26;
	int m_PhysicLayerAlive = 18;
	int m_KinematicLayer = 0;
	bool m_KinematicTrigger = true; // while animated
	std::vector<engine::Ref<RagdollPart>> m_AllParts;
	// For the tools that make models; the game leaves them alone.
	std::string m_BodyMaterial;
	float m_TotalWeight = 100.0f; // kilograms
	float m_StandingBlendTime = 0.5f;
	std::vector<engine::Ref<engine::SkinnedRenderer>> m_SkinnedMeshes;
	int m_StandingRaycastMask = 0; // none: whatever one can stand on
	float m_HipsDepthModifier = 1.2f;
	float m_ChestDepthModifier = 1.0f;

	double m_TimeInRagdoll = 0.0;
	engine::Ref<engine::Animator> m_Animator;
	RagdollState m_State = RagdollState::Ragdolled;
};
