#pragma once

#include "engine/maths/Vector.h"

#include <cstddef>
#include <memory>
#include <string>
#include <vector>

class WeaponItem;

// The server's doubts about one player. Whatever his client tells goes through a watcher, which refuses what cannot be
// and writes down how often, for the log.

struct CheatWatcherHolder
{
	int m_ServerFrame = 0; // that the client names
};

// A move command, by how far the client's place is from the server's.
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

	// Remembers the last second. Nobody is further in the future than that.
	virtual bool IsEventValid(const T& inItem);
	virtual void LogCheats() const;
	void Clear() { m_Queue.clear(); }

protected:
	void LogCount(const char* inWhat, int inCount) const;

	std::vector<T> m_Queue; // the oldest first

private:
	std::string m_PlayFabID; // for the log
	int m_AheadCount = 0;
};

// By their numbers in NetPlayerMovement.h.
enum class CorrectionRule : int
{
	FarOff = 3,
	OffForLong = 4,
	TooManyCommands = 5,
	WrongFrame = 6
};

// Nobody may be ahead of the server's body for long: that is how he would run faster than his legs carry him.
class RunCheatWatcher final : public CheatWatcher<RunCheatWatcherHolder>
{
public:
	RunCheatWatcher(float inRespawnThreshold2, float inRunSpeed)
	    : m_RespawnThreshold2(inRespawnThreshold2), m_PossibleDistance2(inRunSpeed * inRunSpeed)
	{
	}

	bool IsEventValid(const RunCheatWatcherHolder& inItem) override;
	void LogCheats() const override;
	// By the last command that was refused.
	CorrectionRule BrokenRule() const { return m_BrokenRule; }

private:
	bool CheckDistance();

	float m_RespawnThreshold2;
	float m_PossibleDistance2;
	bool m_IsPutBack = false;
	CorrectionRule m_BrokenRule = CorrectionRule::OffForLong;
	int m_TooManyCommandsCount = 0;
	int m_RunDistanceCount = 0;
};

// No weapon fires faster than it can.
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
	double m_SecondsOfFire = 0.0; // that the time since has not made up for yet
	double m_LastArrival = 0.0;
};
