#pragma once

// Score for the events of a heist.
namespace ScoreDefs
{

enum class EventType
{
	AllDefended = 0,
	AllOpened = 1,
	AssistedKill = 2,
	BulletHit = 3,
	BulletMissed = 4,
	Drilling = 5,
	GrenadeThrown = 6,
	HeadShot = 7,
	Kill = 8,
	KillFriendly = 9,
	RoundEnded = 10, // counted, but worth nothing
	SafeStandardDrilled = 11,
	SafePremiumDrilled = 12,
	SafeStandardBag = 13,
	SafeStandardJammed = 14,
	SafeStandardStarted = 15,
	SafePremiumBag = 16,
	SafePremiumJammed = 17,
	SafePremiumStarted = 18
};

int GetScore(EventType inEvent);
// Overrides the built-in points, for values from the backend.
void SetScore(EventType inEvent, int inPoints);

} // namespace ScoreDefs
