#pragma once

#include "engine/core/Component.h"
#include "game/menus/startup/LevelLoaderData.h"

#include <string>

namespace engine
{
class RawImage;
}

namespace VideoPlayback
{

// Plays a full-screen movie when its scene starts, then loads the next scene. A touch, a left click, Escape or Space
// skips the movie. It is a folder of images, "01" and on, in data/Video.
class VideoPlayer final : public engine::Component
{
public:
	static constexpr double FRAMES_PER_SECOND = 12.0;

	void HandleStarted() override { StartTask(Play()); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Play();
	engine::Task ShowPictures();

	std::string m_Video;
	LevelLoaderData::Levels m_LevelToLoad = LevelLoaderData::Levels::FirstLoading;
	engine::Ref<engine::RawImage> m_Picture; // scales itself to the screen
};

} // namespace VideoPlayback
