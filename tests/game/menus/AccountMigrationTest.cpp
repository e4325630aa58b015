/*
 * Checks how a player's migration record is sent to the backend and how the migration code gets to
 * the clipboard. The first test runs a real WebBackend against a local HTTP server whose answer it
 * changes from refusal to success, and broadcasts the record at each stage. The second compares
 * the clipboard with the generated code.
 */
#include "game/menus/startup/AccountMigration.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/input/Input.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/WebBackend.h"
#include "game/core/messages/Messenger.h"
#include "tests/support/FakeHttpServer.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

TEST(AccountMigrationTest, RecordIsSentOncePerDeviceWithTheSessionTicket)
{
	const LogLines log;
	std::atomic<int> status = 403;
	FakeHttpServer server([&status](const FakeHttpServer::Request& inRequest) -> FakeHttpServer::Reply {
		// Logins succeed throughout; the changing status applies to the other requests.
		const bool isLogin = inRequest.Line.find("/call/") != std::string::npos;
		return {.Status = isLogin ? 200 : status.load(),
		        .Body = isLogin ? R"({"SessionTicket": "the session", "PlayFabId": "A1"})" : "{}"};
	});
	const auto sent = [&server] {
		std::vector<FakeHttpServer::Request> requests = server.Requests();
		// Leaves out the login, so that the count below covers just the records.
		std::erase_if(requests, [](const FakeHttpServer::Request& r) { return !r.Line.starts_with("POST /origin "); });
		return requests;
	};
	// Gives up after 300 rounds of at least 5 ms. The frames let the game handle the answers
	// meanwhile.
	const auto wait = [](const auto& inCondition) {
		for (int i = 0; i < 300 && !inCondition(); ++i)
		{
			std::this_thread::sleep_for(std::chrono::milliseconds(5));
			RunFrame();
		}
		return inCondition();
	};
	BackendService::SetCurrent(std::make_unique<WebBackend>(server.Address(), "title"));
	BackendService::Current().LoginWithCustomID({}, {}, {});
	ASSERT_TRUE(wait([] { return BackendService::Current().IsClientLoggedIn(); }));

	// With two helpers, the four broadcasts below must still cause just two requests: the refused
	// one and the accepted one.
	engine::SceneObject::Create("Migration").AddComponent<MigrationHelper>();
	engine::SceneObject::Create("Migration").AddComponent<MigrationHelper>(); // as after a restart of the game
	const auto tell = [] { Messenger<std::string>::Broadcast(Messages::SaveMigrationData, R"({"Token": "123456"})"); };
	tell();
	EXPECT_TRUE(sent().empty()) << "the player has no name yet";
	WritableAccount::Player.AccountInfo.TitleInfo.DisplayName = "Anna";
	tell();
	// The refusal must have arrived first, or the next check would prove nothing.
	ASSERT_TRUE(wait([&log] { return log.Has("HTTP RESULT: {}"); }));
	// A mark set here would keep the record from being sent again.
	EXPECT_EQ(engine::Preferences::Number("MigrationDataSaved"), 0) << "it was refused";
	status = 200;
	tell();
	ASSERT_TRUE(wait([] { return engine::Preferences::Number("MigrationDataSaved") == 1; }));
	tell();
	EXPECT_TRUE(log.Has("User data already saved. Returning"));
	ASSERT_EQ(sent().size(), 2u);
	EXPECT_EQ(sent().back().Header("x-authentication-client"), "the session");
	EXPECT_EQ(sent().back().Body, R"({"Token": "123456"})");
	// The token belongs in the request body but in no line of the log.
	for (const std::string& line : log.All())
	{
		EXPECT_EQ(line.find("123456"), std::string::npos) << line;
	}
	// The backend is global and would otherwise outlive the server it talks to.
	BackendService::SetCurrent(nullptr);
	engine::Scenes::Clear();
}

TEST(AccountMigrationTest, MigrationCodeIsCopiedToTheClipboard)
{
	WritableAccount::Player.PlayerId = "A1";
	engine::SceneObject::Create("Notice").AddComponent<Migration_block_popup>().CopyIdToClipboard();
	EXPECT_EQ(engine::Input::Clipboard(), PfAuthentication::GenerateMigrationCode("A1"));
	// Checked apart from the generator, which the line above takes as its own measure.
	EXPECT_EQ(engine::Input::Clipboard().size(), 6u);
	engine::Scenes::Clear();
}
