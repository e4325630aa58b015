#include "game/ai/nodes/moving/SidestepNodes.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/characters/records/BasicBrain.h"

using engine::Vector3;

void BehaviorSidestep::OnTick(float)
{
	const double now = engine::Time::Now();
	if (Resources() == nullptr || now < m_NextStepTimeStamp || Resources()->IsInCover.GetValue() || !IsSeen() ||
	    !CanMove())
	{
		return;
	}
	m_NextStepTimeStamp = now + engine::Random::Range(0.8f, 2.0f);
	if (const Vector3 place = FindStep(); !(place == Vector3::Zero()))
	{
		Resources()->MovePosition.SetValue(place, this);
	}
}

bool BehaviorSidestep::IsSeen() const
{
	constexpr float FARTHEST = 20.0f; // metres
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	return enemy != nullptr && enemy->OwnerBrain->IsAlive() &&
	       engine::Distance(RootPositionOf(*enemy), RootPositionOf(m_HumanMemory)) < FARTHEST &&
	       IsSightFree(ChestPositionOf(m_HumanMemory), ChestPositionOf(*enemy), SIGHT_LAYERS);
}

Vector3 BehaviorSidestep::FindStep() const
{
	constexpr float SHORTEST = 0.7f; // metres
	const HumanMemory& enemy = *TargetHumanOf(m_HumanMemory);
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const Vector3 toChest = ChestPositionOf(m_HumanMemory) - me;
	const Vector3 ahead = FlatDirection(RootPositionOf(enemy) - me);
	const Vector3 aside = engine::Cross(Vector3::Up(), ahead) * engine::Random::Range(1.0f, 2.2f);
	const float side = engine::Random::Value() < 0.5f ? -1.0f : 1.0f;
	for (const Vector3& place : AIUtils::SnapToNavmesh({me + aside * side, me - aside * side}))
	{
		// From there he can go on firing.
		if (engine::Distance(place, me) > SHORTEST && IsSightFree(me + toChest, place + toChest, SIGHT_LAYERS) &&
		    IsSightFree(place + toChest, ChestPositionOf(enemy), SIGHT_LAYERS))
		{
			return place;
		}
	}
	return {};
}
