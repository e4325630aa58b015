#include "game/menus/settings/SettingsVideo.h"

#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "game/match/modes/RemoteTuningManager.h"
#include "game/menus/settings/SettingsWidgets.h"
#include "game/menus/widgets/LocalizedText.h"
#include "game/settings/options/SettingDefaultLoader.h"
#include "game/settings/options/VideoSettings.h"

#include <algorithm>

using engine::Log;
using Settings::BasicVideoQuality;
using Settings::VideoSettings;

namespace NewMenus::MenuSettings
{

namespace
{

const engine::Registration<SettingsVideo> SETTINGS_VIDEO("SettingsVideo");

constexpr const char* FAST = "60 FPS";
constexpr const char* SLOW = "30 FPS";

struct LevelKey
{
	BasicVideoQuality Level;
	std::string_view Key;
};
constexpr LevelKey LEVELS[] = {{BasicVideoQuality::Low, SettingsVideo::SettingsLow},
                               {BasicVideoQuality::Medium, SettingsVideo::SettingsNormal},
                               {BasicVideoQuality::High, SettingsVideo::SettingsHigh},
                               {BasicVideoQuality::Ultra, SettingsVideo::SettingsUltra}};

} // namespace

void SettingsVideo::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_VideoQuality", &SettingsVideo::m_VideoQuality);
	outType.Field("m_FPS", &SettingsVideo::m_FPS);
	outType.Field("m_MetalToogleButton", &SettingsVideo::m_MetalToogleButton);
	outType.Field("m_ReplayKitToogleButton", &SettingsVideo::m_ReplayKitToogleButton);
	outType.Field("m_WarningText", &SettingsVideo::m_WarningText);
	outType.Field("m_PhoneRule", &SettingsVideo::m_PhoneRule);
}

void SettingsVideo::HandleStarted()
{
	LoadFromSettings();
	m_PhoneRule->SetActive(engine::Device::IsMobile());
	VideoSettings::m_ReplayKit.SetValue(false);
	m_VideoQuality->OnValueChanged.Add([self = engine::Ref(this)](int inIndex) { self->ItemSelected(inIndex); });
	m_FPS->OnValueChanged.Add(this, &SettingsVideo::FPSItemSelected);
}

void SettingsVideo::LoadFromSettings()
{
	RemoveUltraQualityOnMobile();
	const bool isTuned = RemoteTuningManager::IsRemoteTuningOn();
	if (isTuned)
	{
		SelectOption(*m_VideoQuality, SettingsAuto);
	}
	else
	{
		ShowSupportedQualityWarning(VideoSettings::m_Graphics.Value());
		for (const LevelKey& level : LEVELS)
		{
			if (level.Level == VideoSettings::m_Graphics.Value())
			{
				SelectOption(*m_VideoQuality, level.Key);
			}
		}
	}
	SelectOption(*m_FPS, !isTuned && VideoSettings::m_Vsync.Value() == 1 ? FAST : SLOW);
	m_FPS->SetInteractable(!isTuned);
	m_MetalToogleButton->Load(engine::Device::Facts().Platform == engine::Platform::Ios, 0.0f);
}

void SettingsVideo::RemoveUltraQualityOnMobile()
{
	RemoveOption(*m_VideoQuality, SettingsUltra);
}

void SettingsVideo::ItemSelected(int inIndex)
{
	const std::optional<std::string> option = OptionAt(*m_VideoQuality, inIndex);
	if (!option)
	{
		return;
	}
	if (*option == SettingsAuto)
	{
		SelectAutomatic();
		return;
	}
	const auto level = std::find_if(std::begin(LEVELS), std::end(LEVELS),
	                                [&option](const LevelKey& inLevel) { return inLevel.Key == *option; });
	if (level == std::end(LEVELS))
	{
		Log::Error("Unknown Video Quality Settings {}", *option);
		return;
	}
	VideoSettings::_remoteTuningOn.SetValue(false);
	SetQuality(level->Level);
	VideoSettings::UpdateGraphicsSettings();
}

void SettingsVideo::SelectAutomatic()
{
	RemoteTuningManager::SetIsRemoteTuningOn(true);
	if (!RemoteTuningManager::IsRemoteTuningOn())
	{
		SetQuality(Quality::Medium);
		VideoSettings::UpdateGraphicsSettings();
		return;
	}
	RemoteTuningManager::Instance()->InitRemoteTuning([self = engine::Ref(this)](int inLevel) {
		if (self)
		{
			self->OnGetRemoteTuningSettings(static_cast<Quality>(inLevel));
		}
	});
	m_FPS->SetValue(0);
}

void SettingsVideo::OnGetRemoteTuningSettings(Quality inLevel)
{
	SetQuality(inLevel);
	VideoSettings::UpdateGraphicsSettings();
}

void SettingsVideo::SetQuality(Quality inQuality)
{
	Log::Information("Selecting Basic Video Quality {}", engine::EnumName(inQuality));
	if (inQuality != VideoSettings::m_Graphics.Value())
	{
		ShowSupportedQualityWarning(inQuality);
		VideoSettings::m_Graphics.SetValue(inQuality);
	}
	// Ragdolls have no switch of their own.
	VideoSettings::m_Ragdoll.SetValue(inQuality != Quality::Low);
	m_FPS->SetInteractable(!VideoSettings::_remoteTuningOn.Value());
}

void SettingsVideo::ShowSupportedQualityWarning(Quality inLevel)
{
	const int supported = static_cast<int>(Settings::SettingDefaultLoader::QualitySettings());
	ShowWarning(supported < static_cast<int>(inLevel) ? "SETTINGS_CRASH" : nullptr);
}

void SettingsVideo::FPSItemSelected(int inIndex)
{
	ItemSelected(inIndex, VideoSettings::m_Vsync);
	VideoSettings::UpdateGraphicsSettings();
}

void SettingsVideo::ItemSelected(int inIndex, Settings::SettingsBase::Value<int>& outValue)
{
	Log::Information("Selecting item {}", inIndex);
	const std::optional<std::string> option = OptionAt(*m_FPS, inIndex);
	if (!option)
	{
		Log::Error("Null item in combobox");
		return;
	}
	const int value = *option == FAST ? 1 : 2;
	if (value != outValue.Value())
	{
		ShowFPSWarning(value);
		outValue.SetValue(value);
	}
}

void SettingsVideo::ShowFPSWarning(int inValue)
{
	ShowWarning(inValue == 1 ? "SETTINGS_HEAT" : nullptr);
}

void SettingsVideo::ShowWarning(const char* inKey)
{
	// The label's LocalizedText updates it on language changes while it is enabled.
	auto* text = m_WarningText->GetComponent<LocalizedText>();
	text->SetEnabled(inKey != nullptr);
	if (inKey != nullptr)
	{
		text->SetKey(inKey);
	}
	else
	{
		m_WarningText->SetText({});
	}
}

} // namespace NewMenus::MenuSettings
