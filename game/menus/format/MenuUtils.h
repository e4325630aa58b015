#pragma once

#include "engine/maths/Shapes.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/title/TitleRecords.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

// What the menus, the lobby and the match show of ranks, items and characters: texts in the player's language, colours
// and the places of pictures. A key without a text gives an empty one.
namespace NewMenus::Utils
{

// --- Texts ---
// Up to three values go to where the text says {0}, {1} and {2}; one that is not given leaves its place as it is.
std::string GetText(const std::string& inKey, const std::optional<std::string>& inValue0 = {},
                    const std::optional<std::string>& inValue1 = {}, const std::optional<std::string>& inValue2 = {});
std::string StrItemInfo(const std::string& inItemId);
std::string StrItemName(const std::string& inItemId);
std::string StrItemDescription(const std::string& inItemId);
std::string StrPoseName(const std::string& inPoseId);
std::string GetSkinName(const std::string& inItemId, int inSkinId);
std::string StrGetSafeName(int inSafeId);
// Of a character; throws for one that the backend does not know.
std::string StrCharAbilityName(const std::string& inCharacterId);
std::string StrCharAbilityDesc(const std::string& inCharacterId);
std::string StrPrefWeaponDesc(const std::string& inCharacterId);

std::string StrGetRankCategoryName(int inCategory);
std::string StrGetRankName(int inRankId);
std::string StrGetRankNameWithColor(int inRankId);
std::string StrRarity(Rarity inRarity);
std::string StrRarityWithColor(Rarity inRarity);
std::string GetCategoryName(Category inCategory);
std::string GetCategoryShortName(Category inCategory);

std::string AddPgt(const std::string& inText); // per cent
// For five seconds at the upper edge.
void ShowNotification(const std::string& inTextId, const std::optional<std::string>& inValue0 = {});
// In the browser; without one the player is told where to find it.
void OpenPage(const std::string& inAddress);

// --- Colours ---
engine::Color GetRarityColor(Rarity inRarity);
// The same for words on dark panels, where the colour itself would be hard to read.
engine::Color GetRarityTextColor(Rarity inRarity);
// Half white for a rank that does not exist.
engine::Color GetRankColor(int inRankId);
engine::Color StrGetRankColor(int inCategory);
// Of a rank's name on the menus' dark panels, where the darker ones could not be read.
engine::Color StrGetRankTextColor(int inCategory);

// --- Places of pictures; a dash stands for a folder ---
std::string StrPrefWeaponIconLocation(const std::string& inCharacterId);
std::string StrSkillIconLocation(const std::string& inCharacterId);
std::string GetPoseIconPath(int inPoseId);
// Of a skin that the player does not own, the default one's.
std::string GetSkinPalettePath(const std::string& inItemId, int inSkinId);

// --- Pictures; the element's own component runs these ---
// As large as the picture itself if that is asked for. The last call comes at the end of a frame.
engine::Task LoadItemInternal(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                              SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize = false,
                              std::function<void()> inOnCompleted = {},
                              int inPriority = AssetBundlePriority::SceneTexture);
// A skin without a picture has the default one's.
engine::Task LoadSkinIcon(engine::Ref<engine::RawImage> outImage, std::string inFullPath,
                          SpriteLoader::RequestHolder outRequestHolder, bool inSetNativeSize = false,
                          std::function<void()> inOnComplete = {});

// --- What the next level adds ---
float WeaponDamgDiff(const WeaponCustomData& inWeapon, int inLevel, Rarity inRarity);
float WeaponDpsDiff(const WeaponCustomData& inWeapon, int inLevel, Rarity inRarity);
float ArmorDiff(const ArmorCustomData& inArmor, int inLevel, Rarity inRarity);
float AbilityAmountDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity);
float AbilityDamageDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity);
float AbilityDurationDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity);
int HealthDiff(const BaseCharData& inCharacter, int inLevel, Rarity inRarity);
float PrefWeaponDiff(const BaseCharData& inCharacter, int inLevel, Rarity inRarity);
int AbilityDiff(float inIncrement, int inLevel);

// --- Prices ---
std::string GetStrGoldIcon();
std::string GetStrCashIcon();
// In one colour for those who can pay it, in another for the others.
std::string StrGetGoldInColor(std::int64_t inAmount, bool inAppendIcon = false);
std::string StrGetCashInColor(std::int64_t inAmount, bool inAppendIcon = false);
// The player cannot pay; the message leads to the shop that helps.
void NoGoldPopup();
void NoCashPopup();
void NoGold();
void NoCash();

// --- Others ---
// Cards that stand for a skin and a pose, where lists show cards.
TokenData CreateFakeTokenForSkin(const std::string& inItemId, int inSkinId, Category inCategory);
TokenData CreateFakeTokenForPose(int inPoseId, const std::string& inTokenId);
// On the way to the target, alike however long the frames are.
float SpringLerp(float inFrom, float inTo, float inStrength, float inDeltaTime);
// The game's page, where there is one.
void OpenStoreLink();

} // namespace NewMenus::Utils
