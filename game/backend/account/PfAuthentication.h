#pragma once

#include <cstdint>
#include <string>

class JsonMembers;
struct BackendError;
struct CombinedInfo;
struct CombinedInfoParameters;
struct LoginResult;

// Which device was the last to use an account.
struct LastLoginData
{
	std::string DeviceId;
	std::string MachineId; // the other one goes along when the game's folder is copied
	std::string LastTime;

	void Members(JsonMembers& ioMembers);
};

// What another program needs to take an account over.
struct MigrationSavePlayerData
{
	std::string Name;
	std::string PlayfabId;
	std::string Token;
	std::string DeviceType;
	std::string DeviceId;

	void Members(JsonMembers& ioMembers);
};

// Which title serves a build.
struct PlayfadIdFromServer
{
	std::string Build;
	std::string PlayfabTitle;

	void Members(JsonMembers& ioMembers);
};

// Logs the player in, once each time the program starts, and links his account to devices and the social network. A
// device proves itself by a secret in the player's folder; in events and records it has another name. `LoginSuccess`
// tells of the end; whatever fails, the player reads of it.
class PfAuthentication
{
public:
	// --- Known after the login ---
	static inline bool HaveUpdate = false;             // there is a newer build
	static inline bool AnotherDeviceConnected = false; // somebody plays with this account elsewhere
	static inline int VersionNumber = 0;               // of this build
	static inline bool FacebookOptionsOn = false;      // the account is linked

	// --- Login ---
	// Whether the player's secret can be read, or made: nobody is logged in without it.
	static bool HasLogin();
	static void LoginWithDeviceId(bool inIsCreatingAccount);
	static void LoginWithFacebook();
	static void CalculateAndSetVersionNumber();
	// Shows that this device is still there; of interest to the next one.
	static void SaveNewLoginData(bool inIsSettingTime);

	// True on phones alone.
	static bool CheckForSupportedMobilePlatform();
	static std::string GetRealDeviceId();
	static void LinkDeviceId(bool inIsForced);

	// Six digits by which a player's account is found again.
	static std::string GenerateMigrationCode(const std::string& inPlayerId);

	// --- The social network ---
	// `FbLinked` tells whether it worked, `FbAlreadyLinkedToOtherAccount` why it did not.
	static void InitFacebook();
	static void UnlinkFacebookAccount();
	// The next login moves this device to the account that the social one belongs to.
	static void ForceLinkToFbAccount(const std::string& inName);

private:
	static bool GetDeviceId();
	static CombinedInfoParameters AskFor(bool inIsWithUserData);

	static void OnLoginResult(const LoginResult& inResult);
	static void OnLoginError(const BackendError& inError);
	static void GuardLastDevice(const LoginResult& inResult);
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

	static inline bool HasFacebookId = false; // a forced move is due
	static inline std::string LinkedAccount;
	static inline LastLoginData _toSaveloginData;
};
