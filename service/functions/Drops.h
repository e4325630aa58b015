#pragma once

#include <vector>

namespace service
{

class Account;
class Content;
struct Token;

using DropPool = std::vector<const Token*>;

// Returns the drop pool (loot table, drop table) of a player, for safes and offers. It contains only what one of the
// player's characters can use, and no maxed-out card while there are others of its rarity. New characters and their
// abilities come from the infamy track, like all that is on it. Masks never drop.
DropPool DroppableCards(const Content& inGoods, Account& inAccount);
// Whether the player has the card at its highest level, so that more copies have no effect.
bool IsMaxedOut(const Content& inGoods, Account& inAccount, const Token& inToken);
// Removes and returns a random card, or returns nullptr if the pool is empty.
const Token* DrawCard(DropPool& inOutCandidates);

} // namespace service
