#include "game/hud/status/HUDBase.h"

#include "engine/core/SceneObject.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

void HUDBase::HandleEnabled()
{
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		Listen(mode->PropertyChanged, &HUDBase::GameModePropertyChanged);
	}
	StartGettingPlayerGameData();
}

void HUDBase::HandleDisabled()
{
	// Derived classes disconnect when disabled. They must connect again, even if the player stays the same.
	m_PlayerGameDataInstanceID = 0;
}

void HUDBase::GameModePropertyChanged(const std::string& inName)
{
	if (inName == "SecondsLeft")
	{
		OnSecondsLeftChange();
	}
	else if (inName == "IsExtraTime")
	{
		OnIsExtraTimeChange();
	}
	else if (inName == "GameState")
	{
		OnGameStateChange();
	}
}

void HUDBase::OnGameStateChange()
{
	using State = GameModeBase::GameModeState;
	switch (GameManager::CurrentGameMode()->GameState())
	{
	case State::Init:
	case State::WaitingForRound:
	case State::RoundOne:
	case State::WaitingForRoundTwo:
	case State::RoundTwo:
		StartGettingPlayerGameData();
		break;
	default:
		break;
	}
}

void HUDBase::StartGettingPlayerGameData()
{
	if (Holder().IsActive())
	{
		StartTask(GetPlayerGameData());
	}
}

engine::Task HUDBase::GetPlayerGameData()
{
	const auto isNewAndReady = [this] {
		const PlayerGameData* player = PlayerGameData::CurrentClient();
		return player != nullptr && player->InstanceId() != m_PlayerGameDataInstanceID &&
		       player->PlayerState() != nullptr;
	};
	while (!isNewAndReady())
	{
		co_await engine::NextFrame();
	}
	m_PlayerGameDataInstanceID = PlayerGameData::CurrentClient()->InstanceId();
	InitCurrentClientPlayerGameData();
}

bool HUDBase::IsPolice()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	return player != nullptr && player->MultiplayerSide() == MultiplayerDefs::Side::SideBlue;
}

void HUDBase::Say(ChatterType inType)
{
	if (PlayerChatterManager* voices = PlayerChatterManager::Instance())
	{
		voices->PlayOnSelf(inType, false, PlayerDefs::PlayerCharacter::Unknown);
	}
}
