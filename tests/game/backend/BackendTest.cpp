#include "game/backend/services/WebBackend.h"

#include "engine/core/Time.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/services/LoadReport.h"
#include "game/backend/services/ServerTime.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/messages/Messenger.h"

#include "tests/support/FakeHttpServer.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <stdexcept>
#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;

// --- HTTP client of the backend ---

namespace
{

WebBackend& UseWeb(const FakeHttpServer& inServer)
{
	auto backend = std::make_unique<WebBackend>(inServer.Address(), "title");
	WebBackend& used = *backend;
	BackendService::SetCurrent(std::move(backend));
	return used;
}

} // namespace

TEST(WebBackendTest, AcceptsOnlyEncryptedOrLocalAddresses)
{
	for (const char* address :
	     {"https://play.example", "http://127.0.0.1:80", "http://localhost:80/", "http://[::1]", "http://LocalHost"})
	{
		EXPECT_NO_THROW(WebBackend(address, "title")) << address;
	}
	for (const char* address : {"http://play.example", "http://127.0.0.1.play.example", "http://127.0.0.1@play.example",
	                            "http://localhost@play.example", "ftp://127.0.0.1", "play.example", ""})
	{
		EXPECT_THROW(WebBackend(address, "title"), std::invalid_argument) << address;
	}
}

TEST(WebBackendTest, ResponsesArriveAsynchronouslyAsResultsOrErrors)
{
	const FakeHttpServer server([](const FakeHttpServer::Request& inRequest) -> FakeHttpServer::Reply {
		if (inRequest.Line.find("GetTime") != std::string::npos)
		{
			return {200, R"({"Time": "2026-01-31T12:00:00.000Z"})"};
		}
		if (inRequest.Line.find("GetTitleNews") != std::string::npos)
		{
			return {404, R"({"Code": 1004, "Name": "InvalidTitleId", "Message": "no such title"})"};
		}
		return {200, "<html>Please log in</html>"};
	});
	UseWeb(server);
	std::vector<std::string> heard;
	const auto onError = [&](const BackendError& inError) { heard.push_back(std::to_string(inError.Code)); };
	BackendService& backend = BackendService::Current();
	backend.GetTime([&](const TimeResult&) { heard.emplace_back("time"); }, onError);
	EXPECT_THAT(heard, ElementsAre());
	EXPECT_TRUE(RunFramesUntil([&] { return heard.size() == 1; }, 20.0));
	backend.GetTitleNews({}, {}, onError);
	EXPECT_TRUE(RunFramesUntil([&] { return heard.size() == 2; }, 20.0));
	backend.GetFriendsList({}, onError);
	EXPECT_TRUE(RunFramesUntil([&] { return heard.size() == 3; }, 20.0));
	EXPECT_THAT(heard, ElementsAre("time", "1004", std::to_string(BackendError::BadResponse)));
	EXPECT_THAT(server.Requests()[0].Line, HasSubstr("POST /v1/title/call/GetTime "));
}

// Idempotent retries: a purchase whose response was lost may have been made, so it is repeated with the same request
// ID.
TEST(WebBackendTest, WritesKeepTheirOrderAndRetriesAreIdempotent)
{
	int lost = 2;
	const FakeHttpServer server([&lost](const FakeHttpServer::Request&) -> FakeHttpServer::Reply {
		return {200, "{}", lost-- > 0};
	});
	UseWeb(server);
	int done = 0;
	const auto onDone = [&](const NoRecord&) { ++done; };
	BackendService::Current().PurchaseItem({}, onDone, {});
	BackendService::Current().UpdateAvatarUrl({"7"}, onDone, {});
	EXPECT_TRUE(RunFramesUntil([&] { return done == 2; }, 20.0));
	const std::vector<FakeHttpServer::Request> requests = server.Requests();
	ASSERT_EQ(requests.size(), 4u);
	const std::string id = requests[0].Header("x-request-id");
	EXPECT_FALSE(id.empty());
	for (int i = 0; i < 3; ++i)
	{
		EXPECT_THAT(requests[static_cast<std::size_t>(i)].Line, HasSubstr("PurchaseItem"));
		EXPECT_EQ(requests[static_cast<std::size_t>(i)].Header("x-request-id"), id);
	}
	EXPECT_THAT(requests[3].Line, HasSubstr("UpdateAvatarUrl"));
	EXPECT_NE(requests[3].Header("x-request-id"), id);
}

