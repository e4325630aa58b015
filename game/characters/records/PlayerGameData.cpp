/*
 * Keeps the state that a player adds to a human's, and gives access to the local player's instance
 * from anywhere. HandleCreated registers the instance if it is controlled here and gives it a new
 * ClientInfo, and HandleDestroyed takes the registration back. The static blocking functions don't
 * use that state, but pass the request and its owner on to the input manager.
 */
#include "game/characters/records/PlayerGameData.h"

#include "engine/core/ComponentType.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/MissionStatistic.h"
#include "game/input/actions/InputManager.h"
#include "game/server/roster/ClientInfo.h"

namespace
{

const engine::Registration<PlayerGameData> PLAYER_GAME_DATA_REGISTRATION("PlayerGameData");

engine::Ref<PlayerGameData>& LocalPlayerState()
{
	static engine::Ref<PlayerGameData> player;
	return player;
}

} // namespace

// Defined here because destroying the unique_ptr needs the complete MissionStatistic, which the
// header only declares.
PlayerGameData::PlayerGameData() = default;
PlayerGameData::~PlayerGameData() = default;

PlayerGameData* PlayerGameData::CurrentClient()
{
	return LocalPlayerState().Get();
}

void PlayerGameData::HandleCreated()
{
	HumanGameData::HandleCreated();
	if (NetworkingUtilities::IsController(*this))
	{
		LocalPlayerState() = this;
	}
	m_ClientInfo = std::make_shared<::ClientInfo>();
	m_IsPlayerReady = false;
	m_IsUsingTouch = false;
}

void PlayerGameData::HandleDestroyed()
{
	if (LocalPlayerState() == this)
	{
		LocalPlayerState() = nullptr;
	}
}

bool PlayerGameData::IsCurrentClientDead()
{
	const PlayerGameData* player = CurrentClient();
	// Without a local player or a status the answer is false, so a player who hasn't been set up
	// doesn't count as dead.
	return player != nullptr && player->HumanState() != nullptr && player->HumanState()->IsDeath();
}

PlayerStatus* PlayerGameData::PlayerState() const
{
	return dynamic_cast<PlayerStatus*>(HumanState());
}

void PlayerGameData::SetPlayerState(engine::Ref<PlayerStatus> inState)
{
	SetHumanState(engine::Ref<HumanStatus>(inState));
}

void PlayerGameData::InitializeMissionStatistic()
{
	// Destroys the former statistic, so pointers to it must not be kept across this call.
	m_MissionStatistic = std::make_unique<::MissionStatistic>();
}

void PlayerGameData::BlockAll(bool inBlock, engine::Component& inOwner)
{
	if (InputSystem::InputManager* input = InputSystem::InputManager::Instance())
	{
		input->BlockLooking(inBlock, inOwner);
		input->BlockMoving(inBlock, inOwner);
	}
	BlockActions(inBlock, inOwner);
}

void PlayerGameData::BlockActions(bool inBlock, engine::Component& inOwner)
{
	if (InputSystem::InputManager* input = InputSystem::InputManager::Instance())
	{
		input->BlockAbility(inBlock, inOwner);
		input->BlockShooting(inBlock, inOwner);
		input->BlockExplosives(inBlock, inOwner);
	}
}
