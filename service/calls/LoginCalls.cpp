#include "service/Backend.h"
#include "service/Secrets.h"
#include "service/calls/Call.h"
#include "service/calls/Errors.h"

#include <nlohmann/json.hpp>

namespace service
{

namespace
{

constexpr std::size_t SHORTEST_IDENTITY = 32;
constexpr std::size_t LONGEST_IDENTITY = 128;

// The kinds of devices are apart: the same secret on two of them would be two identities.
std::string IdentityHash(const CallRequest& inRequest, const char* inKey)
{
	const std::string identity = inRequest.Text(inKey);
	if (identity.size() < SHORTEST_IDENTITY || identity.size() > LONGEST_IDENTITY)
	{
		throw CallError(ErrorCode::BadRequest, std::string(inKey) + " has 32 to 128 letters");
	}
	return Secrets::Hash(std::string(inKey) + ":" + identity);
}

PlayerId OwnerOf(const World& inWorld, const std::string& inHash)
{
	Rows rows = inWorld.Data.Ask("SELECT player FROM identities WHERE hash=?", Blob{inHash});
	return rows.Next() ? rows.Number(0) : 0;
}

PlayerId CreatePlayer(const World& inWorld, const std::string& inHash)
{
	const PlayerId player = Secrets::RandomId();
	inWorld.Data.Do("INSERT INTO players (id, created, cash, gold) VALUES (?,?,?,?)", player, inWorld.Now,
	                inWorld.Goods.StartCash, inWorld.Goods.StartGold);
	inWorld.Data.Do("INSERT INTO identities (hash, player) VALUES (?,?)", Blob{inHash}, player);
	return player;
}

std::string Login(const CallRequest& inRequest, const char* inKey)
{
	const std::string hash = IdentityHash(inRequest, inKey);
	PlayerId player = OwnerOf(inRequest.Now, hash);
	const bool isNew = player == 0;
	if (isNew)
	{
		if (!inRequest.Flag("CreateAccount"))
		{
			throw CallError(ErrorCode::NotFound, "no account belongs to that device");
		}
		if (!inRequest.Caller.empty() && !inRequest.Service.NewAccounts.Take(inRequest.Caller, 1, inRequest.Now.Now))
		{
			throw CallError(ErrorCode::Forbidden, "too many accounts have been made from there today");
		}
		player = CreatePlayer(inRequest.Now, hash);
	}
	const auto wanted = inRequest.Given.find("InfoRequestParameters");
	const Json result = {{"SessionTicket", inRequest.Service.Users.Begin(player, inRequest.Now.Now)},
	                     {"PlayFabId", PlayerIdText(player)},
	                     {"NewlyCreated", isNew},
	                     {"LastLoginTime", DateText(inRequest.Now.Now)}};
	std::string text = result.dump();
	text.pop_back();
	return text + ",\"InfoResultPayload\":" +
	       CombinedInfo(inRequest, player, wanted != inRequest.Given.end() ? *wanted : Json()) + "}";
}

std::string Link(const CallRequest& inRequest, const char* inKey)
{
	const std::string hash = IdentityHash(inRequest, inKey);
	const PlayerId owner = OwnerOf(inRequest.Now, hash);
	if (owner != 0 && owner != inRequest.Player && !inRequest.Flag("ForceLink"))
	{
		throw CallError(ErrorCode::LinkedAccountAlreadyClaimed, "the device belongs to another account");
	}
	if (owner != inRequest.Player)
	{
		inRequest.Now.Data.Do("INSERT OR REPLACE INTO identities (hash, player) VALUES (?,?)", Blob{hash},
		                      inRequest.Player);
	}
	return "{}";
}

template <const char* Key>
std::string LoginWith(const CallRequest& inRequest)
{
	return Login(inRequest, Key);
}

template <const char* Key>
std::string LinkWith(const CallRequest& inRequest)
{
	return Link(inRequest, Key);
}

// There is neither a social network nor a way to send mail.
std::string RefuseForGood(const CallRequest&)
{
	throw CallError(ErrorCode::NotConfigured, "this backend has no such service");
}

constexpr char CUSTOM_ID[] = "CustomId";
constexpr char ANDROID_ID[] = "AndroidDeviceId";
constexpr char IOS_ID[] = "DeviceId";

constexpr Call LOGIN_CALLS[] = {
    {"LoginWithCustomID", CallFor::Anybody, LoginWith<CUSTOM_ID>},
    {"LoginWithAndroidDeviceID", CallFor::Anybody, LoginWith<ANDROID_ID>},
    {"LoginWithIOSDeviceID", CallFor::Anybody, LoginWith<IOS_ID>},
    {"LinkCustomID", CallFor::Player, LinkWith<CUSTOM_ID>},
    {"LinkAndroidDeviceID", CallFor::Player, LinkWith<ANDROID_ID>},
    {"LinkIOSDeviceID", CallFor::Player, LinkWith<IOS_ID>},
    {"LoginWithFacebook", CallFor::Anybody, RefuseForGood},
    {"LinkFacebookAccount", CallFor::Anybody, RefuseForGood},
    {"UnlinkFacebookAccount", CallFor::Anybody, RefuseForGood},
    {"GetPlayFabIDsFromFacebookIDs", CallFor::Anybody, RefuseForGood},
    {"RegisterPlayFabUser", CallFor::Anybody, RefuseForGood},
    {"SendAccountRecoveryEmail", CallFor::Anybody, RefuseForGood},
};

} // namespace

std::span<const Call> LoginCalls()
{
	return LOGIN_CALLS;
}

} // namespace service
