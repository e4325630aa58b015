/*
 * Logs the player in and sets up the session from one combined reply. `LoginWithDeviceId` and
 * `LoginWithFacebook` share the callbacks `OnLoginResult` and `OnLoginError`; the former runs the
 * follow-up steps in order, among them `SetUpBasicData`, which raises `LoginSuccess` at once or
 * after a cloud function has finished. State is kept in static fields: the device ID set for a
 * login is used again for linking, and the record that `CheckLastDevice` prepares is what the
 * heartbeat later sends. Linking Facebook is a separate chain of callbacks that starts at
 * `InitFacebook`.
 */
#include "game/backend/account/PfAuthentication.h"

#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/AppRestart.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/matchmaking/NMMClientSettings.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/services/OutsideServices.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/Hashing.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/messages/Messenger.h"
#include "game/core/scene/BuildInformation.h"
#include "game/core/scene/Utils.h"
#include "game/core/text/Dates.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/GlobalStrings.h"

#include <fstream>

using engine::Log;
using TextLocalization::TextBase;

namespace
{

constexpr const char* LAST_LOGIN_DATA = "LastloginData";
constexpr const char* NEWEST_BUILD = "BuildVersionANDROID";
constexpr const char* CREATE_BASIC_DATA = "CreateBasicData";
constexpr const char* SECRET_FILE = "login";
constexpr int SECRET_BYTES = 32;
// Must stay longer than the interval of the heartbeat that calls `SaveNewLoginData`. Otherwise a
// device still in use would look idle between two heartbeats.
constexpr double MINUTES_OF_ANOTHER_DEVICE = 5.0;

// The device secret, which is the player's credential: anyone who has the file can log in as them. Returns an empty
// string if it can be neither read nor created. An account without it would be lost when the program ends.
std::string DeviceSecret()
{
	const std::optional<std::string> stored = engine::Storage::Read(SECRET_FILE);
	// A file that exists but can't be read must not be replaced: a new secret would overwrite the
	// only key to the existing account.
	if (!stored && engine::Storage::Exists(SECRET_FILE))
	{
		Log::Error("The file of the player's login can't be read");
		return {};
	}
	std::string secret(DataParsing::Trim(stored.value_or("")));
	// Reached with a missing file or a blank one. Both get a new secret, which is returned only
	// after it has been written.
	if (secret.empty())
	{
		secret = Hashing::RandomBytes(SECRET_BYTES);
		if (!engine::Storage::Write(SECRET_FILE, secret, engine::Storage::Access::Owner))
		{
			return {};
		}
	}
	return secret;
}

// Empty both for a missing key and for text that is not a number, so that callers can tell "no
// number" from 0 or choose their own default.
std::optional<int> FindNumber(const OrderedMap<std::string>& inData, const char* inKey)
{
	const std::string* text = inData.Find(inKey);
	int number = 0;
	return text != nullptr && DataParsing::ParseInt(*text, number) ? std::optional(number) : std::nullopt;
}

std::optional<int> FindNumber(const OrderedMap<UserDataRecord>& inData, const char* inKey)
{
	const UserDataRecord* record = inData.Find(inKey);
	// Wraps the value in a map with one entry, so that both overloads parse and fail in the same
	// way.
	return record != nullptr ? FindNumber(OrderedMap<std::string>{{inKey, record->Value}}, inKey) : std::nullopt;
}

void WritePrivateData(const char* inKey, const std::string& inValue,
                      BackendService::OnError inOnError = PfBridge::PlayFabErrorCallback)
{
	UpdateUserDataRequest request;
	request.Data.Set(inKey, inValue);
	request.Permission = "Private";
	BackendService::Current().UpdateUserData(request, {}, std::move(inOnError));
}

// Empty if the system has no machine ID. Hashed, because the ID itself must not leave the machine.
std::string MachineId()
{
	std::ifstream file("/etc/machine-id");
	std::string id;
	// If the file is missing, the read fails and leaves `id` empty, so no separate check is
	// needed.
	file >> id;
	return !id.empty() ? Hashing::Sha256("heist" + id) : "";
}

bool IsLinkingDevices()
{
	return PfAuthentication::CheckForSupportedMobilePlatform();
}

} // namespace

