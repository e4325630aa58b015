/*
 * Reports what the player does to the backend, to the analytics service and, for some milestones,
 * to AppsFlyerManager. Many methods build a JSON object of named fields for LogCustomEvent and add
 * a design event with a short text and a number. Some calls depend on each other:
 * FirstLoadingStarted starts the clock that MainMenuLoading reads, and MainMenuLoading also
 * decides whether custom events reach the analytics service. Items from PlayerNewItem wait in a
 * list until AllDataloaded sends them.
 */
#include "game/backend/services/Metrics.h"

#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/account/PlayFabTitleIds.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/OutsideServices.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"

#include <cmath>

using engine::Log;
using Type = Metrics::CustomEventTypes;

namespace
{

// Items received before the catalogue.
std::vector<Json>& NewItems()
{
	// Filled by PlayerNewItem, sent and emptied by AllDataloaded.
	static std::vector<Json> items;
	return items;
}

// The enum constant's name is the name that is sent, so renaming a constant starts a new event in
// the collected data.
std::string NameOfEvent(Type inType)
{
	return std::string(engine::EnumName(inType));
}

// Sends the event's name and the details, separated by a colon.
void AddDesignEvent(Type inType, const std::string& inDetails = {}, std::optional<float> inValue = {})
{
	if (AnalyticsService* service = AnalyticsService::Current())
	{
		// Example: player_kill with the details "rifle" becomes "player_kill:rifle". Without
		// details there is no colon, as in "loading_time".
		service->AddDesignEvent(NameOfEvent(inType) + (inDetails.empty() ? "" : ":") + inDetails, inValue);
	}
}

// inIsSource is true for currency that the player receives and false for currency that is spent.
// The amount is passed on with the sign it has.
void AddResourceEvent(bool inIsSource, const std::string& inCurrency, float inAmount, const std::string& inType,
                      const std::string& inItemId)
{
	if (AnalyticsService* service = AnalyticsService::Current())
	{
		service->AddResourceEvent(inIsSource, inCurrency, inAmount, inType, inItemId);
	}
}

// Adds the item's category and rarity.
void AddCatalogueFields(Json& outFields, const std::string& inItemId)
{
	// An item that the catalogue doesn't know leaves the fields as they are; its event is still
	// sent, just without category and rarity.
	if (const TokenDataPtr token = PfGameData::GetTokensData(inItemId))
	{
		outFields.Set("ItemCategory", std::string(engine::EnumName(token->Category)));
		outFields.Set("ItemRarity", std::string(engine::EnumName(token->Rarity)));
	}
}

// For fields that are sent as text: 5 becomes "5". Sending the number instead would change the
// type of the field in the collected data.
std::string AsText(int inNumber)
{
	return std::to_string(inNumber);
}

} // namespace

void Metrics::LogCustomEvent(CustomEventTypes inType, Json inFields)
{
	// Ends only the custom event. Callers that add a design event go on to do so.
	if (NetworkingUtilities::IsServer())
	{
		return;
	}
	// inFields is a copy, so the caller's object does not get this field.
	inFields.Set("BuildVersion", PfAuthentication::VersionNumber);
	// This operation is a Read, so events don't wait in the queue of writes or hold it up. In
	// return they may arrive in another order than they were sent.
	BackendService::Current().WritePlayerEvent({NameOfEvent(inType), inFields}, {}, PlayFabMetricErrorCallback);
	// _isValidPlayfab is set by MainMenuLoading, for two titles only. The backend gets the event
	// whatever its value.
	if (AnalyticsService* service = AnalyticsService::Current(); service != nullptr && _isValidPlayfab)
	{
		service->AddCustomEvent(NameOfEvent(inType), inFields.Write());
	}
}

void Metrics::PlayFabMetricErrorCallback(const BackendError& inError)
{
	// Log it once: without a backend every kill would repeat it.
	if (std::exchange(s_HasLoggedError, true))
	{
		return;
	}
	Log::Warning("METRIC ERROR: " + inError.Name + ", " + inError.Message);
	Log::Warning("METRIC ERROR: " + inError.GenerateErrorReport());
	Log::Warning("METRIC ERROR FULL: " + inError.ToText());
}

