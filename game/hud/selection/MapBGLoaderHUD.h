#pragma once

#include "game/assets/loading/SpriteLoader.h"
#include "game/core/scene/ComponentSingleton.h"

// Shows a picture of the map behind the screens before and after a round.
class MapBGLoaderHUD final : public Singletons::ComponentSingleton<MapBGLoaderHUD>
{
public:
	void LoadMapBackground();
	engine::Task LoadBackground(engine::Ref<engine::RawImage> outImage);
	void ClearMapBackground();
	// After ten seconds, unless another picture has been asked for by then.
	void ClearMapBackgroundDelayed();
	engine::Task NullMapBG();

	void HandleCreated() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::RawImage> m_MapBackground;

	int m_Task = 0; // counts what was asked for
	SpriteLoader::RequestHolder m_RequestHolder;
};
