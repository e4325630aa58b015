/*
 * Runs a use of an ability from request to cooldown. Execute checks whether the use is allowed,
 * takes the cost and starts HandleAbility, which announces the use, waits for the derived class's
 * StartAbilityTask and then sets the cooldown. m_AvailableIn carries the lock between uses: it is
 * infinite during a use and finite after it. The rest registers the ability with its
 * AbilityManager, tells clients about uses and creates or destroys deployed objects, on the
 * network or locally.
 */
#include "game/abilities/runtime/AbilityBase.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/input/actions/InputManager.h"
#include "game/match/modes/GameModeMetrics.h"
#include "game/match/modes/MatchLog.h"
#include "game/match/policies/RevivePolicy.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/server/roster/ClientManager.h"
#include "game/stats/analytics/ServerMetrics.h"

using InputSystem::InputManager;
using TimeManipulation::TimedObjectInfinite;
using TimeManipulation::TimedObjectNotCompensate;

AbilityBase::AbilityBase() : m_AvailableIn(std::make_unique<TimedObjectNotCompensate>())
{
}

AbilityBase::~AbilityBase() = default;

void AbilityBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AbilitySpeech", &AbilityBase::m_AbilitySpeech);
}

// --- Setup ---

void AbilityBase::SetupAbility(::AbilityType inType)
{
	m_AbilityType = inType;
	// Looked up before the values are set, because ItemLevel reads m_PlayerData.
	m_PlayerData = GetComponentInParents<::PlayerData>();
	m_PlayerGameData = GetComponentInParents<::PlayerGameData>();
	// Without data for the type, the values stay as they were.
	if (const AbilityCustomData* data = Find(inType))
	{
		SetupAbilityValues(*data);
	}
}

void AbilityBase::SetupAbilityValues(const AbilityCustomData& inData)
{
	Take(inData, m_AbilityType, ItemLevel());
}

// An ability with no PlayerData among its parents counts as level 1.
int AbilityBase::ItemLevel() const
{
	return m_PlayerData
	           ? m_PlayerData->InventoryItemLevels()[static_cast<std::size_t>(ClassBuild::LevelIndices::Ability)]
	           : 1;
}

void AbilityBase::HandleCreated()
{
	m_AbilityManager = GetComponentInParents<AbilityManager>();
}

void AbilityBase::HandleEnabled()
{
	// Abilities without a button don't register, so the manager doesn't hear their events.
	if (!IsActiveAbility() || !m_AbilityManager)
	{
		return;
	}
	m_InputButton = AbilityManager::GetAbilityActionControlFromIndex(m_AbilityManager->RegisterActiveAbility(*this));
	// In multiplayer the button reaches the ability through AbilityProgressHandler instead, so
	// that the server decides.
	if (!NetworkingUtilities::IsMultiplayerRunning())
	{
		InputManager::ListenToButton(this, m_InputButton, &AbilityBase::OnSpecialAbilityPressed);
	}
	m_IsAbilityRunning = false;
}

void AbilityBase::HandleDisabled()
{
	// Must come before the unregistration: the manager still listens then and can drop this
	// ability as the one being prepared. The exchange clears the flag before the listeners run.
	if (std::exchange(m_IsAbilityRunning, false))
	{
		OnAbilityFinished(*this);
	}
	if (IsActiveAbility() && m_AbilityManager)
	{
		m_AbilityManager->UnregisterActiveAbility(*this);
	}
	// Outdates the ID that a running StartAbilityTask was given.
	++m_AbilityTaskID;
}

void AbilityBase::SetIsAbilityEnabled(bool inIsEnabled)
{
	m_IsAbilityEnabled = inIsEnabled;
	OnAbilityEnabled(*this, inIsEnabled);
}

// --- Using it ---

void AbilityBase::OnSpecialAbilityPressed(const InputSystem::InputDefs::ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began && !m_IsAbilityRunning)
	{
		Execute();
	}
}

bool AbilityBase::CanBeAbilityUsed() const
{
	return m_AbilityManager && !m_AbilityManager->IsAnyAbilityPreparing();
}

bool AbilityBase::Execute()
{
	// Clients don't check the cooldown: they only show uses that the server has allowed.
	const bool isLoading = NetworkingUtilities::HasAuthority() && *m_AvailableIn > engine::Time::Now();
	const ::PlayerStatus* status = m_PlayerGameData ? m_PlayerGameData->PlayerState() : nullptr;
	// The order matters. MayUseOnServer dereferences m_PlayerGameData, which a non-null status
	// proves to exist, and it records a metric, so it comes last, when the other checks have
	// passed.
	if (!m_IsAbilityEnabled || isLoading || status == nullptr || status->IsDeath() || !MayUseOnServer())
	{
		return false;
	}
	// The cost is paid before the use starts, and the result true means only that it has started.
	TakeResources();
	m_PlayerGameData->OnPlayerActive();
	StartTask(HandleAbility());
	return true;
}

bool AbilityBase::MayUseOnServer() const
{
	// Only the server asks CanBeAbilityUsed here; elsewhere this check passes.
	if (!NetworkingUtilities::IsServer())
	{
		return true;
	}
	if (!CanBeAbilityUsed())
	{
		return false;
	}
	// A user without a client may still use the ability, but no metric is recorded.
	if (const ClientHolder* client = ClientManager::GetClient(&m_PlayerGameData->Holder()))
	{
		ServerMetrics::AbilityUsed(client->m_Connection.Get(), std::string(engine::EnumName(m_AbilityType)),
		                           GameModeMetrics::RoundID(), GameModeMetrics::MatchID());
	}
	return true;
}

