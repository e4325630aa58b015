#pragma once

#include "game/backend/rules/TokenKinds.h"
#include "game/defs/items/Rarity.h"

#include <optional>
#include <string>

// Localized texts. An unknown key gives an empty string.
namespace NewMenus::Utils
{

// Replaces the placeholders {0}, {1} and {2}. Those without a value stay.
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
std::string AddPgt(const std::string& inText); // appends a percent sign

} // namespace NewMenus::Utils
