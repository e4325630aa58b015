#pragma once

#include "game/backend/services/OutsideServices.h"

#include <functional>

// Fake social network that accepts all logins, or refuses them with Refusal.
class FakeSocialNetwork final : public SocialService
{
public:
	std::string Refusal;

	bool IsInitialized() override { return m_IsInitialized; }
	void Initialize(std::function<void()> inOnDone) override
	{
		m_IsInitialized = true;
		inOnDone();
	}
	void LogIn(OnLoggedIn inOnDone) override
	{
		m_IsLoggedIn = Refusal.empty();
		inOnDone(Refusal);
	}
	bool IsLoggedIn() override { return m_IsLoggedIn; }
	void LogOut() override { m_IsLoggedIn = false; }
	std::string AccessToken() override { return m_IsLoggedIn ? "token" : ""; }
	std::string UserId() override { return "1234"; }

private:
	bool m_IsInitialized = false;
	bool m_IsLoggedIn = false;
};
