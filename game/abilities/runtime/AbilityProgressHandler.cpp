/*
 * Takes the button of an ability through loading, ready and in use, with a progress from 0 to 1.
 * On the server, Load counts m_Time up until the state is Ready, ExecuteServer starts a use, and
 * Use counts the time down and loads again. On the player's client, InitManagers waits for the
 * character and the input, then ties the handler to its ability and button. Raising m_TaskID ends
 * the counting loops of older tasks.
 */
#include "game/abilities/runtime/AbilityProgressHandler.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/input/actions/InputManager.h"
#include "game/match/modes/GameManager.h"

using InputSystem::InputManager;
using Settings::ActionControlType;

namespace
{
const engine::Registration<AbilityProgressHandler> PROGRESS_REGISTRATION("AbilityProgressHandler");
} // namespace

void AbilityProgressHandler::SetState(AbilityState inState)
{
	if (m_State == inState)
	{
		return;
	}
	m_State = inState;
	if (m_Ability)
	{
		m_Ability->UpdateNetworkState(inState);
	}
	OnStateChanged(inState);
}

void AbilityProgressHandler::SetProgress(float inProgress)
{
	m_Progress = engine::Clamp01(inProgress);
}

void AbilityProgressHandler::SetAbility(AbilityBase* inAbility)
{
	m_Ability = inAbility;
	if (inAbility != nullptr)
	{
		// The state may have changed before the ability was known, so it is passed on now.
		inAbility->UpdateNetworkState(m_State);
	}
}

// --- The server ---

void AbilityProgressHandler::StartLoading()
{
	SetState(AbilityState::Loading);
	StartTask(Load(++m_TaskID));
}

engine::Task AbilityProgressHandler::Load(int inTaskID)
{
	if (m_Time != 0.0f)
	{
		co_return;
	}
	while (!GameManager::IsGameRunning())
	{
		co_await engine::NextFrame();
	}
	const float loadTime = m_Ability ? m_Ability->RechargeTime() : 0.0f;
	while (m_Time <= loadTime && inTaskID == m_TaskID)
	{
		m_Time += engine::Time::Delta();
		// With a recharge time of 20, 5 seconds give 0.25. A recharge time of 0 gives 1 at once.
		SetProgress(loadTime > 0.0f ? m_Time / loadTime : 1.0f);
		co_await engine::NextFrame();
	}
	SetProgress(1.0f);
	SetState(AbilityState::Ready);
}

bool AbilityProgressHandler::ExecuteServer()
{
	// Execute has the last word, so a refused use changes neither the state nor the running count.
	if (!m_Ability || !m_Ability->Execute())
	{
		return false;
	}
	SetState(AbilityState::Using);
	StartTask(Use(++m_TaskID));
	return true;
}

engine::Task AbilityProgressHandler::Use(int inTaskID)
{
	const float useTime = m_Ability ? m_Ability->Duration() : 0.0f;
	m_Time = useTime;
	while (m_Time >= 0.0f && inTaskID == m_TaskID)
	{
		m_Time -= engine::Time::Delta();
		// Runs backwards: with a duration of 10 and 4 seconds left, the progress is 0.4.
		SetProgress(useTime > 0.0f ? m_Time / useTime : 0.0f);
		co_await engine::NextFrame();
	}
	// Also reached after `StopExecution`, for example on death: the cooldown begins here.
	m_Time = 0.0f;
	SetProgress(0.0f);
	// Load returns at once unless m_Time is 0, hence the reset above.
	StartLoading();
}

void AbilityProgressHandler::StopExecution()
{
	SetState(AbilityState::Stopped);
	m_Time = 0.0f;
	// A running Use notices the new ID on its next frame and then starts the cooldown, so Stopped
	// lasts only until then.
	++m_TaskID;
}

// --- The player's client ---

void AbilityProgressHandler::ExecuteFPV()
{
	if (m_Ability)
	{
		m_Ability->Execute();
	}
}

void AbilityProgressHandler::Init()
{
	if (!NetworkingUtilities::IsServer())
	{
		StartTask(InitManagers());
	}
}

engine::Task AbilityProgressHandler::InitManagers()
{
	// The character of the last round may still exist.
	engine::Until isReady([] {
		const AbilityManager* current = AbilityManager::CurrentClient();
		return InputManager::Instance() != nullptr && current != nullptr &&
		       current->InstanceId() != s_AbilityManagerInstanceID;
	});
	co_await isReady;
	// Stored for the next handler, which then waits until a character with another ID is current.
	s_AbilityManagerInstanceID = AbilityManager::CurrentClient()->InstanceId();
	InputManager::ListenToButton(this, ActionControlType::SpecialAbility,
	                             &AbilityProgressHandler::OnAbilityButtonStateChanged);
	FindAbility();
}

void AbilityProgressHandler::FindAbility()
{
	AbilityManager& manager = *AbilityManager::CurrentClient();
	SetAbility(manager.GetAbility(ActionControlType::SpecialAbility));
	// The ability may have registered before this handler was ready; otherwise the event reports
	// it later.
	if (m_Ability)
	{
		manager.AddAbilityHolder(*m_Ability, *this);
	}
	else
	{
		Listen(manager.OnAbilityRegistered, &AbilityProgressHandler::OnAbilityRegistered);
	}
}

void AbilityProgressHandler::OnAbilityRegistered(ActionControlType inControl)
{
	AbilityManager* manager = AbilityManager::CurrentClient();
	SetAbility(manager != nullptr ? manager->GetAbility(inControl) : nullptr);
	if (m_Ability)
	{
		manager->AddAbilityHolder(*m_Ability, *this);
	}
}

void AbilityProgressHandler::OnAbilityButtonStateChanged(const InputSystem::InputDefs::ButtonStateInfo&)
{
	if (m_State != AbilityState::Ready || !m_Ability)
	{
		return;
	}
	if (NetworkingUtilities::HasAuthority())
	{
		ExecuteServer();
	}
	else
	{
		// Nothing is executed here: the press is only reported, along with whether the ability
		// could be used.
		OnButtonUsed(m_Ability->AbilityType(), m_Ability->CanBeAbilityUsed());
	}
}
