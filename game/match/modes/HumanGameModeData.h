#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/DestructionDefs.h"

class HumanGameData;
class HumanStatus;
class VaultDoor;
struct HitInfo;

// On every human: which safe the bag that he carries is from. On the server it sees to it that nobody takes a bag along
// into death, or out of the match.
class HumanGameModeData final : public engine::Component
{
public:
	// None when he has taken no bag since he last came to life or delivered one.
	VaultDoor* BagSafe() const { return m_BagSafe.Get(); }
	void SetBagSafe(engine::Ref<VaultDoor> inSafe);

	void HandleCreated() override;
	void HandleDestroyed() override;

private:
	void HandleDeath(float inRemainingHP, DestructionDefs::DamageType inType, const HitInfo* inHit);
	void HandleReset();
	void ReturnBag() const;

	engine::Ref<HumanStatus> m_HumanStatus;
	engine::Ref<HumanGameData> m_HumanGameData;
	engine::Ref<VaultDoor> m_BagSafe;
};
