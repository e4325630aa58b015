#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "game/settings/SettingsManager.h"

int RunInputSample(const Options& inOptions)
{
	inOptions.RefuseOthers({"input", "headless", "speed"});
	engine::Log::SetProcessName("input");
	Settings::SettingsManager::Init();
	engine::Scenes::Load("InputSample");
	engine::Frame::RunUntilQuit(60.0, inOptions.Speed());
	engine::Scenes::Clear();
	return engine::Application::Status();
}
