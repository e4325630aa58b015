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
struct ClassBuild;
struct ClientHolder;
struct HitInfo;

// One party of a kill, as analytics wants it. Names are those of the ids.
class PlayerInfo
{
public:
	std::string CharacterID; // of a player the backend's id, of a bot its own
	int CharacterLevel = 0;
	std::string Faction;
	std::string WeaponID;
	int WeaponLevel = 0;
	engine::Ref<engine::Connection> NetConnection; // none for a bot

	bool IsPlayer() const { return static_cast<bool>(NetConnection); }
	std::string EntityType() const { return IsPlayer() ? "PLAYER" : "AI"; }
	std::string EntityID() const { return IsPlayer() ? CharacterID : "0"; }
};

// Puts it together from whatever is at hand.
class PlayerInfoBuilder
{
public:
	explicit PlayerInfoBuilder(const ClientHolder* inClient);
	explicit PlayerInfoBuilder(const BotHolder* inBot);
	explicit PlayerInfoBuilder(const engine::SceneObject* inBody);
	// Whoever dealt the hit, with the weapon that dealt it.
	explicit PlayerInfoBuilder(const HitInfo* inHit);

	// None while something is missing.
	std::optional<PlayerInfo> Build() const;

private:
	void Fill(const ClientHolder& inClient);
	void Fill(const BotHolder& inBot);
	void FillBuild(const ClassBuild& inBuild);
	bool IsValid() const;

	PlayerInfo m_Info;
	bool m_Initialized = false;
};
