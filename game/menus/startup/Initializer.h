#pragma once

#include "engine/core/Component.h"
#include "game/menus/startup/LevelLoaderData.h"

// The program's first step, also when it starts over: looks whether the game's data are there, and hands on to the
// scene that logs the player in.
class Initializer final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleStarted() override;

	// The text that every build brings along.
	static bool CheckForResource();
	void ShowWarningUI();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task StartUp();
	engine::Task CheckAndDownloadObb();
	engine::Task RunSocialPlatform();
	engine::Task HandleEverythingReady();

	engine::Ref<engine::SceneObject> m_PermissionCanvas; // says that the data are missing; may be none
	LevelLoaderData::Levels m_LevelToLoad = LevelLoaderData::Levels::AssetBundles;
};

// Lines of the log that are no errors have no stack trace. Ours never have one.
class SetStackTraceLogType final : public engine::Component
{
};
