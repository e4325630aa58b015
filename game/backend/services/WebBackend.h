#pragma once

#include "engine/core/Component.h"
#include "engine/web/WebRequest.h"
#include "game/backend/services/BackendService.h"

#include <deque>

class BackendRequestQueue;

// The backend behind a web address.
class WebBackend final : public BackendService
{
public:
	// Throws std::invalid_argument for an address that is neither https nor plain http on this machine: everything else
	// would show logins to whoever listens.
	WebBackend(std::string inAddress, std::string inTitleId);

	// For a match server: it asks with the title's key instead of a player's login.
	void SetTitleSecretKey(std::string inKey) { m_TitleSecretKey = std::move(inKey); }

	const std::string& Address() const override { return m_Address; }

private:
	void Send(const std::string& inOperation, RequestKind inKind, const std::string& inBody, OnResponse inOnAnswer,
	          OnError inOnError) override;

	std::string m_Address;
	std::string m_TitleSecretKey;
	engine::Ref<BackendRequestQueue> m_RequestQueue;
};
