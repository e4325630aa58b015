#pragma once

#include "game/match/interaction/TargetKind.h"

#include <string>

class HumanGameData;

// A thing that humans use by standing before it for a while. TargetInteraction watches them and keeps the time; the
// thing decides who may use it, and what comes of it.
class ITargetedObject
{
public:
	// Seconds that its users have held on together.
	virtual float TargetProgressTime() const = 0;
	virtual void SetTargetProgressTime(float inSeconds) = 0;

	// Whether this human may use it now; he stands near enough and faces it, or he does not.
	virtual bool GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const = 0;
	// Asked before the hold is announced, for that changes the answer. 0: used at once.
	virtual float GetRequiredTime() const = 0;
	virtual void OnTargetUsed(HumanGameData& outHuman) = 0;
	// A player's id at the backend, or a bot's.
	virtual void OnTargetStartedUsing(const std::string& inPlayerId) = 0;
	// The last one has let go.
	virtual void OnTargetStoppedUsing() = 0;
	virtual TargetKind GeTargetKind(const HumanGameData& inHuman) const = 0;

protected:
	~ITargetedObject() = default;
};
