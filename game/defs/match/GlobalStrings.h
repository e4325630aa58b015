/*
 * Holds the strings and colours that separate parts of the program must agree on, so that a key is
 * spelled in one place. Some strings are complete keys; others are prefixes, suffixes or patterns
 * with placeholders, which the caller has to complete before a look-up. The strings and colours
 * are compile-time constants, while the advisor sets are vectors that are built at start-up.
 * Colours go through ColorDefs::FromBytes, with channels from 0 to 255 and an opaque alpha unless
 * a fourth value is given.
 */
#pragma once

#include "game/defs/match/ColorDefs.h"

#include <array>
#include <string>
#include <vector>

namespace engine
{
// A declaration is enough here, since the function at the end only takes a reference. Users of the
// constants don't have to include the scene classes.
class SceneObject;
}

// Keys, texts and colours shared by the backend, the menus and matches. Some are unused.
namespace GlobalStrings
{

// --- Title data ---
inline constexpr const char* AdvisorKeys = "AdvisorKeys";
// InitTitleKeys repeats these texts as literals instead of using the constants. A renamed key must
// be changed in both places, or loading requests one name while readers look for the other.
inline constexpr const char* BaseCharData = "BaseCharData";
inline constexpr const char* CardsCosts = "CardsCosts";
inline constexpr const char* CashCosts = "CashCosts";
inline constexpr const char* CashRarity = "CashRarity";
inline constexpr const char* GameScore = "GameScore";
inline constexpr const char* GameSettings = "GameSettings";
inline constexpr const char* InactivitySettings = "InactivitySettings";
inline constexpr const char* InfamyDailyReward = "InfamyDailyReward";
inline constexpr const char* InitialData = "InitialData";
inline constexpr const char* PreferredCharWeaponsAndPassiveAbilities = "PreferredCharWeaponsAndPassiveAbilities";
inline constexpr const char* RankIdBotsLevel = "RankIdBotsLevel";
inline constexpr const char* ACVBotsLevel = "ACVBotsLevel";
inline constexpr const char* BotsBoost = "BotsBoost";
inline constexpr const char* RankPoints = "RankPoints";
inline constexpr const char* RankStars = "RankStars";
inline constexpr const char* RankedUnlockVictories = "RankedUnlockVictories";
inline constexpr const char* SafesData = "SafesData";
inline constexpr const char* SeasonGoldReward = "SeasonGoldReward";
inline constexpr const char* LatestPublishedNewsId = "LatestPublishedNewsId";
// Not in InitTitleKeys, so requesting that list doesn't bring this value. The same holds for
// EasyQuickMatchesCount and ServerMaintenance.
inline constexpr const char* BasicData = "BasicData";
inline constexpr const char* EasyQuickMatchesCount = "EasyQuickMatchesCount";
// The key has CDN in capitals, unlike the constant. It must match the last entry of InitTitleKeys
// letter by letter.
inline constexpr const char* CdnLocTextIdKey = "CDNLocalizationTextId";
// The key isn't the constant's name: the data must be stored under ServerIsOnMaintenance.
inline constexpr const char* ServerMaintenance = "ServerIsOnMaintenance";

// --- Player data, statistics and leaderboards ---
inline constexpr const char* Level = "Level";
inline constexpr const char* Spend = "Spend";
inline constexpr const char* Safes = "Safes";
inline constexpr const char* Drilling = "Drilling";
inline constexpr const char* FreeSafeTime = "FreeSafeTime";
inline constexpr const char* RankID = "RankID";
inline constexpr const char* RankMaxID = "RankMaxID";
inline constexpr const char* AccumulatedCasualVictories = "AccumulatedCasualVictories";
inline constexpr const char* AccumulatedRankedVictories = "AccumulatedRankedVictories";
// A separate key, not a suffix added at run time: renaming AccumulatedCasualVictories leaves this
// one as it is.
inline constexpr const char* AccumulatedCasualVictoriesParsed = "AccumulatedCasualVictoriesParsed";
inline constexpr const char* SeasonReward = "SeasonReward";
inline constexpr const char* RankWins = "RankWins";
inline constexpr const char* RankGames = "RankGames";
inline constexpr const char* TutorialPlayed = "TutorialPlayed";
inline constexpr const char* WinStreak = "WinStreak";
inline constexpr const char* UnlockedItems = "UnlockedItems";
inline constexpr const char* DailyVictories = "DailyVictories";
inline constexpr const char* DailyVictoriesSpend = "DailyVictoriesSpend";
inline constexpr const char* VictoriesGlobalCounter = "VictoriesGlobalCounter";
inline constexpr const char* CasualVictoriesCounter = "CasualVictoriesCounter";
inline constexpr const char* OldRankID = "OldRankID";
// Only a prefix, as the underscore at the end shows. The caller appends the rest, so a look-up of
// this text alone isn't meant to find an entry.
inline constexpr const char* ReceivedPrefix = "Received_";
inline constexpr const char* CasualRewardVersion = "CasualRewardVersion";
inline constexpr const char* TotalCasualVictories = "TotalCasualVictories";
inline constexpr const char* WeekCasualVictories = "WeekCasualVictories";
inline constexpr const char* Loadouts = "Loadouts";
inline constexpr const char* AdvisorCompletion = "AdvisorCompletion";
inline constexpr const char* DailyOffers = "DailyOffers";
// Here and in the next constant, Msg is part of the constant's name but not of the string.
inline constexpr const char* CurrentLeaderboardMsg = "CurrentLeaderboard";
inline constexpr const char* LastSeasonLeaderboardMsg = "LastSeasonLeaderboard";

// --- Catalogues, currencies and stats ---
inline constexpr const char* Tokens = "Tokens";
inline constexpr const char* TokensCT = "TokensCT";
// Differs from Tokens in its case as well as in the missing s, so an exact comparison keeps the
// two apart.
inline constexpr const char* Token = "token";
// Each of the two currencies has a long name and a code. PlayFab identifies virtual currencies by
// two-letter codes, so GO and CA can't be swapped for GOLD and CASH.
inline constexpr const char* GoldName = "GOLD";
inline constexpr const char* CashName = "CASH";
inline constexpr const char* GoldCode = "GO";
inline constexpr const char* CashCode = "CA";
inline constexpr const char* N00 = "N00";
inline constexpr const char* Armor = "Armor";
inline constexpr const char* Damage = "Damage";
inline constexpr const char* Magazine = "Magazine";
inline constexpr const char* Reload = "Reload";
inline constexpr const char* Upgrade = "Upgrade";
inline constexpr const char* Speed = "Speed";

// --- Labels of messages ---
inline constexpr const char* OnGetUserAccountInfoSuccess = "OnGetUserAccountInfoSuccess";
inline constexpr const char* OnGetPlayerLoadoutsSuccess = "OnGetPlayerLoadoutsSuccess";
inline constexpr const char* OnTitleNewsSuccess = "OnGetPlayerLoadoutsSuccess";
inline constexpr const char* GetShopCatalog = "GetShopCatalog";
inline constexpr const char* GetTokensCatalog = "GetTokensCatalog";
inline constexpr const char* GetWeaponsCatalog = "GetWeaponsCatalog";
inline constexpr const char* GetArmorsCatalog = "GetArmorsCatalog";
inline constexpr const char* GetAbilitiesCatalog = "GetAbilitiesCatalog";
inline constexpr const char* OnFriendsReceived = "OnFriendsReceived";

// --- Keys of the preferences ---
inline constexpr const char* LocalNews = "LocalNews";
inline constexpr const char* CheckedNews = "CheckedNews";
// Completed by the caller, which gives separate preferences for separate items: with 12 appended,
// the key is NewItem_12.
inline constexpr const char* PrefsNewItemPrefix = "NewItem_";
inline constexpr const char* CdnCachedContentKey = "CdnCachedContent";

// --- Separators and formats ---
inline constexpr const char* Slash = "/";
inline constexpr const char* NoSpace = "";
inline constexpr const char* TwoDots = ":";
inline constexpr const char* Underscore = "_";
// Markup, not newline characters: it leaves an empty line only in a text element that interprets
// rich text tags. Elsewhere the tags show as they are.
inline constexpr const char* DoubleBreakLine = "<br><br>";
inline constexpr const char* Space = " ";
inline constexpr const char* Plus = "+";
// The placeholder is replaced by the value, so 3 gives "x3". The strings without braces, such as
// Plus and Minus, are joined to a text instead.
inline constexpr const char* MultValue = "x{0}";
inline constexpr const char* PlusValue = "+{0}";
// Differs from PlusValue by the space: 5 gives "+ 5" here and "+5" there.
inline constexpr const char* PlusSpace = "+ {0}";
inline constexpr const char* Pgt = "%";
inline constexpr const char* Minus = "-";
inline constexpr const char* XSmallPlus = "+x";
inline constexpr const char* SingleValue = "{0}";
// Takes two values, the first before the slash: 30 and 100 give "30/100". A caller that fills in
// only one leaves "{1}" visible.
inline constexpr const char* ValueBarValue = "{0}/{1}";
// The bare placeholders, for code that replaces them one at a time in a longer text. They count
// from 0, so Value2 stands for the third value.
inline constexpr const char* Value0 = "{0}";
inline constexpr const char* Value1 = "{1}";
inline constexpr const char* Value2 = "{2}";
inline constexpr const char* NotAvailable = "N/A";
// A rich text tag that draws an icon in the middle of a text. The name in it must be that of a
// sprite known to the text system, so renaming the sprite means changing this string too.
inline constexpr const char* IconGold = "<sprite name=gold>";
inline constexpr const char* IconCash = "<sprite name=cash>";

// --- Text keys of the categories ---
inline constexpr const char* CatAbility = "CatAbility";
inline constexpr const char* CatPrimary = "CatPrimary";
inline constexpr const char* CatArmor = "CatArmor";
inline constexpr const char* CatSecondary = "CatSecondary";
inline constexpr const char* CatCharacter = "CatCharacter";
inline constexpr const char* CatThrow = "CatThrow";
inline constexpr const char* CatMask = "CatMask";
// From here on, the short forms of the seven categories above, in the same order. They are keys of
// their own and aren't derived from the long ones, so a new category needs an entry in both
// groups.
inline constexpr const char* CatShortAbility = "CatShortAbility";
inline constexpr const char* CatShortPrimary = "CatShortPrimary";
inline constexpr const char* CatShortArmor = "CatShortArmor";
inline constexpr const char* CatShortSecondary = "CatShortSecondary";
inline constexpr const char* CatShortCharacter = "CatShortCharacter";
inline constexpr const char* CatShortThrow = "CatShortThrow";
inline constexpr const char* CatShortMask = "CatShortMask";

// --- Prefixes of resource paths ---
inline constexpr const char* PrefWeaponLocation = "Gui-InfoIcons-preferred_weapon_";
// The caller appends the name of the icon. The parts of these paths are joined with hyphens, not
// with Slash, and the underscore at the end belongs to the file's name.
inline constexpr const char* SkillIconLocation = "Gui-InfoIcons-skill_icon_";
inline constexpr const char* LoadoutCharacterLocation = "Gui-Loadout-Character-loadouts_";
inline constexpr const char* NewsImage = "Gui-NewsIcons-news_image_";
inline constexpr const char* PoseIconPath = "Gui-Loadout-PoseIcons-pose_icon_";
inline constexpr const char* SkinPalettesPath = "Skins-PaletteIcons-palette_";
// A complete path, unlike its neighbours: nothing is appended. It repeats SkinPalettesPath in
// full, so a change to that prefix must be made here as well.
inline constexpr const char* SkinPalettesPathDefault = "Skins-PaletteIcons-palette_default";

// --- Menu sounds ---
inline constexpr const char* SoundPromptEnter = "prompt_enter";
// Partner of SoundPromptEnter. The menu, selection and box sounds come in such pairs too, and a
// replaced sound usually calls for a new partner.
inline constexpr const char* SoundPromptExit = "prompt_exit";
inline constexpr const char* SoundMenuEnter = "menu_enter";
inline constexpr const char* SoundMenuExit = "menu_exit";
inline constexpr const char* SoundSelectionNext = "selection_next";
inline constexpr const char* SoundSelectionPrevious = "selection_previous";
inline constexpr const char* SoundBoxTick = "box_tick";
inline constexpr const char* SoundBoxUntick = "box_untick";
inline constexpr const char* SoundCountFinished = "count_finished";
// Meant to repeat, unlike SoundCountFinished. Whoever starts it must also stop it.
inline constexpr const char* SoundCountLoop = "count_loop";
inline constexpr const char* SoundSliderGrab = "slider_grab";
inline constexpr const char* SoundWeaponBuy01 = "weapon_buy_stereo_01";
inline constexpr const char* CashAmbience01 = "cash_ambience_01";
inline constexpr const char* CashDrillLoop = "cash_drill_loop_01";
// The drill's start and loop are separate sounds under separate keys, and so are those of the
// waiting drill below. Code that plays both has to pass from one to the other itself.
inline constexpr const char* CashDrillStart = "cash_drill_start_01";
inline constexpr const char* CashDrillWaitLoop = "cash_drill_wait_loop_01";
inline constexpr const char* CashDrillWaitLoopStart = "cash_drill_wait_loop_start_01";
// Levels 1 to 5 have an intro and a loop each, and their keys differ only in the number and the
// last word. The level is written out, not a placeholder, so a sixth level would need two more
// constants.
inline constexpr const char* VaultContentStingerLevel1Intro = "vault_content_stinger_level_1_intro";
inline constexpr const char* VaultContentStingerLevel1Loop = "vault_content_stinger_level_1_loop";
inline constexpr const char* VaultContentStingerLevel2Intro = "vault_content_stinger_level_2_intro";
inline constexpr const char* VaultContentStingerLevel2Loop = "vault_content_stinger_level_2_loop";
inline constexpr const char* VaultContentStingerLevel3Intro = "vault_content_stinger_level_3_intro";
inline constexpr const char* VaultContentStingerLevel3Loop = "vault_content_stinger_level_3_loop";
inline constexpr const char* VaultContentStingerLevel4Intro = "vault_content_stinger_level_4_intro";
inline constexpr const char* VaultContentStingerLevel4Loop = "vault_content_stinger_level_4_loop";
inline constexpr const char* VaultContentStingerLevel5Intro = "vault_content_stinger_level_5_intro";
inline constexpr const char* VaultContentStingerLevel5Loop = "vault_content_stinger_level_5_loop";

// --- Text keys ---
inline constexpr const char* BestEquipUsed = "BuildConfig_BestEquipUsed";
inline constexpr const char* BestEquipAlready = "BuildConfig_BestEquipAlready";
// Has the same text as Level above, but this one is a text key and that one a key of the player's
// data. Use the one that fits the purpose, so that either can be renamed alone.
inline constexpr const char* StrLevel = "Level";
// The lowest of these four is called Common, while the Rarity enum calls its lowest value
// Standard. The keys therefore can't be built from the names of the enum.
inline constexpr const char* StrCommon = "Category_Common";
inline constexpr const char* StrRare = "Category_Rare";
inline constexpr const char* StrEpic = "Category_Epic";
inline constexpr const char* StrLegendary = "Category_Legendary";
// This and the next three are text keys as well, not colours. The colour values are
// RarityColorCommon and the three that follow it.
inline constexpr const char* StrColorCommon = "Category_Color_Common";
inline constexpr const char* StrColorRare = "Category_Color_Rare";
inline constexpr const char* StrColorEpic = "Category_Color_Epic";
inline constexpr const char* StrColorLegendary = "Category_Color_Legendary";
// A prefix that the two keys below share. A pose whose appended part were "Title" would get the
// key of the heading, so such names must stay unused for poses.
inline constexpr const char* PoseName = "Character_Pose_";
inline constexpr const char* StrPoseTitle = "Character_Pose_Title";
inline constexpr const char* StrPoseSubTitle = "Character_Pose_SubTitle";
// The four item prefixes take the same kind of ending: with 7 appended, they give Item_Name_7,
// Item_Info_7, Item_Info_Small_7 and Item_Desc_7. An item needs a text for each prefix under which
// it is shown.
inline constexpr const char* ItemName = "Item_Name_";
inline constexpr const char* ItemInfo = "Item_Info_";
// Begins with the whole of ItemInfo, so code that recognises keys by their prefix must test for
// this longer one first.
inline constexpr const char* ItemInfoSmall = "Item_Info_Small_";
inline constexpr const char* ItemDesc = "Item_Desc_";
inline constexpr const char* WeaponStats = "Weapon_Stats";
inline constexpr const char* TotalAmmo = "Total_Ammo";
inline constexpr const char* ArmorStats = "Armor_Stats";
inline constexpr const char* MaxArmor = "Max_Armor";
inline constexpr const char* StrExtraArmor = "Extra_Armor";
inline constexpr const char* CharacterStats = "Character_Stats";
inline constexpr const char* StrHealth = "Health";
inline constexpr const char* StrPrefWeaponExtra = "Pref_Weapon_Extra";
inline constexpr const char* StrSkill = "Skill_";
// A suffix, hence the underscore in front. Between StrSkill and this, 7 makes Skill_7_Desc, while
// StrSkill and 7 alone make Skill_7.
inline constexpr const char* StrDesc = "_Desc";
inline constexpr const char* StrFavourite = "Favourite";
// A prefix, unlike StrPrefWeaponExtra, which is a whole key that happens to begin with the same
// text. "Extra" therefore can't serve as an ending here.
inline constexpr const char* StrPrefWeapon = "Pref_Weapon_";
inline constexpr const char* StrSafeHourMinute = "SafeHourMinute";
inline constexpr const char* StrSafeMinuteSeconds = "SafeMinuteSeconds";
inline constexpr const char* StrSafeHours = "SafeHours";
inline constexpr const char* StrSafeOpenSlot = "SafeOpen_Slot";
inline constexpr const char* StrSafeOpenLocked = "SafeOpen_Locked";
inline constexpr const char* StrSafeOpenDrilling = "SafeOpen_Drilling";
inline constexpr const char* StrSafeOpenDrill = "SafeOpen_Drill";
inline constexpr const char* StrSafeName = "SafeName";
inline constexpr const char* StrSafeOpenContainsRare = "SafeOpen_ContainsRare";
inline constexpr const char* StrSafeOpenContainsEpic = "SafeOpen_ContainsEpic";
inline constexpr const char* StrGoldOk = "GoldOk";
inline constexpr const char* StrGoldNoOk = "GoldNoOk";
inline constexpr const char* StrSafeRewardCardsNum = "SafeReward_CardsNum";
inline constexpr const char* StrRankNextDivision = "Rank_NextDivision";
inline constexpr const char* StrRankPromotion = "Rank_Promotion";
inline constexpr const char* StrRankDemotion = "Rank_Demotion";
inline constexpr const char* StrRankWins = "Rank_Wins";
// A pattern for a key, not for a visible text: the placeholder is filled in first and the result
// looked up. 4 gives Rank_Category_4.
inline constexpr const char* RankCategoryFormat = "Rank_Category_{0}";
inline constexpr const char* StrMainRanked = "Main_Ranked";
inline constexpr const char* StrMainQuick = "Main_Quick";
// The number stands in the middle, so a prefix wouldn't do: 4 gives Rank4_Name, and the pattern
// below gives Rank4_Name_Color.
inline constexpr const char* RankNameFormat = "Rank{0}_Name";
inline constexpr const char* RankNameFormatColor = "Rank{0}_Name_Color";
inline constexpr const char* EndSeasonRank = "EndSeason_Rank";
// Titles and messages of dialogs have separate keys, which differ in the last word. A new error
// needs both.
inline constexpr const char* ErrorSyncTitle = "Error_Sync_Title";
inline constexpr const char* ErrorSyncMessage = "Error_Sync_Message";
// The key begins with Error_, although the constant's name doesn't say so.
inline constexpr const char* RefusedTitle = "Error_Refused_Title";
inline constexpr const char* RefusedMessage = "Error_Refused_Message";
inline constexpr const char* NoCashTitle = "No_Cash_Title";
inline constexpr const char* NoCashMessage = "No_Cash_Message";
// A second message beside NoCashMessage under the same title. The texts for gold have one message
// and a button instead.
inline constexpr const char* NoCashMessage2 = "No_Cash_Message2";
inline constexpr const char* NoGoldTitle = "No_Gold_Title";
inline constexpr const char* NoGoldMessage = "No_Gold_Message";
inline constexpr const char* NoGoldButton = "No_Gold_Button";
inline constexpr const char* StrInviteAccept = "Invite_Accept";
inline constexpr const char* StrInviteDenny = "Invite_Denny";
inline constexpr const char* StrInviteIgnore = "Invite_Ignore";
inline constexpr const char* StrLoadoutsTitle = "Loadouts_Title";
inline constexpr const char* StrInventoryTitle = "Inventory_Title";
inline constexpr const char* StrShopTitle = "Shop_Title";
inline constexpr const char* StrShopSafes = "Shop_Safes";
inline constexpr const char* StrShopCardsRemaining = "Shop_Cards_Remaining";
// One card and several cards have separate keys, so a translation can use different grammar for
// the two.
inline constexpr const char* StrShopBuyOneCard = "Shop_Buy_One_Card";
inline constexpr const char* StrShopBuyXCards = "Shop_Buy_X_Cards";
inline constexpr const char* StrDuration = "Duration";
inline constexpr const char* StrCooldown = "Cooldown";
inline constexpr const char* StrRange = "Range";
inline constexpr const char* StrAmount = "Amount";
inline constexpr const char* StrAccuracy = "Accuracy";
inline constexpr const char* StrSpread = "Spread";
inline constexpr const char* StrPellets = "Pellets";
inline constexpr const char* StrFallofMax = "FallofMax";
inline constexpr const char* StrRpm = "RPM";
inline constexpr const char* StrHeadshotMult = "HeadshotMult";
inline constexpr const char* StrAbilityStats = "Ability_Stats";
inline constexpr const char* StrDps = "DPS";
inline constexpr const char* StrBulletDmg = "BulletDmg";
inline constexpr const char* StrSoftCurrencyBuy = "SoftCurrency_Buy";
inline constexpr const char* StrShopSubtitleSafes = "Shop_Subtitle_Safes";
inline constexpr const char* StrShopSubtitleCards = "Shop_Subtitle_Cards";
inline constexpr const char* StrShopSubtitleGold = "Shop_Subtitle_Gold";
inline constexpr const char* StrShopSubtitleCash = "Shop_Subtitle_Cash";
inline constexpr const char* StrShopSubtitleOffers = "Shop_Subtitle_Offers";
inline constexpr const char* StrRankElite = "Rank_Elite";
inline constexpr const char* StrSeasonPlayedGames = "Season_Played_Games";
// A prefix that the caller completes with the division: 3 gives Division_Num_3.
inline constexpr const char* StrDivisionNum = "Division_Num_";
// The five Name_ keys are alternatives, one for each state of a name: accepted, still being
// checked, or refused for one of three reasons.
inline constexpr const char* StrNameOk = "Name_Ok";
inline constexpr const char* StrNameChecking = "Name_Checking";
inline constexpr const char* StrNameNotAvailable = "Name_NotAvailable";
inline constexpr const char* StrNameProfanity = "Name_Profanity";
inline constexpr const char* StrNameShort = "Name_Short";
// Four keys cover two choices: whether the time left is given in days or hours, and whether
// Claimed is at the end. A change in wording usually concerns all four.
inline constexpr const char* StrMainCasualResetTimeDays = "Main_CasualResetTimeDays";
inline constexpr const char* StrMainCasualResetTimeHours = "Main_CasualResetTimeHours";
inline constexpr const char* StrMainCasualResetTimeDaysClaimed = "Main_CasualResetTimeDaysClaimed";
inline constexpr const char* StrMainCasualResetTimeHoursClaimed = "Main_CasualResetTimeHoursClaimed";
inline constexpr const char* StrMainCasualVictories = "Main_CasualVictories";
inline constexpr const char* StrMainCasualVictoriesAll = "Main_CasualVictoriesAll";
inline constexpr const char* StrMainRewardClaimed = "Main_RewardClaimed";
// Looked up as Notification_FreeSafes, which can't be told from the constant's name.
inline constexpr const char* StrNotificationFreeCheest = "Notification_FreeSafes";
inline constexpr const char* StrNotificationSafeUnlocked = "Notification_SafeUnlocked";
inline constexpr const char* StrNotificationSafeToUnlock = "Notification_SafeToUnlock";
inline constexpr const char* StrPrelobbyLobbyId = "Prelobby_LobbyId";
inline constexpr const char* StrNotificationNoPrelobby = "Notification_NoPrelobby";
inline constexpr const char* StrNotificationRankedUnlocked = "Notification_RankedUnlocked";
inline constexpr const char* StrPrelobbyErrorNotChat = "Prelobby_ErrorNotChat";
inline constexpr const char* StrPrelobbyBadConnection = "Prelobby_BadConnection";
inline constexpr const char* StrPrelobbySearchingId = "Prelobby_SearchingId";
inline constexpr const char* StrNotificationRemovedPrelobby = "Notification_RemovedPrelobby";
inline constexpr const char* StrNotificationFullPrelobby = "Notification_FullPrelobby";
inline constexpr const char* StrNotificationMatchmakingStarted = "Notification_MatchmakingStarted";
inline constexpr const char* StrNotificationPlayerLeft = "Notification_PlayerLeft";
inline constexpr const char* StrNotificationOwnerLeft = "Notification_OwnerLeft";
inline constexpr const char* StrInfamyButtonTitlePath = "InfamyButton_Title_Path";
inline constexpr const char* StrInfamyButtonTitleClaim = "InfamyButton_Title_Claim";
// The constants use ordinals, the keys the numbers 1 to 4. They count from 1, so code with an
// index from 0 must add 1 before it picks a key.
inline constexpr const char* StrDailyRewardFirst = "Infamy_Daily_Reward_Win_1";
inline constexpr const char* StrDailyRewardSecond = "Infamy_Daily_Reward_Win_2";
inline constexpr const char* StrDailyRewardThird = "Infamy_Daily_Reward_Win_3";
inline constexpr const char* StrDailyRewardFourth = "Infamy_Daily_Reward_Win_4";
// The key's order of words differs from the constant's: search the texts for Ranked_Disabled.
inline constexpr const char* StrRankedButtonVictoriesLeft = "Ranked_Disabled_Victories_Left";
inline constexpr const char* StrServerMaintenanceTitle = "Error_ServerMaintenance_Title";
inline constexpr const char* StrServerMaintenanceMessage = "Error_ServerMaintenance_Message";
inline constexpr const char* StrPwfAsk = "Pwf_Ask";
inline constexpr const char* StrPwfShare = "Pwf_Share";
inline constexpr const char* StrPwfAssign = "Pwf_Assign";
inline constexpr const char* StrPwfAssigned = "Pwf_Assigned";
inline constexpr const char* StrPwfGetId = "Pwf_GetId";
inline constexpr const char* StrPwfCopy = "Pwf_Copy";
inline constexpr const char* StrPower = "Character_Power";
inline constexpr const char* StrPowerTotal = "Character_TotalPower";
inline constexpr const char* StrLocked = "Item_Locked";
// A prefix without an underscore inside the first part, unlike Character_Power above. The caller
// appends the class.
inline constexpr const char* StrCharacterClass = "CharacterClass_";
inline constexpr const char* StrEquipped = "Equipped";
inline constexpr const char* StrEquip = "ItemInventory_Equip";
// A prefix in lower case, unlike the text keys around it. Keep the case when adding texts, since
// an exact comparison tells N from n.
inline constexpr const char* StrNewsLabel = "news_label_";
inline constexpr const char* StrInfoButton = "Info_Button";
inline constexpr const char* StrViewButton = "Item_Selection_View";
inline constexpr const char* StrApplyButton = "Item_Selection_Apply";
inline constexpr const char* StrSkinTitle = "Customization_Skin_Title";
inline constexpr const char* StrFriendsRequestSend = "Friends_Request_Send";
inline constexpr const char* StrFriendsRequestIsFriend = "Friends_Request_IsFriend";
inline constexpr const char* StrFriendsRequestAlreadySent = "Friends_Request_Already_Sent";
inline constexpr const char* StrFriendsRequestNameShort = "Friends_Request_Name_Short";
inline constexpr const char* StrFriendsRequestYourself = "Friends_Request_Yourself";
inline constexpr const char* StrFriendsRequestError = "Friends_Request_Name_Short";
inline constexpr const char* StrIsOnline = "Is_Online";
inline constexpr const char* StrIsOffline = "Is_Offline";
inline constexpr const char* StrIsInvited = "Is_Invited";
inline constexpr const char* StrOnlineUsersCount = "Online_Users_Count";
inline constexpr const char* StrLobbyEstimatedWait = "Lobby_EstimatedWait";
inline constexpr const char* StrOpenFree = "Open_Free";
inline constexpr const char* StrDailyOfferFree = "DailyOffer_Free";
// This key and the next belong to the daily offers like StrDailyOfferFree, although Daily is
// missing from the constants' names.
inline constexpr const char* StrOfferPurchased = "DailyOffer_Purchased";
inline constexpr const char* StrOfferClaimed = "DailyOffer_Claimed";

// --- Web pages, relative to the game's data folder unless they begin with https:// ---
inline constexpr const char* Url_TermsOfService = "Legal/TermsOfService.html";
// A relative path, as for the terms of service: both pages must be delivered in the game's data
// folder. A page on the web needs its full address here.
inline constexpr const char* Url_PrivacyPolicy = "Legal/PrivacyPolicy.html";

inline constexpr int DefaultPlayerIcon = 17;

// Keys of the title data that are requested on loading.
inline constexpr std::array InitTitleKeys = {"PreferredCharWeaponsAndPassiveAbilities",
                                             "BaseCharData",
                                             "SafesData",
                                             "CardsCosts",
                                             "CashCosts",
                                             "CashRarity",
                                             "RankPoints",
                                             "GameSettings",
                                             "GameScore",
                                             "SeasonGoldReward",
                                             "RankIdBotsLevel",
                                             "ACVBotsLevel",
                                             "BotsBoost",
                                             "RankStars",
                                             "InfamyDailyReward",
                                             "AdvisorKeys",
                                             "RankedUnlockVictories",
                                             "InitialData",
                                             "InactivitySettings",
                                             "LatestPublishedNewsId",
                                             "CDNLocalizationTextId"};

// --- Advisors: the id, the key of the title, those of the messages ---
using AdvisorKeySet = std::vector<std::string>;
// Entries 0 and 1 are fixed, and the messages begin at 2, so their number is size() - 2: two here,
// one for the main menu. The ID is "Loadout" while the keys say Loadouts, so neither can be
// derived from the other. As a vector it is built at start-up, and static initialisers in other
// files shouldn't rely on it.
inline const AdvisorKeySet AdvisorLoadouts = {"Loadout", "Advisor_Loadouts_Title", "Advisor_Loadouts_Message1",
                                              "Advisor_Loadouts_Message2"};
// Has a single message, so code that shows advisors must go by the size and not expect an entry 3.
inline const AdvisorKeySet AdvisorMainMenu = {"MainMenu", "Advisor_MainMenu_Title", "Advisor_MainMenu_Message1"};
inline const AdvisorKeySet AdvisorWelcomeReward = {"WelcomeReward", "Advisor_WelcomeReward_Title",
                                                   "Advisor_WelcomeReward_Message1"};
inline const AdvisorKeySet AdvisorSettings = {"Settings", "Advisor_Settings_Title", "Advisor_Settings_Message1"};
inline const AdvisorKeySet AdvisorProfile = {"Profile", "Advisor_Profile_Title", "Advisor_Profile_Message1"};
inline const AdvisorKeySet AdvisorInventory = {"Inventory", "Advisor_Inventory_Title", "Advisor_Inventory_Message1",
                                               "Advisor_Inventory_Message2"};
inline const AdvisorKeySet AdvisorInfamy = {"Infamy", "Advisor_Infamy_Title", "Advisor_Infamy_Message1",
                                            "Advisor_Infamy_Message2"};
inline const AdvisorKeySet AdvisorRanked = {"Ranked", "Advisor_Ranked_Title", "Advisor_Ranked_Message1"};
// Its ID begins with that of AdvisorRanked. IDs must be compared as a whole, because a test for
// the prefix "Ranked" matches both.
inline const AdvisorKeySet AdvisorRankedUnlock = {"RankedUnlock", "Advisor_RankedUnlock_Title",
                                                  "Advisor_RankedUnlock_Message1"};

// --- Colours ---
inline constexpr engine::Color HeisterColor = ColorDefs::FromBytes(255, 35, 59);
// A paler tone of its own, not HeisterColor with a lower alpha. 39 of 255 makes it about 15%
// opaque, so what lies behind it stays visible.
inline constexpr engine::Color HeisterSoftColor = ColorDefs::FromBytes(255, 144, 144, 39);
// Not the same blue as ColorDefs::CopBlue, just as HeisterColor differs from
// ColorDefs::HeisterRed. A change to a team's colour has to cover both sets.
inline constexpr engine::Color CopColor = ColorDefs::FromBytes(0, 193, 255);
inline constexpr engine::Color CopSoftColor = ColorDefs::FromBytes(144, 232, 255, 39);
inline constexpr engine::Color LoadoutGridItemNormal = ColorDefs::FromBytes(0, 0, 0, 64);
// Same alpha as the normal item, a quarter, but tinted with the red of HeisterSoftColor.
inline constexpr engine::Color LoadoutGridItemSelected = ColorDefs::FromBytes(255, 144, 144, 64);
// Black like the normal item but with twice its alpha, so a disabled item looks darker, not paler.
inline constexpr engine::Color LoadoutGridItemDisabled = ColorDefs::FromBytes(0, 0, 0, 128);
// The four rarity colours follow the order of the Category_ keys, from common to legendary. They
// are opaque; a background that needs transparency has to set its own alpha.
inline constexpr engine::Color RarityColorCommon = ColorDefs::FromBytes(66, 118, 234);
inline constexpr engine::Color RarityColorRare = ColorDefs::FromBytes(137, 49, 211);
inline constexpr engine::Color RarityColorEpic = ColorDefs::FromBytes(181, 30, 39);
inline constexpr engine::Color RarityColorLegendary = ColorDefs::FromBytes(255, 198, 39);
// Equal to DefaultBlueHighlight, but defined separately, so the colour of improved stats can
// change without the highlights.
inline constexpr engine::Color StatsDeltaPositive = ColorDefs::FromBytes(0, 191, 255);
inline constexpr engine::Color StatsDeltaNegative = ColorDefs::FromBytes(255, 46, 67);
// The colour of ColorDefs::SettingsRed at full opacity. The two are separate literals and don't
// follow each other.
inline constexpr engine::Color BronzeRankingColor = ColorDefs::FromBytes(255, 119, 91);
inline constexpr engine::Color SilverRankingColor = ColorDefs::FromBytes(141, 200, 234);
inline constexpr engine::Color GoldRankingColor = ColorDefs::FromBytes(255, 152, 0);
// Has the same bytes as RarityColorEpic. The meaning differs, so don't replace one with the other.
inline constexpr engine::Color PlatinumRankingColor = ColorDefs::FromBytes(181, 30, 39);
inline constexpr engine::Color EliteRankingColor = ColorDefs::FromBytes(253, 30, 255);
// DefaultBlue with an alpha of 69, about 27%. The bytes are repeated, so a new default blue has to
// be entered here too.
inline constexpr engine::Color InfamyItemBlue = ColorDefs::FromBytes(0, 92, 137, 69);
inline constexpr engine::Color InfamyItemBlack = ColorDefs::FromBytes(0, 0, 0, 69);
inline constexpr engine::Color InfamyCompletedTick = ColorDefs::FromBytes(196, 254, 152);
inline constexpr engine::Color InfamyCompletedCircle = ColorDefs::FromBytes(38, 255, 0);
inline constexpr engine::Color DefaultBlue = ColorDefs::FromBytes(0, 92, 137);
inline constexpr engine::Color DefaultBlueHighlight = ColorDefs::FromBytes(0, 191, 255);
// Half transparent, in spite of the plain name. For opaque white, use WhiteFull.
inline constexpr engine::Color DefaultWhite = ColorDefs::FromBytes(255, 255, 255, 128);
inline constexpr engine::Color ButtonDisabledBG = ColorDefs::FromBytes(69, 69, 69);
// Equal to GoldRankingColor, but independent of it.
inline constexpr engine::Color ButtonOrangeBG = ColorDefs::FromBytes(255, 152, 0);
// The same value as White_HalfOpacity. The two crosshair colours below are opaque, so aiming at
// somebody changes the strength as well as the hue.
inline constexpr engine::Color CrosshairDefault = ColorDefs::FromBytes(255, 255, 255, 127);
inline constexpr engine::Color CrosshairEnemy = ColorDefs::FromBytes(237, 41, 57);
inline constexpr engine::Color CrosshairFriend = ColorDefs::FromBytes(85, 221, 51);
inline constexpr engine::Color GrayedOut = ColorDefs::FromBytes(171, 171, 174);
inline constexpr engine::Color WhiteFull = ColorDefs::FromBytes(255, 255, 255);
// The alpha is the share of 255 with the fraction dropped: 0.5 gives 127.5, hence 127.
// DefaultWhite has 128, so an exact comparison finds the two different.
inline constexpr engine::Color White_HalfOpacity = ColorDefs::FromBytes(255, 255, 255, 127);
inline constexpr engine::Color White_75Opacity = ColorDefs::FromBytes(255, 255, 255, 191);
inline constexpr engine::Color White_25Opacity = ColorDefs::FromBytes(255, 255, 255, 63);
// Follows the same rule: 0.12 of 255 is 30.6, hence 30.
inline constexpr engine::Color White_12Opacity = ColorDefs::FromBytes(255, 255, 255, 30);
// White with alpha 0, not black. A channel-by-channel fade from here to WhiteFull changes only the
// alpha, while one from transparent black would pass through grey.
inline constexpr engine::Color ColorTransparent = ColorDefs::FromBytes(255, 255, 255, 0);
// The three places have tones close to those of the gold, silver and bronze ranks, but not equal
// to them. Changing the rank colours leaves the leaderboard as it is.
inline constexpr engine::Color Leaderboard_First = ColorDefs::FromBytes(221, 155, 63);
inline constexpr engine::Color Leaderboard_Second = ColorDefs::FromBytes(140, 198, 229);
inline constexpr engine::Color Leaderboard_Third = ColorDefs::FromBytes(255, 127, 89);
// Near DefaultBlue but with bytes of its own, and about half opaque. The highlight below has the
// same alpha, so switching between them changes only the hue.
inline constexpr engine::Color BackgroundCommonBlue = ColorDefs::FromBytes(0, 89, 135, 127);
inline constexpr engine::Color BackgroundHighlightBlue = ColorDefs::FromBytes(43, 158, 170, 127);
// A quarter opaque, so it darkens what is behind it without hiding it.
inline constexpr engine::Color BackgroundBlack = ColorDefs::FromBytes(0, 0, 0, 63);

// The names of the object and all above it: "/Canvas/Panel/Button".
std::string GetSceneObjectPath(const engine::SceneObject& inObject);

} // namespace GlobalStrings
