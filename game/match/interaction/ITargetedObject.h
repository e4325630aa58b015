#pragma once

#include "game/match/interaction/TargetKind.h"

#include <string>

class HumanGameData;

// Object that humans use by standing in front of it for a while. `TargetInteraction` detects the users and measures the
// time; the object decides who can use it and what happens.
class ITargetedObject
{
public:
	// Seconds accumulated by all its users.
	virtual float TargetProgressTime() const = 0;
	virtual void SetTargetProgressTime(float inSeconds) = 0;

	// Whether this human can use it now. inIsInRange: the human is near enough and faces it.
	virtual bool GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const = 0;
	// Called before `OnTargetStartedUsing`, which can change the result. 0: used immediately.
	virtual float GetRequiredTime() const = 0;
	virtual void OnTargetUsed(HumanGameData& outHuman) = 0;
	// Backend ID of the player, or ID of the bot.
	virtual void OnTargetStartedUsing(const std::string& inPlayerId) = 0;
	// The last user has stopped.
	virtual void OnTargetStoppedUsing() = 0;
	virtual TargetKind GeTargetKind(const HumanGameData& inHuman) const = 0;

protected:
	~ITargetedObject() = default;
};
