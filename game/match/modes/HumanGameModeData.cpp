#include "game/match/modes/HumanGameModeData.h"

#include "engine/core/ComponentType.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

namespace
{

const engine::Registration<HumanGameModeData> HUMAN_GAME_MODE_DATA_REGISTRATION("HumanGameModeData");

} // namespace

void HumanGameModeData::SetBagSafe(engine::Ref<VaultDoor> inSafe)
{
	m_BagSafe = std::move(inSafe);
}

void HumanGameModeData::HandleCreated()
{
	if (!NetworkingUtilities::IsServer())
	{
		return;
	}
	m_HumanGameData = GetComponent<HumanGameData>();
	m_HumanStatus = GetComponent<HumanStatus>();
	if (m_HumanStatus)
	{
		m_HumanStatus->OnDestruction.Add(this, &HumanGameModeData::HandleDeath);
		m_HumanStatus->OnReset.Add(this, &HumanGameModeData::HandleReset);
	}
}

void HumanGameModeData::HandleDestroyed()
{
	// The player has left the match, or a bot was replaced. Between rounds, the safes are refilled anyway.
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	if (mode != nullptr && mode->IsRound())
	{
		ReturnBag();
	}
	HandleReset();
}

void HumanGameModeData::ReturnBag() const
{
	if (m_HumanGameData && m_HumanGameData->IsCarryingBag() && m_BagSafe)
	{
		m_BagSafe->ReturnOneContent();
	}
}

void HumanGameModeData::HandleDeath(float, DestructionDefs::DamageType, const HitInfo*)
{
	ReturnBag();
	// m_BagSafe stays set until the respawn, because the death is scored by it.
	if (m_HumanGameData)
	{
		m_HumanGameData->SetIsCarryingBag(false);
	}
}

void HumanGameModeData::HandleReset()
{
	if (m_HumanGameData)
	{
		m_HumanGameData->SetIsCarryingBag(false);
	}
	m_BagSafe = nullptr;
}
