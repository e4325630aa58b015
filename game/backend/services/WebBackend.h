#pragma once

#include "engine/core/Component.h"
#include "engine/web/WebRequest.h"
#include "game/backend/services/BackendService.h"

#include <deque>

class BackendRequestQueue;

// The backend over HTTP. Retries requests without a response until their time limit.
class WebBackend final : public BackendService
{
public:
	// Throws std::invalid_argument unless the address is https, or http on this machine. Otherwise credentials could be
	// intercepted.
	WebBackend(std::string inAddress, std::string inTitleId);

	// For match servers: authenticates with the title's secret key instead of a player's session.
	void SetTitleSecretKey(std::string inKey) { m_TitleSecretKey = std::move(inKey); }

	const std::string& Address() const override { return m_Address; }

private:
	void Send(const std::string& inOperation, RequestKind inKind, const std::string& inBody, OnResponse inOnAnswer,
	          OnError inOnError) override;

	std::string m_Address;
	std::string m_TitleSecretKey;
	engine::Ref<BackendRequestQueue> m_RequestQueue;
};
