#pragma once

#include "engine/core/EnumNames.h"

#include <string>
#include <string_view>

// Scenes around the matches. The enumerators' names are also the scenes' names.
namespace LevelLoaderData
{

enum class Levels : int
{
	NONE = 0,
	MainMenu = 900,
	LevelLoader = 901,
	ShopMenu = 902,
	AbilityMenu = 903,
	Options = 904,
	GameMap = 905,
	MissionSummary = 906,
	MultiplayerVoting = 907,
	HUD = 908,
	CharacterSelection = 909,
	HUB_Central_01 = 910,
	HUB_Central_00 = 911,
	HUB_Central_02 = 912,
	VirtualR_HUB = 913,
	PreCache = 950,
	ProfileSelector = 951,
	IntroMovie = 952,
	Lobby3 = 953,
	LobbyGUI = 954,
	Loadout = 955,
	LoadoutItemSelection = 956,
	Hints = 957,
	Credits = 960,
	Gallery = 961,
	Help = 962,
	PopUp = 963,
	MenuBackground = 964,
	RootMenu = 965,
	MostValuablePlayer = 967,
	LoginMenu = 980,
	Initializer = 981,
	FirstLoading = 982,
	AssetBundles = 983,
	Congratulations = 999,
	Empty = 9999 // also: no level is waiting
};

enum class LevelTypes : int
{
	Story = 0,
	Survive = 1,
	BioHazard = 2,
	Daily = 3,
	Generic = 4,
	Special = 5,
	Utility = 6,
	Unknown = 7,
	Hunter = 8
};

LevelTypes GetLevelType(Levels inLevel);
// Ignores case. Returns `NONE` if there is no such level.
Levels GetFromString(std::string_view inText);
std::string NameOf(Levels inLevel);

} // namespace LevelLoaderData

template <>
struct engine::EnumRange<LevelLoaderData::Levels>
{
	static constexpr int MIN = 900;
	static constexpr int MAX = 999;
};
