#include "game/match/bots/BotIdentities.h"

#include "engine/core/Random.h"
#include "engine/core/Resources.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/server/builds/BotDataHolder.h"

#include <array>
#include <sstream>

using MultiplayerDefs::Side;

namespace
{

constexpr std::array BOT_ICONS{5, 6, 7, 8, 17, 18, 19, 20};

// What the bots of one side got in the first round, in the order of their creation.
template <class T>
struct UsedBySide
{
	std::vector<T> Red;
	std::vector<T> Blue;

	std::vector<T>* Of(Side inSide)
	{
		return inSide == Side::SideRed ? &Red : inSide == Side::SideBlue ? &Blue : nullptr;
	}
};

UsedBySide<std::string> g_UsedBotNames;
UsedBySide<int> g_UsedBotIcons;

// After the sides have been swapped, each takes what the other had.
template <class T, class Draw>
T TakeIdentity(UsedBySide<T>& ioUsed, Side inSide, Draw inDraw)
{
	if (!GameDefs::GameMode::IsSidesSwitched())
	{
		T drawn = inDraw();
		if (std::vector<T>* used = ioUsed.Of(inSide))
		{
			used->push_back(drawn);
		}
		return drawn;
	}
	std::vector<T>* const used = ioUsed.Of(MultiplayerDefs::GetOppositeSide(inSide));
	if (used == nullptr || used->empty())
	{
		return inDraw();
	}
	T first = used->front();
	used->erase(used->begin());
	return first;
}

} // namespace

void BotIdentities::LoadNames()
{
	std::istringstream text(engine::Resources::Text(BotDataHolder::BotNamesResource).value_or(""));
	for (std::string name; std::getline(text, name, ';');)
	{
		m_BotNames.push_back(name);
	}
}

std::string BotIdentities::GetRandomName(Side inSide)
{
	if (m_BotNames.empty())
	{
		return DefaultBotName;
	}
	return TakeIdentity(g_UsedBotNames, inSide, [this] {
		const auto chosen = m_BotNames.begin() + engine::Random::Range(0, static_cast<int>(m_BotNames.size()));
		std::string name = *chosen;
		m_BotNames.erase(chosen);
		return name;
	});
}

int BotIdentities::GetRandomIcon(Side inSide)
{
	return TakeIdentity(g_UsedBotIcons, inSide, [] {
		return BOT_ICONS[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(BOT_ICONS.size())))];
	});
}
