#pragma once

#include "game/backend/protocol/BackendOperations.h"

#include <functional>
#include <memory>

// The way to the backend, where accounts, goods and friends are kept: a typed method for every operation. Exactly one
// of the two callbacks runs for a request, within 15 s, on the main thread and never inside the call; answers come in
// any order. Either callback may be missing. Without a backend every request fails, and the game lives on its own data.
class BackendService
{
public:
	template <class Result>
	using OnResult = std::function<void(const Result&)>;
	using OnError = std::function<void(const BackendError&)>;

	// How a request gets in line: reads run side by side, writes one after the other in the order of their calls, since
	// nobody waits for their answers.
	enum class RequestKind
	{
		Read,
		Write
	};

	virtual ~BackendService() = default;

	static BackendService& Current();
	// None takes the present one away.
	static void SetCurrent(std::unique_ptr<BackendService> inService);

	// "https://host", without a slash at the end; empty without a backend.
	virtual const std::string& Address() const;
	const std::string& TitleId() const { return m_TitleId; }
	void SetTitleId(std::string inTitleId) { m_TitleId = std::move(inTitleId); }
	// Of the player who is logged in; never to be logged.
	const std::string& SessionTicket() const { return m_SessionTicket; }
	bool IsClientLoggedIn() const { return !m_SessionTicket.empty(); }

	// How many writes were ever sent, and how many of them wait for their answer: whatever is read meanwhile may not
	// know of them yet.
	int SentWrites() const { return m_SentWrites; }
	int OpenWrites() const { return *m_OpenWrites; }

	// --- The operations, each with its request, for its result or an error ---
#define DECLARE_OPERATION(Line, Caller, Name, Request, Result)                                                         \
	void Name(const Request& inRequest, OnResult<Result> inOnResult, OnError inOnError);
	BACKEND_LOGINS(DECLARE_OPERATION)
	BACKEND_OPERATIONS(DECLARE_OPERATION)
#undef DECLARE_OPERATION
#define DECLARE_QUESTION(Line, Caller, Name, Request, Result) void Name(OnResult<Result> inOnResult, OnError inOnError);
	BACKEND_QUESTIONS(DECLARE_QUESTION)
#undef DECLARE_QUESTION

protected:
	using OnResponse = std::function<void(const Json&)>;

	// Sends the record; the answer is the result's, or an error.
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
	std::shared_ptr<int> m_OpenWrites = std::make_shared<int>(0); // answers may outlive the service
};
