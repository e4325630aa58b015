#include "service/Backend.h"
#include "service/Secrets.h"
#include "service/calls/Errors.h"
#include "service/calls/Operations.h"

namespace service::calls
{

namespace
{

constexpr std::size_t MIN_IDENTITY_LENGTH = 32;
constexpr std::size_t MAX_IDENTITY_LENGTH = 128;

// Includes the kind of device, so the same ID on two kinds gives two identities.
std::string IdentityHash(const char* inKind, const std::string& inIdentity)
{
	if (inIdentity.size() < MIN_IDENTITY_LENGTH || inIdentity.size() > MAX_IDENTITY_LENGTH)
	{
		throw ApiError(ErrorCode::BadRequest, std::string(inKind) + " has 32 to 128 letters");
	}
	return Secrets::Hash(std::string(inKind) + ":" + inIdentity);
}

PlayerId OwnerOf(const RequestContext& inContext, const std::string& inHash)
{
	Rows rows = inContext.Data.Query("SELECT player FROM identities WHERE hash=?", Blob{inHash});
	return rows.Next() ? rows.Number(0) : 0;
}

PlayerId CreatePlayer(const RequestContext& inContext, const std::string& inHash)
{
	const PlayerId player = Secrets::RandomId();
	inContext.Data.ExecuteUpdate("INSERT INTO players (id, created, cash, gold) VALUES (?,?,?,?)", player,
	                             inContext.Now, inContext.GameContent.StartCash, inContext.GameContent.StartGold);
	inContext.Data.ExecuteUpdate("INSERT INTO identities (hash, player) VALUES (?,?)", Blob{inHash}, player);
	return player;
}

Reply<LoginResult> Login(const CallContext& inCall, const DeviceLoginRequest& inGiven, const std::string& inHash)
{
	PlayerId player = OwnerOf(inCall.Context, inHash);
	LoginResult result;
	result.NewlyCreated = player == 0;
	if (result.NewlyCreated)
	{
		if (!inGiven.CreateAccount)
		{
			throw ApiError(ErrorCode::NotFound, "no account is linked to this device");
		}
		if (!inCall.ClientAddress.empty() &&
		    !inCall.Service.NewAccounts.Take(inCall.ClientAddress, 1, inCall.Context.Now))
		{
			throw ApiError(ErrorCode::Forbidden, "the daily limit of new accounts from this address is reached");
		}
		player = CreatePlayer(inCall.Context, inHash);
	}
	if (inCall.Service.OpenParties.Of(player) != nullptr)
	{
		// The client has restarted, and no longer follows its party. A match would wait for the player in vain.
		inCall.Service.Matches.StopWaiting(player);
		inCall.Service.OpenParties.Leave(player);
	}
	result.SessionTicket = inCall.Service.ActiveSessions.Begin(player, inCall.Context.Now);
	result.PlayFabId = PlayerIdText(player);
	result.LastLoginTime = DateText(inCall.Context.Now);
	result.InfoResultPayload = CombinedInfoOf(inCall, player, inGiven.InfoRequestParameters);
	return Reply<LoginResult>::Written(AddTitleData(inCall, inGiven.InfoRequestParameters, JsonRecord::ToText(result)));
}

NoRecord Link(const CallContext& inCall, const LinkDeviceRequest& inGiven, const std::string& inHash)
{
	const PlayerId owner = OwnerOf(inCall.Context, inHash);
	if (owner != 0 && owner != inCall.Player && !inGiven.ForceLink)
	{
		throw ApiError(ErrorCode::LinkedAccountAlreadyClaimed, "the device belongs to another account");
	}
	if (owner != inCall.Player)
	{
		if (!inCall.Service.NewDevices.Take(PlayerIdText(inCall.Player), 1, inCall.Context.Now))
		{
			throw ApiError(ErrorCode::Forbidden, "the daily limit of linked devices is reached");
		}
		inCall.Context.Data.ExecuteUpdate("INSERT OR REPLACE INTO identities (hash, player) VALUES (?,?)", Blob{inHash},
		                                  inCall.Player);
	}
	return {};
}

constexpr const char* CUSTOM = "CustomId";
constexpr const char* ANDROID = "AndroidDeviceId";
constexpr const char* IOS = "DeviceId";

// This backend has neither social networks nor mail.
[[noreturn]] void RejectAsNotConfigured()
{
	throw ApiError(ErrorCode::NotConfigured, "this backend does not support this kind of login");
}

} // namespace

Reply<LoginResult> LoginWithCustomID(const CallContext& inCall, const DeviceLoginRequest& inGiven)
{
	return Login(inCall, inGiven, IdentityHash(CUSTOM, inGiven.CustomId));
}

Reply<LoginResult> LoginWithAndroidDeviceID(const CallContext& inCall, const DeviceLoginRequest& inGiven)
{
	return Login(inCall, inGiven, IdentityHash(ANDROID, inGiven.AndroidDeviceId));
}

Reply<LoginResult> LoginWithIOSDeviceID(const CallContext& inCall, const DeviceLoginRequest& inGiven)
{
	return Login(inCall, inGiven, IdentityHash(IOS, inGiven.DeviceId));
}

Reply<NoRecord> LinkCustomID(const CallContext& inCall, const LinkDeviceRequest& inGiven)
{
	return Link(inCall, inGiven, IdentityHash(CUSTOM, inGiven.CustomId));
}

Reply<NoRecord> LinkAndroidDeviceID(const CallContext& inCall, const LinkDeviceRequest& inGiven)
{
	return Link(inCall, inGiven, IdentityHash(ANDROID, inGiven.AndroidDeviceId));
}

Reply<NoRecord> LinkIOSDeviceID(const CallContext& inCall, const LinkDeviceRequest& inGiven)
{
	return Link(inCall, inGiven, IdentityHash(IOS, inGiven.DeviceId));
}

Reply<LoginResult> LoginWithFacebook(const CallContext&, const FacebookLoginRequest&)
{
	RejectAsNotConfigured();
}

Reply<NoRecord> LinkFacebookAccount(const CallContext&, const LinkFacebookRequest&)
{
	RejectAsNotConfigured();
}

Reply<NoRecord> UnlinkFacebookAccount(const CallContext&, const NoRecord&)
{
	RejectAsNotConfigured();
}

Reply<FacebookIdsResult> GetPlayFabIDsFromFacebookIDs(const CallContext&, const FacebookIdsRequest&)
{
	RejectAsNotConfigured();
}

Reply<RegisterUserResult> RegisterPlayFabUser(const CallContext&, const RegisterUserRequest&)
{
	RejectAsNotConfigured();
}

Reply<NoRecord> SendAccountRecoveryEmail(const CallContext&, const RecoveryEmailRequest&)
{
	RejectAsNotConfigured();
}

} // namespace service::calls
