#pragma once

#include "engine/core/LoadPriority.h"

#include <string>

namespace GameDefs
{

// Which match this process plays. The lobby and the menus fill it before the map loads, and it keeps its values from
// one match to the next.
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
	// How eagerly a match loads its assets in the background.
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
	static void SetIsRookieGame(bool inIsRookie) { s_IsRookieGame = inIsRookie; }

	// While the teams play each other's side. Only the server follows the swap.
	static bool IsSidesSwitched() { return s_SwitchSides; }
	static void SwitchSides() { s_SwitchSides = !s_SwitchSides; }

	// The map's scene; empty while none is chosen.
	static const std::string& LevelToLoad() { return s_LevelToLoad; }
	static void SetLevelToLoad(std::string inScene) { s_LevelToLoad = std::move(inScene); }
	// Its place among the server's maps, or -1.
	static int MapNameIndex();
	// Two rounds on each map, then the next one; a random place in that row when it is not this match's turn.
	static std::string NextLevelToLoad(int inRoundCounter, bool inIsNextInLine);
	static int RoundCounter() { return s_RoundCounter; }
	static void SetRoundCounter(int inCounter) { s_RoundCounter = inCounter; }

	// Where matchmaking looks for a server.
	static const std::string& Region() { return s_Region; }
	static void SetRegion(std::string inRegion) { s_Region = std::move(inRegion); }

	static LoadingPriority ThreadPriority() { return s_ThreadPriority; }
	static void SetThreadPriority(LoadingPriority inPriority) { s_ThreadPriority = inPriority; }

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
