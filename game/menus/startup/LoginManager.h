#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Label;
class Toggle;
} // namespace engine

// Login screen of new players: they accept the terms, and continue as a guest or with their social account. The device
// is already logged in.
class LoginManager final : public engine::Component
{
public:
	void HandleStarted() override;

	void SetAcceptance(bool inIsAccepted);
	bool IsAccepted() const { return _termsAccepted; }
	void LoginAsGuest();
	void LoginWithFacebook();
	// If the social account belongs to another player, links this device to that player's account.
	void ForceLink();
	void HideFbLinkedNotification();
	void GoToToS();
	void GoToPrivacyPolicy();
	void Decline();
	void ShowLinkPopup();
	void NowNow();

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleBack();
	void OnLoginSuccess();
	void OnFbLinked(bool inIsLinked);
	void OnOtherAccountLinkedError(std::string inName);

	engine::Ref<engine::Toggle> AcceptToggle;
	engine::Ref<engine::Label> ContinueText;
	engine::Ref<engine::Label> FbAlreadyLinkedMessage;

	bool _termsAccepted = false;
	bool _waitingForResponse = false; // for the social network; most buttons are disabled
	std::string _otherName;           // player who owns the social account
};
