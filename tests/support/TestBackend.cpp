#include "tests/support/TestBackend.h"

#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "service/Dispatcher.h"
#include "service/Secrets.h"
#include "service/Upkeep.h"

#include <gtest/gtest.h>

#include <filesystem>

TestBackend::TestBackend(std::string inFolder)
    : m_Folder(inFolder.empty() ? engine::Storage::Folder() + "/backend" : std::move(inFolder)),
      m_Data(engine::Resources::DataFolder())
{
	std::filesystem::create_directories(m_Folder);
	service::Secrets::SetUp();
	Restart();
}

TestBackend::~TestBackend()
{
	service::Clock::SetAhead(0);
}

void TestBackend::StartWith(const std::string& inDataFolder)
{
	m_Data = inDataFolder;
	m_Backend.reset();
	m_Backend = std::make_unique<service::Backend>(m_Data, m_Folder, service::ServerKeys{MATCHMAKING_KEY, TITLE_KEY});
}

void TestBackend::Tick()
{
	service::DoUpkeep(*m_Backend, true);
	ASSERT_TRUE(m_Backend->Data.CommitTransaction());
}

void TestBackend::Pass(service::Milliseconds inTime)
{
	m_Ahead += inTime;
	service::Clock::SetAhead(m_Ahead);
}

TestBackend::Answer TestBackend::Request(const std::string& inMethod, const std::string& inPath,
                                         const std::string& inBody, const std::string& inHeader,
                                         const std::string& inValue, const std::string& inId)
{
	std::map<std::string, std::string> headers = m_Headers;
	headers[inHeader] = inValue;
	headers["X-Request-Id"] = inId;
	const service::HttpResponse response = service::HandleRequest(
	    *m_Backend, {inMethod, inPath, inBody,
	                 [&](const char* inName) -> std::string_view {
		                 const auto header = headers.find(inName);
		                 return header != headers.end() ? std::string_view(header->second) : std::string_view();
	                 },
	                 m_Caller});
	m_Backend->Data.CommitTransaction();
	Answer result{response.Status, response.Body != nullptr ? *response.Body : "", {}};
	result.Body = service::Document::parse(result.Text, nullptr, false);
	result.Body = result.Body.is_discarded() ? service::Document() : result.Body;
	return result;
}

TestBackend::Player TestBackend::Login(const std::string& inDevice)
{
	const service::Document request = {{"CustomId", inDevice + std::string(32, '.')}, {"CreateAccount", true}};
	const service::Document body = Request("POST", "/v1/ostrane/call/LoginWithCustomID", request.dump()).Body;
	const Player player{body.at("SessionTicket"), body.at("PlayFabId")};
	Run(player, "CreateBasicData", {});
	return player;
}

TestBackend::Answer TestBackend::Call(const Player& inPlayer, const std::string& inOperation,
                                      const service::Document& inRequest, const std::string& inId)
{
	return Request("POST", "/v1/ostrane/call/" + inOperation, inRequest.dump(), "X-Authentication-Client",
	               inPlayer.Ticket, inId);
}

service::Document TestBackend::Run(const Player& inPlayer, const std::string& inFunction,
                                   const service::Document& inParameter)
{
	const service::Document body =
	    Call(inPlayer, "ExecuteCloudScript", {{"FunctionName", inFunction}, {"FunctionParameter", inParameter}}).Body;
	return body.contains("Error") ? service::Document{{"ScriptError", body.at("Error").at("Message")}}
	                              : body.value("FunctionResult", service::Document());
}

service::Document TestBackend::RunAsServer(const std::string& inFunction, const service::Document& inParameter)
{
	const service::Document request = {{"FunctionName", inFunction}, {"FunctionParameter", inParameter}};
	const service::Document body =
	    Request("POST", "/v1/ostrane/call/ExecuteCloudScript", request.dump(), "X-Authentication-Server", TITLE_KEY)
	        .Body;
	return body.contains("Error") ? service::Document{{"ScriptError", body.at("Error").at("Message")}}
	                              : body.value("FunctionResult", service::Document());
}

service::Document TestBackend::Load(const Player& inPlayer)
{
	const service::Document wanted = {{"GetUserAccountInfo", true},     {"GetUserInventory", true},
	                                  {"GetUserVirtualCurrency", true}, {"GetUserData", true},
	                                  {"GetUserReadOnlyData", true},    {"GetPlayerProfile", true},
	                                  {"GetPlayerStatistics", true},    {"GetTitleData", true}};
	return Call(inPlayer, "GetPlayerCombinedInfo", {{"InfoRequestParameters", wanted}}).Body.at("InfoResultPayload");
}

service::Document TestBackend::ReadOnly(const Player& inPlayer, const std::string& inKey)
{
	return service::Document::parse(Load(inPlayer).at("UserReadOnlyData").at(inKey).at("Value").get<std::string>());
}

int TestBackend::Money(const Player& inPlayer, const std::string& inCurrency)
{
	return Load(inPlayer).at("UserVirtualCurrency").at(inCurrency);
}

void TestBackend::Change(const Player& inPlayer, const std::function<void(service::Account&)>& inChange)
{
	const service::RequestContext context = m_Backend->CreateContext();
	service::Account account(context, service::PlayerIdFromText(inPlayer.Id));
	inChange(account);
	account.Save();
	m_Backend->Data.EndRequest(true);
	ASSERT_TRUE(m_Backend->Data.CommitTransaction());
}
