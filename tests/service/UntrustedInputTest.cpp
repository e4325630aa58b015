#include "service/Dispatcher.h"
#include "tests/support/TestBackend.h"
#include "tests/support/TestClock.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

// Modified clients must gain nothing, and harm no other account.

using service::Document;

namespace
{

struct InvalidCall
{
	const char* Function;
	Document Parameter;
};

Document BuildWith(const Document& inBuild, const char* inKey, const Document& inValue)
{
	Document changed = inBuild;
	changed[inKey] = inValue;
	return Document::array({changed}).dump();
}

} // namespace

TEST(UntrustedInputTest, InvalidFunctionCallsAreRefused)
{
	TestBackend backend;
	const auto liar = backend.Login("liar");
	const auto other = backend.Login("other");
	const Document build = backend.Run(liar, "GetPlayerLoadoutsClient", {}).at(0);
	const Document before = backend.Load(liar);
	const Document othersBefore = backend.Load(other);
	const std::vector<InvalidCall> invalidCalls = {
	    {"UpgradeToken", {{"ItemId", "M16"}, {"SpendGold", true}}},
	    {"UpgradeToken", {{"ItemId", "AK5"}, {"SpendGold", true}}},
	    {"UpgradeToken", {{"ItemId", "MaskMarlow"}, {"SpendGold", true}}},
	    {"StartDrill2", {{"SlotID", 0}}},
	    {"StartDrill2", {{"SlotID", -1}}},
	    {"StartDrill2", {{"SlotID", 4}}},
	    {"PurchaseSafeSlotTest", {{"SlotID", 2147483647}}},
	    {"PurchaseSafeShop", {{"SafeId", 0}}},
	    {"PurchaseSafeShop", {{"SafeId", 4}, {"Cost", 1}}},
	    {"PurchaseDailyOffer", "1-0"},
	    {"ClaimInfamyPrize", {{"reward", 1}}},
	    {"ClaimCasualPrize", {{"reward", 1}}},
	    {"UnlockNextInfamyItem", {}},
	    {"GetSeasonReward", {}},
	    {"SaveLoadouts", BuildWith(build, "Primary", "AK5")},
	    {"SaveLoadouts", BuildWith(build, "Character", "Penrose")},
	    {"SaveLoadouts", BuildWith(build, "Primary", "Emblem38")},
	    {"SaveLoadouts", BuildWith(build, "Mask", "MaskSwatGraveBreaker")},
	    {"SaveLoadouts", BuildWith(build, "ArmorSkin", 21)},
	    {"SaveLoadouts", BuildWith(build, "PoseId", 99)},
	    {"SaveLoadouts", Document::array({build, build}).dump()},
	    {"AcceptFriendRequest", {{"FriendId", other.Id}, {"FriendName", "Other"}}},
	    {"SendPlayInvitation", {{"UserName", "Other"}, {"GameId", "0123456"}}},
	    {"ClosePrelobby", {{"PrelobbyId", "0123456"}}},
	    {"RegisterPlayerForLobby", {{"PlayFabId", liar.Id}, {"LobbyId", "none"}, {"Name", "x"}}},
	};
	for (const InvalidCall& call : invalidCalls)
	{
		EXPECT_EQ(backend.Run(liar, call.Function, call.Parameter), TestBackend::REFUSED)
		    << call.Function << call.Parameter;
	}
	// Functions for other callers, and invalid parameters.
	const std::vector<InvalidCall> invalidParameters = {
	    {"GiveSafeToPlayerSlot", {{"PlayFabId", liar.Id}, {"SafeType", "4"}, {"SafeLeague", "17"}, {"Index", 0}}},
	    {"FinishServerGame", {{"PlayerId", liar.Id}, {"LobbyId", "x"}, {"Won", true}}},
	    {"OpenDailyRewardSlot", {{"PlayFabId", liar.Id}, {"Index", 0}}},
	    {"GetPlayerLoadoutsServer", {{"PlayerId", other.Id}}},
	    {"NoSuchFunction", {}},
	    {"StartDrill2", {{"SlotID", "0"}}},
	    {"StartDrill2", {{"SlotID", 1e300}}},
	    {"StartDrill2", {}},
	    {"SaveLoadouts", Document::array({build})},
	    {"SaveLoadouts", "[1]"},
	    {"SaveLoadouts", std::string(40, '[')},
	    {"AddFriendRequest", {{"UserName", "x"}, {"FriendName", "nobody"}}},
	    {"CreatePrelobbyB", {{"PrelobbyId", "01234567"}, {"Category", "Casual"}}},
	    {"CreatePrelobbyB", {{"PrelobbyId", "012345x"}, {"Category", "Casual"}}},
	};
	for (const InvalidCall& call : invalidParameters)
	{
		EXPECT_TRUE(backend.Run(liar, call.Function, call.Parameter).contains("ScriptError")) << call.Function;
	}
	EXPECT_EQ(backend.Load(liar), before);
	EXPECT_EQ(backend.Load(other), othersBefore);
}

