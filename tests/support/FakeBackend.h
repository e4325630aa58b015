#pragma once

#include "engine/core/Component.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/Json.h"

#include <functional>
#include <map>

// A backend in the test's own hands: it answers in the next frame what the test has said, and keeps what it was asked.
// What nobody has given an answer for is refused.
class FakeBackend final : public BackendService
{
public:
	using Answer = std::function<std::optional<Json>(const Json& inRequest)>; // none refuses, too

	// From now on the current one.
	static FakeBackend& Install();

	// "ExecuteCloudScript:GetLoginData" for a function of the backend; then the answer is the function's result.
	void On(const std::string& inOperation, Answer inAnswer) { m_Answers[inOperation] = std::move(inAnswer); }
	void On(const std::string& inOperation, const std::string& inJson);
	// With this code, until it gets an answer.
	void Refuse(const std::string& inOperation, int inCode) { m_Refusals[inOperation] = inCode; }

	const std::vector<std::pair<std::string, Json>>& Requests() const { return m_Requests; }
	int CountOf(const std::string& inOperation) const;
	// Lets answers wait, as a slow network does.
	void SetHeld(bool inIsHeld) { m_IsHeld = inIsHeld; }

	const std::string& Address() const override { return m_Address; }
	// For what goes to its neighbours, such as the service that numbers the parties.
	void SetAddress(std::string inAddress) { m_Address = std::move(inAddress); }
	void Deliver();

private:
	void Send(const std::string& inOperation, RequestKind inKind, const std::string& inBody, OnResponse inOnAnswer,
	          OnError inOnError) override;

	std::string m_Address = "http://127.0.0.1:1"; // where nobody listens
	std::map<std::string, Answer> m_Answers;
	std::map<std::string, int> m_Refusals;
	std::vector<std::pair<std::string, Json>> m_Requests;
	std::vector<std::function<void()>> m_Waiting;
	bool m_IsHeld = false;
};
