#pragma once

#include "game/abilities/runtime/AbilityBase.h"

// How far an ability is: it loads, is ready, is being used, and loads again. The server counts; on the player's client
// a second one follows and listens to the button.
class AbilityProgressHandler final : public engine::Component
{
public:
	using AbilityState = AbilityBase::NetworkState;

	engine::Event<AbilityState> OnStateChanged;
	// On a client, with whether its own ability sees a reason against it.
	engine::Event<::AbilityType, bool> OnButtonUsed;

	AbilityState State() const { return m_State; }
	void SetState(AbilityState inState);
	// 0 to 1: how much is loaded, or how much of the use is left.
	float Progress() const { return m_Progress; }
	void SetProgress(float inProgress);
	AbilityBase* Ability() const { return m_Ability.Get(); }
	void SetAbility(AbilityBase* inAbility);

	// --- The server ---
	void StartLoading();
	bool ExecuteServer();
	void StopExecution();

	// --- The player's client ---
	// Binds the button once the player is there.
	void Init();
	// Shows the use that the server has allowed.
	void ExecuteFPV();

	void HandleDisabled() override;

private:
	engine::Task Load(int inTaskID);
	engine::Task Use(int inTaskID);
	engine::Task InitManagers();
	void FindAbility();
	void OnAbilityRegistered(Settings::ActionControlType inControl);
	void OnAbilityButtonStateChanged(const InputSystem::InputDefs::ButtonStateInfo& inState);

	// Of the last manager that any handler here has bound itself to.
	static inline int s_AbilityManagerInstanceID = 0;

	AbilityState m_State = AbilityState::Stopped;
	float m_Progress = 0.0f;
	float m_Time = 0.0f; // of the running phase
	int m_TaskID = 0;
	engine::Ref<AbilityBase> m_Ability;
};