TEST(WebBackendTest, BackendRestartIsHiddenByRetries)
{
	int lost = 3;
	const FakeHttpServer server([&lost](const FakeHttpServer::Request&) -> FakeHttpServer::Reply {
		--lost;
		return {lost == 0 ? 502 : 200, "{}", lost > 0}; // the last failure comes from a proxy
	});
	UseWeb(server);
	std::string heard;
	BackendService::Current().GetFriendsList([&](const FriendsResult&) { heard = "friends"; },
	                                         [&](const BackendError& inError) { heard = inError.Name; });
	EXPECT_TRUE(RunFramesUntil([&] { return !heard.empty(); }, 20.0));
	EXPECT_EQ(heard, "friends");
	EXPECT_EQ(server.Requests().size(), 4u);
}

// On a slow connection, the login's many requests take longer than each of them may.
TEST(WebBackendTest, SlowResponsesOnlyDelayTheRequestsBehindThem)
{
	const FakeHttpServer server([](const FakeHttpServer::Request&) -> FakeHttpServer::Reply {
		std::this_thread::sleep_for(std::chrono::milliseconds(3500));
		return {};
	});
	UseWeb(server);
	constexpr int REQUESTS = 5;
	int done = 0;
	int failed = 0;
	for (int i = 0; i < REQUESTS; ++i)
	{
		BackendService::Current().UpdateAvatarUrl(
		    {"7"}, [&](const NoRecord&) { ++done; }, [&](const BackendError&) { ++failed; });
	}
	EXPECT_TRUE(RunFramesUntil([&] { return done + failed == REQUESTS; }, 60.0));
	EXPECT_EQ(done, REQUESTS);
}

// --- Load reports ---

TEST(LoadReportTest, EachRequestCountsOnceAndForItsOwnPass)
{
	std::vector<std::string> heard;
	const auto listen = [&](const char* inWhat) {
		return [&heard, inWhat](std::string inLabel) {
			heard.push_back(inLabel + inWhat + (LoadReport::IsOfPresentPass() ? "" : " of another pass"));
		};
	};
	Messenger<std::string>::AddListener(Messages::PfDataReceived, listen(" came"));
	Messenger<std::string>::AddListener(Messages::PfDataFailed, listen(" failed"));

	LoadReport::BeginPass();
	std::optional<LoadReport> old("old");
	LoadReport::EndPass();
	LoadReport::BeginPass();
	const LoadReport tokens("tokens");
	std::optional<LoadReport> forgotten("forgotten");
	LoadReport::EndPass();
	const LoadReport alone("alone");

	tokens.Received();
	tokens.Failed();
	forgotten.reset();
	old->Received();
	alone.Received();
	EXPECT_THAT(heard, ElementsAre("tokens came", "forgotten failed", "old came of another pass",
	                               "alone came of another pass"));
}

// --- Time ---

