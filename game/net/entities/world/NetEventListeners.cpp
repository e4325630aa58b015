#include "engine/core/Fields.h"
#include "game/net/entities/combat/ThrowingKnifeState.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/entities/world/NetGetHandlingState.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/PlayerEvents.h"

// Components that dispatch events to the behaviour of the entity that an event names. Nothing happens if this peer
// doesn't know the entity, or if the entity doesn't handle the event.

namespace
{

template <class Event, class Behaviour>
void DispatchToBehaviour(Event& inEvent, const engine::EntityRef& inSubject, void (Behaviour::*inHandler)(Event&))
{
	if (auto* behaviour = NetGetHandlingState::GetHandlingState<Behaviour>(inSubject.Get()))
	{
		(behaviour->*inHandler)(inEvent);
	}
}

// Subject: the event's property that names the entity.
template <class Event, auto Subject, auto Handler>
class GlobalEventRoute final : public GlobalEventListener
{
public:
	void OnEvent(Event& inEvent) override { DispatchToBehaviour(inEvent, (inEvent.*Subject)(), Handler); }
};

const engine::Registration<
    GlobalEventRoute<CreateBulletEvent, &CreateBulletEvent::Source, &INetStateHandleBullet::HandleBulletEvent>>
    HANDLE_BULLET_EVENT_REGISTRATION("NetCreateBulletEventListener");
const engine::Registration<
    GlobalEventRoute<Player_DamageEvent, &Player_DamageEvent::Target, &INetStateHandleDamage::HandleDamageEvent>>
    HANDLE_DAMAGE_EVENT_REGISTRATION("NetPlayerDamageEventListenner");
const engine::Registration<
    GlobalEventRoute<Player_FlashEvent, &Player_FlashEvent::Target, &INetStateHandleFlash::HandleFlashEvent>>
    HANDLE_FLASH_EVENT_REGISTRATION("NetFlashEventListenner");
const engine::Registration<GlobalEventRoute<Player_InvulnerabilityEvent, &Player_InvulnerabilityEvent::Target,
                                            &INetStateHandleInvulnerability::HandleInvulnerabilityEvent>>
    HANDLE_INVULNERABILITY_EVENT_REGISTRATION("NetInvulnerabilityEventListenner");
const engine::Registration<
    GlobalEventRoute<Player_JammerEvent, &Player_JammerEvent::Target, &INetStateHandleJammer::HandleJammerEvent>>
    HANDLE_JAMMER_EVENT_REGISTRATION("NetJammerEventListenner");
const engine::Registration<
    GlobalEventRoute<Player_LoadedEvent, &Player_LoadedEvent::Source, &NetPlayerState::HandleLoadedEvent>>
    HANDLE_LOADED_EVENT_REGISTRATION("NetPlayerLoadedEventListenner");

class NetThrowingKnifeHitEventListenner final : public GlobalEventListener
{
public:
	void OnEvent(Player_ThrowingKnifeStaticHitEvent& inEvent) override
	{
		DispatchToBehaviour(inEvent, inEvent.Knife(), &ThrowingKnifeState::HandleStaticHitEvent);
	}
	void OnEvent(Player_ThrowingKnifeDynamicHitEvent& inEvent) override
	{
		DispatchToBehaviour(inEvent, inEvent.Knife(), &ThrowingKnifeState::HandleDynamicHitEvent);
	}
};

const engine::Registration<NetThrowingKnifeHitEventListenner>
    NET_THROWING_KNIFE_HIT_EVENT_LISTENNER_REGISTRATION("NetThrowingKnifeHitEventListenner");

// For components on the player's entity, which receive the events that are sent to this entity only.
template <class Event, void (NetPlayerState::*Handler)(Event&)>
class PlayerEventRoute final : public EntityEventListener<IB_PlayerState>
{
public:
	void OnEvent(Event& inEvent) override
	{
		if (m_NetPlayerState)
		{
			(m_NetPlayerState.Get()->*Handler)(inEvent);
		}
	}

	static void Describe(engine::TypeDescription& outType)
	{
		outType.Field("m_NetPlayerState", &PlayerEventRoute::m_NetPlayerState);
	}

private:
	engine::Ref<NetPlayerState> m_NetPlayerState;
};

const engine::Registration<PlayerEventRoute<Player_ReloadRequest, &NetPlayerState::HandleReloadEvent>>
    HANDLE_RELOAD_EVENT_REGISTRATION("NetPlayerReloadRequestEventListenner");
const engine::Registration<PlayerEventRoute<Player_ResetEvent, &NetPlayerState::HandleResetEvent>>
    HANDLE_RESET_EVENT_REGISTRATION("NetPlayerResetEventListenner");
const engine::Registration<PlayerEventRoute<Player_TurnEvent, &NetPlayerState::HandleTurnEvent>>
    HANDLE_TURN_EVENT_REGISTRATION("NetPlayerTurnEventListenner");

} // namespace
