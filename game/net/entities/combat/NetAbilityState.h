#pragma once

#include "game/net/schema/EventListeners.h"
#include "game/net/schema/ProjectileStates.h"

class AbilityProgressHandler;
enum class AbilityType : int;

// A player's ability between the server, which has it, and the client of that player, which sees how far it is, asks
// for its use and is told whether it may show it.
class NetAbilityState final : public EntityEventListener<IB_AbilityState>
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleDestroyed() override;
	void Attached() override;
	void ControlGained() override;
	void SimulateOwner() override;

	void OnEvent(Player_AbilityUseRequest& inEvent) override;
	void OnEvent(Player_AbilityUseResponse& inEvent) override;

private:
	void HandleStateChanged();
	void HandleProgressChanged();
	void ShowUse();
	void HandleButtonUsed(AbilityType inAbility, bool inCanBeUsed);

	engine::Ref<AbilityProgressHandler> m_AbilityProgressHandler;
	bool m_IsBound = false;
	bool m_IsUseShown = true; // also one that began before this client came
};
