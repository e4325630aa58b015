#pragma once

#include "game/defs/characters/PlayerCharacter.h"
#include "game/match/policies/GameModePolicy.h"

#include <deque>
#include <vector>

struct ClientHolder;
struct PlayerDataHolder;
struct WeaponDataHolder;

// On the server: makes each client a player of the match, with a side, a team and builds, and later on gives it the
// entity that it plays.
class CreationPolicy final : public GameModePolicy
{
public:
	using GameModePolicy::GameModePolicy;

	engine::Task CreateAllClientsData();
	// One after the other, in the order of the calls.
	engine::Task CreateClientData(engine::Ref<ClientHolder> inClient);

	void CreateSynchronizationObject(ClientHolder& outClient);
	void CreateAllSynchronizationObjects();
	// Takes the entities away.
	void RemoveAllClients();

	// What the client plays in this round.
	static PlayerDefs::PlayerCharacter GetCharacter(ClientHolder& outClient);
	// Big, small, special, explosives, by the actual build.
	static std::vector<WeaponDataHolder> PrepareWeapons(PlayerDataHolder& outData);

private:
	engine::Task HandleCreatingData();
	engine::Task StartCreatingData();
	engine::Task CreatePlayerData(engine::Ref<ClientHolder> inClient);
	engine::Task GetDataForClient(engine::Ref<ClientHolder> inClient);

	std::deque<engine::Ref<ClientHolder>> m_CreationQueue;
	bool m_IsRunning = false;
};
