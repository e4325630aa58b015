#pragma once

#include "game/backend/player/PfPlayerData.h"

// The player's progress on the infamy track, a reward track that unlocks one item after another.
namespace InfamyTrack
{

inline constexpr int POINTS_OF_ITEM = 3;

// Points towards the next item. Call it only if there is one.
inline int Progress()
{
	return PfPlayerData::NumLockedPoints - POINTS_OF_ITEM * PfPlayerData::NextLockedItem;
}

// ID of the item that is being earned, or empty.
inline std::string NextItem()
{
	const auto next = static_cast<std::size_t>(PfPlayerData::NextLockedItem);
	return next < PfPlayerData::LockedItems.size() ? PfPlayerData::LockedItems[next] : std::string();
}

} // namespace InfamyTrack
