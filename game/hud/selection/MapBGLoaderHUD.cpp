#include "game/hud/selection/MapBGLoaderHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "game/assets/bundles/AssetBundlesManager.h"

namespace
{

const engine::Registration<MapBGLoaderHUD> MAP_BG_LOADER_HUD_REGISTRATION("MapBGLoaderHUD");

const std::string PICTURE = "Gui-HUD-Background-Background_";
const std::string FOLDER = "Gui/HUD/Background/Background_";
constexpr const char* USUAL_MAP = "HarborBank";
constexpr float SECONDS_TO_CLEAR = 10.0f;

} // namespace

void MapBGLoaderHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MapBackground", &MapBGLoaderHUD::m_MapBackground);
}

void MapBGLoaderHUD::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	LoadMapBackground();
}

void MapBGLoaderHUD::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	m_RequestHolder.CleanUpAndAssign(nullptr);
}

void MapBGLoaderHUD::LoadMapBackground()
{
	++m_Task;
	StartTask(LoadBackground(m_MapBackground));
}

engine::Task MapBGLoaderHUD::LoadBackground(engine::Ref<engine::RawImage> outImage)
{
	const std::string own = engine::Scenes::Active().Name();
	const std::string map = engine::Resources::Exists(FOLDER + own) ? own : USUAL_MAP;
	const auto holder = AssetBundlesManager::Instance().RequestLoadAssetBundle<engine::Texture>(
	    AssetBundlePriority::ImportantTextures, PICTURE + map, true);
	if (holder == nullptr)
	{
		co_return;
	}
	while (!holder->IsDone())
	{
		co_await engine::NextFrame();
	}
	if (holder->Asset() == nullptr)
	{
		engine::Log::Error("Failed to load resource: " + PICTURE + map);
		co_return;
	}
	if (outImage)
	{
		outImage->SetTexture(holder->Asset());
	}
	m_RequestHolder.CleanUpAndAssign(holder);
}

void MapBGLoaderHUD::ClearMapBackground()
{
	m_RequestHolder.CleanUpAndAssign(nullptr);
	if (m_MapBackground)
	{
		m_MapBackground->SetTexture(nullptr);
	}
}

void MapBGLoaderHUD::ClearMapBackgroundDelayed()
{
	++m_Task;
	StartTask(NullMapBG());
}

engine::Task MapBGLoaderHUD::NullMapBG()
{
	const int task = m_Task;
	co_await engine::Seconds(SECONDS_TO_CLEAR);
	if (m_Task == task)
	{
		ClearMapBackground();
	}
}
