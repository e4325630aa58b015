#include "game/backend/matchmaking/RestRequest.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Time.h"
#include "game/backend/services/BackendService.h"
#include "game/defs/match/NetHashLoader.h"

#include <algorithm>
#include <stdexcept>

namespace
{

// Seconds.
constexpr double TIME_LIMIT = 15.0;
constexpr double ATTEMPT = 6.0; // retry dead connections before matchmaking times out

} // namespace

void RequestDescription::AddHeader(const char* inName, const std::string& inValue)
{
	Parameters.push_back({RequestParameter::Kind::Header, inName, inValue});
}

void RequestDescription::AddBody(std::string inJson)
{
	Parameters.push_back({RequestParameter::Kind::Body, NMMRequestHelper::ContentType, std::move(inJson)});
}

EngineWebRequestWrapper::EngineWebRequestWrapper(RequestMethod inMethod, std::string inAddress, std::string inData)
    : m_Data(std::move(inData))
{
	const std::string_view method = engine::EnumName(inMethod);
	if (method.empty())
	{
		throw std::out_of_range("Unknown HTTP method " + std::to_string(static_cast<int>(inMethod)));
	}
	if (inMethod <= RequestMethod::DELETE)
	{
		m_InnerRequest = engine::WebRequestOptions{.Url = std::move(inAddress),
		                                           .Method = std::string(method),
		                                           .Body = m_Data,
		                                           .TimeLimit = ATTEMPT,
		                                           .QueueTimeLimit = TIME_LIMIT - ATTEMPT,
		                                           .RetryTime = TIME_LIMIT};
	}
}

engine::Task EngineWebRequestWrapper::SendAsync(OnDone inOnDone) const
{
	engine::WebRequest request(*m_InnerRequest);
	co_await request;
	if (inOnDone)
	{
		inOnDone(request.Answer());
	}
}

std::optional<EngineWebRequestWrapper> RestRequestConvertor::Convert(const std::string& inAddress,
                                                                     const RequestDescription& inDescription)
{
	const auto& parameters = inDescription.Parameters;
	const auto body = std::find_if(parameters.begin(), parameters.end(), [](const RequestParameter& inParameter) {
		return inParameter.Kind == RequestParameter::Kind::Body;
	});
	const bool needsBody = inDescription.Method == RequestMethod::POST || inDescription.Method == RequestMethod::PUT;
	if (needsBody && body == parameters.end())
	{
		return std::nullopt;
	}
	EngineWebRequestWrapper request(inDescription.Method, inAddress, needsBody ? body->Value : std::string());
	if (!request.m_InnerRequest)
	{
		return std::nullopt;
	}
	for (const RequestParameter& parameter : parameters)
	{
		if (parameter.Kind == RequestParameter::Kind::Header)
		{
			request.m_InnerRequest->Headers.emplace_back(parameter.Name, parameter.Value);
		}
	}
	return request;
}

std::string NMMNewMatchmakingSettings::BaseUrl()
{
	return BackendService::Current().Address() + "/v1/";
}

std::string NMMRequestHelper::DumpRequest(const EngineWebRequestWrapper& inRequest, bool inIsClient)
{
	std::string text = inIsClient ? "Client" : "Server";
	if (!inRequest.m_InnerRequest)
	{
		return text;
	}
	text += ": URL: " + inRequest.m_InnerRequest->Url + ", method: " + inRequest.m_InnerRequest->Method +
	        "\nBody: " + inRequest.m_Data;
	for (const std::string_view key : HeaderKeys)
	{
		for (const auto& [name, value] : inRequest.m_InnerRequest->Headers)
		{
			if (name == key && !value.empty())
			{
				text += "\n" + name + ": " + (key.starts_with("X-Authentication") ? "***" : value);
			}
		}
	}
	return text;
}

engine::Task RunRestRequest(engine::Ref<engine::Component> inRunner, std::string inPath,
                            RequestDescription inDescription, EngineWebRequestWrapper::OnDone inOnAnswer)
{
	// Do not send requests with an unset credential: the service would refuse them.
	const bool hasEmptyHeader = std::any_of(
	    inDescription.Parameters.begin(), inDescription.Parameters.end(), [](const RequestParameter& inParameter) {
		    return inParameter.Kind == RequestParameter::Kind::Header && inParameter.Value.empty();
	    });
	inDescription.AddHeader(NetHashLoader::Header, NetHashLoader::LoadHashFromResource());
	std::optional<EngineWebRequestWrapper> request =
	    RestRequestConvertor::Convert(NMMNewMatchmakingSettings::BaseUrl() + inPath, inDescription);
	if (!inRunner || !request || hasEmptyHeader || BackendService::Current().Address().empty())
	{
		co_await engine::NextFrame();
		inOnAnswer({.Status = 0, .Error = "The request is incomplete, or the backend has no address", .Text = {}});
		co_return;
	}
	request->m_InnerRequest->RetryTime = inDescription.IsNotIdempotent ? 0.0 : TIME_LIMIT;
	co_await request->SendAsync(inOnAnswer);
}
