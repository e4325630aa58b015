#pragma once

#include "game/abilities/runtime/AbilityBase.h"

// State machine of an ability's cooldown: loading, ready, in use, loading again. The server's instance measures the
// time; the one on the player's client follows it and handles the button.
class AbilityProgressHandler final : public engine::Component
{
public:
	using AbilityState = AbilityBase::NetworkState;

	engine::Event<AbilityState> OnStateChanged;
	// Raised on clients, with whether the ability can be used.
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
	// Binds the button once the local player's character exists.
	void Init();
	// Shows the use that the server has allowed.
	void ExecuteFPV();

private:
	engine::Task Load(int inTaskID);
	engine::Task Use(int inTaskID);
	engine::Task InitManagers();
	void FindAbility();
	void OnAbilityRegistered(Settings::ActionControlType inControl);
	void OnAbilityButtonStateChanged(const InputSystem::InputDefs::ButtonStateInfo& inState);

	// Instance ID of the last manager that a handler in this process was bound to.
	static inline int s_AbilityManagerInstanceID = 0;

	AbilityState m_State = AbilityState::Stopped;
	float m_Progress = 0.0f;
	float m_Time = 0.0f; // seconds in the current phase
	int m_TaskID = 0;
	engine::Ref<AbilityBase> m_Ability;
};
