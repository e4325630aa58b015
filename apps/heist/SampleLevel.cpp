#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "game/settings/SettingsManager.h"

int RunSampleLevel(const Options& inOptions)
{
	inOptions.RefuseOthers({"sample", "headless", "speed"});
	engine::Log::SetProcessName("sample");
	Settings::SettingsManager::Init();
	engine::Scenes::Load("Sample");
	engine::Frame::RunUntilQuit(30.0, inOptions.Speed());
	engine::Scenes::Clear();
	return engine::Application::Status();
}
