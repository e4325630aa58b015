#include "game/backend/services/WebBackend.h"

#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/core/data/JsonRecord.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <random>
#include <stdexcept>

namespace
{

constexpr double TIME_LIMIT = 15.0; // seconds, the waiting in line included
constexpr int MOST_READS = 4;
// What gets no answer is asked for again, and nobody notices that the backend has started anew. A write does not happen
// twice by that: the backend keeps the last one's answer.
constexpr double WRITE_ATTEMPT = 6.0;
constexpr int LONGEST_SILENCE_OF_READ = 6; // much may have to come over a slow line
constexpr double PAUSE_BETWEEN_ATTEMPTS = 0.5;

bool IsSafeAddress(const std::string& inAddress)
{
	if (inAddress.find('@') != std::string::npos) // what stands before it is no host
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

BackendError ReadError(const engine::WebAnswer& inAnswer)
{
	BackendError error;
	if (!inAnswer.Error.empty())
	{
		error = {.Code = BackendError::NoAnswer, .Name = "NoAnswer", .Message = inAnswer.Error};
		return error;
	}
	try
	{
		error = JsonRecord::Parse<BackendError>(inAnswer.Text);
	}
	catch (const JsonError&)
	{
		error = {.Code = BackendError::BadAnswer, .Name = "BadAnswer", .Message = "Not an answer of the backend"};
	}
	error.Status = inAnswer.Status;
	return error;
}

} // namespace

// Where requests stand in line. Lives through scene loads, as long as there is something to ask.
class BackendLine final : public engine::Component
{
public:
	struct Request
	{
		engine::WebOrder Web;
		std::function<void(const Json&)> OnAnswer;
		BackendService::OnError OnError;
		double End = 0.0; // real time
	};

	void Add(BackendService::Order inOrder, Request inRequest)
	{
		Lane& lane = inOrder == BackendService::Order::Read ? m_Reads : m_Writes;
		lane.Waiting.push_back(std::move(inRequest));
		if (lane.Running < lane.Most)
		{
			++lane.Running;
			StartTask(Work(inOrder));
		}
	}

private:
	struct Lane
	{
		std::deque<Request> Waiting;
		int Running = 0;
		int Most = 1;
	};

	engine::Task Work(BackendService::Order inOrder)
	{
		const bool isWriting = inOrder == BackendService::Order::Write;
		Lane& lane = isWriting ? m_Writes : m_Reads;
		while (!lane.Waiting.empty())
		{
			const Request request = std::move(lane.Waiting.front());
			lane.Waiting.pop_front();
			const auto answer = std::make_shared<engine::WebAnswer>();
			engine::Task asking = Ask(request.Web, request.End, isWriting, answer);
			co_await std::move(asking);
			// A callback may throw; the others in line must not wait for ever.
			StartTask(Report(request, answer));
		}
		--lane.Running;
	}

	static engine::Task Ask(engine::WebOrder inOrder, double inEnd, bool inIsWriting,
	                        std::shared_ptr<engine::WebAnswer> outAnswer)
	{
		while (true)
		{
			const double left = std::max(inEnd - engine::Time::Real(), 0.1);
			inOrder.TimeLimit = inIsWriting ? std::min(left, WRITE_ATTEMPT) : left;
			inOrder.TimeInTurn = left - inOrder.TimeLimit;
			inOrder.LongestSilence = inIsWriting ? 0 : LONGEST_SILENCE_OF_READ;
			engine::WebRequest web(inOrder);
			co_await web;
			*outAnswer = web.Answer();
			const bool isLost = !outAnswer->Error.empty();
			if (!isLost || engine::Time::Real() + PAUSE_BETWEEN_ATTEMPTS >= inEnd)
			{
				co_return;
			}
			co_await engine::RealSeconds(PAUSE_BETWEEN_ATTEMPTS);
		}
	}

	static engine::Task Report(Request inRequest, std::shared_ptr<engine::WebAnswer> inAnswer)
	{
		constexpr int FINE = 200;
		const std::optional<Json> json =
		    inAnswer->Status == FINE && inAnswer->Error.empty() ? Json::Parse(inAnswer->Text) : std::nullopt;
		json ? inRequest.OnAnswer(*json) : inRequest.OnError(ReadError(*inAnswer));
		co_return;
	}

	Lane m_Reads{.Waiting = {}, .Running = 0, .Most = MOST_READS};
	Lane m_Writes;
};

namespace
{

const engine::Registration<BackendLine> BACKEND_LINE("BackendLine");

} // namespace

WebBackend::WebBackend(std::string inAddress, std::string inTitleId) : m_Address(std::move(inAddress))
{
	while (m_Address.ends_with('/'))
	{
		m_Address.pop_back();
	}
	if (!IsSafeAddress(m_Address))
	{
		throw std::invalid_argument("The backend's address begins with https://, or with http:// on this machine");
	}
	SetTitleId(std::move(inTitleId));
}

void WebBackend::Send(const std::string& inOperation, Order inOrder, const std::string& inBody, OnAnswer inOnAnswer,
                      OnError inOnError)
{
	if (!m_Line)
	{
		engine::SceneObject& line = engine::SceneObject::Create("BackendLine");
		line.SurviveSceneLoads();
		m_Line = line.AddComponent<BackendLine>();
	}
	engine::WebOrder order{.Url = m_Address + "/v1/" + TitleId() + "/call/" + inOperation,
	                       .Method = "POST",
	                       .Headers = {{"Content-Type", "application/json"}, {"Accept", "application/json"}},
	                       .Body = inBody};
	if (!m_TitleSecretKey.empty())
	{
		order.Headers.emplace_back("X-Authentication-Server", m_TitleSecretKey);
	}
	else if (IsClientLoggedIn())
	{
		order.Headers.emplace_back("X-Authentication-Client", SessionTicket());
	}
	if (inOrder == Order::Write)
	{
		order.Headers.emplace_back("X-Request-Id", RandomId());
	}
	m_Line->Add(inOrder,
	            {std::move(order), std::move(inOnAnswer), std::move(inOnError), engine::Time::Real() + TIME_LIMIT});
}
