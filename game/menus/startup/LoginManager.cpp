#include "game/menus/startup/LoginManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiManager.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/Metrics.h"
#include "game/core/messages/Messenger.h"
#include "game/core/text/Dates.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuNotices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/startup/LevelLoaderData.h"
#include "game/menus/widgets/LocalizedText.h"
#include "game/settings/options/SettingsManager.h"

using engine::Preferences;
using engine::UiManager;

namespace
{

const engine::Registration<LoginManager> LOGIN_MANAGER("LoginManager");

constexpr const char* POLICIES = "Notification_Policies";
constexpr const char* LINK_ACCOUNT = "Notification_LinkAccount";
constexpr const char* ALREADY_LINKED = "Notification_FbAlreadyLinked";

constexpr double SECONDS_OF_PULSE = 2.5;

} // namespace

void LoginManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("AcceptToggle", &LoginManager::AcceptToggle);
	outType.Field("ContinueText", &LoginManager::ContinueText);
	outType.Field("FbAlreadyLinkedMessage", &LoginManager::FbAlreadyLinkedMessage);
	outType.Operation("LoginAsGuest", &LoginManager::LoginAsGuest);
	outType.Operation("LoginWithFacebook", &LoginManager::LoginWithFacebook);
	outType.Operation("ForceLink", &LoginManager::ForceLink);
	outType.Operation("HideFbLinkedNotification", &LoginManager::HideFbLinkedNotification);
	outType.Operation("GoToToS", &LoginManager::GoToToS);
	outType.Operation("GoToPrivacyPolicy", &LoginManager::GoToPrivacyPolicy);
	outType.Operation("Decline", &LoginManager::Decline);
	outType.Operation("ShowLinkPopup", &LoginManager::ShowLinkPopup);
	outType.Operation("NowNow", &LoginManager::NowNow);
}

void LoginManager::HandleStarted()
{
	Messenger<>::AddListener(Messages::LoginSuccess, {this, &LoginManager::OnLoginSuccess});
	Messenger<bool>::AddListener(Messages::FbLinked, {this, &LoginManager::OnFbLinked});
	Messenger<std::string>::AddListener(Messages::FbAlreadyLinkedToOtherAccount,
	                                    {this, &LoginManager::OnOtherAccountLinkedError});
	UiManager::OnBackPressed.Add(this, &LoginManager::HandleBack);
	AcceptToggle->OnValueChanged.Add(this, &LoginManager::SetAcceptance);
	_termsAccepted = AcceptToggle->IsOn();
	Metrics::AccountScreenEnter();
	engine::Tween::Colors(ContinueText->Color(), GlobalStrings::ColorTransparent, SECONDS_OF_PULSE,
	                      [text = ContinueText](const engine::Color& inColor) { text->SetColor(inColor); })
	    .SetEase(engine::Ease::CubicIn)
	    .SetLoops(-1, engine::TweenLoop::PingPong)
	    .SetTarget(*ContinueText);
}

// These dialogs aren't notices, which the back key closes by itself.
void LoginManager::HandleBack()
{
	for (const char* question : {ALREADY_LINKED, POLICIES, LINK_ACCOUNT})
	{
		if (UiManager::IsVisible(question))
		{
			UiManager::Hide(question);
			return;
		}
	}
}

void LoginManager::SetAcceptance(bool inIsAccepted)
{
	_termsAccepted = inIsAccepted;
	ContinueText->GetComponent<LocalizedText>()->SetKey(inIsAccepted ? "Login_Ready" : "Login_Continue");
}

void LoginManager::LoginAsGuest()
{
	if (!_waitingForResponse)
	{
		OnLoginSuccess();
	}
}

void LoginManager::OnLoginSuccess()
{
	_waitingForResponse = false;
	if (!_termsAccepted)
	{
		UiManager::Show(POLICIES);
		return;
	}
	Metrics::AccountScreenExit();
	// The intro movie is shown first, then the player's data are loaded.
	engine::Scenes::Load(LevelLoaderData::NameOf(LevelLoaderData::Levels::IntroMovie));
	// Includes the language that the player has chosen here.
	Settings::SettingsManager::Save();
	const Dates::Calendar today = Dates::LocalNow();
	Preferences::SetNumber("ShowLoginMenuDaily", today.Day + 100 * today.Month);
	Preferences::SetNumber("AcceptedTerms", 1);
}

// --- Social account ---

void LoginManager::LoginWithFacebook()
{
	if (_waitingForResponse)
	{
		return;
	}
	UiManager::Hide(LINK_ACCOUNT);
	if (!_termsAccepted)
	{
		UiManager::Show(POLICIES);
		return;
	}
	_waitingForResponse = true;
	PfAuthentication::InitFacebook();
}

void LoginManager::OnFbLinked(bool inIsLinked)
{
	_waitingForResponse = inIsLinked;
	if (inIsLinked)
	{
		PfAuthentication::LoginWithFacebook();
	}
}

void LoginManager::OnOtherAccountLinkedError(std::string inName)
{
	_waitingForResponse = false;
	_otherName = std::move(inName);
	const std::string& ownName = PfPlayerData::AccountInfo.TitleInfo.DisplayName;
	if (ownName.empty())
	{
		ForceLink();
		return;
	}
	FbAlreadyLinkedMessage->SetText(NewMenus::Utils::GetText("FbAlreadyLinked_Body", _otherName, ownName));
	UiManager::Show(ALREADY_LINKED);
}

void LoginManager::ForceLink()
{
	PfAuthentication::ForceLinkToFbAccount(_otherName);
	PfAuthentication::LoginWithFacebook();
	_otherName.clear();
}

void LoginManager::HideFbLinkedNotification()
{
	UiManager::Hide(ALREADY_LINKED);
}

void LoginManager::ShowLinkPopup()
{
	if (!_waitingForResponse)
	{
		UiManager::Show(LINK_ACCOUNT);
	}
}

void LoginManager::NowNow()
{
	UiManager::Hide(LINK_ACCOUNT);
}

// --- Terms ---

void LoginManager::GoToToS()
{
	if (!_waitingForResponse)
	{
		NewMenus::Utils::OpenPage(GlobalStrings::Url_TermsOfService);
	}
}

void LoginManager::GoToPrivacyPolicy()
{
	if (!_waitingForResponse)
	{
		NewMenus::Utils::OpenPage(GlobalStrings::Url_PrivacyPolicy);
	}
}

void LoginManager::Decline()
{
	UiManager::Hide(POLICIES);
}
