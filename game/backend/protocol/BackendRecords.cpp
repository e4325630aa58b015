/*
 * Tells the serializer which fields of each record travel as JSON, and formats errors as text.
 * Each Members function passes its fields one by one, with their JSON names, to the JsonMembers
 * object it is given; it holds no logic of its own. A field that is not listed stays out of the
 * JSON, so a new field needs a line here as well as its declaration. The quoted names are the
 * protocol shared by client and backend: changing one changes the format, whereas renaming only
 * the C++ field does not.
 */
#include "game/backend/protocol/BackendRecords.h"

#include "game/core/data/JsonRecord.h"

// Code 5 with the name "NotFound" and the message "No such item" gives "NotFound (5): No such
// item".
std::string BackendError::GenerateErrorReport() const
{
	return Name + " (" + std::to_string(Code) + "): " + Message;
}

// Extends the report with the HTTP status, as in "NotFound (5): No such item, status 404". Status
// 0 at the end means that no response came.
std::string BackendError::ToText() const
{
	return GenerateErrorReport() + ", status " + std::to_string(Status);
}

// Status is left out because it belongs to the HTTP response and not to its body.
void BackendError::Members(JsonMembers& ioMembers)
{
	ioMembers("Code", Code);
	ioMembers("Name", Name);
	ioMembers("Message", Message);
}

// Each flag asks for one part of CombinedInfo. The three lists of keys narrow down the parts that
// consist of named entries.
void CombinedInfoParameters::Members(JsonMembers& ioMembers)
{
	ioMembers("GetUserAccountInfo", GetUserAccountInfo);
	ioMembers("GetUserInventory", GetUserInventory);
	ioMembers("GetUserVirtualCurrency", GetUserVirtualCurrency);
	ioMembers("GetUserData", GetUserData);
	ioMembers("UserDataKeys", UserDataKeys);
	ioMembers("GetUserReadOnlyData", GetUserReadOnlyData);
	ioMembers("UserReadOnlyDataKeys", UserReadOnlyDataKeys);
	ioMembers("GetTitleData", GetTitleData);
	ioMembers("TitleDataKeys", TitleDataKeys);
	ioMembers("GetPlayerProfile", GetPlayerProfile);
	ioMembers("GetPlayerStatistics", GetPlayerStatistics);
}

// The parts match the flags of CombinedInfoParameters, though some names differ:
// GetUserAccountInfo asks for AccountInfo.
void CombinedInfo::Members(JsonMembers& ioMembers)
{
	ioMembers("AccountInfo", AccountInfo);
	ioMembers("UserInventory", UserInventory);
	ioMembers("UserVirtualCurrency", UserVirtualCurrency);
	ioMembers("UserData", UserData);
	ioMembers("UserReadOnlyData", UserReadOnlyData);
	ioMembers("TitleData", TitleData);
	ioMembers("PlayerProfile", PlayerProfile);
	ioMembers("PlayerStatistics", PlayerStatistics);
}

// All three IDs are listed whichever login is used, so one record serves the custom, Android and
// iOS operations.
void DeviceLoginRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("CustomId", CustomId);
	ioMembers("AndroidDeviceId", AndroidDeviceId);
	ioMembers("DeviceId", DeviceId);
	ioMembers("CreateAccount", CreateAccount);
	ioMembers("InfoRequestParameters", InfoRequestParameters);
}

void FacebookLoginRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("AccessToken", AccessToken);
	ioMembers("CreateAccount", CreateAccount);
	ioMembers("InfoRequestParameters", InfoRequestParameters);
}

// InfoResultPayload answers the InfoRequestParameters of the login request, which saves a separate
// GetPlayerCombinedInfo after logging in.
void LoginResult::Members(JsonMembers& ioMembers)
{
	ioMembers("PlayFabId", PlayFabId);
	ioMembers("SessionTicket", SessionTicket);
	ioMembers("NewlyCreated", NewlyCreated);
	ioMembers("LastLoginTime", LastLoginTime);
	ioMembers("InfoResultPayload", InfoResultPayload);
}

void LinkDeviceRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("CustomId", CustomId);
	ioMembers("AndroidDeviceId", AndroidDeviceId);
	ioMembers("DeviceId", DeviceId);
	ioMembers("ForceLink", ForceLink);
}

void LinkFacebookRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("AccessToken", AccessToken);
	ioMembers("ForceLink", ForceLink);
}

void FacebookIdsRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("FacebookIDs", FacebookIDs);
}

void FacebookIdPair::Members(JsonMembers& ioMembers)
{
	ioMembers("FacebookId", FacebookId);
	ioMembers("PlayFabId", PlayFabId);
}

void FacebookIdsResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Data", Data);
}

void RegisterUserRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("TitleId", TitleId);
	ioMembers("Email", Email);
	ioMembers("Password", Password);
	ioMembers("RequireBothUsernameAndEmail", RequireBothUsernameAndEmail);
}

void RecoveryEmailRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("TitleId", TitleId);
	ioMembers("Email", Email);
}

void RegisterUserResult::Members(JsonMembers& ioMembers)
{
	ioMembers("PlayFabId", PlayFabId);
	ioMembers("SessionTicket", SessionTicket);
}

void KeysRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("Keys", Keys);
}

void TitleDataResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Data", Data);
}

// Same JSON name as in TitleDataResult, but the entries are records with a Value, not plain
// strings.
void UserDataResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Data", Data);
}

void CatalogRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("CatalogVersion", CatalogVersion);
}

void CatalogResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Catalog", Catalog);
}

void StoreRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("CatalogVersion", CatalogVersion);
	ioMembers("StoreId", StoreId);
}

void StoreResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Store", Store);
}

void NewsRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("Count", Count);
}

void NewsResult::Members(JsonMembers& ioMembers)
{
	ioMembers("News", News);
}

void TimeResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Time", Time);
}

void ContentUrlRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("Key", Key);
	ioMembers("ThruCDN", ThruCDN);
}

void ContentUrlResult::Members(JsonMembers& ioMembers)
{
	ioMembers("URL", URL);
}

void CombinedInfoRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("InfoRequestParameters", InfoRequestParameters);
}

void CombinedInfoResult::Members(JsonMembers& ioMembers)
{
	ioMembers("InfoResultPayload", InfoResultPayload);
}

void UpdateUserDataRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("Data", Data);
	ioMembers("Permission", Permission);
}

// Serves both directions of UpdateUserTitleDisplayName, so a change here affects the request and
// the result.
void DisplayNameRecord::Members(JsonMembers& ioMembers)
{
	ioMembers("DisplayName", DisplayName);
}

void AvatarRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("ImageUrl", ImageUrl);
}

void PurchaseRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("CatalogVersion", CatalogVersion);
	ioMembers("StoreId", StoreId);
	ioMembers("ItemId", ItemId);
	ioMembers("VirtualCurrency", VirtualCurrency);
	ioMembers("Price", Price);
}

void PlayerEventRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("EventName", EventName);
	ioMembers("Body", Body);
}

// FunctionParameter is free JSON; its shape is a matter between the caller and the function named
// here.
void CloudScriptRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("FunctionName", FunctionName);
	ioMembers("FunctionParameter", FunctionParameter);
	ioMembers("GeneratePlayStreamEvent", GeneratePlayStreamEvent);
}

void ScriptError::Members(JsonMembers& ioMembers)
{
	ioMembers("Error", Error);
	ioMembers("Message", Message);
	ioMembers("StackTrace", StackTrace);
}

// Error is optional and left out when unset, so its presence marks a failed function.
void CloudScriptResult::Members(JsonMembers& ioMembers)
{
	ioMembers("FunctionName", FunctionName);
	ioMembers("FunctionResult", FunctionResult);
	ioMembers("Error", Error);
}
