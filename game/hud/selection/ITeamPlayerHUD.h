#pragma once

#include <string>

struct ClassBuild;

// A card that shows one of the player's side-mates while characters are chosen. It stands on an object of its own,
// whose activity tells whether it is on the screen.
class ITeamPlayerHUD
{
public:
	virtual ~ITeamPlayerHUD() = default;

	// It shows nobody.
	virtual bool IsEmpty() const = 0;
	virtual void SetIsEmpty(bool inIsEmpty) = 0;
	// Whom it shows: the backend's id, or a bot's. Empty for nobody.
	virtual const std::string& PlayFabID() const = 0;
	virtual void SetPlayFabID(std::string inPlayFabID) = 0;

	// Ready is who has confirmed his build.
	virtual void SetTeamPlayer(const std::string& inPlayFabID, const std::string& inName, int inPlayerIconId,
	                           bool inIsReady, const ClassBuild& inBuild) = 0;
	virtual void Reset() = 0;
};