void LastLoginData::Members(JsonMembers& ioMembers)
{
	// These names are the keys of records already stored with the accounts. With a changed name,
	// `CheckLastDevice` would no longer find the value in them.
	ioMembers("DeviceId", DeviceId);
	ioMembers("MachineId", MachineId);
	ioMembers("LastTime", LastTime);
}

void MigrationSavePlayerData::Members(JsonMembers& ioMembers)
{
	ioMembers("Name", Name);
	ioMembers("PlayfabId", PlayfabId);
	ioMembers("Token", Token);
	ioMembers("DeviceType", DeviceType);
	ioMembers("DeviceId", DeviceId);
}

void PlayfadIdFromServer::Members(JsonMembers& ioMembers)
{
	ioMembers("Build", Build);
	ioMembers("PlayfabTitle", PlayfabTitle);
}

// --- The device ---

bool PfAuthentication::CheckForSupportedMobilePlatform()
{
	const engine::Platform platform = engine::Device::Facts().Platform;
	return platform == engine::Platform::Android || platform == engine::Platform::Ios;
}

bool PfAuthentication::HasLogin()
{
	// Not a pure query: on the first start, this call creates the secret and writes its file.
	return !DeviceSecret().empty();
}

bool PfAuthentication::GetDeviceId()
{
	// Returns which field was filled: `AndroidId` on a mobile platform, `CustomId` elsewhere. The
	// value stays there after the login, where `LinkDeviceId` reads it.
	const bool isMobile = CheckForSupportedMobilePlatform();
	(isMobile ? AndroidId : CustomId) = DeviceSecret();
	return isMobile;
}

std::string PfAuthentication::GetRealDeviceId()
{
	return Utils::GetDeviceUniqueIdentifier();
}

// Sends one request at most, for the first ID that is set. The IDs are filled by
// `LoginWithDeviceId`; if it has not run since the program started, nothing is sent.
void PfAuthentication::LinkDeviceId(bool inIsForced)
{
	LinkDeviceRequest request;
	request.ForceLink = inIsForced;
	if (!AndroidId.empty())
	{
		Log::Information("Linking Android");
		request.AndroidDeviceId = AndroidId;
		BackendService::Current().LinkAndroidDeviceID(request, {}, PfBridge::PlayFabErrorCallback);
	}
	else if (!IosId.empty())
	{
		Log::Information("Linking iOS");
		request.DeviceId = IosId;
		BackendService::Current().LinkIOSDeviceID(request, {}, PfBridge::PlayFabErrorCallback);
	}
	else if (!CustomId.empty())
	{
		Log::Information("Linking CustomId");
		request.CustomId = CustomId;
		BackendService::Current().LinkCustomID(request, {}, PfBridge::PlayFabErrorCallback);
	}
}

void PfAuthentication::CalculateAndSetVersionNumber()
{
	const std::string_view version = SharedAssembylInfo::Version;
	// Takes only the major number: "12.3.4" gives 12. Without a dot, `find` returns `npos` and
	// `substr` takes the whole text.
	VersionNumber = 0;
	DataParsing::ParseInt(version.substr(0, version.find('.')), VersionNumber);
}

// --- Login ---

CombinedInfoParameters PfAuthentication::AskFor(bool inIsWithUserData)
{
	// Everything `OnLoginResult` needs is requested together with the login, so that it can decide
	// about maintenance, updates and basic data without another round trip. A title key that is
	// read there must also be listed here.
	CombinedInfoParameters wanted;
	wanted.GetTitleData = true;
	wanted.TitleDataKeys = {GlobalStrings::BasicData, "BuildVersionIOS", NEWEST_BUILD, GlobalStrings::InitialData,
	                        GlobalStrings::ServerMaintenance};
	wanted.GetUserAccountInfo = true;
	wanted.GetUserReadOnlyData = true;
	wanted.UserReadOnlyDataKeys = {GlobalStrings::BasicData};
	wanted.GetUserVirtualCurrency = true;
	wanted.GetUserData = inIsWithUserData;
	// The user data serves `CheckLastDevice` alone. A login that does not ask for it finds no
	// record of an earlier device, and so reports no other device as connected.
	if (inIsWithUserData)
	{
		wanted.UserDataKeys = {LAST_LOGIN_DATA};
	}
	return wanted;
}

