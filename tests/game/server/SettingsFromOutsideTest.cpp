#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Storage.h"
#include "game/defs/match/GameMode.h"
#include "game/server/diagnostics/RegionResolutionHandler.h"
#include "game/server/host/PlayFabGameSettings.h"

#include "tests/support/FakeHttpServer.h"
#include "tests/support/Processes.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace
{

// Minimal HTTP server: the n-th request gets the n-th response.
void ServeWeb(Board& outBoard, const std::vector<std::string>& inAnswers)
{
	const int listener = socket(AF_INET, SOCK_STREAM, 0);
	sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
	socklen_t size = sizeof(address);
	ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
	listen(listener, 5);
	getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
	outBoard.Write("port", ntohs(address.sin_port));
	for (const std::string& answer : inAnswers)
	{
		const int visitor = accept(listener, nullptr, nullptr);
		char request[4096];
		ASSERT_GT(recv(visitor, request, sizeof(request), 0), 0);
		ASSERT_GT(send(visitor, answer.data(), answer.size(), 0), 0);
		close(visitor);
		outBoard.Write("answered", answer);
	}
	close(listener);
}

} // namespace

TEST(SettingsFromOutsideTest, OnlyAPlausibleResponseSetsTheRegion)
{
	const std::vector<std::pair<std::string, std::string>> cases = {
	    {"HTTP/1.0 200 OK\r\n\r\n USEast \n", "USEast"},
	    {"HTTP/1.0 500 Oops\r\n\r\nAsia", "USEast"},
	    {"HTTP/1.0 200 OK\r\n\r\n<html>Please log in</html>", "USEast"},
	    {"HTTP/1.0 200 OK\r\n\r\n", "USEast"},
	    {"HTTP/1.0 200 OK\r\n\r\nAsia", "Asia"},
	};
	Processes processes;
	processes.AddHelper("web", [&](Board& outBoard) {
		std::vector<std::string> answers;
		for (const auto& [answer, region] : cases)
		{
			answers.push_back(answer);
		}
		ServeWeb(outBoard, answers);
		outBoard.Write("closed", "");
		pause();
	});
	processes.Add("client", [&](Board& outBoard) {
		const auto address = "http://127.0.0.1:" + std::to_string(std::stoi(outBoard.WaitFor("port"))) + "/region";
		const engine::Template handler =
		    MakeTemplate("Region", "<Object><RegionResolutionHandler m_ResolutionUrl=\"" + address + "\"/></Object>");
		for (const auto& [answer, region] : cases)
		{
			engine::SceneObject* object = handler.Instantiate();
			EXPECT_TRUE(RunFramesUntil([&, &answer = answer] { return outBoard.Read("answered") == answer; }, 20.0));
			RunFrames(0.1);
			EXPECT_EQ(GameDefs::GameMode::Region(), region) << answer;
			object->Destroy();
		}
		outBoard.WaitFor("closed");
		handler.Instantiate();
		RunFrames(0.5, 2.0);
		EXPECT_EQ(GameDefs::GameMode::Region(), "Asia") << "without a response, the region stays";
	});
	processes.Run();
}

// Otherwise matchmaking would look for players and servers in different regions until the next start.
TEST(SettingsFromOutsideTest, RegionIsRequestedAgainAfterALostResponse)
{
	int requests = 0;
	const FakeHttpServer backend([&](const FakeHttpServer::Request&) -> FakeHttpServer::Reply {
		return {.Status = 200, .Body = "Asia", .IsLost = ++requests == 1};
	});
	MakeTemplate("Region", "<Object><RegionResolutionHandler m_ResolutionUrl=\"" + backend.Address() + "\"/></Object>")
	    .Instantiate();
	RunFrames(0.1);
	engine::Storage::Write("scenes/Empty.xml", "<Scene/>");
	engine::Scenes::Load("Empty"); // as the menu does
	EXPECT_TRUE(RunFramesUntil([] { return GameDefs::GameMode::Region() == "Asia"; }, 20.0));
}

TEST(SettingsFromOutsideTest, RoundTimeComesFromTheBackend)
{
	const struct
	{
		const char* Settings;
		int Seconds;
		bool IsLoaded;
	} cases[] = {
	    {R"({"RoundTimeSecs": 240})", 240, true},
	    {R"({"LobbyTimeoutSecs": 30, "RoundTimeSecs": "150"})", 150, true},
	    {R"([240])", 150, false},
	    {R"({"RoundTimeSecs": "long"})", 180, true},
	    {"soon", 180, false},
	    {R"({})", 180, true},
	};
	for (const auto& [settings, seconds, isLoaded] : cases)
	{
		PlayFabGameSettings::SuccessfullyLoaded = false;
		PlayFabGameSettingsSync::ExtractJson({{"GameSettings", settings}});
		EXPECT_EQ(PlayFabGameSettings::RoundTimeSecs, seconds) << settings;
		EXPECT_EQ(PlayFabGameSettings::SuccessfullyLoaded, isLoaded) << settings;
	}
}
