#pragma once

#include "game/defs/characters/PlayerCharacter.h"

#include <string>

// The first-person hands that go with a character and its clothing.
namespace HandsDefs
{

enum class HandsType : int
{
	BareHands = 0,
	Suit = 1,
	Jacket = 2,
	PH1 = 3
};

inline constexpr const char* FPV_HANDS_NAME_PREFIX = "FPV_Hands_";

// The model's name behind the prefix: "Marlow_Suit".
std::string GetHandsForCharacter(PlayerDefs::PlayerCharacter inCharacter, HandsType inHands);

} // namespace HandsDefs
