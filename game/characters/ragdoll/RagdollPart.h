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

// A bone of a human's model that becomes a body of its own when the human goes limp.
class RagdollPart final : public engine::Component
{
public:
	static constexpr engine::Vector3 HiddenScale{0.01f, 0.01f, 0.01f}; // no part shrinks: it is only marked

	bool m_PartHidden = false; // it has come off

	engine::RigidBody& Body() const { return *m_Body; }
	engine::Collider& PartCollider() const { return *m_Collider; }
	engine::BodyBone BoneType() const { return m_BoneType; }
	RagdollController* Ragdoll() const { return m_Ragdoll.Get(); }

	// How the animation moves the bone, for the moment in which nobody holds it any more.
	void StoreCurrentSpeed();
	void RestoreSpeed();

	void SeparatePart() { m_PartHidden = true; }
	bool HasGore() const { return false; }
	bool Freeze() const { return m_Freeze; }
	// The hips cannot be frozen.
	void SetFreeze(bool inValue);
	void StorePosition();

	void ClearBloodParticle();
	engine::Task AttachBloodParticle(engine::Ref<engine::SceneObject> inStump);

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void SetupSeparatedPart();

	engine::Ref<engine::RigidBody> m_Body;
	engine::Ref<RagdollController> m_Ragdoll;
	engine::BodyBone m_BoneType = engine::BodyBone::Hips;
	engine::Ref<engine::Collider> m_Collider;
	engine::Ref<engine::SceneObject> m_SeparatedPartTemplate; // lies inactive below the model until it comes off
	engine::Ref<GorePiece> m_SeparatedPartTemplatePiece;
	// For the tools that make models; the game leaves them alone.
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
	engine::Ref<RagdollPart> m_CachedNeck; // of the head
	engine::Ref<PooledParticle> m_BloodParticle;
};

// Marks a bone that must stay when a model's bones are thinned out.
class KeepBoneMarker final : public engine::Component
{
};
