#include "game/assets/bundles/ResourceManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/assets/bundles/AssetBundlesLoader.h"

#include <algorithm>

namespace
{

const engine::Registration<ResourceManager> RESOURCE_MANAGER_REGISTRATION("ResourceManager");

constexpr double SWEEP_SECONDS = 0.5;

} // namespace

bool ResourceReferencesHolder::Is(const std::string& inPath, bool inUseResources,
                                  const AssetBundles::AssetKind& inKind) const
{
	return m_AssetBundlePath == inPath && m_UseResources == inUseResources && m_Kind.Type == inKind.Type;
}

void ResourceReferencesHolder::Load(engine::Component& outRunner)
{
	if (m_State == State::Loading || m_State == State::Loaded)
	{
		return;
	}
	// A load that was released still runs. Its result counts again.
	const bool isRunning = m_State == State::Unloading;
	m_State = State::Loading;
	if (!isRunning)
	{
		const auto onLoaded = [self = shared_from_this()](std::shared_ptr<void> inAsset) {
			self->HandleLoadingFinished(std::move(inAsset));
		};
		outRunner.StartTask(m_UseResources ? AssetBundlesLoader::LoadResource(m_AssetBundlePath, &m_Kind, onLoaded)
		                                   : AssetBundlesLoader::LoadAssetBundle(m_AssetBundlePath, &m_Kind, onLoaded));
	}
}

void ResourceReferencesHolder::ForceLoading()
{
	if (m_State == State::Unloading)
	{
		m_State = State::Loading;
	}
}

void ResourceReferencesHolder::ForceRelease()
{
	if (m_ResourceObject != nullptr)
	{
		m_ResourceObject = nullptr;
		m_Kind.Forget(m_AssetBundlePath);
	}
	if (m_State == State::Loading)
	{
		m_State = State::Unloading;
	}
	else if (m_State != State::Unloading)
	{
		m_State = State::Released;
	}
}

void ResourceReferencesHolder::HandleLoadingFinished(std::shared_ptr<void> inAsset)
{
	if (m_State == State::Unloading || m_State == State::Released)
	{
		m_State = State::Released;
	}
	else
	{
		if (inAsset == nullptr)
		{
			engine::Log::Error("Failed to load asset at path: " + m_AssetBundlePath);
		}
		m_State = State::Loaded;
		m_ResourceObject = std::move(inAsset);
	}
	for (const std::function<void()>& listener : std::exchange(m_Listeners, {}))
	{
		listener();
	}
}

ResourceHolderBase::ResourceHolderBase(std::shared_ptr<ResourceReferencesHolder> inRecord)
    : m_Record(std::move(inRecord))
{
	++m_Record->m_References;
}

void ResourceHolderBase::HandleLoaded()
{
	m_FinishedLoading = true;
	if (!m_IsDisposed)
	{
		m_Resource = m_Record->Asset();
	}
}

void ResourceHolderBase::Dispose()
{
	if (m_IsDisposed)
	{
		return;
	}
	m_IsDisposed = true;
	m_Resource = nullptr;
	ResourceManager::s_WantToCheckResources |= --m_Record->m_References <= 0;
}

ResourceManager& ResourceManager::Instance()
{
	if (!m_THIS)
	{
		engine::SceneObject& holder = engine::SceneObject::Create("ResourceManager");
		holder.SurviveSceneLoads();
		m_THIS = holder.AddComponent<ResourceManager>();
	}
	return *m_THIS;
}

void ResourceManager::HandleStarted()
{
	StartTask(ReleaseUnusedPeriodically());
}

engine::Task ResourceManager::ReleaseUnusedPeriodically()
{
	while (IsEnabled())
	{
		if (s_WantToCheckResources)
		{
			ReleaseUnusedResources();
		}
		co_await engine::Seconds(SWEEP_SECONDS);
	}
}

std::shared_ptr<ResourceReferencesHolder> ResourceManager::FindOrAdd(const std::string& inPath, bool inUseResources,
                                                                     const AssetBundles::AssetKind& inKind)
{
	// Removes released records first, so that none is reused in a half-released state.
	ReleaseUnusedResources();
	const auto found = std::find_if(m_Records.begin(), m_Records.end(),
	                                [&](const auto& inRecord) { return inRecord->Is(inPath, inUseResources, inKind); });
	if (found != m_Records.end())
	{
		(*found)->ForceLoading();
		return *found;
	}
	return m_Records.emplace_back(std::make_shared<ResourceReferencesHolder>(inPath, inUseResources, inKind));
}

void ResourceManager::Connect(const std::shared_ptr<ResourceHolderBase>& inHolder)
{
	if (inHolder->Record()->IsFinishedLoading())
	{
		inHolder->HandleLoaded();
		return;
	}
	inHolder->Record()->AddListener([holder = std::weak_ptr(inHolder)] {
		if (const std::shared_ptr<ResourceHolderBase> waiting = holder.lock())
		{
			waiting->HandleLoaded();
		}
	});
}

void ResourceManager::StartAssetBundleLoading(ResourceHolderBase* inResourceHolder)
{
	if (inResourceHolder == nullptr)
	{
		engine::Log::Error("StartAssetBundleLoading: Invalid inResourceHolder!");
	}
	else if (inResourceHolder->ResourcePath().empty())
	{
		inResourceHolder->Unblock();
		engine::Log::Error("StartAssetBundleLoading: Invalid inResourceHolder path!");
	}
	else
	{
		inResourceHolder->Record()->Load(*this);
	}
}

void ResourceManager::ReleaseUnusedResources()
{
	s_WantToCheckResources = false;
	std::erase_if(m_Records, [](const std::shared_ptr<ResourceReferencesHolder>& inRecord) {
		if (inRecord->m_References > 0)
		{
			return false;
		}
		inRecord->ForceRelease();
		return inRecord->GetState() == ResourceReferencesHolder::State::Released;
	});
}
