#include "game/match/interaction/NetTargetState.h"

#include "engine/core/ComponentType.h"
#include "game/match/modes/GameManager.h"
#include "game/net/schema/WorldStates.h"

namespace
{

const engine::Registration<NetTargetState> NET_TARGET_STATE_REGISTRATION("NetTargetState");

} // namespace

void NetTargetState::ControlGained()
{
	State()->AddCallback("TargetKind", this, &NetTargetState::HandleTargetKindChanged);
	State()->AddCallback("Progress", this, &NetTargetState::HandleProgressChanged);
	State()->AddCallback("State", this, &NetTargetState::HandleStateChanged);
}

void NetTargetState::SimulateOwner()
{
	if (m_ClientHolder)
	{
		State()->SetProgress(m_ClientHolder->Progress());
		State()->SetState(static_cast<int>(m_ClientHolder->State()));
		State()->SetTargetKind(static_cast<int>(m_ClientHolder->TargetKind()));
	}
}

void NetTargetState::HandleStateChanged()
{
	if (GameManager* manager = GameManager::Instance())
	{
		manager->TargetObject().SetState(static_cast<TargetState>(State()->State()));
	}
}

void NetTargetState::HandleProgressChanged()
{
	if (GameManager* manager = GameManager::Instance())
	{
		manager->TargetObject().SetProgress(State()->Progress());
	}
}

void NetTargetState::HandleTargetKindChanged()
{
	if (GameManager* manager = GameManager::Instance())
	{
		manager->TargetObject().SetTargetKind(static_cast<TargetKind>(State()->TargetKind()));
	}
}
