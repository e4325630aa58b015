#include "game/net/entities/world/WorldObjectStates.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/physics/PhysicsLayers.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/Physics.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/GlassStatus.h"
#include "game/match/heist/Van.h"
#include "game/match/triggers/MovingDoor.h"
#include "game/net/schema/WorldStates.h"
#include "game/net/schema/tokens/GlassStatusToken.h"

#include <algorithm>

namespace
{

const engine::Registration<NetDrillObject> NET_DRILL_OBJECT_REGISTRATION("NetDrillObject");
const engine::Registration<NetVanState> NET_VAN_STATE_REGISTRATION("NetVanState");
const engine::Registration<NetContentState> NET_CONTENT_STATE_REGISTRATION("NetContentState");
const engine::Registration<MovingDoorState> MOVING_DOOR_STATE_REGISTRATION("MovingDoorState");
const engine::Registration<NetGlassState> NET_GLASS_STATE_REGISTRATION("NetGlassState");

// Late joiners don't hear glass that broke before they joined.
constexpr double SILENT_SECONDS = 2.0;

} // namespace

// --- Drills ---

void NetDrillObject::Attached()
{
	m_Drill = GetComponent<Drill>();
	if (!Entity().IsOwner())
	{
		// The state first, because entering one may reset the timer. IsBeingRepaired only changes with the state, so
		// that both always arrive together.
		State()->AddCallback("State", this, &NetDrillObject::HandleStateChanged);
		State()->AddCallback("Timer", this, &NetDrillObject::HandleTimerChanged);
	}
}

void NetDrillObject::SimulateOwner()
{
	State()->SetTimer(m_Drill->DrilledTime());
	State()->SetState(static_cast<int>(m_Drill->State()));
	State()->SetIsBeingRepaired(m_Drill->IsBeingRepaired());
}

void NetDrillObject::HandleStateChanged()
{
	// The property's range is larger, so that a modified server could send any other number.
	if (const auto state = static_cast<Drill::DrillState>(State()->State()); state <= Drill::DrillState::Placing)
	{
		m_Drill->ClientSetState(state, State()->IsBeingRepaired());
	}
}

void NetDrillObject::HandleTimerChanged()
{
	m_Drill->SetDrilledTime(State()->Timer());
}

// --- Vans ---

void NetVanState::Attached()
{
	m_Van = GetComponent<Van>();
	if (!Entity().IsOwner())
	{
		// The state first, because changing it empties the van. Late joiners don't hear its door for earlier bags.
		HandleStateChanged();
		m_Van->SetContentCount(State()->ContentCount(), false);
		State()->AddCallback("State", this, &NetVanState::HandleStateChanged);
		State()->AddCallback("ContentCount", this, &NetVanState::HandleContentChanged);
	}
}

void NetVanState::SimulateOwner()
{
	State()->SetContentCount(m_Van->ContentCount());
	State()->SetState(static_cast<int>(m_Van->State()));
}

void NetVanState::HandleStateChanged()
{
	m_Van->SetState(static_cast<Van::VanState>(State()->State()));
}

void NetVanState::HandleContentChanged()
{
	m_Van->SetContentCount(State()->ContentCount());
}

// --- Vaults ---

void NetContentState::Attached()
{
	m_Content = GetComponent<IContentState>();
	if (!Entity().IsOwner())
	{
		State()->AddCallback("ContentCount", this, &NetContentState::HandleContentChanged);
	}
}

void NetContentState::SimulateOwner()
{
	State()->SetContentCount(m_Content->ContentCount());
}

void NetContentState::HandleContentChanged()
{
	m_Content->SetContentCount(State()->ContentCount());
}

// --- Doors ---

void MovingDoorState::Attached()
{
	m_Door = GetComponentInChildren<MovingDoor>(true);
	if (Entity().IsOwner())
	{
		SimulateOwner();
		return;
	}
	HandleRequestedStateChanged();
	HandleIsEnabledChanged();
	State()->AddCallback("RequestedState", this, &MovingDoorState::HandleRequestedStateChanged);
	State()->AddCallback("IsEnabled", this, &MovingDoorState::HandleIsEnabledChanged);
}

void MovingDoorState::SimulateOwner()
{
	State()->SetRequestedState(static_cast<int>(m_Door->DoorRequestedStates()));
	State()->SetIsEnabled(m_Door->IsEnabled());
}

void MovingDoorState::HandleRequestedStateChanged()
{
	State()->RequestedState() == 0 ? m_Door->OpendDoor() : m_Door->CloseDoor();
}

void MovingDoorState::HandleIsEnabledChanged()
{
	State()->IsEnabled() ? m_Door->EnableMoving() : m_Door->DisableMoving(false);
}

// --- Glass ---

void NetGlassState::Attached()
{
	m_AttachTime = engine::Time::Now();
	m_Panes.clear();
	for (GlassStatus* pane : Holder().GetComponentsInChildren<GlassStatus>(true))
	{
		m_Panes.emplace_back(pane);
		if (Entity().IsOwner())
		{
			m_PaneSubscriptions.Add(pane->OnStateChanged, this, &NetGlassState::HandlePaneChanged);
		}
	}
	if (!Entity().IsOwner())
	{
		State()->AddCallback("State", this, &NetGlassState::HandleStateChanged);
		// Only the server breaks glass.
		for (ObjectStatus* status : Holder().GetComponentsInChildren<ObjectStatus>(true))
		{
			status->m_RemoveHPSPWhenDamaged = false;
		}
		// The server also breaks panes that players run into. If clients collided with them, players would stop until
		// the server's answer arrives.
		engine::PhysicsLayers::DisableCollisions(Physics::Bit(Physics::Friend) | Physics::Bit(Physics::EnemyBig),
		                                         Physics::Bit(Physics::Shield));
	}
}

void NetGlassState::Detached()
{
	m_PaneSubscriptions.End();
}

void NetGlassState::SimulateOwner()
{
	if (!m_HasChanged)
	{
		return;
	}
	m_HasChanged = false;
	std::vector<GlassState> states;
	for (const engine::Ref<GlassStatus>& pane : m_Panes)
	{
		states.push_back(pane ? pane->GetStatus() : GlassState::Unknown);
	}
	State()->SetState(std::make_shared<GlassStatusToken>(std::move(states)));
}

void NetGlassState::HandleStateChanged()
{
	const auto token = std::dynamic_pointer_cast<const GlassStatusToken>(State()->State());
	if (token == nullptr)
	{
		return;
	}
	const bool isNew = engine::Time::Now() > m_AttachTime + SILENT_SECONDS;
	for (std::size_t i = 0; i < std::min(token->Statuses.size(), m_Panes.size()); ++i)
	{
		if (m_Panes[i])
		{
			m_Panes[i]->SetStatus(token->Statuses[i], isNew);
		}
	}
}
