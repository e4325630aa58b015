/*
 * Turns typed backend calls into JSON requests, and the JSON answers back into typed results. The
 * macros at the end generate one method per row of the operation tables. All of them go through
 * Call, logins by way of LogIn, which also keeps the session ticket. Call counts the writes and
 * hands the body to the virtual Send. While no service is set, NoService takes its place and fails
 * each request one frame later.
 */
#include "game/backend/services/BackendService.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "game/core/data/JsonRecord.h"

namespace
{

// Fails requests one frame later if there is no backend, because callbacks must not run during the call.
class MissingBackend final : public engine::Component
{
public:
	engine::Task Refuse(BackendService::OnError inOnError)
	{
		co_await engine::NextFrame();
		inOnError({.Code = BackendError::NoResponse, .Name = "NoAnswer", .Message = "There is no backend"});
		Holder().Destroy();
	}
};
const engine::Registration<MissingBackend> MISSING_BACKEND("MissingBackend");

class NoService final : public BackendService
{
private:
	void Send(const std::string&, RequestKind, const std::string&, OnResponse, OnError inOnError) override
	{
		engine::SceneObject& request = engine::SceneObject::Create("BackendRequest");
		// The scene may change in the frame before the failure is reported. Without this the
		// object would go with the old scene, and the caller would get no callback.
		request.SurviveSceneLoads();
		auto& backend = request.AddComponent<MissingBackend>();
		backend.StartTask(backend.Refuse(std::move(inOnError)));
	}
};

std::unique_ptr<BackendService>& PresentService()
{
	static std::unique_ptr<BackendService> service = std::make_unique<NoService>();
	return service;
}

} // namespace

BackendService& BackendService::Current()
{
	// Never null: the first use creates a NoService, and SetCurrent puts one in place of nullptr.
	return *PresentService();
}

void BackendService::SetCurrent(std::unique_ptr<BackendService> inService)
{
	// The former service is destroyed here, so a reference from Current() must not be kept across
	// this call. Title id and session ticket belong to the service object and are not carried
	// over.
	PresentService() = inService != nullptr ? std::move(inService) : std::make_unique<NoService>();
}

const std::string& BackendService::Address() const
{
	static const std::string NOWHERE;
	return NOWHERE;
}

template <class Request, class Result>
void BackendService::Call(const char* inOperation, RequestKind inKind, const Request& inRequest,
                          OnResult<Result> inOnResult, OnError inOnError)
{
	if (!inOnError)
	{
		// Calling an empty std::function throws, so the failure paths below get one that does
		// nothing.
		inOnError = [](const BackendError&) {};
	}
	std::shared_ptr<int> openWrites;
	if (inKind == RequestKind::Write)
	{
		// Stays null for reads. Example: after three writes with one answered, SentWrites is 3 and
		// OpenWrites is 2.
		openWrites = m_OpenWrites;
		++*openWrites;
		++m_SentWrites;
	}
	// Call it before the request's callback.
	const auto end = [openWrites] {
		if (openWrites != nullptr)
		{
			--*openWrites;
		}
	};
	const auto read = [operation = std::string(inOperation), onResult = std::move(inOnResult), inOnError,
	                   end](const Json& inAnswer) {
		// Also counts down for an unreadable answer, since the write has had its response either
		// way.
		end();
		Result result;
		// Only the reading is inside the try. A JsonError thrown by the caller's own callback must
		// not run inOnError as well.
		try
		{
			JsonRecord::Read(inAnswer, result);
		}
		catch (const JsonError& error)
		{
			inOnError(
			    {.Code = BackendError::BadResponse, .Name = "BadAnswer", .Message = operation + ": " + error.what()});
			return;
		}
		if (onResult)
		{
			onResult(result);
		}
	};
	const auto fail = [inOnError, end](const BackendError& inError) {
		end();
		inOnError(inError);
	};
	Send(inOperation, inKind, JsonRecord::ToText(inRequest), read, fail);
}

template <class Request>
void BackendService::LogIn(const char* inOperation, const Request& inRequest, OnResult<LoginResult> inOnResult,
                           OnError inOnError)
{
	const auto remember = [this, onResult = std::move(inOnResult)](const LoginResult& inResult) {
		// Stored before the caller's callback, which may already send requests that need the
		// ticket. A failed login leaves the former ticket as it was.
		m_SessionTicket = inResult.SessionTicket;
		if (onResult)
		{
			onResult(inResult);
		}
	};
	// Result cannot be deduced from a lambda, so both types are spelled out.
	Call<Request, LoginResult>(inOperation, RequestKind::Write, inRequest, remember, std::move(inOnError));
}

// --- The operations ---

#define DEFINE_LOGIN(Line, Caller, Name, Request, Result)                                                              \
	void BackendService::Name(const Request& inRequest, OnResult<Result> inOnResult, OnError inOnError)                \
	{                                                                                                                  \
		LogIn(#Name, inRequest, std::move(inOnResult), std::move(inOnError));                                          \
	}
BACKEND_LOGINS(DEFINE_LOGIN)
#undef DEFINE_LOGIN

#define DEFINE_OPERATION(Line, Caller, Name, Request, Result)                                                          \
	void BackendService::Name(const Request& inRequest, OnResult<Result> inOnResult, OnError inOnError)                \
	{                                                                                                                  \
		Call(#Name, RequestKind::Line, inRequest, std::move(inOnResult), std::move(inOnError));                        \
	}
BACKEND_OPERATIONS(DEFINE_OPERATION)
#undef DEFINE_OPERATION

#define DEFINE_WITHOUT_REQUEST(Line, Caller, Name, Request, Result)                                                    \
	void BackendService::Name(OnResult<Result> inOnResult, OnError inOnError)                                          \
	{                                                                                                                  \
		Call(#Name, RequestKind::Line, Request(), std::move(inOnResult), std::move(inOnError));                        \
	}
BACKEND_OPERATIONS_WITHOUT_REQUEST(DEFINE_WITHOUT_REQUEST)
#undef DEFINE_WITHOUT_REQUEST
