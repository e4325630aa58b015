#include "game/settings/options/SettingsManager.h"

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"

#include <gtest/gtest.h>

TEST(InputSample, EveryPressOfTheDesktopsControlsBecomesItsAction)
{
	Settings::SettingsManager::Init();
	engine::Scenes::Load("InputSample");
	for (int i = 0; i < 600 && !engine::Application::IsQuitting(); ++i)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}
	EXPECT_TRUE(engine::Application::IsQuitting());
	EXPECT_EQ(engine::Application::Status(), 0);
}
