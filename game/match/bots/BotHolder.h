#pragma once

#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponDataHolder.h"
#include "game/match/bots/DissconnectInfo.h"
#include "game/match/modes/AttackerRecord.h"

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

struct ClientHolder;

// One bot of the match. Keep it as a `Ref`.
struct BotHolder final : AttackerRecord
{
	PlayerDefs::PlayerCharacter m_CharacterID{};
	MultiplayerDefs::Side m_Side{};
	MultiplayerDefs::Team m_Team{};
	std::string m_Name;
	int m_AIIconID = 0;
	int m_LobbyIndex = -1; // index among the lobby's bots
	ClassBuild m_ClassBuild;
	std::vector<WeaponDataHolder> m_Weapons;

	engine::Ref<engine::NetEntity> m_NetEntity;
	engine::Ref<engine::SceneObject> m_AICharacterSceneObject; // nullptr until its model is loaded
	engine::Ref<HumanStatus> m_SoldierStatus;
	std::string m_AIID;                    // ID of its brain
	bool m_BuildRemoved = false;           // teammates know that a player replaces it
	engine::Ref<ClientHolder> m_Successor; // the player for whom its build was removed
	bool m_Ready = false;                  // teammates know the bot's final build

	std::shared_ptr<DissconnectInfo> m_DissconnectInfo = std::make_shared<DissconnectInfo>();
	bool m_IsFromPlayer = false; // has yet to take over a leaver's body

	// Icon of the bot's current character and mask. The lobby shows m_AIIconID instead.
	int Portrait() const;
};
