#pragma once

#include "engine/core/AssetBundle.h"
#include "engine/core/Component.h"

#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

namespace AssetBundles
{

// How assets of one type are read, and let go of.
struct AssetKind
{
	std::type_index Type;
	std::function<std::shared_ptr<void>(const std::string&)> LoadResource;
	std::function<std::shared_ptr<void>(const engine::AssetBundle&)> LoadFirst;
	std::function<void(const std::string&)> Forget;

	template <class T>
	static const AssetKind& Of()
	{
		static const AssetKind kind{typeid(T),
		                            [](const std::string& inPath) { return engine::Resources::Load<T>(inPath); },
		                            [](const engine::AssetBundle& inBundle) { return inBundle.LoadFirst<T>(); },
		                            [](const std::string& inPath) { engine::Resources::UnloadIfUnused<T>(inPath); }};
		return kind;
	}
};

} // namespace AssetBundles

// All that is known of one path: who holds it, and the asset once it is there.
class ResourceReferencesHolder : public std::enable_shared_from_this<ResourceReferencesHolder>
{
public:
	enum class State
	{
		Initialized,
		Loading,
		Loaded,
		Unloading, // let go of while it was still being loaded
		Released
	};

	ResourceReferencesHolder(std::string inPath, bool inUseResources, const AssetBundles::AssetKind& inKind)
	    : m_AssetBundlePath(std::move(inPath)), m_UseResources(inUseResources), m_Kind(inKind)
	{
	}

	const std::string& Path() const { return m_AssetBundlePath; }
	bool Is(const std::string& inPath, bool inUseResources, const AssetBundles::AssetKind& inKind) const;
	State GetState() const { return m_State; }
	const std::shared_ptr<void>& Asset() const { return m_ResourceObject; }
	bool IsFinishedLoading() const { return m_State >= State::Loaded; }

	int m_References = 0; // holders that live

	// Runs on the component; nothing happens when it is being loaded or there already.
	void Load(engine::Component& outRunner);
	// Somebody wants it again before its load, which nobody waited for any more, has ended.
	void ForceLoading();
	void ForceRelease();
	// Without an asset when it failed.
	void HandleLoadingFinished(std::shared_ptr<void> inAsset);
	// Called once, with the end of the load.
	void AddListener(std::function<void()> inListener) { m_Listeners.push_back(std::move(inListener)); }

private:
	std::string m_AssetBundlePath;
	bool m_UseResources;
	const AssetBundles::AssetKind& m_Kind;
	State m_State = State::Initialized;
	std::shared_ptr<void> m_ResourceObject;
	std::vector<std::function<void()>> m_Listeners;
};

// Somebody's hold on an asset. It can be waited for; the asset stays loaded until the holder is disposed of, or gone.
class ResourceHolderBase
{
public:
	explicit ResourceHolderBase(std::shared_ptr<ResourceReferencesHolder> inRecord);
	ResourceHolderBase(const ResourceHolderBase&) = delete;
	ResourceHolderBase& operator=(const ResourceHolderBase&) = delete;
	virtual ~ResourceHolderBase() { Dispose(); }

	const std::string& ResourcePath() const { return m_Record->Path(); }
	// Loaded, failed or disposed of.
	bool IsDone() const { return m_FinishedLoading || m_IsDisposed; }
	bool IsDisposed() const { return m_IsDisposed; }
	void Dispose();
	// Lets those go on who wait for it.
	void Unblock() { m_FinishedLoading = true; }

	// For the registry alone.
	void HandleLoaded();
	const std::shared_ptr<ResourceReferencesHolder>& Record() const { return m_Record; }

protected:
	std::shared_ptr<void> m_Resource;

private:
	std::shared_ptr<ResourceReferencesHolder> m_Record;
	bool m_FinishedLoading = false;
	bool m_IsDisposed = false;
};

template <class T>
class ResourceHolder final : public ResourceHolderBase
{
public:
	using ResourceHolderBase::ResourceHolderBase;

	// None before the end of the load, after a failure, and once it is disposed of.
	std::shared_ptr<T> Asset() const { return std::static_pointer_cast<T>(m_Resource); }
};

// Every path that somebody holds, once for each type of asset. What nobody holds any more is let go of.
class ResourceManager final : public engine::Component
{
public:
	static ResourceManager& Instance();

	template <class T>
	std::shared_ptr<ResourceHolder<T>> CreateAssetBundleLoadRequest(const std::string& inAssetBundlePath,
	                                                                bool inUseResources)
	{
		auto holder = std::make_shared<ResourceHolder<T>>(
		    FindOrAdd(inAssetBundlePath, inUseResources, AssetBundles::AssetKind::Of<T>()));
		Connect(holder);
		return holder;
	}
	void StartAssetBundleLoading(ResourceHolderBase* inResourceHolder);
	// At once.
	void ReleaseUnusedResources();
	// Records that are known; for tests and logs.
	std::size_t Count() const { return m_Records.size(); }

	void HandleStarted() override;

	// Some record may have lost its last holder.
	static inline bool s_WantToCheckResources = false;

private:
	std::shared_ptr<ResourceReferencesHolder> FindOrAdd(const std::string& inPath, bool inUseResources,
	                                                    const AssetBundles::AssetKind& inKind);
	static void Connect(const std::shared_ptr<ResourceHolderBase>& inHolder);
	engine::Task ReleaseUnusedPeriodically();

	std::vector<std::shared_ptr<ResourceReferencesHolder>> m_Records;

	static inline engine::Ref<ResourceManager> m_THIS;
};
