#pragma once

#include "engine/core/Event.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/weapons/WeaponDataHolder.h"
#include "game/match/bots/DissconnectInfo.h"

namespace MultiplayerDefs
{
enum class Side : int;
enum class Team : int;
} // namespace MultiplayerDefs
namespace engine
{
class NetEntity;
class SceneObject;
} // namespace engine

class BasicBrain;
class HumanStatus;
struct ClientHolder;
struct HitInfo;

// One bot of the match. Keep it as a `Ref`.
struct BotHolder final : engine::Trackable
{
	using Brains = std::vector<engine::Ref<BasicBrain>>;

	PlayerDefs::PlayerCharacter m_CharacterID{};
	MultiplayerDefs::Side m_Side{};
	MultiplayerDefs::Team m_Team{};
	std::string m_Name;
	int m_AIIconID = 0;
	int m_LobbyIndex = -1; // index among the lobby's bots
	ClassBuild m_ClassBuild;
	std::vector<int> m_Levels; // of its build's items, the character's first
	std::vector<WeaponDataHolder> m_Weapons;

	engine::Ref<engine::NetEntity> m_NetEntity;
	engine::Ref<engine::SceneObject> m_AICharacterSceneObject; // nullptr until its model is loaded
	engine::Ref<HumanStatus> m_SoldierStatus;
	std::string m_AIID;                    // ID of its brain
	Brains m_AttackersBrains;              // attackers since its last respawn
	bool m_BuildRemoved = false;           // teammates know that a player replaces it
	engine::Ref<ClientHolder> m_Successor; // the player for whom its build was removed
	bool m_Ready = false;                  // teammates know the bot's final build

	std::shared_ptr<DissconnectInfo> m_DissconnectInfo = std::make_shared<DissconnectInfo>();
	bool m_IsFromPlayer = false; // has yet to take over a leaver's body

	// The fatal hit can be nullptr.
	engine::Event<BotHolder&, const HitInfo*> OnDied;

	// Icon of the bot's current character and mask. The lobby shows m_AIIconID instead.
	int Portrait() const;

	void WatchStatus(HumanStatus& inStatus);
	void UnwatchStatus();

private:
	void HandleDamage(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                  const HitInfo* inHit, bool inIsTransferred);
	void HandleDestruction(float inHealth, DestructionDefs::DamageType inType, const HitInfo* inHit);
};