TEST(ServerTimeTest, TimestampsCanBeComparedAcrossMonths)
{
	constexpr std::int64_t DAY = 86'400'000;
	const ServerTime start{176'523'000, ServerTime::LocalTimeMs()};
	EXPECT_EQ(ServerTime::GetIntDate(start.Time), 3'010'203);
	EXPECT_LT(start.GetTimeMs() - start.Time, 1000);
	EXPECT_TRUE(start.TimePassed(start.Time));
	EXPECT_FALSE(start.TimePassed(start.Time + DAY));
	EXPECT_LE(start.Subtract(300'000), 300'000);
	EXPECT_GT(start.Subtract(300'000), 299'000);

	// The first of February, ten seconds after midnight; the stamp is from twenty seconds before.
	const ServerTime february{31 * DAY + 10'000, ServerTime::LocalTimeMs()};
	const int stamp = ServerTime::GetIntDate(31 * DAY - 10'000);
	EXPECT_EQ(stamp, 31'235'950);
	EXPECT_NEAR(static_cast<double>(february.SecondsSince(stamp)), 20.0, 1.0);
}

// --- Records ---

namespace
{

enum class Fruit
{
	Apple = 0,
	Pear = 3
};

struct Basket
{
	std::string Owner = "nobody";
	std::vector<Fruit> Fruits;
	OrderedMap<int> Prices;
	std::optional<std::int64_t> Sold;

	void Members(JsonMembers& ioMembers)
	{
		ioMembers("Owner", Owner)("Fruits", Fruits)("Prices", Prices)("Sold", Sold);
	}
};

} // namespace

TEST(JsonRecordTest, MissingMembersKeepTheirValuesAndWrongOnesThrow)
{
	const auto basket = JsonRecord::Parse<Basket>(
	    R"({"Fruits": ["Pear", 0], "Prices": {"b": 2, "a": 1.5}, "Sold": 9007199254740993, "Other": []})");
	EXPECT_EQ(basket.Owner, "nobody");
	EXPECT_THAT(basket.Fruits, ElementsAre(Fruit::Pear, Fruit::Apple));
	EXPECT_EQ(basket.Prices, (OrderedMap<int>{{"b", 2}, {"a", 2}}));
	EXPECT_EQ(basket.Sold, 9'007'199'254'740'993);
	EXPECT_EQ(JsonRecord::ToText(basket),
	          R"({"Owner":"nobody","Fruits":[3,0],"Prices":{"b":2,"a":2},"Sold":9007199254740993})");

	const std::string deep = std::string(100'000, '[');
	std::string wide = R"({"Prices": {"a": 1)";
	for (int i = 0; i < 5000; ++i)
	{
		wide += ",\"" + std::to_string(i) + "\": 1";
	}
	wide += "}}";
	for (const std::string& text : {std::string(R"({"Fruits": 3})"), std::string(R"({"Fruits": ["Plum"]})"),
	                                std::string(R"({"Prices": {"a": 1e300}})"), std::string("{"), deep, wide})
	{
		EXPECT_THROW(JsonRecord::Parse<Basket>(text), JsonError) << text.substr(0, 40);
	}
}

namespace
{

template <class T>
std::string ReadAndWrite(const std::string& inText)
{
	return JsonRecord::ToText(JsonRecord::Parse<T>(inText));
}

} // namespace

// Round trip: other programs read and write these records, too, so no name or value may change.
TEST(JsonRecordTest, BackendRecordsSurviveARoundTrip)
{
	struct Case
	{
		std::string (*Copy)(const std::string&);
		std::string Text;
	};
	const Case cases[] = {
	    {ReadAndWrite<MigrationSavePlayerData>,
	     R"({"Name":"Anna","PlayfabId":"1A","Token":"123456","DeviceType":"Android Device","DeviceId":"d"})"},
	    {ReadAndWrite<UserAccountInfo>,
	     R"({"PlayFabId":"1A","TitleInfo":{"DisplayName":"Anna"},"FacebookInfo":{"FacebookId":"7"}})"},
	    {ReadAndWrite<PlayerProfile>,
	     R"({"PlayerId":"1A","DisplayName":"Anna","AvatarUrl":"7","Locations":[{"CountryCode":"GB"}],"Statistics":[{"Name":"RankPoints","Value":3,"Version":1}]})"},
	    {ReadAndWrite<UpdateSharedGroupRequest>, R"({"SharedGroupId":"0123456","Data":{"Status":"Wait"}})"},
	};
	for (const Case& record : cases)
	{
		EXPECT_EQ(record.Copy(record.Text), record.Text);
	}
}
