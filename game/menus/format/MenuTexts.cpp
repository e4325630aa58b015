#include "game/menus/format/MenuTexts.h"

#include "game/backend/title/PfGameData.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GlobalStrings.h"

#include <iterator>
#include <stdexcept>

namespace NewMenus::Utils
{

namespace
{

std::string RawText(const std::string& inKey)
{
	return TextLocalization::TextBase::GetRaw(inKey).value_or("");
}

std::string Numbered(const char* inFormat, int inNumber)
{
	std::string key = inFormat;
	DataParsing::Replace(key, GlobalStrings::Value0, std::to_string(inNumber));
	return RawText(key);
}

struct CategoryKeys
{
	const char* Name;
	const char* ShortName;
};
// Indexed by Category.
constexpr CategoryKeys CATEGORY_KEYS[] = {
    {GlobalStrings::CatPrimary, GlobalStrings::CatShortPrimary},
    {GlobalStrings::CatArmor, GlobalStrings::CatShortArmor},
    {GlobalStrings::CatSecondary, GlobalStrings::CatShortSecondary},
    {GlobalStrings::CatCharacter, GlobalStrings::CatShortCharacter},
    {GlobalStrings::CatAbility, GlobalStrings::CatShortAbility},
    {GlobalStrings::CatThrow, GlobalStrings::CatShortThrow},
    {GlobalStrings::CatMask, GlobalStrings::CatShortMask},
};

std::string CategoryText(Category inCategory, const char* CategoryKeys::*inKey)
{
	const auto index = static_cast<std::size_t>(inCategory);
	return index < std::size(CATEGORY_KEYS) ? RawText(CATEGORY_KEYS[index].*inKey) : std::string();
}

} // namespace

std::string GetText(const std::string& inKey, const std::optional<std::string>& inValue0,
                    const std::optional<std::string>& inValue1, const std::optional<std::string>& inValue2)
{
	std::string text = RawText(inKey);
	const std::pair<const char*, const std::optional<std::string>*> values[] = {
	    {GlobalStrings::Value0, &inValue0}, {GlobalStrings::Value1, &inValue1}, {GlobalStrings::Value2, &inValue2}};
	for (const auto& [place, value] : values)
	{
		if (*value)
		{
			DataParsing::Replace(text, place, **value);
		}
	}
	return text;
}

std::string StrItemInfo(const std::string& inItemId)
{
	return RawText(GlobalStrings::ItemInfo + inItemId);
}

std::string StrItemName(const std::string& inItemId)
{
	return RawText(GlobalStrings::ItemName + inItemId);
}

std::string StrItemDescription(const std::string& inItemId)
{
	return RawText(GlobalStrings::ItemDesc + inItemId);
}

std::string StrPoseName(const std::string& inPoseId)
{
	return RawText(GlobalStrings::PoseName + inPoseId);
}

// All armours share one set of skins.
std::string GetSkinName(const std::string& inItemId, int inSkinId)
{
	const TokenDataPtr* token = PfGameData::TokensData.Find(inItemId);
	if (token == nullptr)
	{
		throw std::out_of_range("There is no item '" + inItemId + "'");
	}
	const std::string owner = (*token)->Category == Category::Armor ? GlobalStrings::Armor : inItemId;
	return RawText("Skins_" + (inSkinId == 0 ? "default" : owner + "_" + std::to_string(inSkinId)));
}

std::string StrGetSafeName(int inSafeId)
{
	return RawText(GlobalStrings::StrSafeName + std::to_string(inSafeId));
}

std::string StrGetRankCategoryName(int inCategory)
{
	return Numbered(GlobalStrings::RankCategoryFormat, inCategory);
}

std::string StrGetRankName(int inRankId)
{
	return Numbered(GlobalStrings::RankNameFormat, inRankId);
}

std::string StrGetRankNameWithColor(int inRankId)
{
	return Numbered(GlobalStrings::RankNameFormatColor, inRankId);
}

std::string StrRarity(Rarity inRarity)
{
	return RawText(inRarity == Rarity::Rare        ? GlobalStrings::StrRare
	               : inRarity == Rarity::Epic      ? GlobalStrings::StrEpic
	               : inRarity == Rarity::Legendary ? GlobalStrings::StrLegendary
	                                               : GlobalStrings::StrCommon);
}

std::string StrRarityWithColor(Rarity inRarity)
{
	return RawText(inRarity == Rarity::Rare        ? GlobalStrings::StrColorRare
	               : inRarity == Rarity::Epic      ? GlobalStrings::StrColorEpic
	               : inRarity == Rarity::Legendary ? GlobalStrings::StrColorLegendary
	                                               : GlobalStrings::StrColorCommon);
}

std::string GetCategoryName(Category inCategory)
{
	return CategoryText(inCategory, &CategoryKeys::Name);
}

std::string GetCategoryShortName(Category inCategory)
{
	return CategoryText(inCategory, &CategoryKeys::ShortName);
}

std::string AddPgt(const std::string& inText)
{
	return inText + GlobalStrings::Pgt;
}

} // namespace NewMenus::Utils