// Finds the id of the token behind an item. An empty id stays empty; an id without token data
// comes back unchanged, with a warning, so that the caller still has something to report.
std::string Metrics::GetTokenDataTokenId(const Text& inItemId)
{
	if (inItemId.empty())
	{
		return {};
	}
	// Both are checked, as an entry may exist without a token.
	if (const TokenDataPtr token = PfGameData::GetTokensData(inItemId); token != nullptr && token->Token != nullptr)
	{
		return token->Token->ItemId;
	}
	Log::Warning("Token data for " + inItemId + " not available");
	return inItemId;
}

// --- The match ---

void Metrics::PlayerKill(const Text& inTargetEntityId, const Text& inTargetLevel, const Text& inPlayerLevel,
                         int inWeaponLevel, const Text& inWeaponId, int inTargetWeaponLevel,
                         const Text& inTargetWeaponId, const Text& inEntityType, const Text& inMatchId,
                         const Text& inRoundId)
{
	// The two character levels arrive as text and are sent as such, while the weapon levels are
	// numbers.
	LogCustomEvent(Type::player_kill, Json::Object{{"MatchId", inMatchId},
	                                               {"RoundId", inRoundId},
	                                               {"TargetEntityID", inTargetEntityId},
	                                               {"TargetCharacterLevel", inTargetLevel},
	                                               {"PlayerCharacterLevel", inPlayerLevel},
	                                               {"WeaponLevel", inWeaponLevel},
	                                               {"WeaponID", inWeaponId},
	                                               {"TargetWeaponLevel", inTargetWeaponLevel},
	                                               {"TargetWeaponID", inTargetWeaponId},
	                                               {"EntityCat", inEntityType}});
	// Describes the killer's side only: the weapon's id is the detail and its level the value. A
	// kill with "rifle" at level 4 gives "player_kill:rifle" with 4.
	AddDesignEvent(Type::player_kill, inWeaponId, static_cast<float>(inWeaponLevel));
}

void Metrics::PlayerDeath(const Text& inVictimEntityId, int inVictimLevel, const Text& inKillerType,
                          const Text& inKillerEntityId, int inKillerLevel, int inVictimWeaponLevel,
                          const Text& inVictimWeaponId, int inKillerWeaponLevel, const Text& inKillerWeaponId,
                          const Text& inMatchId, const Text& inRoundId)
{
	// Sent as a custom event only. The victim here is the reporting side, so the names differ from
	// those of player_kill, where the other side is the target.
	LogCustomEvent(Type::player_death, Json::Object{{"VictimEntityID", inVictimEntityId},
	                                                {"VictimCharacterLevel", inVictimLevel},
	                                                {"KillerType", inKillerType},
	                                                {"KillerEntityID", inKillerEntityId},
	                                                {"KillerCharacterLevel", inKillerLevel},
	                                                {"VictimWeaponLevel", inVictimWeaponLevel},
	                                                {"VictimWeaponID", inVictimWeaponId},
	                                                {"KillerWeaponLevel", inKillerWeaponLevel},
	                                                {"KillerWeaponID", inKillerWeaponId},
	                                                {"MatchId", inMatchId},
	                                                {"RoundId", inRoundId}});
}

void Metrics::LobbyEnded(const Text& inGameMode, const Text& inReason, float inSeconds)
{
	LogCustomEvent(
	    Type::lobby_ended,
	    Json::Object{{"GameMode", inGameMode}, {"Reason", inReason}, {"Duration", static_cast<double>(inSeconds)}});
	// The details have two parts: mode "Casual" and reason "Full" after 12.5 seconds give
	// "lobby_ended:Casual:Full" with the value 12.5.
	AddDesignEvent(Type::lobby_ended, inGameMode + ":" + inReason, inSeconds);
}

