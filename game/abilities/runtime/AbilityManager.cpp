/*
 * Keeps a character's active abilities in the order of their registration, which decides their
 * buttons. An ability registers when it is enabled; the manager then follows its events to know
 * which one is being prepared. On the server it also creates a network entity per ability, whose
 * AbilityProgressHandler runs the loading and the use, and tells clients which abilities exist.
 * m_AbilityHolders links each ability to its handler, for the cleanup on removal and for stopping
 * a use on death.
 */
#include "game/abilities/runtime/AbilityManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/abilities/runtime/AbilityProgressHandler.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/server/roster/ClientManager.h"

#include <stdexcept>

using Settings::ActionControlType;

namespace
{

const engine::Registration<AbilityManager> ABILITY_MANAGER_REGISTRATION("AbilityManager");

// Returns the index of the button's ability.
std::size_t IndexOf(ActionControlType inControl)
{
	// The inverse of GetAbilityActionControlFromIndex. A new button has to be added to both and to
	// the check in GetAbility.
	switch (inControl)
	{
	case ActionControlType::SpecialAbility:
		return 0;
	case ActionControlType::SpecialAbility2:
		return 1;
	default:
		throw std::invalid_argument("Invalid ActionControlType: " + std::string(engine::EnumName(inControl)));
	}
}

} // namespace

void AbilityManager::HandleCreated()
{
	if (NetworkingUtilities::IsController(*this))
	{
		s_CurrentClient = this;
	}
	if (!NetworkingUtilities::IsServer())
	{
		return;
	}
	// Clients that join later learn of the existing abilities through this event.
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->OnClientCreated.Add(this, &AbilityManager::HandleClientCreated);
	}
	// Stays null on clients, so HandleUsed reports uses only on the server.
	m_PlayerGameData = GetComponent<PlayerGameData>();
	if (m_PlayerGameData && m_PlayerGameData->PlayerState() != nullptr)
	{
		m_PlayerGameData->PlayerState()->OnDestruction.Add(this, &AbilityManager::HandleDeath);
	}
}

void AbilityManager::HandleDestroyed()
{
	// When the teams swap sides, the player's next body may exist already.
	if (s_CurrentClient.Get() == this)
	{
		s_CurrentClient = nullptr;
	}
}

// --- Registration ---

int AbilityManager::RegisterActiveAbility(AbilityBase& inAbility)
{
	m_Abilities.emplace_back(inAbility);
	inAbility.OnAbilityUsed.Add(this, &AbilityManager::HandleUsed);
	inAbility.OnAbilityFinishedPreparing.Add(this, &AbilityManager::HandleFinishedPreparing);
	inAbility.OnAbilityFinished.Add(this, &AbilityManager::HandleFinished);
	// The first ability gets index 0 and so SpecialAbility, the second gets 1 and SpecialAbility2.
	// A third makes the lookup of its button throw.
	const int index = static_cast<int>(m_Abilities.size()) - 1;
	StartTask(RaiseAbilityRegistered(GetAbilityActionControlFromIndex(index)));
	if (NetworkingUtilities::IsServer())
	{
		// The entity is created a physics step later, while the clients are told of the ability at
		// once.
		StartTask(CreateSynchronization(inAbility));
		SendRegisterEventToOthers(inAbility.AbilityType());
	}
	return index;
}

void AbilityManager::UnregisterActiveAbility(AbilityBase& inAbility)
{
	inAbility.OnAbilityUsed.Remove(this, &AbilityManager::HandleUsed);
	inAbility.OnAbilityFinishedPreparing.Remove(this, &AbilityManager::HandleFinishedPreparing);
	inAbility.OnAbilityFinished.Remove(this, &AbilityManager::HandleFinished);
	const auto isIt = [&](const auto& inEach) { return inEach.Get() == &inAbility; };
	std::erase_if(m_Abilities, isIt);
	if (NetworkingUtilities::IsServer())
	{
		// Needs the holders, so it must run before they are erased below.
		DestroySynchronization(inAbility);
	}
	std::erase_if(m_AbilityHolders, [&](const AbilityHolder& inEach) { return isIt(inEach.m_AbilityBase); });
	OnAbilityUnregistered(inAbility.AbilityType());
}

void AbilityManager::HandleUsed(AbilityBase& inAbility, BasicBrain*)
{
	// From here IsAnyAbilityPreparing returns true, until the ability reports the end of its
	// preparation or of its use.
	m_PreparingAbility = inAbility;
	if (m_PlayerGameData)
	{
		m_PlayerGameData->OnAbilityUsed();
	}
}

void AbilityManager::PurgeAllAbilities()
{
	// Destroyed abilities leave null references, which the loop below would dereference.
	std::erase_if(m_Abilities, [](const engine::Ref<AbilityBase>& inEach) { return !inEach; });
	// Each pass erases at least the front entry, so the loop ends. A range loop would break, as
	// the vector changes with each call.
	while (!m_Abilities.empty())
	{
		UnregisterActiveAbility(*m_Abilities.front());
	}
	m_PreparingAbility = nullptr;
	m_AbilityTypes.clear();
}

engine::Task AbilityManager::RaiseAbilityRegistered(ActionControlType inControl)
{
	// The wait lets HandleEnabled store the button first, as it gets the index only when the
	// registration returns.
	co_await engine::NextFrame();
	OnAbilityRegistered(inControl);
}

