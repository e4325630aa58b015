#pragma once

#include "engine/core/Task.h"
#include "game/assets/loading/SpriteLoader.h"

// The player's picture in a row that shows one player after another: the one that was asked for last stays.
class RowPortrait
{
public:
	void Load(const engine::Ref<engine::Image>& inImage, int inIconIndex)
	{
		m_Loading.Stop();
		// The row may be hidden at once, and wants its picture all the same.
		m_Loading = AssetBundlesManager::Instance().StartTask(
		    SpriteLoader::LoadPlayerIconSprite(inImage, m_RequestHolder, inIconIndex, AssetBundlePriority::PlayerFPV));
	}
	void Release()
	{
		m_Loading.Stop();
		m_RequestHolder.CleanUpAndAssign(nullptr);
	}

private:
	SpriteLoader::RequestHolder m_RequestHolder;
	engine::TaskHandle m_Loading;
};
