#include "service/Backend.h"
#include "service/accounts/Names.h"
#include "service/calls/Call.h"
#include "service/calls/Errors.h"
#include "service/calls/Leaderboards.h"
#include "service/functions/Progress.h"
#include "service/functions/Safes.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace service
{

namespace
{

constexpr std::size_t LONGEST_VALUE = 4096;
constexpr const char* CLIENT_KEYS[] = {"LastloginData",     "LinkedAccount", "OldRankID", "TutorialPlayed",
                                       "AdvisorCompletion", "Builds",        "Country"};

std::string ShareOrRefuse(const Content::Text& inText, const char* inWhat)
{
	if (inText == nullptr)
	{
		throw CallError(ErrorCode::NotFound, std::string("there is no such ") + inWhat);
	}
	return *inText;
}

std::string GetTitleData(const CallRequest& inRequest)
{
	return "{\"Data\":" + inRequest.Now.Goods.TitleData(inRequest.Texts("Keys")) + "}";
}

std::string GetCatalogItems(const CallRequest& inRequest)
{
	return ShareOrRefuse(inRequest.Now.Goods.Catalog(inRequest.Text("CatalogVersion")), "catalogue");
}

std::string GetStoreItems(const CallRequest& inRequest)
{
	return ShareOrRefuse(inRequest.Now.Goods.Store(inRequest.Text("StoreId")), "store");
}

std::string GetTitleNews(const CallRequest& inRequest)
{
	const std::vector<std::string>& news = inRequest.Now.Goods.News();
	const auto count = std::min(news.size(), static_cast<std::size_t>(std::max(inRequest.Number("Count", 25), 0)));
	std::string answer = "{\"News\":[";
	for (std::size_t i = 0; i < count; ++i)
	{
		answer += (i > 0 ? "," : "") + news[i];
	}
	return answer + "]}";
}

std::string GetTime(const CallRequest& inRequest)
{
	return Json{{"Time", DateText(inRequest.Now.Now)}}.dump();
}

std::string GetContentDownloadUrl(const CallRequest& inRequest)
{
	const std::string key = inRequest.Text("Key");
	ShareOrRefuse(inRequest.Now.Goods.Table(key), "text");
	constexpr const char* SIGNS_OF_HOSTS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789.:-[]";
	if (inRequest.Host.find_first_not_of(SIGNS_OF_HOSTS) != std::string_view::npos)
	{
		throw CallError(ErrorCode::BadRequest, "the request is for no host");
	}
	// As the caller has reached us.
	const std::string address = (inRequest.Service.IsSecure ? "https://" : "http://") + std::string(inRequest.Host);
	return Json{{"URL", address + "/v1/" + std::string(inRequest.Title) + "/content/" + key}}.dump();
}

// --- A player's own data ---

bool IsWanted(const std::vector<std::string>& inKeys, const std::string& inKey)
{
	return inKeys.empty() || std::find(inKeys.begin(), inKeys.end(), inKey) != inKeys.end();
}

Json ValueRecord(const std::string& inText, Milliseconds inUpdated)
{
	return {{"Value", inText}, {"LastUpdated", DateText(inUpdated)}};
}

Json ValuesOf(Account& inPlayer, bool inIsOwn, const std::vector<std::string>& inKeys)
{
	Json values = Json::object();
	for (const auto& [key, value] : inPlayer.Values())
	{
		if (value.IsOwn == inIsOwn && !key.starts_with('_') && IsWanted(inKeys, key))
		{
			values[key] = ValueRecord(value.Text, value.Updated);
		}
	}
	return values;
}

Json InventoryOf(Account& inPlayer)
{
	Json items = Json::array();
	for (const Account::Card& card : inPlayer.Cards())
	{
		items.push_back(
		    {{"ItemId", card.Item},
		     {"ItemInstanceId", inPlayer.IdText() + "-" + std::to_string(card.Place)},
		     {"CatalogVersion", "Tokens"},
		     {"RemainingUses", card.Uses},
		     {"CustomData", {{"Level", std::to_string(card.Level)}, {"Spend", std::to_string(card.Spent)}}}});
	}
	return items;
}

Json StatisticsOf(Account& inPlayer)
{
	Json statistics = Json::array();
	for (const auto& [name, statistic] : inPlayer.Statistics())
	{
		statistics.push_back({{"StatisticName", name}, {"Value", statistic.Value}, {"Version", statistic.Version}});
	}
	return statistics;
}

std::string GetPlayerCombinedInfo(const CallRequest& inRequest)
{
	const auto wanted = inRequest.Given.find("InfoRequestParameters");
	return "{\"PlayFabId\":\"" + PlayerIdText(inRequest.Player) + "\",\"InfoResultPayload\":" +
	       CombinedInfo(inRequest, inRequest.Player, wanted != inRequest.Given.end() ? *wanted : Json()) + "}";
}

std::string GetUserData(const CallRequest& inRequest)
{
	Account player(inRequest.Now, inRequest.Player);
	return Json{{"Data", ValuesOf(player, true, inRequest.Texts("Keys"))}}.dump();
}

std::string UpdateUserData(const CallRequest& inRequest)
{
	Account player(inRequest.Now, inRequest.Player);
	const auto data = inRequest.Given.find("Data");
	if (data == inRequest.Given.end() || !data->is_object())
	{
		throw CallError(ErrorCode::BadRequest, "Data is an object");
	}
	for (const auto& [key, value] : data->items())
	{
		const bool isAllowed = std::find(std::begin(CLIENT_KEYS), std::end(CLIENT_KEYS), key) != std::end(CLIENT_KEYS);
		if (!isAllowed)
		{
			throw CallError(ErrorCode::Forbidden, "a client may not write '" + key + "'");
		}
		if (!value.is_string() || value.get_ref<const std::string&>().size() > LONGEST_VALUE)
		{
			throw CallError(ErrorCode::BadRequest, key + " is a text of 4 KB at most");
		}
		player.SetOwnValue(key, value.get<std::string>());
	}
	player.Save();
	return "{}";
}

std::string UpdateUserTitleDisplayName(const CallRequest& inRequest)
{
	Account player(inRequest.Now, inRequest.Player);
	return Json{{"DisplayName", ChangeName(inRequest.Now, player, inRequest.Text("DisplayName"))}}.dump();
}

std::string UpdateAvatarUrl(const CallRequest& inRequest)
{
	const std::string icon = inRequest.Text("ImageUrl");
	const bool isNumber =
	    !icon.empty() && icon.size() <= 3 && icon.find_first_not_of("0123456789") == std::string::npos;
	if (!isNumber)
	{
		throw CallError(ErrorCode::BadRequest, "an icon is a number");
	}
	inRequest.Now.Data.Do("UPDATE players SET icon=? WHERE id=?", icon, inRequest.Player);
	return "{}";
}

std::string PurchaseItem(const CallRequest& inRequest)
{
	const std::string store = inRequest.Text("StoreId");
	const std::string item = inRequest.Text("ItemId");
	const ShopItem* goods = inRequest.Now.Goods.FindShopItem(store, item);
	if (goods == nullptr || goods->Cash <= 0)
	{
		throw CallError(ErrorCode::NotFound, "the store does not sell that");
	}
	const int price = *inRequest.Now.Goods.StorePrice(store, item);
	if (inRequest.Text("VirtualCurrency") != "GO" || inRequest.Number("Price") != price)
	{
		throw CallError(ErrorCode::BadRequest, "that is not its price");
	}
	Account player(inRequest.Now, inRequest.Player);
	if (!player.Pay(0, price))
	{
		throw CallError(ErrorCode::NotEnoughMoney, "there is not enough gold");
	}
	player.Earn(goods->Cash, 0);
	player.Save();
	return Json{{"Items", Json::array({{{"ItemId", item}}})}}.dump();
}

std::string WritePlayerEvent(const CallRequest& inRequest)
{
	const std::string name = inRequest.Text("EventName");
	const auto body = inRequest.Given.find("Body");
	if (name.empty() || name.size() > 64)
	{
		throw CallError(ErrorCode::BadRequest, "an event has a name");
	}
	if (!inRequest.Service.Events.Write(inRequest.Player, name, body != inRequest.Given.end() ? *body : Json(),
	                                    inRequest.Now.Now))
	{
		throw CallError(ErrorCode::Forbidden, "the player has told enough for today");
	}
	return "{}";
}

constexpr Call DATA_CALLS[] = {
    {"GetTitleData", CallFor::PlayerOrServer, GetTitleData},
    {"GetCatalogItems", CallFor::PlayerOrServer, GetCatalogItems},
    {"GetStoreItems", CallFor::PlayerOrServer, GetStoreItems},
    {"GetTitleNews", CallFor::PlayerOrServer, GetTitleNews},
    {"GetTime", CallFor::PlayerOrServer, GetTime},
    {"GetContentDownloadUrl", CallFor::PlayerOrServer, GetContentDownloadUrl},
    {"GetPlayerCombinedInfo", CallFor::Player, GetPlayerCombinedInfo},
    {"GetUserData", CallFor::Player, GetUserData},
    {"UpdateUserData", CallFor::Player, UpdateUserData},
    {"UpdateUserTitleDisplayName", CallFor::Player, UpdateUserTitleDisplayName},
    {"UpdateAvatarUrl", CallFor::Player, UpdateAvatarUrl},
    {"PurchaseItem", CallFor::Player, PurchaseItem},
    {"WritePlayerEvent", CallFor::Player, WritePlayerEvent},
};

} // namespace

std::string CombinedInfo(const CallRequest& inRequest, PlayerId inPlayer, const Json& inWanted)
{
	const World& world = inRequest.Now;
	const Json nothing = Json::object();
	const CallRequest wanted{inRequest.Service, world,          inPlayer,
	                         inRequest.Title,   inRequest.Host, inWanted.is_object() ? inWanted : nothing};
	Account player(world, inPlayer);
	CatchUpWithSeason(world, player);
	if (player.HasValue("Safes"))
	{
		if (wanted.Flag("GetUserReadOnlyData")) // all that his program wants to know
		{
			BringIntoLine(world, player);
		}
		SafeSlots(world, player).Store(); // a drill may have ended
	}
	player.Save();

	Json payload = Json::object();
	if (wanted.Flag("GetUserAccountInfo"))
	{
		payload["AccountInfo"] = {{"PlayFabId", player.IdText()},
		                          {"Created", DateText(player.Created())},
		                          {"TitleInfo", {{"DisplayName", player.Name()}, {"AvatarUrl", player.Icon()}}}};
	}
	if (wanted.Flag("GetUserInventory"))
	{
		payload["UserInventory"] = InventoryOf(player);
	}
	if (wanted.Flag("GetUserVirtualCurrency"))
	{
		payload["UserVirtualCurrency"] = {{"CA", player.Cash()}, {"GO", player.Gold()}};
	}
	if (wanted.Flag("GetUserData"))
	{
		payload["UserData"] = ValuesOf(player, true, wanted.Texts("UserDataKeys"));
	}
	if (wanted.Flag("GetUserReadOnlyData"))
	{
		const std::vector<std::string> keys = wanted.Texts("UserReadOnlyDataKeys");
		Json& values = payload["UserReadOnlyData"] = ValuesOf(player, false, keys);
		for (const auto& [key, text] : world.Goods.CommonPlayerData())
		{
			if (IsWanted(keys, key))
			{
				values[key] = ValueRecord(text, player.Created());
			}
		}
	}
	if (wanted.Flag("GetPlayerProfile"))
	{
		payload["PlayerProfile"] = Profile(player);
	}
	if (wanted.Flag("GetPlayerStatistics"))
	{
		payload["PlayerStatistics"] = StatisticsOf(player);
	}
	std::string text = payload.dump();
	if (wanted.Flag("GetTitleData"))
	{
		text.pop_back();
		text += (payload.empty() ? "" : ",") +
		        ("\"TitleData\":" + world.Goods.TitleData(wanted.Texts("TitleDataKeys"))) + "}";
	}
	return text;
}

std::span<const Call> DataCalls()
{
	return DATA_CALLS;
}

} // namespace service
