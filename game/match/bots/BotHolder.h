#pragma once

#include "engine/core/Trackable.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}
namespace engine
{
class SceneObject;
}

// One bot of the match. Keep it as a `Ref`.
struct BotHolder final : engine::Trackable
{
	PlayerDefs::PlayerCharacter m_CharacterID{};
	MultiplayerDefs::Side m_Side{};
	std::string m_Name;
	int m_AIIconID = 0;
	ClassBuild m_ClassBuild;
	std::vector<int> m_Levels; // of its build's items, the character's first
	engine::Ref<engine::SceneObject> m_AICharacterSceneObject;
	std::string m_AIID;
	bool m_Ready = false;
};
