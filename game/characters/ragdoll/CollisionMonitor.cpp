#include "game/characters/ragdoll/CollisionMonitor.h"

#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/ragdoll/RagdollSwitcher.h"
#include "game/core/scene/Physics.h"

#include <cmath>

using engine::BoxCollider;
using engine::CapsuleCollider;
using engine::SphereCollider;
using engine::Vector3;

namespace
{

const engine::Registration<CollisionMonitor> COLLISION_MONITOR_REGISTRATION("CollisionMonitor");

constexpr float EXPANSION = 1.2f;
constexpr float GROUND_HEIGHT = 0.3f;
constexpr float STEP_HEIGHT = 0.1f;

} // namespace

void CollisionMonitor::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RagdollSwitcher", &CollisionMonitor::m_RagdollSwitcher);
	outType.Field("m_RagdollLayer", &CollisionMonitor::m_RagdollLayer);
	outType.Field("m_MonitorYPosition", &CollisionMonitor::m_MonitorYPosition);
}

void CollisionMonitor::HandleCreated()
{
	m_OriginalLayer = Holder().Layer();
	m_Collider = GetComponent<engine::Collider>();
	m_Rigidbody = GetComponent<engine::RigidBody>();
	m_OriginalValues = GetOriginalValues();
}

void CollisionMonitor::HandleDisabled()
{
	TurnOff(true);
}

Vector3 CollisionMonitor::GetOriginalValues() const
{
	if (const auto* box = dynamic_cast<BoxCollider*>(m_Collider.Get()))
	{
		return box->Size();
	}
	if (const auto* capsule = dynamic_cast<CapsuleCollider*>(m_Collider.Get()))
	{
		return {capsule->Radius(), capsule->Height(), 0.0f};
	}
	const auto* sphere = dynamic_cast<SphereCollider*>(m_Collider.Get());
	return {sphere != nullptr ? sphere->Radius() : 0.0f, 0.0f, 0.0f};
}

void CollisionMonitor::SetSize(const Vector3& inValues)
{
	if (auto* box = dynamic_cast<BoxCollider*>(m_Collider.Get()))
	{
		box->SetSize(inValues);
	}
	else if (auto* capsule = dynamic_cast<CapsuleCollider*>(m_Collider.Get()))
	{
		capsule->SetRadius(inValues.X);
		capsule->SetHeight(inValues.Y);
	}
	else if (auto* sphere = dynamic_cast<SphereCollider*>(m_Collider.Get()))
	{
		sphere->SetRadius(inValues.X);
	}
}

void CollisionMonitor::TurnOn()
{
	if (m_IsEnabled)
	{
		return;
	}
	m_IsEnabled = true;
	m_Collider->SetTrigger(true);
	SetSize(m_OriginalValues * EXPANSION);
	Holder().SetLayer(m_RagdollLayer);
	// Two kinematic bodies wouldn't detect each other, and the animation still moves this one.
	m_Rigidbody->SetKinematic(false);
	m_Rigidbody->SetUsesGravity(false);
	if (m_MonitorYPosition)
	{
		StartTask(WatchHeight());
	}
}

void CollisionMonitor::TurnOff(bool inUseGravity)
{
	if (!m_IsEnabled)
	{
		return;
	}
	m_IsEnabled = false;
	SetSize(m_OriginalValues);
	m_Collider->SetTrigger(false);
	m_Rigidbody->SetUsesGravity(inUseGravity);
}

void CollisionMonitor::Restart()
{
	TurnOff(true);
	m_Collider->SetTrigger(true);
	Holder().SetLayer(m_OriginalLayer);
	m_Rigidbody->SetKinematic(true);
}

void CollisionMonitor::HandleTriggerEntered(engine::Collider& inOther)
{
	// Only what also stops a ragdoll: not the character itself, the weapon and the mask that it drops, or the triggers
	// of the map's sectors. Some of them always overlap. The ground is left to `WatchHeight`, because the shins almost
	// touch it while the character still stands.
	const bool isGround = inOther.Bounds().Max().Y < m_RagdollSwitcher->Holder().Position().Y + STEP_HEIGHT;
	if (m_IsEnabled && !isGround && !inOther.IsTrigger() &&
	    engine::PhysicsLayers::CanCollide(Physics::Ragdoll, inOther.Holder().Layer()))
	{
		m_RagdollSwitcher->OnChildCollisionEnter(true);
	}
}

engine::Task CollisionMonitor::WatchHeight()
{
	while (true)
	{
		co_await engine::NextPhysicsStep();
		if (!m_IsEnabled || !m_RagdollSwitcher)
		{
			co_return;
		}
		if (std::abs(Holder().Position().Y - m_RagdollSwitcher->Holder().Position().Y) < GROUND_HEIGHT)
		{
			m_RagdollSwitcher->OnChildCollisionEnter(true);
			co_return;
		}
	}
}
