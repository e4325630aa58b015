#pragma once

#include "game/backend/player/PfPlayerData.h"

// How far the player is on the infamy track.
namespace InfamyTrack
{

inline constexpr int POINTS_OF_ITEM = 3;

// Toward the item that is being earned; there is one.
inline int Progress()
{
	return PfPlayerData::NumLockedPoints - POINTS_OF_ITEM * PfPlayerData::NextLockedItem;
}

// The item that is being earned; empty when there is none.
inline std::string NextItem()
{
	const auto next = static_cast<std::size_t>(PfPlayerData::NextLockedItem);
	return next < PfPlayerData::LockedItems.size() ? PfPlayerData::LockedItems[next] : std::string();
}

} // namespace InfamyTrack
