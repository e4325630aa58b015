#pragma once

#include "engine/core/Component.h"
#include "game/menus/startup/LevelLoaderData.h"

// First step of the program, also after a restart: checks for the game's data and loads the scene that logs the player
// in.
class Initializer final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleStarted() override;

	// Checks for a text resource that every build contains.
	static bool CheckForResource();
	void ShowWarningUI();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task StartUp();
	engine::Task CheckAndDownloadObb();
	engine::Task RunSocialPlatform();
	engine::Task HandleEverythingReady();

	engine::Ref<engine::SceneObject> m_PermissionCanvas; // warning about missing data; may be nullptr
	LevelLoaderData::Levels m_LevelToLoad = LevelLoaderData::Levels::AssetBundles;
};

// Placeholder in scenes. Does nothing, because log lines never have a stack trace.
class SetStackTraceLogType final : public engine::Component
{
};
