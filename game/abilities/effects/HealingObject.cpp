#include "game/abilities/effects/HealingObject.h"

#include "engine/core/Fields.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/Participant.h"

#include <algorithm>

namespace
{

const engine::Registration<HealingObject> HEALING_REGISTRATION("HealingObject");

constexpr float HEALING_INTERVAL = 1.0f;
constexpr float SHOWING_INTERVAL = 0.5f;
constexpr float TOO_NEAR_TO_SHOW = 0.5f;
constexpr float RESET_MARGIN = 2.0f; // beyond the range
constexpr float PARTICLE_SECONDS = 6.0f;

} // namespace

void HealingObject::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_HPPerSecond", &HealingObject::m_HPPerSecond);
	outType.Field("m_Range", &HealingObject::m_Range);
	outType.Field("m_ParticleSystem", &HealingObject::m_ParticleSystem);
}

void HealingObject::HandleEnabled()
{
	StartTask(NetworkingUtilities::HasAuthority() ? HealInRange() : ShowHealing());
}

void HealingObject::Heal(ObjectStatus& outStatus, float inHealth)
{
	if (!outStatus.IsDeath() && outStatus.ActualHP() < outStatus.MaximumHP())
	{
		outStatus.SetHPDoDamage(std::clamp(outStatus.ActualHP() + inHealth, 0.0f, outStatus.MaximumHP()));
	}
}

// --- With authority ---

engine::Task HealingObject::HealInRange()
{
	while (IsEnabled())
	{
		co_await engine::Seconds(HEALING_INTERVAL);
		if (!IsEnabled())
		{
			co_return;
		}
		if (ClientManager::Instance() == nullptr)
		{
			HealLocalPlayer();
		}
		else
		{
			HealParticipants();
		}
	}
}

void HealingObject::HealIfNear(const engine::SceneObject* inCharacter) const
{
	if (inCharacter == nullptr || engine::Distance(inCharacter->Position(), Holder().Position()) > m_Range)
	{
		return;
	}
	if (auto* status = inCharacter->GetComponentInChildren<ObjectStatus>(true))
	{
		Heal(*status, m_HPPerSecond);
	}
}

void HealingObject::HealParticipants() const
{
	for (const Participant& participant : Participant::All())
	{
		if (participant.Side == m_Side)
		{
			HealIfNear(participant.Body);
		}
	}
}

void HealingObject::HealLocalPlayer() const
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player != nullptr && player->MultiplayerSide() == m_Side)
	{
		HealIfNear(player->HumanTransform());
	}
}

// --- On clients ---

engine::Task HealingObject::ShowHealing()
{
	while (IsEnabled())
	{
		co_await engine::Seconds(SHOWING_INTERVAL);
		const TeamAIManager* manager = TeamAIManager_Component::Instance();
		if (!IsEnabled() || manager == nullptr)
		{
			continue;
		}
		std::vector<DistanceInfo> near;
		manager->GetBrainsInRange(Holder(), m_Range, near);
		SpawnParticles(near);
		const float farthest = m_Range + RESET_MARGIN;
		std::erase_if(m_BasicBrains, [&](const engine::Ref<BasicBrain>& inEach) {
			return !inEach || TeamAIManager::GetDistance2(*inEach, Holder().Position()) > farthest * farthest;
		});
	}
}

void HealingObject::SpawnParticles(const std::vector<DistanceInfo>& inNear)
{
	for (DistanceInfo found : inNear)
	{
		BasicBrain* brain = found.Brain();
		const bool isKnown = std::any_of(m_BasicBrains.begin(), m_BasicBrains.end(),
		                                 [&](const engine::Ref<BasicBrain>& inEach) { return inEach.Get() == brain; });
		if (brain == nullptr || isKnown || found.Distance() < TOO_NEAR_TO_SHOW)
		{
			continue;
		}
		m_BasicBrains.emplace_back(brain);
		if (brain->Side == m_Side && m_ParticleSystem)
		{
			m_ParticleSystem.Instantiate(brain->Memory().GetReferenceTransform())->DestroyAfter(PARTICLE_SECONDS);
		}
	}
}
