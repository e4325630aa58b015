#pragma once

#include "engine/core/Trackable.h"

#include <optional>
#include <string>

namespace engine
{
class Connection;
class SceneObject;
} // namespace engine
struct BotHolder;
struct ClientHolder;
struct HitInfo;
struct Participant;

// The killer or the victim of a kill, for analytics. Faction and weapon are the names of enum values.
class PlayerInfo
{
public:
	std::string CharacterID; // a player's backend ID, or the bot's ID
	int CharacterLevel = 0;
	std::string Faction;
	std::string WeaponID;
	int WeaponLevel = 0;
	engine::Ref<engine::Connection> NetConnection; // null for a bot

	bool IsPlayer() const { return static_cast<bool>(NetConnection); }
	std::string EntityType() const { return IsPlayer() ? "PLAYER" : "AI"; }
	std::string EntityID() const { return IsPlayer() ? CharacterID : "0"; }
};

// Builds a `PlayerInfo` from any of these.
class PlayerInfoBuilder
{
public:
	explicit PlayerInfoBuilder(const ClientHolder* inClient);
	explicit PlayerInfoBuilder(const BotHolder* inBot);
	explicit PlayerInfoBuilder(const engine::SceneObject* inBody);
	// The attacker, with the weapon of the hit.
	explicit PlayerInfoBuilder(const HitInfo* inHit);

	// Returns nullopt if something is missing.
	std::optional<PlayerInfo> Build() const;

private:
	void Fill(const Participant& inParticipant);
	bool IsValid() const;

	PlayerInfo m_Info;
	bool m_Initialized = false;
};
