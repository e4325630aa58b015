/*
 * Defines the plain value types that client and backend exchange. They have no common base class;
 * what they share is a Members function, so generic code has to know the record's type at compile
 * time. Flags and numbers have defaults, so a new record holds no undefined values. Records nest:
 * logins and GetPlayerCombinedInfo both embed CombinedInfoParameters in the request and
 * CombinedInfo in the result, so a change to either affects both paths. BackendError describes a
 * request that failed, while ScriptError describes a function that failed within a request that
 * succeeded.
 */
#pragma once

#include "game/backend/protocol/DataRecords.h"

// Requests and results of the backend's API. Each is a JSON object whose members are named like the fields. Unset
// optional values are left out.

// Why a request failed.
struct BackendError
{
	// The codes that the client distinguishes. Others stay plain numbers.
	enum Codes
	{
		// Also the value of a new BackendError, since Code starts at 0.
		BadResponse = 0, // not readable by this client
		NoResponse = 1,
		BadRequest = 2,
		// Not among the codes of IsRefusal, so callers have to handle it separately from a refused
		// request.
		NotLoggedIn = 3,
		NotFound = 5,
		NotEnoughMoney = 6,
		InvalidTitleId = 1004,
		LinkedAccountAlreadyClaimed = 1012,
		UsernameNotAvailable = 1009,
		NameNotAvailable = 1058,
		ProfaneDisplayName = 1234,
		APIRequestsDisabledForTitle = 1295,
		TitleDeleted = 1347
	};

	// A plain int and not the enum, so that codes without an enumerator survive unchanged.
	int Code = 0;
	std::string Name; // of the code
	std::string Message;
	int Status = 0; // HTTP status; 0 without a response. Not serialized

	// The backend works, but refuses this request.
	bool IsRefusal() const { return Code == BadRequest || Code == NotFound || Code == NotEnoughMoney; }

	std::string GenerateErrorReport() const;
	std::string ToText() const;

	void Members(JsonMembers& ioMembers);
};

// Stands in where an operation has no parameters or no result. Its empty Members lets generic code
// treat it like any other record.
struct NoRecord
{
	void Members(JsonMembers&) {}
};

// --- Player data ---

// What a login or `GetPlayerCombinedInfo` returns. An empty list of keys means all.
struct CombinedInfoParameters
{
	// All parts are off by default, so a request gets only what it asks for.
	bool GetUserAccountInfo = false;
	bool GetUserInventory = false;
	bool GetUserVirtualCurrency = false;
	bool GetUserData = false;
	std::vector<std::string> UserDataKeys;
	bool GetUserReadOnlyData = false;
	std::vector<std::string> UserReadOnlyDataKeys;
	bool GetTitleData = false;
	std::vector<std::string> TitleDataKeys;
	bool GetPlayerProfile = false;
	bool GetPlayerStatistics = false;

	void Members(JsonMembers& ioMembers);
};

struct CombinedInfo
{
	// Unset if the account was not included. The lists and maps below can't show this difference:
	// empty may mean either not requested or nothing there.
	std::optional<UserAccountInfo> AccountInfo;
	std::vector<ItemInstance> UserInventory;
	// Amounts by currency, in 64 bits like PurchaseRequest::Price.
	OrderedMap<std::int64_t> UserVirtualCurrency;
	OrderedMap<UserDataRecord> UserData;
	OrderedMap<UserDataRecord> UserReadOnlyData;
	OrderedMap<std::string> TitleData;
	// The word struct is needed because the member has the same name as its type; without it the
	// name would change its meaning within the class.
	std::optional<struct PlayerProfile> PlayerProfile;
	std::vector<StatisticValue> PlayerStatistics;

	void Members(JsonMembers& ioMembers);
};

// --- Login ---

// A device has one of three IDs; each login operation reads its own.
struct DeviceLoginRequest
{
	std::string CustomId;
	std::string AndroidDeviceId;
	std::string DeviceId;
	bool CreateAccount = false;
	CombinedInfoParameters InfoRequestParameters;

	void Members(JsonMembers& ioMembers);
};

struct FacebookLoginRequest
{
	std::string AccessToken;
	bool CreateAccount = false;
	CombinedInfoParameters InfoRequestParameters;

	void Members(JsonMembers& ioMembers);
};

struct LoginResult
{
	std::string PlayFabId;
	std::string SessionTicket;
	bool NewlyCreated = false;
	std::string LastLoginTime; // of this login
	CombinedInfo InfoResultPayload;

	void Members(JsonMembers& ioMembers);
};

// Carries the same three IDs as DeviceLoginRequest, one for each of the link operations.
struct LinkDeviceRequest
{
	std::string CustomId;
	std::string AndroidDeviceId;
	std::string DeviceId;
	bool ForceLink = false;

