#include "game/backend/social/PlayerFriends.h"

#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/AccountRules.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/LoadReport.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/data/ListExtension.h"
#include "game/core/messages/Messenger.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>
#include <iterator>

using engine::Preferences;

namespace
{

constexpr const char* PRESENCE = "LastOnlineMMDDHHSS";
constexpr const char* INVITATIONS = "Invitations";
constexpr const char* LAST_INVITATION = "LastInvitation";
// Seconds for which a heartbeat or an invitation is valid.
constexpr std::int64_t SECONDS_FRESH = 119;
constexpr const char* LIST_IS_FULL = "Friends_Request_Full";

bool IsFresh(int inIntDate)
{
	return PfGameData::ServerTime && PfGameData::ServerTime->SecondsSince(inIntDate) <= SECONDS_FRESH;
}

void RunSocialFunction(const char* inName, Json inParameter,
                       BackendService::OnResult<CloudScriptResult> inOnResult = {},
                       BackendService::OnError inOnError = {})
{
	const CloudScriptRequest request{inName, std::move(inParameter), true};
	BackendService::Current().ExecuteCloudScript(request, std::move(inOnResult), std::move(inOnError));
}

Json NameFriend(const std::string& inId, const std::string& inName)
{
	return Json::Object{{"FriendId", inId}, {"FriendName", inName}};
}

int ResultOf(const CloudScriptResult& inResult)
{
	ResultCatch result{.Result = -1};
	if (!inResult.Error && !inResult.FunctionResult.IsNull())
	{
		JsonRecord::Read(inResult.FunctionResult, result);
	}
	return result.Result;
}

void RefreshFriends(const CloudScriptResult&)
{
	PlayerFriends::GetFriendsList(false);
}

} // namespace

// --- Records ---

int FriendItemInfo::CompareTo(const FriendItemInfo* inOther) const
{
	if (inOther == nullptr)
	{
		return 1;
	}
	return IsOnline != inOther->IsOnline ? (IsOnline ? -1 : 1) : PlayerName.compare(inOther->PlayerName);
}

bool FriendItemInfo::operator==(const FriendItemInfo& inOther) const
{
	return PlayerName == inOther.PlayerName && AvatarIndex == inOther.AvatarIndex && IsOnline == inOther.IsOnline;
}

int FriendRequestInfo::CompareTo(const FriendRequestInfo* inOther) const
{
	return inOther != nullptr ? PlayerName.compare(inOther->PlayerName) : 1;
}

void InvitationRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("GameId", GameId);
	ioMembers("Time", Time);
	ioMembers("UserName", UserName);
}

// --- Online status ---

void PlayerFriends::SendIsConnected()
{
	if (BackendService::Current().IsClientLoggedIn())
	{
		const CloudScriptRequest request{"SaveLastOnline", {}};
		BackendService::Current().ExecuteCloudScript(request, {}, {});
	}
}

void PlayerFriends::GetOnlineFriends(bool inIsSendingBroadcast)
{
	if (!BackendService::Current().IsClientLoggedIn() || !PfGameData::ServerTime)
	{
		return;
	}
	BackendService::Current().GetFriendLeaderboard(
	    {.StatisticName = PRESENCE, .StartPosition = 0, .MaxResultsCount = AccountRules::MAX_FRIENDS, .Version = {}},
	    [inIsSendingBroadcast](const LeaderboardResult& inResult) {
		    std::vector<std::string> online;
		    for (const LeaderboardEntry& entry : inResult.Leaderboard)
		    {
			    if (IsFresh(entry.StatValue))
			    {
				    online.push_back(entry.DisplayName);
			    }
		    }
		    bool isChanged = false;
		    std::vector<FriendItemInfo>& friends = WritableAccount::Player.FriendsList;
		    for (FriendItemInfo& one : friends)
		    {
			    const bool wasOnline = std::exchange(
			        one.IsOnline, std::find(online.begin(), online.end(), one.PlayerName) != online.end());
			    isChanged = isChanged || wasOnline != one.IsOnline;
		    }
		    std::stable_sort(friends.begin(), friends.end(), [](const FriendItemInfo& inA, const FriendItemInfo& inB) {
			    return inA.CompareTo(&inB) < 0;
		    });
		    if (inIsSendingBroadcast || isChanged)
		    {
			    Messenger<>::Broadcast(Messages::FriendsListRefreshed);
		    }
	    },
	    PfBridge::PollErrorCallback);
}

void PlayerFriends::GetFriendsList(bool inIsForced)
{
	const LoadReport report(GlobalStrings::OnFriendsReceived);
	BackendService::Current().GetFriendsList(
	    [report, inIsForced](const FriendsResult& inResult) {
		    std::vector<FriendItemInfo> friends;
		    for (const FriendInfo& one : inResult.Friends)
		    {
			    const auto rank = std::find_if(
			        one.Profile.Statistics.rbegin(), one.Profile.Statistics.rend(),
			        [](const ProfileStatistic& inStatistic) { return inStatistic.Name == GlobalStrings::RankPoints; });
			    friends.push_back({.PlayerName = one.Profile.DisplayName,
			                       .AvatarIndex = PfPlayerData::AvatarOf(one.Profile),
			                       .PlayFabId = one.FriendPlayFabId,
			                       .IsOnline = false,
			                       .RankId = rank != one.Profile.Statistics.rend() ? rank->Value : 0});
		    }
		    const bool isChanged = !ListExtension::CompareLists(friends, PfPlayerData::FriendsList);
		    if (isChanged)
		    {
			    WritableAccount::Player.FriendsList = std::move(friends);
		    }
		    if (inIsForced || isChanged)
		    {
			    GetOnlineFriends(true);
		    }
		    report.Received();
	    },
	    [report](const BackendError& inError) {
		    PfBridge::PollErrorCallback(inError);
		    report.Failed();
	    });
}

