#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "game/settings/options/SettingsManager.h"

namespace
{

// Samples end the program by themselves.
int RunSample(const Options& inOptions, const char* inOption, const char* inScene)
{
	inOptions.RefuseOthers({inOption, "headless", "speed"});
	engine::Log::SetProcessName(inOption);
	Settings::SettingsManager::Init();
	engine::Scenes::Load(inScene);
	engine::Frame::RunUntilQuit(30.0, inOptions.Speed());
	engine::Scenes::Clear();
	return engine::Application::Status();
}

} // namespace

int RunSampleLevel(const Options& inOptions)
{
	return RunSample(inOptions, "sample", "Sample");
}

int RunInputSample(const Options& inOptions)
{
	return RunSample(inOptions, "input", "InputSample");
}
