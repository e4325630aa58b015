/*
 * Runs the account and audio pages of the settings menu and a separate language list. On the
 * account page, linking is asynchronous: a click starts it, and a message later updates the button
 * and removes the blocking screen. The audio page loads its widgets first, then attaches handlers
 * that store volumes and switches separately, so muting keeps the volume. Both ways of choosing a
 * language first set it in TextBase and then tell the text users to refresh; they differ in how
 * they identify a language and whom they notify.
 */
#include "game/menus/settings/SettingsGeneral.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiManager.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/OutsideServices.h"
#include "game/core/messages/Messenger.h"
#include "game/core/scene/BuildInformation.h"
#include "game/core/text/LocalizationMessage.h"
#include "game/core/text/TextBase.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/menus/dialogs/DeviceNotificationsManager.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/settings/SettingsWidgets.h"
#include "game/menus/widgets/ComboBox.h"
#include "game/settings/options/SettingsManager.h"

#include <algorithm>
#include <functional>

using engine::Log;
using engine::UiManager;
using Settings::AudioSettings;
using Settings::GameSettings;
using TextLocalization::TextBase;

namespace NewMenus::MenuSettings
{

namespace
{

const engine::Registration<SettingsGeneral> SETTINGS_GENERAL("SettingsGeneral");
const engine::Registration<SettingsAudio> SETTINGS_AUDIO("SettingsAudio");

// Added to the language ID to select a dropdown option and cut off again in ItemSelected, so both
// places must use the same prefix.
constexpr std::string_view LANGUAGE_PREFIX = "Lang_";

// Only the accept button carries an action. Cancelling therefore changes nothing about the
// account.
void AskAboutAccount(const std::string& inTitle, const std::string& inMessage, std::function<void()> inAccept)
{
	UiManager::ShowNotice(
	    {.Template = "FbAccountLinked",
	     .Title = inTitle,
	     .Message = inMessage,
	     .Buttons = {{.Name = "Accept - Button", .Action = std::move(inAccept)}, {.Name = "Cancel - Button"}}});
}

// Whether the player pressed outside all UI elements.
bool IsPressedOutside()
{
	if (PfAuthentication::CheckForSupportedMobilePlatform())
	{
		const std::vector<engine::Touch>& touches = engine::Input::Touches();
		// The size test comes first, so front() is never called on an empty list. Two fingers at
		// once don't count as a press, and a finger that is held or moved no longer has the phase
		// Began.
		return touches.size() == 1 && touches.front().Phase == engine::TouchPhase::Began &&
		       !engine::EventSystem::IsPointerOver(touches.front().FingerId);
	}
	return engine::Input::WentDown(engine::KeyCode::MouseLeft) && !engine::EventSystem::IsPointerOver();
}

} // namespace

// --- Account ---

void SettingsGeneral::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_FacebookToogleButton", &SettingsGeneral::m_FacebookToogleButton);
	outType.Field("m_NotificationsToogleButton", &SettingsGeneral::m_NotificationsToogleButton);
	outType.Field("HowToEnableNotificationsGO", &SettingsGeneral::HowToEnableNotificationsGO);
	outType.Field("m_CopyButton", &SettingsGeneral::m_CopyButton);
	outType.Field("m_PlayerIDText", &SettingsGeneral::m_PlayerIDText);
	outType.Field("m_CreditsButton", &SettingsGeneral::m_CreditsButton);
	outType.Field("m_CreditsBackButton", &SettingsGeneral::m_CreditsBackButton);
	outType.Field("m_Credits", &SettingsGeneral::m_Credits);
	outType.Field("m_CreditsText", &SettingsGeneral::m_CreditsText);
	outType.Operation("CreditsBack", &SettingsGeneral::CreditsBack);
	outType.Operation("OnLocalize", &SettingsGeneral::OnLocalize);
}

void SettingsGeneral::HandleEnabled()
{
	Messenger<bool>::Listen(this, Messages::FbLinked, &SettingsGeneral::OnFbLinked);
	Messenger<std::string>::Listen(this, Messages::FbAlreadyLinkedToOtherAccount,
	                               &SettingsGeneral::OnOtherAccountLinkedError);
}