// --- Requests ---

void PlayerFriends::SendFriendRequest(const std::string& inUserName)
{
	engine::Log::Warning("FeiendRequest " + inUserName);
	const auto tell = [](const char* inKey) {
		Messenger<std::string>::Broadcast(Messages::SearchFriendResult,
		                                  TextLocalization::TextBase::GetRaw(inKey).value_or(""));
	};
	const auto answer = [tell](const CloudScriptResult& inResult) {
		constexpr const char* KEYS[] = {GlobalStrings::StrFriendsRequestSend,
		                                GlobalStrings::StrFriendsRequestAlreadySent,
		                                GlobalStrings::StrFriendsRequestIsFriend, LIST_IS_FULL};
		const int result = ResultOf(inResult);
		const bool isKnown = result >= 0 && result < static_cast<int>(std::size(KEYS));
		if (isKnown || inResult.Error)
		{
			tell(isKnown ? KEYS[result] : GlobalStrings::StrFriendsRequestError);
		}
	};
	RunSocialFunction(
	    "AddFriendRequest",
	    Json::Object{{"UserName", PfPlayerData::AccountInfo.TitleInfo.DisplayName}, {"FriendName", inUserName}}, answer,
	    [tell](const BackendError&) { tell(GlobalStrings::StrFriendsRequestError); });
}

void PlayerFriends::GetFriendRequests()
{
	if (!BackendService::Current().IsClientLoggedIn())
	{
		return;
	}
	BackendService::Current().GetSharedGroupData(
	    {.SharedGroupId = PfPlayerData::LowUserName + "FriendRequests"},
	    [](const SharedGroupResult& inResult) {
		    std::vector<FriendRequestInfo> requests;
		    for (const auto& [key, record] : inResult.Data)
		    {
			    if (key != INVITATIONS)
			    {
				    requests.push_back({key, record.Value});
			    }
		    }
		    if (!ListExtension::CompareLists(requests, PfPlayerData::FriendRequestList))
		    {
			    WritableAccount::Player.FriendRequestList = std::move(requests);
			    Messenger<>::Broadcast(Messages::RequestFriendsRefresh);
		    }
		    if (const UserDataRecord* invitation = inResult.Data.Find(INVITATIONS))
		    {
			    ProcessInvitationRequest(JsonRecord::Parse<InvitationRequest>(invitation->Value));
		    }
	    },
	    {});
}

void PlayerFriends::AcceptFriendRequest(const FriendRequestInfo& inFriend)
{
	const Json parameter = NameFriend(inFriend.PlayFabId, inFriend.PlayerName);
	std::erase(WritableAccount::Player.FriendRequestList, FriendRequestInfo(inFriend));
	Messenger<>::Broadcast(Messages::RequestFriendsRefresh);
	RunSocialFunction("AcceptFriendRequest", parameter, [](const CloudScriptResult& inResult) {
		constexpr int FULL = 3;
		if (ResultOf(inResult) == FULL)
		{
			PfBridge::ShowRefusal(LIST_IS_FULL);
			GetFriendRequests(); // the request is still open
		}
		RefreshFriends(inResult);
	});
}

void PlayerFriends::CancelFriendRequest(const FriendRequestInfo& inFriend)
{
	const Json parameter = NameFriend(inFriend.PlayFabId, inFriend.PlayerName);
	std::erase(WritableAccount::Player.FriendRequestList, FriendRequestInfo(inFriend));
	Messenger<>::Broadcast(Messages::RequestFriendsRefresh);
	RunSocialFunction("CancelFriendRequest", parameter);
}

void PlayerFriends::RemoveFriendFromList(const FriendItemInfo& inFriend)
{
	const Json parameter = NameFriend(inFriend.PlayFabId, inFriend.PlayerName);
	std::vector<FriendItemInfo>& friends = WritableAccount::Player.FriendsList;
	const auto found = std::find(friends.begin(), friends.end(), inFriend);
	if (found != friends.end())
	{
		friends.erase(found);
	}
	Messenger<>::Broadcast(Messages::FriendsListRefreshed);
	RunSocialFunction("RemoveFriend", parameter, RefreshFriends);
}

// --- Invitations ---

void PlayerFriends::SendPlayInvitation(const std::string& inFriendName, const std::string& inGameId)
{
	RunSocialFunction("SendPlayInvitation", Json::Object{{"UserName", inFriendName}, {"GameId", inGameId}});
}

void PlayerFriends::ProcessInvitationRequest(const InvitationRequest& inRequest)
{
	if (IsFresh(inRequest.Time) && Preferences::Number(LAST_INVITATION) != inRequest.Time)
	{
		Preferences::SetNumber(LAST_INVITATION, inRequest.Time);
		OnInvitation(inRequest);
	}
}
