#pragma once

#include "game/backend/rules/TokenKinds.h"

#include <algorithm>
#include <string>
#include <string_view>

// Rules for what a character may carry. Templates, because client and backend have their own card records, whose
// members have the same names.
namespace Equipment
{

template <class Cards>
bool IsAmong(const Cards& inCards, std::string_view inCard)
{
	return std::find(inCards.begin(), inCards.end(), inCard) != inCards.end();
}

// Whether the card is one of the character's own weapons or their ability.
template <class Token>
bool IsMadeFor(const Token& inCharacter, std::string_view inCard)
{
	return inCharacter.Ability == inCard || IsAmong(inCharacter.Primary, inCard) ||
	       IsAmong(inCharacter.Secondary, inCard);
}

template <class Token>
bool MayCarry(const Token& inCharacter, const Token& inItem, std::string_view inCard)
{
	const bool isForSome = inItem.Category == Category::Primary || inItem.Category == Category::Secondary ||
	                       inItem.Category == Category::Ability;
	return (inItem.Group == Group::Both || inItem.Group == inCharacter.Group) &&
	       inItem.Category != Category::Character && (!isForSome || IsMadeFor(inCharacter, inCard));
}

} // namespace Equipment
