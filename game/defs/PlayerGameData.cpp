/*
 * Keeps a player's own data and remembers which player is the local one. Creation sets the shared
 * reference that CurrentClient returns, and destruction clears it. The blocking methods pass their
 * request and its owner on to the input manager.
 */
#include "game/defs/PlayerGameData.h"

#include "engine/core/ComponentType.h"
#include "game/characters/PlayerStatus.h"
#include "game/defs/MissionStatistic.h"
#include "game/input/InputManager.h"
#include "game/player/AimPointUpdater.h"
#include "game/server/ClientInfo.h"
#include "game/server/NetworkingUtilities.h"

namespace
{

const engine::Registration<PlayerGameData> REGISTRATION("PlayerGameData");

engine::Ref<PlayerGameData>& LocalPlayer()
{
	static engine::Ref<PlayerGameData> player;
	return player;
}

} // namespace

PlayerGameData::PlayerGameData() = default;
PlayerGameData::~PlayerGameData() = default;

PlayerGameData* PlayerGameData::CurrentClient()
{
	return LocalPlayer().Get();
}

void PlayerGameData::HandleCreated()
{
	HumanGameData::HandleCreated();
	// Other players' objects are created here too, so only the one that this machine controls may
	// become the local player. The steps below run for all of them.
	if (NetworkingUtilities::IsController(*this))
	{
		LocalPlayer() = this;
	}
	m_ClientInfo = std::make_shared<::ClientInfo>();
	m_IsPlayerReady = false;
	m_IsUsingTouch = false;
	m_AimPointUpdater = GetComponentInChildren<::AimPointUpdater>(true);
}

void PlayerGameData::HandleDestroyed()
{
	// Without this comparison, the destruction of another player would clear the local one.
	if (LocalPlayer() == this)
	{
		LocalPlayer() = nullptr;
	}
}

PlayerStatus* PlayerGameData::PlayerState() const
{
	// Gives nullptr both when there is no state and when the state is of another type.
	return dynamic_cast<PlayerStatus*>(HumanState());
}

void PlayerGameData::SetPlayerState(engine::Ref<PlayerStatus> inState)
{
	SetHumanState(engine::Ref<HumanStatus>(inState));
}

void PlayerGameData::InitializeMissionStatistic()
{
	m_MissionStatistic = std::make_unique<::MissionStatistic>();
}

void PlayerGameData::BlockAll(bool inBlock, engine::Component& inOwner)
{
	if (InputSystem::InputManager* input = InputSystem::InputManager::Instance())
	{
		input->BlockLooking(inBlock, inOwner);
		input->BlockMoving(inBlock, inOwner);
	}
	// Outside the check because BlockActions looks up the input manager itself, and does nothing
	// without one.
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
