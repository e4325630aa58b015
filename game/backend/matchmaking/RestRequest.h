#pragma once

#include "engine/core/Component.h"
#include "engine/web/WebRequest.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

// REST client for the matchmaking service: a factory describes a request, the convertor turns it into a web request,
// and a task sends it and passes the response to a handler.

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
	bool IsNotIdempotent = false;             // not idempotent: the sender checks whether it arrived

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

	// Run it on a component. Calls inOnDone with any outcome.
	engine::Task SendAsync(OnDone inOnDone) const;

	// nullopt for methods that the service does not support.
	std::optional<engine::WebRequestOptions> m_InnerRequest;
	std::string m_Data;
};

class RestRequestConvertor
{
public:
	// Returns nullopt for a method that the service does not support, or if a required body is missing.
	static std::optional<EngineWebRequestWrapper> Convert(const std::string& inAddress,
	                                                      const RequestDescription& inDescription);
};

struct NMMNewMatchmakingSettings
{
	// "https://host/v1/": the matchmaking service runs on the same host as the account service.
	static std::string BaseUrl();
};

class NMMRequestHelper
{
public:
	static constexpr const char* ContentType = "application/json";
	static constexpr const char* CacheControl = "no-cache";
	static constexpr const char* HeaderKeys[] = {"Content-Type", "Cache-Control", "X-Authentication-Client", "Accept",
	                                             "X-Authentication-Server"};

	// --- Not called yet ---
	// For debugging. Credentials in the headers are masked, but those in the body are not.
	static std::string DumpRequest(const EngineWebRequestWrapper& inRequest, bool inIsClient);
};

// Sends the request on the component and passes the response to inOnAnswer. Retries while there is no response, unless
// the request is not idempotent. If nothing can be sent, inOnAnswer gets an error.
engine::Task RunRestRequest(engine::Ref<engine::Component> inRunner, std::string inPath,
                            RequestDescription inDescription, EngineWebRequestWrapper::OnDone inOnAnswer);
