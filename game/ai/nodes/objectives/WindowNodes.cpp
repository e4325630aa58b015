#include "game/ai/nodes/objectives/WindowNodes.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/match/heist/GlassStatus.h"

#include <algorithm>

using engine::Vector3;

namespace
{

const engine::Registration<AIWindowManager> AI_WINDOW_MANAGER_REGISTRATION("AIWindowManager");
const engine::Registration<AIWindowCollision> AI_WINDOW_COLLISION_REGISTRATION("AIWindowCollision");

// A pane may transfer its damage to another object, which then is the one that breaks.
bool IsWindowBroken(const engine::SceneObject& inWindow)
{
	const auto* const status = inWindow.GetComponent<ObjectStatus>();
	if (status == nullptr || !status->IsDeath())
	{
		return false;
	}
	const auto& targets = status->TransferTargets();
	return targets.empty() || !targets.front().m_Target || targets.front().m_Target->IsDeath();
}

} // namespace

void AIWindowManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Windows", &AIWindowManager::m_Windows);
}

void AIWindowManager::HandleStarted()
{
	for (const GlassStatus* glass :
	     m_Windows.empty() ? engine::FindComponents<GlassStatus>() : std::vector<GlassStatus*>())
	{
		for (const engine::Collider* pane : glass->Holder().GetComponentsInChildren<engine::Collider>())
		{
			if (!pane->IsTrigger())
			{
				m_Windows.emplace_back(pane->Holder());
			}
		}
	}
}

std::vector<engine::SceneObject*> AIWindowManager::GetListOfBreakableWindows() const
{
	std::vector<engine::SceneObject*> windows;
	for (const engine::Ref<engine::SceneObject>& window : m_Windows)
	{
		if (window && window->IsActiveSelf() && !IsWindowBroken(*window))
		{
			windows.push_back(window.Get());
		}
	}
	return windows;
}

void AIWindowCollision::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ObjectStatus", &AIWindowCollision::m_ObjectStatus);
}

void AIWindowCollision::HandleStarted()
{
	if (!NetworkingUtilities::IsServer())
	{
		if (auto* box = GetComponent<engine::BoxCollider>())
		{
			box->SetEnabled(false);
		}
		SetEnabled(false);
	}
}

void AIWindowCollision::HandleTriggerEntered(engine::Collider& inCollider)
{
	constexpr float BROKEN = -1000.0f;
	constexpr int BODY_LAYERS =
	    Physics::Bit(Physics::FriendTriggerCollider) | Physics::Bit(Physics::EnemyTriggerCollider);
	if (m_ObjectStatus && (Physics::Bit(inCollider.Holder().Layer()) & BODY_LAYERS) != 0)
	{
		m_ObjectStatus->SetHPDoDamage(BROKEN);
	}
}

void DesireShootOnWindows::OnTick(float)
{
	m_ActualDesirability = 0;
	const AIWindowManager* const manager = AIWindowManager::Instance();
	if (manager == nullptr || Resources() == nullptr || !m_HumanMemory.RootTransform || !m_HumanMemory.ChestTransform)
	{
		return;
	}
	const std::vector<engine::SceneObject*> windows = manager->GetListOfBreakableWindows();
	if (!windows.empty())
	{
		constexpr int LOOK_EVERY = 10; // ticks
		if (m_FrameCounter != 0 && m_FrameCounter % LOOK_EVERY == 0)
		{
			m_Window = FindWindow(windows);
		}
		++m_FrameCounter;
	}
	if (windows.empty() || m_Window == Vector3::Zero())
	{
		// Only resets values that this desire has set.
		if (Resources()->IsShootingOnWindow.GetValue())
		{
			ResetResources();
		}
		return;
	}
	const bool isShooting = Resources()->IsShootingOnWindow.GetValue() && m_DesirabilityWhileShooting != 0;
	m_ActualDesirability = isShooting ? m_DesirabilityWhileShooting : m_Desirability;
	TryWrite(Resources()->WindowTargetTransform, m_Window);
	TryWrite(Resources()->IsShootingOnWindow, true);
}

// Returns the centre of the nearest visible window in front of the character, or zero.
Vector3 DesireShootOnWindows::FindWindow(const std::vector<engine::SceneObject*>& inWindows) const
{
	constexpr float REACH = 3.0f; // metres
	constexpr float IN_FRONT = 0.9f;
	constexpr float RAY_ADDITION = 0.005f;
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const Vector3 chest = ChestPositionOf(m_HumanMemory);
	Vector3 nearest;
	float nearestDistance = REACH;
	for (const engine::SceneObject* window : inWindows)
	{
		const auto* const pane = window->GetComponent<engine::Collider>();
		const Vector3 center = pane != nullptr ? pane->Bounds().Center : Vector3::Zero();
		const float distance = engine::Distance(center, me);
		if (!(center == Vector3::Zero()) && distance < REACH && distance <= nearestDistance &&
		    engine::Dot((center - chest).Normalized(), m_HumanMemory.RootTransform->Forward()) >= IN_FRONT &&
		    HasLineOfSight(chest, center, SIGHT_LAYERS, RAY_ADDITION))
		{
			nearest = center;
			nearestDistance = distance;
		}
	}
	return nearest;
}

void DesireShootOnWindows::ResetResources()
{
	TryWrite(Resources()->IsShootingOnWindow, false);
	TryWrite(Resources()->AttackShoot, false);
	TryWrite(Resources()->WindowTargetTransform, Vector3::Zero());
	TryWrite(Resources()->LookDirection, Vector3::Zero());
}

void BehaviorShootOnWindows::OnTick(float)
{
	if (Resources() == nullptr || !m_HumanMemory.ChestTransform)
	{
		return;
	}
	HumanResources& resources = *Resources();
	if (!LockAll(resources.LookDirection, resources.AttackShoot))
	{
		return;
	}
	const Vector3 window = resources.WindowTargetTransform.GetValue();
	const bool hasWindow = !(window == Vector3::Zero());
	m_HumanMemory.Targets.RecommendedTargetPosition = window;
	resources.LookDirection.SetValue(
	    hasWindow ? (window - ChestPositionOf(m_HumanMemory)).Normalized() : Vector3::Zero(), this);
	resources.AttackShoot.SetValue(hasWindow, this);
}

void BehaviorShootOnWindows::OnDeactivate()
{
	m_HumanMemory.Targets.RecommendedTargetPosition = {};
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->LookDirection, Vector3::Zero());
		TryWrite(Resources()->AttackShoot, false);
		TryWrite(Resources()->WindowTargetTransform, Vector3::Zero());
	}
}
