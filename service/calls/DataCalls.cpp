#include "service/Backend.h"
#include "service/accounts/Names.h"
#include "service/calls/Errors.h"
#include "service/calls/Leaderboards.h"
#include "service/calls/Operations.h"
#include "service/functions/Progress.h"
#include "service/functions/Safes.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <array>
#include <stdexcept>

namespace service::calls
{

namespace
{

constexpr std::size_t MAX_VALUE_LENGTH = 4096;
constexpr const char* CLIENT_KEYS[] = {"LastloginData",     "LinkedAccount", "OldRankID", "TutorialPlayed",
                                       "AdvisorCompletion", "Builds",        "Country"};

std::string ShareOrRefuse(const Content::Text& inText, const char* inWhat)
{
	if (inText == nullptr)
	{
		throw ApiError(ErrorCode::NotFound, std::string("unknown ") + inWhat);
	}
	return *inText;
}

bool IsWanted(const std::vector<std::string>& inKeys, const std::string& inKey)
{
	return inKeys.empty() || std::find(inKeys.begin(), inKeys.end(), inKey) != inKeys.end();
}

OrderedMap<UserDataRecord> ValuesOf(Account& inPlayer, bool inIsOwn, const std::vector<std::string>& inKeys)
{
	OrderedMap<UserDataRecord> values;
	for (const auto& [key, value] : inPlayer.Values())
	{
		if (value.IsOwn == inIsOwn && !key.starts_with('_') && IsWanted(inKeys, key))
		{
			values[key].Value = value.Text;
		}
	}
	return values;
}

std::vector<ItemInstance> InventoryOf(Account& inPlayer)
{
	std::vector<ItemInstance> items;
	for (const Account::Card& card : inPlayer.Cards())
	{
		items.push_back({.ItemId = card.Item,
		                 .ItemInstanceId = inPlayer.IdText() + "-" + std::to_string(card.Place),
		                 .CatalogVersion = "Tokens",
		                 .RemainingUses = static_cast<int>(card.Uses),
		                 .CustomData = {{"Level", std::to_string(card.Level)}, {"Spend", std::to_string(card.Spent)}}});
	}
	return items;
}

std::vector<StatisticValue> StatisticsOf(Account& inPlayer)
{
	std::vector<StatisticValue> statistics;
	for (const auto& [name, statistic] : inPlayer.Statistics())
	{
		statistics.push_back({name, static_cast<int>(statistic.Value), static_cast<int>(statistic.Version)});
	}
	return statistics;
}

} // namespace

// --- Title data, the same for all players ---

Reply<TitleDataResult> GetTitleData(const CallContext& inCall, const KeysRequest& inGiven)
{
	return Reply<TitleDataResult>::Written("{\"Data\":" + inCall.Context.GameContent.TitleData(inGiven.Keys) + "}");
}

Reply<CatalogResult> GetCatalogItems(const CallContext& inCall, const CatalogRequest& inGiven)
{
	return Reply<CatalogResult>::Written(
	    ShareOrRefuse(inCall.Context.GameContent.Catalog(inGiven.CatalogVersion), "catalogue"));
}

Reply<StoreResult> GetStoreItems(const CallContext& inCall, const StoreRequest& inGiven)
{
	return Reply<StoreResult>::Written(ShareOrRefuse(inCall.Context.GameContent.Store(inGiven.StoreId), "store"));
}

Reply<NewsResult> GetTitleNews(const CallContext& inCall, const NewsRequest& inGiven)
{
	const std::vector<std::string>& news = inCall.Context.GameContent.News();
	const auto count = std::min(news.size(), static_cast<std::size_t>(std::max(inGiven.Count, 0)));
	std::string answer = "{\"News\":[";
	for (std::size_t i = 0; i < count; ++i)
	{
		answer += (i > 0 ? "," : "") + news[i];
	}
	return Reply<NewsResult>::Written(answer + "]}");
}

Reply<TimeResult> GetTime(const CallContext& inCall, const NoRecord&)
{
	return TimeResult{DateText(inCall.Context.Now)};
}

Reply<ContentUrlResult> GetContentDownloadUrl(const CallContext& inCall, const ContentUrlRequest& inGiven)
{
	ShareOrRefuse(inCall.Context.GameContent.Table(inGiven.Key), "text");
	constexpr const char* HOST_CHARACTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789.:-[]";
	if (inCall.Host.find_first_not_of(HOST_CHARACTERS) != std::string_view::npos)
	{
		throw ApiError(ErrorCode::BadRequest, "the request has no Host header");
	}
	// With the host name that the client has used. Plain HTTP is only served on this machine; clients elsewhere come
	// through a reverse proxy.
	const bool isHere = std::ranges::any_of(std::array{"localhost", "127.", "[::1]"},
	                                        [&](const char* inStart) { return inCall.Host.starts_with(inStart); });
	const bool isSecure = inCall.Service.IsSecure || !isHere;
	const std::string address = (isSecure ? "https://" : "http://") + std::string(inCall.Host);
	return ContentUrlResult{address + "/v1/" + std::string(inCall.Title) + "/content/" + inGiven.Key};
}

// --- A player's own data ---

Reply<CombinedInfoResult> GetPlayerCombinedInfo(const CallContext& inCall, const CombinedInfoRequest& inGiven)
{
	const CombinedInfoParameters& wanted = inGiven.InfoRequestParameters;
	const CombinedInfoResult result{CombinedInfoOf(inCall, inCall.Player, wanted)};
	return Reply<CombinedInfoResult>::Written(AddTitleData(inCall, wanted, JsonRecord::ToText(result)));
}

Reply<UserDataResult> GetUserData(const CallContext& inCall, const KeysRequest& inGiven)
{
	Account player(inCall.Context, inCall.Player);
	return UserDataResult{ValuesOf(player, true, inGiven.Keys)};
}

Reply<NoRecord> UpdateUserData(const CallContext& inCall, const UpdateUserDataRequest& inGiven)
{
	Account player(inCall.Context, inCall.Player);
	for (const auto& [key, value] : inGiven.Data)
	{
		const bool isAllowed = std::find(std::begin(CLIENT_KEYS), std::end(CLIENT_KEYS), key) != std::end(CLIENT_KEYS);
		if (!isAllowed)
		{
			throw ApiError(ErrorCode::Forbidden, "clients can't write '" + key + "'");
		}
		if (value.size() > MAX_VALUE_LENGTH)
		{
			throw ApiError(ErrorCode::BadRequest, key + " is a text of 4 KB at most");
		}
		player.SetOwnValue(key, value);
	}
	player.Save();
	return NoRecord();
}

Reply<DisplayNameRecord> UpdateUserTitleDisplayName(const CallContext& inCall, const DisplayNameRecord& inGiven)
{
	Account player(inCall.Context, inCall.Player);
	return DisplayNameRecord{ChangeName(inCall.Context, player, inGiven.DisplayName)};
}

Reply<NoRecord> UpdateAvatarUrl(const CallContext& inCall, const AvatarRequest& inGiven)
{
	const std::string& icon = inGiven.ImageUrl;
	const bool isNumber =
	    !icon.empty() && icon.size() <= 3 && icon.find_first_not_of("0123456789") == std::string::npos;
	if (!isNumber)
	{
		throw ApiError(ErrorCode::BadRequest, "the icon must be a number");
	}
	inCall.Context.Data.ExecuteUpdate("UPDATE players SET icon=? WHERE id=?", icon, inCall.Player);
	return NoRecord();
}

Reply<NoRecord> PurchaseItem(const CallContext& inCall, const PurchaseRequest& inGiven)
{
	const ShopItem* goods = inCall.Context.GameContent.FindShopItem(inGiven.StoreId, inGiven.ItemId);
	if (goods == nullptr || goods->Cash <= 0)
	{
		throw ApiError(ErrorCode::NotFound, "the store does not sell this item");
	}
	const int price = *inCall.Context.GameContent.StorePrice(inGiven.StoreId, inGiven.ItemId);
	if (inGiven.VirtualCurrency != "GO" || inGiven.Price != price)
	{
		throw ApiError(ErrorCode::BadRequest, "the price is wrong");
	}
	Account player(inCall.Context, inCall.Player);
	if (!player.Pay(0, price))
	{
		throw ApiError(ErrorCode::NotEnoughMoney, "not enough gold");
	}
	player.Earn(goods->Cash, 0);
	player.Save();
	return NoRecord();
}

Reply<NoRecord> WritePlayerEvent(const CallContext& inCall, const PlayerEventRequest& inGiven)
{
	if (inGiven.EventName.empty() || inGiven.EventName.size() > 64)
	{
		throw ApiError(ErrorCode::BadRequest, "an event needs a name");
	}
	if (!inCall.Service.Events.Write(inCall.Player, inGiven.EventName, FromRecord(inGiven.Body), inCall.Context.Now))
	{
		throw ApiError(ErrorCode::Forbidden, "the daily limit of events is reached");
	}
	return NoRecord();
}

CombinedInfo CombinedInfoOf(const CallContext& inCall, PlayerId inPlayer, const CombinedInfoParameters& inWanted)
{
	const RequestContext& context = inCall.Context;
	Account player(context, inPlayer);
	CatchUpWithSeason(context, player);
	if (player.HasValue("Safes"))
	{
		if (inWanted.GetUserReadOnlyData) // the client loads everything
		{
			ReconcileWithContent(context, player);
		}
		SafeSlots(context, player).Store(); // a drill may have ended
		if (player.Number("FreeSafeTime") > context.Now)
		{
			// The player took a free safe while the server's clock was ahead. Otherwise the next one would come that
			// much later.
			player.SetNumber("FreeSafeTime", context.Now);
		}
	}
	player.Save();

	CombinedInfo info;
	if (inWanted.GetUserAccountInfo)
	{
		info.AccountInfo = UserAccountInfo{player.IdText(), {player.Name()}, {}};
	}
	if (inWanted.GetUserInventory)
	{
		info.UserInventory = InventoryOf(player);
	}
	if (inWanted.GetUserVirtualCurrency)
	{
		info.UserVirtualCurrency = {{"CA", player.Cash()}, {"GO", player.Gold()}};
	}
	if (inWanted.GetUserData)
	{
		info.UserData = ValuesOf(player, true, inWanted.UserDataKeys);
	}
	if (inWanted.GetUserReadOnlyData)
	{
		info.UserReadOnlyData = ValuesOf(player, false, inWanted.UserReadOnlyDataKeys);
		for (const auto& [key, text] : context.GameContent.CommonPlayerData())
		{
			if (IsWanted(inWanted.UserReadOnlyDataKeys, key))
			{
				info.UserReadOnlyData[key].Value = text;
			}
		}
		if (IsWanted(inWanted.UserReadOnlyDataKeys, "LockedItems"))
		{
			info.UserReadOnlyData["LockedItems"].Value = Document(InfamyTrackOf(context, player)).dump();
		}
	}
	if (inWanted.GetPlayerProfile)
	{
		info.PlayerProfile = Profile(player);
	}
	if (inWanted.GetPlayerStatistics)
	{
		info.PlayerStatistics = StatisticsOf(player);
	}
	return info;
}

std::string AddTitleData(const CallContext& inCall, const CombinedInfoParameters& inWanted, std::string inText)
{
	// Players can't inject this text, because quotes inside values are escaped.
	constexpr std::string_view PLACE = "\"TitleData\":{}";
	const std::size_t place = inText.rfind(PLACE);
	if (place == std::string::npos)
	{
		throw std::logic_error("the combined info has no TitleData");
	}
	return inWanted.GetTitleData ? inText.replace(place + PLACE.size() - 2, 2,
	                                              inCall.Context.GameContent.TitleData(inWanted.TitleDataKeys))
	                             : inText;
}

} // namespace service::calls
