#include "game/backend/services/WebBackend.h"

#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/core/data/JsonRecord.h"
#include "game/defs/match/NetHashLoader.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <random>
#include <stdexcept>

namespace
{

// Seconds, including the time in the queue. The limit restarts with each response, so that a slow connection only
// delays the requests in the queue. Otherwise players who wait 3 s for each response could never log in.
constexpr double TIME_LIMIT = 15.0;
constexpr int MAX_READS = 4;
// Requests without a response are retried, which also hides a restart of the backend. Repeated writes of players have
// no effect (idempotency): the backend caches the response to the last one. Of the servers' writes, only match reports
// are safe to repeat.
constexpr double WRITE_ATTEMPT = 6.0;
constexpr int READ_IDLE_TIMEOUT = 6; // seconds without data; large responses may take longer

bool IsSafeAddress(const std::string& inAddress)
{
	if (inAddress.find('@') != std::string::npos) // text before it is not the host
	{
		return false;
	}
	return inAddress.starts_with("https://") ||
	       (inAddress.starts_with("http://") && engine::WebRequest::IsLoopback(inAddress));
}

std::string RandomId()
{
	static std::random_device chance;
	char text[40];
	std::snprintf(text, sizeof(text), "%08x%08x%08x%08x", chance(), chance(), chance(), chance());
	return text;
}

BackendError ReadError(const engine::WebResponse& inAnswer)
{
	BackendError error;
	if (!inAnswer.Error.empty())
	{
		error = {.Code = BackendError::NoResponse, .Name = "NoAnswer", .Message = inAnswer.Error};
		return error;
	}
	try
	{
		error = JsonRecord::Parse<BackendError>(inAnswer.Text);
	}
	catch (const JsonError&)
	{
		error = {.Code = BackendError::BadResponse, .Name = "BadAnswer", .Message = "Not an answer of the backend"};
	}
	error.Status = inAnswer.Status;
	return error;
}

} // namespace

// Request queue. Survives scene loads.
class BackendRequestQueue final : public engine::Component
{
public:
	struct Request
	{
		engine::WebRequestOptions Web;
		std::function<void(const Json&)> OnResponse;
		BackendService::OnError OnError;
		double End = 0.0; // real time
	};

	void Add(BackendService::RequestKind inKind, Request inRequest)
	{
		Lane& lane = inKind == BackendService::RequestKind::Read ? m_Reads : m_Writes;
		lane.Waiting.push_back(std::move(inRequest));
		if (lane.Running < lane.Most)
		{
			++lane.Running;
			StartTask(Work(inKind));
		}
	}

private:
	struct Lane
	{
		std::deque<Request> Waiting;
		int Running = 0;
		int Most = 1;
	};

	engine::Task Work(BackendService::RequestKind inKind)
	{
		const bool isWriting = inKind == BackendService::RequestKind::Write;
		Lane& lane = isWriting ? m_Writes : m_Reads;
		while (!lane.Waiting.empty())
		{
			const Request request = std::move(lane.Waiting.front());
			lane.Waiting.pop_front();
			engine::WebRequestOptions options = request.Web;
			options.RetryTime =
			    std::max(std::max(request.End, m_LatestResponse + TIME_LIMIT) - engine::Time::Real(), 0.1);
			options.TimeLimit = isWriting ? WRITE_ATTEMPT : options.RetryTime;
			options.QueueTimeLimit = options.RetryTime;
			options.IdleTimeout = isWriting ? 0 : READ_IDLE_TIMEOUT;
			engine::WebRequest web(options);
			co_await web;
			if (web.Answer().Error.empty())
			{
				m_LatestResponse = engine::Time::Real();
			}
			// In a task of its own: a callback that throws must not stop the queue.
			StartTask(Report(request, web.Answer()));
		}
		--lane.Running;
	}

	static engine::Task Report(Request inRequest, engine::WebResponse inAnswer)
	{
		constexpr int FINE = 200;
		const std::optional<Json> json =
		    inAnswer.Status == FINE && inAnswer.Error.empty() ? Json::Parse(inAnswer.Text) : std::nullopt;
		json ? inRequest.OnResponse(*json) : inRequest.OnError(ReadError(inAnswer));
		co_return;
	}

	Lane m_Reads{.Waiting = {}, .Running = 0, .Most = MAX_READS};
	Lane m_Writes;
	double m_LatestResponse = 0.0; // real time
};

namespace
{

const engine::Registration<BackendRequestQueue> BACKEND_REQUEST_QUEUE("BackendRequestQueue");

} // namespace

WebBackend::WebBackend(std::string inAddress, std::string inTitleId) : m_Address(std::move(inAddress))
{
	while (m_Address.ends_with('/'))
	{
		m_Address.pop_back();
	}
	if (!IsSafeAddress(m_Address))
	{
		throw std::invalid_argument("The backend's address must begin with https://, or with http:// on this machine");
	}
	SetTitleId(std::move(inTitleId));
}

void WebBackend::Send(const std::string& inOperation, RequestKind inKind, const std::string& inBody,
                      OnResponse inOnAnswer, OnError inOnError)
{
	if (!m_RequestQueue)
	{
		engine::SceneObject& line = engine::SceneObject::Create("BackendRequestQueue");
		line.SurviveSceneLoads();
		m_RequestQueue = line.AddComponent<BackendRequestQueue>();
	}
	engine::WebRequestOptions options{.Url = m_Address + "/v1/" + TitleId() + "/call/" + inOperation,
	                                  .Method = "POST",
	                                  .Headers = {{"Content-Type", "application/json"}, {"Accept", "application/json"}},
	                                  .Body = inBody};
	if (!m_TitleSecretKey.empty())
	{
		options.Headers.emplace_back("X-Authentication-Server", m_TitleSecretKey);
	}
	else if (IsClientLoggedIn())
	{
		options.Headers.emplace_back("X-Authentication-Client", SessionTicket());
		options.Headers.emplace_back(NetHashLoader::Header, NetHashLoader::LoadHashFromResource());
	}
	if (inKind == RequestKind::Write)
	{
		options.Headers.emplace_back("X-Request-Id", RandomId());
	}
	m_RequestQueue->Add(
	    inKind, {std::move(options), std::move(inOnAnswer), std::move(inOnError), engine::Time::Real() + TIME_LIMIT});
}