TEST(UntrustedInputTest, FunctionsActForTheirCallerWhateverIdIsPassed)
{
	TestBackend backend;
	const auto liar = backend.Login("liar");
	const auto other = backend.Login("other");
	backend.RunAsServer("GiveSafeToPlayerSlot",
	                    {{"PlayFabId", other.Id}, {"SafeType", "1"}, {"SafeLeague", "0"}, {"Index", 0}});
	const Document before = backend.Load(other);
	EXPECT_EQ(backend.Run(liar, "OpenSafeForGold", {{"PlayFabId", other.Id}, {"Index", 0}}), 0);
	EXPECT_EQ(backend.Run(liar, "StartSafeDrilling", {{"PlayFabId", other.Id}, {"Index", 0}}), TestBackend::REFUSED);
	EXPECT_EQ(backend.Load(other), before);
}

TEST(UntrustedInputTest, RefusedCallsReturnTheErrorCodesThatClientsKnow)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const auto other = backend.Login("boris");
	EXPECT_EQ(backend.Call(other, "UpdateUserTitleDisplayName", {{"DisplayName", "Боря"}}).Status, 200);
	EXPECT_EQ(backend.Call(backend.Login("coco"), "UpdateUserTitleDisplayName", {{"DisplayName", "Yoshitaka"}}).Status,
	          200);
	EXPECT_EQ(backend.Call(backend.Login("coco"), "UpdateUserTitleDisplayName", {{"DisplayName", "Coco"}}).Status, 200);
	EXPECT_EQ(backend.Call(backend.Login("kate"), "UpdateUserTitleDisplayName", {{"DisplayName", "Kate"}}).Status, 200);
	// A barred word only ends it, after a letter that isn't ASCII.
	EXPECT_EQ(backend.Call(backend.Login("ken"), "UpdateUserTitleDisplayName", {{"DisplayName", "Kōshitsu"}}).Status,
	          200);
	const Document pack = {{"StoreId", "CashShop"}, {"ItemId", "Cash1000"}, {"VirtualCurrency", "GO"}, {"Price", 60}};
	const auto packWith = [&](const char* inKey, const Document& inValue) {
		Document changed = pack;
		changed[inKey] = inValue;
		return changed;
	};
	struct Case
	{
		const char* Operation;
		Document Request;
		int Code;
	};
	const std::vector<Case> cases = {
	    {"PurchaseItem", packWith("Price", 59), 2},
	    {"PurchaseItem", packWith("Price", -60), 2},
	    {"PurchaseItem", packWith("VirtualCurrency", "CA"), 2},
	    {"PurchaseItem", packWith("StoreId", "GoldShop"), 5},
	    {"PurchaseItem", packWith("ItemId", "Safe2"), 5},
	    {"PurchaseItem",
	     {{"StoreId", "CashShop"}, {"ItemId", "Cash10000"}, {"VirtualCurrency", "GO"}, {"Price", 500}},
	     6},
	    {"UpdateUserData", {{"Data", {{"Safes", "[]"}}}}, 4},
	    {"UpdateUserData", {{"Data", {{"PlayerStats", "{}"}}}}, 4},
	    {"UpdateUserData", {{"Data", {{"Builds", std::string(4097, 'x')}}}}, 2},
	    {"UpdateAvatarUrl", {{"ImageUrl", "http://example.org/x.png"}}, 2},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "Al"}}, 2},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", std::string(26, 'x')}}, 2},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "A,l,f"}}, 2},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "<color=red>"}}, 2},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "invitations"}}, 1058},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", other.Id}}, 1058},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "Hawk"}}, 1058}, // the name of a bot
	    {"UpdateUserTitleDisplayName", {{"DisplayName", " БОРЯ "}}, 1058},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "Fedora\u00A0"}}, 2},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "\u3164\u3164\u3164"}}, 2},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "Two  blanks"}}, 2},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "\u0410nna"}}, 2},                   // Cyrillic A
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "\u0421\u043E\u0441\u043E"}}, 1058}, // "Coco" in Cyrillic
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "\u039A\u0391\u03A4\u0395"}}, 1058}, // "KATE" in Greek
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "Kate\u0301"}}, 2}, // combining accent, shown as a gap
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "Shithead"}}, 1234},
	    {"UpdateUserTitleDisplayName", {{"DisplayName", "The 1 shit"}}, 1234},
	    {"UpdateSharedGroupData", {{"SharedGroupId", "0123456"}, {"Data", {{"Status", "Wait"}}}}, 4},
	    {"GetPlayerProfile", {{"PlayFabId", "0000000000000001"}}, 5},
	    {"LoginWithFacebook", {{"AccessToken", "x"}}, 7},
	    {"NoSuchOperation", Document::object(), 5},
	    {"GetTime", Document::array(), 2},
	};
	const Document before = backend.Load(player);
	for (const Case& row : cases)
	{
		const TestBackend::Answer answer = backend.Call(player, row.Operation, row.Request);
		EXPECT_EQ(answer.Body.value("Code", 0), row.Code) << row.Operation << row.Request.dump() << answer.Text;
		EXPECT_GE(answer.Status, 400);
	}
	EXPECT_EQ(backend.Load(player), before);

	EXPECT_EQ(backend.Request("POST", "/v1/nothing/call/GetTime", "").Body.value("Code", 0), 1004);
	EXPECT_EQ(backend.Request("POST", "/v1/ostrane/call/GetTime", "").Status, 401);
	EXPECT_EQ(backend.Call({other.Ticket + "x", other.Id}, "GetTime", Document::object()).Status, 401);
	backend.Pass(service::WEEK + service::MINUTE);
	EXPECT_EQ(backend.Call(player, "GetTime", Document::object()).Status, 401);
}

