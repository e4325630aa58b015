#pragma once

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

class TitleReader final : public engine::Component
{
};
inline const engine::Registration<TitleReader> TITLE_READER("TitleReader");

class TitleSyncTest : public testing::Test
{
protected:
	~TitleSyncTest() override
	{
		engine::Scenes::Clear();
		BackendService::SetCurrent(nullptr);
	}

	// Runs the task with title data that contain this text under the key.
	static void Sync(engine::Task inTask, const std::string& inKey, const std::string& inText)
	{
		Json data{Json::Object()};
		data.Set(inKey, inText);
		FakeBackend::Install().On("GetTitleData", Json(Json::Object{{"Data", data}}).Write());
		auto& reader = engine::SceneObject::Create("Reader").AddComponent<TitleReader>();
		const engine::TaskHandle run = reader.StartTask(std::move(inTask));
		RunSeconds(0.2);
		EXPECT_FALSE(run.IsRunning());
	}
};