	void Members(JsonMembers& ioMembers);
};

struct LinkFacebookRequest
{
	std::string AccessToken;
	bool ForceLink = false;

	void Members(JsonMembers& ioMembers);
};

struct FacebookIdsRequest
{
	std::vector<std::string> FacebookIDs;

	void Members(JsonMembers& ioMembers);
};

struct FacebookIdPair
{
	std::string FacebookId;
	std::string PlayFabId;

	void Members(JsonMembers& ioMembers);
};

// A list of pairs, so each entry names the Facebook ID it belongs to and callers needn't rely on
// the order of the request.
struct FacebookIdsResult
{
	std::vector<FacebookIdPair> Data;

	void Members(JsonMembers& ioMembers);
};

struct RegisterUserRequest
{
	std::string TitleId;
	std::string Email;
	std::string Password;
	bool RequireBothUsernameAndEmail = false;

	void Members(JsonMembers& ioMembers);
};

struct RecoveryEmailRequest
{
	std::string TitleId;
	std::string Email;

	void Members(JsonMembers& ioMembers);
};

struct RegisterUserResult
{
	std::string PlayFabId;
	std::string SessionTicket;

	void Members(JsonMembers& ioMembers);
};

// --- Title ---

struct KeysRequest
{
	std::vector<std::string> Keys; // empty: all

	void Members(JsonMembers& ioMembers);
};

struct TitleDataResult
{
	OrderedMap<std::string> Data;

	void Members(JsonMembers& ioMembers);
};

// Declared in advance as a global struct by ProfileStatistics.h, so moving it into a namespace or
// renaming it has to be done there too.
struct UserDataResult
{
	OrderedMap<UserDataRecord> Data;

	void Members(JsonMembers& ioMembers);
};

struct CatalogRequest
{
	std::string CatalogVersion;

	void Members(JsonMembers& ioMembers);
};

struct CatalogResult
{
	std::vector<CatalogItem> Catalog;

	void Members(JsonMembers& ioMembers);
};

struct StoreRequest
{
	std::string CatalogVersion;
	std::string StoreId;

	void Members(JsonMembers& ioMembers);
};

struct StoreResult
{
	std::vector<StoreItem> Store;

	void Members(JsonMembers& ioMembers);
};

struct NewsRequest
{
	// Applies when the caller sets no count.
	int Count = 25;

	void Members(JsonMembers& ioMembers);
};

struct NewsResult
{
	std::vector<TitleNewsItem> News;

	void Members(JsonMembers& ioMembers);
};

struct TimeResult
{
	// Travels as text; the reader has to parse it.
	std::string Time;

	void Members(JsonMembers& ioMembers);
};

struct ContentUrlRequest
{
	std::string Key;
	bool ThruCDN = false;

	void Members(JsonMembers& ioMembers);
};

struct ContentUrlResult
{
	std::string URL;

	void Members(JsonMembers& ioMembers);
};

// --- The player's account ---

struct CombinedInfoRequest
{
	CombinedInfoParameters InfoRequestParameters;

	void Members(JsonMembers& ioMembers);
};

struct CombinedInfoResult
{
	CombinedInfo InfoResultPayload;

	void Members(JsonMembers& ioMembers);
};

struct UpdateUserDataRequest
{
	// Values are strings, so structured data has to be turned into JSON text first.
	// ProfileStatistics parses such text again when it reads its record.
	OrderedMap<std::string> Data;
	std::string Permission;

	void Members(JsonMembers& ioMembers);
};

// Request and result.
struct DisplayNameRecord
{
	std::string DisplayName;

	void Members(JsonMembers& ioMembers);
};

struct AvatarRequest
{
	std::string ImageUrl;

	void Members(JsonMembers& ioMembers);
};

struct PurchaseRequest
{
	std::string CatalogVersion;
	std::string StoreId;
	std::string ItemId;
	std::string VirtualCurrency;
	std::int64_t Price = 0;

	void Members(JsonMembers& ioMembers);
};

struct PlayerEventRequest
{
	std::string EventName;
	// Free JSON, so events can differ in their contents without new record types.
	Json Body;

	void Members(JsonMembers& ioMembers);
};

// --- Cloud functions ---

struct CloudScriptRequest
{
	std::string FunctionName;
	Json FunctionParameter;
	bool GeneratePlayStreamEvent = false;

	void Members(JsonMembers& ioMembers);
};

struct ScriptError
{
	std::string Error;
	std::string Message;
	std::string StackTrace;

	void Members(JsonMembers& ioMembers);
};

// A successful request doesn't mean that the function succeeded: look at Error before using
// FunctionResult.
struct CloudScriptResult
{
	std::string FunctionName;
	Json FunctionResult;
	std::optional<ScriptError> Error; // the function itself failed

	void Members(JsonMembers& ioMembers);
};