TEST(UntrustedInputTest, DeviceOfAnotherAccountMovesOnlyWhenForced)
{
	TestBackend backend;
	const auto anna = backend.Login("anna");
	const auto boris = backend.Login("boris");
	const Document device = {{"CustomId", "boris" + std::string(32, '.')}};
	EXPECT_EQ(backend.Call(anna, "LinkCustomID", device).Body.value("Code", 0), 1012);
	EXPECT_EQ(backend.Login("boris").Id, boris.Id);
	Document forced = device;
	forced["ForceLink"] = true;
	EXPECT_EQ(backend.Call(anna, "LinkCustomID", forced).Status, 200);
	EXPECT_EQ(backend.Login("boris").Id, anna.Id);
}

TEST(UntrustedInputTest, RetriedWritesAreIdempotent)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const Document pack = {{"StoreId", "CashShop"}, {"ItemId", "Cash1000"}, {"VirtualCurrency", "GO"}, {"Price", 60}};
	const std::string first = backend.Call(player, "PurchaseItem", pack, "one").Text;
	backend.Restart();
	EXPECT_EQ(backend.Call(player, "PurchaseItem", pack, "one").Text, first);
	EXPECT_EQ(backend.Money(player, "GO"), 40);
	EXPECT_EQ(backend.Call(player, "PurchaseItem", pack, "two").Body.value("Code", 0), 6);
}

// A session without its row in the database would not recognise retried purchases.
TEST(UntrustedInputTest, TooManyLoginsEndThePlayersOldestSession)
{
	TestBackend backend;
	const auto status = [&backend](const TestBackend::Player& inPlayer) {
		return backend.Call(inPlayer, "GetTime", Document::object()).Status;
	};
	const auto oldest = backend.Login("anna");
	const auto other = backend.Login("boris");
	TestBackend::Player second;
	for (int i = 0; i < 20; ++i)
	{
		EXPECT_EQ(status(oldest), 200) << i;
		backend.Pass(service::MINUTE);
		const auto latest = backend.Login("anna");
		second = i == 0 ? latest : second;
	}
	EXPECT_EQ(status(oldest), 401);
	EXPECT_EQ(status(second), 200);
	EXPECT_EQ(status(other), 200);
}

