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

// What a client is told during a match, as the HUD and the voices get it.

enum class MessageType : int
{
	System = 0,
	Personal = 1
};

// Who killed whom.
struct SystemMessageHolder
{
	MessageType Type;
	std::string Source; // the killer
	MultiplayerDefs::Side SouceSide;
	std::string Target; // the victim
	MultiplayerDefs::Side TargetSide;
	WeaponDefs::WeaponID WeaponId;
};

// The player at this machine has killed somebody, or was killed.
struct PersonalMessageHolder
{
	std::string Name;  // the other one's
	bool IsNameVictim; // he has killed that one
	MultiplayerDefs::Side Side;
	WeaponDefs::WeaponID WeaponId;
	int WeaponLevel;
	int SpriteIndex; // the other one's icon
	float SecondsOfRespawn;
};

// Somebody has used an ability that others notice.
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
