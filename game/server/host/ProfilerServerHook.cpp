#include "game/server/host/ProfilerServerHook.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Profiler.h"
#include "engine/core/Scene.h"
#include "game/server/host/ServerSettingsData.h"

using engine::Profiler;

namespace
{

const engine::Registration<ProfilerServerHook> PROFILER_SERVER_HOOK_REGISTRATION("ProfilerServerHook");

} // namespace

void ProfilerServerHook::HandleCreated()
{
	const auto* settings = engine::FindComponent<ServerSettingsData>();
	const std::string folder = settings != nullptr ? settings->OutputFilesDirectory : "";
	Profiler::SetLogFile(folder.empty() ? "profiler.log" : folder + "/profiler.log");
	Profiler::SetLogging(true);
	StartTask(Sample());
}

engine::Task ProfilerServerHook::Sample()
{
	while (IsEnabled())
	{
		co_await engine::Seconds(30.0);
		Profiler::SetEnabled(IsEnabled());
		co_await engine::Seconds(2.0);
		Profiler::SetEnabled(false);
	}
}
