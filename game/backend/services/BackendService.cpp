#include "game/backend/services/BackendService.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "game/core/data/JsonRecord.h"

namespace
{

// Runs the answers of the missing backend, which must not come inside the requests.
class MissingBackend final : public engine::Component
{
public:
	engine::Task Refuse(BackendService::OnError inOnError)
	{
		co_await engine::NextFrame();
		inOnError({.Code = BackendError::NoAnswer, .Name = "NoAnswer", .Message = "There is no backend"});
		Holder().Destroy();
	}
};
const engine::Registration<MissingBackend> MISSING_BACKEND("MissingBackend");

class NoService final : public BackendService
{
private:
	void Send(const std::string&, Order, const std::string&, OnAnswer, OnError inOnError) override
	{
		engine::SceneObject& request = engine::SceneObject::Create("BackendRequest");
		request.SurviveSceneLoads();
		auto& backend = request.AddComponent<MissingBackend>();
		backend.StartTask(backend.Refuse(std::move(inOnError)));
	}
};

std::unique_ptr<BackendService>& PresentService()
{
	static std::unique_ptr<BackendService> service = std::make_unique<NoService>();
	return service;
}

} // namespace

BackendService& BackendService::Current()
{
	return *PresentService();
}

void BackendService::SetCurrent(std::unique_ptr<BackendService> inService)
{
	PresentService() = inService != nullptr ? std::move(inService) : std::make_unique<NoService>();
}

const std::string& BackendService::Address() const
{
	static const std::string NOWHERE;
	return NOWHERE;
}

template <class Request, class Result>
void BackendService::Call(const char* inOperation, Order inOrder, const Request& inRequest, OnResult<Result> inOnResult,
                          OnError inOnError)
{
	if (!inOnError)
	{
		inOnError = [](const BackendError&) {};
	}
	std::shared_ptr<int> openWrites;
	if (inOrder == Order::Write)
	{
		openWrites = m_OpenWrites;
		++*openWrites;
		++m_SentWrites;
	}
	// Before its callback runs.
	const auto end = [openWrites] {
		if (openWrites != nullptr)
		{
			--*openWrites;
		}
	};
	const auto read = [operation = std::string(inOperation), onResult = std::move(inOnResult), inOnError,
	                   end](const Json& inAnswer) {
		end();
		Result result;
		try
		{
			JsonRecord::Read(inAnswer, result);
		}
		catch (const JsonError& error)
		{
			inOnError(
			    {.Code = BackendError::BadAnswer, .Name = "BadAnswer", .Message = operation + ": " + error.what()});
			return;
		}
		if (onResult)
		{
			onResult(result);
		}
	};
	const auto fail = [inOnError, end](const BackendError& inError) {
		end();
		inOnError(inError);
	};
	Send(inOperation, inOrder, JsonRecord::ToText(inRequest), read, fail);
}

template <class Request>
void BackendService::LogIn(const char* inOperation, const Request& inRequest, OnResult<LoginResult> inOnResult,
                           OnError inOnError)
{
	const auto remember = [this, onResult = std::move(inOnResult)](const LoginResult& inResult) {
		m_SessionTicket = inResult.SessionTicket;
		if (onResult)
		{
			onResult(inResult);
		}
	};
	Call<Request, LoginResult>(inOperation, Order::Write, inRequest, remember, std::move(inOnError));
}

// --- The operations ---

