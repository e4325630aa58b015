#pragma once

#include <vector>

namespace service
{

class Account;
class Content;
struct Token;

using DropPool = std::vector<const Token*>;

// The cards that this player may find or be offered: only what one of his characters can use, so that nobody collects
// dead ones, and nothing that is at its highest level as long as others of its rarity are not. New characters, and with
// them their abilities, come from the infamy track, as does all that stands there; masks are never found.
DropPool DroppableCards(const Content& inGoods, Account& inAccount);
// He has it at its highest level, and more of its cards change nothing.
bool IsMaxedOut(const Content& inGoods, Account& inAccount, const Token& inToken);
// By chance; none when there is none left.
const Token* DrawCard(DropPool& inOutCandidates);

} // namespace service
