#include "game/settings/options/VideoSettings.h"
#include "game/core/scene/SystemInformation.h"

#include "engine/core/Device.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

using namespace Settings;

TEST(VideoSettings, QualityLevelSetsValuesThatTheDeviceAllows)
{
	const struct
	{
		engine::Platform Platform;
		int GraphicsMegabytes;
		BasicVideoQuality Level;
		TextureQuality Textures;
		bool HasMotionBlur;
	} cases[] = {
	    {engine::Platform::Android, 99, BasicVideoQuality::High, TextureQuality::Half, false},
	    {engine::Platform::Linux, 0, BasicVideoQuality::Low, TextureQuality::Quarter, true},
	};
	for (const auto& entry : cases)
	{
		engine::Device::Facts().Platform = entry.Platform;
		engine::Device::Facts().GraphicsMegabytes = entry.GraphicsMegabytes;
		VideoSettings::m_Graphics.SetValue(entry.Level);
		VideoSettings::UpdateGraphicsSettings();
		EXPECT_EQ(VideoSettings::m_Textures.Value(), entry.Textures);
		EXPECT_EQ(VideoSettings::m_MotionBlur.Value(), entry.HasMotionBlur);
	}

	int changes = 0;
	VideoSettings::m_Anisotropy.OnValueChanged.Add([&](int) { ++changes; });
	VideoSettings::UpdateGraphicsSettings();
	EXPECT_EQ(changes, 0);

	// Changing a single value switches the level to Custom, which no longer sets any values.
	VideoSettings::CheckCustomGraphicsLevel();
	EXPECT_EQ(VideoSettings::m_Graphics.Value(), BasicVideoQuality::Low);
	VideoSettings::m_Anisotropy.SetValue(16);
	VideoSettings::CheckCustomGraphicsLevel();
	EXPECT_EQ(VideoSettings::m_Graphics.Value(), BasicVideoQuality::Custom);
	VideoSettings::UpdateGraphicsSettings();
	EXPECT_EQ(VideoSettings::m_Anisotropy.Value(), 16);
}