void BackendService::LoginWithCustomID(const DeviceLoginRequest& inRequest, OnResult<LoginResult> inOnResult,
                                       OnError inOnError)
{
	LogIn("LoginWithCustomID", inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::LoginWithAndroidDeviceID(const DeviceLoginRequest& inRequest, OnResult<LoginResult> inOnResult,
                                              OnError inOnError)
{
	LogIn("LoginWithAndroidDeviceID", inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::LoginWithIOSDeviceID(const DeviceLoginRequest& inRequest, OnResult<LoginResult> inOnResult,
                                          OnError inOnError)
{
	LogIn("LoginWithIOSDeviceID", inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::LoginWithFacebook(const FacebookLoginRequest& inRequest, OnResult<LoginResult> inOnResult,
                                       OnError inOnError)
{
	LogIn("LoginWithFacebook", inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::LinkCustomID(const LinkDeviceRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError)
{
	Call("LinkCustomID", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::LinkAndroidDeviceID(const LinkDeviceRequest& inRequest, OnResult<NoRecord> inOnResult,
                                         OnError inOnError)
{
	Call("LinkAndroidDeviceID", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::LinkIOSDeviceID(const LinkDeviceRequest& inRequest, OnResult<NoRecord> inOnResult,
                                     OnError inOnError)
{
	Call("LinkIOSDeviceID", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::LinkFacebookAccount(const LinkFacebookRequest& inRequest, OnResult<NoRecord> inOnResult,
                                         OnError inOnError)
{
	Call("LinkFacebookAccount", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::UnlinkFacebookAccount(OnResult<NoRecord> inOnResult, OnError inOnError)
{
	Call("UnlinkFacebookAccount", Order::Write, NoRecord(), std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetPlayFabIDsFromFacebookIDs(const FacebookIdsRequest& inRequest,
                                                  OnResult<FacebookIdsResult> inOnResult, OnError inOnError)
{
	Call("GetPlayFabIDsFromFacebookIDs", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::RegisterPlayFabUser(const RegisterUserRequest& inRequest, OnResult<RegisterUserResult> inOnResult,
                                         OnError inOnError)
{
	Call("RegisterPlayFabUser", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::SendAccountRecoveryEmail(const RecoveryEmailRequest& inRequest, OnResult<NoRecord> inOnResult,
                                              OnError inOnError)
{
	Call("SendAccountRecoveryEmail", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetTitleData(const KeysRequest& inRequest, OnResult<TitleDataResult> inOnResult, OnError inOnError)
{
	Call("GetTitleData", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetCatalogItems(const CatalogRequest& inRequest, OnResult<CatalogResult> inOnResult,
                                     OnError inOnError)
{
	Call("GetCatalogItems", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetStoreItems(const StoreRequest& inRequest, OnResult<StoreResult> inOnResult, OnError inOnError)
{
	Call("GetStoreItems", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetTitleNews(const NewsRequest& inRequest, OnResult<NewsResult> inOnResult, OnError inOnError)
{
	Call("GetTitleNews", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetTime(OnResult<TimeResult> inOnResult, OnError inOnError)
{
	Call("GetTime", Order::Read, NoRecord(), std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetContentDownloadUrl(const ContentUrlRequest& inRequest, OnResult<ContentUrlResult> inOnResult,
                                           OnError inOnError)
{
	Call("GetContentDownloadUrl", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetPlayerCombinedInfo(const CombinedInfoRequest& inRequest,
                                           OnResult<CombinedInfoResult> inOnResult, OnError inOnError)
{
	Call("GetPlayerCombinedInfo", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetUserData(const KeysRequest& inRequest, OnResult<UserDataResult> inOnResult, OnError inOnError)
{
	Call("GetUserData", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::UpdateUserData(const UpdateUserDataRequest& inRequest, OnResult<NoRecord> inOnResult,
                                    OnError inOnError)
{
	Call("UpdateUserData", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::UpdateUserTitleDisplayName(const DisplayNameRecord& inRequest,
                                                OnResult<DisplayNameRecord> inOnResult, OnError inOnError)
{
	Call("UpdateUserTitleDisplayName", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::UpdateAvatarUrl(const AvatarRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError)
{
	Call("UpdateAvatarUrl", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::PurchaseItem(const PurchaseRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError)
{
	Call("PurchaseItem", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::WritePlayerEvent(const PlayerEventRequest& inRequest, OnResult<NoRecord> inOnResult,
                                      OnError inOnError)
{
	Call("WritePlayerEvent", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetPlayerProfile(const PlayerRequest& inRequest, OnResult<ProfileResult> inOnResult,
                                      OnError inOnError)
{
	Call("GetPlayerProfile", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetFriendsList(OnResult<FriendsResult> inOnResult, OnError inOnError)
{
	Call("GetFriendsList", Order::Read, NoRecord(), std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetLeaderboard(const LeaderboardRequest& inRequest, OnResult<LeaderboardResult> inOnResult,
                                    OnError inOnError)
{
	Call("GetLeaderboard", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetLeaderboardAroundPlayer(const LeaderboardRequest& inRequest,
                                                OnResult<LeaderboardResult> inOnResult, OnError inOnError)
{
	Call("GetLeaderboardAroundPlayer", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetFriendLeaderboard(const LeaderboardRequest& inRequest, OnResult<LeaderboardResult> inOnResult,
                                          OnError inOnError)
{
	Call("GetFriendLeaderboard", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetPlayerStatisticVersions(const StatisticRequest& inRequest,
                                                OnResult<StatisticVersionsResult> inOnResult, OnError inOnError)
{
	Call("GetPlayerStatisticVersions", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetSharedGroupData(const SharedGroupRequest& inRequest, OnResult<SharedGroupResult> inOnResult,
                                        OnError inOnError)
{
	Call("GetSharedGroupData", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::UpdateSharedGroupData(const UpdateSharedGroupRequest& inRequest, OnResult<NoRecord> inOnResult,
                                           OnError inOnError)
{
	Call("UpdateSharedGroupData", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::Matchmake(const MatchmakeRequest& inRequest, OnResult<MatchmakeResult> inOnResult,
                               OnError inOnError)
{
	Call("Matchmake", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::GetCurrentGames(const CurrentGamesRequest& inRequest, OnResult<CurrentGamesResult> inOnResult,
                                     OnError inOnError)
{
	Call("GetCurrentGames", Order::Read, inRequest, std::move(inOnResult), std::move(inOnError));
}

void BackendService::ExecuteCloudScript(const CloudScriptRequest& inRequest, OnResult<CloudScriptResult> inOnResult,
                                        OnError inOnError)
{
	Call("ExecuteCloudScript", Order::Write, inRequest, std::move(inOnResult), std::move(inOnError));
}
