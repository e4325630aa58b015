#pragma once

#include "game/defs/characters/PlayerCharacter.h"
#include "game/match/policies/GameModePolicy.h"

#include <deque>
#include <vector>

struct ClientHolder;
struct PlayerDataHolder;
struct WeaponDataHolder;

// On the server: gives each client its match data (side, team, builds), and later the entity that it plays.
class CreationPolicy final : public GameModePolicy
{
public:
	using GameModePolicy::GameModePolicy;

	engine::Task CreateAllClientsData();
	// Queued, in the order of the calls.
	engine::Task CreateClientData(engine::Ref<ClientHolder> inClient);

	void CreateSynchronizationObject(ClientHolder& outClient);
	// Destroys the players' entities.
	void RemoveAllClients();

	// Sets and returns the client's character for this round.
	static PlayerDefs::PlayerCharacter GetCharacter(ClientHolder& outClient);
	// Returns the weapons of the current build: big, small, special, explosives.
	static std::vector<WeaponDataHolder> PrepareWeapons(PlayerDataHolder& outData);

	// --- Not called yet ---
	void CreateAllSynchronizationObjects();

private:
	engine::Task HandleCreatingData();
	engine::Task StartCreatingData();
	engine::Task CreatePlayerData(engine::Ref<ClientHolder> inClient);
	engine::Task GetDataForClient(engine::Ref<ClientHolder> inClient);

	std::deque<engine::Ref<ClientHolder>> m_CreationQueue;
	bool m_IsRunning = false;
};
