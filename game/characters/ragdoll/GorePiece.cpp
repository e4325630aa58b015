#include "game/characters/ragdoll/GorePiece.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace
{

const engine::Registration<GorePiece> GORE_PIECE_REGISTRATION("GorePiece");

constexpr engine::Vector3 SINKING{0.0f, -0.5f, 0.0f};

} // namespace

void GorePiece::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TimeToPhysOff", &GorePiece::m_TimeToPhysOff);
	outType.Field("m_TimeToDestruction", &GorePiece::m_TimeToDestruction);
}

void GorePiece::HandleStarted()
{
	for (engine::Collider* collider : Holder().GetComponentsInChildren<engine::Collider>())
	{
		m_Colliders.emplace_back(collider);
	}
	for (engine::RigidBody* body : Holder().GetComponentsInChildren<engine::RigidBody>())
	{
		m_Bodies.emplace_back(body);
	}
}

void GorePiece::StartDestruction(engine::SceneObject* inParent)
{
	m_Parent = inParent;
	StartTask(Sink());
}

void GorePiece::SwitchPhysics(bool inIsOn)
{
	for (const engine::Ref<engine::Collider>& collider : m_Colliders)
	{
		if (collider)
		{
			collider->SetEnabled(inIsOn);
		}
	}
	for (const engine::Ref<engine::RigidBody>& body : m_Bodies)
	{
		if (body)
		{
			body->SetUsesGravity(inIsOn);
			if (!inIsOn)
			{
				body->AddForce(SINKING, engine::ForceMode::VelocityChange);
			}
		}
	}
}

engine::Task GorePiece::Sink()
{
	SwitchPhysics(true);
	co_await engine::Seconds(m_TimeToPhysOff);
	SwitchPhysics(false);
	co_await engine::Seconds(m_TimeToDestruction);
	EndPiece();
}

void GorePiece::ForceReturn()
{
	StopTasks();
	EndPiece();
}

void GorePiece::EndPiece()
{
	if (!m_Parent)
	{
		engine::Log::Information("destroying gore piece " + Holder().Name());
		Holder().Destroy();
		return;
	}
	Holder().SetActive(false);
	Holder().SetParent(m_Parent.Get());
	Holder().SetLocalPosition({});
	Holder().SetLocalScale(engine::Vector3::One());
}
