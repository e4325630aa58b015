/*
 * Detaches the listed parts of an object and throws them away from its position. CollectParts
 * looks up the components of each part once, after a delay, and DoDestruction works only from that
 * stored list. Each part is then removed after its own time.
 */
#include "unused/characters/health/PartsDismemberment.h"

#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"

namespace
{

const engine::Registration<PartsDismemberment> PARTS_DISMEMBERMENT_REGISTRATION("PartsDismemberment");

constexpr float BLAST_RADIUS = 2.0f;

} // namespace

void PartsDismemberment::DismembermentInfo::Describe(engine::RecordDescription<DismembermentInfo>& outRecord)
{
	outRecord.Field("m_Part", &DismembermentInfo::m_Part);
	outRecord.Field("m_DestroyAfter", &DismembermentInfo::m_DestroyAfter);
}

void PartsDismemberment::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_DismembermentInfos", &PartsDismemberment::m_DismembermentInfos);
	outType.Field("m_Force", &PartsDismemberment::m_Force);
	outType.Operation("DoDestruction", &PartsDismemberment::DoDestruction);
}

void PartsDismemberment::HandleStarted()
{
	StartTask(CollectParts());
}

engine::Task PartsDismemberment::CollectParts()
{
	co_await engine::Seconds(1.0);
	for (const DismembermentInfo& info : m_DismembermentInfos)
	{
		// Entries without a rigid body are dropped here, while the collider, particles and light
		// are optional and tested before use.
		if (info.m_Part)
		{
			const engine::SceneObject& part = info.m_Part->Holder();
			m_PartInfos.push_back({info.m_Part, part.GetComponent<engine::Collider>(),
			                       part.GetComponentInChildren<engine::ParticleSystem>(),
			                       part.GetComponentInChildren<engine::Light>(), info.m_DestroyAfter});
		}
	}
}

void PartsDismemberment::DoDestruction()
{
	for (const PartInfo& part : m_PartInfos)
	{
		// A part may be gone by now, since an earlier call has it destroyed after its delay.
		if (part.m_Rigidbody)
		{
			BlowOff(part);
		}
	}
}

void PartsDismemberment::BlowOff(const PartInfo& inPart)
{
	engine::SceneObject& object = inPart.m_Rigidbody->Holder();
	// Once detached, the part no longer moves with the object that it came from.
	object.SetParent(nullptr);
	if (inPart.m_Collider)
	{
		inPart.m_Collider->SetEnabled(true);
	}
	// Forces don't move a kinematic body, so this has to come before the explosion force.
	inPart.m_Rigidbody->SetKinematic(false);
	inPart.m_Rigidbody->SetUsesGravity(true);
	inPart.m_Rigidbody->AddExplosionForce(m_Force, Holder().Position(), BLAST_RADIUS);
	if (inPart.m_ParticleSystem)
	{
		inPart.m_ParticleSystem->Stop();
	}
	if (inPart.m_Light)
	{
		inPart.m_Light->Holder().SetActive(false);
	}
	object.DestroyAfter(inPart.m_DestroyAfter);
}
