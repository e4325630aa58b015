#pragma once

#include "game/match/modes/AttackerRecord.h"

#include <list>

namespace engine
{
class Connection;
class SceneObject;
} // namespace engine

// On the server: the bodies of the connected players. Records who has damaged each of them since the last respawn, and
// reports their deaths.
class GameModeClients final : public engine::Trackable
{
public:
	using Brains = AttackerRecord::Brains;
	// The dead body, the fatal hit (can be nullptr), the player's connection, and the attackers.
	using OnPlayerDied = engine::Callback<void(engine::SceneObject&, const HitInfo*, engine::Connection*, Brains&)>;

	explicit GameModeClients(OnPlayerDied inOnPlayerDied) : m_OnPlayerDiedCallback(std::move(inOnPlayerDied)) {}

	int Count() const { return static_cast<int>(m_CurrentClients.size()); }
	// Has no effect if the body was already added.
	void AddPlayer(engine::SceneObject& inBody, engine::Connection* inConnection);
	// Adds all players in the roster who have a body.
	void AddAllPlayers();
	// Removes the body, and all that were destroyed; with nullptr, only the latter.
	void RemovePlayer(const engine::SceneObject* inBody);
	void RemoveAllPlayers() { m_CurrentClients.clear(); }

private:
	struct PlayerHolder final : AttackerRecord
	{
		explicit PlayerHolder(engine::SceneObject& inBody) : m_PlayerGO(inBody) {}

		engine::Ref<engine::SceneObject> m_PlayerGO;
	};

	OnPlayerDied m_OnPlayerDiedCallback;
	std::list<PlayerHolder> m_CurrentClients; // listeners hold references to its elements
};
