#pragma once

#include "engine/animation/BodyBone.h"
#include "engine/core/Component.h"
#include "engine/maths/Quaternion.h"

namespace engine
{
class Collider;
class RigidBody;
} // namespace engine

class GorePiece;
class PooledParticle;
class RagdollController;

// Bone of a ragdoll, with its own rigid body.
class RagdollPart final : public engine::Component
{
public:
	static constexpr engine::Vector3 HiddenScale{0.01f, 0.01f, 0.01f}; // not used: hidden parts are only marked

	bool m_PartHidden = false; // has come off

	engine::RigidBody& Body() const { return *m_Body; }
	engine::Collider& PartCollider() const { return *m_Collider; }
	engine::BodyBone BoneType() const { return m_BoneType; }
	RagdollController* Ragdoll() const { return m_Ragdoll.Get(); }

	// Records the bone's movement in the animation, so that the ragdoll continues with it.
	void StoreCurrentSpeed();
	void RestoreSpeed();

	void SeparatePart() { m_PartHidden = true; }
	bool HasGore() const { return false; } // limbs never come off in this game
	bool Freeze() const { return m_Freeze; }

	void ClearBloodParticle();

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Has no effect on the hips.
	void SetFreeze(bool inValue);
	void StorePosition();
	engine::Task AttachBloodParticle(engine::Ref<engine::SceneObject> inStump);

private:
	void SetupSeparatedPart();

	engine::Ref<engine::RigidBody> m_Body;
	engine::Ref<RagdollController> m_Ragdoll;
	engine::BodyBone m_BoneType = engine::BodyBone::Hips;
	engine::Ref<engine::Collider> m_Collider;
	engine::Ref<engine::SceneObject> m_SeparatedPartTemplate; // inactive below the model until it comes off
	engine::Ref<GorePiece> m_SeparatedPartTemplatePiece;
	// For modelling tools; not used by the game.
	engine::Ref<RagdollPart> m_LinkedPartToSepare;
	engine::Ref<engine::SceneObject> m_Stump;
	bool m_IsGenericStump = false;
	bool m_HasGore = false;

	engine::Vector3 m_StoredPosition;
	engine::Quaternion m_StoredRotation;
	engine::Quaternion m_FrozenRotation;
	engine::Vector3 m_StoredSpeed;
	engine::Vector3 m_StoredAngularSpeed;
	engine::Vector3 m_LastPos;
	engine::Vector3 m_LastRot; // degrees
	bool m_Freeze = false;
	engine::Ref<RagdollPart> m_CachedNeck; // only set for the head
	engine::Ref<PooledParticle> m_BloodParticle;
};
