#include "engine/core/Device.h"
#include "game/core/scene/SystemInformation.h"
#include "unused/settings/options/SettingDefaultLoaders.h"

#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

using namespace Settings;

TEST(SettingDefaultLoader, PhonesAreRatedByTheirGraphicsChip)
{
	using Quality = SettingDefaultLoader::Quality;
	const struct
	{
		const char* Model;
		const char* Vendor;
		const char* Chip;
		bool IsDecidedByNvidia;
		Quality ByNvidia;
		Quality ByGles;
	} cases[] = {
	    {"NVIDIA Shield Android TV", "NVIDIA Corporation", "NVIDIA Tegra", true, Quality::High, Quality::Low},
	    {"Tablet", "nvidia", "Tegra X1", true, Quality::Medium, Quality::Low},
	    {"Phone", "Qualcomm", "Adreno (TM) 530", false, Quality::Low, Quality::Medium},
	    {"Phone", "Qualcomm", "Adreno (TM) 329", false, Quality::Low, Quality::Low},
	    {"Phone", "ARM", "Mali-T880 MP12", false, Quality::Low, Quality::Medium},
	    {"Phone", "ARM", "Mali-G71", false, Quality::Low, Quality::Low},
	    {"Phone", "ARM", "Mali-", false, Quality::Low, Quality::Low},
	};
	engine::DeviceFacts& device = engine::Device::Facts();
	device.ProcessorCores = 4;
	device.GraphicsVersion = "OpenGL ES 3.2 build 7";
	for (const auto& entry : cases)
	{
		device.Model = entry.Model;
		device.GraphicsVendor = entry.Vendor;
		device.GraphicsName = entry.Chip;
		Quality quality = Quality::Ultra;
		EXPECT_EQ(SettingDefaultLoader_Android::TryHandleNVIDIA(quality), entry.IsDecidedByNvidia) << entry.Chip;
		EXPECT_EQ(quality, entry.ByNvidia) << entry.Chip;
		EXPECT_TRUE(SettingDefaultLoader_Android::HandleGLES30Device(quality));
		EXPECT_EQ(quality, entry.ByGles) << entry.Chip;
	}
	EXPECT_EQ(SettingDefaultLoader::Filename(static_cast<Quality>(7)), "LowSettings");
}
