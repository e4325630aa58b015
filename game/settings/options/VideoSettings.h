#pragma once

#include "game/settings/options/SettingsBase.h"
#include "game/settings/options/VideoQualities.h"

#include <map>

namespace Settings
{

// Graphics settings: a quality preset, and the single options that it sets.
class VideoSettings final : public SettingsBase
{
public:
	// Options that a quality preset sets.
	struct OveralQualitySetting
	{
		ShaderQuality m_ShadersSetting;
		VideoQuality m_EffectsSetting;
		VideoQuality m_ModelsSetting;
		TextureQuality m_TexturesSetting;
		ShadowQuality m_ShadowSetting;
		BloomQuality m_BloomSetting;
		AntialiasingQuality m_AntialiasingSetting;
		int m_AnisotropySetting;
		bool m_SSAOSetting;
		bool m_DOFSetting;
		bool m_MotionBlurSetting;
	};

	static inline Value<bool> _remoteTuningOn{false}; // a service chooses the quality preset
	static inline Value<BasicVideoQuality> m_Graphics{BasicVideoQuality::High};
	static inline Value<ShaderQuality> m_Shaders{ShaderQuality::High};
	static inline Value<VideoQuality> m_Effects{VideoQuality::High};
	static inline Value<VideoQuality> m_Models{VideoQuality::High};
	static inline Value<TextureQuality> m_Textures{TextureQuality::Full};
	static inline Value<ShadowQuality> m_Shadows{ShadowQuality::Medium};
	static inline Value<BloomQuality> m_Bloom{BloomQuality::Low};
	static inline Value<AntialiasingQuality> m_Antialiasing{AntialiasingQuality::SMAA};
	static inline Value<int> m_Anisotropy{8};
	static inline Value<bool> m_SSAO{true};
	static inline Value<bool> m_DOF{true};
	static inline Value<bool> m_MotionBlur{true};
	static inline Value<float> m_GammaCorrection{1.0f};
	static inline Value<float> m_FieldOfViewMultiplier{1.0f};
	static inline Value<bool> m_Ragdoll{true};
	static inline Value<int> m_Vsync{2}; // 2: 30 fps, 1: 60, 0: 60 without V-sync
	static inline Value<float> m_HudScale{1.0f};
	static inline Value<bool> m_ReplayKit{false};

	static std::map<BasicVideoQuality, OveralQualitySetting> m_QualitySettings;

	// Applies the options of the current preset; `Custom` has no options.
	static void UpdateGraphicsSettings();
	static bool CheckQualitySettings(const OveralQualitySetting& inSetting);
	static void SetQualitySettings(const OveralQualitySetting& inSetting);
	// Adjusts a preset to what this device supports.
	static void CorrectQualitySettings(OveralQualitySetting& outSetting);

	void LoadSettings(const DataParsing::DataNode* inNode) override;
	void SaveSettings(DataParsing::DataNode* outNode) override;

	// --- Not called yet ---
	// Switches to `Custom` if the options no longer match the preset.
	static void CheckCustomGraphicsLevel();
};

} // namespace Settings
