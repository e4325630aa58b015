#pragma once

#include "engine/core/SceneObject.h"
#include "game/ai/framework/CircularBuffer.h"

#include <vector>

class BasicBrain;

// Recent damage to a body, summed up by attacker. The body's controller lets it decay.
class DamageInfoList
{
public:
	// Damage without an attacker has an entry of its own, for nullptr.
	void AddDamage(BasicBrain* inBrain, float inDamage);
	float GetDamage(const BasicBrain* inBrain) const;
	void ReduceDamage(float inDecrement);
	void Reset();

private:
	struct DamageInfoPair
	{
		engine::Ref<BasicBrain> DamageSource;
		bool HasSource;
		float AggregatedDamage;
	};

	std::vector<DamageInfoPair> m_List;
};

// Ring buffer of a body's last positions, sampled at a minimum distance.
class AIPathHistory final : public CircularBuffer<engine::Vector3>
{
public:
	AIPathHistory(int inCapacity, float inDistance)
	    : CircularBuffer(inCapacity, engine::Vector3::Zero()), m_SamplingDistance(inDistance)
	{
	}

	// Returns whether the position was far enough from the last one to be stored.
	bool Update(const engine::Vector3& inPosition);

	// --- Not called yet ---
	// The newest first.
	std::vector<engine::Vector3> GetLastNItems(int inCount) const;

private:
	float m_SamplingDistance;
};

// Distance from an object to a position, measured once. ForceUpdate measures it again.
class DistanceInfo2
{
public:
	DistanceInfo2(engine::SceneObject& inTransform, const engine::Vector3& inTargetPosition)
	{
		ResetValue(inTransform, inTargetPosition);
	}

	void ResetValue(engine::SceneObject& inTransform, const engine::Vector3& inTargetPosition);
	void ForceUpdate();
	bool IsValid() const { return m_IsValid; }
	void SetIsValid(bool inIsValid) { m_IsValid = inIsValid; }

	// --- Not called yet ---
	float DistanceValue() const { return m_Distance; }
	float Distance2Value() const { return m_Distance2; }

private:
	engine::Ref<engine::SceneObject> m_Transform;
	engine::Vector3 m_TargetPosition;
	float m_Distance = 0.0f;
	float m_Distance2 = 0.0f;
	bool m_IsValid = true;
};
