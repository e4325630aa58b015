/*
 * Declares the account and audio pages of the settings menu and a language list that works without
 * them. The pages follow one pattern: HandleStarted loads the widgets and attaches the click and
 * value handlers, and these update the setting and the widget together. The account page also
 * reacts to messages about linking and tracks whether its credits are open. The two language
 * choices share the current language in TextBase but keep no reference to each other.
 */
#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Button;
class Dropdown;
class Label;
} // namespace engine

namespace SmartData::Observed
{
template <class T>
class SmartValue;
}

namespace Ui::Common
{
class ComboBox;
}

namespace NewMenus::MenuSettings
{

class SettingsCopyButton;
class SettingsToogleButton;

// Settings page for account, notifications and credits.
class SettingsGeneral final : public engine::Component
{
public:
	// Static, so it can be read without a reference to the page, but it also outlives the page.
	// HandleDisabled resets it through CreditsBack.
	static inline bool m_AreCreditsShown = false;

	void FacebookClicked();
	// Unlinks at once, without asking; the question comes from FacebookClicked.
	void UnlinkAccount();
	void NotificationsClicked();
	void CreditsClicked();
	void CreditsBack();
	void CopyClicked();
	void SetInvertLookEnabled();
	// Returns false if none was open.
	bool TryCloseSubmenus();
	// The credits text is loaded by language, so a language change has to load it again.
	void OnLocalize() { LoadCredits(); }

	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void SetFbButton(bool inIsLinked);
	// Shows a state and hides the hint; it doesn't store the choice.
	void SetNotificationButton(bool inIsOn);
	void LoadCredits();
	void OnFbLinked(bool inIsLinked);
	void OnOtherAccountLinkedError(std::string inOtherName);

	engine::Ref<SettingsToogleButton> m_FacebookToogleButton;
	engine::Ref<SettingsToogleButton> m_NotificationsToogleButton;
	engine::Ref<engine::SceneObject> HowToEnableNotificationsGO; // a hint
	engine::Ref<SettingsCopyButton> m_CopyButton;
	engine::Ref<engine::Label> m_PlayerIDText;
	engine::Ref<engine::Button> m_CreditsButton;
	engine::Ref<engine::Button> m_CreditsBackButton;
	engine::Ref<engine::SceneObject> m_Credits;
	engine::Ref<engine::Label> m_CreditsText;
};

// Settings page for volumes and language.
class SettingsAudio final : public engine::Component
{
public:
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	using Volume = SmartData::Observed::SmartValue<float>;
	using Switch = SmartData::Observed::SmartValue<bool>;

	void LoadFromSettings();
	void SetEffectsEnabled();
	void SetSpeechEnabled();
	void SetMusicEnabled();
	// Takes the volume as const: switching a sound on or off never changes how loud it is set.
	static void Flip(SettingsToogleButton& outButton, Switch& outSwitch, const Volume& inVolume);
	void SetEffectsVolume(float inValue);
	void SetSpeechVolume(float inValue);
	void SetMusicVolume(float inValue);
	// Stores the volume only if the matching switch is on.
	static void SetSettings(float inValue, Volume& outVolume, bool inEnabled);
	void ItemSelected(int inIndex);

	engine::Ref<SettingsToogleButton> m_EffectsToogleButton;
	engine::Ref<SettingsToogleButton> m_SpeechToogleButton;
	engine::Ref<SettingsToogleButton> m_MusicToogleButton;
	engine::Ref<engine::Dropdown> m_Dropdown; // options: "Lang_" + language ID; also text keys
};

} // namespace NewMenus::MenuSettings

namespace Ui::Options
{

// Language selection by native name, on screens that have no settings page.
class LanguageSelection final : public engine::Component
{
public:
	// Applies the entry that the list reports as selected; the index isn't used.
	void OnSelection(int inIndex);

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	// Further objects that get the OnLocalize call, meant for those that the root canvas of this
	// component doesn't reach.
	std::vector<engine::Ref<engine::SceneObject>> m_LocalizationReceivers;
	engine::Ref<Ui::Common::ComboBox> m_LanguageList;
	// Takes effect only in development builds.
	bool m_ReportErrors = false;
};

} // namespace Ui::Options
