#pragma once

#include "game/backend/services/CommunityRecords.h"

#include <functional>
#include <memory>

// The way to the backend, where accounts, goods and friends are kept: a typed method for every operation. Exactly one
// of the two callbacks runs for a request, within 15 s, on the main thread and never inside the call; answers come in
// any order. Either callback may be missing. Without a backend every request fails, and the game lives on its own data.
class BackendService
{
public:
	template <class Result>
	using OnResult = std::function<void(const Result&)>;
	using OnError = std::function<void(const BackendError&)>;

	// How a request gets in line: reads run side by side, writes one after the other in the order of their calls, since
	// nobody waits for their answers.
	enum class Order
	{
		Read,
		Write
	};

	virtual ~BackendService() = default;

	static BackendService& Current();
	// None takes the present one away.
	static void SetCurrent(std::unique_ptr<BackendService> inService);

	// "https://host", without a slash at the end; empty without a backend.
	virtual const std::string& Address() const;
	const std::string& TitleId() const { return m_TitleId; }
	void SetTitleId(std::string inTitleId) { m_TitleId = std::move(inTitleId); }
	// Of the player who is logged in; never to be logged.
	const std::string& SessionTicket() const { return m_SessionTicket; }
	bool IsClientLoggedIn() const { return !m_SessionTicket.empty(); }

	// How many writes were ever sent, and how many of them wait for their answer: whatever is read meanwhile may not
	// know of them yet.
	int SentWrites() const { return m_SentWrites; }
	int OpenWrites() const { return *m_OpenWrites; }

	// --- Login ---
	void LoginWithCustomID(const DeviceLoginRequest& inRequest, OnResult<LoginResult> inOnResult, OnError inOnError);
	void LoginWithAndroidDeviceID(const DeviceLoginRequest& inRequest, OnResult<LoginResult> inOnResult,
	                              OnError inOnError);
	void LoginWithIOSDeviceID(const DeviceLoginRequest& inRequest, OnResult<LoginResult> inOnResult, OnError inOnError);
	void LoginWithFacebook(const FacebookLoginRequest& inRequest, OnResult<LoginResult> inOnResult, OnError inOnError);
	void LinkCustomID(const LinkDeviceRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError);
	void LinkAndroidDeviceID(const LinkDeviceRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError);
	void LinkIOSDeviceID(const LinkDeviceRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError);
	void LinkFacebookAccount(const LinkFacebookRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError);
	void UnlinkFacebookAccount(OnResult<NoRecord> inOnResult, OnError inOnError);
	void GetPlayFabIDsFromFacebookIDs(const FacebookIdsRequest& inRequest, OnResult<FacebookIdsResult> inOnResult,
	                                  OnError inOnError);
	void RegisterPlayFabUser(const RegisterUserRequest& inRequest, OnResult<RegisterUserResult> inOnResult,
	                         OnError inOnError);
	void SendAccountRecoveryEmail(const RecoveryEmailRequest& inRequest, OnResult<NoRecord> inOnResult,
	                              OnError inOnError);

	// --- What all players share ---
	void GetTitleData(const KeysRequest& inRequest, OnResult<TitleDataResult> inOnResult, OnError inOnError);
	void GetCatalogItems(const CatalogRequest& inRequest, OnResult<CatalogResult> inOnResult, OnError inOnError);
	void GetStoreItems(const StoreRequest& inRequest, OnResult<StoreResult> inOnResult, OnError inOnError);
	void GetTitleNews(const NewsRequest& inRequest, OnResult<NewsResult> inOnResult, OnError inOnError);
	void GetTime(OnResult<TimeResult> inOnResult, OnError inOnError);
	void GetContentDownloadUrl(const ContentUrlRequest& inRequest, OnResult<ContentUrlResult> inOnResult,
	                           OnError inOnError);

	// --- The player's own account ---
	void GetPlayerCombinedInfo(const CombinedInfoRequest& inRequest, OnResult<CombinedInfoResult> inOnResult,
	                           OnError inOnError);
	void GetUserData(const KeysRequest& inRequest, OnResult<UserDataResult> inOnResult, OnError inOnError);
	void UpdateUserData(const UpdateUserDataRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError);
	void UpdateUserTitleDisplayName(const DisplayNameRecord& inRequest, OnResult<DisplayNameRecord> inOnResult,
	                                OnError inOnError);
	void UpdateAvatarUrl(const AvatarRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError);
	void PurchaseItem(const PurchaseRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError);
	void WritePlayerEvent(const PlayerEventRequest& inRequest, OnResult<NoRecord> inOnResult, OnError inOnError);

	// --- Other players ---
	void GetPlayerProfile(const PlayerRequest& inRequest, OnResult<ProfileResult> inOnResult, OnError inOnError);
	void GetFriendsList(OnResult<FriendsResult> inOnResult, OnError inOnError);
	void GetLeaderboard(const LeaderboardRequest& inRequest, OnResult<LeaderboardResult> inOnResult, OnError inOnError);
	void GetLeaderboardAroundPlayer(const LeaderboardRequest& inRequest, OnResult<LeaderboardResult> inOnResult,
	                                OnError inOnError);
	void GetFriendLeaderboard(const LeaderboardRequest& inRequest, OnResult<LeaderboardResult> inOnResult,
	                          OnError inOnError);
	void GetPlayerStatisticVersions(const StatisticRequest& inRequest, OnResult<StatisticVersionsResult> inOnResult,
	                                OnError inOnError);
	void GetSharedGroupData(const SharedGroupRequest& inRequest, OnResult<SharedGroupResult> inOnResult,
	                        OnError inOnError);
	void UpdateSharedGroupData(const UpdateSharedGroupRequest& inRequest, OnResult<NoRecord> inOnResult,
	                           OnError inOnError);

	// --- Matches ---
	void Matchmake(const MatchmakeRequest& inRequest, OnResult<MatchmakeResult> inOnResult, OnError inOnError);
	void GetCurrentGames(const CurrentGamesRequest& inRequest, OnResult<CurrentGamesResult> inOnResult,
	                     OnError inOnError);

	// Runs one of the backend's own functions.
	void ExecuteCloudScript(const CloudScriptRequest& inRequest, OnResult<CloudScriptResult> inOnResult,
	                        OnError inOnError);

protected:
	using OnAnswer = std::function<void(const Json&)>;

	// Sends the record; the answer is the result's, or an error.
	virtual void Send(const std::string& inOperation, Order inOrder, const std::string& inBody, OnAnswer inOnAnswer,
	                  OnError inOnError) = 0;

private:
	template <class Request, class Result>
	void Call(const char* inOperation, Order inOrder, const Request& inRequest, OnResult<Result> inOnResult,
	          OnError inOnError);
	template <class Request>
	void LogIn(const char* inOperation, const Request& inRequest, OnResult<LoginResult> inOnResult, OnError inOnError);

	std::string m_TitleId;
	std::string m_SessionTicket;
	int m_SentWrites = 0;
	std::shared_ptr<int> m_OpenWrites = std::make_shared<int>(0); // answers may outlive the service
};
