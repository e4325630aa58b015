#include "tests/support/FakeBackend.h"

#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"

#include <algorithm>
#include <functional>

namespace
{

class FakeBackendClock final : public engine::Component
{
public:
	void HandleUpdate() override
	{
		if (auto* backend = dynamic_cast<FakeBackend*>(&BackendService::Current()))
		{
			backend->Deliver();
		}
	}
};
const engine::Registration<FakeBackendClock> FAKE_BACKEND_CLOCK("FakeBackendClock");

} // namespace

FakeBackend& FakeBackend::Install()
{
	auto backend = std::make_unique<FakeBackend>();
	FakeBackend& installed = *backend;
	SetCurrent(std::move(backend));
	engine::SceneObject& clock = engine::SceneObject::Create("FakeBackend");
	clock.SurviveSceneLoads();
	clock.AddComponent<FakeBackendClock>();
	return installed;
}

void FakeBackend::On(const std::string& inOperation, const std::string& inJson)
{
	On(inOperation, [answer = Json::Parse(inJson)](const Json&) { return answer; });
}

int FakeBackend::CountOf(const std::string& inOperation) const
{
	return static_cast<int>(std::count_if(m_Requests.begin(), m_Requests.end(),
	                                      [&](const auto& inRequest) { return inRequest.first == inOperation; }));
}

void FakeBackend::Deliver()
{
	if (!m_IsHeld)
	{
		for (const std::function<void()>& answer : std::exchange(m_Waiting, {}))
		{
			answer();
		}
	}
}

void FakeBackend::Send(const std::string& inOperation, RequestKind, const std::string& inBody, OnResponse inOnAnswer,
                       OnError inOnError)
{
	const Json request = Json::Parse(inBody).value();
	const Json* function = request.Find("FunctionName");
	const std::string name = function != nullptr ? inOperation + ":" + function->ToText() : inOperation;
	m_Requests.emplace_back(name, request);
	m_Waiting.push_back([this, name, request, isFunction = function != nullptr, inOnAnswer, inOnError] {
		const auto found = m_Answers.find(name);
		const std::optional<Json> answer = found != m_Answers.end() ? found->second(request) : std::nullopt;
		if (answer)
		{
			inOnAnswer(isFunction ? Json(Json::Object{{"FunctionResult", *answer}}) : *answer);
		}
		else
		{
			const auto code = m_Refusals.find(name);
			inOnError({.Code = code != m_Refusals.end() ? code->second : BackendError::BadResponse,
			           .Name = "Refused",
			           .Message = "refused"});
		}
	});
}
