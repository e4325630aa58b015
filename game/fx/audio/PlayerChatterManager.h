#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/fx/audio/ChatterType.h"

// Lets the players' characters speak. A scene may be without one.
// STAND-IN: nobody speaks yet.
class PlayerChatterManager : public Singletons::ComponentSingleton<PlayerChatterManager>
{
public:
	// The local player; `Unknown` is its present character.
	virtual void PlayOnSelf(ChatterType inType, bool inSendToOthers, PlayerDefs::PlayerCharacter inCharacter) = 0;
	virtual void Play(ChatterType inType, PlayerDefs::PlayerCharacter inCharacter, engine::SceneObject& inPlayer,
	                  bool inSendToOthers) = 0;
};