void AbilityManager::AddAbilityHolder(AbilityBase& inAbility, AbilityProgressHandler& inHandler,
                                      engine::NetEntity* inEntity)
{
	m_AbilityHolders.push_back({inAbility, inHandler, inEntity});
	StartTask(RaiseAbilityHolderAdded());
}

engine::Task AbilityManager::RaiseAbilityHolderAdded()
{
	co_await engine::NextFrame();
	OnAbilityHolderAdded();
}

void AbilityManager::HandleFinished(AbilityBase& inAbility)
{
	// Another ability may be in preparation by now, so an ability clears only its own mark.
	if (m_PreparingAbility.Get() == &inAbility)
	{
		m_PreparingAbility = nullptr;
	}
}

// --- Buttons ---

ActionControlType AbilityManager::GetAbilityActionControlFromIndex(int inIndex)
{
	switch (inIndex)
	{
	case 0:
		return ActionControlType::SpecialAbility;
	case 1:
		return ActionControlType::SpecialAbility2;
	default:
		throw std::invalid_argument("Invalid Ability Index: " + std::to_string(inIndex));
	}
}

AbilityBase* AbilityManager::GetAbility(ActionControlType inControl) const
{
	// Other controls give nullptr here, whereas IndexOf would throw.
	if (inControl != ActionControlType::SpecialAbility && inControl != ActionControlType::SpecialAbility2)
	{
		return nullptr;
	}
	const std::size_t index = IndexOf(inControl);
	return index < m_Abilities.size() ? m_Abilities[index].Get() : nullptr;
}

AbilityType AbilityManager::GetAbilityTypeFromActionControl(ActionControlType inControl) const
{
	const std::size_t index = IndexOf(inControl);
	// Reads the types passed to SetAbilityTypes, not the registered abilities, so it can answer
	// before an ability registers.
	return index < m_AbilityTypes.size() ? m_AbilityTypes[index] : AbilityType::Unknown;
}

// --- The server ---

engine::Task AbilityManager::CreateSynchronization(engine::Ref<AbilityBase> inAbility)
{
	co_await engine::NextPhysicsStep();
	// The ability may have been removed in the meantime.
	if (!inAbility || !inAbility->IsRunning())
	{
		co_return;
	}
	engine::NetEntity& entity = engine::Network::Instantiate(NetTemplates::NetAbilityState);
	const ClientHolder* client = ClientManager::GetClient(AbilityBase::GetNetEntity(&Holder()));
	if (client != nullptr && client->m_Connection)
	{
		entity.AssignControl(*client->m_Connection);
	}
	else
	{
		engine::Log::Error("Fatal Error - no client found! - Ability will not work for this client!");
	}
	auto& handler = *entity.GetComponent<AbilityProgressHandler>();
	// Must come before StartLoading, which takes the recharge time from the ability and would
	// count it as 0 without one.
	handler.SetAbility(inAbility.Get());
	handler.StartLoading();
	AddAbilityHolder(*inAbility, handler, &entity);
}

void AbilityManager::DestroySynchronization(const AbilityBase& inAbility)
{
	// Only stops and destroys. The caller erases the holders afterwards, so the loop doesn't
	// change the vector it runs over.
	for (const AbilityHolder& holder : m_AbilityHolders)
	{
		if (holder.m_AbilityBase.Get() != &inAbility)
		{
			continue;
		}
		if (holder.m_ProgressHandler)
		{
			holder.m_ProgressHandler->StopExecution();
		}
		if (holder.m_Entity && holder.m_Entity->IsAttached())
		{
			engine::Network::Destroy(holder.m_Entity->Holder());
		}
	}
}

void AbilityManager::HandleDeath(float, DestructionDefs::DamageType, const HitInfo*)
{
	for (const AbilityHolder& holder : m_AbilityHolders)
	{
		// Abilities that are loading go on doing so. Stopping a use makes the handler's Use task
		// leave its loop and begin the cooldown.
		if (holder.m_ProgressHandler &&
		    holder.m_ProgressHandler->State() == AbilityProgressHandler::AbilityState::Using)
		{
			holder.m_ProgressHandler->StopExecution();
		}
	}
}

void AbilityManager::HandleClientCreated(ClientHolder& inClient)
{
	for (const engine::Ref<AbilityBase>& ability : m_Abilities)
	{
		if (ability && inClient.m_Connection)
		{
			SendRegisterEventTo(*inClient.m_Connection, ability->AbilityType());
		}
	}
}

void AbilityManager::SendRegisterEventTo(engine::Connection& inClient, AbilityType inType)
{
	if (inType != AbilityType::Unknown)
	{
		const auto event = Player_AbilityRegisterEvent::Create(&inClient);
		event->SetAbilityID(static_cast<int>(inType));
		engine::Network::Send(event);
	}
}

void AbilityManager::SendRegisterEventToOthers(AbilityType inType)
{
	if (inType != AbilityType::Unknown)
	{
		const auto event = Player_AbilityRegisterEvent::Create(engine::EventTargets::Others);
		event->SetAbilityID(static_cast<int>(inType));
		engine::Network::Send(event);
	}
}
