#pragma once

#include "engine/core/Task.h"
#include "game/assets/loading/SpriteLoader.h"

// Player icon in a reused list row. A new request cancels the previous one.
class RowPortrait
{
public:
	void Load(const engine::Ref<engine::Image>& inImage, int inIconIndex)
	{
		m_Loading.Stop();
		// Another component runs the task, because the row may be hidden immediately.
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
