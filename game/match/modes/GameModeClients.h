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

// On the server: the bodies of the connected players. Knows who has hurt each of them in its present life, and tells
// when one dies.
class GameModeClients final : public engine::Trackable
{
public:
	using Brains = std::vector<engine::Ref<BasicBrain>>;
	// The dead, the deadly hit or none, the player's connection, and those who hurt him.
	using OnPlayerDied = engine::Callback<void(engine::SceneObject&, const HitInfo*, engine::Connection*, Brains&)>;

	explicit GameModeClients(OnPlayerDied inOnPlayerDied) : m_OnPlayerDiedCallback(std::move(inOnPlayerDied)) {}
	~GameModeClients() override { RemoveAllPlayers(); }

	int Count() const { return static_cast<int>(m_CurrentClients.size()); }
	// A body that is there already stays as it is.
	void AddPlayer(engine::SceneObject& inBody, engine::Connection* inConnection);
	// Of the roster, those with a body.
	void AddAllPlayers();
	// Bodies that are gone leave as well; none: only those.
	void RemovePlayer(const engine::SceneObject* inBody);
	void RemoveAllPlayers();

	// Whoever hurt somebody is noted once.
	static void AddAttacker(const HitInfo* inHit, Brains& outAttackers);
	static void ForgetGoneBrains(Brains& outBrains);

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
	std::list<PlayerHolder> m_CurrentClients; // their listeners point into it
};
