#pragma once

#include "engine/core/Task.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine
{

struct WebRequestOptions
{
	std::string Url; // http, or https with a valid certificate
	std::string Method = "GET";
	std::vector<std::pair<std::string, std::string>> Headers = {};
	std::string Body = {};       // ignored for GET
	double TimeLimit = 30.0;     // for the whole request, in seconds
	double QueueTimeLimit = 0.0; // extra seconds while waiting in the server's queue
	int IdleTimeout = 0;         // timeout without any data in seconds; 0: none
	// Sends the request again while there is no response, for this many seconds from the start. All other limits are
	// then per attempt. Only for idempotent requests: perhaps only the response was lost.
	double RetryTime = 0.0;
};

struct WebResponse
{
	int Status = 0;    // HTTP status code, such as 200
	std::string Error; // empty if the server has responded
	std::string Text;
};

// HTTP client: an asynchronous request that does not block the frames:
//
//     engine::WebRequest request("https://...");
//     co_await request;
//     Use(request.Answer().Text);
//
// Only a GET without headers follows redirects, because headers and bodies may contain secrets.
class WebRequest final : public TaskAwaiter
{
public:
	// Size of the connection pool, whose connections are kept alive (HTTP keep-alive). A server has connections for
	// thousands of players, but not many for each. With fewer than three, a single slow response would hold up too
	// much, and a start from far away would take a second longer.
	static constexpr int MAX_CONNECTIONS = 3;
	static constexpr int MAX_IDLE_SECONDS = 10; // until an unused connection is closed

	explicit WebRequest(const WebRequestOptions& inOptions);
	explicit WebRequest(const std::string& inUrl) : WebRequest(WebRequestOptions{.Url = inUrl}) {}
	~WebRequest() override;

	// Between two attempts, this is the error of the last one.
	const WebResponse& Answer() const { return m_Response; }

	// Whether the URL's host is a loopback address. Requests to these never use a proxy.
	static bool IsLoopback(const std::string& inUrl);

	// A file with certificates that are trusted in addition to the system's, for hosts with self-signed ones.
	static void SetCaFile(std::string inFile);

	bool IsDue() override;

private:
	struct Transfer;

	static void StepAll();
	void StartAttempt();
	void SetUp(const WebRequestOptions& inOptions);
	void CheckTimeouts();
	void End(const std::string& inError);

	WebRequestOptions m_Options;
	double m_RetryEnd = 0.0;    // real time
	double m_NextAttempt = 0.0; // real time; 0 during an attempt
	std::unique_ptr<Transfer> m_Transfer;
	WebResponse m_Response;
	bool m_IsOver = false;
};

} // namespace engine
