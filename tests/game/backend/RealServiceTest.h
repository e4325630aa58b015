#pragma once

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/JsonRecord.h"

#include "tests/support/Frames.h"
#include "tests/support/TestBackend.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>

const std::string LONG_SECRET(32, '.');

// Calls the backend directly, without a network.
class DirectBackend final : public BackendService
{
public:
	explicit DirectBackend(TestBackend& inService) : m_Service(inService) { SetTitleId("ostrane"); }

	bool IsServer = false; // sends a match server's key

private:
	void Send(const std::string& inOperation, RequestKind, const std::string& inBody, OnResponse inOnAnswer,
	          OnError inOnError) override
	{
		const char* const header = IsServer ? "X-Authentication-Server" : "X-Authentication-Client";
		const TestBackend::Answer answer = m_Service.Request("POST", "/v1/ostrane/call/" + inOperation, inBody, header,
		                                                     IsServer ? TestBackend::TITLE_KEY : SessionTicket());
		answer.Status == 200 ? inOnAnswer(Json::Parse(answer.Text).value())
		                     : inOnError(JsonRecord::Parse<BackendError>(answer.Text));
	}

	TestBackend& m_Service;
};

class Caller final : public engine::Component
{
};
inline const engine::Registration<Caller> CALLER("RealServiceCaller");

class RealServiceTest : public testing::Test
{
protected:
	using LogIn = void (BackendService::*)(const DeviceLoginRequest&, BackendService::OnResult<LoginResult>,
	                                       BackendService::OnError);
	using Link = void (BackendService::*)(const LinkDeviceRequest&, BackendService::OnResult<NoRecord>,
	                                      BackendService::OnError);

	RealServiceTest()
	{
		auto backend = std::make_unique<DirectBackend>(m_Service);
		m_Direct = backend.get();
		BackendService::SetCurrent(std::move(backend));
	}
	~RealServiceTest() override
	{
		engine::Scenes::Clear();
		BackendService::SetCurrent(nullptr);
		WritableAccount::Reset();
	}

	// Returns the result of a request and sets `m_Error`, which is 0 on success.
	template <class Request, class Result>
	Result Ask(void (BackendService::*inOperation)(const Request&, std::function<void(const Result&)>,
	                                               BackendService::OnError),
	           const std::type_identity_t<Request>& inRequest)
	{
		Result result;
		m_Error = 0;
		(m_Direct->*inOperation)(
		    inRequest, [&](const Result& inResult) { result = inResult; },
		    [&](const BackendError& inError) { m_Error = inError.Code; });
		return result;
	}

	// Logs in as this player. Returns their ID.
	std::string Enter(const std::string& inName)
	{
		m_Service.Login(inName);
		DeviceLoginRequest login;
		login.CustomId = inName + LONG_SECRET;
		const std::string id = Ask(&BackendService::LoginWithCustomID, login).PlayFabId;
		EXPECT_EQ(Ask(&BackendService::UpdateUserTitleDisplayName, {inName}).DisplayName, inName);
		return id;
	}
	std::map<std::string, std::int64_t> Money()
	{
		CombinedInfoRequest request;
		request.InfoRequestParameters.GetUserVirtualCurrency = true;
		std::map<std::string, std::int64_t> money;
		const CombinedInfo info = Ask(&BackendService::GetPlayerCombinedInfo, request).InfoResultPayload;
		for (const auto& [currency, amount] : info.UserVirtualCurrency)
		{
			money[currency] = amount;
		}
		return money;
	}
	void Run(engine::Task inTask)
	{
		auto& caller = engine::SceneObject::Create("Caller").AddComponent<Caller>();
		const engine::TaskHandle run = caller.StartTask(std::move(inTask));
		RunSeconds(0.2);
		EXPECT_FALSE(run.IsRunning());
	}

	TestBackend m_Service;
	DirectBackend* m_Direct = nullptr;
	int m_Error = 0;
};
