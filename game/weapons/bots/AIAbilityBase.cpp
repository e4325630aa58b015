/*
 * Shared part of all bot abilities: it finds the character, takes the ability's values, announces
 * the use and starts the effect. SetupAbility comes first, then Execute, which hands over to the
 * subclass's ExecuteInternal. The status checks are for effects that wait and must look again
 * afterwards.
 */
#include "game/weapons/bots/AIAbilityBase.h"

#include "engine/net/Connection.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanData.h"
#include "game/characters/records/HumanGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/roster/ClientHolder.h"

void AIAbilityBase::SetupAbility(::AbilityType inType)
{
	// The type and the character's data must be set before SetupAbilityValues, which uses the type
	// and the item level. Without the data, the level would be 1.
	AbilityType = inType;
	m_HumanData = GetComponentInParents<::HumanData>();
	m_HumanGameData = GetComponentInParents<::HumanGameData>();
	if (const AbilityCustomData* data = Find(inType))
	{
		SetupAbilityValues(*data);
	}
}

void AIAbilityBase::Execute()
{
	if (NetworkingUtilities::IsServer() && m_HumanGameData)
	{
		AbilityBase::SendUsedEvents(AbilityType, *m_HumanGameData, nullptr, m_Duration, 0.0f);
	}
	// Starts the effect without waiting for it, after the clients have been told.
	StartTask(ExecuteInternal());
}

void AIAbilityBase::SendUsedEventToClient(::AbilityType inType, const BasicBrain* inTarget,
                                          const ClientHolder& inClient) const
{
	if (inClient.m_Connection && m_HumanGameData)
	{
		AbilityBase::SendUsedEvent(*inClient.m_Connection, inType, *m_HumanGameData, inTarget, m_Duration, 0.0f);
	}
}

HumanStatus* AIAbilityBase::OwnStatus() const
{
	return m_HumanGameData ? m_HumanGameData->HumanState() : nullptr;
}

bool AIAbilityBase::IsDead() const
{
	// A missing status counts as death, so callers may use OwnStatus() once this has returned
	// false.
	return OwnStatus() == nullptr || OwnStatus()->IsDeath();
}

bool AIAbilityBase::IsInterrupted() const
{
	return IsDead() || !GameModeBase::AllowsShooting();
}

int AIAbilityBase::ItemLevel() const
{
	constexpr auto ABILITY = static_cast<std::size_t>(ClassBuild::LevelIndices::Ability);
	return m_HumanData ? m_HumanData->InventoryItemLevels()[ABILITY] : 1;
}
