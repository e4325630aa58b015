/*
 * On creation, gathers the emitters that the listed spawning triggers send messages to and copies
 * the listed respawners, refusing a setup with neither. When a collider enters, it switches all of
 * these off and removes the last enemy of each emitter, unless that enemy is inside an excluded
 * shape. The emitters of a respawner are read at that moment, so respawners added later through
 * AddRespawner count too.
 */
#include "unused/ai/spawning/Despawner.h"

#include "engine/core/Fields.h"
#include "game/core/maths/Math.h"
#include "unused/ai/spawning/EmitterRespawner.h"
#include "unused/ai/spawning/EnemyRespawner.h"
#include "unused/ai/spawning/EnemySpawningTrigger.h"
#include "unused/characters/models/PooledEnemy.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

using engine::Vector3;

namespace
{

const engine::Registration<Despawner> DESPAWNER("Despawner");

constexpr float OUT_OF_SIGHT = 1000.0f;

} // namespace

void Despawner::ExcludeShape::Describe(engine::RecordDescription<ExcludeShape>& outRecord)
{
	outRecord.Field("m_Origin", &ExcludeShape::m_Origin);
	outRecord.Field("m_Shape", &ExcludeShape::m_Shape);
}

void Despawner::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SpawningTriggers", &Despawner::m_SpawningTriggers);
	outType.Field("m_Respawners", &Despawner::m_Respawners);
	outType.Field("m_ExcludeShapes", &Despawner::m_ExcludeShapes);
	outType.Field("m_TriggerCount", &Despawner::m_TriggerCount);
}

// Disables the component before the throw, as nothing after the throw would run.
void Despawner::Refuse(const char* inProblem)
{
	SetEnabled(false);
	throw std::runtime_error("[" + Holder().Name() + "]: " + inProblem);
}

void Despawner::HandleCreated()
{
	if (m_SpawningTriggers.empty() && m_Respawners.empty())
	{
		Refuse("m_SpawnerSensors/m_Respawners object is EMPTY!");
	}
	GatherEmitters();
	m_RespawnersToDisable.insert(m_RespawnersToDisable.end(), m_Respawners.begin(), m_Respawners.end());
}

void Despawner::GatherEmitters()
{
	for (const engine::Ref<EnemySpawningTrigger>& trigger : m_SpawningTriggers)
	{
		if (!trigger)
		{
			Refuse("Spawner is NULL!");
		}
		for (const auto& receiver : trigger->MessageReceivers())
		{
			// Receivers that aren't emitters give null here and are skipped.
			auto* emitter = dynamic_cast<EnemyEmitterBase*>(receiver.Get());
			// An emitter shared by two triggers is stored once.
			const bool isKnown = std::any_of(m_EmittersToDisable.begin(), m_EmittersToDisable.end(),
			                                 [&](const auto& inKnown) { return inKnown.Get() == emitter; });
			if (emitter != nullptr && !isKnown)
			{
				m_EmittersToDisable.emplace_back(*emitter);
			}
		}
	}
}

void Despawner::HandleDeSpawn()
{
	std::vector<PooledEnemy*> candidates;
	const auto switchOff = [&](EnemyEmitterBase* outEmitter) {
		if (outEmitter != nullptr)
		{
			candidates.push_back(outEmitter->GetLastSpawnedObject());
			outEmitter->SetEnabled(false);
		}
	};
	for (const engine::Ref<EnemyEmitterBase>& emitter : m_EmittersToDisable)
	{
		switchOff(emitter.Get());
	}
	for (const engine::Ref<EnemyRespawner>& respawner : m_RespawnersToDisable)
	{
		if (respawner)
		{
			respawner->SetEnabled(false);
			for (const engine::Ref<EmitterRespawnerBase>& emitter : respawner->Emitters())
			{
				switchOff(emitter.Get());
			}
		}
	}
	for (PooledEnemy* enemy : candidates)
	{
		const bool stays = enemy == nullptr ||
		                   std::any_of(m_ExcludeShapes.begin(), m_ExcludeShapes.end(),
		                               [&](const ExcludeShape& inShape) { return IsInside(inShape, enemy->Holder()); });
		if (!stays)
		{
			DeSpawn(*enemy);
		}
	}
	// With a count of 2, the first entry leaves 1 and the second reaches 0, which deactivates the
	// whole object.
	if (--m_TriggerCount <= 0)
	{
		Holder().SetActive(false);
	}
}

void Despawner::DeSpawn(PooledEnemy& outEnemy)
{
	// Lifts the enemy by 1000 units first, so it isn't at its old place when it is deactivated.
	outEnemy.Holder().SetPosition(outEnemy.Holder().Position() + Vector3::Up() * OUT_OF_SIGHT);
	outEnemy.Deactivate(true);
}

bool Despawner::IsInside(const ExcludeShape& inShape, const engine::SceneObject& inTransform)
{
	if (!inShape.m_Origin)
	{
		return false;
	}
	const Vector3 scale = inShape.m_Origin->LocalScale();
	// The X scale is the diameter: a scale of 4 gives radius 2, and an enemy exactly 2 away counts
	// as outside.
	const float radius = scale.X * 0.5f;
	Vector3 offset = inTransform.Position() - inShape.m_Origin->Position();
	switch (inShape.m_Shape)
	{
	case Shape::Sphere:
		return offset.SquaredLength() < radius * radius;
	case Shape::Cone:
	{
		// The height limit holds on both sides of the origin: a Y scale of 3 covers from 3 below
		// to 3 above.
		const float height = std::abs(offset.Y);
		offset.Y = 0.0f;
		return height <= scale.Y && offset.SquaredLength() < radius * radius;
	}
	case Shape::BoundingBox:
		return Math::GetBoundingBox(*inShape.m_Origin).Contains(inTransform.Position());
	}
	return false;
}
