#include "game/core/scene/Extensions.h"
#include "game/core/scene/AppPauseWatcher.h"
#include "game/core/scene/BuildInformation.h"
#include "game/core/scene/IPv4ToIPv6.h"

#include "engine/core/Application.h"
#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "engine/render/Light.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

using engine::Light;
using engine::SceneObject;
using engine::Vector3;

namespace
{

// Level/{Door/Handle, Lamp (off)/Handle}
struct Level
{
	SceneObject& Root = SceneObject::Create("Level");
	SceneObject& Door = SceneObject::Create("Door", &Root);
	SceneObject& DoorHandle = SceneObject::Create("Handle_GUN_01", &Door);
	SceneObject& Lamp = SceneObject::Create("Lamp", &Root);
	SceneObject& LampHandle = SceneObject::Create("Handle", &Lamp);

	Level() { Lamp.SetActive(false); }
};

} // namespace

TEST(Extensions, FindsObjectsByName)
{
	Level level;
	struct Case
	{
		const char* Name;
		bool IsPartial, IsCaseSensitive;
		const SceneObject* Expected;
	};
	for (const Case& each : {Case{"gun", true, false, &level.DoorHandle},
	                         {"gun", true, true, nullptr},
	                         {"Handle", false, true, &level.LampHandle},
	                         {"LEVEL", false, false, &level.Root},
	                         {"e", true, true, &level.Root}})
	{
		EXPECT_EQ(Extensions::GetSceneObjectInChildren(level.Root, each.Name, each.IsPartial, each.IsCaseSensitive),
		          each.Expected)
		    << each.Name;
	}
	EXPECT_THAT(Extensions::GetSceneObjectsInChildren(level.Root, "handle", true, false),
	            testing::ElementsAre(&level.DoorHandle, &level.LampHandle));
	EXPECT_EQ(Extensions::GetPath(level.Root), "/Level");
	EXPECT_EQ(Extensions::GetPath(level.Door), "/Level/Door");

	SceneObject& deep = SceneObject::Create("Lamp", &level.DoorHandle);
	EXPECT_EQ(TransformUtilities::FindDeepChild(level.Root, "Lamp"), &level.Lamp) << "the closest match";
	EXPECT_EQ(TransformUtilities::FindDeepChild(level.Door, "Lamp"), &deep);
}

TEST(Extensions, FindsComponentsInChildrenAndParents)
{
	Level level;
	Light& root = level.Root.AddComponent<Light>();
	Light& hidden = level.LampHandle.AddComponent<Light>();
	EXPECT_EQ(ComponentExtensions::GetScriptComponent<Light>(root), &root);
	EXPECT_EQ(ComponentExtensions::GetScriptComponentInChildren<Light>(root), &hidden);
	EXPECT_EQ(Extensions::GetComponentInChildrenExcludeThis<Light>(root), nullptr) << "only active objects";
	EXPECT_EQ(ComponentExtensions::GetScriptComponentInChildren<Light>(hidden), nullptr);
	EXPECT_EQ(ComponentExtensions::GetScriptComponentInParent<Light>(hidden), nullptr);
	EXPECT_EQ(ComponentExtensions::GetScriptComponentInParents<Light>(hidden), &root);
	EXPECT_EQ(Utils::GetScriptComponentInParents<Light>(level.Root), nullptr);
}

TEST(Extensions, LinkingResetsTheTransform)
{
	SceneObject& parent = SceneObject::Create("Hand");
	parent.SetPosition({1, 0, 0});
	parent.SetLocalScale({2, 2, 2});
	SceneObject& weapon = SceneObject::Create("Weapon");
	weapon.SetLocalScale({4, 4, 4});
	weapon.SetPosition({9, 9, 9});
	Extensions::LinkAndResetPositionAndRotation(weapon, &parent);
	EXPECT_EQ(weapon.Position(), parent.Position());
	EXPECT_EQ(weapon.LocalScale(), (Vector3{2, 2, 2}));
	Extensions::LinkAndResetTransform(weapon, &parent);
	EXPECT_EQ(weapon.LocalScale(), Vector3::One());
}

TEST(AppPauseWatcher, MeasuresTheLatestPause)
{
	AppPauseWatcher::PassedTime = 5;
	SceneObject::Create("Watcher").AddComponent<AppPauseWatcher>();
	EXPECT_EQ(AppPauseWatcher::PassedTime, 0);
	engine::Application::OnPaused(false);
	EXPECT_EQ(AppPauseWatcher::PassedTime, 0) << "there was no pause";
	engine::Application::OnPaused(true);
	std::this_thread::sleep_for(std::chrono::milliseconds(20));
	engine::Application::OnPaused(false);
	EXPECT_GE(AppPauseWatcher::PassedTime, 20);
	EXPECT_LT(AppPauseWatcher::PassedTime, 10000);
}

TEST(BuildInformation, RevisionIsReadOnceItsFileExists)
{
	engine::Resources::SetDataFolder(engine::Storage::Folder());
	EXPECT_EQ(SvnRevisionLoader::LoadRevisionFromResource(), "Not Available");
	engine::Storage::Write("SVNRevision.txt", "  12345\n");
	EXPECT_EQ(SvnRevisionLoader::LoadRevisionFromResource(), "12345");
}

TEST(IPv4ToIPv6, ReturnsNothingForAnyAddress)
{
	for (const char* text : {"10.0.0.1", "::1", "host"})
	{
		EXPECT_EQ(IPv4ToIPv6::GetIPv64(text), std::nullopt) << text;
	}
}