void SettingsGeneral::HandleStarted()
{
	m_FacebookToogleButton->Load(true, 0.0f);
	// Sets the real link state over the constant true that Load was given above.
	SetFbButton(PfAuthentication::FacebookOptionsOn);
	// Hides the options that this device doesn't support.
	m_FacebookToogleButton->Holder().SetActive(SocialService::Current() != nullptr);
	m_NotificationsToogleButton->Holder().SetActive(ReminderService::Current() != nullptr);
	// Only shows the stored choice; neither the setting nor the notifications manager is written
	// here.
	SetNotificationButton(GameSettings::m_ShowNotifications.Value());
	LoadCredits();
	m_FacebookToogleButton->m_Button->OnClicked.Add(this, &SettingsGeneral::FacebookClicked);
	m_NotificationsToogleButton->m_Button->OnClicked.Add(this, &SettingsGeneral::NotificationsClicked);
	m_CreditsButton->OnClicked.Add(this, &SettingsGeneral::CreditsClicked);
	m_CreditsBackButton->OnClicked.Add(this, &SettingsGeneral::CreditsBack);
	m_CopyButton->m_Button->OnClicked.Add(this, &SettingsGeneral::CopyClicked);
	m_PlayerIDText->SetText(UserInfoHolder::CurrentClientPlayFabId);
}

void SettingsGeneral::HandleDisabled()
{
	// m_AreCreditsShown is static and would otherwise stay true after the page is gone.
	CreditsBack();
}

void SettingsGeneral::HandleLateUpdate()
{
	if (!UiManager::AreClicksDisabled() && IsPressedOutside())
	{
		CreditsBack();
	}
}

// Changes the display only. Linking and unlinking happen elsewhere and call this to show their
// result.
void SettingsGeneral::SetFbButton(bool inIsLinked)
{
	m_FacebookToogleButton->m_IsEnabled = inIsLinked;
	m_FacebookToogleButton->SetUpButton(0.0f);
}

void SettingsGeneral::SetInvertLookEnabled()
{
	SetFbButton(!m_FacebookToogleButton->m_IsEnabled);
}

// The button's state picks the path: a linked account is unlinked after a confirmation, an
// unlinked one starts the linking.
void SettingsGeneral::FacebookClicked()
{
	if (m_FacebookToogleButton->m_IsEnabled)
	{
		AskAboutAccount(Utils::GetText("FbAlreadyUnLink_Title"), Utils::GetText("FbAlreadyUnLink_Body"),
		                [self = engine::Ref(this)] {
			                // The player may answer the notice after the page is gone, so the
			                // reference is tested first.
			                if (self)
			                {
				                self->UnlinkAccount();
			                }
		                });
		return;
	}
	// OnFbLinked hides it again.
	UiManager::Show("BlockScreen");
	// The button isn't switched on here, because the result isn't known yet; it comes with the
	// FbLinked message.
	PfAuthentication::InitFacebook();
}

void SettingsGeneral::UnlinkAccount()
{
	PfAuthentication::UnlinkFacebookAccount();
	SetFbButton(false);
}

void SettingsGeneral::OnFbLinked(bool inIsLinked)
{
	SetFbButton(inIsLinked);
	// Runs for true and false alike, so a link that was reported as failed doesn't leave the
	// screen blocked.
	UiManager::Hide("BlockScreen");
}

// Names both accounts in the question, the one that already has the link and the player's own. The
// accept action uses nothing of this page and so needs no reference to it.
void SettingsGeneral::OnOtherAccountLinkedError(std::string inOtherName)
{
	Log::Warning("USER ALREADY CREATED {}", inOtherName);
	AskAboutAccount(
	    Utils::GetText("FbAlreadyLinked_Title"),
	    Utils::GetText("FbAlreadyLinked_Body", inOtherName, PfPlayerData::AccountInfo.TitleInfo.DisplayName),
	    [] { PfAuthentication::ForceLinkToFbAccount({}); });
}

void SettingsGeneral::SetNotificationButton(bool inIsOn)
{
	m_NotificationsToogleButton->m_IsEnabled = inIsOn;
	m_NotificationsToogleButton->SetUpButton(0.0f);
	// The hint belongs to a refused attempt to switch on, so it disappears as soon as a state is
	// accepted.
	HowToEnableNotificationsGO->SetActive(false);
}

void SettingsGeneral::NotificationsClicked()
{
	// The wanted state, kept apart from m_IsEnabled until it is accepted.
	const bool isOn = !m_NotificationsToogleButton->m_IsEnabled;
	// Only switching on needs a registered device. Example: the button is off and the device isn't
	// registered, so isOn is true, the hint appears, and button and setting both stay off.
	// Switching off always gets past this test.
	if (isOn && !DeviceNotificationsManager::IsRegistered())
	{
		HowToEnableNotificationsGO->SetActive(true);
		return;
	}
	DeviceNotificationsManager::Instance()->UserEnabled = isOn;
	GameSettings::m_ShowNotifications.SetValue(isOn);
	SetNotificationButton(isOn);
}

