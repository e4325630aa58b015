#include "game/net/entities/combat/NetAbilityState.h"

#include "engine/core/Fields.h"
#include "engine/net/Network.h"
#include "game/abilities/runtime/AbilityProgressHandler.h"
#include "game/net/schema/PlayerEvents.h"

#include <utility>

using AbilityState = AbilityProgressHandler::AbilityState;

namespace
{
const engine::Registration<NetAbilityState> NET_ABILITY_STATE_REGISTRATION("NetAbilityState");
} // namespace

void NetAbilityState::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AbilityProgressHandler", &NetAbilityState::m_AbilityProgressHandler);
}

void NetAbilityState::HandleDestroyed()
{
	if (Entity().IsAttached() && Entity().IsOwner())
	{
		Entity().Detach();
	}
}

// --- The player's client ---

void NetAbilityState::Attached()
{
	if (Entity().HasControl())
	{
		ControlGained();
	}
}

void NetAbilityState::ControlGained()
{
	if (Entity().IsOwner() || std::exchange(m_IsBound, true))
	{
		return;
	}
	State()->AddCallback("State", this, &NetAbilityState::HandleStateChanged);
	State()->AddCallback("Progress", this, &NetAbilityState::HandleProgressChanged);
	m_AbilityProgressHandler->OnButtonUsed.Add(this, &NetAbilityState::HandleButtonUsed);
	m_AbilityProgressHandler->Init();
	HandleStateChanged();
	HandleProgressChanged();
}

void NetAbilityState::HandleStateChanged()
{
	const auto state = static_cast<AbilityState>(State()->State());
	m_AbilityProgressHandler->SetState(state);
	if (state == AbilityState::Using || state == AbilityState::Loading)
	{
		ShowUse(); // in case the response was lost
	}
	m_IsUseShown = m_IsUseShown && state != AbilityState::Ready;
}

void NetAbilityState::HandleProgressChanged()
{
	m_AbilityProgressHandler->SetProgress(State()->Progress());
}

void NetAbilityState::HandleButtonUsed(AbilityType inAbility, bool inCanBeUsed)
{
	if (inCanBeUsed && Entity().IsAttached())
	{
		const auto request = Player_AbilityUseRequest::Create(&Entity(), engine::EventTargets::EntityOnlyOwner);
		request->SetAbilityID(static_cast<int>(inAbility));
		engine::Network::Send(request);
	}
}

void NetAbilityState::OnEvent(Player_AbilityUseResponse& inEvent)
{
	if (inEvent.CanUse())
	{
		ShowUse();
	}
}

void NetAbilityState::ShowUse()
{
	if (!std::exchange(m_IsUseShown, true))
	{
		m_AbilityProgressHandler->ExecuteFPV();
	}
}

// --- The server ---

void NetAbilityState::SimulateOwner()
{
	State()->SetProgress(m_AbilityProgressHandler->Progress());
	State()->SetState(static_cast<int>(m_AbilityProgressHandler->State()));
}

void NetAbilityState::OnEvent(Player_AbilityUseRequest& inEvent)
{
	const bool isReady = m_AbilityProgressHandler->State() == AbilityState::Ready;
	const auto response = Player_AbilityUseResponse::Create(&Entity(), engine::EventTargets::EntityOnlyController);
	response->SetAbilityID(inEvent.AbilityID());
	response->SetCanUse(isReady && m_AbilityProgressHandler->ExecuteServer());
	engine::Network::Send(response);
}
