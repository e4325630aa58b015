#pragma once

#include "service/Document.h"

#include <string>

// Merges a host's own values into those of the game. What only the game's files have stays, such as additions of an
// update to which other files refer.
namespace service
{

// JSON merge patch (RFC 7396) that also merges lists of items, and lists to whose entries other values refer by number.
void MergeChanges(Document& ioValue, const Document& inChanges);

// Merges two text tables. Rows of the host replace those with the same key.
std::string MergeTexts(const std::string& inGame, const std::string& inOwn);

} // namespace service
