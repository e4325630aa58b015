#pragma once

#include <cstdint>
#include <string>

class JsonMembers;
struct BackendError;
struct CombinedInfo;
struct CombinedInfoParameters;
struct LoginResult;

// The last device that used an account.
struct LastLoginData
{
	std::string DeviceId;
	std::string MachineId; // unlike DeviceId, not copied with the game's folder
	std::string LastTime;

	void Members(JsonMembers& ioMembers);
};

// Data for migrating the account to another program.
struct MigrationSavePlayerData
{
	std::string Name;
	std::string PlayfabId;
	std::string Token;
	std::string DeviceType;
	std::string DeviceId;

	void Members(JsonMembers& ioMembers);
};

// The backend title that serves a build.
struct PlayfadIdFromServer
{
	std::string Build;
	std::string PlayfabTitle;

	void Members(JsonMembers& ioMembers);
};

// Logs the player in at each start, and links their account to devices and Facebook. A device authenticates with a
// secret stored in the player's folder; analytics and player records use a different device ID. Raises `LoginSuccess`;
// errors are shown to the player.
class PfAuthentication
{
public:
	// --- Known after the login ---
	static inline bool HaveUpdate = false;             // there is a newer build
	static inline bool AnotherDeviceConnected = false; // account in use on another device
	static inline int VersionNumber = 0;               // of this build
	static inline bool FacebookOptionsOn = false;      // the account is linked

	// --- Login ---
	// False if the device secret can be neither read nor created. Login is impossible then.
	static bool HasLogin();
	static void LoginWithDeviceId(bool inIsCreatingAccount);
	static void LoginWithFacebook();
	static void CalculateAndSetVersionNumber();
	// Heartbeat: records that this device is still using the account, for the next device that logs in.
	static void SaveNewLoginData(bool inIsSettingTime);

	// True on Android and iOS only.
	static bool CheckForSupportedMobilePlatform();
	static std::string GetRealDeviceId();
	static void LinkDeviceId(bool inIsForced);

	// Six hex digits that identify the account during migration.
	static std::string GenerateMigrationCode(const std::string& inPlayerId);

	// --- The social network ---
	// `FbLinked` reports the result. `FbAlreadyLinkedToOtherAccount` follows if that Facebook account belongs to
	// another player.
	static void InitFacebook();
	static void UnlinkFacebookAccount();
	// The next login links this device to the account of the Facebook user, even if it was linked to another one.
	static void ForceLinkToFbAccount(const std::string& inName);

private:
	static bool GetDeviceId();
	static CombinedInfoParameters AskFor(bool inIsWithUserData);

	static void OnLoginResult(const LoginResult& inResult);
	static void OnLoginError(const BackendError& inError);
	static void CheckLastDevice(const LoginResult& inResult);
	static void TakeAccountInfo(const CombinedInfo& inInfo);
	static void ReportNewAccount(const CombinedInfo& inInfo);
	static void SetUpBasicData(const LoginResult& inResult);
	static void SaveMigrationInfo();

	static void OnFacebookInitialized();
	static void OnFacebookLoggedIn(const std::string& inError);
	static void FacebookAccountLink();
	static void FbAlreadyLinked();

	// Secrets: never to be logged.
	static inline std::string AndroidId;
	static inline std::string IosId;
	static inline std::string CustomId;

	static inline bool HasFacebookId = false; // force the device link at the next login
	static inline std::string LinkedAccount;
	static inline LastLoginData _toSaveloginData;
};