void SettingsGeneral::LoadCredits()
{
	const std::optional<std::string> ofLanguage = engine::Resources::Text("Credits" + TextBase::CurrentLanguage());
	// Falls back from the credits of the current language to the general ones, and to an empty
	// text if neither exists.
	m_CreditsText->SetText(ofLanguage ? *ofLanguage : engine::Resources::Text("Credits").value_or(""));
}

void SettingsGeneral::CreditsClicked()
{
	Log::Information("Credits clicked.");
	m_Credits->SetActive(true);
	// TryCloseSubmenus goes by this flag and not by the object's state, so the two must change
	// together, here and in CreditsBack.
	m_AreCreditsShown = true;
}

// Sets the closed state and doesn't toggle, so a call while the credits are closed leaves them
// closed.
void SettingsGeneral::CreditsBack()
{
	UiManager::PlaySound(GlobalStrings::SoundMenuExit);
	m_Credits->SetActive(false);
	m_AreCreditsShown = false;
}

void SettingsGeneral::CopyClicked()
{
	Log::Information("Copy Player ID clicked.");
	// Reads the ID from its source and not from the label, so the clipboard doesn't depend on what
	// is displayed.
	engine::Input::SetClipboard(UserInfoHolder::CurrentClientPlayFabId);
	m_CopyButton->SetUpButton();
}

bool SettingsGeneral::TryCloseSubmenus()
{
	if (!m_AreCreditsShown)
	{
		return false;
	}
	CreditsBack();
	return true;
}

// --- Audio and language ---

void SettingsAudio::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_EffectsToogleButton", &SettingsAudio::m_EffectsToogleButton);
	outType.Field("m_SpeechToogleButton", &SettingsAudio::m_SpeechToogleButton);
	outType.Field("m_MusicToogleButton", &SettingsAudio::m_MusicToogleButton);
	outType.Field("m_Dropdown", &SettingsAudio::m_Dropdown);
}

void SettingsAudio::HandleStarted()
{
	// The handlers are attached after this, so selecting the current language and setting the
	// sliders don't count as input from the player.
	LoadFromSettings();
	m_EffectsToogleButton->m_Slider->OnValueChanged.Add(this, &SettingsAudio::SetEffectsVolume);
	m_SpeechToogleButton->m_Slider->OnValueChanged.Add(this, &SettingsAudio::SetSpeechVolume);
	m_MusicToogleButton->m_Slider->OnValueChanged.Add(this, &SettingsAudio::SetMusicVolume);
	m_EffectsToogleButton->m_Button->OnClicked.Add(this, &SettingsAudio::SetEffectsEnabled);
	m_SpeechToogleButton->m_Button->OnClicked.Add(this, &SettingsAudio::SetSpeechEnabled);
	m_MusicToogleButton->m_Button->OnClicked.Add(this, &SettingsAudio::SetMusicEnabled);
	m_Dropdown->OnValueChanged.Add(this, &SettingsAudio::ItemSelected);
}

void SettingsAudio::LoadFromSettings()
{
	m_EffectsToogleButton->Load(AudioSettings::m_EffectsEnabled.Value(), AudioSettings::m_EffectsVolume.Value());
	m_SpeechToogleButton->Load(AudioSettings::m_SpeechEnabled.Value(), AudioSettings::m_SpeechVolume.Value());
	m_MusicToogleButton->Load(AudioSettings::m_MusicEnabled.Value(), AudioSettings::m_MusicVolume.Value());
	// The option must match in full: for a language ID "en" this looks for "Lang_en".
	SelectOption(*m_Dropdown, std::string(LANGUAGE_PREFIX) + TextBase::CurrentLanguage());
}

void SettingsAudio::Flip(SettingsToogleButton& outButton, Switch& outSwitch, const Volume& inVolume)
{
	// Has to change before SetUpButton: the volume handlers check this flag, so a slider change
	// during the redraw of a muted button isn't stored.
	outButton.m_IsEnabled = !outButton.m_IsEnabled;
	outSwitch.SetValue(outButton.m_IsEnabled);
	// Hands over the stored volume, which muting left alone. A volume of 0.7 is still 0.7 after
	// switching off, so switching on again shows 0.7.
	outButton.SetUpButton(inVolume.Value());
}

void SettingsAudio::SetEffectsEnabled()
{
	Flip(*m_EffectsToogleButton, AudioSettings::m_EffectsEnabled, AudioSettings::m_EffectsVolume);
}

void SettingsAudio::SetSpeechEnabled()
{
	Flip(*m_SpeechToogleButton, AudioSettings::m_SpeechEnabled, AudioSettings::m_SpeechVolume);
}