TEST(UntrustedInputTest, ManyLoginsByAClockThatWasAheadDoNotEndTheNextSession)
{
	TestBackend backend;
	TestClock::SetWrong(service::DAY);
	for (int i = 0; i < 20; ++i)
	{
		backend.Login("anna");
	}
	TestClock::SetWrong(0);
	EXPECT_EQ(backend.Call(backend.Login("anna"), "GetTime", Document::object()).Status, 200);
}

// Otherwise a game that stays open would lose its connection, even during a search.
TEST(UntrustedInputTest, SessionsEndAWeekAfterTheirLastUse)
{
	TestBackend backend;
	const auto player = backend.Login("anna");
	const auto status = [&] { return backend.Call(player, "GetTime", Document::object()).Status; };
	for (int i = 0; i < 3; ++i)
	{
		backend.Pass(6 * service::DAY);
		backend.Restart();
		EXPECT_EQ(status(), 200) << i;
		backend.Tick();
	}
	backend.Pass(service::WEEK);
	EXPECT_EQ(status(), 401);
}

TEST(UntrustedInputTest, SecretsAreNotStoredInPlainText)
{
	TestBackend backend;
	const auto player = backend.Login("a-very-secret-device");
	std::string stored;
	for (const auto& entry : std::filesystem::directory_iterator(backend.Folder()))
	{
		std::ifstream file(entry.path(), std::ios::binary);
		stored.append(std::istreambuf_iterator<char>(file), {});
	}
	EXPECT_NE(stored.find("MaskMarlow"), std::string::npos);
	EXPECT_EQ(stored.find(player.Ticket), std::string::npos);
	EXPECT_EQ(stored.find("a-very-secret-device"), std::string::npos);
}

TEST(UntrustedInputTest, ClientsCannotFillTheDisk)
{
	TestBackend backend;
	const auto writer = backend.Login("writer");
	const Document event = {{"EventName", "noise"}, {"Body", std::string(50'000, 'x')}};
	int written = 0;
	while (written < 100 && backend.Call(writer, "WritePlayerEvent", event).Status == 200)
	{
		++written;
	}
	EXPECT_EQ(written, 20); // a megabyte
	EXPECT_EQ(backend.Call(backend.Login("other"), "WritePlayerEvent", event).Status, 200);
	backend.Pass(service::DAY);
	EXPECT_EQ(backend.Call(writer, "WritePlayerEvent", event).Status, 200);

	// Nor with migration records.
	const auto bring = [&](std::size_t inSize) {
		const Document record = {{"PlayfabId", writer.Id}, {"Name", std::string(inSize, 'x')}};
		return backend.Request("POST", "/origin", record.dump(), "X-Authentication-Client", writer.Ticket).Status;
	};
	EXPECT_EQ(bring(1000), 200);
	EXPECT_EQ(bring(3000), 400);

	// Nor with linked devices.
	const auto link = [&](int inDevice) {
		return backend.Call(writer, "LinkCustomID", {{"CustomId", std::to_string(inDevice) + std::string(32, '.')}})
		    .Status;
	};
	int linked = 0;
	while (linked < 100 && link(linked) == 200)
	{
		++linked;
	}
	EXPECT_EQ(linked, 20);
	EXPECT_EQ(link(0), 200); // already linked

	// Nor with new accounts.
	const auto login = [&](const char* inDevice, const char* inAddress) {
		const Document request = {{"CustomId", inDevice + std::string(32, '.')}, {"CreateAccount", true}};
		const auto noHeader = [](const char*) { return std::string_view(); };
		const int status = service::HandleRequest(backend.Service(), {"POST", "/v1/ostrane/call/LoginWithCustomID",
		                                                              request.dump(), noHeader, inAddress})
		                       .Status;
		backend.Service().Data.CommitTransaction();
		return status;
	};
	constexpr const char* STRANGER = "::ffff:203.0.113.7";
	while (backend.Service().NewAccounts.Take(STRANGER, 1, service::Clock::Now()))
	{
	}
	EXPECT_EQ(login("one more", STRANGER), 403);
	EXPECT_EQ(login("writer", STRANGER), 200); // has an account already
	EXPECT_EQ(login("another", "::ffff:203.0.113.8"), 200);
}
