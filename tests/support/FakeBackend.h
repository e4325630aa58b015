#pragma once

#include "engine/core/Component.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/Json.h"

#include <functional>
#include <map>

// Fake backend: responds in the next frame as the test has defined, and records all requests. Operations without a
// response are refused.
class FakeBackend final : public BackendService
{
public:
	using Answer = std::function<std::optional<Json>(const Json& inRequest)>; // std::nullopt refuses the request

	// Creates a FakeBackend and makes it the current backend.
	static FakeBackend& Install();

	// Sets the response of an operation. "ExecuteCloudScript:GetLoginData" is a function of the backend, whose result
	// is the response.
	void On(const std::string& inOperation, Answer inAnswer) { m_Answers[inOperation] = std::move(inAnswer); }
	void On(const std::string& inOperation, const std::string& inJson);
	// Refuses the operation with this error code, unless it has a response.
	void Refuse(const std::string& inOperation, int inCode) { m_Refusals[inOperation] = inCode; }

	const std::vector<std::pair<std::string, Json>>& Requests() const { return m_Requests; }
	int CountOf(const std::string& inOperation) const;
	// Holds back all responses, like a slow network.
	void SetHeld(bool inIsHeld) { m_IsHeld = inIsHeld; }

	const std::string& Address() const override { return m_Address; }
	// For requests to related services, such as the one that assigns party codes.
	void SetAddress(std::string inAddress) { m_Address = std::move(inAddress); }
	void Deliver();

private:
	void Send(const std::string& inOperation, RequestKind inKind, const std::string& inBody, OnResponse inOnAnswer,
	          OnError inOnError) override;

	std::string m_Address = "http://127.0.0.1:1"; // no server listens there
	std::map<std::string, Answer> m_Answers;
	std::map<std::string, int> m_Refusals;
	std::vector<std::pair<std::string, Json>> m_Requests;
	std::vector<std::function<void()>> m_Waiting;
	bool m_IsHeld = false;
};
