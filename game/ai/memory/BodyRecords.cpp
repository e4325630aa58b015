#include "game/ai/memory/BodyRecords.h"

#include "game/characters/records/BasicBrain.h"

#include <algorithm>
#include <cmath>

void DamageInfoList::AddDamage(BasicBrain* inBrain, float inDamage)
{
	for (DamageInfoPair& pair : m_List)
	{
		if (pair.DamageSource == inBrain && pair.HasSource == (inBrain != nullptr))
		{
			pair.AggregatedDamage += inDamage;
			return;
		}
	}
	m_List.push_back({inBrain, inBrain != nullptr, inDamage});
}

float DamageInfoList::GetDamage(const BasicBrain* inBrain) const
{
	const auto found = std::find_if(m_List.begin(), m_List.end(), [&](const DamageInfoPair& inPair) {
		return inPair.DamageSource.Get() == inBrain && inPair.HasSource == (inBrain != nullptr);
	});
	return found != m_List.end() ? found->AggregatedDamage : 0.0f;
}

void DamageInfoList::ReduceDamage(float inDecrement)
{
	for (DamageInfoPair& pair : m_List)
	{
		pair.AggregatedDamage = std::max(0.0f, pair.AggregatedDamage - inDecrement);
	}
}

void DamageInfoList::Reset()
{
	for (DamageInfoPair& pair : m_List)
	{
		pair.AggregatedDamage = 0.0f;
	}
}

bool AIPathHistory::Update(const engine::Vector3& inPosition)
{
	if (!(LastValue() == engine::Vector3::Zero()) && engine::Distance(LastValue(), inPosition) < m_SamplingDistance)
	{
		return false;
	}
	Add(inPosition);
	return true;
}

std::vector<engine::Vector3> AIPathHistory::GetLastNItems(int inCount) const
{
	std::vector<engine::Vector3> items;
	for (int i = 0; i < inCount; ++i)
	{
		const engine::Vector3 item = GetLastItem(i);
		if (!(item == engine::Vector3::Zero()))
		{
			items.push_back(item);
		}
	}
	return items;
}

void DistanceInfo2::ResetValue(engine::SceneObject& inTransform, const engine::Vector3& inTargetPosition)
{
	m_IsValid = true;
	m_Transform = inTransform;
	m_TargetPosition = inTargetPosition;
	ForceUpdate();
}

void DistanceInfo2::ForceUpdate()
{
	if (m_Transform)
	{
		m_Distance2 = (m_TargetPosition - m_Transform->Position()).SquaredLength();
		m_Distance = std::sqrt(m_Distance2);
	}
}
