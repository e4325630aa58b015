#include "game/ai/nodes/HumanNodes.h"

#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/core/scene/Physics.h"
#include "game/fx/impacts/SoundParticleMaterial.h"

#include <algorithm>
#include <stdexcept>

HumanMemory& RequireHumanMemory(BaseMemory& inMemory)
{
	auto* const memory = dynamic_cast<HumanMemory*>(&inMemory);
	if (memory == nullptr)
	{
		throw std::invalid_argument("This node requires the brain of a human");
	}
	return *memory;
}

bool HumanBehavior::MoveToStand()
{
	HumanResources& resources = *Resources();
	TryWrite(resources.Crouch, false);
	TryWrite(resources.LeanPose, EnemyDefs::LeanPose::None);
	return resources.ActualLeanPose.GetValue() == EnemyDefs::LeanPose::None &&
	       resources.IsCrouching.GetValue() == EnemyDefs::ActualCrouch::Standing;
}

bool HumanBehavior::LockLookAndShot()
{
	return LockAll(Resources()->LookTransform, Resources()->AttackShoot);
}

bool HumanBehavior::CanMove()
{
	return Resources() != nullptr && Resources()->MovePosition.TryToLock(this) && MoveToStand();
}

void HumanBehavior::StopMoving()
{
	Resources()->MovePosition.SetValue({}, this);
}

void HumanBehavior::StopLookingAtHiddenEnemy()
{
	constexpr float SEEN_DISTANCE2 = 5.0f; // squared metres
	constexpr float RAY_LENGTH = 2.0f;
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	if (enemy == nullptr)
	{
		return;
	}
	const engine::Vector3 chest = ChestPositionOf(m_HumanMemory);
	const engine::Vector3 way = (ChestPositionOf(*enemy) - chest).Normalized() * RAY_LENGTH;
	if ((RootPositionOf(*enemy) - RootPositionOf(m_HumanMemory)).SquaredLength() > SEEN_DISTANCE2 ||
	    !HasLineOfSight(chest, chest + way, STATIC_SIGHT_LAYERS))
	{
		TryWrite(Resources()->LookTransform, nullptr);
		TryWrite(Resources()->LookDirection, engine::Vector3::Zero());
	}
}

engine::Vector3 RootPositionOf(const BaseMemory& inMemory)
{
	return inMemory.RootTransform ? inMemory.RootTransform->Position() : engine::Vector3::Zero();
}

engine::Vector3 ChestPositionOf(const HumanMemory& inMemory)
{
	return inMemory.ChestTransform ? inMemory.ChestTransform->Position() : RootPositionOf(inMemory);
}

HumanMemory* TargetHumanOf(const HumanMemory& inMemory)
{
	const auto* const target = dynamic_cast<const HumanBrain*>(inMemory.Targets.RecommendedTarget.Get());
	return target != nullptr && target->HumanMemory().RootTransform ? &target->HumanMemory() : nullptr;
}

bool HasEnemyInRange(const HumanMemory& inMemory, float inRange, std::vector<DistanceInfo>& ioList)
{
	ioList.clear();
	if (const TeamAIManager* manager = TeamAIManager_Component::Instance();
	    manager != nullptr && inMemory.RootTransform)
	{
		manager->GetMyEnemiesInRange(inMemory.AI_ID.Side, *inMemory.RootTransform, inRange, ioList);
	}
	return !ioList.empty();
}

engine::Vector3 FlatDirection(const engine::Vector3& inVector)
{
	return engine::Vector3{inVector.X, 0.0f, inVector.Z}.Normalized();
}

bool HasLineOfSight(const engine::Vector3& inFrom, const engine::Vector3& inTo, int inLayers, float inAddition)
{
	const engine::Vector3 way = inTo - inFrom;
	return !RaycastThroughGlass({inFrom, way}, way.Length() + inAddition, inLayers);
}

bool HasBulletOnlyObstacle(const engine::Vector3& inFrom, const engine::Vector3& inTo)
{
	// Characters can stand inside such an obstacle. Then bullets hit the body first.
	constexpr float BODY_RADIUS = 0.2f; // metres
	const engine::Vector3 way = inTo - inFrom;
	const auto hits = engine::PhysicsWorld::RaycastAll({inFrom, way}, std::max(way.Length() - BODY_RADIUS, 0.0f),
	                                                   Physics::Bit(Physics::DynamicSmall));
	// Ignores thrown and deployed objects, which are on the same layer.
	return std::any_of(hits.begin(), hits.end(), [](const engine::RayHit& inHit) {
		return inHit.Collider->Body() == nullptr &&
		       inHit.Collider->Holder().GetComponent<engine::CharacterController>() == nullptr;
	});
}