void PfAuthentication::LoginWithDeviceId(bool inIsCreatingAccount)
{
	// Cleared before the request, so that a failed login does not leave the answer of an earlier
	// one.
	HaveUpdate = false;
	DeviceLoginRequest request;
	request.CreateAccount = inIsCreatingAccount;
	request.InfoRequestParameters = AskFor(true);
	const bool isMobile = GetDeviceId();
	// No secret could be read or created. No request is sent; the player gets the error message,
	// and closing it restarts the game.
	if ((isMobile ? AndroidId : CustomId).empty())
	{
		AppRestart::ClearAlreadyLoading();
		PfBridge::PerformError();
	}
	else if (!isMobile)
	{
		request.CustomId = CustomId;
		BackendService::Current().LoginWithCustomID(request, OnLoginResult, OnLoginError);
	}
	else if (!AndroidId.empty())
	{
		request.AndroidDeviceId = AndroidId;
		BackendService::Current().LoginWithAndroidDeviceID(request, OnLoginResult, OnLoginError);
	}
	else if (!IosId.empty())
	{
		request.DeviceId = IosId;
		BackendService::Current().LoginWithIOSDeviceID(request, OnLoginResult, OnLoginError);
	}
}

void PfAuthentication::LoginWithFacebook()
{
	HaveUpdate = false;
	Log::Warning("lgoin with FB to " + BackendService::Current().TitleId());
	SocialService* network = SocialService::Current();
	FacebookLoginRequest request;
	// Without a social network the token is empty. The request is still sent, so the outcome
	// arrives through the same two callbacks.
	request.AccessToken = network != nullptr ? network->AccessToken() : std::string();
	request.InfoRequestParameters = AskFor(false);
	BackendService::Current().LoginWithFacebook(request, OnLoginResult, OnLoginError);
}

void PfAuthentication::OnLoginResult(const LoginResult& inResult)
{
	const CombinedInfo& info = inResult.InfoResultPayload;
	// Runs before the maintenance check, so the flag for another device and the login record are
	// up to date even if the login stops there.
	CheckLastDevice(inResult);
	// Must come before `SaveMigrationInfo`, which reads the display name and the player ID from
	// the stored account.
	TakeAccountInfo(info);
	// A missing or unreadable entry counts as 0, meaning no maintenance. With "1" the login ends
	// here: the session ticket is not stored and `LoginSuccess` is not raised.
	if (FindNumber(info.TitleData, GlobalStrings::ServerMaintenance).value_or(0) > 0)
	{
		PfBridge::PerformError(TextBase::GetRaw(GlobalStrings::StrServerMaintenanceMessage).value_or(""),
		                       TextBase::GetRaw(GlobalStrings::StrServerMaintenanceTitle).value_or(""));
		return;
	}
	// Hide an earlier error message: closing it would restart the game.
	PfBridge::HideNotification();
	CalculateAndSetVersionNumber();
	HaveUpdate = false;
	WritableAccount::Player.PlayerId = inResult.PlayFabId;
	WritableAccount::Player.IsNewPlayer = inResult.NewlyCreated;
	UserInfoHolder::CurrentClientPlayFabId = inResult.PlayFabId;
	SaveMigrationInfo();
	if (IsLinkingDevices())
	{
		// `std::exchange` passes the old value on and clears the flag in one step, so that later
		// logins no longer force the link.
		LinkDeviceId(std::exchange(HasFacebookId, false));
	}
	NMMClientSettings::SessionTicket = inResult.SessionTicket;
	Log::Information("NMM: the session ticket was retrieved");
	if (inResult.NewlyCreated)
	{
		ReportNewAccount(info);
	}
	AppsFlyerManager::DailyLogin();
	SetUpBasicData(inResult);
	// Build 12 with "13" in the title data gives true; with "12" it gives false. A missing entry
	// counts as 0, so no update is announced.
	HaveUpdate = VersionNumber < FindNumber(info.TitleData, NEWEST_BUILD).value_or(0);
	if (HasFacebookId)
	{
		WritePrivateData("LinkedAccount", LinkedAccount);
	}
}

