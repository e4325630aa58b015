#pragma once

#include "game/net/schema/EventListeners.h"
#include "game/net/schema/ProjectileStates.h"

class AbilityProgressHandler;
enum class AbilityType : int;

// Replicates a player's ability. The server runs it. The player's client shows its progress, requests its use, and is
// told whether to show it.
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
	bool m_IsUseShown = true; // initially true: skips uses from before joining
};
