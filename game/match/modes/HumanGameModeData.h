#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/DestructionDefs.h"

class HumanGameData;
class HumanStatus;
class VaultDoor;
struct HitInfo;

// Remembers which safe a human's bag came from. On the server, returns the bag if its carrier dies or leaves the match.
class HumanGameModeData final : public engine::Component
{
public:
	// nullptr if the human has taken no bag since their last respawn or delivery.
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
