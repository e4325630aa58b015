#include "game/menus/startup/LevelLoaderData.h"

#include "game/core/text/TextValues.h"

#include <set>

namespace LevelLoaderData
{

LevelTypes GetLevelType(Levels inLevel)
{
	static const std::set<Levels> UTILITY = {Levels::NONE,
	                                         Levels::MainMenu,
	                                         Levels::LevelLoader,
	                                         Levels::ShopMenu,
	                                         Levels::AbilityMenu,
	                                         Levels::Options,
	                                         Levels::GameMap,
	                                         Levels::MissionSummary,
	                                         Levels::MultiplayerVoting,
	                                         Levels::HUD,
	                                         Levels::HUB_Central_01,
	                                         Levels::HUB_Central_00,
	                                         Levels::HUB_Central_02,
	                                         Levels::VirtualR_HUB,
	                                         Levels::PreCache,
	                                         Levels::ProfileSelector,
	                                         Levels::IntroMovie,
	                                         Levels::Credits,
	                                         Levels::Gallery,
	                                         Levels::Help,
	                                         Levels::LoginMenu,
	                                         Levels::Congratulations,
	                                         Levels::Empty};
	return UTILITY.contains(inLevel) ? LevelTypes::Utility : LevelTypes::Unknown;
}

// `NONE` and `Empty` are outside the EnumRange.
Levels GetFromString(std::string_view inText)
{
	const std::string text = DataParsing::ToLower(inText);
	Levels found = text == "empty" ? Levels::Empty : Levels::NONE;
	engine::ForEachEnumerator<Levels>([&](Levels inLevel, std::string_view inName) {
		if (DataParsing::ToLower(inName) == text)
		{
			found = inLevel;
		}
	});
	return found;
}

std::string NameOf(Levels inLevel)
{
	return inLevel == Levels::NONE    ? "NONE"
	       : inLevel == Levels::Empty ? "Empty"
	                                  : std::string(engine::EnumName(inLevel));
}

} // namespace LevelLoaderData
