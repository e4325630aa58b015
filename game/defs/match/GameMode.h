#pragma once

#include "engine/core/LoadPriority.h"

#include <string>

namespace GameDefs
{

// The match that this process plays: mode, map and region. The lobby and the menus set it before the map loads, and it
// keeps its values from one match to the next.
class GameMode
{
public:
	enum class GameModeType
	{
		Casual = 0,
		Regular = 1,
		Tutorial = 2,
		Horde = 3
	};
	// Priority of loading assets in the background during a match.
	using LoadingPriority = engine::LoadPriority;

	static GameModeType ModeType() { return s_ModeType; }
	static void SetModeType(GameModeType inType) { s_ModeType = inType; }
	static bool IsTutorial() { return s_ModeType == GameModeType::Tutorial; }
	static bool IsCasual() { return s_ModeType == GameModeType::Casual; }
	// False makes the match a regular one, whatever it was.
	static void SetIsTutorial(bool inIsTutorial) { SetOrRegular(GameModeType::Tutorial, inIsTutorial); }
	static void SetIsCasual(bool inIsCasual) { SetOrRegular(GameModeType::Casual, inIsCasual); }

	static bool IsEasyCasual() { return s_IsEasyCasual; }
	static void SetIsEasyCasual(bool inIsEasy) { s_IsEasyCasual = inIsEasy; }
	static bool IsRookieGame() { return s_IsRookieGame; }

	// Whether the teams have swapped sides. Only kept up to date on the server.
	static bool IsSidesSwitched() { return s_SwitchSides; }
	static void SwitchSides() { s_SwitchSides = !s_SwitchSides; }

	// Scene name of the map; empty until one has been chosen.
	static const std::string& LevelToLoad() { return s_LevelToLoad; }
	static void SetLevelToLoad(std::string inScene) { s_LevelToLoad = std::move(inScene); }
	// Index in `MAP_NAMES`, or -1.
	static int MapNameIndex();
	// Map rotation: two rounds on each map. Starts at a random position if `inIsNextInLine` is false.
	static std::string NextLevelToLoad(int inRoundCounter, bool inIsNextInLine);
	static int RoundCounter() { return s_RoundCounter; }
	static void SetRoundCounter(int inCounter) { s_RoundCounter = inCounter; }

	// The region in which matchmaking looks for a server.
	static const std::string& Region() { return s_Region; }
	static void SetRegion(std::string inRegion) { s_Region = std::move(inRegion); }

	static void SetThreadPriority(LoadingPriority inPriority) { s_ThreadPriority = inPriority; }

	// --- Not called yet ---
	static void SetIsRookieGame(bool inIsRookie) { s_IsRookieGame = inIsRookie; }
	static LoadingPriority ThreadPriority() { return s_ThreadPriority; }

private:
	static void SetOrRegular(GameModeType inType, bool inIsSet)
	{
		s_ModeType = inIsSet ? inType : GameModeType::Regular;
	}

	static inline GameModeType s_ModeType = GameModeType::Regular;
	static inline bool s_IsEasyCasual = false;
	static inline bool s_IsRookieGame = false;
	static inline bool s_SwitchSides = false;
	static inline std::string s_LevelToLoad;
	static inline int s_RoundCounter = 0;
	static inline std::string s_Region = "EUWest";
	static inline LoadingPriority s_ThreadPriority = LoadingPriority::Low;
};

} // namespace GameDefs
