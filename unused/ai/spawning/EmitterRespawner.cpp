/*
 * Decides when a wave may use a spawn point: after its cooldown and, for the angle-limited kind,
 * only if the players are far enough away and within the set angles. The enemy's arrival starts
 * the next cooldown through OnEnemyEmitted.
 */
#include "unused/ai/spawning/EmitterRespawner.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <stdexcept>

namespace
{

const engine::Registration<EmitterRespawnerBase> EMITTER_RESPAWNER("EmitterRespawnerBase");
const engine::Registration<EnemyEmitterAngleLimited> ENEMY_EMITTER_ANGLE_LIMITED("EnemyEmitterAngleLimited");

constexpr float MIN_RANGE_VALUE = 0.8f;

} // namespace

void EmitterRespawnerBase::Describe(engine::TypeDescription& outType)
{
	EnemyEmitterBase::Describe(outType);
	outType.Field("m_MinimalRange", &EmitterRespawnerBase::m_MinimalRange);
	outType.Field("m_BlockEmit", &EmitterRespawnerBase::m_BlockEmit);
	outType.Field("m_NeighborEmitters", &EmitterRespawnerBase::m_NeighborEmitters);
}

bool EmitterRespawnerBase::CanEmit(const Players&, float& outDist2) const
{
	// -1 stands for no measured distance; this kind ignores the players.
	outDist2 = -1.0f;
	return CheckTime();
}

bool EmitterRespawnerBase::CheckDistance(const engine::SceneObject& inSource, float& outDist2) const
{
	outDist2 = (inSource.Position() - Holder().Position()).SquaredLength();
	// Compares squares: a range of 5 needs at least 25, and exactly 25 passes.
	return outDist2 >= m_MinimalRange * m_MinimalRange;
}

bool EmitterRespawnerBase::CheckTime() const
{
	return engine::Time::Now() >= m_NextAvailableEmit;
}

int EmitterRespawnerBase::GetSpawningObjectCount(const std::string&)
{
	throw std::logic_error("Not implemented: GetSpawningObjectCount of a respawner's emitter");
}

void EmitterRespawnerBase::OnTriggerMessage(TriggerDefs::Message, engine::SceneObject*)
{
	throw std::logic_error("Not implemented: OnTriggerMessage of a respawner's emitter");
}

void EmitterRespawnerBase::OnEnemyEmitted(const std::string&, PooledEnemy& inEnemy)
{
	// Counts from the enemy's arrival, not from the request: with a block of 5, arrival at 20
	// keeps the point closed until 25.
	m_NextAvailableEmit = engine::Time::Now() + m_BlockEmit;
	FireEnemySpawnedEvent(inEnemy);
}

void EnemyEmitterAngleLimited::Describe(engine::TypeDescription& outType)
{
	EmitterRespawnerBase::Describe(outType);
	outType.Field("m_Ranges", &EnemyEmitterAngleLimited::m_Ranges);
}

bool EnemyEmitterAngleLimited::CanEmit(const Players& inPlayers, float& outDist2) const
{
	outDist2 = -1.0f;
	// Stops at the first player who fails. With no players the test passes and outDist2 stays -1.
	return CheckTime() && std::all_of(inPlayers.begin(), inPlayers.end(), [&](const engine::SceneObject* inPlayer) {
		       engine::Vector3 direction = inPlayer->Position() - Holder().Position();
		       direction.Y = 0.0f;
		       // CheckDistance goes first because it writes the outDist2 tested next.
		       return CheckDistance(*inPlayer, outDist2) && outDist2 > 0.0f &&
		              CoverDefs::CheckRanges(direction.Normalized(), m_Ranges) > MIN_RANGE_VALUE;
	       });
}
