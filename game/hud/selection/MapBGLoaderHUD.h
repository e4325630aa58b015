#pragma once

#include "game/assets/loading/SpriteLoader.h"
#include "game/core/scene/ComponentSingleton.h"

// Shows an image of the map behind the screens before and after a round.
class MapBGLoaderHUD final : public Singletons::ComponentSingleton<MapBGLoaderHUD>
{
public:
	void LoadMapBackground();
	engine::Task LoadBackground(engine::Ref<engine::RawImage> outImage);
	void ClearMapBackground();
	// Clears the image after ten seconds, unless another one was requested by then.
	void ClearMapBackgroundDelayed();
	engine::Task NullMapBG();

	void HandleCreated() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::RawImage> m_MapBackground;

	int m_Task = 0; // latest request; cancels older delayed clears
	SpriteLoader::RequestHolder m_RequestHolder;
};
