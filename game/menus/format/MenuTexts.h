#pragma once

#include "game/backend/rules/TokenKinds.h"
#include "game/defs/items/Rarity.h"

#include <optional>
#include <string>

// Texts in the player's language. A key without a text gives an empty one.
namespace NewMenus::Utils
{

// Up to three values go to where the text says {0}, {1} and {2}; one that is not given leaves its place as it is.
std::string GetText(const std::string& inKey, const std::optional<std::string>& inValue0 = {},
                    const std::optional<std::string>& inValue1 = {}, const std::optional<std::string>& inValue2 = {});
std::string StrItemInfo(const std::string& inItemId);
std::string StrItemName(const std::string& inItemId);
std::string StrItemDescription(const std::string& inItemId);
std::string StrPoseName(const std::string& inPoseId);
std::string GetSkinName(const std::string& inItemId, int inSkinId);
std::string StrGetSafeName(int inSafeId);
std::string StrGetRankCategoryName(int inCategory);
std::string StrGetRankName(int inRankId);
std::string StrGetRankNameWithColor(int inRankId);
std::string StrRarity(Rarity inRarity);
std::string StrRarityWithColor(Rarity inRarity);
std::string GetCategoryName(Category inCategory);
std::string GetCategoryShortName(Category inCategory);
std::string AddPgt(const std::string& inText); // per cent

} // namespace NewMenus::Utils