void Metrics::PlayerRoundStart(const Text& inRoundId, const Text& inFaction, const Text& inMatchId, int inPlayerCount,
                               int inPlayerNumber, const Loadout& inLoadout)
{
	// The player's number and the loadout levels are sent as text, but PlayerCount as a number.
	// Keep each as it is, or old and new data no longer match.
	LogCustomEvent(Type::player_round_start, Json::Object{{"RoundId", inRoundId},
	                                                      {"PlayerFaction", inFaction},
	                                                      {"MatchId", inMatchId},
	                                                      {"PlayerCount", inPlayerCount},
	                                                      {"PlayerNum", AsText(inPlayerNumber)},
	                                                      {"LoadoutCharacter", inLoadout.Character},
	                                                      {"LoadoutCharacterLevel", AsText(inLoadout.CharacterLevel)},
	                                                      {"LoadoutMask", inLoadout.Mask},
	                                                      {"LoadoutAbility", inLoadout.Ability},
	                                                      {"LoadoutAbilityLevel", AsText(inLoadout.AbilityLevel)},
	                                                      {"LoadoutArmor", inLoadout.Armor},
	                                                      {"LoadoutArmorLvl", AsText(inLoadout.ArmorLevel)},
	                                                      {"LoadoutPrimary", inLoadout.Primary},
	                                                      {"LoadoutPrimaryLvl", AsText(inLoadout.PrimaryLevel)},
	                                                      {"LoadoutSecondary", inLoadout.Secondary},
	                                                      {"LoadoutSecondaryLvl", AsText(inLoadout.SecondaryLevel)},
	                                                      {"LoadoutThrow", inLoadout.Throw},
	                                                      {"LoadoutThrowLevel", AsText(inLoadout.ThrowLevel)}});
	// The faction is the detail and the number of players the value, the same as at the end of the
	// round.
	AddDesignEvent(Type::player_round_start, inFaction, static_cast<float>(inPlayerCount));
}

void Metrics::PlayerRoundEnd(const Text& inRoundId, const Text& inFaction, const Text& inMatchId, int inPlayerCount,
                             int inPlayerNumber, const Text& inWinner)
{
	// RoundId and MatchId have the same names as at the start of the round, which lets the two
	// events be joined. PlayerNum is text here too.
	LogCustomEvent(Type::player_round_end, Json::Object{{"RoundId", inRoundId},
	                                                    {"PlayerFaction", inFaction},
	                                                    {"MatchId", inMatchId},
	                                                    {"PlayerCount", inPlayerCount},
	                                                    {"PlayerNum", AsText(inPlayerNumber)},
	                                                    {"Winner", inWinner}});
	AddDesignEvent(Type::player_round_end, inFaction, static_cast<float>(inPlayerCount));
}

void Metrics::AbilityUsed(const Text& inAbility, const Text& inRoundId, const Text& inMatchId)
{
	LogCustomEvent(Type::ability_used,
	               Json::Object{{"AbilityName", inAbility}, {"RoundId", inRoundId}, {"MatchId", inMatchId}});
	AddDesignEvent(Type::ability_used, inAbility);
}

void Metrics::PlayerMatch(const Text& inFaction, const Text& inMatchId, const Text& inLobbyId)
{
	LogCustomEvent(Type::player_match_start,
	               Json::Object{{"PlayerFaction", inFaction}, {"MatchId", inMatchId}, {"InternalLobbyId", inLobbyId}});
	AddDesignEvent(Type::player_match_start, inFaction);
	using GameModeType = GameDefs::GameMode::GameModeType;
	// Only these two modes have a milestone of their own; Regular counts as ranked. Other modes
	// raise just the one for any match.
	if (GameDefs::GameMode::ModeType() == GameModeType::Casual)
	{
		AppsFlyerManager::QuickMacthStartedEvent();
	}
	else if (GameDefs::GameMode::ModeType() == GameModeType::Regular)
	{
		AppsFlyerManager::RankedMatchStartedEvent();
	}
	// Comes in addition to the one above, so a casual match raises two milestones.
	AppsFlyerManager::AnyMatchStartedEvent();
}

void Metrics::PlayerMatchEnd(const Text& inFaction, const Text& inMatchId, const Text& inWinner)
{
	LogCustomEvent(Type::player_match_end,
	               Json::Object{{"PlayerFaction", inFaction}, {"MatchId", inMatchId}, {"Winner", inWinner}});
	AddDesignEvent(Type::player_match_end, inFaction);
	// The winner is compared as text: "1" counts, while "01" or "true" would not. The milestone
	// exists for casual matches only.
	if (inWinner == "1" && GameDefs::GameMode::IsCasual())
	{
		AppsFlyerManager::QuickMacthWonEvent();
	}
}

