#pragma once

#include <string>

struct ClassBuild;

// Card for a teammate on the character selection screens. Has its own scene object, which is active while the card is
// on the screen.
class ITeamPlayerHUD
{
public:
	virtual ~ITeamPlayerHUD() = default;

	// Whether it shows no player.
	virtual bool IsEmpty() const = 0;
	virtual void SetIsEmpty(bool inIsEmpty) = 0;
	// Backend ID of the player, or ID of the bot. Empty if the card shows no player.
	virtual const std::string& PlayFabID() const = 0;
	virtual void SetPlayFabID(std::string inPlayFabID) = 0;

	// inIsReady: whether the player has confirmed the build.
	virtual void SetTeamPlayer(const std::string& inPlayFabID, const std::string& inName, int inPlayerIconId,
	                           bool inIsReady, const ClassBuild& inBuild) = 0;
	virtual void Reset() = 0;
};
