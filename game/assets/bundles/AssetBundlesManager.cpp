#include "game/assets/bundles/AssetBundlesManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <cctype>

namespace
{

const engine::Registration<AssetBundlesManager> ASSET_BUNDLES_MANAGER_REGISTRATION("AssetBundlesManager");

// A stuck load blocks the queue for at most this time.
constexpr float SERVING_SECONDS = 10.0f;

} // namespace

AssetBundlesManager& AssetBundlesManager::Instance()
{
	if (!m_THIS)
	{
		engine::SceneObject& holder = engine::SceneObject::Create("AssetBundlesManager");
		holder.SurviveSceneLoads();
		m_THIS = holder.AddComponent<AssetBundlesManager>();
	}
	return *m_THIS;
}

std::string AssetBundlesManager::StoredPath(std::string inPath, bool inUseResources)
{
	if (inUseResources)
	{
		std::replace(inPath.begin(), inPath.end(), '-', '/');
	}
	else
	{
		std::transform(inPath.begin(), inPath.end(), inPath.begin(),
		               [](unsigned char inLetter) { return std::tolower(inLetter); });
	}
	return inPath;
}

void AssetBundlesManager::Enqueue(int inPriority, std::shared_ptr<ResourceHolderBase> inHolder)
{
	const auto found = std::find_if(m_PriorityQueue.begin(), m_PriorityQueue.end(), [&](const auto& inItem) {
		return inItem->m_ResourceHolder->Record() == inHolder->Record();
	});
	std::shared_ptr<QueueItem> item;
	if (found == m_PriorityQueue.end())
	{
		item = std::make_shared<QueueItem>(QueueItem{inPriority, std::move(inHolder)});
	}
	else
	{
		item = *found;
		m_PriorityQueue.erase(found);
		item->m_Priority = std::max(item->m_Priority, inPriority);
		// The holder of the first request may have been disposed of since.
		if (item->m_ResourceHolder->IsDisposed())
		{
			item->m_ResourceHolder = std::move(inHolder);
		}
	}
	const auto place = std::find_if(m_PriorityQueue.begin(), m_PriorityQueue.end(),
	                                [&](const auto& inOther) { return inOther->m_Priority >= item->m_Priority; });
	m_PriorityQueue.insert(place, item);
	if (!m_IsLoadingRunning)
	{
		StartTask(MainLoadingLoop());
	}
}

engine::Task AssetBundlesManager::MainLoadingLoop()
{
	m_IsLoadingRunning = true;
	// Lets all requests of this frame be sorted before the first load starts.
	co_await engine::NextFrame();
	while (!m_PriorityQueue.empty())
	{
		const std::shared_ptr<QueueItem> item = m_PriorityQueue.back();
		ResourceManager::Instance().StartAssetBundleLoading(item->m_ResourceHolder.get());
		m_TimedObjectNotCompensate.RestartTime(SERVING_SECONDS);
		while (!item->m_ResourceHolder->IsDone() && m_TimedObjectNotCompensate > engine::Time::Now())
		{
			co_await engine::NextFrame();
		}
		std::erase(m_PriorityQueue, item);
	}
	m_IsLoadingRunning = false;
}