void Metrics::PointsEarned(float inPoints, const Text& inOrigin)
{
	LogCustomEvent(Type::points_earned,
	               Json::Object{{"PointCount", static_cast<double>(inPoints)}, {"Origin", inOrigin}});
	// The origin is part of the event's name and the points are its value, so points can be added
	// up per origin.
	AddDesignEvent(Type::points_earned, inOrigin, inPoints);
}

void Metrics::TutorialStep(int inStep, const Text& inName)
{
	LogCustomEvent(Type::tutorial_step, Json::Object{{"TutorialStepID", inStep}, {"StepName", inName}});
	// The step's name is the detail and its number the value: step 3 named "Shoot" gives
	// "tutorial_step:Shoot" with 3.
	AddDesignEvent(Type::tutorial_step, inName, static_cast<float>(inStep));
}

// --- The match as a whole ---

void Metrics::MatchStart(const Text& inMatchId, int inPlayerCount, const Text& inMatchType)
{
	// Goes to the log only; neither the backend nor the analytics service hears of it. PlayerMatch
	// reports the start for a single player.
	Log::Information("MetricsManager.MatchStart\n\tmatchId\t\t{}\n\tplayerCount\t{}\n\tmatchType\t{}", inMatchId,
	                 inPlayerCount, inMatchType);
}

void Metrics::MatchEnd(const Text& inMatchId, int inPlayerCount, const Text& inMatchType, int inMatchScore,
                       const Text& inWinningFaction)
{
	Log::Information("MetricsManager.MatchEnd\n\tmatchId\t\t{}\n\tplayerCount\t{}\n\tmatchType\t{}\n\tmatchScore\t{}\n"
	                 "\twinningFaction\t{}\n",
	                 inMatchId, inPlayerCount, inMatchType, inMatchScore, inWinningFaction);
}

// Sends and logs nothing, and neither does RoundEnd. Rounds are reported per player, by
// PlayerRoundStart and PlayerRoundEnd.
void Metrics::RoundStart(const Text&, const Text&, const Text&, int)
{
}

void Metrics::RoundEnd(const Text&, const Text&, const Text&, int, const Text&, const Text&, const Text&, int, int)
{
}

// --- Matchmaking ---

void Metrics::StartButtonPressed(const Text& inGameMode, bool inIsWithFriends)
{
	// The trailing space is part of the name.
	LogCustomEvent(Type::matchmaker_started,
	               Json::Object{{"GameMode", inGameMode}, {"PlayWithFriends ", inIsWithFriends ? "Yes" : "No"}});
}

void Metrics::MatchmakerEnd(const Text& inGameMode, const Text& inReason, int inSeconds)
{
	// Lets the next metric error into the log again. As this comes before the event below, a
	// failure of that very event can be the one logged.
	s_HasLoggedError = false;
	// Duration is text here, whereas lobby_ended sends a number under the same name.
	LogCustomEvent(Type::matchmaker_ended,
	               Json::Object{{"GameMode", inGameMode}, {"Reason", inReason}, {"Duration", AsText(inSeconds)}});
	AddDesignEvent(Type::matchmaker_ended, inGameMode);
}

void Metrics::PrelobbyJoined(const Text& inLobbyId, const Text& inType)
{
	LogCustomEvent(Type::PlayWithFriends_prelobbyjoined, Json::Object{{"LobbyId", inLobbyId}, {"MatchType", inType}});
}

void Metrics::PrelobbySent(const Text& inLobbyId, const Text& inType, int inPlayerCount)
{
	// The same LobbyId is sent by PrelobbyJoined, which connects an invitation to those who
	// followed it.
	LogCustomEvent(Type::PlayWithFriends_prelobbysent,
	               Json::Object{{"LobbyId", inLobbyId}, {"MatchType", inType}, {"NumPlayers", AsText(inPlayerCount)}});
}

// --- Start-up and menus ---

void Metrics::FirstLoadingStarted()
{
	// Starts the measurement that MainMenuLoading completes. The flag says that a measurement is
	// running.
	_firstLoadingTimer = engine::Time::Real();
	_hasPassedFirstLoading = true;
}

void Metrics::SecondLoadingStarted()
{
	// Drops a running measurement, so the next main menu reports no loading time.
	_hasPassedFirstLoading = false;
}

