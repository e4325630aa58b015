#pragma once

#include "game/backend/protocol/BackendOperations.h"

#include <functional>
#include <memory>

// Client of the backend, which stores accounts, items and friends: a typed method for every operation. Exactly one of
// the two callbacks runs for each request, on the main thread and never during the call itself: within 15 s, or within
// 15 s of the last response that it had to wait for. Responses come in any order. Either callback may be empty. Without
// a backend every request fails, and the game uses its built-in data.
class BackendService
{
public:
	template <class Result>
	using OnResult = std::function<void(const Result&)>;
	using OnError = std::function<void(const BackendError&)>;

	// Reads run in parallel. Writes are queued and run one at a time, in the order of their calls, because callers
	// don't wait for their responses.
	enum class RequestKind
	{
		Read,
		Write
	};

	virtual ~BackendService() = default;

	static BackendService& Current();
	// nullptr removes the current one.
	static void SetCurrent(std::unique_ptr<BackendService> inService);

	// "https://host", without a slash at the end; empty without a backend.
	virtual const std::string& Address() const;
	const std::string& TitleId() const { return m_TitleId; }
	void SetTitleId(std::string inTitleId) { m_TitleId = std::move(inTitleId); }
	// Credential of the logged-in player; never to be logged.
	const std::string& SessionTicket() const { return m_SessionTicket; }
	bool IsClientLoggedIn() const { return !m_SessionTicket.empty(); }

	// The number of writes sent so far, and of those still without a response. Data read meanwhile may not contain them
	// yet.
	int SentWrites() const { return m_SentWrites; }
	int OpenWrites() const { return *m_OpenWrites; }

	// --- The operations, each with its request, for its result or an error ---
#define DECLARE_OPERATION(Line, Caller, Name, Request, Result)                                                         \
	void Name(const Request& inRequest, OnResult<Result> inOnResult, OnError inOnError);
	BACKEND_LOGINS(DECLARE_OPERATION)
	BACKEND_OPERATIONS(DECLARE_OPERATION)
#undef DECLARE_OPERATION
#define DECLARE_WITHOUT_REQUEST(Line, Caller, Name, Request, Result)                                                   \
	void Name(OnResult<Result> inOnResult, OnError inOnError);
	BACKEND_OPERATIONS_WITHOUT_REQUEST(DECLARE_WITHOUT_REQUEST)
#undef DECLARE_WITHOUT_REQUEST

protected:
	using OnResponse = std::function<void(const Json&)>;

	// Sends a request as JSON. Calls inOnAnswer with the result, or inOnError.
	virtual void Send(const std::string& inOperation, RequestKind inKind, const std::string& inBody,
	                  OnResponse inOnAnswer, OnError inOnError) = 0;

private:
	template <class Request, class Result>
	void Call(const char* inOperation, RequestKind inKind, const Request& inRequest, OnResult<Result> inOnResult,
	          OnError inOnError);
	template <class Request>
	void LogIn(const char* inOperation, const Request& inRequest, OnResult<LoginResult> inOnResult, OnError inOnError);

	std::string m_TitleId;
	std::string m_SessionTicket;
	int m_SentWrites = 0;
	std::shared_ptr<int> m_OpenWrites = std::make_shared<int>(0); // responses may outlive the service
};
