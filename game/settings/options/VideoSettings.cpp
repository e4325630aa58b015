/*
 * Keeps the stored video options in step with a quality preset. Two visitor lists drive
 * everything: one pairs each stored option with its key for loading and saving, the other pairs
 * each option that a preset controls with its member in the preset's row, for applying and
 * comparing. The rows live in a shared map, and CurrentRow adapts a row to the device before it is
 * used.
 */
#include "game/settings/options/VideoSettings.h"

#include "engine/core/EnumNames.h"
#include "game/core/scene/SystemInformation.h"
#include "game/settings/options/SettingsValues.h"

namespace Settings
{

namespace
{

using Row = VideoSettings::OveralQualitySetting;

// Loading and saving share this list, so an option added here is handled by both. The text is the
// key in the file: changing it loses the value that players have stored.
template <class Visit>
void VisitStoredVideo(Visit inVisit)
{
	inVisit(VideoSettings::_remoteTuningOn, "_remoteTuningOn");
	inVisit(VideoSettings::m_Graphics, "m_Graphics");
	inVisit(VideoSettings::m_Shaders, "m_Shaders");
	inVisit(VideoSettings::m_Effects, "m_Effects");
	inVisit(VideoSettings::m_Models, "m_Models");
	inVisit(VideoSettings::m_Textures, "m_Textures");
	inVisit(VideoSettings::m_Shadows, "m_Shadows");
	inVisit(VideoSettings::m_Bloom, "m_Bloom");
	inVisit(VideoSettings::m_Antialiasing, "m_Antialiasing");
	inVisit(VideoSettings::m_Anisotropy, "m_Anisotropy");
	inVisit(VideoSettings::m_SSAO, "m_SSAO");
	inVisit(VideoSettings::m_DOF, "m_DOF");
	inVisit(VideoSettings::m_MotionBlur, "m_MotionBlur");
	inVisit(VideoSettings::m_GammaCorrection, "m_GammaCorrection");
	inVisit(VideoSettings::m_FieldOfViewMultiplier, "m_FieldOfViewMultiplier");
	inVisit(VideoSettings::m_Ragdoll, "m_Ragdoll");
	inVisit(VideoSettings::m_Vsync, "m_VsyncCount"); // name in players' existing files
	inVisit(VideoSettings::m_HudScale, "m_HudScale");
	inVisit(VideoSettings::m_ReplayKit, "m_ReplayKit");
}

// The options that a preset sets, each with its member in the preset's row.
template <class Visit>
void VisitLevelValues(Visit inVisit)
{
	inVisit(VideoSettings::m_Shaders, &Row::m_ShadersSetting);
	inVisit(VideoSettings::m_Effects, &Row::m_EffectsSetting);
	inVisit(VideoSettings::m_Models, &Row::m_ModelsSetting);
	inVisit(VideoSettings::m_Textures, &Row::m_TexturesSetting);
	inVisit(VideoSettings::m_Shadows, &Row::m_ShadowSetting);
	inVisit(VideoSettings::m_Bloom, &Row::m_BloomSetting);
	inVisit(VideoSettings::m_Antialiasing, &Row::m_AntialiasingSetting);
	inVisit(VideoSettings::m_Anisotropy, &Row::m_AnisotropySetting);
	inVisit(VideoSettings::m_SSAO, &Row::m_SSAOSetting);
	inVisit(VideoSettings::m_DOF, &Row::m_DOFSetting);
	inVisit(VideoSettings::m_MotionBlur, &Row::m_MotionBlurSetting);
}

// Returns nullptr for `Custom`.
Row* CurrentRow()
{
	const auto found = VideoSettings::m_QualitySettings.find(VideoSettings::m_Graphics.Value());
	if (found == VideoSettings::m_QualitySettings.end())
	{
		return nullptr;
	}
	VideoSettings::CorrectQualitySettings(found->second);
	return &found->second;
}

} // namespace

// The values follow the member order of OveralQualitySetting; the neighbouring switches and the
// two VideoQuality values would swap without a compile error. In the High row, 4, true, true,
// false are anisotropy, SSAO, DOF and motion blur. `Custom` must have no row, because CurrentRow
// recognises it by its absence.
std::map<BasicVideoQuality, Row> VideoSettings::m_QualitySettings = {
    {BasicVideoQuality::Low,
     {ShaderQuality::Low, VideoQuality::Low, VideoQuality::Low, TextureQuality::Quarter, ShadowQuality::Low,
      BloomQuality::Off, AntialiasingQuality::Off, 0, false, false, false}},
    {BasicVideoQuality::Medium,
     {ShaderQuality::Medium, VideoQuality::Medium, VideoQuality::Medium, TextureQuality::Full, ShadowQuality::Low,
      BloomQuality::Low, AntialiasingQuality::Off, 2, false, false, false}},
    {BasicVideoQuality::High,
     {ShaderQuality::High, VideoQuality::High, VideoQuality::High, TextureQuality::Full, ShadowQuality::Medium,
      BloomQuality::High, AntialiasingQuality::SMAA, 4, true, true, false}},
    {BasicVideoQuality::Ultra,
     {ShaderQuality::Ultra, VideoQuality::Ultra, VideoQuality::Ultra, TextureQuality::Full, ShadowQuality::High,
      BloomQuality::High, AntialiasingQuality::SMAA, 8, true, true, true}},
};

void VideoSettings::UpdateGraphicsSettings()
{
	if (const Row* row = CurrentRow())
	{
		SetQualitySettings(*row);
		engine::Log::Warning("QualitySettings: " + std::string(engine::EnumName(m_Graphics.Value())));
	}
}

void VideoSettings::CheckCustomGraphicsLevel()
{
	// The comparison uses the corrected row. With High on a device low on video memory, both the
	// row and the applied option say Half, so this does not count as a change by the player.
	const Row* row = CurrentRow();
	if (row != nullptr && !CheckQualitySettings(*row))
	{
		engine::Log::Information("Changing to custom");
		m_Graphics.SetValue(BasicVideoQuality::Custom);
	}
}

bool VideoSettings::CheckQualitySettings(const OveralQualitySetting& inSetting)
{
	bool isSame = true;
	// The visitor cannot stop early, so the results are gathered with &=, and one difference is
	// enough for false. Exact comparison works because these options are enumerations, integers
	// and switches, not floats.
	VisitLevelValues([&](const auto& inValue, auto inMember) { isSame &= inValue.Value() == inSetting.*inMember; });
	return isSame;
}

void VideoSettings::SetQualitySettings(const OveralQualitySetting& inSetting)
{
	VisitLevelValues([&](auto& outValue, auto inMember) { outValue.SetValue(inSetting.*inMember); });
}

void VideoSettings::CorrectQualitySettings(OveralQualitySetting& outSetting)
{
	// This replaces whatever the table says about motion blur, so the build alone decides it for
	// each preset.
	outSetting.m_MotionBlurSetting = SystemInformation::IsHighQualityBuild();
	if (outSetting.m_TexturesSetting == TextureQuality::Full && SystemInformation::HasLowVideoMemory())
	{
		outSetting.m_TexturesSetting = TextureQuality::Half;
	}
}

void VideoSettings::LoadSettings(const DataParsing::DataNode* inNode)
{
	// The preset and the single options are loaded side by side; the preset is not applied here,
	// which would overwrite the single values.
	VisitStoredVideo(Loader(inNode));
}

void VideoSettings::SaveSettings(DataParsing::DataNode* outNode)
{
	VisitStoredVideo(Saver(outNode));
}

} // namespace Settings
