#include "game/menus/startup/VideoPlayer.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"

#include <cstdio>

namespace VideoPlayback
{

namespace
{

const engine::Registration<VideoPlayer> VIDEO_PLAYER("VideoPlayer");

std::string PathOf(const std::string& inVideo, int inNumber)
{
	char number[8];
	std::snprintf(number, sizeof(number), "/%02d", inNumber);
	return "Video/" + inVideo + number;
}

bool IsSkipRequested()
{
	return !engine::Input::Touches().empty() || engine::Input::WentDown(engine::KeyCode::MouseLeft) ||
	       engine::Input::WentDown(engine::KeyCode::Escape) || engine::Input::WentDown(engine::KeyCode::Space);
}

} // namespace

void VideoPlayer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Video", &VideoPlayer::m_Video);
	outType.Field("m_LevelToLoad", &VideoPlayer::m_LevelToLoad);
	outType.Field("m_Picture", &VideoPlayer::m_Picture);
}

engine::Task VideoPlayer::Play()
{
	co_await ShowPictures();
	co_await engine::NextFrame();
	engine::Scenes::Load(LevelLoaderData::NameOf(m_LevelToLoad));
}

engine::Task VideoPlayer::ShowPictures()
{
	for (int number = 1; engine::Resources::Exists(PathOf(m_Video, number)); ++number)
	{
		m_Picture->SetTexture(engine::Resources::Load<engine::Texture>(PathOf(m_Video, number)));
		const double end = engine::Time::Real() + 1.0 / FRAMES_PER_SECOND;
		while (engine::Time::Real() < end)
		{
			co_await engine::NextFrame();
			if (IsSkipRequested())
			{
				co_return;
			}
		}
	}
}

} // namespace VideoPlayback