void Metrics::MainMenuLoading()
{
	// The menu can load many times, but only the first time after FirstLoadingStarted is measured.
	// Started at 2.0 and reached at 9.5, it reports 7.5 seconds; a later return to the menu stops
	// here.
	if (!_hasPassedFirstLoading)
	{
		return;
	}
	const std::string& title = BackendService::Current().TitleId();
	// Must come before LogCustomEvent below, which reads it, and the title id must be known by
	// now. It keeps its value until the next measured loading.
	_isValidPlayfab = title == PlayFabTitleIds::Ostrane || title == PlayFabTitleIds::OstraneBeta;
	_hasPassedFirstLoading = false;
	const double seconds = engine::Time::Real() - _firstLoadingTimer;
	LogCustomEvent(Type::loading_time, Json::Object{{"LoadingTime", seconds}});
	AddDesignEvent(Type::loading_time, {}, static_cast<float>(seconds));
}

void Metrics::AllDataloaded()
{
	for (Json& fields : NewItems())
	{
		const Json* id = fields.Find("ItemID");
		// Done now because the catalogue was not yet there when the item was received. The id is
		// always found, since PlayerNewItem sets it on everything it puts in the list.
		AddCatalogueFields(fields, id->ToText());
		LogCustomEvent(Type::player_item, fields);
	}
	// Without this, the next call would send the same items again.
	NewItems().clear();
}

void Metrics::AccountScreenEnter()
{
	// Has no fields of its own; LogCustomEvent still adds the build version.
	LogCustomEvent(Type::account_screen_enter, {});
	AddDesignEvent(Type::account_screen_enter);
}

void Metrics::AccountScreenExit()
{
	LogCustomEvent(Type::account_screen_exit, {});
	AddDesignEvent(Type::account_screen_exit);
}

void Metrics::AdvisorPopup(const Text&, const Text& inEventType)
{
	// Goes to the analytics service only. No custom event is sent, so the backend does not get it.
	AddDesignEvent(Type::advisor_popup, inEventType);
}

void Metrics::PlayerSettings(const Text& inName, const Text& inState)
{
	// The trailing space is part of the name.
	LogCustomEvent(Type::player_Settings, Json::Object{{"SettingName", inName}, {"SettingState ", inState}});
}

void Metrics::PlayerDeviceInfo()
{
	const engine::DeviceFacts& facts = engine::Device::Facts();
	// The device type is tested in order: mobile, then console. Whatever is neither counts as
	// "Desktop".
	LogCustomEvent(Type::player_device, Json::Object{{"DeviceModel", facts.Model},
	                                                 {"DeviceType", engine::Device::IsMobile()    ? "Handheld"
	                                                                : engine::Device::IsConsole() ? "Console"
	                                                                                              : "Desktop"},
	                                                 {"OS", std::string(engine::EnumName(facts.Platform))},
	                                                 {"DeviceID", PfAuthentication::GetRealDeviceId()}});
}

// --- Inventory and progress ---

void Metrics::AddCurrency(const Text& inCurrency, float inAmount, const Text& inType, const Text& inItemId)
{
	// The backend gets inType as "Origin" but not the item's id; that goes only into the resource
	// event.
	PlayerEconomy(inType, inCurrency, inAmount, "earn");
	AddResourceEvent(true, inCurrency, inAmount, inType, inItemId);
}

void Metrics::SpendCurrency(const Text& inCurrency, float inAmount, const Text& inType, const Text& inItemId)
{
	// The amount is not negated. Spending 50 sends an Amount of 50, and "spend" here and false
	// below carry the direction.
	PlayerEconomy(inType, inCurrency, inAmount, "spend");
	AddResourceEvent(false, inCurrency, inAmount, inType, inItemId);
}

void Metrics::PlayerEconomy(const Text& inSource, const Text& inCurrency, float inAmount, const Text& inTransaction)
{
	constexpr float NOTHING = 1e-6f;
	// Leaves out amounts that are zero but for rounding. The absolute value is tested, so -5 is
	// still sent. The resource events of AddCurrency and SpendCurrency don't pass through this
	// check.
	if (std::abs(inAmount) > NOTHING)
	{
		LogCustomEvent(Type::player_economy, Json::Object{{"Origin", inSource},
		                                                  {"Currency", inCurrency},
		                                                  {"Amount", static_cast<double>(inAmount)},
		                                                  {"TransactionType", inTransaction}});
	}
}

