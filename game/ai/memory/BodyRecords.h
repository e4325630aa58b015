#pragma once

#include "engine/core/SceneObject.h"
#include "game/ai/framework/CircularBuffer.h"

#include <vector>

class BasicBrain;

// How much a body has lately been hurt by whom. The body lets it fade.
class DamageInfoList
{
public:
	// Damage by nobody counts as one source as well.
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

// The last places where a body has been, each some distance from the one before.
class AIPathHistory final : public CircularBuffer<engine::Vector3>
{
public:
	AIPathHistory(int inCapacity, float inDistance)
	    : CircularBuffer(inCapacity, engine::Vector3::Zero()), m_SamplingDistance(inDistance)
	{
	}

	// Whether the place was far enough from the last one to be kept.
	bool Update(const engine::Vector3& inPosition);
	// The newest first.
	std::vector<engine::Vector3> GetLastNItems(int inCount) const;

private:
	float m_SamplingDistance;
};

// How far it was from an object to a place when somebody last looked.
class DistanceInfo2
{
public:
	DistanceInfo2(engine::SceneObject& inTransform, const engine::Vector3& inTargetPosition)
	{
		ResetValue(inTransform, inTargetPosition);
	}

	void ResetValue(engine::SceneObject& inTransform, const engine::Vector3& inTargetPosition);
	void ForceUpdate();
	float DistanceValue() const { return m_Distance; }
	float Distance2Value() const { return m_Distance2; }
	bool IsValid() const { return m_IsValid; }
	void SetIsValid(bool inIsValid) { m_IsValid = inIsValid; }

private:
	engine::Ref<engine::SceneObject> m_Transform;
	engine::Vector3 m_TargetPosition;
	float m_Distance = 0.0f;
	float m_Distance2 = 0.0f;
	bool m_IsValid = true;
};