void SettingsAudio::SetMusicEnabled()
{
	Flip(*m_MusicToogleButton, AudioSettings::m_MusicEnabled, AudioSettings::m_MusicVolume);
}

void SettingsAudio::SetEffectsVolume(float inValue)
{
	SetSettings(inValue, AudioSettings::m_EffectsVolume, m_EffectsToogleButton->m_IsEnabled);
}

void SettingsAudio::SetSpeechVolume(float inValue)
{
	SetSettings(inValue, AudioSettings::m_SpeechVolume, m_SpeechToogleButton->m_IsEnabled);
}

void SettingsAudio::SetMusicVolume(float inValue)
{
	SetSettings(inValue, AudioSettings::m_MusicVolume, m_MusicToogleButton->m_IsEnabled);
}

// Ignores the slider while the sound is off. With 0.7 stored, a change to 0 on a muted slider
// leaves 0.7 in the setting for when it is switched on again.
void SettingsAudio::SetSettings(float inValue, Volume& outVolume, bool inEnabled)
{
	if (inEnabled)
	{
		outVolume.SetValue(inValue);
	}
}

void SettingsAudio::ItemSelected(int inIndex)
{
	Log::Information("Selecting item");
	// The option's text holds the language ID, so the order of the dropdown's entries doesn't
	// matter.
	const std::optional<std::string> option = OptionAt(*m_Dropdown, inIndex);
	if (!option)
	{
		Log::Error("Null item in combobox");
		return;
	}
	// Drops the first five characters, so "Lang_en" becomes "en". Each option has to start with
	// the prefix; substr throws for a text shorter than that.
	const std::string language = option->substr(LANGUAGE_PREFIX.size());
	if (language == TextBase::CurrentLanguage())
	{
		// Choosing the current language again skips the refresh and the saving.
		return;
	}
	// Must come before the calls below, which refresh texts and names for the new language.
	TextBase::SetCurrentLanguage(language);
	TextLocalization::SendOnLocalize();
	WeaponDefs::UpdateNames();
	PfPlayerData::PropagateRankName();
	// Comes last, after the language has been set and the names have been refreshed.
	Settings::SettingsManager::Save();
}

} // namespace NewMenus::MenuSettings

namespace Ui::Options
{

namespace
{

const engine::Registration<LanguageSelection> LANGUAGE_SELECTION("LanguageSelection");

} // namespace

void LanguageSelection::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LocalizationReceivers", &LanguageSelection::m_LocalizationReceivers);
	outType.Field("m_LanguageList", &LanguageSelection::m_LanguageList);
	outType.Field("m_ReportErrors", &LanguageSelection::m_ReportErrors);
}

void LanguageSelection::HandleStarted()
{
	// Both conditions are needed: a build that isn't for development reports no loading errors,
	// whatever the field says.
	TextBase::SetReportLoadingErrors(m_ReportErrors && BuildKind::IsDevelopment);
	const std::vector<std::string> names = TextBase::AvailableLanguageNames();
	// The list is filled before an entry is selected below. The callback tests its reference,
	// because the list may call it after this component is gone.
	m_LanguageList->AddItems(names, [self = engine::Ref(this)](int inIndex) {
		if (self)
		{
			self->OnSelection(inIndex);
		}
	});
	const auto current = std::find(names.begin(), names.end(), TextBase::CurrentLanguageName().value_or(""));
	if (current != names.end())
	{
		// The distance from the start is the zero-based index, so the third name gives 2. If the
		// current name isn't in the list, the selection is left as it is.
		m_LanguageList->SetSelectedIndex(static_cast<int>(current - names.begin()));
	}
}

// Ignores the index and asks the list for the selected text, so the list must have updated its
// selection before it calls this.
void LanguageSelection::OnSelection(int)
{
	const std::string& chosen = m_LanguageList->SelectedItem();
	// Stops a selection that changes nothing, including one that comes from setting the current
	// entry in HandleStarted.
	if (chosen == TextBase::CurrentLanguageName())
	{
		return;
	}
	TextBase::SetCurrentLanguageName(chosen);
	if (const engine::Canvas* canvas = engine::Canvas::Find(Holder()))
	{
		// Starts at the root canvas, so parts of the screen outside this component's own branch
		// are updated as well.
		canvas->RootCanvas().Holder().CallRecursively("OnLocalize");
	}
	for (const engine::Ref<engine::SceneObject>& receiver : m_LocalizationReceivers)
	{
		// Entries in the list may be empty or gone; the others are still called.
		if (receiver)
		{
			receiver->CallRecursively("OnLocalize");
		}
	}
}

} // namespace Ui::Options
