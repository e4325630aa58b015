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

// Type-erased functions that load and unload assets of one type.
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

// Reference-counted record of one asset path, with the asset once it is loaded.
class ResourceReferencesHolder : public std::enable_shared_from_this<ResourceReferencesHolder>
{
public:
	enum class State
	{
		Initialized,
		Loading,
		Loaded,
		Unloading, // released while it was still loading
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

	int m_References = 0; // holders that aren't disposed of

	// Loads the asset in a task of outRunner. Does nothing if it is loading or loaded already.
	void Load(engine::Component& outRunner);
	// Call it when the asset is requested again. If it was released during its load, the load counts again.
	void ForceLoading();
	void ForceRelease();
	// inAsset is nullptr if loading failed.
	void HandleLoadingFinished(std::shared_ptr<void> inAsset);
	// The listener is called once, when the load ends.
	void AddListener(std::function<void()> inListener) { m_Listeners.push_back(std::move(inListener)); }

private:
	std::string m_AssetBundlePath;
	bool m_UseResources;
	const AssetBundles::AssetKind& m_Kind;
	State m_State = State::Initialized;
	std::shared_ptr<void> m_ResourceObject;
	std::vector<std::function<void()>> m_Listeners;
};

// Reference to an asset. The asset stays loaded until the holder is disposed of or destroyed.
class ResourceHolderBase
{
public:
	explicit ResourceHolderBase(std::shared_ptr<ResourceReferencesHolder> inRecord);
	ResourceHolderBase(const ResourceHolderBase&) = delete;
	ResourceHolderBase& operator=(const ResourceHolderBase&) = delete;
	virtual ~ResourceHolderBase() { Dispose(); }

	const std::string& ResourcePath() const { return m_Record->Path(); }
	// Whether the asset is loaded, has failed or was disposed of.
	bool IsDone() const { return m_FinishedLoading || m_IsDisposed; }
	bool IsDisposed() const { return m_IsDisposed; }
	void Dispose();
	// Makes IsDone() return true, so that waiting code continues.
	void Unblock() { m_FinishedLoading = true; }

	// Called only by ResourceManager.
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

	// Returns nullptr before the load ends, after a failure, and once the holder is disposed of.
	std::shared_ptr<T> Asset() const { return std::static_pointer_cast<T>(m_Resource); }
};

// Cache of reference-counted assets, with one record per path and asset type. Releases assets that have no holders.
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
	// Runs immediately. A periodic check calls it, too.
	void ReleaseUnusedResources();
	// Number of records, for tests and logs.
	std::size_t Count() const { return m_Records.size(); }

	void HandleStarted() override;

	// Set when a record has lost its last holder.
	static inline bool s_WantToCheckResources = false;

private:
	std::shared_ptr<ResourceReferencesHolder> FindOrAdd(const std::string& inPath, bool inUseResources,
	                                                    const AssetBundles::AssetKind& inKind);
	static void Connect(const std::shared_ptr<ResourceHolderBase>& inHolder);
	engine::Task ReleaseUnusedPeriodically();

	std::vector<std::shared_ptr<ResourceReferencesHolder>> m_Records;

	static inline engine::Ref<ResourceManager> m_THIS;
};