engine::Task AbilityBase::HandleAbility()
{
	m_IsAbilityRunning = true;
	// Blocks a further Execute under authority until StartCooldown replaces it, however long the
	// use takes.
	m_AvailableIn = std::make_unique<TimedObjectInfinite>();
	BasicBrain* target = GetTarget();
	if (NetworkingUtilities::IsServer())
	{
		SendUsedEvents(m_AbilityType, *m_PlayerGameData, target, GetDuration(), GetForceMultiplier());
	}
	// On this event the manager marks the ability as being prepared, so it must be raised before
	// the task starts, which may report the end of the preparation.
	OnAbilityUsed(*this, target);
	Speak();
	const double start = engine::Time::Now();
	// HandleAbility goes on only when this task ends, so OnAbilityFinished and the cooldown depend
	// on StartAbilityTask coming to an end, also when its ID is outdated.
	const engine::TaskHandle use = StartTask(StartAbilityTask(++m_AbilityTaskID));
	co_await use;
	OnAbilityFinished(*this);
	m_IsAbilityRunning = false;
	StartCooldown(start);
}

// Overtime shortens the cooldown. An early end means that the user died; then the respawn delay shortens it.
void AbilityBase::StartCooldown(double inStart)
{
	// With a duration of 5 and a recast time of 20, a use of 5.5 seconds gives an overrun of 0.5
	// and a cooldown of 19.5. A use of 2 seconds gives -3, so a respawn delay of, say, 8 is taken
	// instead and leaves 12.
	auto overrun = static_cast<float>(engine::Time::Now() - inStart) - m_Duration;
	if (overrun < 0.0f)
	{
		overrun = RevivePolicy::SecondsOfRespawn(m_PlayerGameData->MultiplayerSide());
	}
	m_AvailableIn = std::make_unique<TimedObjectNotCompensate>(GetRecastTime() - overrun);
}

void AbilityBase::SendUsedEvents(::AbilityType inType, const HumanGameData& inUser, const BasicBrain* inTarget,
                                 float inDuration, float inForceMultiplier)
{
	MatchLog::LogAbility(inUser, inType);
	for (const ClientHolder* client : ClientManager::Clients())
	{
		// A client whose player has no body yet doesn't see other players either.
		const engine::SceneObject* body = client->m_PlayerSceneObject.Get();
		// Only users that are players count here; uses by other humans are sent even to a client
		// without a body.
		const bool isBlind = body == nullptr && dynamic_cast<const ::PlayerGameData*>(&inUser) != nullptr;
		if (client->m_Connection && body != &inUser.Holder() && !isBlind)
		{
			SendUsedEvent(*client->m_Connection, inType, inUser, inTarget, inDuration, inForceMultiplier);
		}
	}
}

void AbilityBase::SendUsedEvent(engine::Connection& inClient, ::AbilityType inType, const HumanGameData& inUser,
                                const BasicBrain* inTarget, float inDuration, float inForceMultiplier)
{
	const engine::SceneObject* target = inTarget != nullptr ? inTarget->Memory().RootTransform.Get() : nullptr;
	const auto event = Player_AbilityUsedEvent::Create(&inClient);
	event->SetAbilityID(static_cast<int>(inType));
	event->SetSource(GetNetEntity(inUser.HumanTransform()));
	event->SetTarget(GetNetEntity(target));
	event->SetUseRightHand(WeaponDefs::IsWeaponLefthanded(inUser.CurrentWeapon()));
	event->SetDuration(inDuration);
	event->SetForceMultiplier(inForceMultiplier);
	engine::Network::Send(event);
}

void AbilityBase::Speak() const
{
	// The user's own client sends the voice line to the others.
	PlayerChatterManager* chatter = NetworkingUtilities::IsServer() ? nullptr : PlayerChatterManager::Instance();
	if (chatter != nullptr && !m_AbilitySpeech.empty())
	{
		const int line = engine::Random::Range(0, static_cast<int>(m_AbilitySpeech.size()));
		chatter->PlayOnSelf(m_AbilitySpeech[static_cast<std::size_t>(line)], true,
		                    PlayerDefs::PlayerCharacter::Unknown);
	}
}

// --- Network entities that abilities deploy ---

engine::NetEntity* AbilityBase::GetNetEntity(const engine::SceneObject* inTransform)
{
	return NetworkingEventSupport::GetNetEntityFromTransform(inTransform);
}

engine::SceneObject& AbilityBase::InstantiateWithMultiplayer(const engine::Template& inTemplate,
                                                             const AbilityToken& inToken)
{
	// An ID of 0 means that the template isn't registered as a network entity.
	if (engine::Network::IsRunning() && engine::EntityTemplates::IdOf(inTemplate.Path()) != 0)
	{
		return engine::Network::Instantiate(inTemplate, std::make_shared<AbilityToken>(inToken)).Holder();
	}
	return *inTemplate.Instantiate();
}

engine::SceneObject& AbilityBase::InstantiateWithMultiplayer(const engine::Template& inTemplate)
{
	if (engine::Network::IsRunning() && engine::EntityTemplates::IdOf(inTemplate.Path()) != 0)
	{
		engine::NetEntity& entity = engine::Network::Instantiate(inTemplate);
		entity.Detach();
		return entity.Holder();
	}
	return *inTemplate.Instantiate();
}

void AbilityBase::DestroyWithMultiplayer(engine::SceneObject* inObject)
{
	if (inObject == nullptr)
	{
		return;
	}
	if (engine::Network::IsRunning())
	{
		engine::Network::Destroy(*inObject);
	}
	else
	{
		inObject->Destroy();
	}
}
