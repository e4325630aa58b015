#include "game/menus/startup/Initializer.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/server/lobby/MenuUnloadingWatcher.h"

namespace
{

const engine::Registration<Initializer> INITIALIZER("Initializer");
const engine::Registration<SetStackTraceLogType> SET_STACK_TRACE_LOG_TYPE("SetStackTraceLogType");

constexpr const char* BUILD_HASH = "NetHash";

} // namespace

void Initializer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_PermissionCanvas", &Initializer::m_PermissionCanvas);
	outType.Field("m_LevelToLoad", &Initializer::m_LevelToLoad);
}

void Initializer::HandleCreated()
{
	// This may be a restart.
	MainMenuManager::ClearAlreadyLoading();
	MenuUnloadingWatcher::DeleteAll();
	if (m_PermissionCanvas)
	{
		m_PermissionCanvas->SetActive(false);
	}
}

void Initializer::HandleStarted()
{
	StartTask(StartUp());
}

engine::Task Initializer::StartUp()
{
	co_await CheckAndDownloadObb();
	co_await engine::Seconds(1.0);
	if (!CheckForResource())
	{
		ShowWarningUI();
	}
	AppsFlyerManager::Init();
	co_await RunSocialPlatform();
	co_await HandleEverythingReady();
}

engine::Task Initializer::CheckAndDownloadObb()
{
	engine::Log::Information("------ CheckAndDownloadObb()");
	// Only mobile builds keep the game's data in a separate file.
	engine::Log::Information("------ Obb is Ready");
	co_return;
}

bool Initializer::CheckForResource()
{
	return engine::Resources::Text(BUILD_HASH).has_value();
}

void Initializer::ShowWarningUI()
{
	if (m_PermissionCanvas)
	{
		m_PermissionCanvas->SetActive(true);
	}
}

engine::Task Initializer::RunSocialPlatform()
{
	co_await engine::NextFrame();
}

engine::Task Initializer::HandleEverythingReady()
{
	co_await engine::Seconds(1.0);
	engine::Scenes::Load(LevelLoaderData::NameOf(m_LevelToLoad));
}
