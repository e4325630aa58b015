#pragma once

#include "game/settings/options/SettingsBase.h"
#include "game/settings/options/VideoQualities.h"

#include <map>

namespace Settings
{

// How the game is drawn: a level, and the single values that it sets.
class VideoSettings final : public SettingsBase
{
public:
	// What one level sets.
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

	static inline Value<bool> _remoteTuningOn{false}; // a service chooses the level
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
	static inline Value<int> m_Vsync{2}; // display refreshes for each frame: 1 gives 60 frames a second, 2 gives 30
	static inline Value<float> m_HudScale{1.0f};
	static inline Value<bool> m_ReplayKit{false};

	static std::map<BasicVideoQuality, OveralQualitySetting> m_QualitySettings;

	// Gives the single values what the chosen level says; `Custom` says nothing.
	static void UpdateGraphicsSettings();
	// Makes the level `Custom` when the single values are no longer its own.
	static void CheckCustomGraphicsLevel();
	static bool CheckQualitySettings(const OveralQualitySetting& inSetting);
	static void SetQualitySettings(const OveralQualitySetting& inSetting);
	// What this device can't do, or always can, whatever the level.
	static void CorrectQualitySettings(OveralQualitySetting& outSetting);

	void LoadSettings(const DataParsing::DataNode* inNode) override;
	void SaveSettings(DataParsing::DataNode* outNode) override;
};

} // namespace Settings
