#include "game/net/entities/player/CheatWatcher.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/net/entities/player/RewindLimit.h"

#include <algorithm>

namespace
{

constexpr int WATCHED_FRAMES = 30;
constexpr std::size_t MAX_COMMANDS = 60;
// The client is back at the server's body: within the distance that a player runs in two commands.
constexpr float MAX_CORRECTED_OFFSET2 = 0.5f * 0.5f;
constexpr float FIRE_ALLOWANCE = 1.25f;
// Shots that were held up by a lost packet arrive all at once.
constexpr double MAX_BURST_SECONDS = 2.0;

} // namespace

// --- Shared ---

template <class T>
bool CheatWatcher<T>::IsEventValid(const T& inItem)
{
	const int now = engine::Network::ServerFrame();
	if (inItem.m_ServerFrame > now + WATCHED_FRAMES)
	{
		++m_AheadCount;
		return false;
	}
	if (inItem.m_ServerFrame < -WATCHED_FRAMES)
	{
		return false; // long before the server's first frame
	}
	const int oldest = std::max(now - WATCHED_FRAMES, 0);
	std::erase_if(m_Queue, [oldest](const T& inOld) { return inOld.m_ServerFrame < oldest; });
	m_Queue.push_back(inItem);
	return true;
}

template <class T>
void CheatWatcher<T>::LogCount(const char* inWhat, int inCount) const
{
	if (inCount > 0)
	{
		engine::Log::Warning("--- Cheat: Client " + m_PlayFabID + inWhat + std::to_string(inCount) + " times");
	}
}

template <class T>
void CheatWatcher<T>::LogCheats() const
{
	LogCount(" was ahead of server ", m_AheadCount);
}

template class CheatWatcher<RunCheatWatcherHolder>;
template class CheatWatcher<FireCheatWatcherHolder>;

// --- Running ---

bool RunCheatWatcher::IsEventValid(const RunCheatWatcherHolder& inItem)
{
	if (GameDefs::GameMode::IsTutorial())
	{
		return true;
	}
	if (inItem.m_Offset.SquaredLength() > m_RespawnThreshold2)
	{
		// The player has just been placed somewhere else, or is corrected anyway.
		Clear();
		return true;
	}
	if (!CheatWatcher::IsEventValid(inItem))
	{
		m_BrokenRule = CorrectionRule::WrongFrame;
		return false;
	}
	// Offsets of commands that took long to arrive are forgotten sooner, because on a bad connection the body lags
	// behind more often. The limit stops cheaters from naming old frames to have them forgotten at once.
	int& frame = m_Queue.back().m_ServerFrame;
	frame = std::max(frame, OldestRewindFrame(FrameSource::Command, inItem.m_Ping));
	if (m_Queue.size() > MAX_COMMANDS)
	{
		++m_TooManyCommandsCount;
		m_BrokenRule = CorrectionRule::TooManyCommands;
		return false;
	}
	return CheckDistance();
}

bool RunCheatWatcher::CheckDistance()
{
	// Once the client is back where the server has put it, earlier offsets must not cause another correction. The
	// number of commands still counts.
	if (m_IsCorrected && m_Queue.back().m_Offset.SquaredLength() < MAX_CORRECTED_OFFSET2)
	{
		for (RunCheatWatcherHolder& item : m_Queue)
		{
			item.m_Offset = {};
		}
		m_IsCorrected = false;
	}
	float sum = 0.0f;
	for (std::size_t i = 0; i + 1 < m_Queue.size(); ++i)
	{
		sum += m_Queue[i].m_Offset.SquaredLength();
	}
	if (sum <= m_PossibleDistance2)
	{
		return true;
	}
	++m_RunDistanceCount;
	m_BrokenRule = CorrectionRule::OffForLong;
	m_IsCorrected = true;
	return false;
}

void RunCheatWatcher::LogCheats() const
{
	CheatWatcher::LogCheats();
	LogCount(" had Too many Commands ", m_TooManyCommandsCount);
	LogCount(" had Run distance longer than possible distance ", m_RunDistanceCount);
}

// --- Firing ---

bool FireCheatWatcher::IsEventValid(const FireCheatWatcherHolder& inItem)
{
	if (!CheatWatcher::IsEventValid(inItem))
	{
		return false;
	}
	const float shotsPerSecond = inItem.m_WeaponItem->RoundsPerMinute / 60.0f * FIRE_ALLOWANCE;
	const auto pellets = static_cast<std::size_t>(std::max<int>(inItem.m_WeaponItem->Pellets, 1));
	const float pelletsPerSecond = shotsPerSecond * static_cast<float>(pellets);
	// Shots with the previous weapon don't count for this one.
	m_Frames.clear();
	for (const FireCheatWatcherHolder& item : m_Queue)
	{
		if (item.m_WeaponItem == inItem.m_WeaponItem)
		{
			m_Frames.push_back(item.m_ServerFrame);
		}
	}
	if (static_cast<float>(m_Frames.size()) > pelletsPerSecond || !CheckArrivals(pelletsPerSecond))
	{
		++m_TooManyEventsCount;
		return false;
	}
	return static_cast<float>(m_Frames.size()) <= pelletsPerSecond * 0.5f ||
	       CheckAverageFrameDiffs(shotsPerSecond, pellets);
}

// Rate limit by the server's own clock, because the frames are only the client's claim. All weapons share it.
bool FireCheatWatcher::CheckArrivals(float inPelletsPerSecond)
{
	constexpr double ROUNDING = 1e-6;
	const double now = engine::Time::Now();
	m_SecondsOfFire = std::max(m_SecondsOfFire - (now - m_LastArrival), 0.0);
	m_LastArrival = now;
	if (m_SecondsOfFire > MAX_BURST_SECONDS + ROUNDING)
	{
		return false;
	}
	m_SecondsOfFire += 1.0 / inPelletsPerSecond;
	return true;
}

bool FireCheatWatcher::CheckAverageFrameDiffs(float inShotsPerSecond, std::size_t inPellets)
{
	if (GetAverageFrameDiffs(inPellets) < static_cast<float>(ServerFPS) / inShotsPerSecond)
	{
		++m_CadencyCount;
		return false;
	}
	return true;
}

// The average number of frames between shots, in the client's favour; infinity, which passes, for a single shot.
float FireCheatWatcher::GetAverageFrameDiffs(std::size_t inPellets) const
{
	// While packets are missing, the client's picture stands still for up to four frames, and its shots all name one.
	constexpr int STANDSTILL = 4;
	int sum = STANDSTILL;
	int count = 0;
	for (std::size_t i = inPellets - 1; i + 1 < m_Frames.size(); i += inPellets)
	{
		sum += std::max(m_Frames[i + 1] - m_Frames[i], 0);
		++count;
	}
	return static_cast<float>(sum) / static_cast<float>(count);
}

void FireCheatWatcher::LogCheats() const
{
	CheatWatcher::LogCheats();
	LogCount(" had Too many Create bullet events ", m_TooManyEventsCount);
	LogCount(" had Average frames lower than cadency ", m_CadencyCount);
}