void PfAuthentication::CheckLastDevice(const LoginResult& inResult)
{
	AnotherDeviceConnected = false;
	// The time in the reply is preferred, so that devices whose clocks differ are compared on one
	// scale. The local clock is used only if that time can't be parsed.
	const std::int64_t now = Dates::Parse(inResult.LastLoginTime).value_or(engine::Time::WallClockMilliseconds());
	// Prepared whether or not another device is found, because `SaveNewLoginData` later sends this
	// record again.
	_toSaveloginData = {GetRealDeviceId(), MachineId(), Dates::Write(now)};
	if (const UserDataRecord* stored = inResult.InfoResultPayload.UserData.Find(LAST_LOGIN_DATA))
	{
		try
		{
			const auto last = JsonRecord::Parse<LastLoginData>(stored->Value);
			// The difference is in milliseconds: 180000 gives 3.0 minutes, which is within the
			// limit. A stored time that can't be parsed counts as 0, which makes the record look
			// very old, so it blocks nobody.
			const auto minutes = static_cast<double>(now - Dates::Parse(last.LastTime).value_or(0)) / 60000.0;
			// Records of older versions have no machine ID.
			const bool isOtherMachine = !last.MachineId.empty() && last.MachineId != _toSaveloginData.MachineId;
			// The machine ID catches a copied game folder, where the device ID is the same. If the
			// record has a machine ID but this system has none, that also counts as another
			// machine.
			const bool isOtherDevice = last.DeviceId != _toSaveloginData.DeviceId || isOtherMachine;
			AnotherDeviceConnected = isOtherDevice && minutes < MINUTES_OF_ANOTHER_DEVICE;
		}
		catch (const JsonError& error)
		{
			// An unreadable record is treated like a missing one: the flag stays false, and the
			// record is overwritten below.
			Log::Warning(error.what());
		}
	}
	// While another device is active, its record stays in place, so that a further login attempt
	// still sees it.
	if (!AnotherDeviceConnected)
	{
		SaveNewLoginData(false);
	}
}

// Needs a login first: `CheckLastDevice` fills the record, and before that its IDs are empty. With
// false, the time of the login is sent unchanged; the same happens with true as long as the
// backend time is unknown.
void PfAuthentication::SaveNewLoginData(bool inIsSettingTime)
{
	if (inIsSettingTime && PfGameData::ServerTime)
	{
		// Backend time, as at login. This machine's clock may be hours ahead, which would lock out other devices for as
		// long.
		_toSaveloginData.LastTime = Dates::Write(PfGameData::ServerTime->GetTimeMs());
	}
	// The menu repeats this every few minutes, so that a missing response does not matter.
	WritePrivateData(LAST_LOGIN_DATA, JsonRecord::ToText(_toSaveloginData),
	                 inIsSettingTime ? PfBridge::PollErrorCallback : PfBridge::PlayFabErrorCallback);
}

void PfAuthentication::TakeAccountInfo(const CombinedInfo& inInfo)
{
	// Cleared first, so a reply without account information counts as not linked. The account
	// stored earlier is kept in that case.
	FacebookOptionsOn = false;
	if (inInfo.AccountInfo)
	{
		FacebookOptionsOn = inInfo.AccountInfo->FacebookInfo.has_value();
		WritableAccount::Player.AccountInfo = *inInfo.AccountInfo;
		Log::Warning("account info: " + inInfo.AccountInfo->TitleInfo.DisplayName);
	}
}

void PfAuthentication::ReportNewAccount(const CombinedInfo& inInfo)
{
	// A currency missing from the reply is reported as 0 rather than left out.
	const auto balance = [&inInfo](const char* inCode) {
		const std::int64_t* amount = inInfo.UserVirtualCurrency.Find(inCode);
		return amount != nullptr ? static_cast<float>(*amount) : 0.0f;
	};
	Metrics::AddCurrency("Cash", balance(GlobalStrings::CashCode), "New User", "startGame");
	Metrics::AddCurrency("Gold", balance(GlobalStrings::GoldCode), "New User", "startGame");
	if (const std::string* initial = inInfo.TitleData.Find(GlobalStrings::InitialData))
	{
		for (const std::string& item : JsonRecord::Parse<InitialData>(*initial).Initial)
		{
			Metrics::PlayerNewItem(item, 1, "earned", "New User");
		}
	}
}

