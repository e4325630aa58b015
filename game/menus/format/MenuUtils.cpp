#include "game/menus/format/MenuUtils.h"

#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>
#include <cmath>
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

const PreferredChar& CharacterOf(const std::string& inCharacterId)
{
	const PreferredChar* character = PfGameData::PreferedCharConfigs.Find(inCharacterId);
	if (character == nullptr)
	{
		throw std::out_of_range("There is no character '" + inCharacterId + "'");
	}
	return *character;
}

std::string PreferredWeaponOf(const std::string& inCharacterId)
{
	return std::string(engine::EnumName(CharacterOf(inCharacterId).PreferredWeapon));
}

// The last category takes all that follow.
struct RankColors
{
	int LastRank;
	engine::Color Color;
};
constexpr RankColors RANK_COLORS[] = {
    {2, GlobalStrings::BronzeRankingColor}, {6, GlobalStrings::SilverRankingColor},
    {11, GlobalStrings::GoldRankingColor},  {16, GlobalStrings::PlatinumRankingColor},
    {17, GlobalStrings::EliteRankingColor},
};

struct CategoryKeys
{
	const char* Name;
	const char* ShortName;
};
// By the category's number.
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

// --- Texts ---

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

std::string StrCharAbilityName(const std::string& inCharacterId)
{
	return RawText(GlobalStrings::StrSkill + CharacterOf(inCharacterId).PreferredAbility);
}

std::string StrCharAbilityDesc(const std::string& inCharacterId)
{
	return RawText(GlobalStrings::StrSkill + CharacterOf(inCharacterId).PreferredAbility + GlobalStrings::StrDesc);
}

std::string StrPrefWeaponDesc(const std::string& inCharacterId)
{
	const float more = (CharacterOf(inCharacterId).DamageMultiplier - 1.0f) * 100.0f;
	return GetText(GlobalStrings::StrPrefWeapon + PreferredWeaponOf(inCharacterId), std::to_string(std::lround(more)));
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

void ShowNotification(const std::string& inTextId, const std::optional<std::string>& inValue0)
{
	engine::NoticeRequest notice;
	notice.Template = "MainMenu_Notification";
	notice.Seconds = 5.0f;
	notice.IsQueued = true;
	notice.Title = GetText(inTextId, inValue0);
	engine::UiManager::ShowNotice(notice);
}

// --- Colours ---

engine::Color GetRarityColor(Rarity inRarity)
{
	return inRarity == Rarity::Rare        ? GlobalStrings::RarityColorRare
	       : inRarity == Rarity::Epic      ? GlobalStrings::RarityColorEpic
	       : inRarity == Rarity::Legendary ? GlobalStrings::RarityColorLegendary
	                                       : GlobalStrings::RarityColorCommon;
}

engine::Color GetRarityTextColor(Rarity inRarity)
{
	constexpr float WHITE_SHARE = 0.35f;
	return Lerp(GetRarityColor(inRarity), engine::Color(), WHITE_SHARE);
}

engine::Color GetRankColor(int inRankId)
{
	for (const RankColors& entry : RANK_COLORS)
	{
		if (inRankId >= 0 && inRankId <= entry.LastRank)
		{
			return entry.Color;
		}
	}
	return GlobalStrings::DefaultWhite;
}

engine::Color StrGetRankColor(int inCategory)
{
	const bool isKnown = inCategory >= 0 && inCategory < static_cast<int>(std::size(RANK_COLORS));
	return RANK_COLORS[isKnown ? inCategory : 0].Color;
}

engine::Color StrGetRankTextColor(int inCategory)
{
	constexpr float LEAST_BRIGHTNESS = 0.5f;
	const engine::Color color = StrGetRankColor(inCategory);
	const float brightness = 0.3f * color.R + 0.59f * color.G + 0.11f * color.B;
	const float white = std::max(LEAST_BRIGHTNESS - brightness, 0.0f) / (1.0f - brightness);
	const auto lift = [white](float inPart) { return inPart + (1.0f - inPart) * white; };
	return {lift(color.R), lift(color.G), lift(color.B), color.A};
}

// --- Places of pictures ---

std::string StrPrefWeaponIconLocation(const std::string& inCharacterId)
{
	return GlobalStrings::PrefWeaponLocation + PreferredWeaponOf(inCharacterId);
}

std::string StrSkillIconLocation(const std::string& inCharacterId)
{
	return GlobalStrings::SkillIconLocation + CharacterOf(inCharacterId).PreferredAbility;
}

std::string GetPoseIconPath(int inPoseId)
{
	return GlobalStrings::PoseIconPath + std::to_string(inPoseId);
}

std::string GetSkinPalettePath(const std::string& inItemId, int inSkinId)
{
	if (inSkinId != 0 && PfPlayerData::PlayerSkins.ContainsWeaponSkin(inItemId, inSkinId))
	{
		return GlobalStrings::SkinPalettesPath + inItemId + "_" + std::to_string(inSkinId);
	}
	// All armours have the same skins.
	return inSkinId != 0 && PfPlayerData::PlayerSkins.ContainsArmorSkin(inSkinId)
	           ? std::string(GlobalStrings::SkinPalettesPath) + GlobalStrings::Armor + "_" + std::to_string(inSkinId)
	           : GlobalStrings::SkinPalettesPathDefault;
}

// --- Pictures ---

engine::Task LoadItemInternal(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                              SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize,
                              std::function<void()> inOnCompleted, int inPriority)
{
	engine::Task loading =
	    SpriteLoader::LoadItemInternal(outImage, outRequestHolder, std::move(inFullPath), inPriority);
	co_await std::move(loading);
	if (inSetNativeSize && outImage)
	{
		outImage->SetNativeSize();
	}
	if (inOnCompleted)
	{
		co_await engine::EndOfFrame();
		inOnCompleted();
	}
}

engine::Task LoadSkinIcon(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                          SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize,
                          std::function<void()> inOnComplete)
{
	std::string file = inFullPath;
	std::replace(file.begin(), file.end(), '-', '/');
	if (!engine::Resources::FindFile(file, {".png", ".sprite"}))
	{
		inFullPath = GlobalStrings::SkinPalettesPathDefault;
	}
	return LoadItemInternal(outImage, std::move(inFullPath), std::move(outRequestHolder), inSetNativeSize,
	                        std::move(inOnComplete));
}

// --- What the next level adds ---

float WeaponDamgDiff(const WeaponCustomData& inWeapon, int inLevel, Rarity inRarity)
{
	return inWeapon.DamageLvlFull(inLevel + 1, inRarity) - inWeapon.DamageLvlFull(inLevel, inRarity);
}

float WeaponDpsDiff(const WeaponCustomData& inWeapon, int inLevel, Rarity inRarity)
{
	const float shots = std::min(static_cast<float>(inWeapon.Magazine), static_cast<float>(inWeapon.RPM) / 60.0f);
	return shots * WeaponDamgDiff(inWeapon, inLevel, inRarity);
}

float ArmorDiff(const ArmorCustomData& inArmor, int inLevel, Rarity inRarity)
{
	return inArmor.ArmourLvl(inLevel + 1, inRarity) - inArmor.ArmourLvl(inLevel, inRarity);
}

float AbilityAmountDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity)
{
	return inAbility.AmountLvl(inLevel + 1, inRarity) - inAbility.AmountLvl(inLevel, inRarity);
}

float AbilityDamageDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity)
{
	return inAbility.DamageLvl(inLevel + 1, inRarity) - inAbility.DamageLvl(inLevel, inRarity);
}

float AbilityDurationDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity)
{
	return inAbility.DurationLvl(inLevel + 1, inRarity) - inAbility.DurationLvl(inLevel, inRarity);
}

int HealthDiff(const BaseCharData& inCharacter, int inLevel, Rarity inRarity)
{
	return static_cast<int>(inCharacter.HpLvl(inLevel + 1, inRarity)) -
	       static_cast<int>(inCharacter.HpLvl(inLevel, inRarity));
}

float PrefWeaponDiff(const BaseCharData& inCharacter, int inLevel, Rarity inRarity)
{
	return inCharacter.WeaponStatLvl(inLevel + 1, inRarity) - inCharacter.WeaponStatLvl(inLevel, inRarity);
}

int AbilityDiff(float inIncrement, int inLevel)
{
	return static_cast<int>(std::floor(static_cast<float>(inLevel + 1) * inIncrement)) -
	       static_cast<int>(std::floor(static_cast<float>(inLevel) * inIncrement));
}

// --- Others ---

TokenData CreateFakeTokenForSkin(const std::string& inItemId, int inSkinId, Category inCategory)
{
	auto item = std::make_shared<CatalogItem>();
	item->ItemId = inItemId;
	item->ItemImageUrl = GetSkinPalettePath(inItemId, inSkinId);
	TokenData token;
	token.ItemID = inItemId + std::to_string(inSkinId);
	token.Token = std::move(item);
	token.Category = inCategory;
	return token;
}

TokenData CreateFakeTokenForPose(int inPoseId, const std::string& inTokenId)
{
	auto item = std::make_shared<CatalogItem>();
	item->ItemId = inTokenId;
	item->ItemImageUrl = GetPoseIconPath(inPoseId);
	TokenData token;
	token.ItemID = std::to_string(inPoseId);
	token.Token = std::move(item);
	token.Category = Category::Character;
	return token;
}

float SpringLerp(float inFrom, float inTo, float inStrength, float inDeltaTime)
{
	constexpr float STEP = 0.001f;
	const int steps = static_cast<int>(std::nearbyint(std::min(inDeltaTime, 1.0f) / STEP));
	const float share = std::clamp(inStrength * STEP, 0.0f, 1.0f);
	float value = inFrom;
	for (int i = 0; i < steps; ++i)
	{
		value += (inTo - value) * share;
	}
	return value;
}

void OpenPage(const std::string& inAddress)
{
	if (!engine::Device::OpenPage(inAddress))
	{
		const bool isFile = !engine::Device::IsWebAddress(inAddress);
		const std::string place = isFile ? engine::Resources::DataFolder() + "/" + inAddress : inAddress;
		engine::UiManager::ShowNotice({.Template = "Info Notification", .Title = GetText("Error_No_Browser", place)});
	}
}

void OpenStoreLink()
{
	// Nobody sells the game.
	engine::Log::Information("This game has no page in a store");
}

} // namespace NewMenus::Utils
