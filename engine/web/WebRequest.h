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
	std::string Url; // http or https, whose certificate must hold
	std::string Method = "GET";
	std::vector<std::pair<std::string, std::string>> Headers = {};
	std::string Body = {};       // of all but a GET
	double TimeLimit = 30.0;     // seconds for all of it
	double QueueTimeLimit = 0.0; // as many more while the server has taken the line, but is still busy with others
	int IdleTimeout = 0;         // seconds without a byte after which the line counts as dead; 0 for the whole time
};

struct WebResponse
{
	int Status = 0;    // 200 when all is well
	std::string Error; // why there is no answer at all, or only a proxy's excuse; empty when there is one
	std::string Text;
};

// Asks a web address without holding up the frames:
//
//     engine::WebRequest request("https://...");
//     co_await request;
//     Use(request.Answer().Text);
//
// A plain GET follows where the server sends it. Headers and bodies do not: they may hold secrets.
class WebRequest final : public TaskAwaiter
{
public:
	// A server has lines for thousands of players, but not many for each. With fewer than three a single slow answer
	// would hold up too much, and a start from far away would take a second longer.
	static constexpr int MAX_CONNECTIONS = 3;
	static constexpr int MAX_IDLE_SECONDS = 10; // seconds after which one is closed that nobody has used

	explicit WebRequest(const WebRequestOptions& inOptions);
	explicit WebRequest(const std::string& inUrl) : WebRequest(WebRequestOptions{.Url = inUrl}) {}
	~WebRequest() override;

	const WebResponse& Answer() const { return m_Response; }

	// Whether the URL's host is a loopback address. Requests to these never use a proxy.
	static bool IsLoopback(const std::string& inUrl);

	// A file with certificates that are as good as the system's own; for hosts who sign theirs themselves.
	static void SetCaFile(std::string inFile);

	bool IsDue() override;

private:
	struct Transfer;

	static void StepAll();
	void SetUp(const WebRequestOptions& inOptions);
	void EndWhenLate();
	void End(const std::string& inError);

	std::unique_ptr<Transfer> m_Transfer;
	WebResponse m_Response;
	bool m_IsOver = false;
};

} // namespace engine
