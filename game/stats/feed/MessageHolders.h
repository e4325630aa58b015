#pragma once

#include <string>

namespace MultiplayerDefs
{
enum class Side : int;
}
namespace WeaponDefs
{
enum class WeaponID : int;
}

// Messages that a client receives during a match, as passed to the HUD and the voices.

enum class MessageType : int
{
	System = 0,
	Personal = 1
};

// An entry of the kill feed.
struct SystemMessageHolder
{
	MessageType Type;
	std::string Source; // the killer
	MultiplayerDefs::Side SouceSide;
	std::string Target; // the victim
	MultiplayerDefs::Side TargetSide;
	WeaponDefs::WeaponID WeaponId;
};

// The local player has killed another player, or was killed.
struct PersonalMessageHolder
{
	std::string Name;  // the other player's name
	bool IsNameVictim; // the local player has killed them
	MultiplayerDefs::Side Side;
	WeaponDefs::WeaponID WeaponId;
	int WeaponLevel;
	int SpriteIndex; // the other player's icon
	float SecondsOfRespawn;
};

// A player has used an ability that others notice.
struct AbilityMessageHolderBase
{
	std::string Name;
	int SpriteIndex;
};

struct ExtraAmmoMessageHolder : AbilityMessageHolderBase
{
};

struct JammerMessageHolder : AbilityMessageHolderBase
{
	float Duration; // seconds
};
