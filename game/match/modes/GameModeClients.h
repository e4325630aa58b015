#pragma once

#include "engine/core/Event.h"

#include <list>
#include <vector>

namespace engine
{
class Connection;
class SceneObject;
} // namespace engine
class BasicBrain;
class PlayerStatus;
struct HitInfo;
namespace DestructionDefs
{
enum class DamageType;
}

// On the server: the bodies of the connected players. Records who has damaged each of them since the last respawn, and
// reports their deaths.
class GameModeClients final : public engine::Trackable
{
public:
	using Brains = std::vector<engine::Ref<BasicBrain>>;
	// The dead body, the fatal hit (can be nullptr), the player's connection, and the attackers.
	using OnPlayerDied = engine::Callback<void(engine::SceneObject&, const HitInfo*, engine::Connection*, Brains&)>;

	explicit GameModeClients(OnPlayerDied inOnPlayerDied) : m_OnPlayerDiedCallback(std::move(inOnPlayerDied)) {}
	~GameModeClients() override { RemoveAllPlayers(); }

	int Count() const { return static_cast<int>(m_CurrentClients.size()); }
	// Has no effect if the body was already added.
	void AddPlayer(engine::SceneObject& inBody, engine::Connection* inConnection);
	// Adds all players in the roster who have a body.
	void AddAllPlayers();
	// Removes the body, and all that were destroyed; with nullptr, only the latter.
	void RemovePlayer(const engine::SceneObject* inBody);
	void RemoveAllPlayers();

	// Adds the attacker, without duplicates.
	static void AddAttacker(const HitInfo* inHit, Brains& outAttackers);
	static void RemoveInvalidBrains(Brains& outBrains);

private:
	using DamageType = DestructionDefs::DamageType;

	struct PlayerHolder
	{
		engine::Ref<engine::SceneObject> m_PlayerGO;
		engine::Ref<PlayerStatus> m_PlayerStatus;
		engine::Callback<void(float, DamageType, const HitInfo*)> m_DestructionDelegate;
		engine::Callback<void(float, float, float, DamageType, const HitInfo*, bool)> m_DamageReceivedDelegate;
		Brains m_AttackersBrains;
	};

	void CheckBrains();
	static void UnregisterDestruction(PlayerHolder& outHolder);

	OnPlayerDied m_OnPlayerDiedCallback;
	std::list<PlayerHolder> m_CurrentClients; // listeners hold references to its elements
};