// Sends at once, so the catalogue should be loaded; before that, category and rarity are missing
// and PlayerNewItem is the one to use.
void Metrics::PlayerItem(const Text& inItemId, int inLevel, const Text& inAction, const Text& inOrigin)
{
	Json fields =
	    Json::Object{{"ItemID", inItemId}, {"ItemLevel", inLevel}, {"ItemAction", inAction}, {"Origin", inOrigin}};
	AddCatalogueFields(fields, inItemId);
	LogCustomEvent(Type::player_item, fields);
}

void Metrics::PlayerNewItem(const Text& inItemId, int inLevel, const Text& inAction, const Text& inOrigin)
{
	// Only stored for now. AllDataloaded adds category and rarity and sends it, and without that
	// call the item is never reported.
	NewItems().emplace_back(
	    Json::Object{{"ItemID", inItemId}, {"ItemLevel", inLevel}, {"ItemAction", inAction}, {"Origin", inOrigin}});
}

void Metrics::CheckOpenedSafeItems(const OpenedSafeData& inSafe)
{
	for (const ReceivedCards& cards : inSafe.ReceivedCards)
	{
		// Reports only cards that the player does not own yet, at level 1. It must therefore run
		// before the safe's cards are added to the inventory, or none would count as new. An item
		// listed twice in the safe is reported twice.
		if (!PfPlayerData::TokensInventory.Contains(cards.ItemId))
		{
			PlayerItem(cards.ItemId, 1, "earned", "Safe Open");
		}
	}
}

void Metrics::ItemLevel(int inLevel, const Text& inItemId)
{
	LogCustomEvent(Type::item_level, Json::Object{{"Level", inLevel}, {"ItemId", inItemId}});
	// The item's id is the detail and the level it has reached the value.
	AddDesignEvent(Type::item_level, inItemId, static_cast<float>(inLevel));
}

void Metrics::PlayerRank(int inRankId)
{
	LogCustomEvent(Type::player_rank, Json::Object{{"RankID", inRankId}});
	// No details, so the name stays "player_rank" and the rank is the value.
	AddDesignEvent(Type::player_rank, {}, static_cast<float>(inRankId));
}

void Metrics::SafeAcquired(const Text& inType, int inDrillTimer, const Text& inOrigin)
{
	// Here SafeType is text, whereas SafeOpened sends a number under the same name.
	LogCustomEvent(Type::safe_acquired,
	               Json::Object{{"SafeType", inType}, {"DrillTimer", inDrillTimer}, {"Origin", inOrigin}});
}

void Metrics::SafeOpened(int inSafeType, const Text& inOrigin, int inSlotId)
{
	LogCustomEvent(Type::safe_opened,
	               Json::Object{{"SafeType", inSafeType}, {"Origin", inOrigin}, {"SafeSlotID", inSlotId}});
	// Origin "Shop" and type 3 give "safe_opened:Shop:3". The slot is only in the custom event.
	AddDesignEvent(Type::safe_opened, inOrigin + ":" + AsText(inSafeType));
}

void Metrics::PurchaseDailyCard(const Text& inCurrency, float inAmount, const Text& inCardId, float inCardCount)
{
	// The price is in "Amount" and the number of cards in "NumCards". No currency is booked here;
	// that is up to SpendCurrency.
	LogCustomEvent(Type::player_dailycard_purchase, Json::Object{{"Currency", inCurrency},
	                                                             {"Amount", static_cast<double>(inAmount)},
	                                                             {"CardID", inCardId},
	                                                             {"NumCards", static_cast<double>(inCardCount)}});
}

void Metrics::PurchaseDailyOffer(const Text& inCurrency, float inCost, const Text& inReward, float inCardCount)
{
	// The price is called "Cost" here but "Amount" for a daily card, so queries over both events
	// need both names.
	LogCustomEvent(Type::player_dailyoffer_purchase, Json::Object{{"Currency", inCurrency},
	                                                              {"Cost", static_cast<double>(inCost)},
	                                                              {"Reward", inReward},
	                                                              {"NumCards", static_cast<double>(inCardCount)}});
}
