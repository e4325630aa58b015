#include "game/match/bots/BotIdentities.h"

#include "engine/core/Random.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameModeRules.h"
#include "game/server/builds/BotDataHolder.h"

#include <algorithm>
#include <array>

using MultiplayerDefs::Side;

namespace
{

constexpr std::array BOT_ICONS{5, 6, 7, 8, 17, 18, 19, 20};

template <class T>
const T* Find(const std::vector<T>& inList, int inIndex)
{
	return inIndex >= 0 && inIndex < static_cast<int>(inList.size()) ? &inList[static_cast<std::size_t>(inIndex)]
	                                                                 : nullptr;
}

} // namespace

std::string BotIdentities::GetRandomName(int inLobbyIndex)
{
	const std::vector<std::string>& lobby = BotDataHolder::NameList();
	if (const std::string* shown = Find(lobby, inLobbyIndex))
	{
		return *shown;
	}
	if (!m_BotNames)
	{
		m_BotNames = BotDataHolder::LoadNames();
		std::erase_if(*m_BotNames, [&](const std::string& inName) {
			return std::find(lobby.begin(), lobby.end(), inName) != lobby.end();
		});
	}
	if (m_BotNames->empty())
	{
		return DefaultBotName;
	}
	const auto chosen = m_BotNames->begin() + engine::Random::Range(0, static_cast<int>(m_BotNames->size()));
	std::string name = *chosen;
	m_BotNames->erase(chosen);
	return name;
}

int BotIdentities::GetRandomIcon(int inLobbyIndex)
{
	const int* const shown = Find(BotDataHolder::IconIDList(), inLobbyIndex);
	return shown != nullptr
	           ? *shown
	           : BOT_ICONS[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(BOT_ICONS.size())))];
}

int BotIdentities::GetSideIndex(int inCountOfSide, Side inSide, bool inIsSidesSwitched)
{
	if (inCountOfSide > GameModeRules::SlotsPerSide || inSide == Side::NoSide)
	{
		return -1;
	}
	const bool isFirstTeam = (inSide == Side::SideBlue) != inIsSidesSwitched;
	return 2 * inCountOfSide + (isFirstTeam ? 1 : 0);
}
