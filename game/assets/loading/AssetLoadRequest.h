#pragma once

#include "engine/core/AssetBundle.h"
#include "engine/core/Event.h"
#include "engine/core/LoadThrottle.h"
#include "engine/core/Log.h"
#include "engine/core/Task.h"
#include "engine/core/TypeNames.h"
#include "game/assets/loading/AssetManagerData.h"

#include <optional>

namespace engine
{
class Component;
}

namespace Fetchwell::AssetLoading
{

// Identifies a file. The same name in another list or another store is another file.
struct AssetFileKey
{
	AssetManagerData::EngineAssetType Store = AssetManagerData::EngineAssetType::Resource;
	AssetManagerData::AssetType Type = AssetManagerData::AssetType::Characters;
	std::string FileName;

	bool operator==(const AssetFileKey&) const = default;
};

namespace AssetLoaderUtilities
{
// Returns the path of a built-in resource, or the URL of a bundle.
std::string GetFullAssetPath(const AssetFileKey& inKey);
// Returns the folder of the bundles that ship with the game.
std::string GetBundleFolder();
// Returns the path of a "file://" URL.
std::string FileOfUrl(const std::string& inUrl);
} // namespace AssetLoaderUtilities

// Request to load one file, with its clients and dependencies. Reference-counted. Calls back one client per frame.
class AssetLoadRequestBase : public std::enable_shared_from_this<AssetLoadRequestBase>
{
public:
	using EngineAssetType = AssetManagerData::EngineAssetType;
	using Priority = AssetManagerData::Priority;
	// Gets the file, and whether it could be loaded.
	using OnLoadingRequestFinished = engine::Callback<void(const AssetFileKey&, bool)>;

	AssetLoadRequestBase(AssetFileKey inKey, Priority inPriority, engine::Component& inOwner,
	                     OnLoadingRequestFinished inOnFinished);
	virtual ~AssetLoadRequestBase() = default;

	const AssetFileKey& Key() const { return m_Key; }
	Priority GetPriority() const { return m_Priority; }
	void SetPriority(Priority inPriority) { m_Priority = inPriority; }
	int RefCount() const { return m_RefCount; }

	void StartLoading();
	// Cancels the load at its next check.
	void TerminateLoading();

	void AddDependencies(const std::vector<std::shared_ptr<AssetLoadRequestBase>>& inDependencies);

protected:
	virtual std::string TypeName() const = 0;
	virtual bool HasObject() const = 0;
	virtual std::string ObjectName() const = 0;
	// For built-in resources: start loading, and return whether loading has ended, with or without an object.
	virtual void BeginLoad(const std::string& inPath, engine::LoadPriority inPriority) = 0;
	virtual bool IsLoadDone() = 0;
	virtual void LoadFromBundle(const std::shared_ptr<engine::AssetBundle>& inBundle, const std::string& inName) = 0;
	// Removes the first client from the list and calls it. Returns false if there is none.
	virtual bool CallNextClient() = 0;

	void LogClientError(const std::exception& inError) const;

private:
	using Self = std::shared_ptr<AssetLoadRequestBase>;

	// These tasks own the request, because the manager may drop it while they still call clients back.
	static engine::Task LoadResource(Self inSelf);
	static engine::Task LoadAssetBundle(Self inSelf);
	static engine::Task HandleLoaded(Self inSelf);
	static engine::Task HandleFailedLoading(Self inSelf);
	static engine::Task CallLoadingFinishedToClients(Self inSelf);

	void LogFailure(std::string_view inProblem, const std::string& inDetail = "") const;
	void CallLoadingDependencyFinished(bool inIsLoaded);
	void RemoveRefCount();
	void RemoveDependenciesRefCount();

	AssetFileKey m_Key;
	Priority m_Priority;
	std::string m_FullAssetPath;
	engine::Ref<engine::Component> m_Owner; // runs its tasks
	OnLoadingRequestFinished m_OnFinished;
	int m_RefCount = 1;
	bool m_WantToStop = false;
	bool m_IsLoaded = false;

	std::vector<Self> m_Dependencies;
	int m_DependencyCounter = 0; // dependencies that are loaded
	std::vector<std::weak_ptr<AssetLoadRequestBase>> m_Dependents;
	std::shared_ptr<engine::AssetBundle> m_AssetBundle;
};

// Request for an asset of type T.
template <class T>
class AssetLoadRequest final : public AssetLoadRequestBase
{
public:
	using OnLoadingFinished = engine::Callback<void(std::shared_ptr<T>)>;

	using AssetLoadRequestBase::AssetLoadRequestBase;

	const std::shared_ptr<T>& Object() const { return m_Object; }
	void AddLoadingFinishedListener(OnLoadingFinished inCallback)
	{
		if (inCallback)
		{
			m_Clients.push_back(std::move(inCallback));
		}
	}
	// Calls back immediately, for a request that has already ended.
	void CallImmediately(const OnLoadingFinished& inCallback) const
	{
		try
		{
			inCallback(m_Object);
		}
		catch (const std::exception& error)
		{
			engine::Log::Error("Error while calling OnFinishedDelegate:\n" + std::string(error.what()));
		}
	}

protected:
	std::string TypeName() const override { return engine::ShortTypeName(typeid(T)); }
	bool HasObject() const override { return m_Object != nullptr; }
	std::string ObjectName() const override
	{
		if constexpr (requires(const T& inObject) { std::string(inObject.Name()); })
		{
			return m_Object != nullptr ? std::string(m_Object->Name()) : "NULL";
		}
		return m_Object != nullptr ? TypeName() : "NULL";
	}
	void BeginLoad(const std::string& inPath, engine::LoadPriority inPriority) override
	{
		m_Request.emplace(inPath, inPriority);
	}
	bool IsLoadDone() override
	{
		// Bundles are never built-in resources.
		if constexpr (!std::is_same_v<T, engine::AssetBundle>)
		{
			if (!m_Request->IsDone())
			{
				return false;
			}
			m_Object = m_Request->Asset();
		}
		return true;
	}
	void LoadFromBundle(const std::shared_ptr<engine::AssetBundle>& inBundle, const std::string& inName) override
	{
		// A request for a whole bundle gets the bundle itself.
		if constexpr (std::is_same_v<T, engine::AssetBundle>)
		{
			m_Object = inBundle;
		}
		else
		{
			m_Object = inBundle->Load<T>(inName);
		}
	}
	bool CallNextClient() override
	{
		if (m_Clients.empty())
		{
			return false;
		}
		const OnLoadingFinished client = std::move(m_Clients.front());
		m_Clients.erase(m_Clients.begin());
		try
		{
			client(m_Object);
		}
		catch (const std::exception& error)
		{
			LogClientError(error);
		}
		return true;
	}

private:
	std::vector<OnLoadingFinished> m_Clients;
	std::optional<engine::ResourceRequest<T>> m_Request;
	std::shared_ptr<T> m_Object;
};

} // namespace Fetchwell::AssetLoading