void PfAuthentication::SetUpBasicData(const LoginResult& inResult)
{
	const CombinedInfo& info = inResult.InfoResultPayload;
	const std::optional<int> own = FindNumber(info.UserReadOnlyData, GlobalStrings::BasicData);
	// With "3" in both places the data is current and the login is complete. With "3" against "4",
	// the cloud function runs first. The separate test of `own` matters: two missing numbers would
	// compare as equal and pass for current data.
	if (!inResult.NewlyCreated && own && own == FindNumber(info.TitleData, GlobalStrings::BasicData))
	{
		Metrics::PlayerDeviceInfo();
		Messenger<>::Broadcast(Messages::LoginSuccess);
		return;
	}
	const CloudScriptRequest request{CREATE_BASIC_DATA, {}, true};
	BackendService::Current().ExecuteCloudScript(
	    request,
	    [](const CloudScriptResult& inDone) {
		    // Loading would fail without the basic data.
		    if (!PfBridge::IsRefused(inDone))
		    {
			    Messenger<>::Broadcast(Messages::LoginSuccess);
		    }
	    },
	    PfBridge::PlayFabErrorCallback);
}

void PfAuthentication::OnLoginError(const BackendError& inError)
{
	Log::Information("LoginUsingDeviceId() failed: " + inError.Message);
	Log::Warning("Login error: " + inError.Name + " with code: " + std::to_string(inError.Status));
	// The title itself no longer serves the game, so a restart would meet the same error. This
	// branch therefore returns before `PerformError`, whose message restarts the game when it is
	// closed.
	if (inError.Code == BackendError::InvalidTitleId || inError.Code == BackendError::APIRequestsDisabledForTitle ||
	    inError.Code == BackendError::TitleDeleted)
	{
		// The player can't continue past this notice.
		engine::NoticeRequest notice;
		notice.Template = "Migration_Ended_Popup";
		notice.Title = TextBase::GetRaw("Migration_Title2").value_or("");
		notice.Message = TextBase::GetRaw("Migration_Status2").value_or("");
		// There is no value to show here, so the placeholder is removed from the text.
		DataParsing::Replace(notice.Message, GlobalStrings::Value0, {});
		engine::UiManager::ShowNotice(notice);
		engine::UiManager::DisableClicks();
		return;
	}
	// Ends the social session before the error message appears, so that the restart does not begin
	// with the login that may just have failed.
	if (SocialService* network = SocialService::Current(); network != nullptr && network->IsLoggedIn())
	{
		network->LogOut();
	}
	AppRestart::ClearAlreadyLoading();
	PfBridge::PerformError();
}

// --- Migration ---

std::string PfAuthentication::GenerateMigrationCode(const std::string& inPlayerId)
{
	constexpr std::size_t DIGITS = 6;
	const std::string hash = Hashing::Sha256(inPlayerId);
	// Keeps the end of the hash: of 64 hex digits, those from index 58 on. The same player ID
	// gives the same code each time, so the code need not be stored.
	return hash.substr(hash.size() - DIGITS);
}

void PfAuthentication::SaveMigrationInfo()
{
	Log::Warning("Trying to save user info...");
	const UserAccountInfo& account = PfPlayerData::AccountInfo;
	// An account without a display name counts as one without progress, and nothing is broadcast
	// for it.
	if (account.TitleInfo.DisplayName.empty())
	{
		Log::Warning("Display Name is empty. This user has no progress to save.");
		return;
	}
	Log::Warning("DO SAVE DATA");
	MigrationSavePlayerData data{.Name = account.TitleInfo.DisplayName,
	                             .PlayfabId = account.PlayFabId,
	                             .Token = GenerateMigrationCode(account.PlayFabId),
	                             .DeviceType = {},
	                             .DeviceId = {}};
	// On other platforms both device fields stay empty in the record.
	if (CheckForSupportedMobilePlatform())
	{
		const bool isAndroid = engine::Device::Facts().Platform == engine::Platform::Android;
		data.DeviceType = isAndroid ? "Android Device" : "IOS Device";
		data.DeviceId = GetRealDeviceId();
	}
	// Nothing is written here; the record goes out as JSON text, and storing it is left to the
	// receivers of the message.
	Messenger<std::string>::Broadcast(Messages::SaveMigrationData, JsonRecord::ToText(data));
}

