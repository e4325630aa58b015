#pragma once

#include "engine/maths/Vector.h"

#include <cstddef>
#include <memory>
#include <string>
#include <vector>

class WeaponItem;

// Server-side cheat detection for one player. Each message of the client goes through a watcher, which rejects
// impossible ones and counts them for the log.

struct CheatWatcherHolder
{
	int m_ServerFrame = 0; // named by the client
};

// A move command and the distance between the client's and the server's position.
struct RunCheatWatcherHolder : CheatWatcherHolder
{
	engine::Vector3 m_Offset;
	double m_Ping = 1.0; // seconds
};

struct FireCheatWatcherHolder : CheatWatcherHolder
{
	std::shared_ptr<const WeaponItem> m_WeaponItem;
};

template <class T>
class CheatWatcher
{
public:
	static constexpr int ServerFPS = 30;

	virtual ~CheatWatcher() = default;

	const std::string& PlayFabID() const { return m_PlayFabID; }
	void SetPlayFabID(std::string inId) { m_PlayFabID = std::move(inId); }

	// Keeps the items of the last second. Returns false if the frame is more than a second ahead of the server, or more
	// than a second before its first one.
	virtual bool IsEventValid(const T& inItem);
	virtual void LogCheats() const;
	void Clear() { m_Queue.clear(); }

protected:
	void LogCount(const char* inWhat, int inCount) const;

	std::vector<T> m_Queue; // oldest first

private:
	std::string m_PlayFabID; // for the log
	int m_AheadCount = 0;
};

// Numbered like the rules in NetPlayerMovement.h.
enum class CorrectionRule : int
{
	FarOff = 3,
	OffForLong = 4,
	TooManyCommands = 5,
	WrongFrame = 6
};

// Detects speed hacks: a client's position may not be ahead of the server's body for long.
class RunCheatWatcher final : public CheatWatcher<RunCheatWatcherHolder>
{
public:
	RunCheatWatcher(float inRespawnThreshold2, float inRunSpeed)
	    : m_RespawnThreshold2(inRespawnThreshold2), m_PossibleDistance2(inRunSpeed * inRunSpeed)
	{
	}

	bool IsEventValid(const RunCheatWatcherHolder& inItem) override;
	void LogCheats() const override;
	// The rule that the last rejected command has broken.
	CorrectionRule BrokenRule() const { return m_BrokenRule; }

private:
	bool CheckDistance();

	float m_RespawnThreshold2;
	float m_PossibleDistance2;
	bool m_IsCorrected = false;
	CorrectionRule m_BrokenRule = CorrectionRule::OffForLong;
	int m_TooManyCommandsCount = 0;
	int m_RunDistanceCount = 0;
};

// Detects rapid-fire cheats: no weapon may exceed its rate of fire.
class FireCheatWatcher final : public CheatWatcher<FireCheatWatcherHolder>
{
public:
	bool IsEventValid(const FireCheatWatcherHolder& inItem) override;
	void LogCheats() const override;

private:
	bool CheckAverageFrameDiffs(float inShotsPerSecond, std::size_t inPellets);
	float GetAverageFrameDiffs(std::size_t inPellets) const;
	bool CheckArrivals(float inPelletsPerSecond);

	int m_TooManyEventsCount = 0;
	int m_CadencyCount = 0;
	std::vector<int> m_Frames;    // of the latest shots with one weapon
	double m_SecondsOfFire = 0.0; // leaky bucket: seconds of fire not elapsed yet
	double m_LastArrival = 0.0;
};
