#pragma once

#include "engine/core/Component.h"
#include "engine/web/WebRequest.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

// Requests to the matchmaking service: a factory describes one, the convertor makes a web request of it, and a task
// sends it and hands the answer to whoever can read it.

enum class RequestMethod : int
{
	GET = 0,
	POST = 1,
	PUT = 2,
	DELETE = 3,
	HEAD = 4,
	OPTIONS = 5,
	PATCH = 6
};

struct RequestParameter
{
	enum class Kind
	{
		Header,
		Body
	};

	Kind Kind;
	std::string Name;
	std::string Value;
};

struct RequestDescription
{
	RequestMethod Method = RequestMethod::GET;
	std::vector<RequestParameter> Parameters; // at most one body
	bool HarmsWhenRepeated = false;           // whoever sends it finds out whether it has arrived

	void AddHeader(const char* inName, const std::string& inValue);
	void AddBody(std::string inJson);
};

// One request, ready to be sent.
class EngineWebRequestWrapper
{
public:
	using OnDone = std::function<void(const engine::WebResponse&)>;

	// Throws std::out_of_range for a method that does not exist.
	EngineWebRequestWrapper(RequestMethod inMethod, std::string inAddress, std::string inData = {});

	// To be run on a component. The answer comes in any case.
	engine::Task SendAsync(OnDone inOnDone) const;

	// None for methods that the service does not know.
	std::optional<engine::WebRequestOptions> m_InnerRequest;
	std::string m_Data;
};

class RestRequestConvertor
{
public:
	// None for what cannot be sent: a method that the service does not know, or a body that is missing.
	static std::optional<EngineWebRequestWrapper> Convert(const std::string& inAddress,
	                                                      const RequestDescription& inDescription);
};

struct NMMNewMatchmakingSettings
{
	// "https://host/v1/": the matchmaking service stands beside the accounts.
	static std::string BaseUrl();
};

class NMMRequestHelper
{
public:
	static constexpr const char* ContentType = "application/json";
	static constexpr const char* CacheControl = "no-cache";
	static constexpr const char* HeaderKeys[] = {"Content-Type", "Cache-Control", "X-Authentication-Client", "Accept",
	                                             "X-Authentication-Server"};

	// For those who look for a fault. Logins and keys are masked.
	static std::string DumpRequest(const EngineWebRequestWrapper& inRequest, bool inIsClient);
};

// Sends the request on the component, again while there is no answer unless that does harm, and ends once one has been
// read. The reader runs in any case; without a request it gets an answer that says so.
engine::Task RunRestRequest(engine::Ref<engine::Component> inRunner, std::string inPath,
                            RequestDescription inDescription, EngineWebRequestWrapper::OnDone inOnAnswer);
