#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/render/Window.h"
#include "game/settings/options/VideoSettings.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <utility>

using namespace engine;
using Settings::BasicVideoQuality;
using Settings::VideoSettings;

// Compiling a shader takes the driver some hundredths of a second, which is noticeable in the middle of a fight.
TEST(SurfacePrograms, NoShaderIsCompiledDuringAMatch)
{
#ifdef __SANITIZE_ADDRESS__
	GTEST_SKIP() << "this driver doesn't free its memory, which the sanitizers report as a leak";
#endif
	setenv("GALLIUM_NOOP", "1", 1); // passes for a graphics card, and renders nothing
	setenv("HEIST_DEBUG", "1", 1);  // logs each shader that wasn't precompiled
	ASSERT_TRUE(Window::Open({.Width = 320, .Height = 180, .IsOffscreen = true, .PrecompilesShaders = true}));
	constexpr std::pair<BasicVideoQuality, const char*> CASES[] = {{BasicVideoQuality::High, "HarborBankSpots"},
	                                                               {BasicVideoQuality::Low, "MeridianBankSpots"},
	                                                               {BasicVideoQuality::Medium, "StripMallSpots"},
	                                                               {BasicVideoQuality::Ultra, "GemVaultSpots"}};
	for (const auto& [quality, map] : CASES)
	{
		VideoSettings::m_Graphics.SetValue(quality);
		VideoSettings::UpdateGraphicsSettings();
		Scenes::Load("Initializer");
		for (int i = 0; i < 150; ++i) // one shader per frame
		{
			Frame::Run(0.01);
		}
		Scenes::Load(map);
		const LogLines log;
		RunSeconds(0.1);
		for (SceneObject* view : FindObject("Views")->Children())
		{
			view->SetActive(true);
			RunSeconds(0.1);
			view->SetActive(false);
		}
		EXPECT_THAT(log.All(), testing::Not(testing::Contains(testing::HasSubstr("Shader compiled at first use"))))
		    << map;
	}
	Scenes::Clear();
	// The window stays open, because newer versions of this driver crash as it closes.
}
