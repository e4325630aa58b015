#include "game/characters/ragdoll/RagdollPart.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joints.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Renderer.h"
#include "game/characters/ragdoll/GorePiece.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/core/pools/PooledParticle.h"
#include "game/fx/impacts/SoundParticleManager.h"

#include <cmath>

using engine::Vector3;

namespace
{

const engine::Registration<RagdollPart> RAGDOLL_PART_REGISTRATION("RagdollPart");

// The ragdoll's initial speed, as a fraction of the bone's movement in the last physics step.
constexpr float SPEED_SHARE = 0.5f;

// Shortest rotation around each axis: from 359 degrees to 1, it is 2.
Vector3 TurnBetween(const Vector3& inFrom, const Vector3& inTo)
{
	return {std::remainder(inTo.X - inFrom.X, 360.0f), std::remainder(inTo.Y - inFrom.Y, 360.0f),
	        std::remainder(inTo.Z - inFrom.Z, 360.0f)};
}

} // namespace

void RagdollPart::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Body", &RagdollPart::m_Body);
	outType.Field("m_Ragdoll", &RagdollPart::m_Ragdoll);
	outType.Field("m_BoneType", &RagdollPart::m_BoneType);
	outType.Field("m_Collider", &RagdollPart::m_Collider);
	outType.Field("m_SeparatedPartTemplate", &RagdollPart::m_SeparatedPartTemplate);
	outType.Field("m_LinkedPartToSepare", &RagdollPart::m_LinkedPartToSepare);
	outType.Field("m_Stump", &RagdollPart::m_Stump);
	outType.Field("m_IsGenericStump", &RagdollPart::m_IsGenericStump);
	outType.Field("m_HasGore", &RagdollPart::m_HasGore);
}

void RagdollPart::HandleCreated()
{
	if (!m_Body)
	{
		m_Body = GetComponent<engine::RigidBody>();
	}
	if (!m_Collider)
	{
		m_Collider = GetComponent<engine::Collider>();
	}
	if (auto* joint = GetComponent<engine::CharacterJoint>())
	{
		joint->SetProjected(true);
	}
	if (m_BoneType == engine::BodyBone::Head && Holder().Parent() != nullptr)
	{
		m_CachedNeck = Holder().Parent()->GetComponentInParents<RagdollPart>();
	}
	if (m_SeparatedPartTemplate)
	{
		SetupSeparatedPart();
	}
}

void RagdollPart::SetupSeparatedPart()
{
	m_SeparatedPartTemplatePiece = m_SeparatedPartTemplate->GetComponent<GorePiece>();
	if (!m_SeparatedPartTemplatePiece)
	{
		m_SeparatedPartTemplatePiece = m_SeparatedPartTemplate->AddComponent<GorePiece>();
	}
	m_SeparatedPartTemplatePiece->m_Parent = m_SeparatedPartTemplate->Parent();
}

void RagdollPart::StoreCurrentSpeed()
{
	const Vector3 position = Holder().Position();
	const Vector3 rotation = Holder().Euler();
	m_StoredSpeed = (position - m_LastPos) * SPEED_SHARE;
	m_StoredAngularSpeed = TurnBetween(m_LastRot, rotation) * SPEED_SHARE;
	m_LastPos = position;
	m_LastRot = rotation;
}

void RagdollPart::RestoreSpeed()
{
	m_Body->SetAngularVelocity(m_StoredAngularSpeed);
	m_Body->SetVelocity(m_StoredSpeed);
}

void RagdollPart::SetFreeze(bool inValue)
{
	if (m_BoneType == engine::BodyBone::Hips || inValue == m_Freeze)
	{
		return;
	}
	m_Freeze = inValue;
	if (inValue)
	{
		m_FrozenRotation = Holder().LocalRotation();
	}
}

void RagdollPart::StorePosition()
{
	m_StoredPosition = Holder().Position();
	m_StoredRotation = Holder().Rotation();
}

void RagdollPart::ClearBloodParticle()
{
	if (m_BloodParticle)
	{
		m_BloodParticle->DeactivateAfterFinishedPlaying();
		m_BloodParticle = nullptr;
	}
}

engine::Task RagdollPart::AttachBloodParticle(engine::Ref<engine::SceneObject> inStump)
{
	const auto* renderer = inStump->GetComponent<engine::MeshRenderer>();
	// Even if there are other blood effects nearby.
	SoundParticleManager::CreateSoundAndParticle(
	    SoundParticleTable::Material::BloodSlash, DestructionDefs::DamageType::Script,
	    renderer != nullptr ? renderer->Bounds().Center : inStump->Position(), {}, inStump.Get(), 0.0f);
	co_await engine::NextFrame();
	if (!inStump || !inStump->IsActive())
	{
		co_return;
	}
	m_BloodParticle = inStump->GetComponentInChildren<PooledParticle>();
	if (!m_BloodParticle)
	{
		engine::Log::Error("Blood particle creation failed! Stump is " + inStump->Name());
	}
}
