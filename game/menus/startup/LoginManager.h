#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Label;
class Toggle;
} // namespace engine

// The first screen of a new player: he accepts the terms, and goes on as a guest or with his social account. The device
// is logged in already.
class LoginManager final : public engine::Component
{
public:
	void HandleStarted() override;
	void HandleDestroyed() override;

	void SetAcceptance(bool inIsAccepted);
	bool IsAccepted() const { return _termsAccepted; }
	void LoginAsGuest();
	void LoginWithFacebook();
	// The social account belongs to another player: this device becomes his, too.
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
	bool _waitingForResponse = false; // of the social network: most buttons do nothing meanwhile
	std::string _otherName;           // of the player whom the social account belongs to
};