// --- The social network ---

void PfAuthentication::InitFacebook()
{
	SocialService* network = SocialService::Current();
	if (network == nullptr)
	{
		// Goes through the normal failure path, so that whoever waits for `FbLinked` gets an
		// answer even without a network.
		OnFacebookLoggedIn("This build has no social network");
	}
	else if (network->IsInitialized())
	{
		OnFacebookInitialized();
	}
	else
	{
		network->Initialize(OnFacebookInitialized);
	}
}

void PfAuthentication::OnFacebookInitialized()
{
	// Needs no null check: `InitFacebook` gets here only with an existing network, directly or
	// through its initialization.
	SocialService::Current()->LogIn(OnFacebookLoggedIn);
}

void PfAuthentication::OnFacebookLoggedIn(const std::string& inError)
{
	SocialService* network = SocialService::Current();
	// A login without an error but also without a token counts as failed, because linking needs
	// the token.
	if (inError.empty() && network != nullptr && !network->AccessToken().empty())
	{
		FacebookAccountLink();
		return;
	}
	Log::Warning("The social login failed: " + inError);
	Messenger<bool>::Broadcast(Messages::FbLinked, false);
	if (network != nullptr)
	{
		network->LogOut();
	}
}

void PfAuthentication::FacebookAccountLink()
{
	// The link is not forced. A Facebook account that belongs to another player is therefore left
	// alone and reported as `LinkedAccountAlreadyClaimed`, which starts the search for that
	// player's name.
	BackendService::Current().LinkFacebookAccount(
	    {.AccessToken = SocialService::Current()->AccessToken(), .ForceLink = false},
	    [](const NoRecord&) {
		    FacebookOptionsOn = true;
		    Messenger<bool>::Broadcast(Messages::FbLinked, true);
	    },
	    [](const BackendError& inError) {
		    Messenger<bool>::Broadcast(Messages::FbLinked, false);
		    if (inError.Code == BackendError::LinkedAccountAlreadyClaimed)
		    {
			    FbAlreadyLinked();
		    }
	    });
}

void PfAuthentication::FbAlreadyLinked()
{
	// Two requests in sequence: the Facebook ID gives the player ID, and that gives the profile
	// with the display name. If the first finds nobody, no further message follows; `FbLinked`
	// with false has already been sent.
	BackendService::Current().GetPlayFabIDsFromFacebookIDs({{SocialService::Current()->UserId()}},
	                                                       [](const FacebookIdsResult& inResult) {
		                                                       if (inResult.Data.empty())
		                                                       {
			                                                       return;
		                                                       }
		                                                       BackendService::Current().GetPlayerProfile(
		                                                           {inResult.Data.front().PlayFabId},
		                                                           [](const ProfileResult& inProfile) {
			                                                           Messenger<std::string>::Broadcast(
			                                                               Messages::FbAlreadyLinkedToOtherAccount,
			                                                               inProfile.PlayerProfile.DisplayName);
		                                                           },
		                                                           {});
	                                                       },
	                                                       {});
}

void PfAuthentication::UnlinkFacebookAccount()
{
	// The response is not awaited: the local flags are cleared and the social session ends right
	// after the request is sent.
	BackendService::Current().UnlinkFacebookAccount({}, {});
	FacebookOptionsOn = false;
	HasFacebookId = false;
	if (SocialService* network = SocialService::Current())
	{
		network->LogOut();
	}
}

void PfAuthentication::ForceLinkToFbAccount(const std::string& inName)
{
	// Sends nothing by itself. The fields wait for `OnLoginResult`, so this must be called before
	// the login it is meant for.
	FacebookOptionsOn = true;
	HasFacebookId = true;
	// An empty name selects the display name of the account that is logged in now, so it has to be
	// read before the next login replaces that account.
	LinkedAccount = !inName.empty() ? inName : PfPlayerData::AccountInfo.TitleInfo.DisplayName;
}
