#include "game/characters/health/HumanStatus.h"

#include "engine/core/Fields.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/BrainHolder.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/items/Rarity.h"
#include "game/match/modes/BattleManager.h"

#include <algorithm>
#include <utility>

using engine::BodyBone;

namespace
{
const engine::Registration<HumanStatus> HUMAN_STATUS_REGISTRATION("HumanStatus");
} // namespace

HumanStatus::HumanStatus() = default;
HumanStatus::~HumanStatus() = default;

void HumanStatus::Describe(engine::TypeDescription& outType)
{
	BodyPartStatus::Describe(outType);
	outType.Field("m_BodyPartStatuses", &HumanStatus::m_BodyPartStatuses);
}

BodyPartStatus* HumanStatus::GetChildBodyBone(BodyBone inBone) const
{
	for (const engine::Ref<BodyPartStatus>& part : m_BodyPartStatuses)
	{
		if (part && part->BoneType() == inBone)
		{
			return part.Get();
		}
	}
	return nullptr;
}

void HumanStatus::UpdateValues(int inLevel, Rarity inRarity)
{
	ResetHP(LevelStats::GetHp(inLevel, inRarity));
}

void HumanStatus::AddBodyPartStatus(BodyPartStatus& inPart)
{
	m_BodyPartStatuses.emplace_back(inPart);
}

RagdollController* HumanStatus::Ragdoll() const
{
	return m_RagdollController.Get();
}

void HumanStatus::SetRagdollController(engine::Ref<RagdollController> inController)
{
	m_RagdollController = std::move(inController);
}

void HumanStatus::ForceKillHuman(DamageType inType, const HitInfo* inHit)
{
	DoDamage(ActualHP() + ActualSP() + 1.0f, inType, inHit); // enough for shield and health
}

void HumanStatus::RecordDamageEvent(float inDamage, DamageType inType)
{
	// Several events can arrive before the next health update.
	m_PendingDamage = {inType, (m_PendingDamage ? m_PendingDamage->m_Left : ActualHP() + ActualSP()) - inDamage};
}

void HumanStatus::ApplyServerHealth(float inHealth)
{
	const std::optional<PendingDamage> blow = std::exchange(m_PendingDamage, std::nullopt);
	// No overkill if the character is alive on the server: it has more health there than estimated here.
	const float overkill = blow && inHealth <= 0.0f ? std::max(-blow->m_Left, 0.0f) : 0.0f;
	SetHPDoDamage(inHealth, blow ? blow->m_Type : DamageType::Script, overkill);
}

void HumanStatus::HandleCreated()
{
	BodyPartStatus::HandleCreated();
	const auto* holder = GetComponentInChildren<BrainHolder>();
	m_Brain = holder != nullptr ? holder->GetBrain() : nullptr;
	m_RagdollController = GetComponentInChildren<RagdollController>();
	SetupGoreCallbacks();
	UpdateValues(1, Rarity::Standard);
}

void HumanStatus::SetupGoreCallbacks()
{
	if (!m_RagdollController)
	{
		return;
	}
	for (BodyPartStatus* part : Holder().GetComponentsInChildren<BodyPartStatus>())
	{
		if (part->BoneType() != BodyBone::LastBone && m_RagdollController->PartHasGore(part->BoneType()))
		{
			const auto onDestroyed = [this, part](float, DamageType inType, const HitInfo* inHit) {
				HandlePartDestroyed(*part, inType, inHit);
			};
			m_DestructionDelegates.push_back({onDestroyed, part});
			part->OnDestruction.Add(m_DestructionDelegates.back().m_Delegate);
		}
	}
}

void HumanStatus::HandleEnabled()
{
	Listen(OnDestruction, &HumanStatus::HandleDestruction);
}

void HumanStatus::HandleDisabled()
{
	if (m_RagdollController)
	{
		m_RagdollController->RestoreAllParts();
	}
}

void HumanStatus::HandleDestroyed()
{
	for (const DelegateInfo& info : m_DestructionDelegates)
	{
		if (info.m_BodyPartStatus)
		{
			info.m_BodyPartStatus->OnDestruction.Remove(info.m_Delegate);
		}
	}
	m_DestructionDelegates.clear();
}

void HumanStatus::HandlePartDestroyed(BodyPartStatus& inPart, DamageType inType, const HitInfo* inHit)
{
	if (m_RagdollController)
	{
		m_RagdollController->HidePart(inPart.BoneType(), true, true);
	}
	if (inPart.BoneType() == BodyBone::Head)
	{
		HumanStatusOnHeadDestroyed(inPart, inType, inHit);
	}
	OnBodyPartDestroyed(inPart.BoneType(), inType, inHit);
}

void HumanStatus::HandleDestruction(float, DamageType, const HitInfo* inHit)
{
	BattleManager* battle = BattleManager::Instance();
	if (battle == nullptr || !m_Brain || m_Brain->Type == GameDefs::EnemyType::Empty)
	{
		return;
	}
	battle->RegisterToBattle(*m_Brain);
	battle->NotifyDeath(*m_Brain, inHit != nullptr ? inHit->m_SourceBrain.Get() : nullptr);
	if (!m_Brain->IsActive())
	{
		// A player's brain is disabled before this call. A disabled brain doesn't unregister itself from the battle.
		battle->Unregister(*m_Brain);
	}
}
